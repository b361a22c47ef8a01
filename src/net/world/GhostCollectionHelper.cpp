/*
 * Searches the template list of a ghost collection by component type or by network prototype id.
 * Both lookups hand a test to the shared Find, which walks the list in order and stops at the
 * first match. Each then logs its own error when nothing was found, so Find itself stays silent.
 */
#include "net/world/GhostCollectionHelper.h"

#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace net {

void GhostSpawnerBuffer::Describe(engine::TypeBuilder<GhostSpawnerBuffer>& t) {
  t.Field("Value", &GhostSpawnerBuffer::Value);
}
void NetworkPrototype::Describe(engine::TypeBuilder<NetworkPrototype>& t) {
  t.Field("Id", &NetworkPrototype::Id);
}

namespace GhostCollectionHelper {

namespace {

const engine::Logger kLog = engine::Logger::Get("GhostCollectionHelper");

template <class Test>
engine::Entity Find(engine::World& world, engine::Entity ghostCollection, Test test) {
  const auto* prototypes = world.Get<engine::DynamicList<GhostSpawnerBuffer>>(ghostCollection);
  // A collection entity without a list is treated like one with an empty list: the result is the
  // null entity.
  if (prototypes)
    for (const GhostSpawnerBuffer& prototype : *prototypes)
      if (test(prototype.Value)) return prototype.Value;
  return {};
}

}  // namespace

engine::Entity GetPrototype(engine::World& world, engine::Entity ghostCollection,
                            const engine::ComponentType& component) {
  const engine::Entity found = Find(world, ghostCollection, [&](engine::Entity prototype) {
    // Only the presence of the component counts, not its value. The type is given at run time,
    // which lets the template overload in the header share this code.
    return world.Entities().Find(prototype, component) != nullptr;
  });
  if (!found) kLog.Error("Can't find ghost with component {ComponentName}", component.Name());
  return found;
}

engine::Entity GetPrototypeByNetworkPrototypeId(engine::World& world, engine::Entity ghostCollection,
                                                int32_t networkPrototypeId) {
  const engine::Entity found = Find(world, ghostCollection, [&](engine::Entity prototype) {
    const auto* id = world.Get<NetworkPrototype>(prototype);
    // Templates without a NetworkPrototype are passed over before the id is read. If the list
    // holds the ids 3, none, 7 and 7, a search for 7 returns the third template.
    return id && id->Id == networkPrototypeId;
  });
  if (!found)
    kLog.Error("Can't find ghost with component {ComponentName} (Id={Id})", "NetworkPrototype", networkPrototypeId);
  return found;
}

}  // namespace GhostCollectionHelper
}  // namespace net
