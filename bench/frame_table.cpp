#include "bench/frame_table.h"

#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>

#include "bench/bare_loop.h"
#include "engine/base/count_allocations.h"
#include "engine/graphics/device.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/world.h"

namespace {

using Seconds = std::chrono::duration<double>;
double Now() { return Seconds(std::chrono::steady_clock::now().time_since_epoch()).count(); }
double AllThreads() {  // their processor time: what other programs on this machine do hardly changes it
  timespec time;
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

double SinceProcessStart() {
  std::string text;
  std::getline(std::ifstream("/proc/self/stat"), text);
  std::istringstream fields(text.substr(text.rfind(')') + 2));
  for (int skipped = 3; skipped < 22; ++skipped) fields >> text;
  double ticks = 0;
  fields >> ticks;  // of the machine's time
  timespec now;
  clock_gettime(CLOCK_BOOTTIME, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9 -
         ticks / static_cast<double>(sysconf(_SC_CLK_TCK));
}

}  // namespace

double Typical(std::vector<double> times) {
  auto place = times.begin() + static_cast<std::ptrdiff_t>(times.size() / 4);
  std::nth_element(times.begin(), place, times.end());
  return *place * 1000;
}

double MemoryInMegabytes() {
  std::ifstream file("/proc/self/statm");
  double all = 0, resident = 0;
  file >> all >> resident;
  return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

FrameCost StepWorld(double seconds) {
  double inDrawing = 0;
  engine::World& world = engine::World::Get();
  world.draw = [&] {
    double start = Now();
    engine::DrawWorld();
    inDrawing = Now() - start;
  };
  const long before = allocationCount;
  const double start = Now();
  world.Frame(seconds);
  const double made = Now();
  world.draw = nullptr;
  const double list = engine::LastFrame().seconds;
  return {made - start - inDrawing + list, list, allocationCount - before};
}

void PrintFrameTable(const std::function<void()>& build) {
  engine::OpenDeviceIfClosed();
  engine::Present();
  const double emptyContext = MemoryInMegabytes();
  build();
  StepWorld(1 / 60.0);
  engine::Present();
  const double firstPicture = SinceProcessStart();
  std::vector<double> own, list, whole, bare, wholeWork, bareWork;
  std::vector<long> allocations;
  for (int i = 0; i < 60; ++i) StepWorld(1 / 60.0), engine::Present();
  const double memory = MemoryInMegabytes();
  BareLoop loop;
  for (int round = 0; round < 40; ++round) {  // in turn, so that both meet the same neighbours on this machine
    for (int i = 0; i < 10; ++i) {
      double start = Now(), work = AllThreads();
      FrameCost cost = StepWorld(1 / 60.0);
      engine::Present();
      if (i < 2) continue;  // the other loop had the caches
      whole.push_back(Now() - start);
      wholeWork.push_back(AllThreads() - work);
      list.push_back(cost.list);
      own.push_back(cost.own);
      allocations.push_back(cost.allocations);
    }
    loop.Take();
    for (int i = 0; i < 10; ++i) {
      double start = Now(), work = AllThreads();
      loop.Frame();
      engine::Present();
      if (i < 2) continue;
      bare.push_back(Now() - start);
      bareWork.push_back(AllThreads() - work);
    }
  }
  std::sort(allocations.begin(), allocations.end());
  std::printf("%d quads                            reached   goal\n", engine::LastFrame().quads);
  std::printf("our own time a frame, ms            %7.3f   0.5\n", Typical(own));
  std::printf("  of it the walk and the list, ms   %7.3f\n", Typical(list));
  std::printf("draw calls                          %7d   8\n", engine::LastFrame().calls);
  std::printf("allocations in a steady frame       %7ld   0\n", allocations[allocations.size() / 2]);
  std::printf("whole frame, ms                     %7.3f\n", Typical(whole));
  std::printf("  the bare loop's                   %7.3f\n", Typical(bare));
  std::printf("  ratio                             %7.3f   1.05\n", Typical(whole) / Typical(bare));
  std::printf("processor time of all threads, ms   %7.3f\n", Typical(wholeWork));
  std::printf("  the bare loop's                   %7.3f\n", Typical(bareWork));
  std::printf("  ratio                             %7.3f   1.05\n", Typical(wholeWork) / Typical(bareWork));
  std::printf("first picture after the start, s    %7.2f   0.5\n", firstPicture);
  std::printf("memory beyond an empty context, MB  %7.0f   200\n", memory - emptyContext);
}
