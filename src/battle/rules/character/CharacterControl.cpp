/*
 * Turns one tick's player commands into wishes for moving, aiming, weapon and interactions, and
 * then charges the stamina. For each predicted character the update reads the commands, puts back
 * what the client had before the tick, and gathers references to the components in a Controlled.
 * Its methods build on each other: the sprint permission found with the control mode decides how
 * the character moves, and the view yaw found by aiming gives the movement its direction. Clients
 * finally keep the abilities state, from which a repeated tick takes the last refusal.
 */
#include "battle/rules/character/CharacterControl.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/character/AimingGeometry.h"
#include "battle/rules/character/CharacterStamina.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/input/SprintSettings.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/KeptState.h"
#include "engine/base/Error.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/replication/Net.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/replication/Replicas.h"
#include "engine/replication/Ticks.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;
using Ability = items::CharacterAbilities;

// Both normal views share one modifier. None, and any value outside the enum, leaves the switch
// and throws, so UpdateLocomotion may call this only when the character has a real control mode.
float ControlModes::GetSpeedModifier(const items::CharacterSettingsData::SpeedModifier& speedModifier,
                                     ControlModeType mode) {
  switch (mode) {
    case ControlModeType::ThirdPerson:
    case ControlModeType::FirstPerson:
      return speedModifier.Normal;
    case ControlModeType::AimDownSight:
      return speedModifier.AimDownSight;
    case ControlModeType::Sprint:
      return speedModifier.Sprint;
    case ControlModeType::ThirdPersonAimDownSight:
      return speedModifier.ThirdPersonAimDownSight;
    case ControlModeType::None:
      break;
  }
  throw engine::OutOfRange("controlMode");
}

// Asking uses up the tick: after a call with 100, further calls with 100 or 99 return false, and
// 101 returns true again. Two different effects in one tick therefore can't share this check.
bool CharacterStateControl::IsFirstTime(uint32_t tick) {
  if (!engine::IsNewer(tick, _lastTick)) return false;
  _lastTick = tick;
  return true;
}

// The character must have both components, as neither is checked. Other fields stay as they were,
// such as the desired locomotion mode and the chosen slot; without an input velocity and wishes
// they start nothing here.
void StopControl(engine::World& world, Entity character) {
  auto& control = *world.Get<CharacterStateControl>(character);
  control.DesiredAction = CharacterStateControl::Action::None;
  control.DesiredWeaponAction = WeaponControl::Action::None;
  world.Get<LocomotionInput>(character)->InputVelocity = {};
}

// All data of one character that CharacterControlSystem reads and writes.
struct CharacterControlSystem::Controlled {
  // The components bound here are dereferenced unchecked, so the character must have all of them.
  // The members are references, which is why methods marked const can still change the components.
  Controlled(engine::World& world, Entity character)
      : Commands(*world.Get<CharacterCommands>(character)),
        Attributes(*world.Get<CharacterAttributesState>(character)),
        Settings(*world.Get<CharacterSettings>(character)),
        Locomotion(*world.Get<LocomotionState>(character)),
        LocomotionSettings(*world.Get<battle::LocomotionSettings>(character)),
        PredictedState(*world.Get<CharacterPredictedState>(character)),
        State(*world.Get<CharacterState>(character)),
        Abilities(*world.Get<CharacterAbilitiesState>(character)),
        Control(*world.Get<CharacterStateControl>(character)),
        Aiming(*world.Get<AimingState>(character)),
        Input(*world.Get<LocomotionInput>(character)),
        Legs(*world.Get<LegsStaminaState>(character)),
        Arms(*world.Get<ArmsStaminaState>(character)) {
    if (const auto* sprint = world.Get<SprintSettings>(character)) SprintStopsAiming = sprint->SprintStopsAiming;
    if (const auto* autoShoot = world.Get<AutoShootActiveSetting>(character)) AutoShoots = autoShoot->AutoShootActive;
    const auto* link = world.Get<WeaponLink>(character);
    // A link to something that isn't a weapon counts as empty hands. The defaults then stay: the
    // action is Idle, so other requests aren't held up, and aiming isn't supported.
    if (!link || !world.Has<Weapon>(link->Value)) return;
    HasWeapon = true;
    WeaponAction = world.Get<WeaponInterpolatedState>(link->Value)->Action;
    SupportsAiming = world.Has<SupportAdsMode>(link->Value);
    if (const auto* aimingSettings = world.Get<WeaponAimingSettings>(link->Value))
      SightMode = aimingSettings->AimDownSightMode;
    if (const auto* typeInfo = world.Get<WeaponTypeInfo>(link->Value)) CanBeReloaded = typeInfo->CanBeReloaded;
    // This is a copy, unlike the references above. What changes in the weapon's component later in
    // the tick isn't seen here.
    if (const auto* predicted = world.Get<WeaponPredictedState>(link->Value)) WeaponState = *predicted;
  }

