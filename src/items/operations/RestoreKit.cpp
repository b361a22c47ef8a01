#include "items/operations/RestoreKit.h"

#include "core/events/EventBus.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/RepairComponents.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/ItemsOperationContext.h"

namespace items::ItemUtils {

bool TryRestoreWith(Item& targetItem, Item& repairKit, ItemsOperationContext& context,
                    std::optional<Utils::RemovedItem>& usedUpKit) {
  const auto* kit = repairKit.GetComponent<ConditionRestoreKitComponent>();
  if (!kit || !TryRestore(targetItem, kit->RestorePower())) return false;

  ItemConditionChangedEventArgs conditionChanged;
  conditionChanged.ItemId = targetItem.Id();
  conditionChanged.ChangeAmount = kit->RestorePower();
  ItemChangedEventArgs kitChanged;
  kitChanged.ItemId = repairKit.Id();

  auto* charges = repairKit.GetComponent<DurabilityComponent>();
  if (charges && charges->Durability() > 1) {
    charges->Decrease(1);
  } else {
    usedUpKit = Utils::RemoveItemFromStorageAndPublishEvent(repairKit, context);
  }
  context.EventPublisher().Publish(std::move(conditionChanged));
  context.EventPublisher().Publish(std::move(kitChanged));
  return true;
}

}  // namespace items::ItemUtils
