/*
 * Moves usable objects between their authored states, by use and by time. The authoring classes
 * flatten nested settings into lists of states and triggers on the entity.
 * InteractionTriggerUpdateSystem finds the trigger for an object in use and asks for its target
 * state with an InteractiveObjectSetStateRequest; it doesn't change the state itself.
 * InteractiveObjectStateApplySystem carries out such requests once their delay has passed, and for
 * a state of limited duration it leaves a new, delayed request for the next one.
 */
#include "battle/rules/world/InteractiveObjectStates.h"

#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/SceneObjectAnimation.h"
#include "battle/rules/world/SceneObjectReplication.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "engine/bridge/Conversion.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::DynamicList;
using engine::Entity;

// Returns the first match, so a second entry with the same id is never reached, and -1 if there is
// none.
int InteractiveObjectStateList::GetIndex(const DynamicList<InteractiveObjectStateList>& states, int32_t stateId) {
  for (int i = 0; i < states.Count(); ++i)
    if (states[i].StateId == stateId) return i;
  return -1;
}

int InteractionTrigger::GetIndex(const DynamicList<InteractionTrigger>& triggers, int32_t stateId,
                                 battle::InteractionSide side) {
  // The sides are flags, so one trigger can serve several sides. The first match wins, which makes
  // the order of the list matter.
  for (int i = 0; i < triggers.Count(); ++i)
    if (triggers[i].FromStateId == stateId && HasAny(triggers[i].InteractionSide, side)) return i;
  return -1;
}

// --- Authoring

void Describe(engine::TypeBuilder<InteractionSide>& t) {
  t.Value("None", InteractionSide::None).Value("Front", InteractionSide::Front);
  t.Value("Back", InteractionSide::Back).Value("Any", InteractionSide::Any);
}

void InteractiveObjectStatesAuthoring::InteractionNextState::Describe(engine::TypeBuilder<InteractionNextState>& t) {
  t.Field("StateId", &InteractionNextState::StateId);
  t.Field("Delay", &InteractionNextState::Delay);
}
void InteractiveObjectStatesAuthoring::InteractionState::Describe(engine::TypeBuilder<InteractionState>& t) {
  t.Field("StateId", &InteractionState::StateId);
  t.Field("Disabled", &InteractionState::Disabled);
  t.Field("IsAnimated", &InteractionState::IsAnimated);
  t.Field("IsFinite", &InteractionState::IsFinite);
  t.Field("NextState", &InteractionState::NextState);
}
void InteractiveObjectStatesAuthoring::Describe(engine::TypeBuilder<InteractiveObjectStatesAuthoring>& t) {
  t.Base<Component>();
  t.Field("_interactionStates", &InteractiveObjectStatesAuthoring::_interactionStates);
}

// A state that isn't finite gets a duration of 0, which the apply system takes as no automatic
// change, so its NextStateId isn't used.
void InteractiveObjectStatesAuthoring::Convert(engine::ConvertContext& context) {
  DynamicList<InteractiveObjectStateList> states;
  for (const InteractionState& state : _interactionStates)
    states.Add({.StateId = state.StateId,
                .IsDisabled = state.Disabled,
                .IsAnimated = state.IsAnimated,
                .StateDuration = state.IsFinite ? state.NextState.Delay : 0,
                .NextStateId = state.IsFinite ? state.NextState.StateId : 0});
  context.Add(std::move(states));
}

void InteractionTriggerAuthoring::StateTransition::Describe(engine::TypeBuilder<StateTransition>& t) {
  t.Field("FromStateId", &StateTransition::FromStateId);
  t.Field("ToStateId", &StateTransition::ToStateId);
}
void InteractionTriggerAuthoring::InteractionSettings::Describe(engine::TypeBuilder<InteractionSettings>& t) {
  t.Field("InteractionSide", &InteractionSettings::InteractionSide);
  t.Field("StateTransitions", &InteractionSettings::StateTransitions);
}
void InteractionTriggerAuthoring::Describe(engine::TypeBuilder<InteractionTriggerAuthoring>& t) {
  t.Base<Component>();
  t.Field("_interactionSettings", &InteractionTriggerAuthoring::_interactionSettings);
}

// Writes one trigger per transition and repeats the side in each: two settings with three
// transitions each give six triggers. The authored order is kept, as the lookup takes the first
// match.
void InteractionTriggerAuthoring::Convert(engine::ConvertContext& context) {
  DynamicList<InteractionTrigger> triggers;
  for (const InteractionSettings& settings : _interactionSettings)
    for (const StateTransition& transition : settings.StateTransitions)
      triggers.Add({transition.FromStateId, transition.ToStateId, settings.InteractionSide});
  context.Add(std::move(triggers));
}

// --- Systems

void InteractiveObjectStateApplySystem::Describe(engine::TypeBuilder<InteractiveObjectStateApplySystem>& t) {
  t.Base<engine::System>();
}
void InteractiveObjectStateApplySystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Client, engine::WorldKind::Server).Requires<net::GlobalGameTime>();
}
// An object without a list of states isn't matched, so its requests stay untouched.
void InteractiveObjectStateApplySystem::OnCreate() {
  _requests =
      NewQuery().All<InteractiveObjectSetStateRequest, InteractiveObject, DynamicList<InteractiveObjectStateList>>();
}

