#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/base/FunctionRef.h"
#include "items/containers/IItemsContainer.h"
#include "items/model/Item.h"

namespace items {

class Equipment;
class IItemsFilter;
class IItemsManager;
class SlotItemsContainer;

// Rules about items and what lies around them: above in the chain of parents, or inside.
namespace ItemUtils {

// --- Upward

Item& GetRoot(Item& item);
bool ContainsAmongParents(const Item& item, const core::UniqueId& parentId);
// Whether the place (may be null) is that item or lies somewhere inside it.
bool IsSameOrInside(const Item* place, const Item& item);

// The component of the nearest item that has it, beginning with this one or its parent. Null when none has.
template <class T>
T* GetComponentInParent(Item& item, bool skipCurrentItem = false) {
  for (Item* at = skipCurrentItem ? item.Parent() : &item; at; at = at->Parent())
    if (T* component = at->GetComponent<T>()) return component;
  return nullptr;
}
// The item itself or the nearest above it with such a component.
template <class T>
Item* GetClosestParent(Item& item) {
  const T* component = GetComponentInParent<T>(item);
  return component ? &component->Owner() : nullptr;
}
// The item itself or the nearest above it whose container is no such one: for weapons with modules, the item in whose
// grid they lie.
template <class Container>
Item* GetClosestContainerNot(Item& item) {
  for (Item* at = &item; at; at = at->Parent())
    if (at->IsContainer() && !dynamic_cast<Container*>(at->Container())) return at;
  return nullptr;
}
// The item itself or the nearest above it with room for the other one.
Item* GetClosestContainer(Item& item, const Item& itemToPut);

// --- Downward

// What is in the first slot of that type. Only where there is no such slot, and `recursively`, the modules in the slots
// are asked.
Item* FindItemInSlotBySlotType(const SlotItemsContainer& container, int32_t slotType, bool recursively);
Item* FindItemInSlotContainerBySlotType(const Item& item, int32_t slotType, bool recursively);

// The first that the filter accepts, with nested ones. Without a filter everything is.
Item* GetCompatibleItemFromItem(Item* item, const IItemsFilter* itemsFilter, bool recursively);
Item* GetCompatibleItemFromContainer(const IItemsContainer& container, const IItemsFilter* itemsFilter);
Item* GetCompatibleItemFromEquipment(const Equipment* equipment, const IItemsFilter* itemsFilter, bool recursively);

// --- Sizes. A resizable item grows with the modules that are attached to it.

bool CanBeRotated(const Item& item);
// As the item lies now. The extension counts up to the item's largest size.
ItemSize CalculateSizeWithExtension(const Item& item, ItemSize sizeExtension);
ItemSize GetSizeExtensionFromChildren(const Item& item);
// What it would be with this one attached.
ItemSize GetSizeExtensionFromChildrenWithItem(const Item& item, const Item& additionalItem);
// After modules of this item changed: brings the sizes up to the grid up to date. When the grid has no room, the size
// and the cells of the item in it stay as they were.
void UpdateSizeFromExtension(Item& item);

// --- Amounts

int32_t GetQuantity(const Item& item);  // 1 for what can't be stacked
// All units, and what they are loaded with.
float CalculateItemSelfWeight(const Item& item);
// With all that is inside.
float CalculateWeight(const Item& item);
// Takes so many off a stack. For the last one, and for what is no stack, `takeOut` has to take the item out of its
// place. Gives how many are gone: 0 when it refused, and for a count below 1.
int32_t RemoveItem(Item& item, int32_t removeCount, engine::FunctionRef<bool()> takeOut);

// A copy of the item and all that is inside, registered. Contents are placed anew. Null when something can't be made or
// placed; what was made until then stays registered.
ItemPtr CloneItemRecursively(const Item& sourceItem, IItemsManager& itemsManager);

// --- Wear

// Whether its condition is used up, as that of a broken body part. False for what has none.
bool IsWornOut(const Item& item);
// Whether it has to be repaired first, however it wears: a container takes nothing until then.
bool IsOutOfOrder(const Item& item);
// Repairs the item, and with a weapon its modules, as far as they can be. False when the item itself can't.
bool TryRestore(Item& targetItem, float restoreAmount);
// After a raid nothing that was in it is as good as new.
void WearOffPerfectCondition(Item& item);
void WearOffPerfectCondition(const Equipment& equipment);

// --- Statuses

ItemStatusId GetSelfStatuses(const Item& item);  // None for what has no StatusesComponent
// Of the item and all that is inside.
void SetStatusRecursively(Item& item, ItemStatusId statuses, StatusMode mode);
// After the content of this item (may be null) changed, brings its statuses and those above up to date.
void UpdateCompositeStatuses(Item* parent);

int32_t GetRarity(const Item& item);  // 0 without one

// Whether the player has searched it. Asks the provider (may be null) rather than the container.
bool IsInspected(const Item& item, const IItemStatusProvider* itemStatusProvider);

}  // namespace ItemUtils
}  // namespace items
