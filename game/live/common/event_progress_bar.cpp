#include "game/live/common/event_progress_bar.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "game/sdk/audio/audio_manager.h"

namespace Vantrel {

COMPONENT(EventProgressBar);

void EventProgressBar::Run(float from, float to, float seconds) {
  share_ = std::min(from, to);  // the bar never moves backwards
  targetShare_ = to;
  sharePerSecond_ = (targetShare_ - share_) / seconds;
  ShowProgress(share_);
  if (sharePerSecond_ == 0) ShowResult();
}

void EventProgressBar::OnFrame(float seconds) {
  if (sharePerSecond_ == 0) return;
  share_ = std::min(targetShare_, share_ + sharePerSecond_ * seconds);
  ShowProgress(share_);
  if (share_ < targetShare_) return;
  sharePerSecond_ = 0;
  if (targetShare_ < 1) return ShowResult();
  AudioManager::PlaySound("sfx_mysterybox_turn");
  Ref<Animator> gift = node->Get<Animator>();
  const bool isFlipping = gift && gift->Play("Schedule_exchange");
  if (!isFlipping) ShowResult();  // otherwise the clip calls exchange(), which calls ShowResult()
}

void EventProgressBar::ShowProgress(float share) {
  if (Ref<Slider> bar = node->Find<Slider>("Root/Slider")) bar->Set(share);
}

void EventProgressBar::ShowResult() {
  const bool isFull = targetShare_ >= 1;
  if (Ref<Node> shine = node->Find("Root/vfx_BG")) shine->SetActive(isFull);
  if (Ref<Image> fill = node->Find<Image>("Root/Slider/Fill"))
    fill->picture = Picture::Named(isFull ? "bar_fill_m_leaf" : "bar_fill_m_honey");
}

}  // namespace Vantrel
