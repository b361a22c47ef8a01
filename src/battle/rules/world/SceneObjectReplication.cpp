/*
 * Carries the state of interactive scene objects from the server to the clients through ghost
 * entities. The server makes a ghost from the template for each networked object and gives it the
 * object's id, by which clients pair their own object with it. After that the server copies state
 * changes to the ghost, and the client compares them with its local state, which may run ahead.
 * The template singleton has to be set before the server can create ghosts.
 */
#include "battle/rules/world/SceneObjectReplication.h"

#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/InteractiveObjectStates.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/AtRest.h"
#include "engine/entity/World.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;

namespace {

// Null until RegisterConfigVars has run. Reconcile dereferences it, so registration has to come
// before the client's updates.
core::ConfigVar* _predictionTolerance;

// Singleton: the template for the replicas of scene objects.
struct SceneObjectGhostTemplate {
  Entity Value;
};

}  // namespace

void RegisterSceneObjectLayouts(engine::LayoutRegistry& layouts) {
  layouts.Component<SceneObjectGhost>("SceneObjectGhost").Field("SceneObjectId", &SceneObjectGhost::SceneObjectId);
  layouts.Component<SceneObjectState>("SceneObjectState")
      .Field("StateId", &SceneObjectState::StateId)
      .Field("TickStarted", &SceneObjectState::TickStarted);
}

void AddSceneObjectGhostTemplate(engine::World& world) {
  const Entity ghost = world.Create(engine::IsTemplate(), SceneObjectGhost(), SceneObjectState(),
                                    engine::ReplicaSettings{.name = "SceneObjectGhost"});
  world.Net().GetReplicas().AddTemplate(ghost);
  world.SetSingle(SceneObjectGhostTemplate{ghost});
}

// --- Links between scene objects and replicas

void SceneObjectInitializationServerSystem::Describe(engine::TypeBuilder<SceneObjectInitializationServerSystem>& t) {
  t.Base<engine::System>();
}
void SceneObjectInitializationServerSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Server).Requires<SceneObjectGhostTemplate>();
}
void SceneObjectInitializationServerSystem::OnCreate() {
  // The link takes an object out of this query, so it gets one ghost and not another on each
  // update.
  _unpairedObjects = NewQuery().All<SceneObject, SceneObjectNetworkTag>().None<SceneObjectGhostLink>();
}

void SceneObjectInitializationServerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_unpairedObjects, [&](Entity object) {
    const Entity ghost = world.Instantiate(world.Single<SceneObjectGhostTemplate>()->Value);
    // The template has only a default id. Without this one, no client could tell which object the
    // ghost belongs to.
    world.Get<SceneObjectGhost>(ghost)->SceneObjectId = world.Get<SceneObject>(object)->Id;
    world.Add(object, SceneObjectGhostLink{ghost});
  });
}

void SceneObjectInitializationClientSystem::Describe(engine::TypeBuilder<SceneObjectInitializationClientSystem>& t) {
  t.Base<engine::System>();
}
void SceneObjectInitializationClientSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Client);
}
void SceneObjectInitializationClientSystem::OnCreate() {
  _unpairedObjects = NewQuery().All<SceneObject, SceneObjectNetworkTag>().None<SceneObjectGhostLink>();
  _pairedObjects = NewQuery().All<SceneObjectGhostLink>();
  _ghosts = NewQuery().All<SceneObjectGhost>();
}

void SceneObjectInitializationClientSystem::OnUpdate() {
  engine::World& world = GetWorld();
  // Dead links go first, so that an object whose ghost was replaced can be paired again by the
  // pass below.
  Each(_pairedObjects, [&](Entity object) {
    if (!world.Exists(world.Get<SceneObjectGhostLink>(object)->GhostEntity)) world.Remove<SceneObjectGhostLink>(object);
  });
  // Compares each unpaired object with the ghosts until one fits: 50 objects and 200 ghosts take
  // up to 10,000 comparisons. An object without a match stays unpaired and is tried again on the
  // next update.
  Each(_unpairedObjects, [&](Entity object) {
    for (const Entity ghost : _ghosts.ToList())
      if (world.Get<SceneObjectGhost>(ghost)->SceneObjectId == world.Get<SceneObject>(object)->Id) {
        world.Add(object, SceneObjectGhostLink{ghost});
        return;
      }
  });
}

