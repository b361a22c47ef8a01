/*
 * Moves predicted characters on by one tick, as a state machine over CharacterState::Action. An
 * idle character begins a pending operation or else what its control wishes; a busy one waits for
 * time, a stop or the ground, and then passes on. Hands, throws, interactions, operations and
 * reloads are left to helpers that work on the same world state. The action is settled first,
 * because the weapon control is derived from it afterwards, and a locked yaw is applied last.
 * Clients may play a tick more than once, so steps that must happen once are kept to the server or
 * to the first time a tick is played.
 */
#include "battle/rules/character/CharacterUpdate.h"

#include "battle/rules/character/CharacterControl.h"
#include "battle/rules/character/CharacterHands.h"
#include "battle/rules/character/CharacterInteractions.h"
#include "battle/rules/character/CharacterReload.h"
#include "battle/rules/character/CharacterThrowing.h"
#include "battle/rules/character/ContinuousOperationPhases.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "battle/rules/weapons/ActiveEquipment.h"
#include "core/values/MathUtils.h"
#include "engine/base/Error.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/WeaponComponents.h"
#include "items/damage/RepairScheduler.h"
#include "items/equipment/Equipment.h"
#include "items/operations/body/RepairBodyContinuousOperation.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;
using Action = CharacterBase::Action;

namespace {

// Modes without a case of their own, such as plain third person, give the normal grip.
Weapon::GripMode GetPreferredGripMode(const CharacterState& state) {
  switch (state.ControlModeType) {
    case ControlModeType::AimDownSight:
      return Weapon::GripMode::AimDownSight;
    case ControlModeType::ThirdPersonAimDownSight:
      return Weapon::GripMode::Aiming;
    default:
      return Weapon::GripMode::Normal;
  }
}

}  // namespace

void CharacterUpdateSystem::Describe(engine::TypeBuilder<CharacterUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
// Runs after the control is in and before movement, so the yaw that OnUpdate writes into
// LocomotionInput is in place when movement starts. The game time is required because the update
// reads it without a check.
void CharacterUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("PredictionSystemGroup")
      .After("CharacterControlSystem")
      .Before("MovementSystemGroup")
      .NeedsServices()
      .Requires<net::GlobalGameTime>();
}

void CharacterUpdateSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}

// Guarantees the state components that the steps below read without a null check. Dead characters
// are left out, so their action stays as it was.
void CharacterUpdateSystem::OnCreate() {
  _characters = NewQuery()
                    .All<CharacterStateControl, CharacterState, CharacterAttributesState, LocomotionState>()
                    .All<CharacterPredictedState, ContinuousOperationState, WeaponLink, net::PlayerId>()
                    .All<engine::Predicted>()
                    .None<IsDeadState>();
}

void CharacterUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_characters, [&](Entity character) {
    if (!world.Net().ShouldPredict(character, tick)) return;
    // This is a reference, so it shows the new action after UpdateCurrentAction, while the copy in
    // the next line keeps the old one for the comparison.
    const CharacterState& state = *world.Get<CharacterState>(character);
    const Action before = state.Action;
    UpdateCurrentAction(character);
    // Runs only in the tick in which the action changes to one of these two. Going from
    // RemoveEquipment to TakeEquipment counts as a change too, so a full swap comes here twice.
    if (state.Action != before && (state.Action == Action::RemoveEquipment || state.Action == Action::TakeEquipment))
      for (const core::UniqueId& itemId : {state.ActiveEquipmentId, state.NextActiveEquipmentId})
        WeaponUtils::UpdateInactiveSide(world, character, itemId);
    UpdateWeaponControls(character);
    // Replaces the player's look input while rotation is blocked, so the character keeps the yaw
    // that was last locked, for example by a stun.
    if (!world.Get<CharacterPredictedState>(character)->IsRotationAllowed)
      world.Get<LocomotionInput>(character)->LookYaw = state.LockedYaw;
  });
}

// --- Actions

