/*
 * Clears equipment slots that a change of body parts has locked, and looks up a character's
 * default parts. The caller gathers the items in locked slots before the change and passes them to
 * the release afterwards, which moves only the difference.
 */
#include "items/operations/body/BodyPartInstallationsUtils.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "items/account/IAccount.h"
#include "items/components/BodyComponents.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsManager.h"

namespace items::BodyPartInstallationsUtils {

const std::vector<core::UniqueId>* FindDefaultBodyPartTemplateIds(const IItemsManager& itemsManager,
                                                                  const IAccount& account) {
  const Item* character = itemsManager.TryGetTemplate(account.GetCharacterTemplateId());
  const auto* component = character ? character->GetComponent<EquipmentComponent>() : nullptr;
  return component ? &component->DefaultBodyPartTemplateIds() : nullptr;
}

std::vector<Item*> GatherItemsInUnavailableEquipmentSlots(const Equipment& equipment) {
  std::vector<Item*> items;
  for (const auto& [slotIndex, item] : equipment.GetEquippedItems())
    if (!equipment.IsSlotAvailable(slotIndex)) items.push_back(&item);
  return items;
}

bool ReleaseUnavailableEquipmentSlots(ItemsOperationContext& context, Equipment& equipment,
                                      const std::vector<Item*>& lockedBefore, IItemsContainer* inventory,
                                      const engine::Logger* logger, MovedItems& movedItems, ErrorCodes& errorCode) {
  std::vector<Item*> items = GatherItemsInUnavailableEquipmentSlots(equipment);
  // If slot 3 was locked before the change and slot 7 is locked now as well, only the item in slot
  // 7 moves.
  std::erase_if(items, [&](Item* item) { return std::ranges::find(lockedBefore, item) != lockedBefore.end(); });
  if (items.empty()) return true;
  if (!inventory) return false;
  for (Item* item : items) {
    // The place must be recorded before the removal, while the item still has it.
    movedItems.Add(*item, ParentCache(*item, context, ItemSlotAccess::ForEveryone));
    equipment.RemoveItem(*item);
    if (ItemsContainerUtils::AddItemInNestedContainer(*inventory, *item)) continue;
    // At this point the item is in neither the equipment nor the inventory; its entry in
    // `movedItems` is what the caller can put it back with.
    errorCode = ErrorCodes::NotEnoughSpace;
    if (logger) {
      logger->Error("Can't move item from equipment to inventory (ItemId={ItemId};ContainerId={ContainerId})",
                    item->Id(), inventory->OwnerId());
    }
    return false;
  }
  return true;
}

}  // namespace items::BodyPartInstallationsUtils