// --- Replicated states

void SceneObjectUpdateServerSystem::Describe(engine::TypeBuilder<SceneObjectUpdateServerSystem>& t) {
  t.Base<engine::System>();
}
void SceneObjectUpdateServerSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server);
}
void SceneObjectUpdateServerSystem::OnCreate() {
  _objects = NewQuery().All<SceneObjectGhostLink, InteractiveObject>().None<SceneObjectStateSent>();
}

// A change takes two updates. If an object enters state 2 at tick 500, the first wakes the ghost
// and writes {2, 500}. The next finds both equal, puts the ghost to rest and tags the object,
// which then leaves the query. Another change in between just repeats the first step.
void SceneObjectUpdateServerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_objects, [&](Entity entity) {
    const auto& object = *world.Get<InteractiveObject>(entity);
    const Entity ghost = world.Get<SceneObjectGhostLink>(entity)->GhostEntity;
    auto* state = world.Get<SceneObjectState>(ghost);
    // The object isn't tagged, so it is tried again on the next update.
    if (!state) return;
    if (state->StateId == object.CurrentStateId && state->TickStarted == object.StateStartedTick) {
      world.Add(ghost, engine::AtRest());
      world.Add(entity, SceneObjectStateSent());
      return;
    }
    world.Remove<engine::AtRest>(ghost);
    *state = {object.CurrentStateId, object.StateStartedTick};
  });
}

void SceneObjectUpdateClientSystem::Describe(engine::TypeBuilder<SceneObjectUpdateClientSystem>& t) {
  t.Base<engine::System>();
}
void SceneObjectUpdateClientSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client).Requires<net::GlobalGameTime>();
}

void SceneObjectUpdateClientSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_predictionTolerance, {"game.scene_object_prediction_tolerance", "16",
                                                "Set amount of ticks the game waits for confirmation from server"});
}

void SceneObjectUpdateClientSystem::OnCreate() {
  _objects = NewQuery().All<SceneObjectGhostLink, InteractiveObject>();
}

void SceneObjectUpdateClientSystem::OnUpdate() {
  Each(_objects, [this](Entity entity) { Reconcile(entity); });
}

// Keeps a local state that may still be confirmed, and otherwise asks for the server's. Take a
// tolerance of 16, a server start at tick 100 and a local start at 130: the local state stays
// until InterpolationTick passes 146, and then the request is added, as 130 is more than 16 ticks
// after 100.
void SceneObjectUpdateClientSystem::Reconcile(Entity entity) {
  engine::World& world = GetWorld();
  const auto* state = world.Get<SceneObjectState>(world.Get<SceneObjectGhostLink>(entity)->GhostEntity);
  if (!state) return;
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  auto& object = *world.Get<InteractiveObject>(entity);
  const uint32_t started = object.StateStartedTick;
  if (started < state->TickStarted) {
    // Both sides are in the same state, so only the start tick is taken over and the state isn't
    // requested again.
    if (object.CurrentStateId == state->StateId) {
      object.StateStartedTick = state->TickStarted;
      object.StateSyncTick = time.Tick;
      return;
    }
  } else {
    // A negative setting turns into a huge unsigned number, and then this branch never gives up
    // the local state.
    const auto tolerance = static_cast<uint32_t>(_predictionTolerance->IntValue());
    // Ticks are unsigned. The first comparison keeps the subtraction from wrapping around when the
    // local start lies ahead of InterpolationTick.
    const bool isWaiting = time.InterpolationTick <= started || time.InterpolationTick - started <= tolerance;
    // In this branch started is at least TickStarted, so the difference can't wrap. A small one
    // counts as agreement.
    if (isWaiting || started - state->TickStarted <= tolerance) return;
  }
  world.Add(entity, InteractiveObjectSetStateRequest{.StateId = state->StateId,
                                                     .StateTickStared = state->TickStarted,
                                                     .PreventChangeStateAutomatically = true});
}

}  // namespace battle
