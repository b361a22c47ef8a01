/*
 * Registers the fields of the damage records with the engine's type builder, and picks the
 * settings for a fall by its height. Each Describe pairs a string with a member pointer; a record
 * that holds other records, such as DamageSettingsData, names them as single fields, and their own
 * Describe methods list what is inside. The one method with logic,
 * GetFallingDamageSettingsByHeight, reads FallingDamageFromHeight and counts on its order from low
 * to high. It neither sorts nor checks that list.
 */
#include "items/data/DamageSettingsData.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// The scan moves its choice to a later entry once the fall has reached the Min of that entry and
// passed the Max of the present choice. With ranges 2-4, 4-8 and 10-15, a fall of 5 takes the
// first entry and then the second, as 5 > 4. A fall of 9 lies in the gap and keeps the second. A
// fall of 40 ends on the third, and a fall of 1 gives null.
const FallingDamageData::FallingDamage* FallingDamageData::GetFallingDamageSettingsByHeight(float fallingHeight) const {
  // Stays null for an empty list and for a fall below every Min, so callers must test the result
  // before they use it.
  const FallingDamage* choice = nullptr;
  // The loop variable has to be a reference: its address is kept, and the address of a copy would
  // dangle after the iteration.
  for (const FallingDamage& damage : FallingDamageFromHeight)
    if (fallingHeight >= damage.FallingHeightRange.Min && (!choice || fallingHeight > choice->FallingHeightRange.Max))
      choice = &damage;
  // Points into FallingDamageFromHeight, so it is valid only while that vector is neither changed
  // nor destroyed. A border shared by two ranges belongs to the lower one: with 2-4 and 4-8, a
  // fall of exactly 4 keeps the first, because 4 > 4 is false.
  return choice;
}

// The strings are plain literals that the compiler doesn't compare with the member names. Renaming
// a member leaves its registered name as it was, and a new member stays unknown to the builder
// until it gets a line of its own.
void ArmorPenetrationChanceForCartridgeType::Describe(engine::TypeBuilder<ArmorPenetrationChanceForCartridgeType>& t) {
  t.Field("CartridgeType", &ArmorPenetrationChanceForCartridgeType::CartridgeType);
  t.Field("PenetrationChance", &ArmorPenetrationChanceForCartridgeType::PenetrationChance);
}

void PenetratedDamageForCartridgeType::Describe(engine::TypeBuilder<PenetratedDamageForCartridgeType>& t) {
  t.Field("CartridgeType", &PenetratedDamageForCartridgeType::CartridgeType);
  t.Field("PenetratedDamageReduction", &PenetratedDamageForCartridgeType::PenetratedDamageReduction);
}

void JammedStatusDamageData::Describe(engine::TypeBuilder<JammedStatusDamageData>& t) {
  t.Field("RegularSprintDamage", &JammedStatusDamageData::RegularSprintDamage);
  t.Field("RegularAdsDamage", &JammedStatusDamageData::RegularAdsDamage);
  t.Field("InstantJumpDamage", &JammedStatusDamageData::InstantJumpDamage);
  t.Field("InstantThrowActionDamage", &JammedStatusDamageData::InstantThrowActionDamage);
  t.Field("InstantMeleeAttackDamage", &JammedStatusDamageData::InstantMeleeAttackDamage);
  t.Field("RegularDamageSummaryMultiplier", &JammedStatusDamageData::RegularDamageSummaryMultiplier);
  t.Field("RegularDamageApplyPeriod", &JammedStatusDamageData::RegularDamageApplyPeriod);
  t.Field("OverweightJumpDamageMultiplier", &JammedStatusDamageData::OverweightJumpDamageMultiplier);
  t.Field("OverweightSprintDamageMultiplier", &JammedStatusDamageData::OverweightSprintDamageMultiplier);
  t.Field("Enabled", &JammedStatusDamageData::Enabled);
}

