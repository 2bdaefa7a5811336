#include "game/live/common/event_schedule.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "game/sdk/audio/audio_manager.h"

namespace Vantrel {

COMPONENT(EventSchedule);

void EventSchedule::Run(float from, float to, float seconds) {
  shown_ = std::min(from, to);
  to_ = to;
  speed_ = (to_ - shown_) / seconds;
  ShowProgress(shown_);
  if (speed_ == 0) ShowResult();
}

void EventSchedule::OnFrame(float seconds) {
  if (speed_ == 0) return;
  shown_ = std::min(to_, shown_ + speed_ * seconds);
  ShowProgress(shown_);
  if (shown_ < to_) return;
  speed_ = 0;
  if (to_ < 1) return ShowResult();
  AudioManager::PlaySound("sfx_mysterybox_turn");
  Ref<Animator> gift = node->Get<Animator>();
  if (!gift || !gift->Play("Schedule_exchange")) ShowResult();
}

void EventSchedule::ShowProgress(float share) {
  if (Ref<Slider> bar = node->Find<Slider>("Root/Slider")) bar->Set(share);
}

void EventSchedule::ShowFull(bool isFull) const {
  if (Ref<Node> shine = node->Find("Root/vfx_BG")) shine->SetActive(isFull);
  if (Ref<Image> fill = node->Find<Image>("Root/Slider/Fill"))
    fill->picture = Picture::Named(isFull ? "bar_fill_m_leaf" : "bar_fill_m_honey");
}

}  // namespace Vantrel