  const CharacterCommands& Commands;
  const CharacterAttributesState& Attributes;
  const CharacterSettings& Settings;
  const LocomotionState& Locomotion;
  const battle::LocomotionSettings& LocomotionSettings;
  const CharacterPredictedState& PredictedState;
  // The members from here to Arms are the components that a tick may change; those above are only
  // read.
  CharacterState& State;
  CharacterAbilitiesState& Abilities;
  CharacterStateControl& Control;
  AimingState& Aiming;
  LocomotionInput& Input;
  LegsStaminaState& Legs;
  ArmsStaminaState& Arms;
  // When true, a sprint may begin out of aiming and replaces it. When false, aiming refuses the
  // sprint.
  bool SprintStopsAiming = false;
  // When true, a held fire button keeps asking for an attack even while the weapon reloads or
  // waits for a cartridge.
  bool AutoShoots = false;
  // The weapon in the character's hands. Without a weapon, the fields after HasWeapon mean nothing.
  bool HasWeapon = false;
  Weapon::Action WeaponAction = Weapon::Action::Idle;
  bool SupportsAiming = false;
  items::AimDownSightMode SightMode = items::AimDownSightMode::ThirdPerson;
  bool CanBeReloaded = false;
  WeaponPredictedState WeaponState;

  // Returns `can`. Records that the player wants the ability, and the tick when he can't use it.
  bool Allows(Ability ability, bool can, uint32_t tick) const {
    items::SetAbilities(Abilities.Want, ability, true);
    items::SetAbilities(Abilities.Can, ability, can);
    // Run and jump come through here as well as sprint, so a refused jump also makes a later
    // sprint wait.
    if (!can) Abilities.RestrictedTick = tick;
    return can;
  }
  // Whether the weapon fires automatically and the player still holds the button.
  bool FiresOn() const { return IsFiring(WeaponAction, WeaponState) && Commands.IsButton(Buttons::Fire); }
  void UpdateControlMode(uint32_t tick) const;
  void UpdateRequests() const;
  void UpdateWeaponRequest() const;
  void UpdateAiming(AimingSituation situation) const;
  void UpdateLocomotion(uint32_t tick) const;

 private:
  bool CanAimDownSight() const;
  bool CanSprint() const;
  WeaponControl::Action RequestAttack() const;
  void UpdateRecoilCompensation() const;
  bool CanRun(Ability blocked, float speed) const;
  bool CanWalk(Ability blocked, float speed) const;
  LocomotionMode GetLocomotionMode(Ability blocked, float speed, uint32_t tick) const;
  void UpdateInteractions() const;
};

void CharacterControlSystem::Describe(engine::TypeBuilder<CharacterControlSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterControlSystem::Place(engine::SystemPlace& p) {
  // The movement systems come afterwards and so find the input of this very tick. OnUpdate
  // dereferences the GlobalGameTime singleton unchecked and relies on its being required here.
  p.In("PredictionSystemGroup").Before("MovementSystemGroup").NeedsServices().Requires<net::GlobalGameTime>();
}

void CharacterControlSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_configuration);
  // Only the address is kept, so the repository's data must stay in place as long as this system
  // is used.
  _constants = &scope.Get<items::IGameplayConstantsDataRepository>().GetData();
}

void CharacterControlSystem::OnCreate() {
  // The query names fewer components than Controlled dereferences. A character that matches must
  // also have the others, such as AimingState, CharacterState and ArmsStaminaState.
  _characters = NewQuery()
                    .All<CharacterStateControl, CharacterSettings, CharacterAttributesState, LegsStaminaState,
                         HealthState, LocomotionInput, engine::Predicted>()
                    .None<IsDeadState>();
}

// Restores the sway from before the tick, for clients that play the tick again. The server sends only the sway's
// counter.
static void RestoreSway(engine::World& world, Entity character, uint32_t tick) {
  if (const auto* before = FindStateBefore<AimingSway>(world, character, tick))
    world.Get<AimingState>(character)->Sway = *before;
}

