/*
 * Carries out a purchase line by line: checks the article, takes it from the stock, takes the
 * money, pays the shop and puts clones of the article into the account. A context hides where
 * money comes from and where items go, with one variant each for home shops, mailbox delivery and
 * raid merchants. Each step pushes its undo action onto shared stacks, so a purchase can be
 * reverted in full, or just its shop side reverted and applied again. A failed purchase isn't
 * rolled back by itself: what was done before the failure stays until RevertAll is called. The
 * DTOs and most events are produced at the end, once every line has succeeded.
 */
#include "meta/shops/ItemsBuyer.h"

#include <algorithm>
#include <utility>

#include "core/events/EventBus.h"
#include "core/events/GameEvents.h"
#include "engine/log/Log.h"
#include "items/account/IAccount.h"
#include "items/components/EconomicComponents.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/events/CurrencyEvents.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/processing/ItemChanges.h"
#include "meta/shops/ShopEvents.h"
#include "meta/state/ShopComponent.h"

namespace meta {

using items::ErrorCodes;
using items::Item;
using items::PriceDto;
using items::ShoppingUtils::Amounts;

// --- Contexts: shops at home, shops with delivery by letter, merchants in raids

namespace {

// Shared by the two contexts outside raids: the shop has a balance of its own that grows with each
// sale, and the money comes from the account's currencies.
class ShopContext : public ItemsBuyer::IContext {
 public:
  ShopContext(ShopComponent& shop, items::IAccount& account) : _shop(shop), _account(account) {}

  void IncreaseShopBalance(const Amounts& currencies) override { _shop.IncreaseBalance(currencies); }
  bool TryDecreaseShopBalance(const Amounts& currencies) override { return _shop.TryDecreaseBalance(currencies); }
  std::optional<items::AccountUtils::Payment> TryDecreaseAccountCurrencies(const PriceDto& totalPrice,
                                                                           core::RevertStack& revert) override {
    // The account's currencies are collected anew for each payment, so a later line sees what the
    // earlier ones have left.
    return items::AccountUtils::TryDecreaseCurrencies(items::AccountUtils::GetCurrencies(_account), totalPrice,
                                                      &revert);
  }

 protected:
  ShopComponent& _shop;
  items::IAccount& _account;
};

// Looks up the parent at the time of the call, so it removes the item from wherever it is by then.
// False when the item has no parent or the parent is no container.
bool RemoveFromContainer(const Item& item) {
  Item* parent = item.Parent();
  return parent && parent->IsContainer() && parent->Container()->RemoveItem(item.Id());
}

class MetaContext final : public ShopContext {
 public:
  using ShopContext::ShopContext;

  bool AddBoughtItemToAccount(Item& boughtItem, core::RevertStack& revertAll) override {
    if (!items::ItemsContainerUtils::AddItemInNestedContainer(*_account.GetInventory(), boughtItem)) return false;
    // The step holds a shared pointer, which keeps the item alive for as long as the purchase can
    // be reverted.
    revertAll.Push([item = boughtItem.shared_from_this()] { return RemoveFromContainer(*item); });
    return true;
  }
  core::UniqueId GetDestinationContainerId() const override { return _account.GetInventory()->OwnerId(); }
};

class MetaWithMailboxContext final : public ShopContext {
 public:
  MetaWithMailboxContext(ShopComponent& shop, items::IAccount& account, items::IItemsManager& itemsManager,
                         std::vector<items::ItemWithContainerDto>* boughtItems)
      : ShopContext(shop, account), _itemsManager(itemsManager), _boughtItems(boughtItems) {}

  // With a list, the item leaves the items manager as soon as its DTO is written, so nothing may
  // look it up by id afterwards. Without a list this only reports success. It pushes no undo step
  // of its own, and reverting doesn't shorten the list.
  bool AddBoughtItemToAccount(Item& boughtItem, core::RevertStack&) override {
    if (_boughtItems) {
      _boughtItems->push_back(items::ItemFactory::CreateDtoWithContainerFrom(boughtItem));
      _itemsManager.Erase(boughtItem.Id());
    }
    return true;
  }
  core::UniqueId GetDestinationContainerId() const override { return _account.GetId(); }

 private:
  items::IItemsManager& _itemsManager;
  std::vector<items::ItemWithContainerDto>* const _boughtItems;
};

class SessionContext final : public ItemsBuyer::IContext {
 public:
  SessionContext(const items::IItemsContainer& accountCurrencies, items::Equipment& equipment) : _equipment(equipment) {
    // The stacks are gathered once, and every payment of this buyer draws on this same list. They
    // are raw pointers, so the items must outlive the buyer.
    const_cast<items::IItemsContainer&>(accountCurrencies).GetItems(false).AppendToList(_accountCurrencies);
  }

