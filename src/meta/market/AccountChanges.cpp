/*
 * Carries the outcome of a payment from the server to the client's copy of the account. TakeFrom
 * fills the lists from the response to the taking of items, and Apply repeats them on the client's
 * storage and then tells the listeners.
 */
#include "meta/market/AccountChanges.h"

#include "core/events/EventBus.h"
#include "core/events/GameEvents.h"
#include "engine/log/Log.h"
#include "items/account/IAccount.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/events/CurrencyEvents.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/mailbox/MailboxEvents.h"
#include "meta/market/InternalOperations.h"

namespace meta::market {

using core::UniqueId;

// Moves the three lists out, so don't read them from `taken` afterwards; its other members stay
// usable. SpentCurrencies isn't set here: the deal does that itself.
void AccountChanges::TakeFrom(TakeItemsFromAccountItemOperationResponse& taken) {
  ChangedContainerIds = std::move(taken.ChangedContainerIds);
  DeletedItemIds = std::move(taken.DeletedItemIds);
  ChangedItems = std::move(taken.ChangedItems);
}

bool AccountChanges::Apply(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner,
                           const engine::Logger& logger) const {
  // Comes before the account is looked up, so a response without item changes succeeds even
  // without an inventory. It also publishes nothing, not even the request for the mailbox.
  if (DeletedItemIds.empty() && ChangedItems.empty()) return true;
  const items::IAccount* account = context.GetAccount(owner);
  if (!account || !account->GetInventory()) {
    logger.Error("Inventory in null");
    return false;
  }
  // Changed items are stacks that have become smaller: they have no contents.
  std::vector<items::ItemDto> changedItems;
  for (const items::ItemWithContainerDto& changed : ChangedItems) changedItems.push_back(changed.Item);
  if (!items::ItemsContainerUtils::ModifyItemsInStorage(DeletedItemIds, changedItems, context.ItemsManager(), *account,
                                                        nullptr, logger))
    return false;

  // Events follow only after the storage was modified, so their listeners find the new state.
  core::IEventPublisher& events = context.EventPublisher();
  for (const items::ItemDto& changed : changedItems) items::Utils::PublishItemChanged(context, changed.Id);
  for (const UniqueId& id : ChangedContainerIds) items::Utils::PublishContainerChanged(context, id);
  for (const items::ItemAsResource& spent : SpentCurrencies) {
    items::EventPublisherUtils::PublishCurrencySpentEvents(events, account->GetId(), UniqueId::Empty, spent,
                                                           context.FindPlayerIdByConnectionId(owner));
  }
  events.Publish(RequestMailboxRefreshEventArgs());
  events.Publish(core::AccountBalanceChangedEventArgs());
  return true;
}

}  // namespace meta::market
