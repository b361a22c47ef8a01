/*
 * Gives a character and its listed weapons the same owner, through commands that take effect when
 * the buffer is played back.
 */
#include "battle/rules/state/CharacterRequests.h"

#include "battle/rules/state/WeaponState.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/World.h"
#include "engine/replication/Replicas.h"

namespace battle {

void SetCharacterOwner(engine::CommandBuffer& commands, engine::World& world, engine::Entity character,
                       int32_t networkId) {
  const engine::ReplicaOwner owner{networkId};
  commands.Add(character, owner);
  // A character without a weapons list is allowed; then only the character gets the owner.
  if (const auto* weapons = world.Get<WeaponsList>(character))
    for (const WeaponEntry& weapon : *weapons) commands.Add(weapon.Entity, owner);
}

}  // namespace battle
