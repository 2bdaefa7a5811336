// Fragments: enough of one kind become an item, and a box holds some of a kind that chance chooses.
#pragma once

#include <optional>
#include <vector>

#include "game/config/rows/home_rows.h"
#include "game/player/user_data.h"

namespace Vantrel {

class ItemFragmentSubSystem : public GlobalSystem<ItemFragmentSubSystem> {
 public:
  void ReLoadConfig();
  bool IsFragment(int id) const;
  bool WillRandomFragment(const ItemData& item) const { return item.id == UserData::fragment_box; }
  ItemData Random(const ItemData& box) const;  // anything else comes back as it is

  int GetFragment2ItemCost(int id) const;
  bool CosumeFragment2Item(int id) const;  // whether the player has enough; nothing is spent
  std::optional<ItemData> Fragment2Item(int id, int count) const;

 private:
  int Target(int id) const;
  std::vector<Config::TableFragment> configs_;
};

}  // namespace Vantrel
