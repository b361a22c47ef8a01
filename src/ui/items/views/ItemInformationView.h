#pragma once

#include "engine/locale/LocalizedString.h"
#include "items/model/ItemStatusId.h"
#include "ui/framework/BaseView.h"

namespace items {
class Item;
}

namespace ui {

// The head of an item's panel: name, rarity and category, status, weight, size and price.
class ItemInformationView final : public BaseView {
 public:
  ENGINE_TYPE(ItemInformationView)

  // The statuses are shown besides those that the item has.
  void InitializeFrom(const items::Item& item, items::ItemStatusId forceStatuses);
  void SetTitle(const engine::LocalizedString& title) const;
};

}  // namespace ui
