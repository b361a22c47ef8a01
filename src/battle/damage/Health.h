#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"
#include "items/components/BodyComponents.h"
#include "items/damage/BodyPartState.h"

namespace engine {
class LayoutRegistry;
class World;
}  // namespace engine
namespace items {
class Equipment;
}

// How a character is, and what hurt it last: components of the character.
namespace battle {

// The sum of what its parts have. Clients get it, too.
struct HealthState {
  uint32_t DeathTick = 0;  // 0 while it is alive
  uint32_t LastDamageTick = 0;
  float Health = 100;
};

// The last hit that it took.
struct DamageLastHit {
  engine::Entity Assaulter;  // null for what nobody has done
  core::UniqueId AssaultingItemId;
  core::UniqueId CartridgeTemplateId;
  float Distance = 0;  // metres
  int32_t BodyPart = 0;
  uint32_t DamageTick = 0;
  uint32_t TrackableDamageLastTick = 0;  // until then a death is the assaulter's doing
  // Of this tick.
  bool DamageHandled = false;
  bool DeathTriggered = false;
};

// A part of its body. Clients get what the rules say so of, the rest is the server's.
struct BodyPart {
  // The head has one of two ids. With the second one it isn't among what keeps the character alive.
  static constexpr int32_t kSeparateHeadId = 6;

  int32_t Id = 0;                                             // clients, too
  items::BodyPartState State;                                 // clients, too
  items::BodyPartType Type = items::BodyPartType::Undefined;  // clients, too
  core::UniqueId ItemId;                                      // the item that it stands for
  uint32_t LastHitDisabledTick = 0;                           // when a hit disabled it; 0 while it works
  float ApplyDamageMultiplier = 1;
  float SpreadDamageMultiplier = 1;  // of what it passes on
  bool IsSpreadDamageReceiver = false;
  bool IsImmortal = false;
  items::OnDisabledEffect OnDisabledEffect = items::OnDisabledEffect::None;

  bool IsDisabled() const { return HasStatus(State.Status, items::BodyPartStatus::Disabled); }
};
using BodyPartsList = engine::DynamicList<BodyPart>;

// Whether the character has such parts, and each of them has any of the flags.
bool IsAllPartsHasStatus(const BodyPartsList& parts, items::BodyPartStatus anyOf, items::BodyPartType type);

void RegisterHealthLayouts(engine::LayoutRegistry& layouts);

// Gives a character the parts that its equipment has, and the health of them all. Without any it stays one piece.
void AddBodyParts(engine::World& world, engine::Entity character, const items::Equipment& equipment);

}  // namespace battle
