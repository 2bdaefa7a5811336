// Fragments: enough of one kind can be exchanged for an item. A fragment box contains fragments of a random kind.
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
  bool WillRandomFragment(const ItemData& item) const { return item.id == UserData::fragment_box; }  // whether it is a box
  ItemData Random(const ItemData& box) const;  // draws the fragments that the box contains; returns other items unchanged

  // `id` is a fragment's.
  int GetFragment2ItemCost(int id) const;  // how many fragments an item costs
  bool ConsumeFragment2Item(int id) const;  // whether the player has enough fragments; despite its name, it consumes none
  std::optional<ItemData> Fragment2Item(int id, int count) const;  // the item for `count` fragments; nullopt: too few

 private:
  static int ItemFor(int fragment);
  std::vector<Config::TableFragment> configs_;
};

}  // namespace Vantrel
