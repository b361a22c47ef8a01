/*
 * Repairs an item with a restore kit and can take that back. Execute repeats Check, stores DTOs of
 * all items concerned, and then lets TryRestoreWith change them. Revert first returns a used-up
 * kit and then applies the stored DTOs, so it depends on what the last Execute left in
 * _initialItems and _usedUpKit. BringKitBack can also be called alone, which returns the kit but
 * keeps the repair.
 */
#include "items/operations/repair/ConditionRestoring.h"

#include "engine/log/Log.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/components/IRepairableComponent.h"
#include "items/components/RepairComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/dto/ItemFactory.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ConditionRestoring");

bool ItemUtils::TryRestoreWith(Item& targetItem, Item& repairKit, ItemsOperationContext& context,
                               std::optional<Utils::RemovedItem>& usedUpKit) {
  const auto* kit = repairKit.GetComponent<ConditionRestoreKitComponent>();
  // TryRestore comes before any change to the kit, so a repair that fails costs no charge.
  if (!kit || !TryRestore(targetItem, kit->RestorePower())) return false;

  auto* charges = repairKit.GetComponent<DurabilityComponent>();
  // The last charge removes the kit instead of leaving it at 0: a kit with 3 charges goes to 2,
  // then to 1, and the third use removes it. A kit without a DurabilityComponent is used up at
  // once.
  if (charges && charges->Durability() > 1) {
    charges->Decrease(1);
  } else {
    usedUpKit = Utils::RemoveItemFromStorageAndPublishEvent(repairKit, context);
  }
  for (Item* item : {&targetItem, &repairKit}) item->TryRemoveComponent<CommodityComponent>();  // the old price
  Utils::PublishItemConditionChanged(context, targetItem.Id(), kit->RestorePower());
  Utils::PublishItemChanged(context, repairKit.Id());
  return true;
}

ErrorCodes ConditionRestoring::Check(const ItemsOperationContext& context, const core::UniqueId& targetItemId,
                                     const core::UniqueId& repairKitId) {
  Item* target = context.FindItem(targetItemId);
  Item* repairKit = context.FindItem(repairKitId);
  const auto* kit = repairKit ? repairKit->GetComponent<ConditionRestoreKitComponent>() : nullptr;
  const auto* repairable = target ? target->GetComponent<IRepairableComponent>() : nullptr;
  // Unknown ids end here too, since they leave `kit` or `repairable` null. After this line both
  // items exist and can be dereferenced.
  if (!kit || !repairable || !IsNullOrCompatible(kit->ItemsFilter(), *target)) return ErrorCodes::NotCompatibleItems;
  if (Utils::IsInteractingWithShop(*repairKit, target, nullptr)) return ErrorCodes::NotCompatibleItems;
  if (repairable->IsIrreparable()) return ErrorCodes::ItemIsIrreparable;
  // Asked with the power of this kit, after the check for irreparable items, so that those get
  // their own error code.
  if (!repairable->CanBeRepaired(kit->RestorePower())) return ErrorCodes::ItemIsFullyRepaired;
  return ErrorCodes::None;
}

bool ConditionRestoring::Execute(ItemsOperationContext& context, const core::UniqueId& targetItemId,
                                 const core::UniqueId& repairKitId) {
  // Checks again, because the items may have changed since an earlier Check. It also guarantees
  // that both lookups below find an item.
  if (Check(context, targetItemId, repairKitId) != ErrorCodes::None) return false;
  Item& target = *context.FindItem(targetItemId);
  Item& repairKit = *context.FindItem(repairKitId);
  // The DTOs have to be made before the repair, as they are the only record of the former wear.
  // Modules get their own entries because the repair reaches them as well.
  _initialItems.push_back(ItemFactory::CreateDtoFrom(target));
  if (GetSlots(target))
    for (const Item& module : target.Container()->GetItems(true))
      _initialItems.push_back(ItemFactory::CreateDtoFrom(module));
  _initialItems.push_back(ItemFactory::CreateDtoFrom(repairKit));
  return ItemUtils::TryRestoreWith(target, repairKit, context, _usedUpKit);
}

void ConditionRestoring::Revert(ItemsOperationContext& context) {
  // Has to come first: the kit's DTO is in the list too, and FindItem can't find a kit that is
  // still removed.
  BringKitBack(context);
  for (const ItemDto& dto : _initialItems) {
    Item* item = context.FindItem(dto.Id);
    // Items that have disappeared since are skipped, and the others still get their wear back.
    if (!item) continue;
    ApplyWear(*item, dto);
    Utils::PublishItemChanged(context, dto.Id);
  }
  // Otherwise a second Execute would append to the old DTOs, and the next Revert would apply
  // outdated wear.
  _initialItems.clear();
}

void ConditionRestoring::BringKitBack(ItemsOperationContext& context) {
  if (_usedUpKit && !_usedUpKit->RestoreAndPublishEvent(context))
    kLog.Error("Can't restore source item {ItemId}", _usedUpKit->Item->Id());
  // Forgets the kit even when restoring failed, so a later Revert or a second call doesn't try
  // again.
  _usedUpKit.reset();
}

void ConditionRestoring::ApplyWear(Item& item, const ItemDto& dto) {
  const ItemDtoAdditionalDataContainer data = dto.AdditionalData.value_or(ItemDtoAdditionalDataContainer());
  // Only repairable components read the DTO; the others keep their present state.
  for (const auto& component : item.Components())
    if (component->GetType().IsA<IRepairableComponent>()) component->ApplyDto(data);
}

}  // namespace items
