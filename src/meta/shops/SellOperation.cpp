/*
 * Takes items out of an account, lowers a shop's money by their price and pays the account in
 * currency stacks. Authority and client run the same loop, SellAll, in which Sell checks an item
 * with CanSell, charges the shop, removes the item and calls TryIncreaseCurrencies. Sold items are
 * recorded in one undo list and currency changes in another; a failure has to undo the currencies
 * first and the items second. The authority makes the result final and answers with the new and
 * grown stacks. The client undoes its currency changes and waits for that answer, which applies
 * itself through its own ExecuteLocally.
 */
#include "meta/shops/SellOperation.h"

#include <algorithm>

#include "core/events/EventBus.h"
#include "core/events/GameEvents.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/AccountCounters.h"
#include "items/account/AccountUtils.h"
#include "items/account/IAccount.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/components/OriginComponents.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/events/CurrencyEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/resources/ShoppingUtils.h"
#include "meta/mailbox/DeathGiftData.h"
#include "meta/shops/Commodities.h"
#include "meta/state/ShopComponent.h"

namespace meta {

using items::Item;
using items::PriceDto;
using items::StackableComponent;

static const engine::Logger kLog = engine::Logger::Get("SellItemOperationRequest");

void SellItemOperationRequest::Describe(engine::TypeBuilder<SellItemOperationRequest>& t) {
  t.TypeId("SellItemOperationRequest").Base<AbstractShopItemOperationRequest>().Mark(core::kSentByClients);
  t.Field("SellingItems", &SellItemOperationRequest::SellingItems);
}

void SellItemOperationResponse::Describe(engine::TypeBuilder<SellItemOperationResponse>& t) {
  t.TypeId("SellItemOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("NpcId", &SellItemOperationResponse::NpcId);
  t.Field("AddedItems", &SellItemOperationResponse::AddedItems);
  t.Field("ChangedItems", &SellItemOperationResponse::ChangedItems);
  t.Field("EarnedCurrencies", &SellItemOperationResponse::EarnedCurrencies);
}

void InAppItemSoldEventArgs::Describe(engine::TypeBuilder<InAppItemSoldEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

static ShopComponent* FindShop(const items::ItemsOperationContext& context, const core::UniqueId& shopId) {
  Item* shop = context.FindItem(shopId);
  return shop ? shop->GetComponent<ShopComponent>() : nullptr;
}

static const items::TrackingComponent* GetPurchase(const Item& item) {
  const auto* tracking = item.GetComponent<items::TrackingComponent>();
  return tracking && tracking->TrackingType() == items::TrackingType::InAppPurchase ? tracking : nullptr;
}

// Keeps each id once, so that selling five items from one bag gives one change notice for that
// bag.
void SellItemOperationRequest::AddChangedContainer(const core::UniqueId& id) {
  if (std::ranges::find(_changedContainerIds, id) == _changedContainerIds.end()) _changedContainerIds.push_back(id);
}

// Clearing the list matters because the request lives on after ExecuteLocally: a later
// RevertLocally then announces just the containers it touches itself.
void SellItemOperationRequest::PublishContainerChanges(items::ItemsOperationContext& context) {
  for (const core::UniqueId& id : _changedContainerIds) items::Utils::PublishContainerChanged(context, id);
  _changedContainerIds.clear();
}

// --- Selling one item

// Returns false. Only the authority tells the log why.
template <class... Values>
static bool Fail(bool isAuthority, std::string_view message, const Values&... values) {
  if (isAuthority) kLog.Error(message, values...);
  return false;
}

// Changes neither items nor shop; ErrorCode is the one thing it writes. It runs right before each
// entry is sold, so it sees the effect of earlier entries: with a stack of 30 and two entries of
// 20 for it, the first leaves 10 and the second fails at the quantity check.
bool SellItemOperationRequest::CanSell(const core::CountedUniqueId& selling,
                                       const items::ItemsOperationContext& context, const items::IAccount& account,
                                       bool isAuthority) {
  const auto fail = [&](std::string_view message, const auto&... values) {
    return Fail(isAuthority, message, values...);
  };
  const auto& [itemId, count] = selling;
  const ShopComponent* shop = FindShop(context, ShopId);
  if (!shop || shop->Shop.Status != ShopStatus::Opened) {
    return fail("Shop is not available (ShopId={ShopId};Status={Status})", ShopId,
                shop ? std::optional(shop->Shop.Status) : std::nullopt);
  }
  if (count < 1) return fail("Count must be greater than zero (Count={Count})", count);
  const Item* item = context.FindItem(itemId);
  // Only items of the account can be sold: the shop's own goods have a price, too.
  if (!item || !account.GetItemsProvider().FindItem(itemId, false, true))
    return fail("Can't find selling item (ItemId={ItemId})", itemId);
  const auto* chip = item->GetComponent<items::AuthenticatorChipComponent>();
  if (chip && chip->AccountId == account.GetId()) {
    ErrorCode = items::ErrorCodes::IsOwnChip;
    return fail("Selling item is the account's own chip (ItemId={ItemId})", itemId);
  }
  const items::Equipment* equipment = account.GetEquipment();
  if (equipment && equipment->IsInBodyPartSlot(itemId)) {
    ErrorCode = items::ErrorCodes::IsDefaultBodyPart;
    return fail("Selling item is a part of the body (ItemId={ItemId})", itemId);
  }
  // The assignment also resets ErrorCode to None on success, so the failures further down report
  // no specific code.
  ErrorCode = items::Utils::AddItemInteractionCheck(item, nullptr, nullptr).ErrorCode;
  if (ErrorCode != items::ErrorCodes::None)
    return fail("Selling item has to stay in its place (ItemId={ItemId})", itemId);
  // The price of a weapon includes its parts, so they can't be sold in addition to it.
  for (const Item* whole = item->Parent(); whole && items::GetSlots(*whole); whole = whole->Parent())
    if (std::ranges::find(SellingItems, whole->Id(), &core::CountedUniqueId::Value) != SellingItems.end())
      return fail("Selling item is part of another one (ItemId={ItemId};WholeItemId={WholeItemId})", itemId,
                  whole->Id());
  if (!items::ItemsContainerUtils::IsEmptyContainer(*item))
    return fail("Selling item contains other items inside (ItemId={ItemId})", itemId);
  // TryIncreaseCurrencies dereferences the inventory when it needs a new currency stack, so it
  // must exist before anything is taken.
  if (!account.GetInventory()) return fail("Inventory is null (InventoryId={InventoryId})", account.GetInventoryId());
  // The component carries the price. SellPriceManager removes it from items that no rule accepts,
  // which makes them unsellable here.
  if (!item->HasComponent<items::CommodityComponent>())
    return fail("Can't find sell price for item in shop (ItemId={ItemId},ShopId={ShopId})", itemId, ShopId);
  const auto* stack = item->GetComponent<StackableComponent>();
  if (count > 1 && !stack)
    return fail("Count greater than one applyable for stackable items only (Count={Count})", count);
  if (stack && stack->Quantity < count)
    return fail("Not enough quantity at stack (Count={Count};Quantity={Quantity})", count, stack->Quantity);
  return true;
}

// Keeps each step undoable by its order: the shop is charged, the item goes, the record is stored,
// the account is paid. Until the record is stored, this method has to clean up after itself; from
// then on the caller undoes a failure.
bool SellItemOperationRequest::Sell(const core::CountedUniqueId& selling, items::ItemsOperationContext& context,
                                    items::IAccount& account, bool isAuthority, Payment& payment) {
  if (!CanSell(selling, context, account, isAuthority)) return false;
  const auto& [itemId, count] = selling;
  ShopComponent* shop = FindShop(context, ShopId);
  Item* item = context.FindItem(itemId);
  auto* stack = item->GetComponent<StackableComponent>();
  // Must be filled while the item is still in its place. Selling 10 from a stack of 30 gives
  // IsRemoved false and leaves 20; selling all 30 removes the item with its quantity untouched, so
  // undoing adds units just in the first case. Price is the unit price times Count: 10 units at 5
  // make 50.
  RevertInformation sold{
      .Item = item->shared_from_this(),
      .IsRemoved = !stack || stack->Quantity == count,
      .ParentCache = items::ParentCache(*item, context, items::ItemSlotAccess::ForOwner),
      .Count = count,
      .Price = items::ShoppingUtils::Multiply(item->GetComponent<items::CommodityComponent>()->Price, count)};
  if (sold.ParentCache.IsOrphan()) return Fail(isAuthority, "Selling item without parent (ItemId={ItemId})", itemId);
  // Charging the shop doubles as the check that it can afford the item, so a list can fail
  // halfway: with 100 in the shop and two items at 60, the first passes and leaves 40, too little
  // for the second.
  if (!shop->TryDecreaseBalance(items::ShoppingUtils::ToDictionary(sold.Price)))
    return Fail(isAuthority, "Shop doesn't have enough money (ShopId={ShopId})", ShopId);
  if (!sold.IsRemoved) {
    stack->Quantity -= count;
  } else if (sold.ParentCache.RemoveFromParent(context, ErrorCode)) {
    // The item leaves the manager but can still come back: the record shares ownership of it, and
    // Revert returns it through AddPreviouslyRemovedItem. The authority erases it for good after
    // the whole list has succeeded.
    context.ItemsManager().Remove(itemId);
  } else {
    // No undo record exists yet, so Revert wouldn't give this money back to the shop.
    shop->IncreaseBalance(items::ShoppingUtils::ToDictionary(sold.Price));
    return false;
  }
  AddChangedContainer(sold.ParentCache.GetParentOrEquipmentId());
  const PriceDto price = sold.Price;
  _revertInformationList.push_back(std::move(sold));

  // Runs after the item has left, so the place it freed can take a new currency stack.
  if (!TryIncreaseCurrencies(price, context, account, payment)) {
    if (!isAuthority) ErrorCode = items::ErrorCodes::NotEnoughSpaceInStorage;
    return Fail(isAuthority, "Can't increase currencies on item sell (ItemId={ItemId},InventoryId={InventoryId})",
                itemId, account.GetInventoryId());
  }
  payment.EarnedCurrencies = items::ShoppingUtils::IncreaseCurrencies(payment.EarnedCurrencies, price);
  return true;
}

// Tops up existing stacks first and opens new ones for the rest. For 250 coins with a capacity of
// 100 and one stack at 70, 30 go to that stack, 220 are left, and new stacks of 100, 100 and 20
// follow. On false, the changes made so far stay in place and wait in _revertCurrencyChanges for
// the caller to undo them.
bool SellItemOperationRequest::TryIncreaseCurrencies(const PriceDto& price, items::ItemsOperationContext& context,
                                                     items::IAccount& account, Payment& payment) {
  for (const auto& [templateId, amount] : items::ShoppingUtils::ToDictionary(price)) {
    int32_t left = amount;
    for (Item* item : items::AccountUtils::GetCurrencies(account)) {
      auto* stack = item->TemplateId() == templateId ? item->GetComponent<StackableComponent>() : nullptr;
      const int32_t added = stack ? std::min(left, stack->StackCapacity() - stack->Quantity) : 0;
      if (added <= 0) continue;
      left -= added;
      // The lambda keeps the item alive, because the stack pointer it writes through belongs to
      // that item.
      _revertCurrencyChanges.Push(
          [keepAlive = item->shared_from_this(), stack, old = stack->Quantity] { stack->Quantity = old; });
      stack->Quantity += added;
      // A stack opened for an earlier entry can grow here again. It stays in AddedItems alone,
      // since the client has yet to create it.
      if (std::ranges::find(payment.AddedItems, item) == payment.AddedItems.end() &&
          std::ranges::find(payment.ChangedItems, item) == payment.ChangedItems.end())
        payment.ChangedItems.push_back(item);
    }
    while (left > 0) {
      const items::ItemPtr item = context.ItemsManager().Create(templateId);
      auto* stack = item ? item->GetComponent<StackableComponent>() : nullptr;
      // A stack with no capacity would never lower the amount left, so it has to fail here instead
      // of looping forever. The result is the id of the container that took the item, or nothing
      // if it wasn't placed.
      const std::optional<core::UniqueId> containerId =
          stack && stack->StackCapacity() > 0
              ? items::ItemsContainerUtils::AddItemInNestedContainer(*account.GetInventory(), *item)
              : std::nullopt;
      if (!containerId) {
        // The manager already knows the item although it has no place, and no undo action covers
        // it yet, so it has to be erased here.
        if (item) context.ItemsManager().Erase(item->Id());
        return false;
      }
      _revertCurrencyChanges.Push([item, &itemsManager = context.ItemsManager()] {
        const bool isRemoved = item->Parent() && item->Parent()->Container()->RemoveItem(item->Id());
        itemsManager.Erase(item->Id());
        return isRemoved;
      });
      AddChangedContainer(*containerId);
      stack->Quantity = std::min(left, stack->StackCapacity());
      left -= stack->Quantity;
      payment.AddedItems.push_back(item.get());
    }
  }
  return true;
}

bool SellItemOperationRequest::SellAll(items::ItemsOperationContext& context, items::IAccount& account,
                                       bool isAuthority, Payment& payment) {
  // Stops at the first failure and leaves the earlier entries sold, so both callers must undo when
  // it gives false. An empty list gives true.
  return std::ranges::all_of(SellingItems, [&](const core::CountedUniqueId& selling) {
    return Sell(selling, context, account, isAuthority, payment);
  });
}

// --- Selling on the server and on the client

items::ItemOperationPtr SellItemOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                       const core::ConnectionIdPtr& sender) {
  items::IAccount* account = context.GetAccount(sender);
  Payment payment;
  if (!account || !SellAll(context, *account, true, payment)) {
    // Currencies go back first: a new currency stack may lie in the place that a sold item has
    // freed, and Revert needs that place empty.
    if (!_revertCurrencyChanges.RevertAll()) {
      kLog.Error("Can't revert currency changes during selling items (accountId={accounId})",
                 account ? account->GetId() : core::UniqueId::Empty);
    }
    Revert(context);
    return items::FailedItemOperationResponse::Create(OperationId, ErrorCode);
  }
  // From here on the sale is final. The undo actions would otherwise stay with the request and
  // hold on to the currency items.
  _revertCurrencyChanges = {};

  core::IEventPublisher& events = context.EventPublisher();
  for (const RevertInformation& sold : _revertInformationList) {
    const Item& item = *sold.Item;
    if (sold.IsRemoved) context.ItemsManager().Erase(item.Id());
    items::EventPublisherUtils::PublishCurrencyEarnedEvents(events, account->GetId(), NpcId, sold.Price);
    kLog.Info("Successfully sold item (templateId={templateId};quantity={quantity})", item.TemplateId(), sold.Count);
    if (const items::TrackingComponent* purchase = GetPurchase(item)) {
      kLog.Info(
          "In app item sold back successfully (itemId={itemId};itemTemplateId={templateId};trackingId={trackingId};"
          "sessionNumber={sessionNumber};level={level})",
          item.Id(), item.TemplateId(), purchase->TrackingId(),
          account->GetCounters().GetValue(items::CounterType::SessionNumber), account->GetLevel());
      events.Publish(InAppItemSoldEventArgs(item.TemplateId(), purchase->TrackingId()));
    }
  }
  _revertInformationList.clear();
  auto response = std::make_shared<SellItemOperationResponse>();
  response->OperationId = OperationId;
  response->NpcId = NpcId;
  // The data is copied after the whole list is sold, so a stack that grew several times is sent
  // once, with its final quantity.
  for (const Item* item : payment.AddedItems) response->AddedItems.push_back(items::ItemFactory::CreateDtoFrom(*item));
  for (const Item* item : payment.ChangedItems) {
    response->ChangedItems.push_back(items::ItemFactory::CreateDtoFrom(*item));
    items::Utils::PublishItemChanged(context, item->Id());
  }
  response->EarnedCurrencies = std::move(payment.EarnedCurrencies);
  events.Publish(SoldItemsGiftEventArgs());
  events.Publish(core::AccountBalanceChangedEventArgs());
  PublishContainerChanges(context);
  return response;
}

bool SellItemOperationRequest::ExecuteLocally(items::ItemsOperationContext& context,
                                              const core::ConnectionIdPtr& owner) {
  items::IAccount* account = context.GetAccount(owner);
  Payment payment;
  const bool isSold = account && SellAll(context, *account, false, payment);
  // Undone even after a successful sale: paying was just a trial of whether the currencies fit.
  // The response creates and updates the stacks itself, and any kept here would come on top of
  // those.
  if (!_revertCurrencyChanges.RevertAll()) {
    kLog.Error("Can't revert currency changes during selling items");
    _revertCurrencyChanges = {};
    Revert(context);
    return false;
  }
  if (!isSold) {
    Revert(context);
    return false;
  }
  // On success _revertInformationList stays filled, because RevertLocally needs it if the sale has
  // to be taken back.
  PublishContainerChanges(context);
  for (const RevertInformation& sold : _revertInformationList)
    if (const items::TrackingComponent* purchase = sold.IsRemoved ? GetPurchase(*sold.Item) : nullptr)
      context.EventPublisher().Publish(InAppItemSoldEventArgs(sold.Item->TemplateId(), purchase->TrackingId()));
  return true;
}

bool SellItemOperationRequest::RevertLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  if (!_revertInformationList.empty()) return Revert(context);
  kLog.Error("No data for reverting");
  return false;
}

// Gives the items back to the account and the money back to the shop; the currencies must already
// be undone. A record leaves the list only after its item, place and balance are restored, and an
// empty list gives true.
bool SellItemOperationRequest::Revert(items::ItemsOperationContext& context) {
  // Reverts in reverse order, so that each item finds its old place free.
  while (!_revertInformationList.empty()) {
    const RevertInformation& sold = _revertInformationList.back();
    const core::UniqueId itemId = sold.Item->Id();
    if (!sold.IsRemoved) {
      sold.Item->GetComponent<StackableComponent>()->Quantity += sold.Count;
    } else if (!context.ItemsManager().AddPreviouslyRemovedItem(*sold.Item)) {
      kLog.Error("Can't add previously removed item (ItemId={ItemId})", itemId);
      return false;
    } else {
      sold.ParentCache.RestoreParent(context);
    }
    AddChangedContainer(sold.ParentCache.GetParentOrEquipmentId());
    ShopComponent* shop = FindShop(context, ShopId);
    if (!shop) {
      kLog.Error("Can't find shop to restore balance (ShopId={ShopId})", ShopId);
      return false;
    }
    shop->IncreaseBalance(items::ShoppingUtils::ToDictionary(sold.Price));
    items::Utils::PublishItemChanged(context, itemId);
    _revertInformationList.pop_back();
  }
  PublishContainerChanges(context);
  return true;
}

// --- SellItemOperationResponse

std::string SellItemOperationResponse::ToString() const {
  return AbstractItemOperationResponse::ToString() + " CurrenciesEarned=[" +
         ShoppingUtils::ToLogText(EarnedCurrencies) + "]";
}

bool SellItemOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& owner) {
  const items::IAccount* account = context.GetAccount(owner);
  items::IItemsManager& itemsManager = context.ItemsManager();
  // All data is applied before the first event, so that listeners find the currency stacks in
  // their new state.
  for (const items::ItemDto& dto : AddedItems)
    if (!itemsManager.Create(dto)) return false;
  for (const items::ItemDto& dto : ChangedItems)
    if (!itemsManager.CreateOrUpdate(dto)) return false;
  for (const items::ItemDto& dto : ChangedItems) items::Utils::PublishItemChanged(context, dto.Id);
  items::EventPublisherUtils::PublishCurrencyEarnedEvents(
      context.EventPublisher(), account ? account->GetId() : core::UniqueId::Empty, NpcId, EarnedCurrencies);
  context.EventPublisher().Publish(core::AccountBalanceChangedEventArgs());
  std::vector<core::UniqueId> changedContainerIds;
  for (const std::vector<items::ItemDto>* list : {&AddedItems, &ChangedItems})
    for (const items::ItemDto& dto : *list)
      if (std::ranges::find(changedContainerIds, dto.ParentId) == changedContainerIds.end())
        changedContainerIds.push_back(dto.ParentId);
  for (const core::UniqueId& id : changedContainerIds) items::Utils::PublishContainerChanged(context, id);
  return true;
}

}  // namespace meta
