/*
 * Moves a character's action through the phases of an item operation that takes time: getting
 * ready, working and lowering the hands. TryBegin starts the showing; if the hands hold another
 * item, that is put away first and GoOnWithFreeHands takes over afterwards. GoOn then switches the
 * phases, and End lifts the limits on the player. The operation is described by
 * ContinuousOperationState, while the phase lives in CharacterState, whose
 * InteractionAnimationType tells whether the showing has begun.
 */
#include "battle/rules/character/ContinuousOperationPhases.h"

#include "battle/rules/character/CharacterAnimationSettingsData.h"
#include "battle/rules/character/CharacterHands.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/entity/World.h"
#include "items/equipment/Equipment.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle::ContinuousOperationPhases {

using engine::Entity;
using Action = CharacterBase::Action;

namespace {

const net::GameTime& TimeOf(engine::World& world) {
  return world.Single<net::GlobalGameTime>()->Time;
}

auto GetInteractionAnimation(engine::World& world, const ContinuousOperationState& operation) {
  return BattleSessionAccessPoint::Find(world)
      ->GetLoadableRepositoryManager()
      .GetRepository<ICharacterAnimationSettingsDataRepository>()
      ->GetData()
      .GetInteractionAnimation(operation.InteractionAnimation);
}

// Asks the processor that runs the operation; the flags in ContinuousOperationState tell only what
// the character shows of it.
bool IsInProgress(engine::World& world, Entity character) {
  return BattleSessionAccessPoint::Find(world)->ItemsOperationProcessor().HasContinuousOperationInProgress(
      world.Get<net::PlayerId>(character)->Value, world.Get<ContinuousOperationState>(character)->OperationId);
}

void Cancel(engine::World& world, Entity character) {
  const BattleSession& session = *BattleSessionAccessPoint::Find(world);
  session.ItemsOperationProcessor().Cancel(world.Get<ContinuousOperationState>(character)->OperationId,
                                           session.GetPlayerConnectionId(world.Get<net::PlayerId>(character)->Value));
}

bool HoldsSomethingElse(engine::World& world, Entity character) {
  const items::Equipment* equipment =
      BattleSessionAccessPoint::Find(world)->GetPlayerEquipment(world.Get<net::PlayerId>(character)->Value);
  const items::Item* item =
      equipment ? equipment->FindItem(world.Get<CharacterState>(character)->ActiveEquipmentId) : nullptr;
  // Empty hands and missing equipment count as nothing to put away. Templates are compared, not
  // items, so another item of the same template can stay in the hands.
  return item && item->TemplateId() != world.Get<ContinuousOperationState>(character)->InteractionVisualItemTemplateId;
}

void GetReady(engine::World& world, Entity character) {
  const auto& operation = *world.Get<ContinuousOperationState>(character);
  CharacterState& state = *world.Get<CharacterState>(character);
  state.ActiveItemTemplateId = operation.InteractionVisualItemTemplateId;
  state.SetAction(Action::BeforeContinuousOperation, TimeOf(world).Tick,
                  GetInteractionAnimation(world, operation).StartDuration);
}

void LowerHands(engine::World& world, Entity character) {
  world.Get<CharacterState>(character)->SetAction(
      Action::AfterContinuousOperation, TimeOf(world).Tick,
      GetInteractionAnimation(world, *world.Get<ContinuousOperationState>(character)).EndDuration);
}

void Work(engine::World& world, Entity character, bool isTimeUp, bool isStopped) {
  auto& operation = *world.Get<ContinuousOperationState>(character);
  if (!operation.IsActive) return;  // bots sit and work without an operation, until they want something else
  // While the work goes on, only the animation parameter is copied, in each tick, so that the
  // animation follows when the operation changes it.
  if (!isStopped && !operation.IsFinished && !isTimeUp) {
    world.Get<CharacterState>(character)->InteractionAnimationParam1 = operation.InteractionAnimationParam1;
    return;
  }
  LowerHands(world, character);
  // The hands go down however the work ends. A cancellation follows only if the player stopped it,
  // none was requested before, and the operation has started and still runs.
  if (!isStopped || operation.CancelRequested || TimeOf(world).Tick < operation.StartTick ||
      !IsInProgress(world, character))
    return;
  // The client cancels at once. The server only notes the request here and leaves the cancelling
  // to End, after the hands are down.
  if (world.IsClient()) Cancel(world, character);
  // Keeps the request from being repeated, and keeps TryBegin from showing the same operation
  // again.
  operation.CancelRequested = true;
}

}  // namespace

