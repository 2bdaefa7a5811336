// A button in the main screen's list of events, for all that comes and goes: live events, offers, films.
//
//   answers += MainUIController::EventButtons().Take(MainUIController::ButtonType::PrivilegeCard, [this](const Ref<Node>& list) {
//     return EventButton::Make(list, "UI/EventPrivilegeCard/UIPrivilegeCardButton", [this] { return left_(); }, [] { Open(); });
//   });
//
// Its layout begins with "use=UI/Kit/EventButton".
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/scene/component_class.h"
#include "game/framework/values/time_text.h"

namespace Vantrel {
using namespace engine;

class EventButton : public Component {
  DESCRIBED(EventButton, Component);

 public:
  // `left`: milliseconds until it is over; at 0 there is no button, and one that is there goes. Without `left` it stays.
  static Ref<Node> Make(const Ref<Node>& list, const std::string& layout, std::function<std::uint64_t()> left,
                        std::function<void()> open, TimeStyle style = TimeStyle::Event);
  std::function<bool()> isOver;  // but its rewards are still there: it says so in place of the time
  void OnFrame(float seconds) override;

 private:
  void ShowTime();
  std::function<std::uint64_t()> left_;
  TimeStyle style_ = TimeStyle::Event;
  float sinceShown_ = 0;
};

}  // namespace Vantrel
