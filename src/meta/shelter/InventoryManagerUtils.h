#pragma once

#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/model/IItemsManager.h"

namespace meta {

// The inventory gets pages of these templates.
class InventoryPagesUpgradeEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(InventoryPagesUpgradeEventArgs)
  std::vector<core::UniqueId> InventoryPagesTemplates;
};

namespace InventoryManagerUtils {

// The manager's item of that id, or else a new one with all its contents. Null when it can't be made.
items::ItemPtr GetInventoryItem(const items::InventoryDto& inventoryDto, items::IItemsManager& itemsManager);

}  // namespace InventoryManagerUtils
}  // namespace meta
