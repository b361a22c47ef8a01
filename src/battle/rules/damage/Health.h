#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/base/Flags.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/components/BodyComponents.h"
#include "items/model/BodyPartState.h"
#include "items/model/DamageData.h"

namespace engine {
class LayoutRegistry;
class World;
}  // namespace engine
namespace items {
class Equipment;
}

// The health of a character, and the last damage to it: components of the character.
namespace battle {

// The sum of the health of all body parts. Sent to clients.
struct HealthState {
  uint32_t DeathTick = 0;  // 0 while the character is alive
  uint32_t LastDamageTick = 0;
  float Health = 100;
};

// The last hit that the character took, on servers. Wounds that go on hurting change only the fields marked below.
struct DamageLastHit {
  core::UniqueId AssaultingItemId;
  core::UniqueId CartridgeTemplateId;
  engine::Entity Assaulter;  // null for damage that no character has done
  engine::Entity HitBoxEntity;
  engine::Vec3 HitPosition;
  engine::Vec3 Direction;  // marked
  float Distance = 0;      // metres
  float ImpactPower = 0;   // of all hits of this tick
  int32_t BodyPart = 0;
  int32_t HitBoxType = 0;
  uint32_t RandomSeed = 0;  // marked
  uint32_t DamageTick = 0;  // marked: when the character last took damage
  uint32_t HitTick = 0;     // when the character was last hit
  items::DamageImpactType ImpactType = items::DamageImpactType::Undefined;
  uint32_t TrackableDamageLastTick = 0;  // until this tick the assaulter counts as the killer
  // The fields below are for this tick only, and all marked.
  float DamageAmountPerTick = 0;
  bool DamageHandled = false;
  bool DeathTriggered = false;
  bool IsPredicted = false;
  bool IsMeleeDamage = false;
};

// The joints at which a part can be cut off. Flags.
enum class BodyPartJointType : uint8_t { None = 0, ToBodyConnection = 1, ToMemberConnection = 2 };
void Describe(engine::TypeBuilder<BodyPartJointType>& t);
ENGINE_FLAGS(BodyPartJointType);

// A part of a character's body. Clients receive only Id, Type, State and DismemberedJointTypes.
struct BodyPart {
  // The head has one of two ids. A head with the second id isn't needed for the character to stay alive.
  static constexpr int32_t kHeadId = 5;
  static constexpr int32_t kSeparateHeadId = 6;
  static constexpr bool IsHead(int32_t id) { return id == kHeadId || id == kSeparateHeadId; }

  int32_t Id = 0;
  items::BodyPartType Type = items::BodyPartType::Undefined;
  items::BodyPartState State;
  BodyPartJointType DismemberedJointTypes = BodyPartJointType::None;

  core::UniqueId ItemId;           // the body part's item
  items::BodyPartState ItemState;  // as the item was last told; only later changes concern it
  uint32_t LastHitTick = 0;
  uint32_t LastHitDisabledTick = 0;  // when a hit disabled the part; 0 while the part works
  float LastHitDismemberChance = 0;
  float ApplyDamageMultiplier = 1;
  float SpreadDamageMultiplier = 1;  // factor for damage that the part passes on
  float LeakageDamageMultiplier = 1;
  float LeakageChanceMultiplier = 1;
  float JammedChanceMultiplier = 1;
  bool IsSpreadDamageReceiver = false;
  bool IsImmortal = false;
  bool IgnoreCriticalHits = false;
  items::OnDisabledEffect OnDisabledEffect = items::OnDisabledEffect::None;
  BodyPartJointType SupportedJointTypes = BodyPartJointType::None;

  bool Has(items::BodyPartStatus anyOf) const { return HasStatus(State.Status, anyOf); }
  bool IsDisabled() const { return Has(items::BodyPartStatus::Disabled); }
  bool CanBeDismembered() const { return SupportedJointTypes != BodyPartJointType::None; }
  bool IsDismembered() const { return DismemberedJointTypes != BodyPartJointType::None; }
};
using BodyPartsList = engine::DynamicList<BodyPart>;

// Whether the character has parts of the type, and each of them has one of the statuses in `anyOf`.
bool IsAllPartsHasStatus(const BodyPartsList& parts, items::BodyPartStatus anyOf, items::BodyPartType type);
// The health of a character whose parts are all sound.
float GetMaxHealth(const BodyPartsList& parts);
// Null when the list has no such part.
BodyPart* FindBodyPart(BodyPartsList& parts, int32_t id);

void RegisterHealthLayouts(engine::LayoutRegistry& layouts);

// Gives a character the body parts of its equipment, and the sum of their health. Without any parts, changes nothing.
void AddBodyParts(engine::World& world, engine::Entity character, const items::Equipment& equipment);

}  // namespace battle
