#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "items/damage/BodyPartState.h"

// What damage leaves behind.
namespace battle {

// On a character: the last hit that it took.
struct DamageLastHit {
  engine::Entity Assaulter;  // null for what nobody has done
  core::UniqueId AssaultingItemId;
  core::UniqueId CartridgeTemplateId;
  float Distance = 0;  // metres
  int32_t BodyPart = 0;
  uint32_t DamageTick = 0;
  uint32_t TrackableDamageLastTick = 0;  // until then, that tick included, a death is the assaulter's doing
};

// A part of a character's body is an entity of its own.
struct BodyPart {
  float Health = 0;
  items::BodyPartStatus Status = items::BodyPartStatus::Normal;
};
struct BodyPartOwner {
  engine::Entity Value;  // the character
};

}  // namespace battle
