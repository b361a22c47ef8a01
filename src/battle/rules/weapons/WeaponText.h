#pragma once

#include <string>

#include "engine/entity/Entity.h"

namespace engine {
class World;
}

namespace battle {

// What the player has to know of the firearm in his character's hands: its cartridges, its mode, and whether it is
// being reloaded. Empty without one.
std::string DescribeWeaponInHand(const engine::World& world, engine::Entity character);

}  // namespace battle
