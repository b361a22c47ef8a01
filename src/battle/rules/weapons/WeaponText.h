#pragma once

#include <string>

#include "engine/entity/Entity.h"

namespace engine {
class World;
}

namespace battle {

// Describes the firearm in the character's hands for the player: its cartridges, its fire mode, and whether it is being
// reloaded. Empty without a firearm.
std::string DescribeWeaponInHand(const engine::World& world, engine::Entity character);

}  // namespace battle
