#pragma once

#include <span>
#include <vector>

#include "core/events/EventBus.h"
#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/model/IItemsManager.h"

namespace meta {

class AccountContext;

// The inventory gets pages of these templates.
class InventoryPagesUpgradeEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(InventoryPagesUpgradeEventArgs)
  std::vector<core::UniqueId> InventoryPagesTemplates;
};

namespace InventoryManagerUtils {

// The manager's item of that id, or else a new one with all its contents. Null when it can't be made.
items::ItemPtr GetInventoryItem(const items::InventoryDto& inventoryDto, items::IItemsManager& itemsManager);

// The inventory grows with modules that bring pages, and by purchases. In the name of the context, which has to outlive
// the subscriptions.
void SubscribeToEvents(core::IEventSubscriber& eventSubscriber, AccountContext& accountContext);
// Templates that are none of a page are passed over, with an Error in the log.
void AddPagesToInventory(AccountContext& accountContext, std::span<const core::UniqueId> newPageTemplates);

}  // namespace InventoryManagerUtils
}  // namespace meta