void CharacterUpdateSystem::UpdateCurrentAction(Entity character) const {
  // The active flag of the operation is corrected before anything else, because the equipment
  // change and the operation phases below depend on it.
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  CharacterState& state = *world.Get<CharacterState>(character);
  auto& operation = *world.Get<ContinuousOperationState>(character);
  // When a client plays ticks again, the operation is active in those before its end.
  if (world.IsClient() && operation.DeactivationTick != 0) operation.IsActive = time.Tick <= operation.DeactivationTick;

  // The comparison is strict: an action of 0.5 seconds is still running at exactly 0.5. An action
  // with duration 0 is not over in the tick that starts it, but in the next one.
  const bool isTimeUp = time.DurationSinceTick(state.ActionStartTick) > state.ActionDuration;
  const CharacterStateControl& control = *world.Get<CharacterStateControl>(character);
  const bool isStopped = control.DesiredAction == CharacterStateControl::Action::FinishInteraction;
  // A new choice of equipment during a swap redirects that swap at once instead of waiting for the
  // character to be idle. An active operation prevents this, since the swap may be freeing the
  // hands for it.
  if (control.DesiredAction == CharacterStateControl::Action::ChangeActiveEquipment && !operation.IsActive &&
      (state.Action == Action::RemoveEquipment || state.Action == Action::TakeEquipment))
    return CharacterHands::ChangeInstead(world, character, control.NewActiveSlot, time.Tick);
  switch (state.Action) {
    case Action::None:
      // Operations go before wishes: if one begins here, this tick's desired action is not looked
      // at.
      if (ContinuousOperationPhases::TryBegin(world, character)) return;
      ContinuousOperationPhases::EndIfLost(world, character);
      return BeginDesiredAction(character, time.Tick);
    case Action::RemoveEquipment:
      // Cleared from the first update of this phase on, not at its end, so the item counts as
      // inactive while it is still being put away. When the time is up, an operation that needs
      // free hands goes first; otherwise the next equipment is taken.
      state.ActiveEquipmentId = {};
      if (isTimeUp && !ContinuousOperationPhases::GoOnWithFreeHands(world, character))
        CharacterHands::Take(world, character, state.NextActiveEquipmentId, time.Tick);
      return;
    case Action::TakeEquipment:
      if (!isTimeUp) return;
      if (!state.ActiveEquipmentId.IsEmpty()) state.NextActiveEquipmentId = {};
      // Ends only an operation that is older than this take. One begun at tick 100 is ended when
      // the take began at 140; one begun at 150 is kept, and TryBegin below can start it.
      if (operation.StartTick < state.ActionStartTick && !ContinuousOperationPhases::IsToCome(world, character))
        ContinuousOperationPhases::End(world, character);
      state.SetAction(Action::None, time.Tick, 0);
      // An operation that has begun in the meantime comes next, at once: the character could fire what it loads.
      ContinuousOperationPhases::TryBegin(world, character);
      return;
    case Action::PerformingInteraction:
      // An interaction has no time limit here: it lasts until an operation takes over or the
      // control asks to finish. Only the second case clears InteractableId.
      if (ContinuousOperationPhases::TryBegin(world, character) || !isStopped) return;
      world.Get<CharacterPredictedState>(character)->InteractableId = {};
      return state.SetAction(Action::None, time.Tick, 0);
    case Action::ThrowTake:
    case Action::ThrowAttack:
    case Action::ThrowEndAttack:
      // The three phases share one branch, because GoOn tells them apart by the action itself.
      if (isTimeUp) CharacterThrowing::GoOn(world, character);
      return;
    case Action::ClimbLadder:
      // Climbing ends by reaching the ground and not by time, which is why its duration can be 0.
      if (world.Get<LocomotionState>(character)->Phase == LocomotionPhase::OnGround)
        CharacterHands::TakeBack(world, character, time.Tick);
      return;
    case Action::StunPerforming:
      return UpdateStun(character, time);
    case Action::BeforeContinuousOperation:
    case Action::PerformingContinuousOperation:
    case Action::AfterContinuousOperation:
      return ContinuousOperationPhases::GoOn(world, character, isTimeUp, isStopped);
  }
  // The cases above all return, so only a value without a case gets here. A new action needs its
  // own case.
  throw engine::OutOfRange("Action");
}

