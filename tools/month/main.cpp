// tools/play_month builds and starts it; its --help tells what it understands.
#include <algorithm>
#include <cstdio>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "tools/month/life.h"
#include "tools/month/month.h"

using namespace Vantrel;

struct Wishes {
  std::string player = "new";
  bool plays = false, verbose = false;
  unsigned seed = 1, later = 0;  // days
};

static bool Read(int count, char** words, Wishes& wishes) {
  for (int i = 1; i < count; ++i) {
    const std::string_view name = words[i];
    if (name == "--plays") wishes.plays = true;
    else if (name == "--verbose") wishes.verbose = true;
    else if (++i == count) return false;
    else if (name == "--player") wishes.player = words[i];
    else if (name == "--seed" ? !engine::ReadNumber(words[i], wishes.seed)
                              : name != "--later" || !engine::ReadNumber(words[i], wishes.later))
      return false;
  }
  std::vector<std::string> players = {"new", "returning", "paying"};
  if (wishes.plays) players.insert(players.end(), {"poor", "weekend"});
  else
    for (const auto& [player, evening] : Evening::All()) players.push_back(player);
  return std::find(players.begin(), players.end(), wishes.player) != players.end();
}

static int PlayMonth(const Wishes& wishes) {
  Month::Options options{.player = wishes.player, .seed = wishes.seed};
  options.firstMorning += std::int64_t{wishes.later} * 24 * 3600 * 1000;
  Month month(options);
  std::puts("day,opened,given,bought");
  for (int day = 1; day <= 30; ++day) {
    const MonthDay told = month.Play(day);
    std::puts(LineOf(day, told).c_str());
    std::fflush(stdout);
    if (told.isStuck) return std::fputs("a window didn't let him go\n", stderr), 1;
  }
  return 0;
}

static int PlayLife(const Wishes& wishes) {
  Life life({.player = wishes.player, .seed = wishes.seed, .later = wishes.later});
  std::puts("day,trouble,visits,minutes,won,lost,level,payments,hard levels");
  try {
    while (!life.IsOver()) {
      const Life::Day day = life.Play();
      std::puts(engine::Cat(day.day, ",", engine::NameOf(day.trouble), ",", day.visits, ",", static_cast<int>(day.minutes), ",",
                            day.won, ",", day.lost, ",", day.level, ",", day.payments, ",", day.hard)
                    .c_str());
      std::fflush(stdout);
    }
  } catch (const LifeFault& fault) {
    std::fprintf(stderr, "--player %s --seed %u --later %u, day %d: %s\n", wishes.player.c_str(), wishes.seed, wishes.later,
                 life.day(), fault.what.c_str());
    return 1;
  }
  return 0;
}

int main(int count, char** words) {
  Wishes wishes;
  if (!Read(count, words, wishes)) return std::fputs("tools/play_month --help tells what it understands\n", stderr), 2;
  engine::SetLogSink([&](engine::Severity severity, const std::string& line) {
    if (severity == engine::Severity::Error || wishes.verbose) std::fprintf(stderr, "%s\n", line.c_str());
  });
  return wishes.plays ? PlayLife(wishes) : PlayMonth(wishes);
}
