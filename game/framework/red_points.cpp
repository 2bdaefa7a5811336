#include "game/framework/red_points.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/scene/component_class.h"
#include "engine/ui/label.h"

namespace Vantrel {

COMPONENT(RedPointController);

int RedPointCenter::FindKey(std::string_view key) {
  auto found = std::find(std::begin(Keys), std::end(Keys), key);
  return found == std::end(Keys) ? -1 : static_cast<int>(found - std::begin(Keys));
}

static int ParentOf(int index) {  // -1: none
  const std::string_view key = RedPointCenter::Keys[index];
  const std::size_t dot = key.rfind('.');
  return dot == key.npos ? -1 : RedPointCenter::FindKey(key.substr(0, dot));
}

void RedPointCenter::Set(std::string_view key, int count) {
  const int index = FindKey(key);
  if (index < 0) return LogError("there is no red point ", key);
  for (int other = 0; other < kKeys; ++other)
    if (ParentOf(other) == index) return LogError("the red point ", key, " is the sum of others and can't be set");
  Store(index, count);
}

int RedPointCenter::Get(std::string_view key) const {
  const int index = FindKey(key);
  return index < 0 ? 0 : counts_[index];
}

void RedPointCenter::Clear() {
  for (int index = 0; index < kKeys; ++index) Store(index, 0);
}

void RedPointCenter::Store(int index, int count) {
  if (counts_[index] == count) return;
  counts_[index] = count;
  Send(EventEnum::REDPOINT, index, count);
  const int parent = ParentOf(index);
  if (parent < 0) return;
  int sum = 0;
  for (int child = 0; child < kKeys; ++child)
    if (ParentOf(child) == parent) sum += counts_[child];
  Store(parent, sum);
}

void RedPointController::SetData(const std::string& key, const Ref<Node>& numText) {
  RedPointKey = key;
  NumText = numText;
  listeners_.RemoveAll();
  index_ = RedPointCenter::FindKey(key);
  if (index_ < 0) return LogError(node->Path(), ": there is no red point ", key);
  listeners_.Add(EventEnum::REDPOINT, {this, &RedPointController::OnChange});
  Refresh();
}

void RedPointController::OnCreate() {
  if (!RedPointKey.empty()) SetData(RedPointKey, NumText);
}

void RedPointController::OnChange(int index, int) {
  if (index == index_) Refresh();
}

void RedPointController::Refresh() {
  const int count = RedPointCenter::Instance().Get(RedPointKey);
  node->SetActive(count > 0);
  if (!NumText || count <= 0) return;
  if (Ref<Label> label = NumText->Get<Label>()) label->SetText(std::to_string(count));
}

}  // namespace Vantrel
