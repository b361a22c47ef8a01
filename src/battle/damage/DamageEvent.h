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
  int32_t EffectDataId = 0;
  uint32_t RandomSeed = 0;
  uint32_t Tick = 0;
  items::DamageData DamageData;
};

}  // namespace battle
