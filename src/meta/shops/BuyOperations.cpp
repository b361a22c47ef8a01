/*
 * Carries out purchases in shops, at home and in raids, as pairs of request and response. A
 * request's ExecuteLocally tries the purchase and keeps only its shop changes, which RevertLocally
 * can take back; ExecuteAuthoritative buys for good and answers with what changed. The response's
 * ExecuteLocally brings that answer into the local items through Apply. Both kinds share
 * TryExecute, FillFrom and Apply, and differ mainly in how they make the ItemsBuyer, which does
 * the buying and can undo it.
 */
#include "meta/shops/BuyOperations.h"

#include <algorithm>

#include "core/events/EventBus.h"
#include "core/events/GameEvents.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccount.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/events/CurrencyEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/ItemChanges.h"
#include "meta/shops/Commodities.h"
#include "meta/shops/ItemsBuyer.h"
#include "meta/shops/ShopEvents.h"

namespace meta {

using items::Item;
using items::ItemOperationPtr;

void BuyItemOperationRequest::Describe(engine::TypeBuilder<BuyItemOperationRequest>& t) {
  t.TypeId("BuyItemOperationRequest").Base<AbstractShopItemOperationRequest>().Mark(core::kSentByClients);
  t.Field("BuyingItems", &BuyItemOperationRequest::BuyingItems);
}

void BuyItemOperationResponse::Describe(engine::TypeBuilder<BuyItemOperationResponse>& t) {
  t.TypeId("BuyItemOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("NpcId", &BuyItemOperationResponse::NpcId);
  t.Field("DeletedItemIds", &BuyItemOperationResponse::DeletedItemIds);
  t.Field("ChangedItems", &BuyItemOperationResponse::ChangedItems);
  t.Field("SpentCurrencies", &BuyItemOperationResponse::SpentCurrencies);
  t.Field("BoughtItems", &BuyItemOperationResponse::BoughtItems);
  t.Field("BoughtItemContainers", &BuyItemOperationResponse::BoughtItemContainers);
}

void BuyItemInSessionOperationRequest::Describe(engine::TypeBuilder<BuyItemInSessionOperationRequest>& t) {
  t.TypeId("BuyItemInSessionOperationRequest").Base<AbstractShopItemOperationRequest>().Mark(core::kSentByClients);
  // The types for raids give their fields explicit keys, unlike those for home. A new field needs
  // a key that isn't taken.
  t.Field("BuyingItems", &BuyItemInSessionOperationRequest::BuyingItems).Key(4);
  t.Field("TargetContainer", &BuyItemInSessionOperationRequest::TargetContainer).Key(5);
}

void BuyItemInSessionOperationResponse::Describe(engine::TypeBuilder<BuyItemInSessionOperationResponse>& t) {
  t.TypeId("BuyItemInSessionOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("NpcId", &BuyItemInSessionOperationResponse::NpcId).Key(2);
  t.Field("DeletedItemIds", &BuyItemInSessionOperationResponse::DeletedItemIds).Key(3);
  t.Field("ChangedItems", &BuyItemInSessionOperationResponse::ChangedItems).Key(4);
  t.Field("SpentCurrencies", &BuyItemInSessionOperationResponse::SpentCurrencies).Key(5);
  t.Field("BoughtItems", &BuyItemInSessionOperationResponse::BoughtItems).Key(6);
  t.Field("BoughtItemContainers", &BuyItemInSessionOperationResponse::BoughtItemContainers).Key(7);
  t.Field("EquipmentDto", &BuyItemInSessionOperationResponse::EquipmentDto).Key(8);
  t.Field("HasDroppedItems", &BuyItemInSessionOperationResponse::HasDroppedItems).Key(9);
}

// Takes the name from the operation's own type, so that code shared in the abstract base logs
// under the concrete request.
static engine::Logger LogOf(const items::AbstractItemOperation& operation) {
  return engine::Logger::Get(operation.GetType().Name());
}

// --- Purchases at home and in raids

std::unique_ptr<ItemsBuyer> AbstractBuyItemOperationRequest::TryExecute(std::unique_ptr<ItemsBuyer> buyer,
                                                                        const engine::Logger* logger,
                                                                        bool ignoreEvents) {
  // Without a buyer the result is null as well, so callers have only one failure to check.
  // ErrorCode then keeps the value it had.
  if (!buyer || buyer->TryBuyItems(BuyingItems, ignoreEvents)) return buyer;
  // A purchase can fail halfway, so what was already done is taken back before the failure is
  // reported. Only a failed revert is logged here, and only if there is a logger.
  if (!buyer->RevertAll() && logger) logger->Fatal("Failed to revert buying items");
  // The buyer's code replaces the request's only if there is one, so that None doesn't wipe out an
  // earlier value. ExecuteAuthoritative passes ErrorCode on in the failed response.
  if (buyer->ErrorCode != items::ErrorCodes::None) ErrorCode = buyer->ErrorCode;
  return nullptr;
}

bool AbstractBuyItemOperationRequest::ExecuteLocally(items::ItemsOperationContext& context,
                                                     const core::ConnectionIdPtr& owner) {
  // The whole purchase is tried, without a logger and with events ignored, to find out whether it
  // works. The bought items don't stay: they come with the response.
  std::shared_ptr<ItemsBuyer> buyer = TryExecute(TryCreateItemsBuyer(context, owner, nullptr), nullptr, true);
  if (!buyer) return false;
  if (!buyer->RevertAll()) {
    LogOf(*this).Error("Can't revert all local changes while execute locally");
    return false;
  }
  // Has to follow RevertAll, which takes back the shop's part too. After this only the shop shows
  // the purchase.
  if (!buyer->ReapplyShopChanges()) {
    LogOf(*this).Error("Can't reapply local shop changes while execute locally");
    return false;
  }
  // Set only after everything worked, so RevertLocally finds a buyer just when there are shop
  // changes to take back.
  _localResult = std::move(buyer);
  return true;
}

bool AbstractBuyItemOperationRequest::RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) {
  if (!_localResult) {
    LogOf(*this).Error("Incorrect method call order, call ExecuteLocally first");
    return false;
  }
  // Only the shop changes are left to undo; ExecuteLocally has already reverted the rest.
  if (_localResult->RevertShopChanges()) return true;
  LogOf(*this).Error("Can't revert shop changes while revert locally");
  return false;
}

std::string AbstractBuyItemOperationResponse::ToString() const {
  return AbstractItemOperationResponse::ToString() + " CurrenciesSpent=[" + ShoppingUtils::ToLogText(SpentCurrencies) +
         "]";
}

// Moves the result lists out of the buyer, so whoever still needs them has to read them before
// this call.
void AbstractBuyItemOperationResponse::FillFrom(const AbstractBuyItemOperationRequest& request, ItemsBuyer& buyer,
                                                items::ItemsOperationContext& context) {
  OperationId = request.OperationId;
  NpcId = request.NpcId;
  DeletedItemIds = std::move(buyer.TotalDeletedItemIds);
  // Goes through the response's own list, as the buyer's has just been moved away.
  for (const core::UniqueId& id : DeletedItemIds) context.ItemsManager().Erase(id);
  // The full state after the purchase is sent, not the difference, which is what TryUpdate in
  // Apply takes.
  for (const auto& [id, item] : buyer.TotalChangedItems)
    ChangedItems.push_back(items::ItemFactory::CreateDtoFrom(*item));
  SpentCurrencies = std::move(buyer.SpentCurrencies);
  BoughtItems = std::move(buyer.BoughtItems);
  BoughtItemContainers = std::move(buyer.BoughtItemContainers);
}

// Applies the answer in a fixed order: changed items, deleted items, bought items, equipment,
// contents of containers, and then the events about the purchase. The first step that fails ends
// it with false; what was applied before stays, and the events at the end aren't published.
bool AbstractBuyItemOperationResponse::Apply(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner,
                                             const engine::Logger& logger, const items::EquipmentDto* equipmentDto) {
  items::IItemsManager& itemsManager = context.ItemsManager();
  items::IAccount* account = context.GetAccount(owner);
  if (!account) return false;
  std::vector<core::UniqueId> changedContainerIds;
  // Keeps each container once, in the order of the first change: three items deleted from one
  // container lead to a single event at the end.
  const auto addChanged = [&](const core::UniqueId& id) {
    if (std::ranges::find(changedContainerIds, id) == changedContainerIds.end()) changedContainerIds.push_back(id);
  };

  for (const items::ItemDto& dto : ChangedItems) {
    if (!itemsManager.TryUpdate(dto)) {
      logger.Error("Can't apply changes to item (ItemId={ItemId})", dto.Id);
      return false;
    }
    items::Utils::PublishItemChanged(context, dto.Id);
  }
  for (const core::UniqueId& id : DeletedItemIds) {
    // The parent is looked up while the item is still in its container, because it is needed
    // afterwards for the event. An item without a parent counts as a failure.
    const Item* item = context.FindItem(id);
    Item* parent = item ? item->Parent() : nullptr;
    if (!parent || !parent->Container()->RemoveItem(id)) {
      logger.Error("Can't remove deleted item from container (ItemId={ItemId},ContainerId={ContainerId})", id,
                   parent ? parent->Id() : core::UniqueId::Empty);
      return false;
    }
    addChanged(parent->Id());
    // Erased only after it has left the container, so that the container doesn't keep an item the
    // manager no longer knows.
    itemsManager.Erase(id);
  }
  // Bought items have to exist before the equipment and the containers below are applied, since
  // these can refer to them.
  for (const items::ItemDto& dto : BoughtItems) {
    if (!itemsManager.Create(dto)) {
      logger.Error("Failed to create bought item (ItemId={ItemId};DataId={DataId})", dto.Id, dto.TemplateId);
      return false;
    }
    if (!dto.ParentId.IsEmpty()) addChanged(dto.ParentId);
  }
  // Null for purchases at home, and in raids when the equipment didn't change. The event is
  // published even if the account has no equipment object.
  if (equipmentDto) {
    if (items::Equipment* equipment = account->GetEquipment())
      items::EquipmentFactory::ApplyChanges(itemsManager, *equipment, *equipmentDto);
    items::Utils::PublishContainerChanged(context, equipmentDto->Id);
  }
  for (const items::ItemsContainerDto& dto : BoughtItemContainers) {
    // The owner can be an item that was created just above, for example a bought backpack with
    // something in it.
    Item* item = context.FindItem(dto.OwnerItemId);
    if (!item || !item->IsContainer()) {
      logger.Error("Can't find owner item for container dto (OwnerItemId={OwnerItemId})", dto.OwnerItemId);
      return false;
    }
    items::ItemsContainerFactory::ApplyChanges(itemsManager, *item->Container(), dto);
  }

  // From here on the items are in their final state, so whoever handles these events can look up
  // everything that was bought.
  core::IEventPublisher& events = context.EventPublisher();
  items::EventPublisherUtils::PublishCurrencySpentEvents(events, account->GetId(), NpcId, SpentCurrencies,
                                                         context.FindPlayerIdByConnectionId(owner));
  events.Publish(core::AccountBalanceChangedEventArgs());
  std::vector<core::UniqueId> boughtItemIds;
  for (const items::ItemDto& dto : BoughtItems) boughtItemIds.push_back(dto.Id);
  events.Publish(ItemsBoughtEventArgs(account->GetId(), std::move(boughtItemIds)));
  for (const core::UniqueId& id : changedContainerIds) items::Utils::PublishContainerChanged(context, id);
  return true;
}

// --- In the shelter

std::unique_ptr<ItemsBuyer> BuyItemOperationRequest::TryCreateItemsBuyer(items::ItemsOperationContext& context,
                                                                         const core::ConnectionIdPtr& sender,
                                                                         const engine::Logger* logger) const {
  // Without an account there is no buyer: CanExecute then says no, and ExecuteAuthoritative
  // answers with a failure.
  items::IAccount* account = context.GetAccount(sender);
  if (!account) return nullptr;
  return ItemsBuyer::TryCreateForMeta({logger, context, account->GetId(), ShopId, NpcId, {}}, *account);
}

// Asks only whether a buyer can be made. Whether the items themselves can be bought turns out in
// TryBuyItems; the request for raids checks this earlier, with CanBuy.
bool BuyItemOperationRequest::CanExecute(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  return TryCreateItemsBuyer(context, owner, nullptr) != nullptr;
}

ItemOperationPtr BuyItemOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                               const core::ConnectionIdPtr& sender) {
  const engine::Logger log = LogOf(*this);
  // Unlike in ExecuteLocally, events aren't ignored, errors are logged and nothing is reverted
  // after a success.
  const std::unique_ptr<ItemsBuyer> buyer = TryExecute(TryCreateItemsBuyer(context, sender, &log), &log, false);
  if (!buyer) return items::FailedItemOperationResponse::Create(OperationId, ErrorCode);
  auto response = std::make_shared<BuyItemOperationResponse>();
  response->FillFrom(*this, *buyer, context);
  return response;
}

bool BuyItemOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                              const core::ConnectionIdPtr& owner) {
  static const engine::Logger kLog = engine::Logger::Get("BuyItemOperationResponse");
  if (!Apply(context, owner, kLog, nullptr)) return false;
  // Follows Apply, because the items don't exist before it.
  for (const items::ItemDto& dto : BoughtItems) items::Utils::PublishItemAdded(context, core::UniqueId::Empty, dto.Id);
  return true;
}

