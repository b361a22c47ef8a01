#pragma once

#include <cstdint>

#include "battle/rules/projectiles/Projectile.h"

namespace engine {
class LayoutRegistry;
}

// Messages of the server to all clients about bullets.
namespace battle {

// The server has made a bullet.
struct ProjectileSpawnMessage {
  ProjectileId Id;
  engine::Vec3 Position;
  engine::Vec3 Direction;
  float Speed = 0;
  float Gravity = 0;
  float Zeroing = 0;
  float TrailStartDistance = 0;
  bool TrailZeroingClipping = false;
};

// A bullet has ended.
struct ProjectileHitMessage {
  ProjectileId Id;
  engine::Vec3 Position;
  engine::Vec3 Normal;
  int32_t Material = 0;
  uint32_t Tick = 0;
};

void RegisterProjectileLayouts(engine::LayoutRegistry& layouts);

}  // namespace battle
