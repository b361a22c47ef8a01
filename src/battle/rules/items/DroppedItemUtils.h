#pragma once

#include "battle/rules/items/DroppedItem.h"
#include "battle/rules/items/ItemSpawnSource.h"

namespace engine {
class CommandBuffer;
class CollisionWorld;
class World;
}  // namespace engine
namespace items {
class Item;
class SpawnItemEventArgs;
}  // namespace items

namespace battle {

class BattleSession;

// How items come into the world.
namespace DroppedItemUtils {

// Has the item of the event appear, at the spawn point that it names, or out of what has held it: a character, or a
// container in the world.
void RequestDroppedItemSpawn(engine::CommandBuffer& commandBuffer, const BattleSession& battleSession,
                             const items::SpawnItemEventArgs& eventArgs);

// Servers: has something that a player wears or holds fly off his character, the faster the harder it is pushed.
void ShootOff(engine::CommandBuffer& commandBuffer, const BattleSession& battleSession, int32_t playerId,
              const items::Item& item, engine::Vec3 push);

// False, and logged, when the entity has no place, or only half of one.
bool TryGetSpawnPositionAndRotationFromEntity(const engine::World& world, engine::Entity entity,
                                              ItemSpawnConfiguration& configuration);

// Whether it is in no container and no slot of a loadout: it then lies in the world, or soon will.
bool IsLoose(const BattleSession& battleSession, const items::Item& item);

// Where the item of a request comes to lie, or begins to fall.
engine::Vec3 GetPosition(const DroppedItemSpawnRequest& request, bool isFalling,
                         const engine::CollisionWorld& collisions);

// Makes a new entity that dropped item. Players can't reach for it while it falls.
void CreateDroppedItem(engine::World& world, engine::Entity entity, const DroppedItem& item, engine::Vec3 position,
                       const engine::Quat& rotation, bool isInteractionEnabled);

}  // namespace DroppedItemUtils
}  // namespace battle