// --- In raids

std::unique_ptr<ItemsBuyer> BuyItemInSessionOperationRequest::TryCreateItemsBuyer(items::ItemsOperationContext& context,
                                                                                  const core::ConnectionIdPtr& sender,
                                                                                  const engine::Logger* logger) const {
  // Session currencies are needed below, so this kind of purchase is refused outside a battle
  // session. The logger is null for mere checks, which then fail silently.
  if (!context.IsBattleSession()) {
    if (logger) logger->Error("Buy item in session for battle session only");
    return nullptr;
  }
  items::IAccount* account = context.GetAccount(sender);
  // In a raid the currencies come from a container of their own, which is handed to the buyer next
  // to the account.
  const items::IItemsContainer* currencies = context.GetAccountSessionCurrencies(sender);
  if (!account || !currencies) {
    if (logger)
      logger->Error("No currencies (AccountId={AccountId})", account ? account->GetId() : core::UniqueId::Empty);
    return nullptr;
  }
  return ItemsBuyer::TryCreateForSession(
      {logger, context, account->GetId(), ShopId, NpcId, context.FindPlayerIdByConnectionId(sender)}, *account,
      *currencies);
}

bool BuyItemInSessionOperationRequest::CanExecute(items::ItemsOperationContext& context,
                                                  const core::ConnectionIdPtr& owner) {
  const std::unique_ptr<ItemsBuyer> buyer = TryCreateItemsBuyer(context, owner, nullptr);
  return buyer && buyer->CanBuy(BuyingItems);
}

