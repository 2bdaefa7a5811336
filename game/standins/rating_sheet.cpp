// Takes the stars that a phone's store would get.
#include "game/plugins/rating_sheet.h"
#include "engine/scene/component_class.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "game/standins/sheet.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

class RatingSheetController : public UIWindowController {
  DESCRIBED(RatingSheetController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/RatingSheet", UIWindowType::Fixed};

  void PrivateAwake() override {
    BindWayOut("Sheet/Back", [this](auto&) { SinkSheet(this); });
    BindClick("Sheet/Send", [this](auto&) { SinkSheet(this); });
    for (std::size_t star = 0; star < Stars()->ChildCount(); ++star)
      BindClick(Stars()->Child(star), [this, star](auto&) { Give(star + 1); });
  }
  void Show() {
    Give(0);
    RaiseSheet(this);
  }

 private:
  Ref<Node> Stars() const { return GetItem("Sheet/Stars"); }
  void Give(std::size_t stars) {
    for (std::size_t star = 0; star < Stars()->ChildCount(); ++star)
      Stars()->Child(star)->Get<Image>()->picture = Picture::Named(star < stars ? "plain_star_on" : "plain_star_off");
    GetItem<Button>("Sheet/Send")->interactable = stars > 0;
  }
};
COMPONENT(RatingSheetController);

static const Answered kShown =
    TheRatingSheet().show.Answer([] { return static_cast<bool>(UIManager::Instance().Open<RatingSheetController>()); });

}  // namespace Vantrel
