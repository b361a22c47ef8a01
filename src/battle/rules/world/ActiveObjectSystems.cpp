/*
 * Runs the use of map objects from the interaction to its result. On the server, a plain
 * interaction counts as a use at once, while a held one is recorded on the object and measured
 * against the character's action; when the time is up, an event entity brings it back as a use. A
 * use takes the object away from the player, tells the client and publishes an event. The client
 * adds or removes InteractiveObject as the messages say, and orders them by tick.
 */
#include "battle/rules/world/ActiveObjectSystems.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/HighlightedObject.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/InteractiveObjectStates.h"
#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "engine/replication/RemoteCall.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/session/SessionEvents.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::DynamicList;
using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("ActiveObjectsOnScene");

}

// --- Servers

void ActiveObjectsInteractionSystem::Describe(engine::TypeBuilder<ActiveObjectsInteractionSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ActiveObjectsInteractionSystem::Place(engine::SystemPlace& p) {
  // New holds are recorded before ContinuouslyInteractionUpdateSystem runs. If the object is
  // already tagged, that system then sees the new hold when it decides whether the list is empty
  // and the tag can go.
  p.In("InteractionSystemGroup")
      .Before("ContinuouslyInteractionUpdateSystem")
      .On(engine::WorldKind::Server)
      .NeedsServices()
      .Requires<net::GlobalGameTime>();
}
void ActiveObjectsInteractionSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
}

void ActiveObjectsInteractionSystem::OnCreate() {
  // Objects that have to be held also get an Interaction, but it only starts the hold. Without
  // this exclusion they would count as used at the first press.
  _usedObjects = NewQuery().All<InteractiveObject, ActiveObjectOnScene, Interaction>().None<ContinuouslyInteractive>();
  _heldObjects =
      NewQuery()
          .All<Interaction, ContinuouslyInteractive, ActiveObjectOnScene, DynamicList<ContinuouslyInteractionState>>();
  _performedEvents = NewQuery().All<ContinuouslyInteractionPerformedEvent>();
}

void ActiveObjectsInteractionSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_usedObjects, [&](Entity object) {
    const Interaction& interaction = *world.Get<Interaction>(object);
    Use(object, interaction.PlayerId, interaction.Tick);
  });
  Each(_heldObjects,
       [&](Entity object) { ContinuouslyInteractionUpdateSystem::StartInteraction(world, Commands(), object, false); });
  Each(_performedEvents, [&](Entity event) {
    // The destruction waits in the command buffer, so the event can still be read below.
    Commands().Destroy(event);
    const auto performed = *world.Get<ContinuouslyInteractionPerformedEvent>(event);
    // Time has passed since the hold began, and Use dereferences both components without a check.
    if (world.Has<InteractiveObject>(performed.ObjectEntity) && world.Has<ActiveObjectOnScene>(performed.ObjectEntity))
      Use(performed.ObjectEntity, performed.PlayerId, world.Single<net::GlobalGameTime>()->Time.Tick);
  });
}

// Needs an object with both ActiveObjectOnScene and InteractiveObject. For a plain interaction the
// tick is that of the interaction, for a held one the current server tick. Objects that are there
// for everyone skip straight to the event.
void ActiveObjectsInteractionSystem::Use(Entity object, int32_t playerId, uint32_t tick) {
  engine::World& world = GetWorld();
  const int32_t objectId = world.Get<ActiveObjectOnScene>(object)->Id;
  if (!world.Has<ActiveOnStartAndForEveryoneTag>(object)) {
    if (auto* players = world.Get<DynamicList<AvailableFor>>(object)) {
      const int index = AvailableFor::GetIndexOfPlayer(*players, playerId);
      // The last player moves into the gap: the order of this list carries no meaning.
      if (index != -1) players->RemoveSwapBack(index);
    }
    // Without a connection only the message is left out. The player has still lost the object, and
    // the use is still published.
    if (const Entity connection = _battleSession->GetPlayerConnection(playerId))
      engine::Call(Commands(), DeactivateObjectOnSceneCommand{objectId, tick}, engine::To(connection));
    kLog.Info("Deactivate object on scene. ObjectId: {0} Tick {1}", objectId, tick);
  }
  _eventManager->Publish(meta::ActiveObjectOnSceneInteractionEventArgs(
      playerId, objectId, world.Get<InteractiveObject>(object)->CurrentStateId));
}

void ContinuouslyInteractionUpdateSystem::Describe(engine::TypeBuilder<ContinuouslyInteractionUpdateSystem>& t) {
  t.Base<engine::System>();
}
void ContinuouslyInteractionUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").On(engine::WorldKind::Server).Requires<net::GlobalGameTime>();
}

void ContinuouslyInteractionUpdateSystem::OnCreate() {
  _heldObjects =
      NewQuery().All<ContinuouslyInteractive, HasInteractionsToUpdateTag, DynamicList<ContinuouslyInteractionState>>();
}

// The object also needs ContinuouslyInteractive and the list of holds; both are used unchecked.
// The hold stores no start time, because OnUpdate takes it from the character's ActionStartTick.
// If the character has no CharacterState, the hold is recorded all the same and OnUpdate later
// drops it without an event.
void ContinuouslyInteractionUpdateSystem::StartInteraction(engine::World& world, engine::CommandBuffer& commands,
                                                           Entity object, bool isCountable) {
  const Interaction interaction = *world.Get<Interaction>(object);
  world.Get<DynamicList<ContinuouslyInteractionState>>(object)->Add(
      {interaction.CharacterEntity, interaction.PlayerId, isCountable});
  // The tag limits OnUpdate to objects with holds. It goes through the command buffer, so an
  // untagged object is first measured after the buffer has been played back.
  commands.Add(object, HasInteractionsToUpdateTag());
  if (auto* character = world.Get<CharacterState>(interaction.CharacterEntity))
    character->SetAction(CharacterBase::Action::PerformingInteraction, interaction.Tick,
                         world.Get<ContinuouslyInteractive>(object)->InteractionDuration);
}

void ContinuouslyInteractionUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  Each(_heldObjects, [&](Entity object) {
    const float duration = world.Get<ContinuouslyInteractive>(object)->InteractionDuration;
    auto& holds = *world.Get<DynamicList<ContinuouslyInteractionState>>(object);
    // The index moves on only past a hold that is kept, as RemoveSwapBack fills the gap with the
    // last one. With holds A, B, C and A finished, C lands at 0 and is examined next.
    for (int i = 0; i < holds.Count();) {
      const ContinuouslyInteractionState hold = holds[i];
      auto* character = world.Get<CharacterState>(hold.CharacterEntity);
      const bool isHolding = character && character->Action == CharacterBase::Action::PerformingInteraction &&
                             !world.Has<IsDeadState>(hold.CharacterEntity);
      // With a duration of 2 the hold goes on at 1.9 and is complete at exactly 2.
      if (isHolding && time.DurationSinceTick(character->ActionStartTick) < duration) {
        ++i;
        continue;
      }
      holds.RemoveSwapBack(i);
      // The player has let go: the hold ends without an event, and the character's action is left
      // alone since it may already be a new one.
      if (!isHolding) continue;
      // Ending the action also ends other holds of this character. If one is recorded twice, the
      // second no longer counts as holding, so only one event results.
      character->SetAction(CharacterBase::Action::None, time.Tick, 0);
      // The event is created on its own entity when the buffer is played back, so
      // ActiveObjectsInteractionSystem picks it up in a later update.
      Commands().Add(Commands().Create(),
                     ContinuouslyInteractionPerformedEvent{hold.PlayerId, hold.CountableInteraction, object});
    }
    if (holds.IsEmpty()) Commands().Remove<HasInteractionsToUpdateTag>(object);
  });
}

// --- Clients

void ActiveObjectsOnSceneHandleClientSystem::Describe(engine::TypeBuilder<ActiveObjectsOnSceneHandleClientSystem>& t) {
  t.Base<engine::System>();
}
void ActiveObjectsOnSceneHandleClientSystem::Place(engine::SystemPlace& p) {
  p.In("ClientRpcCommandHandleSystemGroup").On(engine::WorldKind::Client);
}

void ActiveObjectsOnSceneHandleClientSystem::OnCreate() {
  _activations = NewQuery().All<ActivateObjectOnSceneCommand, engine::ReceivedFrom>();
  _deactivations = NewQuery().All<DeactivateObjectOnSceneCommand, engine::ReceivedFrom>();
  _objects = NewQuery().All<ActiveObjectOnScene>().None<ActiveOnStartAndForEveryoneTag>();
}

void ActiveObjectsOnSceneHandleClientSystem::OnUpdate() {
  engine::World& world = GetWorld();
  // An activation wins over a deactivation of the same tick, whichever arrives first.
  Each(_activations, [&](Entity entity) {
    const auto command = *world.Get<ActivateObjectOnSceneCommand>(entity);
    world.Destroy(entity);
    const Entity object = FindActiveObject(world, _objects, command.ObjectId);
    auto* active = world.Get<ActiveObjectOnScene>(object);
    // A message of the same tick passes here but not below, which lets the activation win. If tick
    // 100 was applied last, an activation of 100 still counts and a deactivation of 100 is
    // dropped.
    if (!active || command.Tick < active->IsActiveStateChangeTick) return;
    kLog.Info("Activate object on scene. ObjectId: {0} Tick {1}", command.ObjectId, command.Tick);
    active->IsActiveStateChangeTick = command.Tick;
    // A repeated activation only moves the tick forward. The object keeps its current state
    // instead of going back to the initial one.
    if (world.Has<InteractiveObject>(object)) return;
    // Without a DisabledInteractiveObject the object starts in state 0 and without easy
    // interaction.
    const auto* disabled = world.Get<DisabledInteractiveObject>(object);
    world.Add(object, InteractiveObjectSetStateRequest{.StateId = disabled ? disabled->InitialStateId : 0});
    world.Add(object, InteractiveObject{.CurrentStateId = disabled ? disabled->InitialStateId : 0,
                                        .EasyInteraction = disabled && disabled->EasyInteraction,
                                        .InteractableOnClient = true});
    if (auto* highlight = world.Get<HighlightedObject>(object))
      highlight->Type = HighlightedObject::HighlightType::Available;
  });
  Each(_deactivations, [&](Entity entity) {
    const auto command = *world.Get<DeactivateObjectOnSceneCommand>(entity);
    world.Destroy(entity);
    const Entity object = FindActiveObject(world, _objects, command.ObjectId);
    auto* active = world.Get<ActiveObjectOnScene>(object);
    const uint32_t last = active ? active->IsActiveStateChangeTick : 0;
    // A last tick of 0 stands for no change so far, so then even a deactivation of tick 0 is
    // applied.
    if (!active || (last != 0 && command.Tick <= last)) return;
    kLog.Info("Deactivate object on scene. ObjectId: {0} Tick {1}", command.ObjectId, command.Tick);
    active->IsActiveStateChangeTick = command.Tick;
    // This has to be looked up before InteractiveObject is removed. The highlight of an object
    // that is already inactive stays as it is.
    auto* highlight = world.Has<InteractiveObject>(object) ? world.Get<HighlightedObject>(object) : nullptr;
    if (highlight) highlight->Type = HighlightedObject::HighlightType::None;
    // The current state goes with the component, so the next activation begins from the initial
    // state.
    world.Remove<InteractiveObject>(object);
  });
}

}  // namespace battle
