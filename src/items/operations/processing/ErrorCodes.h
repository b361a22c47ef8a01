/*
 * Numbers the reasons for a refusal for operations, their responses and ErrorInfo. Except for
 * None, the values aren't written out: each is one more than the value before it, so the order of
 * the lines is the numbering.
 */
#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace items {

// Reasons for refusing an operation. The numbers are sent, and are used in design data.
enum class ErrorCodes : int32_t {
  // Not a sign of success by itself: FailedItemOperationResponse::Create uses it by default, and
  // IsRefusal looks at the class of the response, not at this code.
  None = 0,
  NotEnoughZazoruInPlayer,
  NotEnoughSpaceInStorage,
  EquipmentSlotIsNotEmpty,
  ContinuousOperationAlreadyInProgress,
  TryingToEquipSecondArmor,
  CantUninstallBodyPartDuringInstallation,
  CantRotateItem,
  NotEnoughSpaceAfterResizeItem,
  NotEnoughSpace,
  NotCompatibleItems,
  NotSelectedItems,
  NoPowerGenerator,
  NotEnoughSocketsInPowerGenerator,
  NoFuelInPowerGenerator,
  ContainerIsEmpty,
  FailedApplySorting,
  InvalidSortResult,
  OnlyReverseOperation,
  NotCompatibleFilter,
  NotMatchCaliber,
  MagazineIsFull,
  IsRequiredToEquip,
  WeaponSlotIsBusy,
  NotMatchAnySlot,
  NotMatchSlot,
  EquipmentSlotIsBusy,
  BodyPartSlotIsBusy,
  NotCompatibleEquipmentSlot,
  NotCombinableItems,
  NotCompatibleBodyPartSlot,
  NotPerformOnCurrentScreen,
  NotAllItemsTaken,
  CantLoadAmmoToAttachedMagazine,
  IsRequiredToEquipInSession,
  NotMetConditionsForRemove,
  NotMetConditionsForAdd,
  NoAngleGrinderInToolSlot,
  NoAngleGrinderDisk,
  CantDissectItemFromSlot,
  CantDissectTorsoDirectly,
  EquipmentSlotIsLocked,
  ServiceUnavailable,
  ReloginRequired,
  ItemAlreadyPurchased,
  ContactSupport,
  CantFindLotInMarketCache,
  ContainerIsBroken,
  ShopOutdated,
  ItemIsIrreparable,
  ItemIsFullyRepaired,
  CantRepair,
  BodyPartIsBroken,
  CantClaimReward,
  NothingToClaim,
  IsOwnChip,
  IsInUse,
  MagazineIsFilledInWeapon,
  IsPartOfBody,
  // Has the value 59, by counting from None. Add new codes after it: a line inserted further up
  // would shift all later numbers.
  IsDefaultBodyPart
};
void Describe(engine::TypeBuilder<ErrorCodes>& t);

}  // namespace items
