#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "core/utils/RevertStack.h"
#include "core/values/DataRecords.h"
#include "core/wire/IConnectionId.h"
#include "engine/base/OrderedMap.h"
#include "items/account/AccountUtils.h"
#include "items/dto/ItemDto.h"
#include "items/operations/processing/ErrorCodes.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/resources/ShoppingUtils.h"

namespace engine {
class Logger;
}
namespace items {
class IAccount;
class IItemsContainer;
}  // namespace items

namespace meta {

class Account;

// Buys articles from a shop for one account: takes the money, pays the shop, lowers the stock, and makes new items for
// the buyer. It undoes nothing by itself, but knows the way back, for all of it and for the shop's side alone: on a
// client only that side lasts until the answer comes.
class ItemsBuyer {
 public:
  // Where the money comes from, and where the items go.
  class IContext {
   public:
    virtual ~IContext() = default;
    // Whether an item went into a slot of an equipment.
    virtual bool EquipmentChanged() const { return false; }
    // False when there is no room.
    virtual bool AddBoughtItemToAccount(items::Item& boughtItem, core::RevertStack& revertAll) = 0;
    virtual core::UniqueId GetDestinationContainerId() const = 0;
    virtual void IncreaseShopBalance(const items::ShoppingUtils::Amounts& /*currencies*/) {}
    virtual bool TryDecreaseShopBalance(const items::ShoppingUtils::Amounts& /*currencies*/) { return true; }
    // Nothing, and no change, when there isn't enough.
    virtual std::optional<items::AccountUtils::Payment> TryDecreaseAccountCurrencies(const items::PriceDto& totalPrice,
                                                                                     core::RevertStack& revert) = 0;
  };

  struct Parts {
    const engine::Logger* Logger = nullptr;  // null: nothing is logged
    items::ItemsOperationContext& OperationContext;
    core::UniqueId AccountId;
    core::UniqueId ShopId;
    core::UniqueId NpcId;
    std::optional<int32_t> PlayerId;  // in raids
  };

  // From a shop of the shelter, into the inventory. These are null when nothing can be bought there.
  static std::unique_ptr<ItemsBuyer> TryCreateForMeta(const Parts& parts, items::IAccount& account);
  // The same into a letter; without a list the items stay where they are made.
  static std::unique_ptr<ItemsBuyer> TryCreateForMetaWithMailbox(const Parts& parts, items::IAccount& account,
                                                                 std::vector<items::ItemWithContainerDto>* boughtItems);
  // From a trader in a raid that the player has opened and stands before, into the equipment. What has no room there is
  // dropped.
  static std::unique_ptr<ItemsBuyer> TryCreateForSession(const Parts& parts, items::IAccount& account,
                                                         const items::IItemsContainer& accountCurrencies);

  ItemsBuyer(const Parts& parts, std::unique_ptr<IContext> context) : _parts(parts), _context(std::move(context)) {}

  // Whether none of them is sold out.
  bool CanBuy(std::span<const core::CountedUniqueId> items) const;
  // One after the other, once. False at the first that can't be bought: the caller reverts what was done until then.
  bool TryBuyItems(std::span<const core::CountedUniqueId> buyingItems, bool ignoreEvents);

  // These end at the first step that fails, and log it.
  bool RevertAll();
  bool RevertShopChanges();
  bool ReapplyShopChanges();

  // --- What has come of it

  items::ErrorCodes ErrorCode = items::ErrorCodes::None;
  engine::OrderedMap<core::UniqueId, items::Item*> TotalChangedItems;  // stacks of money with something left
  std::vector<core::UniqueId> TotalDeletedItemIds;                     // and without
  std::vector<core::UniqueId> NotPlacedItemsIds;
  std::vector<items::ItemDto> BoughtItems;
  std::vector<items::ItemsContainerDto> BoughtItemContainers;  // the content of those that are containers
  items::PriceDto SpentCurrencies;
  bool EquipmentChanged() const { return _context->EquipmentChanged(); }

 private:
  bool TryBuyItem(const core::UniqueId& itemId, int32_t count, bool ignoreEvents);
  bool TryAddItemsToAccount(const items::Item& commodity, int32_t count);
  void RememberContainerOf(const items::Item& item);
  void Finish(bool ignoreEvents);
  bool Run(core::RevertStack& steps, std::string_view error) const;
  template <class... Values>
  bool Fail(std::string_view message, const Values&... values) const;

  const Parts _parts;
  const std::unique_ptr<IContext> _context;
  bool _ignoreCreatedItems = false;
  bool _allowNotPlacedItems = false;
  core::RevertStack _revertAll;
  core::RevertStack _reapplyShopChanges;
  core::RevertStack _revertShopChanges;
  std::vector<items::ItemPtr> _createdItems;
  std::vector<core::UniqueId> _changedContainerIds;
};

}  // namespace meta
