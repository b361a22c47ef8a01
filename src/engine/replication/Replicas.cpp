/*
 * Keeps the list of replica templates and makes instances of them. AddTemplate gathers the layouts
 * of a template's components into one row layout and gives the template its index, which the
 * instances carry in their settings. The functions that instantiate differ in the components they
 * add or remove afterwards, and these decide whether the copy becomes a replica, stays local or
 * waits as a predicted spawn.
 */
#include "engine/replication/Replicas.h"

#include "engine/base/Error.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/entity/World.h"
#include "engine/replication/EntityRows.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Net.h"
#include "engine/replication/ServerNet.h"
#include "engine/replication/TableHash.h"

namespace engine {

Replicas::Replicas(World& world, LayoutRegistry& layouts) : _world(world), _layouts(layouts) {}
Replicas::~Replicas() = default;

void Replicas::AddTemplate(Entity entity) {
  ReplicaSettings* settings = _world.Get<ReplicaSettings>(entity);
  if (!settings || !_world.Has<IsTemplate>(entity)) throw Argument("no template of a replica", "entity");
  // Added before the layouts are gathered, so that a layout for the owner finds its component.
  if (!_world.Has<ReplicaOwner>(entity)) _world.Add(entity, ReplicaOwner());
  settings->type = static_cast<int32_t>(_templates.size());

  ReplicaTemplate type{.entity = entity, .settings = *settings};
  TableHash hash;
  hash.Add(settings->name);
  hash.Add(settings->mode);
  // Member 0 is the root, so the loop runs up to and including the number of linked entities. A
  // link back to the root is skipped, as its components are already in. Order counts: it sets both
  // the order of the row's parts and the hash by which a client finds its own template.
  for (int member = 0; member <= LinkedCount(_world, entity); ++member)
    for (const ComponentLayout* layout : _layouts.Select(settings->variants)) {
      const Entity at = MemberOf(_world, entity, member);
      if (!layout->Find(_world, at) || (member > 0 && (at == entity || !layout->OnMembers()))) continue;
      type.layout.Add(*layout, member);
      hash.Add(member);
      hash.Add(layout->Hash());
    }
  type.hash = hash.Result();
  _templates.push_back(std::move(type));
}

Entity Replicas::Copy(Entity instanceOf) {
  const ReplicaSettings* settings = _world.Get<ReplicaSettings>(instanceOf);
  // The type stays at -1 until AddTemplate has listed the template.
  if (!settings || settings->type < 0) throw Argument("no listed template", "instanceOf");
  return _world.Instantiate(instanceOf);
}

Entity Replicas::Instantiate(Entity instanceOf) {
  const Entity entity = Copy(instanceOf);
  if (ServerNet* server = _world.Net().Server()) server->Sender().Adopt(entity, _world.Tick());
  return entity;
}

Entity Replicas::InstantiateLocal(Entity instanceOf) {
  const Entity entity = Copy(instanceOf);
  // Without the settings, the copy is no longer an instance that a server would turn into a
  // replica.
  _world.Remove<ReplicaSettings>(entity);
  return entity;
}

Entity Replicas::InstantiatePredicted(Entity instanceOf) {
  if (_world.IsServer()) return Instantiate(instanceOf);
  const Entity entity = Copy(instanceOf);
  const uint32_t tick = _world.Net().PredictingTick();
  _world.Add(entity, Predicted{tick});
  _world.Add(entity, PredictedSpawn{tick});
  return entity;
}

Entity Replicas::InstantiatePredicted(CommandBuffer& commands, Entity instanceOf) {
  const Entity entity = commands.Instantiate(instanceOf);
  if (_world.IsServer()) return entity;
  // The tick is taken now and not when the buffer is played, so the spawn counts from the tick
  // that asked for it.
  const uint32_t tick = _world.Net().PredictingTick();
  commands.Add(entity, Predicted{tick});
  commands.Add(entity, PredictedSpawn{tick});
  return entity;
}

}  // namespace engine