ItemOperationPtr BuyItemInSessionOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                        const core::ConnectionIdPtr& sender) {
  const engine::Logger log = LogOf(*this);
  const std::unique_ptr<ItemsBuyer> buyer = TryExecute(TryCreateItemsBuyer(context, sender, &log), &log, false);
  if (!buyer) return items::FailedItemOperationResponse::Create(OperationId, ErrorCode);
  // Can't be null here: without an account TryCreateItemsBuyer would have returned no buyer.
  const items::IAccount& account = *context.GetAccount(sender);
  items::IItemStatusProvider& statuses = account.GetItemsProvider().ItemStatusProvider();
  // Has to run before FillFrom, which empties BoughtItems, and before the equipment's DTO is made,
  // which gets these statuses. Items that aren't containers, or whose container isn't inspected,
  // are left out.
  for (const items::ItemDto& dto : buyer->BoughtItems) {
    const Item* item = context.FindItem(dto.Id);
    if (item && item->IsContainer() && item->Container()->IsInspected()) statuses.SetIsInspected(dto.Id, true);
  }
  auto response = std::make_shared<BuyItemInSessionOperationResponse>();
  // Tells the receiver that at least one bought item found no place.
  response->HasDroppedItems = !buyer->NotPlacedItemsIds.empty();
  // The slots are sent only when the purchase changed them; otherwise the receiver passes null to
  // Apply and leaves its equipment alone.
  if (buyer->EquipmentChanged()) {
    response->EquipmentDto = items::EquipmentFactory::CreateSlotsOnlyDataDtoFrom(
        *account.GetEquipment(), items::ItemSlotAccess::ForOwner, &statuses);
  }
  response->FillFrom(*this, *buyer, context);
  return response;
}

bool BuyItemInSessionOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                       const core::ConnectionIdPtr& owner) {
  static const engine::Logger kLog = engine::Logger::Get("BuyItemInSessionOperationResponse");
  if (!Apply(context, owner, kLog, EquipmentDto ? &*EquipmentDto : nullptr)) return false;
  // Apply has returned false if there is no account, so it can be used here without a check.
  items::IItemStatusProvider& statuses = context.GetAccount(owner)->GetItemsProvider().ItemStatusProvider();
  // Marks the owner of each container that came with the response, so the player doesn't have to
  // search what was just bought.
  for (const items::ItemsContainerDto& dto : BoughtItemContainers) statuses.SetIsInspected(dto.OwnerItemId, true);
  return true;
}

}  // namespace meta