// Called only from Action::None, after no operation has begun, so the wishes need not check for a
// running action.
void CharacterUpdateSystem::BeginDesiredAction(Entity character, uint32_t tick) const {
  using Wish = CharacterStateControl::Action;
  engine::World& world = GetWorld();
  const CharacterStateControl& control = *world.Get<CharacterStateControl>(character);
  switch (control.DesiredAction) {
    case Wish::ChangeActiveEquipment:
      return CharacterHands::Change(world, character, control.NewActiveSlot, tick);
    case Wish::PerformInteraction:
      // The distance set by SetInteractiveObjectsMaxCastDistance wins over the design data. The
      // argument of value_or is evaluated in both cases, so the session's constants are read even
      // when a distance is set.
      return CharacterInteractions::Perform(
          world, character,
          _maxCastDistance.value_or(
              _battleSession->GameplayConstantsData().InteractionSettings.InteractiveObjectsMaxCastDistance));
    case Wish::FastThrow:
      return CharacterThrowing::Begin(world, character);
    case Wish::ChangeActiveThrowable:
      // The request is left to the server; on a client this wish changes nothing here.
      if (world.IsServer()) world.Add(character, ChangeThrowableRequest());
      return;
    case Wish::FastRepairHealth:
      return RepairBody(character, items::BodyPartStatus::Damaged, tick);
    case Wish::FastRepairDisabled:
      return RepairBody(character, items::BodyPartStatus::Disabled, tick);
    case Wish::FastRepairLeaking:
      return RepairBody(character, items::BodyPartStatus::Leaking, tick);
    case Wish::FastRepairJammed:
      return RepairBody(character, items::BodyPartStatus::Jammed, tick);
    case Wish::None:
    case Wish::FinishInteraction:
      return;
  }
}

// Starts a repair, on the client only. The server gets it like any other operation on items.
void CharacterUpdateSystem::RepairBody(Entity character, items::BodyPartStatus status, uint32_t tick) const {
  engine::World& world = GetWorld();
  auto& shown = *world.Get<ContinuousOperationState>(character);
  // Without the check for the first time, a client that plays this tick again would start the
  // repair once more. A running operation blocks a new one.
  if (!world.IsClient() || shown.IsActive || !world.Get<CharacterStateControl>(character)->IsFirstTime(tick)) return;
  const core::ConnectionIdPtr player =
      _battleSession->GetPlayerConnectionId(world.Get<net::PlayerId>(character)->Value);
  const items::RepairScheduler* scheduler = _battleSession->GetPlayerRepairScheduler(player);
  if (!scheduler) return;
  constexpr auto kStrategy = items::RepairStrategyType::BodyStatus;
  // Destroyed body parts are checked first, so they give their own error and not the general one.
  // Refusals are only written to the shown state, and no operation is executed.
  if (scheduler->CanNotRepairDestroyedBodyParts())
    shown.LastInteractionError = items::ErrorCodes::ItemIsIrreparable;
  else if (!scheduler->VerifyRepairStrategy({.StrategyType = kStrategy, .Status = status}))
    shown.LastInteractionError = items::ErrorCodes::CantRepair;
  else
    _battleSession->ItemsOperationProcessor().Execute(
        std::make_shared<items::RepairBodyContinuousOperation>(kStrategy, status, core::UniqueId(), 0, false));
}

