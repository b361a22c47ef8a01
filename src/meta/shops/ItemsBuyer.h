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

// Buys items from a shop for an account: takes the money, pays the shop, lowers the stock, and makes the new items. Can
// revert all changes, or those of the shop alone: a client keeps only the shop's changes until the response comes with
// the others.
class ItemsBuyer {
 public:
  // The source of the money, and the place for the items.
  class IContext {
   public:
    virtual ~IContext() = default;
    // Whether an item was put into a slot of an equipment.
    virtual bool EquipmentChanged() const { return false; }
    // False when there is no room for the item.
    virtual bool AddBoughtItemToAccount(items::Item& boughtItem, core::RevertStack& revertAll) = 0;
    virtual core::UniqueId GetDestinationContainerId() const = 0;
    virtual void IncreaseShopBalance(const items::ShoppingUtils::Amounts& /*currencies*/) {}
    virtual bool TryDecreaseShopBalance(const items::ShoppingUtils::Amounts& /*currencies*/) { return true; }
    // Returns nothing, without any change, if the account has too little money.
    virtual std::optional<items::AccountUtils::Payment> TryDecreaseAccountCurrencies(const items::PriceDto& totalPrice,
                                                                                     core::RevertStack& revert) = 0;
  };

  struct Parts {
    const engine::Logger* Logger = nullptr;  // null: no messages in the log
    items::ItemsOperationContext& OperationContext;
    core::UniqueId AccountId;
    core::UniqueId ShopId;
    core::UniqueId NpcId;
    std::optional<int32_t> PlayerId;  // only in raids
  };

  // For shops of the shelter: the items go into the inventory. These functions return null if the player can't buy.
  static std::unique_ptr<ItemsBuyer> TryCreateForMeta(const Parts& parts, items::IAccount& account);
  // For shops of the shelter: the items go into `boughtItems`, for a letter; with null they aren't moved.
  static std::unique_ptr<ItemsBuyer> TryCreateForMetaWithMailbox(const Parts& parts, items::IAccount& account,
                                                                 std::vector<items::ItemWithContainerDto>* boughtItems);
  // For traders in a raid: the player has to have opened the trader, and to stand in front of it. The items go into the
  // equipment, or to the ground if there is no room.
  static std::unique_ptr<ItemsBuyer> TryCreateForSession(const Parts& parts, items::IAccount& account,
                                                         const items::IItemsContainer& accountCurrencies);

  ItemsBuyer(const Parts& parts, std::unique_ptr<IContext> context) : _parts(parts), _context(std::move(context)) {}

  // False when one of the items is sold out.
  bool CanBuy(std::span<const core::CountedUniqueId> items) const;
  // Buys the items one after the other. Call it only once. False at the first failure: then the caller calls RevertAll.
  bool TryBuyItems(std::span<const core::CountedUniqueId> buyingItems, bool ignoreEvents);

  // These stop at the first step that fails, and log it.
  bool RevertAll();
  bool RevertShopChanges();
  bool ReapplyShopChanges();

  // --- Results

  items::ErrorCodes ErrorCode = items::ErrorCodes::None;
  engine::OrderedMap<core::UniqueId, items::Item*> TotalChangedItems;  // stacks of currencies that are smaller now
  std::vector<core::UniqueId> TotalDeletedItemIds;                     // stacks of currencies that were used up
  std::vector<core::UniqueId> NotPlacedItemsIds;
  std::vector<items::ItemDto> BoughtItems;
  std::vector<items::ItemsContainerDto> BoughtItemContainers;  // the contents of bought containers
  items::PriceDto SpentCurrencies;
  bool EquipmentChanged() const { return _context->EquipmentChanged(); }

 private:
  bool IsOnSale(const core::UniqueId& itemId, int32_t count) const;
  void TakeFromStock(items::Item& article, int32_t count);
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
