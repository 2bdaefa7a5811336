// All special offers at once on the main screen.
#include "tools/first_hour/test_special_offers.h"

namespace Vantrel {
namespace {

TEST_F(SpecialOffersTest, EachButtonOpensAWindowThatTheBackKeyCloses) {
  for (auto [width, height] : {std::pair{1920, 1080}, {2400, 1080}, {1024, 768}}) {
    fs::remove_all(data);  // a new player
    Time().SetUtc(kFirstOfJanuary);
    PlayInSecondWeek(
        [] {
          Screenshot("main");
          for (const SaleButtons& each : SaleButtons::All())
            for (const auto& [button, window] : each.buttons) {
              PressSaleButton(button);
              UntilOpen(window);
              Wait(1);
              Screenshot(button);
              constexpr int kMostTexts = 5;  // some windows show several texts first, and the back key leaves one at a time
              for (int i = 0; i < kMostTexts && UIManager::Instance().IsWindowOpen(window); ++i) PressBack();
              EXPECT_FALSE(UIManager::Instance().IsWindowOpen(window)) << window;
            }
        },
        {.width = width, .height = height});
  }
}

}  // namespace
}  // namespace Vantrel