// Restores the movement from before the tick, as far as the server doesn't send it. Stamina, jumps and steps over edges
// depend on it: without this, a character would flicker between two outcomes when a client plays ticks again.
static void RestoreMovement(engine::World& world, Entity character, uint32_t tick) {
  const auto* before = FindStateBefore<LocomotionState>(world, character, tick);
  // When nothing was kept from before this tick, the present values are the best there is and
  // stay.
  if (!before) return;
  LocomotionState& state = *world.Get<LocomotionState>(character);
  // The fields are copied one by one, since overwriting the whole state would also undo what the
  // server has sent. A new field that the server doesn't send has to be added here.
  state.SupportGroundState = before->SupportGroundState;
  state.JumpGravity = before->JumpGravity;
  state.JumpAscentDuration = before->JumpAscentDuration;
  state.LastInputDirection = before->LastInputDirection;
  state.LastInputVelocity = before->LastInputVelocity;
  state.FullSpeedModifier = before->FullSpeedModifier;
}

// Restores the last refusal from before the tick. A sprint waits for a while after it: without this, a refusal that the
// client has predicted for a later tick would let the sprint begin earlier when the client plays ticks again.
static void RestoreRefusal(engine::World& world, Entity character, uint32_t tick) {
  // The state found here is the one that OnUpdate kept at the end of an earlier tick. Only the
  // refusal is taken from it, because the wishes and permissions are worked out anew.
  if (const auto* before = FindStateBefore<CharacterAbilitiesState>(world, character, tick))
    world.Get<CharacterAbilitiesState>(character)->RestrictedTick = before->RestrictedTick;
}

void CharacterControlSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  Each(_characters, [&](Entity entity) {
    if (!world.Net().ShouldPredict(entity, time.Tick)) return;
    // On clients IsDeadState comes a moment after DeathTick.
    if (world.Get<HealthState>(entity)->DeathTick != 0) return StopControl(world, entity);
    ReadCommands(entity, time);
    RestoreSway(world, entity, time.Tick);
    RestoreMovement(world, entity, time.Tick);
    RestoreRefusal(world, entity, time.Tick);
    const Controlled character(world, entity);
    // Has to come before UpdateAiming, which sets the recoil offset to zero: here the offset is
    // still needed to know how much the look must gain.
    TakeOverRecoil(entity, character, time.Tick);
    // Allows only ever records a wish as true. Without the reset, a sprint permission from the
    // last tick would outlive the button, and GetLocomotionMode would go on sprinting.
    character.Abilities.Reset();
    character.UpdateControlMode(time.Tick);
    character.UpdateRequests();
    character.UpdateWeaponRequest();
    character.UpdateAiming(AimingSituation::Of(world, entity));
    character.UpdateLocomotion(time.Tick);
    // Comes last because the effort is judged by the input and the control mode that the steps
    // above have just set.
    UpdateStamina(character, time);
    // The server plays each tick once and needs no copy. On a client, RestoreRefusal finds this
    // one when it plays a following tick again.
    if (world.IsClient()) KeepState(world, entity, time.Tick, *world.Get<CharacterAbilitiesState>(entity));
  });
}

// Sets the commands of this tick and of the one before. When commands come late, the server goes on with the last ones,
// but only for a second: a player who has lost the connection doesn't run on into the next wall, or fire until the
// magazine is empty.
void CharacterControlSystem::ReadCommands(Entity character, const net::GameTime& time) const {
  engine::World& world = GetWorld();
  const uint32_t tick = time.Tick;
  auto& commands = *world.Get<CharacterCommands>(character);
  const auto* ring = world.Get<engine::CommandRing<UserCommands>>(character);
  // Without a ring the commands stay as something else has set them.
  if (!ring) return;
  if (world.IsServer()) {
    // The server goes forward tick by tick, so the commands of the last update are the previous
    // ones. A client may have jumped back, and its component may still hold commands of a later
    // tick; it therefore asks the ring for the tick before.
    commands.PrevCommands = commands.CurrentCommands;
  } else if (const UserCommands* previous = ring->Get(tick - 1)) {
    commands.PrevCommands = *previous;
  }
  // If the commands of this tick are missing, the last ones stay. On the server both sets are then
  // equal, so the look shows no movement between them.
  if (const UserCommands* current = ring->Get(tick)) commands.CurrentCommands = *current;
  // The limit is one second, counted from the newest commands in the ring. At 30 ticks per second
  // and newest commands for tick 100, the old commands still hold in tick 130 and are cut down
  // from tick 131 on. The count is checked first because an empty ring has no last entry.
  if (world.IsServer() && ring->Count() > 0 &&
      engine::IsNewer(tick, ring->Tick(ring->Count() - 1) + static_cast<uint32_t>(time.TickRate()))) {
    // These two buttons switch a posture on each press. If they were cleared while the player
    // holds them, the next commands to arrive would look like a new press and switch the posture
    // back.
    constexpr uint32_t kPostures = Buttons::Crouch | Buttons::AimingState;
    commands.CurrentCommands.Velocity = {};
    commands.CurrentCommands.Buttons.SetAll(commands.CurrentCommands.Buttons.GetAll() & kPostures);
  }
}

