#include <cstdio>

#include "engine/base/log.h"
#include "engine/platform/app.h"
#include "game/app/game_main.h"

int main(int count, char** words) {
  engine::AppOptions options;
  if (std::string wrong = engine::ReadOptions(count, words, options); !wrong.empty()) {
    std::fprintf(stderr, "%s\n%s", wrong.c_str(), engine::kOptionsHelp);
    return 2;
  }
  if (options.help) {
    std::printf("Vantrel: a seaside hotel, its guests and you.\n%s", engine::kOptionsHelp);
    return 0;
  }
  options.packs = options.packs || engine::kShipping;
  return engine::RunApp(options, Vantrel::StartGame);
}
