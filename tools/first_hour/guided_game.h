// The whole game as new players meet it, with its guides. For tests.
#pragma once

#include "game/app/played_game.h"
#include "game/guide/level_guide.h"

namespace Vantrel {

class GuidedGameTest : public PlayedGameTest {
 protected:
  GuidedGameTest() {
    Features::only.clear();
    Time().SetUtc(1'767'268'800'000);  // or what was bought would never come: a level takes the machine no time
  }

  // From the first sight of the hotel on, with scripts of different widths on screens of different shapes.
  void PlayOnEachScreen(const std::function<void()>& player) {
    for (auto [language, width, height] : {std::tuple{"en", 1920, 1080}, {"ru", 2400, 1080}, {"th", 1024, 768}}) {
      SCOPED_TRACE(language);
      fs::remove_all(data);
      auto play = [&] {
        Agree();
        UntilHotel();
        player();
      };
      Play(play, {.width = width, .height = height}, language);
    }
  }
};

}  // namespace Vantrel