// Has two halves: while the stun lasts, it keeps the character locked; afterwards it lifts the
// blocks and picks the action to follow. Unlike isTimeUp, it ends a stun whose elapsed time equals
// its duration.
void CharacterUpdateSystem::UpdateStun(Entity character, const net::GameTime& time) const {
  engine::World& world = GetWorld();
  CharacterState& state = *world.Get<CharacterState>(character);
  if (time.DurationSinceTick(state.ActionStartTick) < state.ActionDuration) {
    state.ActiveItemTemplateId = {};
    // Taken anew from the current rotation in each stunned tick. OnUpdate writes it into the look
    // input while rotation is not allowed.
    state.LockedYaw = core::RotationUtils::GetYaw(world.Get<engine::Rotation>(character)->value);
    const auto& operation = *world.Get<ContinuousOperationState>(character);
    // Only the server cancels. The check is repeated during the whole stun, so an operation that
    // becomes active in the middle of it is cancelled too, while a finished one is left alone.
    if (!world.IsServer() || !operation.IsActive || operation.IsFinished) return;
    const Entity connection = _battleSession->GetPlayerConnection(world.Get<net::PlayerId>(character)->Value);
    _battleSession->ItemsOperationProcessor().Cancel(operation.OperationId, net::RpcConnectionId::Of(connection));
    return;
  }
  auto& predicted = *world.Get<CharacterPredictedState>(character);
  predicted.BlockedAbilities = items::CharacterAbilities::None;
  predicted.IsRotationAllowed = true;
  // The ladder is checked before the hands, so a character stunned while climbing goes on climbing
  // even with nothing in hand. On the ground, empty hands lead to TakeBack, and a held item leads
  // straight to None.
  if (LocomotionUtils::IsOnLadder(world.Get<LocomotionState>(character)->Phase))
    return state.SetAction(Action::ClimbLadder, time.Tick, 0);
  if (state.ActiveEquipmentId.IsEmpty()) return CharacterHands::TakeBack(world, character, time.Tick);
  state.NextActiveEquipmentId = {};
  state.SetAction(Action::None, time.Tick, 0);
}

// --- Weapon control

void CharacterUpdateSystem::UpdateWeaponControls(Entity character) const {
  using Wish = WeaponControl::Action;
  engine::World& world = GetWorld();
  const Entity weapon = world.Get<WeaponLink>(character)->Value;
  const auto* usable = world.Get<UsableItem>(weapon);
  const auto* predicted = world.Get<WeaponPredictedState>(weapon);
  const auto* interpolated = world.Get<WeaponInterpolatedState>(weapon);
  auto* control = world.Get<WeaponControl>(weapon);
  // The link may lead to an entity without these components; then there is no weapon to control.
  if (!usable || !predicted || !interpolated || !control) return;
  const CharacterState& state = *world.Get<CharacterState>(character);
  *control = {.PreferredGripMode = GetPreferredGripMode(state)};
  // The control has just been overwritten, so a busy character's weapon gets the grip mode but no
  // wish left over from an earlier tick.
  if (state.Action != Action::None) return;

  Wish wish = world.Get<CharacterStateControl>(character)->DesiredWeaponAction;
  const bool isReady = state.IsAiming && world.Get<LocomotionState>(character)->Phase == LocomotionPhase::OnGround;
  // Only attacks need aiming and firm ground; reloading and changing the fire mode do not.
  if (wish == Wish::Attack && !isReady) wish = Wish::None;
  // Also drops a wish to reload. A dropped wish counts as None below, so a weapon waiting for
  // another cartridge can still go on loading.
  if (state.FireBlocked && wish != Wish::ChangeFireMode) wish = Wish::None;
  const bool goesOn = wish == Wish::None && IsWaitingForAnotherCartridge(interpolated->Action);
  if (wish != Wish::Reload && !goesOn) {
    control->DesiredAction = wish;
    return;
  }
  const int32_t playerId = world.Get<net::PlayerId>(character)->Value;
  const items::Equipment* equipment = _battleSession->GetPlayerEquipment(playerId);
  items::Item* item = equipment ? equipment->FindItem(usable->ItemId) : nullptr;
  // The control stays without a wish for an item that is gone or is not a firearm, even if a
  // reload was asked for.
  if (!item || !item->HasComponent<items::FirearmComponent>()) return;
  ReloadResult result;
  // ProcessReload decides whether the reload may go on. The result is copied in either case, so a
  // refusal passes on whatever it has filled in, or the defaults.
  if (ProcessReload(*_battleSession, playerId, *equipment, *item, *predicted, *interpolated, result))
    control->DesiredAction = Wish::Reload;
  control->NewMagazineId = result.MagazineId;
  control->MagazineCapacity = result.MagazineCapacity;
  control->AmmoInMagazine = result.AmmoInMagazine;
  control->CartridgeToLoadId = result.CartridgeToLoadId;
  control->SourceReloadDurationMultiplier = result.SourceReloadDurationMultiplier;
}

}  // namespace battle
