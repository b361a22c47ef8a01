/*
 * Gives a character and the weapons it carries to one network owner, by way of a command buffer.
 */
#include "battle/character/CharacterRequests.h"

#include "engine/entity/CommandBuffer.h"
#include "engine/entity/World.h"
#include "engine/replication/Replicas.h"

namespace battle {

void SetCharacterOwner(engine::CommandBuffer& commands, engine::World& world, engine::Entity character,
                       int32_t networkId) {
  const engine::ReplicaOwner owner{networkId};
  commands.Add(character, owner);
  // Weapons are entities of their own and need the owner too. Empty slots are skipped, and a
  // character may lack the list.
  if (const auto* weapons = world.Get<engine::DynamicList<CharacterWeapon>>(character))
    for (const CharacterWeapon& weapon : *weapons)
      if (weapon.Weapon) commands.Add(weapon.Weapon, owner);
}

}  // namespace battle