void InteractiveObjectStateApplySystem::OnUpdate() {
  const net::GameTime& time = GetWorld().Single<net::GlobalGameTime>()->Time;
  Each(_requests, [&](Entity entity) {
    // Takes a copy, because Apply removes the component and may add a new one while it still reads
    // the request.
    const auto request = *GetWorld().Get<InteractiveObjectSetStateRequest>(entity);
    // A request whose delay hasn't passed stays on the entity and is looked at again in the next
    // update.
    if (request.Delay <= 0 || time.DurationSinceTick(request.TickRequested) >= request.Delay) Apply(entity, request);
  });
}

void InteractiveObjectStateApplySystem::Apply(Entity entity, const InteractiveObjectSetStateRequest& request) {
  engine::World& world = GetWorld();
  auto& object = *world.Get<InteractiveObject>(entity);
  world.Remove<SceneObjectStateSent>(entity);
  if (request.StateId == 0) {  // the request stays, and holds the object in state 0 until another request comes
    object.CurrentStateId = 0;
    object.StateStartedTick = 0;
    // As the request stays, this branch runs again in later updates; the checks keep it from
    // giving the same commands each time.
    if (!world.Has<AnimatorExclude>(entity)) Commands().Add(entity, AnimatorExclude());
    if (world.Has<MotionUpdateEnabled>(entity)) Commands().Remove<MotionUpdateEnabled>(entity);
    return;
  }
  // Must come before the follow-up request is added below, or it would remove that one. It also
  // comes before the lookup, so a request for an unknown state is dropped and the object keeps its
  // state.
  world.Remove<InteractiveObjectSetStateRequest>(entity);
  const auto& states = *world.Get<DynamicList<InteractiveObjectStateList>>(entity);
  const int index = InteractiveObjectStateList::GetIndex(states, request.StateId);
  if (index == -1) return;
  const InteractiveObjectStateList state = states[index];
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  object.CurrentStateId = state.StateId;
  object.StateSyncTick = tick;
  // The start may lie before the moment of applying: a request with StateTickStared 90 that is
  // applied in tick 100 gives a start of 90 and a sync tick of 100. With 0, both are 100.
  object.StateStartedTick = request.StateTickStared != 0 ? request.StateTickStared : tick;
  object.IsDisabled = state.IsDisabled;
  SetAnimated(entity, state.IsAnimated);
  // The wait counts from the tick of applying. If state 1 lasts 3 and leads to state 2, the
  // request for 2 is added now and applied once a duration of 3 has passed.
  // PreventChangeStateAutomatically leaves the object in state 1.
  if (state.StateDuration > 0 && !request.PreventChangeStateAutomatically)
    world.Add(entity, InteractiveObjectSetStateRequest{
                          .StateId = state.NextStateId, .TickRequested = tick, .Delay = state.StateDuration});
}

// Keeps AnimatorExclude and MotionUpdateEnabled opposite: whichever is added, the other is
// removed. Without animation, MotionUpdateOnce is added as well, which the branch for state 0
// doesn't do.
void InteractiveObjectStateApplySystem::SetAnimated(Entity entity, bool isAnimated) {
  if (isAnimated) {
    Commands().Add(entity, MotionUpdateEnabled());
    Commands().Remove<AnimatorExclude>(entity);
  } else {
    Commands().Add(entity, MotionUpdateOnce());
    Commands().Add(entity, AnimatorExclude());
    Commands().Remove<MotionUpdateEnabled>(entity);
  }
}

void InteractionTriggerUpdateSystem::Describe(engine::TypeBuilder<InteractionTriggerUpdateSystem>& t) {
  t.Base<engine::System>();
}
void InteractionTriggerUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup")
      .On(engine::WorldKind::Client, engine::WorldKind::Server)
      .Requires<net::GlobalGameTime>();
}
void InteractionTriggerUpdateSystem::OnCreate() {
  _usedObjects = NewQuery().All<Interaction, InteractiveObject, DynamicList<InteractionTrigger>>();
}

void InteractionTriggerUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_usedObjects, [&](Entity object) {
    const Entity character = world.Get<Interaction>(object)->CharacterEntity;
    // The character may be gone or have no place in the world; then there is no side to work out,
    // and the object is left alone.
    if (!world.Has<engine::Position>(character)) return;
    const engine::Pose pose = PoseOf(world, object);
    const engine::Vec3 way = PoseOf(world, character).position - pose.position;
    // For an object at the origin that faces along z, a character at (0, 0, 2) is in front. One at
    // (2, 0, 0), exactly beside it, gives 0 and counts as behind.
    const InteractionSide side =
        Dot(way, engine::ForwardOf(pose.rotation)) > 0 ? InteractionSide::Front : InteractionSide::Back;
    const auto& triggers = *world.Get<DynamicList<InteractionTrigger>>(object);
    // The current state takes part in the choice, so transitions from 1 to 2 and from 2 to 1 let
    // the same object be switched back and forth.
    const int index =
        InteractionTrigger::GetIndex(triggers, world.Get<InteractiveObject>(object)->CurrentStateId, side);
    // No trigger for this state and side means that the use changes nothing.
    if (index == -1) return;
    // No delay is set here, and the start is given as the tick of use, so the state counts from
    // then even if the request is applied in a later tick.
    Commands().Add(object, InteractiveObjectSetStateRequest{
                               .StateId = triggers[index].ToStateId, .StateTickStared = tick, .TickRequested = tick});
  });
}

}  // namespace battle