// Holds the fields of the jammed record plus four for walking and shooting. The two records share
// no base, so a field meant for both has to be declared and registered twice.
void DisabledStatusDamageData::Describe(engine::TypeBuilder<DisabledStatusDamageData>& t) {
  t.Field("RegularWalkDamage", &DisabledStatusDamageData::RegularWalkDamage);
  t.Field("RegularSprintDamage", &DisabledStatusDamageData::RegularSprintDamage);
  t.Field("RegularAdsDamage", &DisabledStatusDamageData::RegularAdsDamage);
  t.Field("InstantJumpDamage", &DisabledStatusDamageData::InstantJumpDamage);
  t.Field("InstantShotDamage", &DisabledStatusDamageData::InstantShotDamage);
  t.Field("InstantThrowActionDamage", &DisabledStatusDamageData::InstantThrowActionDamage);
  t.Field("InstantMeleeAttackDamage", &DisabledStatusDamageData::InstantMeleeAttackDamage);
  t.Field("RegularDamageSummaryMultiplier", &DisabledStatusDamageData::RegularDamageSummaryMultiplier);
  t.Field("RegularDamageApplyPeriod", &DisabledStatusDamageData::RegularDamageApplyPeriod);
  t.Field("InstantShotDamageSummaryMultiplier", &DisabledStatusDamageData::InstantShotDamageSummaryMultiplier);
  t.Field("OverweightJumpDamageMultiplier", &DisabledStatusDamageData::OverweightJumpDamageMultiplier);
  t.Field("OverweightWalkDamageMultiplier", &DisabledStatusDamageData::OverweightWalkDamageMultiplier);
  t.Field("OverweightSprintDamageMultiplier", &DisabledStatusDamageData::OverweightSprintDamageMultiplier);
  t.Field("Enabled", &DisabledStatusDamageData::Enabled);
}

void LeakageStatusDamageData::Describe(engine::TypeBuilder<LeakageStatusDamageData>& t) {
  t.Field("RegularDamage", &LeakageStatusDamageData::RegularDamage);
  t.Field("RegularDamageApplyPeriod", &LeakageStatusDamageData::RegularDamageApplyPeriod);
  t.Field("MinHealth", &LeakageStatusDamageData::MinHealth);
  // The flag and both minimums are registered independently, so data can set all three at once.
  t.Field("UseMinHealthPercentage", &LeakageStatusDamageData::UseMinHealthPercentage);
  t.Field("MinHealthPercentage", &LeakageStatusDamageData::MinHealthPercentage);
  t.Field("Enabled", &LeakageStatusDamageData::Enabled);
}

void FallingDamageData::Describe(engine::TypeBuilder<FallingDamageData>& t) {
  t.Field("FallingDamageFromHeight", &FallingDamageData::FallingDamageFromHeight);
}

// FallingDamage needs no qualifier in the parameter, since names after the qualified function name
// are looked up inside the class.
void FallingDamageData::FallingDamage::Describe(engine::TypeBuilder<FallingDamage>& t) {
  t.Field("BodyPartId", &FallingDamage::BodyPartId);
  t.Field("DamageData", &FallingDamage::DamageData);
  t.Field("DamageEffect", &FallingDamage::DamageEffect);
  t.Field("FallingHeightRange", &FallingDamage::FallingHeightRange);
  t.Field("JammedChanceMultiplierRange", &FallingDamage::JammedChanceMultiplierRange);
}

void DamageSettingsData::Describe(engine::TypeBuilder<DamageSettingsData>& t) {
  t.Field("DisableDeathAnimationImpactPower", &DamageSettingsData::DisableDeathAnimationImpactPower);
  t.Field("DisableDeathAnimationImpactTypes", &DamageSettingsData::DisableDeathAnimationImpactTypes);
  t.Field("ForceDeathAnimationImpactTypes", &DamageSettingsData::ForceDeathAnimationImpactTypes);
  t.Field("RightArmBodyPartId", &DamageSettingsData::RightArmBodyPartId);
  t.Field("StatusDamageFxDisplayPeriod", &DamageSettingsData::StatusDamageFxDisplayPeriod);
  t.Field("LastHitKillTrackingDuration", &DamageSettingsData::LastHitKillTrackingDuration);
  t.Field("HitAnimationCooldownDuration", &DamageSettingsData::HitAnimationCooldownDuration);
  t.Field("ArmorPenetrationChanceForCartridgeTypes", &DamageSettingsData::ArmorPenetrationChanceForCartridgeTypes);
  t.Field("PenetratedDamageReductionForCartridgeTypes",
          &DamageSettingsData::PenetratedDamageReductionForCartridgeTypes);
  t.Field("JammedSettings", &DamageSettingsData::JammedSettings);
  t.Field("DisabledSettings", &DamageSettingsData::DisabledSettings);
  t.Field("LeakageSettings", &DamageSettingsData::LeakageSettings);
  t.Field("FallingDamageSettings", &DamageSettingsData::FallingDamageSettings);
}

}  // namespace items
