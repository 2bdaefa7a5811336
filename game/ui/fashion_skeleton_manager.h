// Creates the characters that windows show in staff outfits: one per frame, so that a window with many characters doesn't stall the
// game.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/framework/manager.h"
#include "game/ui/skeleton_controller.h"

namespace Vantrel {

class FashionSkeletonManager : public Manager<FashionSkeletonManager> {
 public:
  using Callback = std::function<void(Ref<SkeletonController>)>;

  // Calls back with the character, or with null if it doesn't exist. Returns an id for RemoveTask.
  int CreateTask(std::string skeletonFile, Callback callback);
  void RemoveTask(int id);
  void Release();  // removes all waiting tasks

  void OnFrame(float) override;

 private:
  struct Task {
    int id;
    std::string skeletonFile;
    Callback callback;
  };
  Ref<SkeletonController> Create(const std::string& skeletonFile);

  int lastId_ = 0;
  std::vector<Task> tasks_;
};

}  // namespace Vantrel
