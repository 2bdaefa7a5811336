#include "game/framework/nodes/ui_node_wrapper.h"

#include "engine/base/log.h"
#include "engine/ui/button.h"

namespace Vantrel {

void UINodeWrapper::SetActive(bool active) const {
  if (node_ && node_->Active() != active) node_->SetActive(active);
}
void UINodeWrapper::LogMissing(std::string_view path) const {
  LogError("GetItem failed, window controller name : ", TypeName(typeid(*this)), ",  key = ", path);
}
Ref<Node> UINodeWrapper::GetItem(std::string_view path) const {
  Ref<Node> item = TryGetItem(path);
  if (!item) LogMissing(path);
  return item;
}
Ref<Button> UINodeWrapper::BindButton(std::string_view path, std::function<void()> action) const {
  Ref<Node> item = GetItem(path);
  if (!item) return nullptr;
  Ref<Button> button = item->GetOrAdd<Button>();
  button->click.Set(std::move(action));
  return button;
}

}  // namespace Vantrel