// Corrects how much of the recoil the player's look has taken over. SampleUserInputSystem only knew the offset of the
// last frame, in the middle of a tick. Now the tick before has ended, and the look gets exactly what
// UpdateRecoilCompensation takes from the view, on the server, too.
void CharacterControlSystem::TakeOverRecoil(Entity entity, const Controlled& character, uint32_t tick) const {
  engine::World& world = GetWorld();
  auto* taken = world.Get<RecoilTakeover>(entity);
  // The takeover belongs to a single tick. When a client plays older ticks again, their commands
  // already hold the corrected look and must not be corrected by it.
  if (!taken || taken->Tick != tick) return;
  const bool isFiring = character.FiresOn();
  // Works on one axis. Example: the look is 10, of which 2 were taken over, so the player's own
  // look is 8. If it was 7 before, the recoil offset is 3 and the weapon keeps firing, 3 are due
  // and the look becomes 11. If he hadn't moved, nothing would be due and the look would be 8.
  const auto settle = [&](float& look, float before, float offset, float& takenOver, float (*limit)(float)) {
    const float own = limit(look - takenOver);  // the look as the player alone has turned it
    const float due = isFiring && AimingState::HadLookMovement(own - before) ? offset : 0;
    // An unchanged share leaves the look untouched, since subtracting and adding it again could
    // change the last digits of a float.
    if (due != takenOver) look = limit(own + due);
    takenOver = due;
    // A player who pulls back exactly as far as the recoil went doesn't change the look. The server must notice his
    // movement all the same, so the look moves by the least amount that counts.
    constexpr float kSeen = 0.04f;
    // Example: the player turns from 7 to 4 while 3 are due, so the look is 7 again and the
    // difference is 0. It then becomes 7.04.
    if (due != 0 && !AimingState::HadLookMovement(look - before))
      look = limit(before + std::copysign(kSeen, look - before));
  };
  // The names are bound by position, so CharacterCommands must declare the current commands before
  // the previous ones. They are references: the steps after this see the corrected look.
  auto& [now, before] = *world.Get<CharacterCommands>(entity);
  settle(now.LookPitch, before.LookPitch, character.Aiming.OffsetPitch, taken->Pitch,
         [](float pitch) { return std::clamp(pitch, -90.0f, 90.0f); });
  settle(now.LookYaw, before.LookYaw, character.Aiming.OffsetYaw, taken->Yaw, core::RotationUtils::ClampTo360);
  // ReadCommands takes a repeated tick from the ring, so the corrected look must be stored there
  // too, or the repetition would aim differently.
  world.Get<engine::CommandRing<UserCommands>>(entity)->Put(tick, now);
}

void CharacterControlSystem::UpdateStamina(const Controlled& character, const net::GameTime& time) const {
  const StaminaUtils::Effort effort{character.Attributes, character.Settings.Value, character.Locomotion,
                                    character.Input};
  const bool isServer = GetWorld().IsServer();
  StaminaUtils::UpdateLegsStamina(character.Legs, effort, isServer, _configuration->IsInfiniteLegsStaminaEnabled,
                                  _constants->ControlData.LegsStaminaCooldownDuration, time);
  // Only aiming in first person counts as a strain on the arms; the third-person aiming mode
  // doesn't. The mode is read after UpdateLocomotion, which may have ended the aiming in this
  // tick.
  StaminaUtils::UpdateArmsStamina(
      character.Arms, character.Attributes, character.State.ControlModeType == ControlModeType::AimDownSight, isServer,
      _configuration->IsInfiniteArmsStaminaEnabled, _constants->ControlData.ArmsStaminaCooldownDuration, time);
}

// --- Control mode and requests