bool TryBegin(engine::World& world, Entity character) {
  const net::GameTime& time = TimeOf(world);
  const auto& operation = *world.Get<ContinuousOperationState>(character);
  // The start tick may lie ahead; a later call can then succeed. Testing it first also means that
  // the duration below is measured from a tick that has passed. An operation of 2 seconds that
  // started 3 seconds ago begins only if the processor still runs it; after 1 second the processor
  // isn't asked.
  if (!operation.IsActive || operation.IsFinished || operation.CancelRequested || time.Tick < operation.StartTick)
    return false;
  // Some operations wait for the character, however short they are.
  if (time.DurationSinceTick(operation.StartTick) > operation.OverallDuration && !IsInProgress(world, character))
    return false;
  // Putting away is dated from the operation's start, not from the current tick. The phase of
  // getting ready then waits for GoOnWithFreeHands.
  if (HoldsSomethingElse(world, character))
    CharacterHands::TakeOff(world, character, operation.StartTick);
  else
    GetReady(world, character);
  CharacterState& state = *world.Get<CharacterState>(character);
  // Marks the showing as begun for IsToCome, even while the old item is still being put away.
  state.InteractionAnimationType = operation.InteractionAnimation;
  state.InteractionAnimationParam1 = operation.InteractionAnimationParam1;
  state.LockedYaw = operation.LockedYaw;
  auto& predicted = *world.Get<CharacterPredictedState>(character);
  // These limits hold from now on, through all phases, until End lifts them.
  predicted.BlockedAbilities = operation.BlockedAbilities;
  predicted.IsRotationAllowed = operation.AllowRotation;
  return true;
}

// Tests neither the start tick nor whether the operation is active; TryBegin does that when the
// character is free.
bool IsToCome(const engine::World& world, Entity character) {
  const auto& operation = *world.Get<ContinuousOperationState>(character);
  const bool hasBegun = world.Get<CharacterState>(character)->InteractionAnimationType != -1;
  return !hasBegun && !operation.IsFinished && !operation.CancelRequested;
}

bool GoOnWithFreeHands(engine::World& world, Entity character) {
  const auto& operation = *world.Get<ContinuousOperationState>(character);
  if (!operation.IsActive) return false;
  // The operation can finish while the old item is being put away. The character then skips the
  // work and lowers its hands.
  if (operation.IsFinished)
    LowerHands(world, character);
  else
    GetReady(world, character);
  return true;
}

// `isStopped` matters only during the work; in the other two phases it is ignored.
void GoOn(engine::World& world, Entity character, bool isTimeUp, bool isStopped) {
  CharacterState& state = *world.Get<CharacterState>(character);
  const auto& operation = *world.Get<ContinuousOperationState>(character);
  const uint32_t tick = TimeOf(world).Tick;
  if (state.Action == Action::PerformingContinuousOperation) {
    Work(world, character, isTimeUp, isStopped);
  } else if (state.Action == Action::BeforeContinuousOperation) {
    // Tested before the time, so an operation that finishes early isn't followed by a phase of
    // work.
    if (operation.IsActive && operation.IsFinished)
      LowerHands(world, character);
    else if (isTimeUp)
      state.SetAction(Action::PerformingContinuousOperation, tick, operation.OverallDuration);
  } else if (isTimeUp) {
    // Clearing comes before TryBegin, which may put the next operation's item into the hands. If
    // the hands went down from tick 100 on, a start tick of 90 belongs to the operation just
    // shown, while 105 is a new one, which begins without taking the old item back first.
    state.ActiveItemTemplateId = {};
    if (!operation.IsActive) state.ResetInteractionState();  // bots work without an operation
    // The hands are free for an operation that has begun in the meantime.
    if (operation.StartTick >= state.ActionStartTick && TryBegin(world, character)) return;
    // If the action is None after this, there is no item to wait for, and the operation ends in
    // the same tick.
    CharacterHands::TakeBack(world, character, tick);
    if (state.Action == Action::None) End(world, character);  // else it ends once the character holds its item again
  }
}

void End(engine::World& world, Entity character) {
  auto& operation = *world.Get<ContinuousOperationState>(character);
  const uint32_t tick = TimeOf(world).Tick;
  // An operation whose start still lies ahead is left alone, so that it can be shown later.
  if (!operation.IsActive || tick < operation.StartTick) return;
  // The client has asked for the end of the work, or done all of it, while the character lowered its hands. A changed
  // client would work on.
  if (world.IsServer() && operation.CancelRequested && IsInProgress(world, character)) Cancel(world, character);
  operation.IsActive = false;
  operation.DeactivationTick = tick;
  world.Get<CharacterState>(character)->ResetInteractionState();
  auto& predicted = *world.Get<CharacterPredictedState>(character);
  // Undoes what TryBegin set; otherwise the player would stay blocked after the operation.
  predicted.BlockedAbilities = items::CharacterAbilities::None;
  predicted.IsRotationAllowed = true;
}

// The processor is asked only while an operation is shown. End keeps its own test of the start
// tick, so one that hasn't started yet survives this.
void EndIfLost(engine::World& world, Entity character) {
  if (world.Get<ContinuousOperationState>(character)->IsActive && !IsInProgress(world, character))
    End(world, character);
}

}  // namespace battle::ContinuousOperationPhases
