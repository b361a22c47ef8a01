#pragma once

#include <array>
#include <cstdint>

#include "battle/rules/input/VirtualButton.h"
#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "items/data/GameplayConstantsData.h"
#include "net/time/GameTime.h"

namespace items {
class Equipment;
class IItemStatusProvider;
}  // namespace items

// Aids that help players to fire, above all on touch screens. The input runs each aid before it makes a command, and
// sends the buttons that the aids press.
namespace battle {

struct GameplayActions;
struct InputReadback;

// Sent by the settings screen when the player changes the option.
class AimOnFireButtonToggleEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AimOnFireButtonToggleEventArgs)
  explicit AimOnFireButtonToggleEventArgs(bool aimOnFireButton = false) : AimOnFireButton(aimOnFireButton) {}

  bool AimOnFireButton;
};

// If the option is on, the second fire button raises the sight, shoots a moment later, and lowers the sight some time
// after its release. If the player aims or fires with another button meanwhile, that button takes over.
class RightFireButtonController {
 public:
  RightFireButtonController(const items::InputSettingsData& constants, const GameplayActions& actions,
                            bool isAimOnFireEnabled)
      : _constants(constants), _actions(actions), _isAimOnFireEnabled(isAimOnFireEnabled) {}

  void HandleAimOnFireButtonToggle(const AimOnFireButtonToggleEventArgs& eventArgs) {
    _isAimOnFireEnabled = eventArgs.AimOnFireButton;
  }
  void ProcessInput(const net::GameTime& time, const InputReadback& readback, bool supportsAiming);

  bool Fire() const { return _fire; }
  bool Aim() const { return _aim; }

 private:
  const items::InputSettingsData& _constants;
  const GameplayActions& _actions;
  bool _isAimOnFireEnabled;
  VirtualButton _aimButton;
  bool _isHeld = false;
  bool _mustLowerSight = false;  // this controller has raised the sight
  uint32_t _startTick = 0;
  uint32_t _endTick = 0;
  bool _fire = false;
  bool _aim = false;
};

// Holds the trigger while the weapon's glow says that a target is in reach, and reloads when the magazine is empty.
class AutoShootController {
 public:
  explicit AutoShootController(const GameplayActions& actions) : _actions(actions) {}

  struct Settings {
    bool IsOn = false;
    bool LimitsRangeInHipFire = false;
  };
  void ProcessInput(uint32_t tick, const InputReadback& readback, const Settings& settings, bool isFirearm);

  bool Enabled() const { return _isEnabled; }
  // Whether automatic shooting waits only because the target is too far away to be shot from the hip.
  bool BlockedByHipLimitedDistance() const { return _isBlockedByHipLimitedDistance; }

  VirtualButton Fire;
  VirtualButton Reload{VirtualButton::SendType::Pulse};

 private:
  bool ShouldFire(const InputReadback& readback, bool limitsRangeInHipFire);

  const GameplayActions& _actions;
  uint32_t _lastTick = 0;
  bool _isEnabled = false;
  bool _isBlockedByHipLimitedDistance = false;
};

// Reloads a weapon whose magazine has run dry, or takes the next usable weapon when there is no ammunition for it. A
// weapon that was already empty when the player took it is left as it is. A pull of the trigger with free hands also
// takes a usable weapon.
class WeaponAutoReloadAndAutoSwapController {
 public:
  explicit WeaponAutoReloadAndAutoSwapController(const items::InputSettingsData& constants) : _constants(constants) {}

  struct Carried {
    core::UniqueId WeaponId;  // the weapon in the hands; empty without one
    bool CanBeReloaded = false;
    bool NeedsWeapon = false;  // the player pulls the trigger with free hands
    const items::Equipment* Equipment = nullptr;
    const items::IItemStatusProvider* ItemStatusProvider = nullptr;
  };
  void ProcessInput(uint32_t tick, const InputReadback& readback, const Carried& carried);

  bool Enabled() const {
    return _constants.WeaponAutoSwapWhenAmmoEndedEnabled || _constants.WeaponAutoReloadWhenAmmoEndedEnabled;
  }

  VirtualButton Reload{VirtualButton::SendType::Pulse};
  // The buttons that take a weapon, in the order of EquipSlotActionIndex.
  std::array<VirtualButton, 5> EquipSlots{
      VirtualButton(VirtualButton::SendType::Pulse), VirtualButton(VirtualButton::SendType::Pulse),
      VirtualButton(VirtualButton::SendType::Pulse), VirtualButton(VirtualButton::SendType::Pulse),
      VirtualButton(VirtualButton::SendType::Pulse)};

 private:
  void Press(bool reload, items::EquipmentSlotType slot);
  bool CanReload(const Carried& carried) const;
  items::EquipmentSlotType FindNextAvailableWeapon(const Carried& carried) const;

  const items::InputSettingsData& _constants;
  uint32_t _lastTick = 0;
  core::UniqueId _lastWeaponId;
  bool _hadAmmo = false;      // the weapon has had ammunition since the player took it
  bool _hasNoOthers = false;  // there is no other weapon to take instead
};

}  // namespace battle