void CharacterControlSystem::Controlled::UpdateControlMode(uint32_t tick) const {
  // The mode follows the weapon in hand. Without a weapon, or without aiming settings, it is the
  // third-person one.
  const ControlModeType aimingMode = SightMode == items::AimDownSightMode::FirstPerson
                                         ? ControlModeType::AimDownSight
                                         : ControlModeType::ThirdPersonAimDownSight;
  // Each press toggles. The mode is set even if aiming is impossible, and the check below takes it
  // back within the same tick.
  if (Commands.IsButtonDown(Buttons::AimingState)) {
    const bool wantsAim = !ControlModes::IsAiming(State.ControlModeType);
    items::SetAbilities(Abilities.Want, Ability::AimDownSight, wantsAim);
    State.ControlModeType = wantsAim ? aimingMode : ControlModeType::ThirdPerson;
    const bool areArmsOutOfOrder = !Attributes.AimDownSightAbility;
    // Only arms that can't aim count as a refusal. Aiming that fails for another reason, such as a
    // reload, doesn't make the next sprint wait.
    if (wantsAim && HasWeapon && areArmsOutOfOrder) Abilities.RestrictedTick = tick;
  }
  items::SetAbilities(Abilities.Can, Ability::AimDownSight, CanAimDownSight());
  // Checked in every tick, not just on a press: a reload, a fall or a change to a weapon with
  // another sight mode ends the aiming, and the player has to press again.
  if (ControlModes::IsAiming(State.ControlModeType) &&
      (State.ControlModeType != aimingMode || !HasAny(Abilities.Can, Ability::AimDownSight)))
    State.ControlModeType = ControlModeType::ThirdPerson;

  // Where sprinting is out of the question, as when crouching or in the air, no wish is recorded,
  // and so no refusal either.
  const bool wantsSprint = Commands.IsButton(Buttons::Sprint) && Locomotion.Pose == LocomotionPose::Stand &&
                           Locomotion.Phase == LocomotionPhase::OnGround &&
                           State.Action == CharacterBase::Action::None && !IsOperated(WeaponAction);
  // A refusal in this tick counts only from the next tick on, also when a client plays this tick again.
  const bool isResting =
      tick != Abilities.RestrictedTick &&
      tick - Abilities.RestrictedTick <= static_cast<uint32_t>(Settings.Value.AfterAimRestrictionCooldown);
  if (wantsSprint && Allows(Ability::Sprint, CanSprint(), tick)) {
    // A rest only keeps the mode from changing to Sprint. It doesn't end a sprint that is already
    // going on.
    if (!isResting) State.ControlModeType = ControlModeType::Sprint;
  } else if (State.ControlModeType == ControlModeType::Sprint) {
    State.ControlModeType = ControlModes::kDefaultModeType;
  }
  State.IsAiming = true;  // every living character holds its weapon ready
}

bool CharacterControlSystem::Controlled::CanAimDownSight() const {
  return HasWeapon && SupportsAiming && Locomotion.Phase == LocomotionPhase::OnGround &&
         Attributes.EnterAdsDurationMultiplier > 0 && Attributes.AimDownSightAbility && !IsReloading(WeaponAction) &&
         !CharacterActions::RequiresAimReset(State.Action);
}

bool CharacterControlSystem::Controlled::CanSprint() const {
  // While the sprint button is held, aiming or firing refuses the sprint in every tick and so
  // renews RestrictedTick. The wait therefore counts from the last such tick, not from the first.
  return Attributes.SprintAbility && Attributes.SprintMoveSpeed > 0 &&
         (SprintStopsAiming || !ControlModes::IsAiming(State.ControlModeType)) &&
         !HasAny(PredictedState.BlockedAbilities, Ability::Sprint) && !Legs.IsDepleted() &&
         Legs.CanMove(true, Attributes.SprintStaminaBurnRate) && !Commands.IsButton(Buttons::Fire);
}

