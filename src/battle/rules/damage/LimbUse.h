#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"

namespace engine {
class World;
}

// How characters use their arms and legs. Hurt limbs cost health while they are used: servers take it, and clients show
// it at the same moments.
namespace battle {

// What has been counted already for one limb or one character.
struct LimbUse {
  uint32_t LastFireTick = 0;  // the last shot, blow or throw; 0: none yet
  bool IsJumped = false;

  // These functions are true once for each use. The first shot or blow is only noted.
  bool HasJumped(const engine::World& world, engine::Entity character);
  bool HasThrown(const engine::World& world, engine::Entity character);
  // How many projectiles have left the weapon in hand; -1: no shot, or no weapon of that kind.
  int32_t TakeShot(const engine::World& world, engine::Entity character, bool isMelee);

  static bool IsSprinting(const engine::World& world, engine::Entity character);
  static bool IsAimingDownSight(const engine::World& world, engine::Entity character);
  // The share of the highest speed; 0 while the character stands still.
  static float GetWalkIntensity(const engine::World& world, engine::Entity character);
};

}  // namespace battle
