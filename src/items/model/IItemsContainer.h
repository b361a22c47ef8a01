#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/model/Cell.h"
#include "items/model/Item.h"
#include "items/model/ItemsEnumerable.h"

namespace items {

// The position of an item in a container.
struct ItemPlacement {
  Cell Position;
  bool IsRotated = false;

  friend constexpr bool operator==(const ItemPlacement&, const ItemPlacement&) = default;
};

// The contents of an item: a grid, a row of slots, several grids side by side, or an equipment. All of these address
// their content by cells.
//
// Functions return false for a refusal; checks change nothing. An added item gets the container's owner as parent, and
// mustn't have one before. Changes also update statuses and sizes of all items above. The containers raise no events:
// the code that changes them has to publish these.
class IItemsContainer {
 public:
  virtual ~IItemsContainer() = default;

  virtual Item* Owner() const = 0;
  core::UniqueId OwnerId() const { return Owner() ? Owner()->Id() : core::UniqueId::Empty; }
  virtual int32_t Width() const = 0;
  virtual int32_t Height() const = 0;
  virtual int32_t ItemsCount() const = 0;
  virtual int32_t CellsCount() const = 0;
  // Whether the player has searched the container.
  virtual bool IsInspected() const { return _isInspected; }
  virtual void SetInspected(bool value) { _isInspected = value; }

  // Puts the item at the first free place, rotated if necessary.
  bool AddItem(Item& item) { return AddItem(item, false); }
  // Puts the item at that cell without rotating it.
  virtual bool AddItem(Item& item, Cell position) { return AddItem(item, position, false); }
  // With `disableTriggers` the caller has to update the statuses of the items above.
  virtual bool AddItem(Item& item, bool disableTriggers) = 0;
  virtual bool AddItem(Item& item, Cell position, bool disableTriggers) = 0;
  // Adds all items or none.
  virtual bool AddAllItems(std::span<Item* const> items) = 0;

  // Whether the container accepts this kind of item at all.
  virtual bool AddItemFilterCheck(const Item& item) const = 0;
  // The place where AddItem would put the item if `replacedItem` were removed before. For an item that is already in
  // the container, finds another place.
  virtual std::optional<ItemPlacement> AddItemCheck(const Item& item, const Item* replacedItem = nullptr) const = 0;
  // Whether all items fit together. If not, appends the ids of the items that do fit.
  virtual bool CanAddItems(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                           bool canRotate) const = 0;

  // Returns the removed item; null when the container doesn't have it.
  virtual ItemPtr RemoveItem(const core::UniqueId& itemId) = 0;
  ItemPtr RemoveItem(const Item& item) { return RemoveItem(item.Id()); }
  virtual bool CanRemoveItem(const Item& item) const { return ContainsItem(item.Id()); }
  virtual void RemoveAllItems() = 0;

  // The cell where an item of the container could lie with another size (as seen in the grid).
  virtual std::optional<Cell> ResizeItemCheck(const Item& item, ItemSize newItemSize) const = 0;
  // Assigns the cells for the item's new size. The caller has to change the size of the item itself afterwards.
  virtual void UpdateItemAreaOnGrid(const Item& item, ItemSize newItemSize, Cell newPosition) = 0;

  // These functions search only the container itself, not the containers inside, and return null for a missing item.
  bool ContainsItem(const core::UniqueId& itemId) const { return GetItem(itemId) != nullptr; }
  bool ContainsItem(const Item& item) const { return ContainsItem(item.Id()); }
  virtual Item* GetItem(const core::UniqueId& itemId) const = 0;
  virtual Item* GetItemAt(Cell position) const = 0;
  // The index follows the order of GetItems. Null for an index out of range, and for an empty slot.
  virtual Item* GetItemAtIndex(int32_t index) const = 0;
  virtual Cell GetItemPosition(const Item& item) const = 0;
  // With `recursively`, searches the containers inside, too.
  Item* FindItem(const core::UniqueId& itemId, bool recursively) const;

  // Whether these cells are free, or occupied only by the item `selfItemId`.
  virtual bool CanFit(Cell position, ItemSize size, const core::UniqueId& selfItemId = core::UniqueId::Empty) const = 0;

  //   for (Item& item : container.GetItems(true)) ...
  ItemsEnumerable GetItems(bool recursively) const { return ItemsEnumerable(this, recursively); }

 private:
  bool _isInspected = false;
};

}  // namespace items
