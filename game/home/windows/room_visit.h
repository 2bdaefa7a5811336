// How developers get into a room as long as no event leads there: ./play --room 501. The player gets the eggs that it takes, for as
// long as the visit lasts, and a counter for them. This goes when the event comes.
#pragma once

#include "game/home/room_manager.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

class RoomVisitController : public UIWindowController {
  DESCRIBED(RoomVisitController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"Home/RoomVisit", UIWindowType::Fixed};
  static void Visit(int roomId, std::function<void()> onHome);  // `onHome`: the way back to the hotel

  void PrivateAwake() override;
  void AddEventListener() override;
  void Show(std::function<void()> onHome, Answers visit, OrderedMap<int, int> owned);
  void OnCloseWindow(bool destroy) override;

 private:
  void ShowCounts();
  std::function<void()> onHome_;
  Answers visit_;  // what is otherwise while it lasts
  OrderedMap<int, int> owned_;  // before the visit, by resource
};

}  // namespace Vantrel