void CharacterControlSystem::Controlled::UpdateRequests() const {
  using Action = CharacterStateControl::Action;
  const int32_t index = Commands.CurrentCommands.ActionIndex;
  Control.DesiredAction = Action::None;
  // An operated weapon holds up everything here, interactions included. The wish has been cleared
  // already, so none is left over from the tick before.
  if (WeaponAction != Weapon::Action::Idle) return;
  if (Commands.IsButtonDown(Buttons::ChangeThrowable)) {
    Control.DesiredAction = Action::ChangeActiveThrowable;
  } else if (Commands.IsButtonDown(Buttons::FastThrow)) {
    Control.DesiredAction = Action::FastThrow;
  } else if (Commands.IsButtonDown(Buttons::FastRepair)) {
    constexpr Action kRepairs[] = {Action::FastRepairHealth, Action::FastRepairDisabled, Action::FastRepairLeaking,
                                   Action::FastRepairJammed};
    // The index comes from the player's commands and counts from 0 here. Any other number leaves
    // the wish at None.
    if (index >= 0 && index < std::ssize(kRepairs)) Control.DesiredAction = kRepairs[index];
  } else if (Commands.IsButtonDown(Buttons::SelectEquipSlot)) {
    if (index >= 1 && index <= std::ssize(kSelectableSlots)) {  // only modified clients send other numbers
      // Slots count from 1: index 1 takes the first entry of kSelectableSlots.
      Control.DesiredAction = Action::ChangeActiveEquipment;
      Control.NewActiveSlot = kSelectableSlots[index - 1];
    }
  }
  // Comes last, so an interaction replaces a wish set above in the same tick.
  UpdateInteractions();
}

void CharacterControlSystem::Controlled::UpdateInteractions() const {
  using Action = CharacterBase::Action;
  if (WeaponAction != Weapon::Action::Idle) return;
  const bool isBusy =
      State.Action == Action::PerformingInteraction || State.Action == Action::PerformingContinuousOperation;
  // Finishing looks at the button being held, so the wish returns in each tick until the action
  // has ended. Beginning needs a new press.
  if (isBusy && Commands.IsButton(Buttons::ActionFinished)) {
    Control.DesiredAction = CharacterStateControl::Action::FinishInteraction;
  } else if ((isBusy || State.Action == Action::None) && Commands.IsButtonDown(Buttons::Action)) {
    Control.DesiredAction = CharacterStateControl::Action::PerformInteraction;
    Control.InteractiveObjectActionIndex = Commands.CurrentCommands.ActionIndex;
    Control.InteractionTargetPlayerId = Commands.CurrentCommands.TargetPlayerId;
  }
}

void CharacterControlSystem::Controlled::UpdateWeaponRequest() const {
  using Wish = WeaponControl::Action;
  // The reference points into the component, so every assignment below sets the wish directly.
  Wish& wish = Control.DesiredWeaponAction = Wish::None;
  if (!HasWeapon) return;
  const bool isBusy = IsReloading(WeaponAction) || IsWaitingForAnotherCartridge(WeaponAction);
  // A weapon without a magazine is empty. A magazine capacity of 0 doesn't count as empty,
  // whatever the number of rounds.
  const bool isEmpty =
      WeaponState.MagazineId.IsEmpty() || (WeaponState.MagazineCapacity > 0 && WeaponState.AmmoInClip == 0);
  if (isBusy && Commands.IsButtonDown(Buttons::ActionFinished)) {
    wish = RequestAttack();
  } else if (Commands.IsButtonDown(Buttons::Fire)) {
    // A press on an empty weapon becomes a reload, but only when the weapon is idle and can be
    // reloaded. Otherwise it stays an attack. Fire goes before the reload button when both are
    // pressed.
    wish = WeaponAction == Weapon::Action::Idle && CanBeReloaded && isEmpty ? Wish::Reload : RequestAttack();
  } else if (Commands.IsButton(Buttons::Fire) && (!isBusy || AutoShoots)) {
    wish = RequestAttack();
  } else if (Commands.IsButtonDown(Buttons::Reload)) {
    wish = Wish::Reload;
  } else if (Commands.IsButtonDown(Buttons::ChangeFireMode)) {
    wish = Wish::ChangeFireMode;
  }
}

WeaponControl::Action CharacterControlSystem::Controlled::RequestAttack() const {
  // Doesn't go through Allows, so a refused attack leaves RestrictedTick alone.
  items::SetAbilities(Abilities.Want, Ability::Attack, true);
  items::SetAbilities(Abilities.Can, Ability::Attack, Attributes.AttackAbility);
  return Attributes.AttackAbility ? WeaponControl::Action::Attack : WeaponControl::Action::None;
}

// --- Aiming

