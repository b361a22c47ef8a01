#include "meta/shelter/InventoryManagerUtils.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/containers/IItemsContainer.h"
#include "items/dto/ItemFactory.h"

namespace meta {

void InventoryPagesUpgradeEventArgs::Describe(engine::TypeBuilder<InventoryPagesUpgradeEventArgs>& t) {
  t.Base<core::GameEventArgs>();
  t.Field("InventoryPagesTemplates", &InventoryPagesUpgradeEventArgs::InventoryPagesTemplates);
}

namespace InventoryManagerUtils {

static const engine::Logger _log = engine::Logger::Get("InventoryManagerUtils");

items::ItemPtr GetInventoryItem(const items::InventoryDto& inventoryDto, items::IItemsManager& itemsManager) {
  if (items::Item* known = itemsManager.Find(inventoryDto.ItemDto.Id)) {
    _log.Info("Inventory found in items manager. InventoryId={InventoryId}", known->Id());
    return known->shared_from_this();
  }
  items::ItemPtr inventory = itemsManager.Create(inventoryDto.ItemDto);
  if (!inventory || !inventory->IsContainer()) {
    _log.Error("Can't create inventory from Dto (ItemDto={ItemDto})", inventoryDto.ItemDto);
    return nullptr;
  }
  items::ItemsContainerFactory::ApplyChanges(itemsManager, *inventory->Container(), inventoryDto.ItemsContainerDto);
  return inventory;
}

}  // namespace InventoryManagerUtils
}  // namespace meta
