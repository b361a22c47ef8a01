/*
 * Steps each predicted firearm through its actions, one tick at a time, then updates its cone of
 * fire and recoil from the result. OnUpdate builds a short-lived FirearmAction for each weapon; it
 * writes straight into the weapon's components and keeps nothing between ticks. The wish in
 * WeaponControl is first translated into a weapon action, and then the current action decides
 * whether it is over and what follows. Time left over in a tick is carried in LastTickRemainder.
 * RegisterConfigVars must run before the first update, which reads both variables through their
 * pointers.
 */
#include "battle/rules/weapons/WeaponUpdateSystem.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/locomotion/CharacterMovement.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/weapons/Firearm.h"
#include "core/config/ConfigVarManager.h"
#include "engine/base/Error.h"
#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;
using items::ReloadType;
using items::WeaponFireMode;
using Action = Weapon::Action;

namespace {

const engine::Logger kLog = engine::Logger::Get("WeaponUpdateSystem");

core::ConfigVar* _infiniteMagazine;
core::ConfigVar* _hipFireDestabilization;

constexpr int kMaxShotsPerTick = 20;  // further shots of the tick are lost

// Keeps the remainder in steps of 1/10000, as WeaponPredictedState holds it, so that the server
// and the predicting owner count on from the same value.
float TrimTime(float seconds) {
  return core::Quantization::Trim(seconds, 10'000);
}

// Updates a firearm's action for one tick.
class FirearmAction {
 public:
  // Stores references only, so the firearm, the aiming state and the time must outlive this
  // object. The Firearm is const, but its members refer to the components, which do change.
  FirearmAction(const Firearm& firearm, const AimingState& aiming, const net::GameTime& time,
                engine::CommandBuffer& commands, bool isInfiniteMagazineEnabled, bool isAuthoritative)
      : _firearm(firearm),
        _state(firearm.State),
        _predicted(firearm.Predicted),
        _aiming(aiming),
        _time(time),
        _commands(commands),
        _isInfiniteMagazineEnabled(isInfiniteMagazineEnabled),
        _isAuthoritative(isAuthoritative) {}

  // The wish is converted first because that can reset the whole control, grip included: a weapon
  // that isn't in hands gets GripMode Normal here. LastGripMode has to be copied before GripMode
  // is overwritten.
  void Update(bool isAutoShootActive) {
    ConvertDesiredAction(isAutoShootActive);
    _state.LastGripMode = _state.GripMode;
    _state.GripMode = _firearm.Control.PreferredGripMode;
    switch (_state.Action) {
      case Action::Idle:
        return UpdateIdle();
      case Action::Attack:
        return UpdateShotAction();
      case Action::ChangeFireMode:
        return Set(Action::Idle);
      case Action::Charge:
        return UpdateCharge();
      case Action::WaitForTriggerRelease:
        // A wish to reload only leads to Idle here; the reload itself starts from Idle on a later
        // tick, if it is still wanted. Attack and ChangeFireMode leave the weapon waiting.
        if (_desired == Action::Idle || _desired == Action::Reload) Set(Action::Idle);
        return;
      case Action::WaitForAnotherCartridge:
      case Action::WaitForAnotherCartridgeWithAmmoCharged:
        return UpdateWaitForAnotherCartridge();
      case Action::ReloadStart:
      case Action::ReloadWithAmmoChargedStart:
        if (Elapsed() <= Scaled(Durations().Start)) return;
        KeepRemainder();
        // IsCharged reads the current action, and it does so before Set replaces it. That is how
        // the charged variant passes from one phase to the next.
        return Set(IsCharged() ? Action::ReloadWithAmmoCharged : Action::Reload);
      case Action::Reload:
      case Action::ReloadWithAmmoCharged:
        return UpdateReload();
      case Action::ReloadEnd:
      case Action::ReloadWithAmmoChargedEnd:
        if (Elapsed() <= Scaled(Durations().End)) return;
        _predicted.LastTickRemainder = 0;
        return Set(Action::Idle);
      case Action::ReloadMagazineWithSingleCartridge:
        return UpdateReloadMagazineWithSingleCartridge();
      case Action::AttackCooldown:
        break;
    }
    // AttackCooldown ends up here as well: it belongs to melee weapons, which the query of this
    // system doesn't select.
    throw engine::OutOfRange("weaponAction");
  }

 private:
  static Action GetWeaponAction(WeaponControl::Action action) {
    switch (action) {
      case WeaponControl::Action::None:
        return Action::Idle;
      case WeaponControl::Action::Attack:
        return Action::Attack;
      case WeaponControl::Action::Reload:
        return Action::Reload;
      case WeaponControl::Action::ChangeFireMode:
        return Action::ChangeFireMode;
    }
    throw engine::OutOfRange("weaponControlAction");
  }

  void Set(Action action) const { _state.SetAction(action, _time.Tick); }
  // Returns the seconds since the action began.
  float Elapsed() const { return _time.DurationSinceTick(_state.ActionStartTick) - _predicted.LastTickRemainder; }
  // Leaves the rest of the tick to the next action.
  void KeepRemainder() const {
    // For example, with a tick of 0.05 s and a remainder of 0.02 s, the next action gets a
    // remainder of 0.03 s, which Elapsed then subtracts.
    _predicted.LastTickRemainder = TrimTime(_time.TickDuration - _predicted.LastTickRemainder);
  }
  // Asks the action and not AmmoInClip, because EnterReload may already have replaced the count
  // with that of the new magazine.
  bool IsCharged() const { return IsAmmoChargedDuringReload(_state.Action); }
  const WeaponReloadDuration& Durations() const { return _firearm.Durations.GetReloadDuration(IsCharged()); }
  // All factors multiply: 2 s with factors of 0.9, 1 and 1.5 take 2.7 s. The last factor is set by
  // EnterReload, which never leaves it at 0.
  float Scaled(float duration) const {
    return duration * _firearm.Attributes.FirearmReloadDurationMultiplier *
           _firearm.Characteristics.ReloadDurationMultiplier * _state.SourceReloadDurationMultiplier;
  }

  void ConvertDesiredAction(bool isAutoShootActive) {
    WeaponControl& control = _firearm.Control;
    if (!_firearm.Item.IsActive) control = WeaponControl();  // a weapon that isn't in hands takes no commands
    if (IsReloading(_state.Action)) {
      // DesiredAction stays as it was, so NoticeOtherWish can still see what the character wants
      // during the reload.
      control.DesiredWeaponAction = _state.Action;  // a reload goes on
    } else {
      // Waiting for a cartridge ignores Attack. With auto shoot and no obstacle in the way, the
      // attack is therefore turned into no wish, which ends the reload so that the weapon can fire
      // afterwards.
      if (isAutoShootActive && IsWaitingForAnotherCartridge(_state.Action) && !_aiming.ObstacleWarning &&
          control.DesiredAction == WeaponControl::Action::Attack)
        control.DesiredAction = WeaponControl::Action::None;
      control.DesiredWeaponAction = GetWeaponAction(control.DesiredAction);
    }
    _desired = control.DesiredWeaponAction;
  }

  void UpdateIdle() {
    switch (_desired) {
      case Action::Idle:
        return;
      case Action::Attack:
        Set(Action::Attack);
        Shoot(true);
        // Only a shot from Idle sets this tick; repeated shots leave it alone, since
        // IsTriggerReleaseRequired measures a burst from it.
        _predicted.FireStartTick = _time.Tick;
        _predicted.LastTickRemainder = TrimTime(_time.TickDuration);
        return;
      case Action::Reload:
        return EnterReload();
      case Action::ChangeFireMode:
        // The mode changes at once, so the weapon doesn't have to pass through the ChangeFireMode
        // action.
        SetNextFireMode();
        return Set(Action::Idle);
      default:
        return Set(_desired);
    }
  }

  // --- Shots

  void Shoot(bool isFirst) {
    WeaponUtils::DoShot(_firearm, _aiming,
                        {.Tick = _time.Tick,
                         .IsFirst = isFirst,
                         .IsInfiniteMagazineEnabled = _isInfiniteMagazineEnabled,
                         .IsAuthoritative = _isAuthoritative},
                        _commands);
  }

  // A shot always runs its full duration before any other wish counts. Then the order of checks
  // matters: a manually charged weapon with cartridges left charges first, and only UpdateCharge
  // asks for the trigger to be released.
  void UpdateShotAction() {
    const float shotDuration = _firearm.Characteristics.ShotDuration;
    float elapsed = Elapsed();
    if (elapsed <= shotDuration) return;
    if (_firearm.Characteristics.ChargeType == items::ChargeType::Manual && _predicted.AmmoInClip > 0) {
      KeepRemainder();
      return Set(Action::Charge);
    }
    if (IsTriggerReleaseRequired()) return WaitForTriggerRelease();
    if (_desired != Action::Attack) {
      _predicted.LastTickRemainder = 0;
      return Set(Action::Idle);
    }
    Set(Action::Attack);
    int shotsLeft = kMaxShotsPerTick;
    // Fires each shot that fits into the elapsed time. With 0.12 s elapsed and a shot duration of
    // 0.05 s, it shoots with 0.07 s and then 0.02 s left over, and stops after two shots. A
    // duration of 0 gives one shot per tick, because the elapsed time would never shrink.
    do {
      _predicted.LastTickRemainder = elapsed - shotDuration;
      Shoot(false);
      elapsed = _predicted.LastTickRemainder;
    } while (shotDuration != 0 && elapsed > shotDuration && --shotsLeft > 0);
    // shotsLeft reaches 0 only if time for more shots remained after the last one allowed. That
    // time is dropped, or the backlog would carry over into the next ticks.
    if (shotsLeft == 0) elapsed = 0;
    _predicted.LastTickRemainder = TrimTime(_time.TickDuration - elapsed);
  }

  // The charge duration isn't scaled by the reload multipliers. If the trigger is still held at
  // the end, the next shot is fired in this same tick, and as a first shot.
  void UpdateCharge() {
    if (Elapsed() <= _firearm.Durations.ReloadDurations.ChargeDuration) return;
    if (IsTriggerReleaseRequired()) return WaitForTriggerRelease();
    if (_desired != Action::Attack) return Set(Action::Idle);
    Set(Action::Attack);
    Shoot(true);
    _predicted.LastTickRemainder = TrimTime(_time.TickDuration);
  }

  bool IsTriggerReleaseRequired() const {
    if (HasAny(_predicted.SelectedFireMode, WeaponFireMode::Single)) return true;
    // What is neither Single nor Burst goes on firing for as long as the trigger is held.
    if (!HasAny(_predicted.SelectedFireMode, WeaponFireMode::Burst)) return false;
    const float shots =
        std::floor(_time.DurationSinceTick(_predicted.FireStartTick) / _firearm.Characteristics.ShotDuration);
    // Counts by time and not by cartridges: with shots of 0.1 s and a burst of 3, 0.25 s give 2
    // and firing goes on, while 0.35 s give 3 and the burst is over.
    return engine::TruncToInt32(shots) >= _firearm.Characteristics.CartridgesInBurst;
  }

  void WaitForTriggerRelease() const {
    _firearm.Glow.TriggerReleaseRequestTick = _time.Tick;
    // If the trigger has already been let go there is nothing to wait for. The request tick above
    // is written in both cases.
    Set(_desired == Action::Idle ? Action::Idle : Action::WaitForTriggerRelease);
  }

  void SetNextFireMode() const {
    const auto modes = static_cast<int32_t>(_firearm.Characteristics.FireModes);
    constexpr auto kMax = static_cast<int32_t>(WeaponFireMode::Max);
    // Without a mode below Max the loop further down would never end.
    if ((modes & (kMax - 1)) == 0) return kLog.Error("[WeaponUpdateSystem] No available fire modes");
    auto mode = static_cast<int32_t>(_predicted.SelectedFireMode);
    do {
      // Modes are single bits, so doubling moves on to the next one. With bits 1 and 4 available
      // and a Max of 8, mode 1 passes over 2 and stops at 4; the next change reaches 8 and wraps
      // to 1. None, which is 0, starts at 1 too.
      mode *= 2;
      if (mode == 0 || mode >= kMax) mode = 1;
    } while ((mode & modes) == 0);
    _predicted.SelectedFireMode = static_cast<WeaponFireMode>(mode);
  }

  // --- Reloading

  bool TakesMagazines() const {
    const ReloadType type = _firearm.Characteristics.ReloadType;
    return type == ReloadType::WithMagazine || type == ReloadType::WithCartridgePacks;
  }

  void EnterReload() {
    const WeaponControl& control = _firearm.Control;
    // Must be chosen before AmmoInClip is replaced below: cartridges left in the old magazine mean
    // that the weapon is still charged.
    Action next = _firearm.Durations.GetFirstReloadAction(_predicted.AmmoInClip != 0);
    // No new magazine but a cartridge to load: the magazine in the weapon is filled one cartridge
    // at a time.
    if (_firearm.Characteristics.ReloadType == ReloadType::WithMagazine && control.NewMagazineId.IsEmpty() &&
        !control.CartridgeToLoadId.IsEmpty())
      next = Action::ReloadMagazineWithSingleCartridge;
    const float multiplier = control.SourceReloadDurationMultiplier;
    // 0 means that the source has no multiplier. Taken as it is, it would cut every scaled phase
    // to nothing.
    _state.SourceReloadDurationMultiplier = multiplier != 0 ? multiplier : 1;
    Set(next);
    _predicted.LastTickRemainder = TrimTime(_time.TickDuration);
    _predicted.CancelReloadWithCartridges = false;  // a command during the last reload doesn't end this one
    // The new magazine counts at once; the rest of the reload only takes time.
    if (!TakesMagazines() || control.NewMagazineId.IsEmpty()) return;
    _predicted.MagazineId = control.NewMagazineId;
    _predicted.AmmoInClip = control.AmmoInMagazine;
    _predicted.MagazineCapacity = control.MagazineCapacity;
  }

  // Translates DesiredAction again, because during a reload _desired may hold only the reload's
  // own action. Attack or ChangeFireMode is remembered in the flag until AddCartridge reads it,
  // even if the wish is gone by then.
  void NoticeOtherWish() const {
    const Action wish = GetWeaponAction(_firearm.Control.DesiredAction);
    if (wish != Action::Idle && wish != Action::Reload) _predicted.CancelReloadWithCartridges = true;
  }

  // Adds a cartridge to the magazine. True when the reload is complete or cancelled.
  bool AddCartridge() const {
    // With 4 of 5 cartridges the count becomes 5 and the reload is complete; with 2 of 5 it
    // becomes 3 and goes on. A cancelled reload still gets the cartridge being loaded, and reading
    // the flag clears it.
    const int32_t count = _predicted.AmmoInClip + 1;
    _predicted.AmmoInClip = std::min(_predicted.MagazineCapacity, count);
    const bool isCancelled = std::exchange(_predicted.CancelReloadWithCartridges, false);
    return isCancelled || count >= _predicted.MagazineCapacity;
  }

  // Call it before Set, since both the durations and the charged variant depend on the current
  // action. A weapon without an end phase goes straight to Idle.
  Action EndOfReload() const {
    if (Durations().End <= 0) return Action::Idle;
    return IsCharged() ? Action::ReloadWithAmmoChargedEnd : Action::ReloadEnd;
  }

  void UpdateReload() {
    NoticeOtherWish();
    if (Elapsed() <= Scaled(Durations().Reload)) return;
    KeepRemainder();
    // A magazine or pack was already counted by EnterReload, so one pass is enough. Loading single
    // cartridges adds one for each pass and then waits for the next.
    if (TakesMagazines()) return Set(EndOfReload());
    if (_firearm.Characteristics.ReloadType != ReloadType::WithCartridge) throw engine::OutOfRange("reloadType");
    if (AddCartridge()) return Set(EndOfReload());
    Set(IsCharged() ? Action::WaitForAnotherCartridgeWithAmmoCharged : Action::WaitForAnotherCartridge);
  }

  void UpdateReloadMagazineWithSingleCartridge() {
    if (!TakesMagazines()) return Set(Action::Idle);
    NoticeOtherWish();
    if (Elapsed() <=
        _firearm.Attributes.ReloadMagazineWithSingleCartridgeDuration * _state.SourceReloadDurationMultiplier)
      return;
    KeepRemainder();
    // This way of loading has no start or end phase and no charged variant: it alternates between
    // itself and WaitForAnotherCartridge until AddCartridge says that it is done.
    Set(AddCartridge() ? Action::Idle : Action::WaitForAnotherCartridge);
  }

  // The character's control decides whether another cartridge follows.
  void UpdateWaitForAnotherCartridge() {
    // Other wishes, such as Attack, keep the weapon waiting. Reload asks for one more cartridge,
    // and Idle ends the reload.
    if (_desired != Action::Reload && _desired != Action::Idle) return;
    const bool goesOn = _desired == Action::Reload;
    if (TakesMagazines()) return Set(goesOn ? Action::ReloadMagazineWithSingleCartridge : Action::Idle);
    if (goesOn) return Set(IsCharged() ? Action::ReloadWithAmmoCharged : Action::Reload);
    Set(EndOfReload());
  }

  const Firearm& _firearm;
  WeaponInterpolatedState& _state;
  WeaponPredictedState& _predicted;
  const AimingState& _aiming;
  const net::GameTime& _time;
  engine::CommandBuffer& _commands;
  const bool _isInfiniteMagazineEnabled;
  const bool _isAuthoritative;
  Action _desired = Action::Idle;
};

}  // namespace

void WeaponUpdateSystem::Describe(engine::TypeBuilder<WeaponUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void WeaponUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("PredictionSystemGroup")
      .After("CharacterUpdateSystem")
      .Before("MovementSystemGroup")
      .NeedsServices()
      .Requires<net::GlobalGameTime>();
}

void WeaponUpdateSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_infiniteMagazine, {"weapon.infinite_magazine", "false", "Enables infinite ammo in magazine",
                                             core::ConfigVar::Flag::SendToServer});
  vars.RegisterConfigVar(_hipFireDestabilization,
                         {"weapons.firearm.hip_fire_destabilization", "0.66", "Hip fire destabilization coefficient"});
}

void WeaponUpdateSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_configuration);
}

void WeaponUpdateSystem::OnCreate() {
  _firearms = NewQuery()
                  .All<FirearmWeaponTag, UsableItem, WeaponControl, WeaponPredictedState, WeaponInterpolatedState>()
                  .All<WeaponCharacteristics, WeaponAttributesState, WeaponAnimationDurations, CartridgesList>()
                  .All<ConeOfFire, ConeOfFireSettings, Recoil, RecoilSettings, WeaponGlow, engine::Predicted>();
}

void WeaponUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  // Any one source is enough: the config variable, the session or, further down, the override of
  // the single weapon.
  const bool isInfinite = _infiniteMagazine->BoolValue() || _configuration->IsInfiniteAmmoInMagazineEnabled;
  Each(_firearms, [&](Entity entity) {
    if (!world.Net().ShouldPredict(entity, time.Tick)) return;
    const Firearm firearm(world, entity);
    const Entity owner = firearm.Item.Owner;
    auto* aiming = world.Get<AimingState>(owner);
    if (!aiming) return;
    // Only the wish is cleared. An action that has begun, such as a reload, still runs on to its
    // end.
    if (world.Has<IsDeadState>(owner)) firearm.Control.DesiredAction = WeaponControl::Action::None;
    const auto* autoShoot = world.Get<AutoShootActiveSetting>(owner);
    FirearmAction action(firearm, *aiming, time, Commands(), isInfinite || firearm.Override.IsInfiniteMagazineEnabled,
                         world.IsServer());
    action.Update(autoShoot && autoShoot->AutoShootActive);
    // Cone and recoil come after the action, so they already see the shots and the grip of this
    // tick. An owner without a MoveResult has no velocity to offer, and its cone stays as it is.
    if (const auto* move = world.Get<MoveResult>(owner))
      UpdateConeOfFire(firearm.Cone, firearm.ConeSettings, firearm.State, firearm.Attributes, *aiming,
                       Length(move->Velocity), time);
    UpdateRecoil(firearm.Kick, *aiming, firearm.KickSettings, firearm.State, firearm.Predicted, firearm.Attributes,
                 firearm.Item.IsActive, _hipFireDestabilization->FloatValue(), time);
  });
}

}  // namespace battle
