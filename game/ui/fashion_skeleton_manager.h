// Makes the characters that windows show in staff outfits: one a frame, so that a page full of them doesn't halt the game.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/framework/manager.h"
#include "game/ui/skeleton_controller.h"

namespace Vantrel {

class FashionSkeletonManager : public Manager<FashionSkeletonManager> {
 public:
  using Made = std::function<void(Ref<SkeletonController>)>;

  int CreateTask(std::string skeletonFile, Made cb);  // empty when there is no such character; gives the task's id
  void RemoveTask(int id);
  void Release();  // those that still wait are not made

  void OnFrame(float) override;

 private:
  struct Task {
    int id;
    std::string skeletonFile;
    Made made;
  };
  Ref<SkeletonController> Create(const std::string& skeletonFile);

  int lastId_ = 0;
  std::vector<Task> tasks_;
};

}  // namespace Vantrel
