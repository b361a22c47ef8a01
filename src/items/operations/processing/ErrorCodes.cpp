/*
 * Gives each listed error code a text name for the type system, in a single function that pairs a
 * string with the value of the enum.
 */
#include "items/operations/processing/ErrorCodes.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// A free function, because an enum can't have a static Describe as the operation classes do. It
// lies in the namespace of ErrorCodes, where argument-dependent lookup can find it through
// TypeBuilder<ErrorCodes>. A new code needs its own line here; the compiler doesn't notice when
// one is left out.
void Describe(engine::TypeBuilder<ErrorCodes>& t) {
  // The strings are written by hand and repeat the enumerators letter for letter. The compiler
  // checks only the enumerator, so a typing error in a string still builds. The numbers aren't
  // repeated: they come from the enum, and renumbering it needs no change here.
  t.Value("None", ErrorCodes::None);
  t.Value("NotEnoughZazoruInPlayer", ErrorCodes::NotEnoughZazoruInPlayer);
  t.Value("NotEnoughSpaceInStorage", ErrorCodes::NotEnoughSpaceInStorage);
  // Not the same entry as EquipmentSlotIsBusy further down. Keep such similar names apart when
  // editing, since a string paired with the wrong one of them compiles as well.
  t.Value("EquipmentSlotIsNotEmpty", ErrorCodes::EquipmentSlotIsNotEmpty);
  t.Value("ContinuousOperationAlreadyInProgress", ErrorCodes::ContinuousOperationAlreadyInProgress);
  t.Value("TryingToEquipSecondArmor", ErrorCodes::TryingToEquipSecondArmor);
  t.Value("CantUninstallBodyPartDuringInstallation", ErrorCodes::CantUninstallBodyPartDuringInstallation);
  t.Value("CantRotateItem", ErrorCodes::CantRotateItem);
  t.Value("NotEnoughSpaceAfterResizeItem", ErrorCodes::NotEnoughSpaceAfterResizeItem);
  t.Value("NotEnoughSpace", ErrorCodes::NotEnoughSpace);
  t.Value("NotCompatibleItems", ErrorCodes::NotCompatibleItems);
  t.Value("NotSelectedItems", ErrorCodes::NotSelectedItems);
  t.Value("NoPowerGenerator", ErrorCodes::NoPowerGenerator);
  t.Value("NotEnoughSocketsInPowerGenerator", ErrorCodes::NotEnoughSocketsInPowerGenerator);
  t.Value("NoFuelInPowerGenerator", ErrorCodes::NoFuelInPowerGenerator);
  t.Value("ContainerIsEmpty", ErrorCodes::ContainerIsEmpty);
  t.Value("FailedApplySorting", ErrorCodes::FailedApplySorting);
  t.Value("InvalidSortResult", ErrorCodes::InvalidSortResult);
  t.Value("OnlyReverseOperation", ErrorCodes::OnlyReverseOperation);
  t.Value("NotCompatibleFilter", ErrorCodes::NotCompatibleFilter);
  t.Value("NotMatchCaliber", ErrorCodes::NotMatchCaliber);
  t.Value("MagazineIsFull", ErrorCodes::MagazineIsFull);
  t.Value("IsRequiredToEquip", ErrorCodes::IsRequiredToEquip);
  t.Value("WeaponSlotIsBusy", ErrorCodes::WeaponSlotIsBusy);
  // This name and the next differ by one word, and each must stay with its own enumerator.
  t.Value("NotMatchAnySlot", ErrorCodes::NotMatchAnySlot);
  t.Value("NotMatchSlot", ErrorCodes::NotMatchSlot);
  t.Value("EquipmentSlotIsBusy", ErrorCodes::EquipmentSlotIsBusy);
  t.Value("BodyPartSlotIsBusy", ErrorCodes::BodyPartSlotIsBusy);
  t.Value("NotCompatibleEquipmentSlot", ErrorCodes::NotCompatibleEquipmentSlot);
  t.Value("NotCombinableItems", ErrorCodes::NotCombinableItems);
  t.Value("NotCompatibleBodyPartSlot", ErrorCodes::NotCompatibleBodyPartSlot);
  t.Value("NotPerformOnCurrentScreen", ErrorCodes::NotPerformOnCurrentScreen);
  t.Value("NotAllItemsTaken", ErrorCodes::NotAllItemsTaken);
  t.Value("CantLoadAmmoToAttachedMagazine", ErrorCodes::CantLoadAmmoToAttachedMagazine);
  // A separate entry from IsRequiredToEquip above, so code that handles one of them doesn't handle
  // the other by itself.
  t.Value("IsRequiredToEquipInSession", ErrorCodes::IsRequiredToEquipInSession);
  t.Value("NotMetConditionsForRemove", ErrorCodes::NotMetConditionsForRemove);
  t.Value("NotMetConditionsForAdd", ErrorCodes::NotMetConditionsForAdd);
  t.Value("NoAngleGrinderInToolSlot", ErrorCodes::NoAngleGrinderInToolSlot);
  t.Value("NoAngleGrinderDisk", ErrorCodes::NoAngleGrinderDisk);
  t.Value("CantDissectItemFromSlot", ErrorCodes::CantDissectItemFromSlot);
  t.Value("CantDissectTorsoDirectly", ErrorCodes::CantDissectTorsoDirectly);
  t.Value("EquipmentSlotIsLocked", ErrorCodes::EquipmentSlotIsLocked);
  t.Value("ServiceUnavailable", ErrorCodes::ServiceUnavailable);
  t.Value("ReloginRequired", ErrorCodes::ReloginRequired);
  t.Value("ItemAlreadyPurchased", ErrorCodes::ItemAlreadyPurchased);
  t.Value("ContactSupport", ErrorCodes::ContactSupport);
  t.Value("CantFindLotInMarketCache", ErrorCodes::CantFindLotInMarketCache);
  t.Value("ContainerIsBroken", ErrorCodes::ContainerIsBroken);
  t.Value("ShopOutdated", ErrorCodes::ShopOutdated);
  t.Value("ItemIsIrreparable", ErrorCodes::ItemIsIrreparable);
  t.Value("ItemIsFullyRepaired", ErrorCodes::ItemIsFullyRepaired);
  t.Value("CantRepair", ErrorCodes::CantRepair);
  t.Value("BodyPartIsBroken", ErrorCodes::BodyPartIsBroken);
  t.Value("CantClaimReward", ErrorCodes::CantClaimReward);
  t.Value("NothingToClaim", ErrorCodes::NothingToClaim);
  t.Value("IsOwnChip", ErrorCodes::IsOwnChip);
  t.Value("IsInUse", ErrorCodes::IsInUse);
  t.Value("MagazineIsFilledInWeapon", ErrorCodes::MagazineIsFilledInWeapon);
  t.Value("IsPartOfBody", ErrorCodes::IsPartOfBody);
  t.Value("IsDefaultBodyPart", ErrorCodes::IsDefaultBodyPart);
}

}  // namespace items
