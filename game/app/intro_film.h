// The film before a player's first day: once in a life, over all windows, with a button to skip it after a moment.
//
// It is a layout with an Animator, content/ui/Video/UICGVideo.layout, whose clip "film" is played to its end; texts in
// CG/CGSubtitle.txt go with it when it has a CGSubtitleDisplayer. There is no film yet: then the game goes on at once.
#pragma once

#include <functional>

#include "engine/scene/node.h"
#include "game/framework/manager.h"

namespace Vantrel {

class CGVideoManager : public Manager<CGVideoManager> {
 public:
  void TryStartCG(std::function<void()> onStart, std::function<void()> onEnd);  // the second also when there is nothing to see
  void StopVideo();
  bool IsVideoPlaying() const { return static_cast<bool>(film_); }

 private:
  Ref<Node> film_;
  std::function<void()> onEnd_;
};

}  // namespace Vantrel
