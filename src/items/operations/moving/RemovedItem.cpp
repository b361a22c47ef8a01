/*
 * Moves single items out of storage and back into it. A removal first records the item's place in
 * a ParentCache, then detaches the item through that cache, and only then drops it from the
 * manager; restoring registers the item first and puts it in its place second. Events for screens
 * go out only for items that had a place, since the event names the parent or equipment.
 */
#include "items/operations/moving/RemovedItem.h"

#include "engine/log/Log.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items::Utils {

static const engine::Logger kLog = engine::Logger::Get("ItemOperationsUtils");

std::optional<ContainerPlace> AddItemInFreeContainer(Item& item, Equipment& equipment) {
  for (const int32_t slotIndex : equipment.GetSlotsOrderForItem(item)) {
    if (!equipment.IsValidSlotIndex(slotIndex)) {
      kLog.Error(
          "Equipment slot index out of array bounds "
          "(EquipmentId={EquipmentId};SlotIndex={SlotIndex};SlotsCount={SlotsCount})",
          equipment.Id(), slotIndex, equipment.SlotsCount());
      continue;
    }
    const Item* slotItem = equipment.GetItemFromSlot(slotIndex);
    if (equipment.IsPickupIgnoreSlot(slotIndex) || !slotItem || !slotItem->IsContainer() ||
        ItemUtils::IsOutOfOrder(*slotItem))
      continue;
    const std::optional<ItemPlacement> placement = slotItem->Container()->AddItemCheck(item);
    if (!placement) continue;
    const bool wasRotated = item.IsRotated();
    // The check may have found room only for the other orientation, so this is set before AddItem
    // and undone if AddItem fails; the next container then starts from the item's original
    // rotation.
    item.SetRotated(placement->IsRotated);
    if (slotItem->Container()->AddItem(item, placement->Position))
      return ContainerPlace{slotItem->Id(), placement->Position};
    item.SetRotated(wasRotated);
  }
  return {};
}

bool RemovedItem::Restore(ItemsOperationContext& context) const {
  return context.ItemsManager().AddPreviouslyRemovedItem(*Item) && Place.RestoreParent(context);
}

bool RemovedItem::RestoreAndPublishEvent(ItemsOperationContext& context) const {
  if (!Restore(context)) return false;
  if (!Place.IsOrphan()) PublishItemAdded(context, Place.GetParentOrEquipmentId(), Item->Id());
  return true;
}

std::optional<RemovedItem> RemoveItemFromStorageAndPublishEvent(Item& item, ItemsOperationContext& context) {
  // The cache must be filled while the item still has its place; the shared pointer keeps the item
  // alive after the manager lets go of it.
  RemovedItem removed{item.shared_from_this(), ParentCache(item, context, ItemSlotAccess::ForEveryone)};
  ErrorCodes errorCode = ErrorCodes::None;
  if (!removed.Place.RemoveFromParent(context, errorCode)) return {};
  if (!removed.Place.IsOrphan()) PublishItemRemoved(context, removed.Place.GetParentOrEquipmentId(), item.Id());
  context.ItemsManager().Remove(item.Id());
  return removed;
}

int32_t TakeUnits(Item& item, int32_t count, ItemsOperationContext& context) {
  const ParentCache place(item, context, ItemSlotAccess::ForEveryone);
  if (place.IsOrphan()) {
    kLog.Error("Can't remove an orphan item {Item}", item);
    return 0;
  }
  // Copied now because the item may be gone once it has been taken out.
  const core::UniqueId id = item.Id();
  bool isTakenOut = false;
  const int32_t taken = ItemUtils::RemoveItem(item, count, [&] {
    ErrorCodes errorCode = ErrorCodes::None;
    // The flag stays false when the callback isn't run or the place refuses, so a stack that only
    // shrinks remains registered.
    return isTakenOut = place.RemoveFromParent(context, errorCode);
  });
  if (isTakenOut) context.ItemsManager().Remove(id);
  if (taken > 0) PublishContainerChanged(context, place.GetParentOrEquipmentId());
  return taken;
}

}  // namespace items::Utils
