#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/containers/ItemsEnumerable.h"
#include "items/model/Cell.h"
#include "items/model/Item.h"

namespace items {

// Where an item would lie.
struct ItemPlacement {
  Cell Position;
  bool IsRotated = false;

  friend constexpr bool operator==(const ItemPlacement&, const ItemPlacement&) = default;
};

// What holds an item's contents: a grid, a row of slots, several grids side by side, or an equipment. All of them are
// addressed by cells.
//
// Refusals are false results; checks change nothing. Adding gives the item this container's owner as parent, and needs
// it to have none. Changes work upward: statuses, and sizes of what grows, are brought up to date on all items above.
// Nobody is told: whoever runs the change publishes the events.
class IItemsContainer {
 public:
  virtual ~IItemsContainer() = default;

  virtual Item* Owner() const = 0;
  core::UniqueId OwnerId() const { return Owner() ? Owner()->Id() : core::UniqueId::Empty; }
  virtual int32_t Width() const = 0;
  virtual int32_t Height() const = 0;
  virtual int32_t ItemsCount() const = 0;
  virtual int32_t CellsCount() const = 0;
  // Whether the player has searched it.
  virtual bool IsInspected() const { return _isInspected; }
  virtual void SetInspected(bool value) { _isInspected = value; }

  // Puts the item at the first free place, turned if need be.
  bool AddItem(Item& item) { return AddItem(item, false); }
  // Puts the item there as it is turned now.
  virtual bool AddItem(Item& item, Cell position) { return AddItem(item, position, false); }
  // With `disableTriggers` the statuses above are left to the caller.
  virtual bool AddItem(Item& item, bool disableTriggers) = 0;
  virtual bool AddItem(Item& item, Cell position, bool disableTriggers) = 0;
  // All or nothing.
  virtual bool AddAllItems(std::span<Item* const> items) = 0;

  // Whether this kind of item may be in here at all.
  virtual bool AddItemFilterCheck(const Item& item) const = 0;
  // Where AddItem would put it, were `replacedItem` taken out before. Also finds another place for an item that is in
  // here already.
  virtual std::optional<ItemPlacement> AddItemCheck(const Item& item, const Item* replacedItem = nullptr) const = 0;
  // Whether all of them fit together. If not, the ids of those that do are appended.
  virtual bool CanAddItems(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                           bool canRotate) const = 0;

  // Gives the item back, null when it isn't in here.
  virtual ItemPtr RemoveItem(const core::UniqueId& itemId) = 0;
  ItemPtr RemoveItem(const Item& item) { return RemoveItem(item.Id()); }
  virtual bool CanRemoveItem(const Item& item) const { return ContainsItem(item.Id()); }
  virtual void RemoveAllItems() = 0;

  // Where an item in here could lie if it had that size (as seen in the grid).
  virtual std::optional<Cell> ResizeItemCheck(const Item& item, ItemSize newItemSize) const = 0;
  // Makes its cells the ones that it covers with that size. The caller then changes the item's size.
  virtual void UpdateItemAreaOnGrid(const Item& item, ItemSize newItemSize, Cell newPosition) = 0;

  // These look at what lies directly in here and give null when there is nothing.
  bool ContainsItem(const core::UniqueId& itemId) const { return GetItem(itemId) != nullptr; }
  bool ContainsItem(const Item& item) const { return ContainsItem(item.Id()); }
  virtual Item* GetItem(const core::UniqueId& itemId) const = 0;
  virtual Item* GetItemAt(Cell position) const = 0;
  // In the order of the walk. Null for an index out of range, and for an empty place.
  virtual Item* GetItemAtIndex(int32_t index) const = 0;
  virtual Cell GetItemPosition(const Item& item) const = 0;
  // With `recursively`, also what lies in the containers inside.
  Item* FindItem(const core::UniqueId& itemId, bool recursively) const;

  // Whether those cells are free, or taken by that one item.
  virtual bool CanFit(Cell position, ItemSize size, const core::UniqueId& selfItemId = core::UniqueId::Empty) const = 0;

  //   for (Item& item : container.GetItems(true)) ...
  ItemsEnumerable GetItems(bool recursively) const { return ItemsEnumerable(this, recursively); }

 private:
  bool _isInspected = false;
};

}  // namespace items
