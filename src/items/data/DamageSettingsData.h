/*
 * Holds the damage part of the gameplay constants as plain records, gathered in
 * DamageSettingsData. The records start from zeros, empty lists and switched-off flags, and get
 * their values through the fields that each one describes to the engine. Only FallingDamageData
 * adds behaviour: it turns the height of a fall into one entry of its own list, so the order of
 * that list is part of its contract.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "core/values/DataRecords.h"
#include "engine/types/TypeInfo.h"
#include "items/model/DamageData.h"

// The part of the gameplay constants for damage. Times are in seconds.
namespace items {

struct ArmorPenetrationChanceForCartridgeType {
  // The macro has to declare Describe, as the .cpp file defines it as a member and the struct
  // declares it nowhere else. A new record needs both the macro and that definition.
  ENGINE_RECORD(ArmorPenetrationChanceForCartridgeType)
  int32_t CartridgeType = 0;
  // Empty by default, so check the size before indexing.
  std::vector<float> PenetrationChance;
};

struct PenetratedDamageForCartridgeType {
  ENGINE_RECORD(PenetratedDamageForCartridgeType)
  int32_t CartridgeType = 0;
  std::vector<float> PenetratedDamageReduction;
};

// The damage from using a jammed arm or leg.
struct JammedStatusDamageData {
  ENGINE_RECORD(JammedStatusDamageData)
  DamageData RegularSprintDamage;
  DamageData RegularAdsDamage;
  DamageData InstantJumpDamage;
  DamageData InstantThrowActionDamage;
  DamageData InstantMeleeAttackDamage;
  // Multipliers start at 0, not 1: a product with one that was left unset is 0, not the plain
  // damage.
  float RegularDamageSummaryMultiplier = 0;
  float RegularDamageApplyPeriod = 0;
  float OverweightJumpDamageMultiplier = 0;
  float OverweightSprintDamageMultiplier = 0;
  // Off by default, so a section without data doesn't count as enabled.
  bool Enabled = false;
};

// The damage from using a disabled body part.
struct DisabledStatusDamageData {
  ENGINE_RECORD(DisabledStatusDamageData)
  DamageData RegularWalkDamage;
  DamageData RegularSprintDamage;
  DamageData RegularAdsDamage;
  DamageData InstantJumpDamage;
  DamageData InstantShotDamage;
  DamageData InstantThrowActionDamage;
  DamageData InstantMeleeAttackDamage;
  float RegularDamageSummaryMultiplier = 0;
  float RegularDamageApplyPeriod = 0;
  float InstantShotDamageSummaryMultiplier = 0;
  float OverweightJumpDamageMultiplier = 0;
  float OverweightWalkDamageMultiplier = 0;
  float OverweightSprintDamageMultiplier = 0;
  bool Enabled = false;
};

struct LeakageStatusDamageData {
  ENGINE_RECORD(LeakageStatusDamageData)
  DamageData RegularDamage;
  float RegularDamageApplyPeriod = 0;
  float MinHealth = 0;
  // The struct keeps both minimums whatever this flag says, and doesn't convert one into the
  // other.
  bool UseMinHealthPercentage = false;
  float MinHealthPercentage = 0;
  bool Enabled = false;
};

struct FallingDamageData {
  ENGINE_RECORD(FallingDamageData)

  struct FallingDamage {
    ENGINE_RECORD(FallingDamage)
    std::vector<int32_t> BodyPartId;
    // The qualifier keeps the type apart from the member of the same name, which hides it in the
    // rest of the struct.
    items::DamageData DamageData;
    DamageEffectData DamageEffect;
    core::MinMaxRange FallingHeightRange;
    core::MinMaxRange JammedChanceMultiplierRange;
  };

  // The order matters beyond the top range: with 4-8 stored before 2-4, a fall of 9 would pass 8
  // and end on the weaker 2-4 entry.
  std::vector<FallingDamage> FallingDamageFromHeight;  // from low to high

  // The settings for the highest fall that `fallingHeight` reaches; null for a fall without damage.
  const FallingDamage* GetFallingDamageSettingsByHeight(float fallingHeight) const;
};

struct DamageSettingsData {
  ENGINE_RECORD(DamageSettingsData)
  float DisableDeathAnimationImpactPower = 0;
  // A type can stand both here and in ForceDeathAnimationImpactTypes; the record sets no
  // precedence between the two lists.
  std::vector<DamageImpactType> DisableDeathAnimationImpactTypes;
  std::vector<DamageImpactType> ForceDeathAnimationImpactTypes;
  int32_t RightArmBodyPartId = 0;
  float StatusDamageFxDisplayPeriod = 0;
  float LastHitKillTrackingDuration = 0;
  float HitAnimationCooldownDuration = 0;
  std::vector<ArmorPenetrationChanceForCartridgeType> ArmorPenetrationChanceForCartridgeTypes;
  std::vector<PenetratedDamageForCartridgeType> PenetratedDamageReductionForCartridgeTypes;
  JammedStatusDamageData JammedSettings;
  DisabledStatusDamageData DisabledSettings;
  LeakageStatusDamageData LeakageSettings;
  FallingDamageData FallingDamageSettings;
};

}  // namespace items
