#pragma once

#include <vector>

#include "battle/rules/items/ItemSpawnSource.h"
#include "battle/rules/state/DroppedItem.h"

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

// Helpers for dropping items into the world.
namespace DroppedItemUtils {

// Requests a dropped item: at the spawn point that the event names, or where the item's old owner is, a character or a
// container in the world.
void RequestDroppedItemSpawn(engine::CommandBuffer& commandBuffer, const BattleSession& battleSession,
                             const items::SpawnItemEventArgs& eventArgs);

// Players choose between two worn items to swap with a dropped one. Of more, this keeps the last two: a pistol also
// fits the places of long weapons, which come before its own.
void KeepSwapChoices(std::vector<const items::Item*>& worn);

// Requests a dropped item that stays where it is on its owner: with UseEquipmentVisual. Returns the request.
engine::Entity RequestDroppedItemSpawn(engine::CommandBuffer& commandBuffer, const core::UniqueId& itemId,
                                       items::ItemSpawnOptions spawnOptions);

// Where the character wears the item: its figure has a place for that. Characters without a figure stand upright.
engine::Pose GetPlaceOnCharacter(const BattleSession& battleSession, int32_t playerId, const items::Item& item);

// An item flies off the character that wears or holds it. A stronger push makes the item faster. On servers, the
// character's equipment loses it. Returns the request; null when the character doesn't have the item.
engine::Entity ShootOff(engine::CommandBuffer& commandBuffer, const BattleSession& battleSession, int32_t playerId,
                        const items::Item& item, engine::Vec3 push);
engine::Entity ShootOffFrom(const engine::Pose& place, engine::CommandBuffer& commandBuffer,
                            const BattleSession& battleSession, int32_t playerId, const items::Item& item,
                            engine::Vec3 push, items::ItemSpawnOptions options);

// The same position, or if that is in the ground, one for things with these bounds to lie on it.
engine::Vec3 GetPositionAboveTheGround(const engine::CollisionWorld& collisions, engine::Vec3 position,
                                       const engine::Aabb& bounds);

// False, with a message in the log, when the entity lacks a position or a rotation.
bool TryGetSpawnPositionAndRotationFromEntity(const engine::World& world, engine::Entity entity,
                                              ItemSpawnConfiguration& configuration);

// Whether the item is in no container and no slot of an equipment: it lies in the world, or soon will.
bool IsLoose(const BattleSession& battleSession, const items::Item& item);

// Where the requested item will lie, or begin to fall.
engine::Vec3 GetPosition(const DroppedItemSpawnRequest& request, bool isFalling,
                         const engine::CollisionWorld& collisions);

// Turns a new entity into that dropped item. Players can't reach for it while it falls.
void CreateDroppedItem(engine::World& world, engine::Entity entity, const DroppedItem& item, engine::Vec3 position,
                       const engine::Quat& rotation, bool isInteractionEnabled);

}  // namespace DroppedItemUtils
}  // namespace battle