// Drops the recoil's offset when the player keeps firing and moves the view himself. Otherwise the view would return
// twice: by his hand, and by itself.
void CharacterControlSystem::Controlled::UpdateRecoilCompensation() const {
  const bool isFiring = FiresOn();
  const auto compensate = [&](float& offset, bool& isReset, float before, float now) {
    // Only the axis that the player moves loses its offset. In the example at TakeOverRecoil, the
    // look went from 8 to 11 and the offset now goes from 3 to 0, so their sum, the view, stays at
    // 11.
    isReset = isFiring && offset != 0 && AimingState::HadLookMovement(now - before);
    if (isReset) offset = 0;
  };
  const UserCommands& before = Commands.PrevCommands;
  const UserCommands& now = Commands.CurrentCommands;
  compensate(Aiming.OffsetPitch, Aiming.ResetOffsetPitch, before.LookPitch, now.LookPitch);
  compensate(Aiming.OffsetYaw, Aiming.ResetOffsetYaw, before.LookYaw, now.LookYaw);
}

void CharacterControlSystem::Controlled::UpdateAiming(AimingSituation situation) const {
  UpdateRecoilCompensation();
  const AimingSway& sway = Aiming.Sway;
  // The view is the look plus recoil plus weighted sway: a look of 30, an offset of 2 and a sway
  // of 0.5 with multiplier 2 give 33. The recoil must have been settled before, or it would count
  // twice.
  Aiming.ViewYaw = Commands.CurrentCommands.LookYaw + Aiming.OffsetYaw + sway.AdsOffsetYaw * sway.AdsOffsetMultiplier;
  Aiming.ViewPitch =
      Commands.CurrentCommands.LookPitch + Aiming.OffsetPitch + sway.AdsOffsetPitch * sway.AdsOffsetMultiplier;
  // Has to be saved before the new angles replace the old ones.
  Aiming.LastYaw = Aiming.Yaw;
  Aiming.LastPitch = Aiming.Pitch;
  Aiming.Yaw = Aiming.ViewYaw + Aiming.LocalAimOffsetYaw;
  Aiming.Pitch = Aiming.ViewPitch + Aiming.LocalAimOffsetPitch;
  // Comes after all the sums and before the aiming state is calculated, so that the state is drawn
  // from the final angles.
  Aiming.ClampAndQuantizeAngles();
  const engine::Vec3 stick = Commands.CurrentCommands.Velocity;
  // This is how far the stick is pushed, not how fast the character really moves. The height
  // component is left out.
  situation.Speed = Length(engine::Vec2{stick.x, stick.z});
  CharacterAimingStateUtils::CalculateAimingState(Aiming, situation);
}

// --- Locomotion

