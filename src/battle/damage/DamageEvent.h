#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "items/damage/DamageData.h"

namespace battle {

// A hit on a character: an entity of its own for one tick, made by whatever hurts.
struct DamageEvent {
  engine::Entity Target;
  engine::Entity Assaulter;  // null for what nobody has done
  core::UniqueId AssaultingItemId;
  core::UniqueId CartridgeTemplateId;
  uint32_t RandomSeed = 0;
  uint32_t Tick = 0;
  int32_t BodyPartId = 0;  // -1: none
  float Distance = 0;      // metres
  items::DamageData DamageData;
  float MinHealthAmount = 0;  // that is left by damage that doesn't kill

  float DamageReduced = 0;  // what is left of it in the end

  // Wounds go on hurting: whose doing that is stays as it was.
  bool KeepExistingAssaulter() const { return DamageData.ImpactType == items::DamageImpactType::Wound; }
};

}  // namespace battle
