#pragma once

#include <span>
#include <vector>

#include "core/events/EventBus.h"
#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/model/IItemsManager.h"

namespace meta {

class AccountContext;

// The inventory gets new pages, made from these templates.
class InventoryPagesUpgradeEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(InventoryPagesUpgradeEventArgs)
  std::vector<core::UniqueId> InventoryPagesTemplates;
};

namespace InventoryManagerUtils {

// Returns the manager's item with the DTO's id, or makes it with all its contents. Null when that fails.
items::ItemPtr GetInventoryItem(const items::InventoryDto& inventoryDto, items::IItemsManager& itemsManager);
// Gives the client's inventory the state and the content that the meta side has told.
void ApplyInventory(items::Item& inventory, const items::InventoryDto& inventoryDto,
                    items::IItemsManager& itemsManager);

// Adds pages to the inventory when a shelter module or a purchase grants them. The context, which has to outlive the
// subscriptions, is their key.
void SubscribeToEvents(core::IEventSubscriber& eventSubscriber, AccountContext& accountContext);
// Ignores templates that are no pages, with an error in the log.
void AddPagesToInventory(AccountContext& accountContext, std::span<const core::UniqueId> newPageTemplates);

}  // namespace InventoryManagerUtils
}  // namespace meta
