/*
 * Holds items in a fixed row of slots and keeps three records in step: the slot, which shares
 * ownership of its item, the raw-pointer list in the order of adding, and the item's parent.
 * Adding picks a slot by filter and occupancy, then goes through the overload with a cell, which
 * makes the checks and the changes. Removing takes the item out of all three records. Both finish
 * with UpdateOwner, since the contents affect the owner. Slots are created only in the
 * constructor, so pointers to them stay valid as long as the container lives.
 */
#include "items/containers/SlotItemsContainer.h"

#include <algorithm>

#include "core/utils/ObjectPool.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "items/model/ItemUtils.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("SlotItemsContainer");

SlotItemsContainer* GetSlots(const Item& item) {
  // A cast of null gives null, so an item without a container needs no check of its own.
  return dynamic_cast<SlotItemsContainer*>(item.Container());
}

SlotItemsContainer::SlotItemsContainer(Item* owner, std::span<const ItemSlot> slotsConfiguration) : _owner(owner) {
  _itemSlots.reserve(slotsConfiguration.size());
  for (const ItemSlot& slot : slotsConfiguration) _itemSlots.push_back(ItemSlot::CreateInstanceFrom(slot));
}

SlotItemsContainer::~SlotItemsContainer() {
  // Other code may share an item and keep it beyond this container, so it must not go on naming
  // the owner as its parent.
  for (Item* item : _itemsAsList) item->SetParent(nullptr);
}

// --- Slots

int32_t SlotItemsContainer::GetSlotTypeByIndex(int32_t index) const {
  // The range is tested first because SlotAt throws for an index without a slot.
  return IsValidPosition({index, 0}) ? SlotAt({index, 0}).Type() : -1;
}

Item* SlotItemsContainer::GetItemBySlotIndex(int32_t index) const {
  return GetItemAt({index, 0});
}

const ItemSlot* SlotItemsContainer::FindSlot(int32_t slotType) const {
  const auto found = std::ranges::find(_itemSlots, slotType, &ItemSlot::Type);
  return found == _itemSlots.end() ? nullptr : &*found;
}

Item* SlotItemsContainer::GetItemInSlot(int32_t slotType) const {
  const ItemSlot* slot = FindSlot(slotType);
  return slot ? slot->ContainedItem() : nullptr;
}

Cell SlotItemsContainer::GetPositionForSlotType(int32_t slotType) const {
  const ItemSlot* slot = FindSlot(slotType);
  // The distance from the first slot is the index: the third slot gives the cell (2, 0).
  return slot ? Cell{static_cast<int32_t>(slot - _itemSlots.data()), 0} : Cell::None;
}

bool SlotItemsContainer::AddItemFilterCheck(const Item& item, int32_t slotType) const {
  return std::ranges::any_of(_itemSlots,
                             [&](const ItemSlot& slot) { return slot.Type() == slotType && slot.IsAcceptItem(item); });
}

const ItemSlot* SlotItemsContainer::FindSlotWithItemId(const core::UniqueId& itemId) const {
  const auto found = std::ranges::find(_itemSlots, itemId, &ItemSlot::ContainedItemId);
  return found == _itemSlots.end() ? nullptr : &*found;
}

bool SlotItemsContainer::IsValidPosition(Cell position) const {
  return position.I >= 0 && position.I < Width() && position.J == 0;
}

const ItemSlot& SlotItemsContainer::SlotAt(Cell position) const {
  if (position.I < 0 || position.I >= Width()) throw engine::OutOfRange("position");
  return _itemSlots[static_cast<size_t>(position.I)];
}