  bool EquipmentChanged() const override { return _equipmentChanged; }
  bool AddBoughtItemToAccount(Item& boughtItem, core::RevertStack& revertAll) override {
    if (!_equipment.TryAddItem(boughtItem, true)) return false;
    // An item without a parent after a successful add sits in an equipment slot, not in a
    // container. One such item is enough to mark the equipment as changed, and the flag isn't
    // cleared on a revert.
    _equipmentChanged |= !boughtItem.HasParent();
    // The slot is looked up now and remembered for the undo step. A negative index means that the
    // item went into a container, so it is removed through its parent instead.
    const int32_t slot = _equipment.GetSlotIndexForItem(boughtItem.Id());
    revertAll.Push([&equipment = _equipment, item = boughtItem.shared_from_this(), slot] {
      return slot >= 0 ? equipment.RemoveItemFromSlot(slot) != nullptr : RemoveFromContainer(*item);
    });
    return true;
  }
  core::UniqueId GetDestinationContainerId() const override { return _equipment.Id(); }
  std::optional<items::AccountUtils::Payment> TryDecreaseAccountCurrencies(const PriceDto& totalPrice,
                                                                           core::RevertStack& revert) override {
    return items::AccountUtils::TryDecreaseCurrencies(_accountCurrencies, totalPrice, &revert);
  }

