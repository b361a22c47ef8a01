#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"

namespace battle {

// Marks the entity of a weapon.
struct Weapon {};

// On a weapon.
struct WeaponInterpolatedState {
  uint32_t FireTick = 0;  // of the last shot
};

// On a character: the weapon in its hands, or null.
struct WeaponLink {
  engine::Entity Value;
};

}  // namespace battle