// Returns the slot that the item is in, else the first free slot that accepts it, else the first taken one that does.
int32_t SlotItemsContainer::FindSlotIndexForItem(const Item& item, const Item* replacedItem) const {
  int32_t free = -1, taken = -1;
  for (int32_t i = 0; i < Width(); ++i) {
    const ItemSlot& slot = SlotAt({i, 0});
    // The item's own slot wins over a free one, so the loop runs on after a free slot is found:
    // the item may sit further along.
    if (slot.ContainedItem() == &item) return i;
    if (free != -1 || !slot.IsAcceptItem(item)) continue;
    // The slot of the item to be replaced counts as free, since that item would leave it.
    if (!slot.IsContainItem() || slot.ContainedItem() == replacedItem) {
      free = i;
    } else if (taken == -1) {
      taken = i;
    }
  }
  // If slots 0 and 1 accept the item and only 0 is taken, this gives 1; if both are taken, it
  // gives 0. A result other than -1 therefore doesn't promise room, and callers that need room
  // must test the slot again.
  return free != -1 ? free : taken;
}

// --- Adding

bool SlotItemsContainer::AddItem(Item& item, bool disableTriggers) {
  const int32_t index = FindSlotIndexForItem(item, nullptr);
  // When only taken slots accept the item, the index is still valid, and CanFit in the other
  // overload refuses it.
  return index != -1 && AddItem(item, {index, 0}, disableTriggers);
}

bool SlotItemsContainer::AddItem(Item& item, Cell position, bool disableTriggers) {
  if (!IsValidPosition(position)) {
    kLog.Error("Position {Position} must be inside bounds (0,0):({Width},{Height})", position, Width(), Height());
    return false;
  }
  if (item.HasParent()) {
    kLog.Error("Item {ItemId} already has a parent", item.Id());
    return false;
  }
  // CanFit needs the position check above, as it throws for a column without a slot. These
  // refusals aren't logged.
  if (ItemUtils::IsSameOrInside(_owner, item) || ContainsItem(item) || !CanFit(position, item)) return false;
  // The parent is set before the slot and the list change, so a refusal here leaves the container
  // as it was.
  if (!item.SetParent(_owner)) return false;
  _itemSlots[static_cast<size_t>(position.I)].SetContainedItem(item.shared_from_this());
  _itemsAsList.push_back(&item);
  item.SetRotated(false);
  UpdateOwner(!disableTriggers);
  return true;
}

bool SlotItemsContainer::AddAllItems(std::span<Item* const> items) {
  if (!CanAddAllItems(items)) return false;
  bool isComplete = true;
  // AddItem stands before the && so that it runs for each item, also after one has failed. Items
  // added by then stay in.
  for (Item* item : items) isComplete = AddItem(*item) && isComplete;
  return isComplete;
}

void SlotItemsContainer::UpdateOwner(bool withStatuses) {
  if (!_owner) return;
  // The size is brought up to date even when triggers are disabled; only the statuses can be
  // skipped.
  ItemUtils::UpdateSizeFromExtension(*_owner);
  if (withStatuses) ItemUtils::UpdateCompositeStatuses(_owner);
}

// --- Checks

std::optional<ItemPlacement> SlotItemsContainer::AddItemCheck(const Item& item, const Item* replacedItem) const {
  const int32_t index = FindSlotIndexForItem(item, replacedItem);
  if (index == -1) return std::nullopt;
  const ItemSlot& slot = SlotAt({index, 0});
  // An item that already sits here gets no placement, unless it is itself the one to be replaced.
  const bool isFree = !slot.IsContainItem() || (replacedItem && slot.ContainedItemId() == replacedItem->Id());
  // The filter is tested again because FindSlotIndexForItem returns the item's own slot without
  // asking it.
  if (!isFree || !slot.IsAcceptItem(item)) return std::nullopt;
  return ItemPlacement{{index, 0}, item.IsRotated()};
}

bool SlotItemsContainer::CanAddItems(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                                     bool /*canRotate*/) const {
  return CanAddItemsInternal(items, addedItemIds, false);
}

bool SlotItemsContainer::CanAddAllItems(std::span<Item* const> items) const {
  // The pooled list only collects ids that nobody reads. Its handle lives until the call has
  // returned.
  return CanAddItemsInternal(items, *core::ObjectPool<std::vector<core::UniqueId>>::Get(), true);
}

