#include "game/live/recall/recall_presents.h"

#include <algorithm>

#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/config/counted_items.h"
#include "game/config/item_text.h"
#include "game/player/hotel_item_model.h"
#include "game/ui/rewards/reward_flight.h"
#include "game/ui/windows/tip_box.h"

namespace Vantrel {

void ShowPresents(const Ref<Node>& list, const std::string& cell, const std::vector<int>& items, const std::vector<int>& counts) {
  if (!list) return;
  for (const auto& [item, count] : Counted(items, counts)) {
    Ref<Node> made = MakeFromTemplate(cell, list);
    if (!made) return;
    made->Find<Image>("Image")->picture = HotelItemModel::Instance().GetItemSprite(item);
    made->Find<Label>("Text")->SetText(GetItemText(item, count));
  }
}

// From its own cell where `from` is the list.
void FlyPresents(const Ref<Node>& from, const std::vector<int>& items, const std::vector<int>& counts) {
  for (std::size_t i = 0; i < std::min(items.size(), counts.size()); ++i) {
    const bool hasCell = from && i < from->Children().size();
    const Vec2 start = from ? Vec2((hasCell ? from->Children()[i] : from)->WorldPosition()) : Vec2();
    FlyToCounter(items[i], counts[i], start, {.seconds = kPresentsFly, .hasSpark = i == 0});
  }
}

void ShowPresentsTip(const std::string& title, const std::vector<int>& items, const std::vector<int>& counts, const Ref<Node>& at) {
  std::vector<TipBoxItemsController::TipBoxItemInfo> presents;
  for (const auto& [item, count] : Counted(items, counts)) presents.push_back({.ItemId = item, .ItemCount = count});
  TipBoxItemsController::ShowTip(title, presents, at, TipBoxItemsController::TipBoxItemDir::Down, 0, 50);
}

}  // namespace Vantrel
