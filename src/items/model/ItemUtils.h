#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/base/FunctionRef.h"
#include "items/model/IItemsContainer.h"
#include "items/model/Item.h"

namespace items {

class Equipment;
class IItemsFilter;
class IItemsManager;
class SlotItemsContainer;

// Functions for an item and the items around it: its parents, and its content.
namespace ItemUtils {

// --- Parents

Item& GetRoot(Item& item);
bool ContainsAmongParents(const Item& item, const core::UniqueId& parentId);
// Whether `place` (may be null) is the item, or is inside it at any depth.
bool IsSameOrInside(const Item* place, const Item& item);

// Searches the item (unless `skipCurrentItem`) and then its parents for a component. Null when none has it.
template <class T>
T* GetComponentInParent(Item& item, bool skipCurrentItem = false) {
  for (Item* at = skipCurrentItem ? item.Parent() : &item; at; at = at->Parent())
    if (T* component = at->GetComponent<T>()) return component;
  return nullptr;
}
// The item itself or its nearest parent with such a component. Null when none has it.
template <class T>
Item* GetClosestParent(Item& item) {
  const T* component = GetComponentInParent<T>(item);
  return component ? &component->Owner() : nullptr;
}
// The item itself or its nearest parent whose container is of another class than `Container`. For the modules of a
// weapon, this finds the item with the grid in which the weapon lies.
template <class Container>
Item* GetClosestContainerNot(Item& item) {
  for (Item* at = &item; at; at = at->Parent())
    if (at->IsContainer() && !dynamic_cast<Container*>(at->Container())) return at;
  return nullptr;
}
// The item itself or its nearest parent whose container has room for `itemToPut`.
Item* GetClosestContainer(Item& item, const Item& itemToPut);

// --- Content

// The item in the first slot of that type. If the container has no such slot and `recursively` is set, searches the
// slots of the items inside.
Item* FindItemInSlotBySlotType(const SlotItemsContainer& container, int32_t slotType, bool recursively);
Item* FindItemInSlotContainerBySlotType(const Item& item, int32_t slotType, bool recursively);

// Return the first item that the filter accepts, also inside other items. A null filter accepts all items.
Item* GetCompatibleItemFromItem(Item* item, const IItemsFilter* itemsFilter, bool recursively);
Item* GetCompatibleItemFromContainer(const IItemsContainer& container, const IItemsFilter* itemsFilter);
Item* GetCompatibleItemFromEquipment(const Equipment* equipment, const IItemsFilter* itemsFilter, bool recursively);

// --- Sizes. Attached modules enlarge a resizable item.

bool CanBeRotated(const Item& item);
// The size with the item's current rotation. The extension is limited by the item's maximum size.
ItemSize CalculateSizeWithExtension(const Item& item, ItemSize sizeExtension);
ItemSize GetSizeExtensionFromChildren(const Item& item);
// The size extension if `additionalItem` were attached, too.
ItemSize GetSizeExtensionFromChildrenWithItem(const Item& item, const Item& additionalItem);
// Call it after modules of the item have changed: updates the sizes of the item and its parents up to the grid. When
// the grid has no room, the size of the item there and its cells stay unchanged.
void UpdateSizeFromExtension(Item& item);

// --- Amounts

int32_t GetQuantity(const Item& item);  // 1 for items that can't be stacked
// The weight of all units and of the loaded cartridges, without the content.
float CalculateItemSelfWeight(const Item& item);
// The weight with all content.
float CalculateWeight(const Item& item);
// Takes `removeCount` units off a stack. For the last unit and for other items, calls `takeOut`, which has to remove
// the item from its place. Returns the number of removed units: 0 if `takeOut` fails, or for a count below 1.
int32_t RemoveItem(Item& item, int32_t removeCount, engine::FunctionRef<bool()> takeOut);

// Copies the item and all of its content, and registers the copies. Content gets new places. Null when an item can't be
// made or placed; copies that were made before stay registered.
ItemPtr CloneItemRecursively(const Item& sourceItem, IItemsManager& itemsManager);

// --- Wear

// Whether the item's condition is used up, such as that of a broken body part. False for items without condition.
bool IsWornOut(const Item& item);
// Whether the item has to be repaired before use, for all kinds of wear. A broken container accepts no items.
bool IsOutOfOrder(const Item& item);
// Repairs the item as far as possible, and the modules of a weapon, too. False when the item itself can't be repaired.
bool TryRestore(Item& targetItem, float restoreAmount);
// Call it for all items that were in a raid: a perfect condition becomes a worn one.
void WearOffPerfectCondition(Item& item);
void WearOffPerfectCondition(const Equipment& equipment);

// --- Statuses

ItemStatusId GetSelfStatuses(const Item& item);  // None for items without a StatusesComponent
// Changes the statuses of the item and all of its content.
void SetStatusRecursively(Item& item, ItemStatusId statuses, StatusMode mode);
// Call it after the content of `parent` (may be null) has changed: updates the statuses of the item and its parents.
void UpdateCompositeStatuses(Item* parent);

int32_t GetRarity(const Item& item);  // 0 for items without a rarity

// Whether the player has searched the item. The status provider (may be null) decides that instead of the container.
bool IsInspected(const Item& item, const IItemStatusProvider* itemStatusProvider);

}  // namespace ItemUtils
}  // namespace items
