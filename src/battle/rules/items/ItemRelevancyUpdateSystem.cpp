/*
 * Turns a one-time marker on dropped items into entries in the irrelevant list of each connection.
 * It runs on the server, ahead of the system that works on ghost relevancy, so that system finds
 * the new entries in the same update.
 */
#include "battle/rules/items/ItemRelevancyUpdateSystem.h"

#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "engine/entity/World.h"
#include "engine/replication/Connection.h"
#include "engine/replication/Replicas.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/GhostRelevancy.h"

namespace battle {

using engine::Entity;
using IrrelevantList = engine::DynamicList<net::GhostIrrelevantCollection>;

void ItemRelevancyUpdateSystem::Describe(engine::TypeBuilder<ItemRelevancyUpdateSystem>& t) {
  t.Base<engine::System>();
}
void ItemRelevancyUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("RelevancyGroup").Before("GhostRelevancyUpdateSystem").On(engine::WorldKind::Server);
}

void ItemRelevancyUpdateSystem::OnCreate() {
  _items = NewQuery().All<DroppedItem, engine::Replica, ItemGhostIrrelevant>();
  _connections = NewQuery().All<engine::NetworkId, IrrelevantList>();
}

void ItemRelevancyUpdateSystem::OnUpdate() {
  Each(_items, [this](Entity item) {
    // The marker goes at once, so an item is entered a single time per connection: with two
    // connections it gives two entries. Without connections it is used up all the same.
    GetWorld().Remove<ItemGhostIrrelevant>(item);
    Each(_connections, [&](Entity connection) { GetWorld().Get<IrrelevantList>(connection)->Add({item}); });
  });
}

}  // namespace battle
