#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/model/BodyPartState.h"
#include "items/model/DamageData.h"

namespace battle {

// A hit on a character. An entity of its own for one tick, made by everything that does damage.
struct DamageEvent {
  engine::Entity Target;
  engine::Entity Assaulter;         // null for damage that no character has done
  core::UniqueId AssaultingItemId;  // the weapon
  int32_t EffectDataId = 0;
  uint32_t RandomSeed = 0;
  uint32_t Tick = 0;
  int32_t BodyPartId = 0;  // -1: none
  int32_t HitBoxType = 0;
  engine::Entity HitBoxEntity;
  int32_t HitIndex = 0;       // among the hits of one projectile
  uint64_t ProjectileId = 0;  // as one number; 0: none
  int32_t CartridgeType = 0;
  core::UniqueId CartridgeTemplateId;
  float Distance = 0;      // metres
  engine::Vec3 Direction;  // of length 1, or 0
  engine::Vec3 HitPosition;
  engine::Vec3 HitNormal;
  int32_t HitMaterial = 0;
  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
  float MinHealthAmount = 0;            // the health that damage of this kind always leaves
  float ImpactPowerLeftPercentage = 0;  // 0 to 1: less after the projectile has pierced obstacles
  bool IsHiddenForAssaulter = false;    // the assaulter's client doesn't hear of the hit
  bool IsHiddenForTarget = false;
  bool IsPredicted = false;  // made by a client ahead of the server

  // --- The result of the hit

  bool ArmorHit = false;
  int32_t ArmorIndex = 0;  // among the target's armor; -1: the part itself can't be hurt
  float ImpactPowerReduced = 0;
  float DamageReduced = 0;       // the damage that is left for the body
  uint32_t HitTickApplied = 0;   // the tick in which the hit did damage
  float HitDamageApplied = 0;    // the damage in that tick
  float ArmorDamageApplied = 0;  // the damage that the armor took
  items::BodyPartStatus StatusApplied = items::BodyPartStatus::Normal;
  bool IsResistedByArmor = false;
};

}  // namespace battle
