/*
 * Finds still items on the server by looking twice: an entity that matches the query at two looks
 * in a row, 60 ticks apart, is handed to DroppedItemBody::Rest. The set of seen entities is the
 * memory between the looks.
 */
#include "battle/rules/items/DroppedItemRestSystem.h"

#include "battle/rules/items/DroppedItemBody.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/world/InteractionColliderLink.h"
#include "engine/bridge/TransformCopy.h"
#include "engine/entity/AtRest.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/replication/Replicas.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;
using items::ItemSpawnOptions;

void DroppedItemRestSystem::Describe(engine::TypeBuilder<DroppedItemRestSystem>& t) {
  t.Base<engine::System>();
}
void DroppedItemRestSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server);
}

void DroppedItemRestSystem::OnCreate() {
  _items = NewQuery()
               .All<DroppedItem, engine::Replica, InteractionColliderLink>()
               .None<engine::AtRest, DroppedItemDynamicBody, engine::Parent, engine::CopyFromObject, net::PlayerId>();
}

void DroppedItemRestSystem::OnUpdate() {
  constexpr uint32_t kTicks = 60;
  engine::World& world = GetWorld();
  if (world.Tick() % kTicks != 0) return;
  // The set is rebuilt at every look, so an item that has missed one starts again. An item that
  // begins to match at tick 61 is noted at 120 and rests at 180; one from tick 119 rests at 180,
  // too.
  const std::unordered_set<Entity> before = std::exchange(_seen, {});
  Each(_items, [&](Entity entity) {
    // Items that stay on their owner move with it.
    if (HasAny(world.Get<DroppedItem>(entity)->SpawnOptions, ItemSpawnOptions::UseEquipmentVisual)) return;
    if (before.contains(entity))
      DroppedItemBody::Rest(world, entity);
    else
      _seen.insert(entity);
  });
}

}  // namespace battle
