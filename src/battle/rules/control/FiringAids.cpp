/*
 * Turns the player's buttons and the weapon's readback into fire, aim, reload and weapon slot
 * presses. The first controller lets one button aim and then fire, timing both delays in game
 * ticks. The second fires and reloads by itself, and the third reloads or changes weapon when the
 * clip is empty. These two do their work once for each tick, and further calls in that tick leave
 * their buttons as they are.
 */
#include "battle/rules/control/FiringAids.h"

#include "battle/rules/character/CharacterReload.h"
#include "battle/rules/control/InputReadback.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/weapons/WeaponModules.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/equipment/Equipment.h"

namespace battle {

using items::EquipmentSlotType;

void AimOnFireButtonToggleEventArgs::Describe(engine::TypeBuilder<AimOnFireButtonToggleEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

// --- RightFireButtonController

void RightFireButtonController::ProcessInput(const net::GameTime& time, const InputReadback& readback,
                                             bool supportsAiming) {
  const bool firesPlainly = GetButton(_actions.Fire1), isPressed = GetButton(_actions.Fire2);
  const bool aimsPlainly = GetButton(_actions.AimSwitch);
  const bool isAiming = ControlModes::IsAiming(readback.CurrentControlModeType);
  _fire = firesPlainly || isPressed;
  _aim = aimsPlainly || _aimButton.UpdateState(time.Tick);
  // Up to here Fire2 acts just like Fire1. What follows lets it aim first.
  if (!supportsAiming || !_isAimOnFireEnabled) return;

  // Once the player fires or aims with the ordinary buttons, the sight is theirs, and releasing
  // Fire2 no longer lowers it.
  if (firesPlainly || aimsPlainly) _mustLowerSight = false;
  // A new press needs a cartridge, but one already held goes on when the clip runs empty.
  if (isPressed && (_isHeld || readback.AmmoInClip >= 1)) {
    if (!_isHeld) {
      _isHeld = true;
      _startTick = time.Tick;
      // True only if this press raises the sight. A character who is aiming already, or is
      // reloading, gets no aim press, and _fire is then true at once.
      _mustLowerSight = !isAiming && !IsReloading(readback.WeaponAction);
      _aimButton.SetState(_mustLowerSight);
      _aim |= _mustLowerSight;
    }
    // Holds the shot back while the sight comes up: with a delay of 0.2, nothing is fired at 0.1
    // and firing starts after 0.2.
    _fire = !_mustLowerSight || time.DurationSinceTick(_startTick) > _constants.AimOnFireShootDelay;
    return;
  }
  if (!isPressed && _isHeld) {
    _isHeld = false;
    _endTick = time.Tick;
  }
  // The same aim press raises and lowers the sight, so it is sent only while the readback reports
  // aiming; otherwise it would raise the sight again.
  if (!_mustLowerSight || !isAiming || time.DurationSinceTick(_endTick) <= _constants.AimOnFireAimExitDelay) return;
  _mustLowerSight = false;
  _aimButton.SetState(true);
  _fire = false;
  _aim = true;
}

// --- AutoShootController

void AutoShootController::ProcessInput(uint32_t tick, const InputReadback& readback, const Settings& settings,
                                       bool isFirearm) {
  if (tick == _lastTick) return;
  _lastTick = tick;
  _isEnabled = settings.IsOn && isFirearm;
  _isBlockedByHipLimitedDistance = false;
  const bool isOperated = GetButton(_actions.Reload) || GetButton(_actions.ChangeFireMode);
  // A count of -1 rules out both actions, and the player's own reload or change of fire mode
  // releases both buttons.
  const bool canAct = _isEnabled && readback.AmmoInClip != -1 && !isOperated;
  Fire.SetState(canAct && ShouldFire(readback, settings.LimitsRangeInHipFire));
  // Needs exactly 0 cartridges where firing needs at least 1, so Fire and Reload are not pressed
  // together.
  Reload.SetState(canAct && readback.AmmoInClip == 0 && !IsReloading(readback.WeaponAction));
}

bool AutoShootController::ShouldFire(const InputReadback& readback, bool limitsRangeInHipFire) {
  if (readback.AmmoInClip < 1 || readback.WeaponAction == Weapon::Action::WaitForTriggerRelease ||
      !readback.WeaponGlowAllowsShooting || readback.ObstacleWarning)
    return false;
  if (!limitsRangeInHipFire || ControlModes::IsAiming(readback.CurrentControlModeType) ||
      !readback.WeaponGlowOutsideHipLimitedDistance)
    return true;
  // Fire still has its state from the previous processed tick, because SetState runs only after
  // this returns. That is how a running burst is told from a new one.
  _isBlockedByHipLimitedDistance = !Fire.IsPressed();
  return Fire.IsPressed();  // out of range, only a burst that has begun goes on
}

// --- WeaponAutoReloadAndAutoSwapController

void WeaponAutoReloadAndAutoSwapController::Press(bool reload, EquipmentSlotType slot) {
  // The order has to match EquipSlots, which may not have more entries than this. None matches no
  // entry and so releases all slots.
  constexpr EquipmentSlotType kSlots[] = {EquipmentSlotType::PrimaryWeapon, EquipmentSlotType::SecondaryWeapon,
                                          EquipmentSlotType::Handgun, EquipmentSlotType::MeleeWeapon,
                                          EquipmentSlotType::AngleGrinder};
  Reload.SetState(reload);
  for (size_t i = 0; i < EquipSlots.size(); ++i) EquipSlots[i].SetState(slot == kSlots[i]);
}

void WeaponAutoReloadAndAutoSwapController::ProcessInput(uint32_t tick, const InputReadback& readback,
                                                         const Carried& carried) {
  if (tick == _lastTick) return;
  _lastTick = tick;
  // Comes before the Enabled check, so a character who needs a weapon gets one even with that off.
  if (carried.NeedsWeapon && _constants.WeaponAutoSwapWhenAmmoEndedEnabled)
    return Press(false, FindNextAvailableWeapon(carried));
  if (!Enabled() || carried.WeaponId.IsEmpty() || readback.AmmoInClip == -1)
    return Press(false, EquipmentSlotType::None);
  if (carried.WeaponId != _lastWeaponId) {
    _lastWeaponId = carried.WeaponId;
    // A reloadable weapon must first be seen with ammunition, so one that is taken in hand empty
    // is neither reloaded nor swapped.
    _hadAmmo = !carried.CanBeReloaded;
    _hasNoOthers = false;
  }
  if (readback.AmmoInClip > 0) {
    if (!_hadAmmo) _hasNoOthers = false;
    _hadAmmo = true;
    return Press(false, EquipmentSlotType::None);
  }
  if (!carried.CanBeReloaded || !IsAllowReload(readback.WeaponAction) || !_hadAmmo)
    return Press(false, EquipmentSlotType::None);
  // Reloading goes before swapping; another weapon is sought only if this one cannot be reloaded.
  if (CanReload(carried)) return Press(true, EquipmentSlotType::None);
  const bool swaps = _constants.WeaponAutoSwapWhenAmmoEndedEnabled && !_hasNoOthers;
  const EquipmentSlotType slot = swaps ? FindNextAvailableWeapon(carried) : EquipmentSlotType::None;
  // Remembers a search without result, so that it is not repeated in each tick with the same empty
  // weapon.
  _hasNoOthers |= swaps && slot == EquipmentSlotType::None;
  Press(false, slot);
}

bool WeaponAutoReloadAndAutoSwapController::CanReload(const Carried& carried) const {
  if (!_constants.WeaponAutoReloadWhenAmmoEndedEnabled || !carried.ItemStatusProvider || !carried.Equipment)
    return false;
  const items::Item* weapon = carried.Equipment->FindItem(carried.WeaponId);
  return weapon && CharacterUtils::HasSpareAmmo(weapon, *carried.Equipment, carried.ItemStatusProvider);
}

EquipmentSlotType WeaponAutoReloadAndAutoSwapController::FindNextAvailableWeapon(const Carried& carried) const {
  if (!carried.Equipment) return EquipmentSlotType::None;
  // With the order primary, secondary, melee, a primary in hand and an empty secondary magazine,
  // the melee weapon is chosen, since weapons that need no reloading count as ready.
  for (const EquipmentSlotType slot : _constants.WeaponAutoSwapSlotsOrder) {
    const items::Item* item = carried.Equipment->GetItemFromSlot(slot);
    const auto* weapon =
        item && item->Id() != carried.WeaponId ? item->GetComponent<items::IWeaponComponent>() : nullptr;
    if (!weapon) continue;
    if (!weapon->CanBeReloaded()) return slot;
    const items::Item* magazineItem =
        item->GetComponent<items::FirearmComponent>() ? WeaponUtils::FindMagazine(*item) : nullptr;
    const auto* magazine = magazineItem ? magazineItem->GetComponent<items::MagazineComponent>() : nullptr;
    if (magazine && magazine->CartridgesLeft() > 0) return slot;
  }
  return EquipmentSlotType::None;
}

}  // namespace battle
