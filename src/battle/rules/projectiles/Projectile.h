#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/model/DamageData.h"

// Bullets are entities that each world makes and moves by itself; only their ProjectileId is the same in all worlds.
namespace battle {

// Identifies a bullet in every world and in messages. Fits into a single number of 64 bits.
struct ProjectileId {
  uint32_t Tick = 0;  // of the shot
  int16_t OwnerId = 0;
  uint8_t RequestIndex = 0;  // within the shot
  uint8_t DataId = 0;

  ProjectileId() = default;
  // Numbers that are too large keep their low bits.
  ProjectileId(int32_t dataId, uint8_t requestIndex, int32_t ownerId, uint32_t tick)
      : Tick(tick),
        OwnerId(static_cast<int16_t>(ownerId)),
        RequestIndex(requestIndex),
        DataId(static_cast<uint8_t>(dataId)) {}
  explicit ProjectileId(uint64_t value)
      : Tick(static_cast<uint32_t>(value)),
        OwnerId(static_cast<int16_t>(value >> 32)),
        RequestIndex(static_cast<uint8_t>(value >> 48)),
        DataId(static_cast<uint8_t>(value >> 56)) {}

  uint64_t AsValue() const {
    return Tick | static_cast<uint64_t>(static_cast<uint16_t>(OwnerId)) << 32 |
           static_cast<uint64_t>(RequestIndex) << 48 | static_cast<uint64_t>(DataId) << 56;
  }
  bool operator==(const ProjectileId&) const = default;
};

// An entity of its own for one tick. Record it in BeginProjectileProcessEntityCommandBufferSystem. Made by weapons and,
// on clients, for the bullets of other players (without weapon, cartridge and damage).
struct ProjectileSpawnRequest {
  int32_t DataId = 0;
  engine::Entity Owner;      // the shooter; null: unknown
  int32_t OwnerId = 0;       // the shooter's player id
  core::UniqueId SpawnerId;  // the weapon's item
  engine::Vec3 Position;
  engine::Vec3 Direction;  // of any length
  float Speed = 0;
  float Gravity = 0;
  float Zeroing = 0;  // metres that the bullet flies straight
  float MaterialPiercingPower = 0;
  float TrailStartDistance = 0;
  bool TrailZeroingClipping = false;
  uint32_t CollidesWith = 0;
  uint32_t RandomSeed = 0;
  uint32_t Tick = 0;
  core::UniqueId CartridgeTemplateId;
  int32_t CartridgeType = 0;
  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
  uint8_t RequestIndex = 0;
  bool Predicted = false;  // shot by this world itself
};

}  // namespace battle
