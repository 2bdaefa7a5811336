// The art of a room that is shown: its background, what lies about until it has been cleaned, and its shows. All end with the room.
#pragma once

#include <functional>

#include "engine/graphics/picture.h"
#include "engine/scene/node.h"
#include "game/home/room_item.h"

namespace Vantrel {

class Room;

class RoomCleanController : public Component {  // on what lies about
  DESCRIBED(RoomCleanController, Component);
  METHOD(End);

 public:
  void End() {
    if (OnCleanEnd) OnCleanEnd();
  }
  void AddOnEnd(std::function<void()> call) { OnCleanEnd = std::move(call); }
  std::function<void()> OnCleanEnd;
};

class RoomGraphic : public Component {
 public:
  using Call = std::function<void()>;
  using AppearCall = std::function<void(const Ref<Animator>& plan)>;
  static Ref<RoomGraphic> Make(class Room& room);  // the node "Room_501" with the art

  bool IsReady() const { return static_cast<bool>(background_); }
  void WaitUntilReady(float longest, std::function<void(bool ready)> then);  // three frames more, for the first picture
  void ShowDirtyStuffRoot(bool shown);
  void ExecuteCleanEffect(Call done, AppearCall onPlan);  // a broom, the plan, and then the room is clean
  void ShowRoomBluePrint(AppearCall onAppear, Call onEnd);  // `onAppear` may hold it by the animator's speed
  void ShowComplete(std::vector<Ref<RoomItem>> items, Call done);  // all furniture comes in again, in the order of purchase
  static Picture CompleteImage(int artId);  // of the whole room: the plan

  void OnDestroy() override;

 private:
  Routine<> Wait(float longest, std::function<void(bool)> then);
  Routine<> ShowBluePrint(AppearCall onAppear, Call onEnd);
  Routine<> StartCompleteTimeLine(std::vector<Ref<RoomItem>> items, Call done);
  void InitDirtyStuff(bool shown);
  class Room* room_ = nullptr;
  Ref<Node> background_, dirt_, plan_;
};

}  // namespace Vantrel
