/*
 * Uses a repair kit on an item: it restores first, then takes the cost from the kit, then
 * publishes both changes. A missing kit component or a failed restore ends it before anything is
 * charged.
 */
#include "items/operations/RestoreKit.h"

#include "items/components/DurabilityComponent.h"
#include "items/components/RepairComponents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/ItemsOperationContext.h"

namespace items::ItemUtils {

bool TryRestoreWith(Item& targetItem, Item& repairKit, ItemsOperationContext& context,
                    std::optional<Utils::RemovedItem>& usedUpKit) {
  const auto* kit = repairKit.GetComponent<ConditionRestoreKitComponent>();
  if (!kit || !TryRestore(targetItem, kit->RestorePower())) return false;

  auto* charges = repairKit.GetComponent<DurabilityComponent>();
  // With 2 charges, the first use leaves 1 and the second removes the kit. A kit without a
  // DurabilityComponent is used up at once.
  if (charges && charges->Durability() > 1) {
    charges->Decrease(1);
  } else {
    usedUpKit = Utils::RemoveItemFromStorageAndPublishEvent(repairKit, context);
  }
  Utils::PublishItemConditionChanged(context, targetItem.Id(), kit->RestorePower());
  Utils::PublishItemChanged(context, repairKit.Id());
  return true;
}

}  // namespace items::ItemUtils
