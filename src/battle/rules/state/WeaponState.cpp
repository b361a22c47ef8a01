/*
 * Sorts weapon actions into groups, fills weapon components from item data, and finds weapons in a
 * character's list. The predicates depend on their arguments alone and keep no state, so they give
 * the same answer wherever they are called. The CreateFrom functions build a new value with
 * defaults for what the item lacks, while UpdateFrom overwrites an existing component in place.
 * The searches are linear and stop at the first match.
 */
#include "battle/rules/state/WeaponState.h"

#include <algorithm>

#include "engine/base/DetMath.h"
#include "items/components/UsageComponents.h"

namespace battle {

using Action = Weapon::Action;

// The pauses between single cartridges don't count; callers who mean the whole reload must also
// ask IsWaitingForAnotherCartridge. An action not listed here gives false, so a new reload phase
// needs its own case.
bool IsReloading(Action action) {
  switch (action) {
    case Action::Reload:
    case Action::ReloadStart:
    case Action::ReloadEnd:
    case Action::ReloadWithAmmoChargedStart:
    case Action::ReloadWithAmmoCharged:
    case Action::ReloadWithAmmoChargedEnd:
    case Action::ReloadMagazineWithSingleCartridge:
      return true;
    default:
      return false;
  }
}

bool IsWaitingForAnotherCartridge(Action action) {
  return action == Action::WaitForAnotherCartridge || action == Action::WaitForAnotherCartridgeWithAmmoCharged;
}

// A reload may begin from rest or continue from the pause between cartridges.
// WaitForTriggerRelease refuses it.
bool IsAllowReload(Action action) {
  return action == Action::Idle || IsWaitingForAnotherCartridge(action);
}

bool IsAmmoChargedDuringReload(Action action) {
  switch (action) {
    case Action::WaitForAnotherCartridgeWithAmmoCharged:
    case Action::ReloadWithAmmoChargedStart:
    case Action::ReloadWithAmmoCharged:
    case Action::ReloadWithAmmoChargedEnd:
      return true;
    default:
      return false;
  }
}

// WaitForTriggerRelease counts as rest here, but the waits for another cartridge count as
// operation.
bool IsOperated(Action action) {
  return action != Action::Idle && action != Action::WaitForTriggerRelease;
}

// In a mode without Auto this is false even during an Attack. It also turns false once AmmoInClip
// reaches 0, though the action may still be Attack.
bool IsFiring(Action currentWeaponAction, const WeaponPredictedState& predictedState) {
  return currentWeaponAction == Action::Attack &&
         HasAny(predictedState.SelectedFireMode, items::WeaponFireMode::Auto) && predictedState.AmmoInClip > 0;
}

Action WeaponAnimationDurations::GetFirstReloadAction(bool isAmmoCharged) const {
  // A start phase of 0 seconds means that the weapon has none. With Start = 0.4 and a charged
  // chamber the result is ReloadWithAmmoChargedStart; with Start = 0 it is ReloadWithAmmoCharged.
  const bool hasStart = GetReloadDuration(isAmmoCharged).Start > 0;
  if (isAmmoCharged) return hasStart ? Action::ReloadWithAmmoChargedStart : Action::ReloadWithAmmoCharged;
  return hasStart ? Action::ReloadStart : Action::Reload;
}

WeaponTypeInfo WeaponTypeInfo::CreateFrom(const items::IWeaponComponent& weapon) {
  const items::WeaponHandlingData& data = weapon.Handling();
  // Designated initializers must keep the order of the fields in WeaponTypeInfo. ChangedTick isn't
  // set and stays 0.
  return {.ReloadAnimationType = data.ReloadAnimationType,
          .ShotAnimationType = data.ShotAnimationType,
          .HandleAnimationType = data.HandleAnimationType,
          .TacticalHandleAnimationType = data.TacticalHandleAnimationType,
          .TakeRightAnimationType = data.TakeRightAnimationType,
          .TakeLeftAnimationType = data.TakeLeftAnimationType,
          .RemoveRightAnimationType = data.RemoveRightAnimationType,
          .RemoveLeftAnimationType = data.RemoveLeftAnimationType,
          .TakeInAdsAnimationType = data.TakeInAdsAnimationType,
          .AimAssistType = data.AimAssistType,
          .CanBeReloaded = weapon.CanBeReloaded()};
}

WeaponTypeInfo WeaponTypeInfo::CreateFrom(const items::UsableItemComponent& usableItem) {
  const items::UsableItemComponentData& data = usableItem.Handling();
  // The reload, shot, sight and aim assist types stay 0, and CanBeReloaded stays false.
  return {.HandleAnimationType = data.HandleAnimationType,
          .TacticalHandleAnimationType = data.TacticalHandleAnimationType,
          .TakeRightAnimationType = data.TakeRightAnimationType,
          .TakeLeftAnimationType = data.TakeLeftAnimationType,
          .RemoveRightAnimationType = data.RemoveRightAnimationType,
          .RemoveLeftAnimationType = data.RemoveLeftAnimationType};
}

// Leaves BarrelShootPoint alone, so the point taken from the model survives an update from the
// item.
void WeaponCharacteristics::UpdateFrom(WeaponCharacteristics& characteristics, const items::FirearmComponent& firearm) {
  const items::FirearmComponentData& data = firearm.Firearm();
  characteristics.CartridgeGravity = data.CartridgeGravity;
  characteristics.ZeroingDistance = data.ZeroingDistance;
  // The spread is given as a radius at a distance: 0.5 at 10 makes about 0.05 radians. Without the
  // check, a distance of 0 with a positive radius would give a quarter turn instead of no spread.
  characteristics.ProjectilesSpreadAngle =
      data.ProjectilesSpreadDistance > 0
          ? engine::det::Atan2(data.ProjectilesSpreadRadius, data.ProjectilesSpreadDistance)
          : 0;
  characteristics.ProjectilesTrailStartDistance = data.ProjectilesTrailStartDistance;
  characteristics.ProjectilesTrailZeroingClipping = data.ProjectilesTrailZeroingClipping;
  characteristics.FireModes = data.FireModes;
  characteristics.CartridgesInBurst = data.CartridgesInBurst;
  characteristics.ChargeType = data.ChargeType;
  characteristics.ChargeDuration = data.ChargeDuration;
  characteristics.ShotDuration = std::max(data.ShotDuration, 0.0f);
  characteristics.ReloadType = data.ReloadType;
  characteristics.ReloadDurationMultiplier = data.ReloadDurationMultiplier;
  characteristics.DecreaseDamageStartDistanceMultiplier = data.DecreaseDamageStartDistanceMultiplier;
  characteristics.DecreaseDamageEndDistanceMultiplier = data.DecreaseDamageEndDistanceMultiplier;
}

int32_t FindWeaponIndex(const WeaponsList& weapons, engine::Entity weapon) {
  const auto found = std::ranges::find(weapons, weapon, &WeaponEntry::Entity);
  return found == weapons.end() ? -1 : static_cast<int32_t>(found - weapons.begin());
}

// Returns a copy, so changing the result doesn't change the list.
WeaponEntry FindWeapon(const WeaponsList& weapons, const core::UniqueId& itemId) {
  const auto found = std::ranges::find(weapons, itemId, &WeaponEntry::Id);
  return found == weapons.end() ? WeaponEntry() : *found;
}

bool HasWeapon(const WeaponsList& weapons, const core::UniqueId& itemId) {
  return std::ranges::find(weapons, itemId, &WeaponEntry::Id) != weapons.end();
}

}  // namespace battle
