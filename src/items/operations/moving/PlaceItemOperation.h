#pragma once

#include <cstdint>
#include <vector>

#include "core/values/DataRecords.h"
#include "items/model/IItemsFilter.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

class Equipment;
class Item;

// Takes items that a player hands over for a quest out of the player's equipment. The battle server starts the
// operation; the player's client repeats it.
class PlaceItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(PlaceItemOperation)
  PlaceItemOperation() = default;
  // Every item has to pass the filter, which may be null.
  PlaceItemOperation(int32_t playerId, ItemsFilterPtr itemsFilter, std::vector<core::CountedUniqueId> itemsToPlace)
      : PlayerId(playerId), ItemsToPlace(std::move(itemsToPlace)), _itemsFilter(std::move(itemsFilter)) {}

  int32_t PlayerId = 0;
  std::vector<core::CountedUniqueId> ItemsToPlace;  // the number of units for each item
  int32_t ActuallyTakenItemsCount = 0;              // the number of removed units; set on the server

  // False for what is in use or holds things, for attached modules that can't be removed, and for items that can't
  // leave their slots.
  static bool CanItemBePlaced(const IItemsFilter* itemsFilter, const Item& item, const Equipment& equipment);
  static bool CanBePlacedFromEquippedSlot(const Item& item, const Equipment& equipment);
  static bool CanBePlacedFromInstalledWeaponModule(const Item& item);

  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  // Throws an exception.
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  int32_t TakeItems(ItemsOperationContext& context) const;

  ItemsFilterPtr _itemsFilter;
};

}  // namespace items