 private:
  std::vector<Item*> _accountCurrencies;
  items::Equipment& _equipment;
  bool _equipmentChanged = false;
};

ShopComponent* FindOpenShop(const ItemsBuyer::Parts& parts) {
  Item* shop = parts.OperationContext.FindItem(parts.ShopId);
  auto* component = shop ? shop->GetComponent<ShopComponent>() : nullptr;
  // A missing item, an item without a ShopComponent and a shop that isn't open all end the same
  // way. The log tells them apart only by the status, which is empty when there is no component.
  if (component && component->Shop.Status == ShopStatus::Opened) return component;
  if (parts.Logger) {
    parts.Logger->Error("Shop is not available (ShopId={ShopId};Status={Status})", parts.ShopId,
                        component ? std::optional(component->Shop.Status) : std::nullopt);
  }
  return nullptr;
}

// Returns the merchant whose shop the player has opened and is near to, or null. Other containers are no shops, though
// they may hold items with prices, for instance the bag of a dead player.
const items::ShopTemplateComponent* FindOpenTrader(const ItemsBuyer::Parts& parts, const items::IAccount& account) {
  const Item* trader = parts.OperationContext.FindItem(parts.ShopId);
  const bool isOpen = trader && account.GetItemsProvider().ItemStatusProvider().IsInspected(trader->Id()) &&
                      items::Utils::IsPlayerInRangeOfItem(parts.OperationContext, parts.PlayerId, trader, 0);
  return isOpen ? trader->GetComponent<items::ShopTemplateComponent>() : nullptr;
}

}  // namespace

std::unique_ptr<ItemsBuyer> ItemsBuyer::TryCreateForMeta(const Parts& parts, items::IAccount& account) {
  // MetaContext uses the inventory without checking it, so a buyer must not be made without one.
  if (!account.GetInventory()) {
    if (parts.Logger) parts.Logger->Error("Inventory is null (InventoryId={InventoryId})", account.GetInventoryId());
    return nullptr;
  }
  ShopComponent* shop = FindOpenShop(parts);
  return shop ? std::make_unique<ItemsBuyer>(parts, std::make_unique<MetaContext>(*shop, account)) : nullptr;
}

// Needs no inventory, as nothing is placed in it. `boughtItems` may be null; otherwise it must
// outlive the buyer, which appends to it during the purchase.
std::unique_ptr<ItemsBuyer> ItemsBuyer::TryCreateForMetaWithMailbox(
    const Parts& parts, items::IAccount& account, std::vector<items::ItemWithContainerDto>* boughtItems) {
  ShopComponent* shop = FindOpenShop(parts);
  if (!shop) return nullptr;
  auto buyer = std::make_unique<ItemsBuyer>(
      parts,
      std::make_unique<MetaWithMailboxContext>(*shop, account, parts.OperationContext.ItemsManager(), boughtItems));
  // The context may already have erased the items from the manager, so they are kept out of the
  // bought item DTOs and the events for added items.
  buyer->_ignoreCreatedItems = true;
  return buyer;
}

std::unique_ptr<ItemsBuyer> ItemsBuyer::TryCreateForSession(const Parts& parts, items::IAccount& account,
                                                            const items::IItemsContainer& accountCurrencies) {
  items::Equipment* equipment = account.GetEquipment();
  if (!equipment) {
    if (parts.Logger) parts.Logger->Error("No equipment (AccountId={AccountId})", parts.AccountId);
    return nullptr;
  }
  const items::ShopTemplateComponent* trader = FindOpenTrader(parts, account);
  if (!trader) {
    if (parts.Logger) parts.Logger->Error("The player has no open trader before him (ShopId={ShopId})", parts.ShopId);
    return nullptr;
  }
  // A copy, because the caller's parts are const. The NpcId set here is the one that the event for
  // spent currency carries.
  Parts checked = parts;
  checked.NpcId = trader->NpcBioId();  // not the client's NpcId: quests may ask for a certain merchant
  auto buyer = std::make_unique<ItemsBuyer>(checked, std::make_unique<SessionContext>(accountCurrencies, *equipment));
  // A full equipment doesn't stop the purchase: the item is paid for, listed in NotPlacedItemsIds
  // and announced as dropped in Finish.
  buyer->_allowNotPlacedItems = true;
  return buyer;
}

// --- Buying

template <class... Values>
bool ItemsBuyer::Fail(std::string_view message, const Values&... values) const {
  if (_parts.Logger) _parts.Logger->Error(message, values...);
  return false;
}

// A light check that changes and logs nothing. Unknown items and items without a price pass here
// and are refused later by IsOnSale, so true doesn't promise that the purchase will succeed.
bool ItemsBuyer::CanBuy(std::span<const core::CountedUniqueId> items) const {
  return std::ranges::all_of(items, [&](const core::CountedUniqueId& wanted) {
    const Item* item = _parts.OperationContext.FindItem(wanted.Value);
    const auto* commodity = item ? item->GetComponent<items::CommodityComponent>() : nullptr;
    return !commodity || commodity->IsAvailable();
  });
}

bool ItemsBuyer::IsOnSale(const core::UniqueId& itemId, int32_t count) const {
  if (count < 1) return Fail("Count must be greater than zero (Count={Count})", count);
  const Item* item = _parts.OperationContext.FindItem(itemId);
  if (!item) return Fail("Can't find buying item (ItemId={ItemId})", itemId);
  const auto* commodity = item->GetComponent<items::CommodityComponent>();
  if (!commodity) return Fail("Can't find comodity component for item (ItemId={ItemId})", itemId);
  // A negative stock count means no limit. With 3 in stock a request for 5 is refused; with -1 it
  // passes, and TryBuyItem leaves the count alone.
  if (commodity->Count >= 0 && commodity->Count < count) {
    return Fail("Not enough items at shop (ItemId={ItemId};Count={Count};ShopId={ShopId})", itemId, count,
                _parts.ShopId);
  }
  const Item* parent = item->Parent();
  // The article must lie directly in this shop. Otherwise a priced item from another shop, or one
  // nested inside another article, could be bought here.
  if (!parent || parent->Id() != _parts.ShopId) {
    return Fail("Buying item not in shop (ParentItemId={ParentItemId};ShopId={ShopId})",
                parent ? parent->Id() : core::UniqueId::Empty, _parts.ShopId);
  }
  return true;
}

// Call it only for articles with a limited stock. The stock falls at once and without an event;
// the steps that revert or reapply the shop's side publish one each time, while the step for the
// full revert stays silent.
void ItemsBuyer::TakeFromStock(Item& article, int32_t count) {
  // Holds the article by shared pointer and fetches the component anew on each call, so the steps
  // keep no pointer to the component itself.
  const auto changeStock = [article = article.shared_from_this()](int32_t change) {
    article->GetComponent<items::CommodityComponent>()->Count += change;
  };
  const auto changeStockAndTell = [changeStock, id = article.Id(), &context = _parts.OperationContext](int32_t change) {
    changeStock(change);
    items::Utils::PublishItemChanged(context, id);
  };
  changeStock(-count);
  _reapplyShopChanges.Push([changeStockAndTell, count] { changeStockAndTell(-count); });
  _revertShopChanges.Push([changeStockAndTell, count] { changeStockAndTell(count); });
  _revertAll.Push([changeStock, count] { changeStock(count); });
}

// The order matters for failures: stock, money and shop balance have already changed when a later
// step fails, and their undo steps are on _revertAll by then.
bool ItemsBuyer::TryBuyItem(const core::UniqueId& itemId, int32_t count, bool ignoreEvents) {
  if (!IsOnSale(itemId, count)) return false;
  Item* item = _parts.OperationContext.FindItem(itemId);
  // IsOnSale has just made sure that both the item and its component exist, so neither is checked
  // again.
  const auto& commodity = *item->GetComponent<items::CommodityComponent>();
  if (commodity.Count >= 0) TakeFromStock(*item, count);

  // The stored price is for one unit: 3 units at 125 cost 375.
  const PriceDto totalPrice = items::ShoppingUtils::Multiply(commodity.Price, count);
  std::optional<items::AccountUtils::Payment> payment = _context->TryDecreaseAccountCurrencies(totalPrice, _revertAll);
  if (!payment) {
    ErrorCode = ErrorCodes::NotEnoughZazoruInPlayer;
    return Fail("Not enough money to buy item (ItemId={ItemId};AccountId={AccountId})", itemId, _parts.AccountId);
  }
  const Amounts amounts = items::ShoppingUtils::ToDictionary(totalPrice);
  _context->IncreaseShopBalance(amounts);
  // The amounts are copied into the steps, but the context is reached through this buyer, so the
  // buyer must live until the last of them has run.
  _reapplyShopChanges.Push([this, amounts] { _context->IncreaseShopBalance(amounts); });
  _revertShopChanges.Push([this, amounts] { return _context->TryDecreaseShopBalance(amounts); });
  _revertAll.Push([this, amounts] { return _context->TryDecreaseShopBalance(amounts); });
  if (!ignoreEvents) {
    items::EventPublisherUtils::PublishCurrencySpentEvents(_parts.OperationContext.EventPublisher(), _parts.AccountId,
                                                           _parts.NpcId, totalPrice, _parts.PlayerId);
  }

  for (const core::UniqueId& id : payment->DeletedItemIds) {
    if (const Item* deleted = _parts.OperationContext.FindItem(id)) RememberContainerOf(*deleted);
    // A stack can shrink in one line and be used up in the next. With 100 coins, a first line of
    // 60 lists the stack as changed with 40 left; a second line of 40 must move it to the deleted
    // ones, or it would be reported as both.
    TotalChangedItems.Erase(id);
    TotalDeletedItemIds.push_back(id);
  }
  for (const auto& [id, changed] : payment->ChangedItems) {
    RememberContainerOf(*changed);
    // Keyed by id, so a stack that pays for several lines is listed once.
    TotalChangedItems[id] = changed;
  }
  if (!TryAddItemsToAccount(*item, count)) {
    ErrorCode = ErrorCodes::NotEnoughSpace;
    return Fail("Failed to add item to account (ItemId={ItemId};DestinationContainerId={InventoryId})", itemId,
                _context->GetDestinationContainerId());
  }
  // Added only after the items are in the account, so a line that fails isn't part of the sum.
  SpentCurrencies = items::ShoppingUtils::IncreaseCurrencies(SpentCurrencies, totalPrice);
  return true;
}

// Splits the count into as many clones as needed. With a stack capacity of 60, a count of 150
// gives stacks of 60, 60 and 30; an item that can't be stacked gives one clone per unit.
bool ItemsBuyer::TryAddItemsToAccount(const Item& commodity, int32_t count) {
  const bool isStackable = commodity.HasComponent<items::StackableComponent>();
  while (count > 0) {
    const items::ItemPtr item =
        items::ItemUtils::CloneItemRecursively(commodity, _parts.OperationContext.ItemsManager());
    if (!item) return false;
    _revertAll.Push([&manager = _parts.OperationContext.ItemsManager(), id = item->Id()] {
      // The check is needed because the mailbox context may have erased the item already.
      if (manager.Has(id)) manager.Erase(id);
    });
    // The clone copies the article's price tag too. Without this the bought item would still count
    // as a commodity.
    item->TryRemoveComponent<items::CommodityComponent>();
    int32_t quantity = 1;
    if (isStackable) {
      auto* stack = item->GetComponent<items::StackableComponent>();
      quantity = std::min(stack->StackCapacity(), count);
      // A capacity below one would never bring the count down, and the loop wouldn't end.
      if (quantity < 1) return false;
      stack->SetQuantity(quantity);
    }
    count -= quantity;
    const bool isPlaced = _context->AddBoughtItemToAccount(*item, _revertAll);
    // An item without a place fails the purchase, except in a raid, where it stays in the items
    // manager without being added to the equipment.
    if (!isPlaced && !_allowNotPlacedItems) return false;
    if (!_ignoreCreatedItems) {
      _createdItems.push_back(item);
      RememberContainerOf(*item);
      if (!isPlaced) NotPlacedItemsIds.push_back(item->Id());
    }
    if (!_parts.Logger || !isPlaced) continue;
    if (isStackable) {
      _parts.Logger->Info(
          "Added stackable bought item to account (templateId={templateId};cloneId={cloneId};quantity={quantity})",
          item->TemplateId(), item->Id(), quantity);
    } else {
      _parts.Logger->Info("Added bought item to account (templateId={templateId};cloneId={cloneId})",
                          item->TemplateId(), item->Id());
    }
  }
  return true;
}

// Keeps each container once, in the order of first change, so Finish publishes one event for it
// however many items moved. Items without a parent add nothing.
void ItemsBuyer::RememberContainerOf(const Item& item) {
  const Item* parent = item.Parent();
  if (parent && std::ranges::find(_changedContainerIds, parent->Id()) == _changedContainerIds.end())
    _changedContainerIds.push_back(parent->Id());
}

// Stops at the first line that fails, with the earlier lines still applied. Lines for the same
// article count together, since each sees the stock left by the one before: with 5 in stock, two
// lines of 3 fail at the second, as only 2 remain.
bool ItemsBuyer::TryBuyItems(std::span<const core::CountedUniqueId> buyingItems, bool ignoreEvents) {
  for (const auto& [itemId, count] : buyingItems)
    if (!TryBuyItem(itemId, count, ignoreEvents)) return false;
  Finish(ignoreEvents);
  return true;
}

void ItemsBuyer::Finish(bool ignoreEvents) {
  // The DTOs are made after all lines are done, so they show the final state: an item placed into
  // a container bought earlier in the same purchase appears in that container's DTO.
  for (const items::ItemPtr& item : _createdItems) {
    BoughtItems.push_back(items::ItemFactory::CreateDtoFrom(*item));
    if (item->IsContainer())
      BoughtItemContainers.push_back(items::ItemsContainerFactory::CreateDtoFrom(*item->Container()));
  }
  // The DTOs above are filled in either way; only the events depend on the flag.
  if (ignoreEvents) return;

  items::ItemsOperationContext& context = _parts.OperationContext;
  core::IEventPublisher& events = context.EventPublisher();
  for (const auto& [id, item] : TotalChangedItems) items::Utils::PublishItemChanged(context, id);
  events.Publish(core::AccountBalanceChangedEventArgs());
  std::vector<core::UniqueId> boughtItemIds;
  for (const items::ItemPtr& item : _createdItems) {
    boughtItemIds.push_back(item->Id());
    items::Utils::PublishItemAdded(context, core::UniqueId::Empty, item->Id());
  }
  const core::UniqueId destinationId = _context->GetDestinationContainerId();
  // Each item that found no place is announced as spawned first and dropped second, both with the
  // equipment as the source.
  for (const core::UniqueId& id : NotPlacedItemsIds) {
    items::SpawnItemEventArgs spawn;
    spawn.ItemId = id;
    spawn.SpawnSourceId = destinationId;
    events.Publish(std::move(spawn));
    items::DropItemEventArgs drop;
    drop.ItemParentId = destinationId;
    drop.ItemId = id;
    events.Publish(std::move(drop));
  }
  events.Publish(ItemsBoughtEventArgs(_parts.AccountId, std::move(boughtItemIds)));
  for (const core::UniqueId& id : _changedContainerIds) items::Utils::PublishContainerChanged(context, id);
}

// --- Reverting a purchase

bool ItemsBuyer::Run(core::RevertStack& steps, std::string_view error) const {
  // Also drives the stack that applies shop changes again: its steps are plain actions, so
  // RevertAll on it means running them. The error is logged only if the stack reports a failure.
  return steps.RevertAll() || Fail(error);
}

// Undoes stock, money, shop balance and created items, but not the result lists such as
// BoughtItems and SpentCurrencies, which keep their contents.
bool ItemsBuyer::RevertAll() {
  return Run(_revertAll, "Can't revert all changes");
}

// Gives back only the stock and the shop's balance; the player's money and the bought items stay
// as they are. ReapplyShopChanges is its counterpart.
bool ItemsBuyer::RevertShopChanges() {
  return Run(_revertShopChanges, "Can't revert shop changes");
}

bool ItemsBuyer::ReapplyShopChanges() {
  return Run(_reapplyShopChanges, "Can't reapply shop changes");
}

}  // namespace meta
