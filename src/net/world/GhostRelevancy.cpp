/*
 * Updates two kinds of per-connection data on the server. One system rebuilds the set of hidden
 * replicas from the list on each connection, and drops entries that no longer name a replica. The
 * other copies the pose of the connection's target entity into its connection position. The lists
 * and positions live on the connection entities; the systems themselves keep only their queries.
 */
#include "net/world/GhostRelevancy.h"

#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/replication/Connection.h"
#include "engine/replication/Net.h"
#include "engine/replication/Relevancy.h"
#include "engine/replication/Replicas.h"
#include "engine/types/TypeBuilder.h"

namespace net {

using engine::Entity;

void GhostIrrelevantCollection::Describe(engine::TypeBuilder<GhostIrrelevantCollection>& t) {
  t.Field("GhostEntity", &GhostIrrelevantCollection::GhostEntity);
}

void GhostRelevancyUpdateSystem::Describe(engine::TypeBuilder<GhostRelevancyUpdateSystem>& t) {
  t.Base<engine::System>();
}
void GhostRelevancyUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("RelevancyGroup").On(engine::WorldKind::Server);
}

void GhostRelevancyUpdateSystem::OnCreate() {
  // A connection without a list doesn't match, so this system hides nothing from it.
  _connections = NewQuery().All<engine::NetworkId, engine::DynamicList<GhostIrrelevantCollection>>();
}

void GhostRelevancyUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  engine::Relevancy& relevancy = world.Net().GetRelevancy();
  // The set is built anew in each update, so taking a replica out of a list is enough to show it
  // again.
  relevancy.Clear();
  Each(_connections, [&](Entity connection) {
    const int32_t networkId = world.Get<engine::NetworkId>(connection)->value;
    auto& ghosts = *world.Get<engine::DynamicList<GhostIrrelevantCollection>>(connection);
    // Runs from the end because RemoveSwapBack fills the gap with the last entry, which has then
    // already been handled. With A, B and C, where B is gone: C is hidden, B is removed and C
    // moves to index 1, then A is hidden at index 0. An empty list ends the loop at once.
    for (int i = ghosts.Count(); i-- > 0;) {
      if (const auto* replica = world.Get<engine::Replica>(ghosts[i].GhostEntity))
        relevancy.Hide(networkId, replica->name.id);
      else
        ghosts.RemoveSwapBack(i);
    }
  });
}

void GhostConnectionPositionUpdateServerSystem::Describe(
    engine::TypeBuilder<GhostConnectionPositionUpdateServerSystem>& t) {
  t.Base<engine::System>();
}
void GhostConnectionPositionUpdateServerSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server);
}

void GhostConnectionPositionUpdateServerSystem::OnCreate() {
  _connections = NewQuery().All<engine::CommandTarget, engine::ConnectionPosition>();
}

void GhostConnectionPositionUpdateServerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_connections, [&](Entity connection) {
    const Entity character = world.Get<engine::CommandTarget>(connection)->entity;
    // Leaves only this call of the lambda, so the other connections are still updated. A
    // connection whose target has no position keeps the last one it was given.
    if (!world.Has<engine::Position>(character)) return;
    const engine::Pose pose = PoseOf(world, character);
    auto& position = *world.Get<engine::ConnectionPosition>(connection);
    position.position = pose.position;
    position.rotation = pose.rotation;
  });
}

}  // namespace net