bool SlotItemsContainer::CanAddItemsInternal(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                                             bool earlyExit) const {
  const auto taken = core::ObjectPool<std::vector<const ItemSlot*>>::Get();
  bool fits = true;
  for (const Item* item : items) {
    // Nothing is put into the slots during the check, so `taken` remembers those given to earlier
    // items. Two items that only slot 0 accepts thus don't both fit: the first takes it, the
    // second finds none.
    const auto slot = std::ranges::find_if(_itemSlots, [&](const ItemSlot& s) {
      return !s.IsContainItem() && std::ranges::find(*taken, &s) == taken->end() && s.IsAcceptItem(*item);
    });
    if (slot != _itemSlots.end()) {
      taken->push_back(&*slot);
      addedItemIds.push_back(item->Id());
    } else {
      fits = false;
      // Without the early exit, the loop goes on to collect the ids of later items that still get
      // a slot.
      if (earlyExit) return false;
    }
  }
  return fits;
}

bool SlotItemsContainer::CanFit(Cell position, const Item& item) const {
  const ItemSlot& slot = SlotAt(position);
  return !slot.IsContainItem() && slot.IsAcceptItem(item);
}

bool SlotItemsContainer::CanFit(Cell position, ItemSize /*size*/, const core::UniqueId& selfItemId) const {
  const ItemSlot& slot = SlotAt(position);
  // Neither the size nor the filter counts here. A slot that holds the item itself passes, so an
  // item can be checked against its own place.
  return !slot.IsContainItem() || slot.ContainedItemId() == selfItemId;
}

// --- Removing

ItemPtr SlotItemsContainer::RemoveItem(const core::UniqueId& itemId) {
  // Empty slots are ruled out before the ids are compared, as the code below uses the removed item
  // without a null check.
  const auto slot = std::ranges::find_if(
      _itemSlots, [&](const ItemSlot& s) { return s.IsContainItem() && s.ContainedItemId() == itemId; });
  if (slot == _itemSlots.end()) return nullptr;
  // The slot hands back its share of the item, which keeps it alive while the list entry is erased
  // and until the caller takes it.
  ItemPtr item = slot->SetContainedItem(nullptr);
  item->SetParent(nullptr);
  std::erase(_itemsAsList, item.get());
  UpdateOwner(true);
  return item;
}

void SlotItemsContainer::RemoveAllItems() {
  _itemsAsList.clear();
  for (ItemSlot& slot : _itemSlots)
    if (const ItemPtr item = slot.SetContainedItem(nullptr)) item->SetParent(nullptr);
  // The owner is updated once, after all slots are empty, rather than for each item.
  UpdateOwner(true);
}

std::optional<Cell> SlotItemsContainer::ResizeItemCheck(const Item&, ItemSize) const {
  throw engine::NotImplemented("Items in slots keep their size");
}

void SlotItemsContainer::UpdateItemAreaOnGrid(const Item&, ItemSize, Cell) {
  throw engine::NotImplemented("Items in slots keep their size");
}

// --- Finding items

Item* SlotItemsContainer::GetItem(const core::UniqueId& itemId) const {
  const ItemSlot* slot = FindSlotWithItemId(itemId);
  return slot ? slot->ContainedItem() : nullptr;
}

Item* SlotItemsContainer::GetItemAt(Cell position) const {
  return IsValidPosition(position) ? SlotAt(position).ContainedItem() : nullptr;
}

Item* SlotItemsContainer::GetItemAtIndex(int32_t index) const {
  // This index isn't a slot index: after adding to slot 2 and then to slot 0, index 0 gives the
  // item in slot 2.
  return index >= 0 && index < ItemsCount() ? _itemsAsList[static_cast<size_t>(index)] : nullptr;
}

Cell SlotItemsContainer::GetItemPosition(const Item& item) const {
  const int32_t index = FindSlotIndexForItem(item, nullptr);
  return index == -1 ? Cell::None : Cell{index, 0};
}

}  // namespace items
