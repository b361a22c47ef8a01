#pragma once

#include <cstdint>

#include "core/values/DataRecords.h"
#include "engine/base/Flags.h"
#include "engine/types/TypeInfo.h"

// The damage of a hit. Cartridges, weapons, zones and scripts have it.
namespace items {

enum class DamageImpactType : uint8_t {
  Undefined = 0,
  Projectile = 1,
  Explosion = 2,
  Wound = 3,
  Environment = 4,
  Fall = 5,
  Hit = 6,
  Radiation = 7
};
void Describe(engine::TypeBuilder<DamageImpactType>& t);

// Damage decreases with the distance, from the full value to a minimum.
struct DamageData {
  ENGINE_RECORD(DamageData)
  static constexpr float kImpactPowerMaxPercentage = 1.0f;
  static constexpr float kImpactPowerQuantization = 100;

  bool InstantKill = false;
  bool IsMeleeDamage = false;  // independent of the distance
  bool IsSpreadDamage = false;
  bool IsNotLethal = false;
  bool IgnoreBodyPartDamageResistance = false;
  bool IgnoreArmor = false;
  bool IgnoreItemUsageStatistics = false;
  float Damage = 0;  // to health
  float MinDamage = 0;
  float ArmorDamage = 0;  // to the armor's durability
  float MinArmorDamage = 0;
  float ArmorPenetratedDamage = 0;  // to health, through an armor
  float MinArmorPenetratedDamage = 0;
  int32_t ArmorPiercingClass = 0;
  int32_t DecreaseDamageStartDistance = 0;
  int32_t DecreaseDamageEndDistance = 0;
  bool DamageDecreaseSharedPercentage = false;  // unused, like the next field
  float MinimumDamagePercentage = 0;
  DamageImpactType ImpactType = DamageImpactType::Undefined;
  core::MinMaxRange ImpactPowerRange;                    // minimum at the greatest distance, maximum at the smallest
  core::MinMaxRange ImpactPowerDecreaseByDistanceRange;  // the distances between which the power decreases
};

// The actions that a character is able to do. Flags.
enum class CharacterAbilities : int32_t {
  None = 0,
  Walk = 1,
  Run = 2,
  Sprint = 4,
  Jump = 8,
  Crouch = 16,
  Stand = 32,
  AimDownSight = 64,
  Attack = 128
};
void Describe(engine::TypeBuilder<CharacterAbilities>& t);
ENGINE_FLAGS(CharacterAbilities);
constexpr void SetAbilities(CharacterAbilities& set, CharacterAbilities abilities, bool value) {
  set = value ? set | abilities : set & ~abilities;
}

struct KnockBackEffectSettingsData {
  ENGINE_RECORD(KnockBackEffectSettingsData)
  core::MinMaxRange VelocityRange;
  core::MinMaxRange DurationRange;
  core::MinMaxRange StopDurationRange;
};

struct StunEffectSettingsData {
  ENGINE_RECORD(StunEffectSettingsData)
  CharacterAbilities BlockedAbilities = CharacterAbilities::None;
  core::MinMaxRange DurationRange;
  bool IsRotationAllowed = false;
};

// The side effects of a hit, each with a switch. Chances are 0 to 1.
struct DamageEffectData {
  ENGINE_RECORD(DamageEffectData)
  bool EnableStaminaBurnEffect = false;
  float StaminaBurn = 0;
  float MinStaminaBurn = 0;
  bool EnableLeakageEffect = false;
  float LeakageChance = 0;
  bool EnableJammedEffect = false;
  float JammedChance = 0;
  bool EnableKillFromDismemberEffect = false;
  float KillFromDismemberChance = 0;
  core::MinMaxRange KillFromDismemberChanceFalloffByDistanceRange;
  bool EnableDismemberEffect = false;
  float DismemberChance = 0;
  core::MinMaxRange DismemberChanceFalloffByDistanceRange;
  bool EnableKnockBackEffect = false;
  KnockBackEffectSettingsData KnockBackEffectSettings;
  bool EnableStunEffect = false;
  StunEffectSettingsData StunEffectSettings;
};

}  // namespace items
