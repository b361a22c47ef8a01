#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/damage/BodyPartState.h"
#include "items/damage/DamageData.h"

namespace battle {

// A hit on a character: an entity of its own for one tick, made by whatever hurts.
struct DamageEvent {
  engine::Entity Target;
  engine::Entity Assaulter;         // null for what nobody has done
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
  float MinHealthAmount = 0;            // that is left by damage that doesn't kill
  float ImpactPowerLeftPercentage = 0;  // 0 to 1: less after the projectile has passed through things
  bool IsHiddenForAssaulter = false;    // his client doesn't hear of it
  bool IsHiddenForTarget = false;
  bool IsPredicted = false;  // made by a client ahead of the server

  // --- What becomes of it

  bool ArmorHit = false;
  int32_t ArmorIndex = 0;  // among the target's armor; -1: the part itself can't be hurt
  float ImpactPowerReduced = 0;
  float DamageReduced = 0;       // what is left of it for the body
  uint32_t HitTickApplied = 0;   // the tick in which it hurt
  float HitDamageApplied = 0;    // and how much
  float ArmorDamageApplied = 0;  // what the armor took
  items::BodyPartStatus StatusApplied = items::BodyPartStatus::Normal;
  bool IsResistedByArmor = false;

  // Wounds go on hurting: whose doing that is stays as it was.
  bool KeepExistingAssaulter() const { return DamageData.ImpactType == items::DamageImpactType::Wound; }
};

}  // namespace battle
