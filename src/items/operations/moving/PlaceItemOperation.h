#pragma once

#include <cstdint>
#include <vector>

#include "core/values/DataRecords.h"
#include "items/filters/IItemsFilter.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

class Equipment;
class Item;

// Takes the items that a player hands over for a quest out of the player's loadout. The battle server starts it; the
// player's client removes the same.
class PlaceItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(PlaceItemOperation)
  PlaceItemOperation() = default;
  // All of the items have to pass the filter, if there is one.
  PlaceItemOperation(int32_t playerId, ItemsFilterPtr itemsFilter, std::vector<core::CountedUniqueId> itemsToPlace)
      : PlayerId(playerId), ItemsToPlace(std::move(itemsToPlace)), _itemsFilter(std::move(itemsFilter)) {}

  int32_t PlayerId = 0;
  std::vector<core::CountedUniqueId> ItemsToPlace;  // how many units of which item
  int32_t ActuallyTakenItemsCount = 0;              // units, on the server

  // Not what is attached to a weapon, nor what has to stay in its slot.
  static bool CanItemBePlaced(const IItemsFilter* itemsFilter, const Item& item, const Equipment& equipment);
  static bool CanBePlacedFromEquippedSlot(const Item& item, const Equipment& equipment);
  static bool CanBePlacedFromInstalledWeaponModule(const Item& item);

  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  // Throws.
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  int32_t TakeItems(ItemsOperationContext& context) const;

  ItemsFilterPtr _itemsFilter;
};

}  // namespace items