void CharacterControlSystem::Controlled::UpdateLocomotion(uint32_t tick) const {
  // Walking follows the view, recoil and sway included, rather than the bare look.
  Input.LookYaw = Aiming.ViewYaw;
  // The character stands still and all further rules are skipped. Pose, move type and jump height
  // keep their values from the last tick.
  if (State.Action == CharacterBase::Action::PerformingInteraction) {
    Input.InputVelocity = {};
    Input.DesiredMode = LocomotionMode::None;
    Input.DesiredAction = LocomotionAction::None;
    Input.MoveSpeed = Attributes.RunMoveSpeed;
    State.ControlModeType = ControlModes::kDefaultModeType;
    return;
  }
  // Outside interactions and stuns nothing is blocked here, even if the predicted state lists
  // abilities. CanSprint looks at that list at all times.
  Ability blocked = Ability::None;
  if (CharacterActions::DependsOnInteraction(State.Action) || State.Action == CharacterBase::Action::StunPerforming) {
    blocked = PredictedState.BlockedAbilities;
    State.ControlModeType = ControlModes::kDefaultModeType;
  }

  const engine::Vec3 stick = Commands.CurrentCommands.Velocity;
  // Limits each axis by itself, so a full diagonal still has a length of about 1.41. The speed
  // ranges below cut that down: with a maximum of 1, the velocity becomes about 0.71 on each axis.
  const engine::Vec2 way{std::clamp(stick.x, -1.0f, 1.0f), std::clamp(stick.z, -1.0f, 1.0f)};
  const float speed = Length(way);
  Input.DesiredMode = GetLocomotionMode(blocked, speed, tick);
  float inputSpeed = 0;
  if (Input.DesiredMode == LocomotionMode::Walk) inputSpeed = std::min(speed, Settings.Value.WalkInputSpeedRange.Max);
  if (Input.DesiredMode == LocomotionMode::Run) inputSpeed = std::min(speed, Settings.Value.RunInputSpeedRange.Max);
  // A sprint goes at full input, however slightly the stick is pushed.
  if (Input.DesiredMode == LocomotionMode::Sprint) inputSpeed = 1;
  Input.InputVelocity = engine::Normalize(way) * inputSpeed;
  // Needs the final control mode, so it must stay below the places that reset it.
  Input.MoveSpeed =
      Attributes.GetMoveSpeed(State.ControlModeType, Locomotion.Pose) *
      ControlModes::GetSpeedModifier(Settings.GetPoseSettings(Locomotion.Pose).SpeedModifier, State.ControlModeType);
  Input.JumpHeightModifier = Attributes.JumpHeightMultiplier;
  Input.DesiredMoveType = ControlModes::MoveTypeOf(State.ControlModeType);

  const bool stands = Locomotion.Phase == LocomotionPhase::OnGround;
  Input.DesiredPose = Locomotion.Pose;
  if (stands && Commands.IsButtonDown(Buttons::Crouch))
    Input.DesiredPose = Locomotion.Pose == LocomotionPose::Crouch ? LocomotionPose::Stand : LocomotionPose::Crouch;
  // When `blocked` has only one of Crouch and Stand, the character must take that pose. Climbing characters go on
  // climbing.
  const bool hasCrouch = HasAny(blocked, Ability::Crouch);
  if (hasCrouch != HasAny(blocked, Ability::Stand) && Input.DesiredPose != LocomotionPose::ClimbLadder)
    Input.DesiredPose = hasCrouch ? LocomotionPose::Crouch : LocomotionPose::Stand;

  Input.DesiredAction = LocomotionAction::None;
  // A press in the air or while crouching is no wish at all, so Allows isn't asked and no refusal
  // is recorded.
  const bool wantsJump = stands && Locomotion.Pose == LocomotionPose::Stand &&
                         State.Action == CharacterBase::Action::None && Commands.IsButtonDown(Buttons::Jump);
  const bool canJump = Attributes.JumpAbility && Attributes.JumpHeightMultiplier > 0 &&
                       !HasAny(blocked, Ability::Jump) &&
                       Legs.CanJump(LocomotionSettings.JumpAscentDuration, Attributes.LegsStaminaJumpBurnRate);
  if (wantsJump && Allows(Ability::Jump, canJump, tick)) Input.DesiredAction = LocomotionAction::Jump;
}

LocomotionMode CharacterControlSystem::Controlled::GetLocomotionMode(Ability blocked, float speed,
                                                                     uint32_t tick) const {
  // UpdateControlMode has already decided on the sprint in this tick. Only the direction and the
  // current blocks are left to check.
  if (speed > 0 && HasAny(Abilities.Can, Ability::Sprint) && !HasAny(blocked, Ability::Sprint))
    return LocomotionMode::Sprint;
  const bool wantsRun = speed > Settings.Value.WalkInputSpeedRange.Max;
  // A refused run becomes a walk. Walking is the basis of both: a character that can't walk gets
  // None even if it could run.
  const bool runs = wantsRun && Allows(Ability::Run, CanRun(blocked, speed), tick);
  if (!CanWalk(blocked, speed)) return LocomotionMode::None;
  return runs ? LocomotionMode::Run : LocomotionMode::Walk;
}

bool CharacterControlSystem::Controlled::CanRun(Ability blocked, float speed) const {
  const core::MinMaxRange& range = Settings.Value.RunInputSpeedRange;
  // The faster the run, the more it costs. With burn rates of 1 for walking and 3 for running, a
  // multiplier of 0.5 gives 2.
  const core::MinMaxRange burnRates{Attributes.WalkStaminaBurnRate, Attributes.RunStaminaBurnRate};
  return Attributes.RunAbility && Attributes.RunMoveSpeed > 0 && !HasAny(blocked, Ability::Run) && !Legs.IsDepleted() &&
         Legs.CanMove(range.Min < speed, burnRates.Lerp01(range.GetMultiplier(speed)));
}

bool CharacterControlSystem::Controlled::CanWalk(Ability blocked, float speed) const {
  const core::MinMaxRange burnRates{0, Attributes.WalkStaminaBurnRate};
  // A walk that costs nothing is possible even with exhausted legs. As soon as it costs anything,
  // some stamina must be left.
  const float burnRate = burnRates.Lerp01(Settings.Value.WalkInputSpeedRange.GetMultiplier(speed));
  return Attributes.WalkAbility && Attributes.WalkMoveSpeed > 0 && !HasAny(blocked, Ability::Walk) &&
         (burnRate == 0 || (Legs.Stamina > 0 && !Legs.IsDepleted()));
}

}  // namespace battle
