// play_month --player new|returning|paying --seed N: a line for each of 30 days. tools/play_month builds and starts it.
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "tools/month/month.h"

using namespace Vantrel;

int main(int count, char** words) {
  Month::Options options;
  bool isWrong = count % 2 == 0;
  for (int i = 1; i + 1 < count; i += 2) {
    if (!std::strcmp(words[i], "--player")) options.player = words[i + 1];
    else if (!std::strcmp(words[i], "--seed")) options.seed = static_cast<std::uint64_t>(std::atoll(words[i + 1]));
    else if (!std::strcmp(words[i], "--later")) options.firstMorning += std::atoll(words[i + 1]) * 24 * 3600 * 1000;
    else isWrong = true;
  }
  std::string players = "new|returning|paying";
  for (const auto& [player, evening] : Evening::All()) players += "|" + player;
  if (isWrong || ("|" + players + "|").find("|" + options.player + "|") == std::string::npos)
    return std::fprintf(stderr, "play_month [--player %s] [--seed N] [--later DAYS]\n", players.c_str()), 2;
  engine::SetLogSink([](engine::Severity severity, const std::string& line) {
    if (severity == engine::Severity::Error) std::fprintf(stderr, "%s\n", line.c_str());
  });
  Month month(options);
  std::puts("day,opened,given,bought");
  for (int day = 1; day <= 30; ++day) {
    const MonthDay told = month.Play(day);
    std::puts(LineOf(day, told).c_str());
    std::fflush(stdout);
    if (told.isStuck) return std::fputs("a window didn't let him go\n", stderr), 1;
  }
}
