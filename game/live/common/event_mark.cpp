#include "game/live/common/event_mark.h"

#include "engine/animation/animator.h"
#include "engine/ui/button.h"
#include "game/sdk/storage/records/hotel.h"
#include "game/sdk/storage/storage_manager.h"

namespace Vantrel {

COMPONENT(EventMark);

constexpr int kBetweenHops = 3, kBetweenShakes = 5;  // seconds

static auto& Tapped() { return StorageManager::Instance().GetStorage<StorageHotel>().ActivityListButtonPopState(); }

void EventMark::MarkNew(const std::string& key) {
  key_ = key;
  if (Tapped().Get(key_)) return;
  node->GetOrAdd<Button>()->click.Add([this] {
    Tapped().Set(key_, true);
    Show();
  });
}

void EventMark::OnFrame(float seconds) {
  if ((sinceShown_ += seconds) < 1) return;
  sinceShown_ = 0;
  ++seconds_;
  Show();
  Ref<Animator> animator = node->Get<Animator>();
  if (!animator) return;
  if (waits()) {
    if (seconds_ % kBetweenHops == 0) animator->Play("hop");
  } else if (ends() && seconds_ % kBetweenShakes == 0) animator->Play("shake");
}

void EventMark::Show() {
  const bool hasSomething = waits(), isNew = !hasSomething && !key_.empty() && !Tapped().Get(key_);
  for (auto [part, shown] : {std::pair{"New", isNew}, {"Halo", isNew || hasSomething}, {"Reminder", hasSomething}})
    if (Ref<Node> found = node->Find(part)) found->SetActive(shown);
}

}  // namespace Vantrel
