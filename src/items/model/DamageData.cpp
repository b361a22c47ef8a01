/*
 * Registers the damage records and their enums with the type system, field by field and value by
 * value. It calculates no damage; it only ties each name to a member or an enumerator. The effect
 * data contains the knock-back and stun settings as nested records, which have descriptions of
 * their own. A new member or enumerator has to be added here by hand as well as in its
 * declaration.
 */
#include "items/model/DamageData.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// Each value is registered with the exact spelling of its enumerator. Renaming one means deciding
// whether the registered text changes too, since the text is a separate string that the compiler
// doesn't compare.
void Describe(engine::TypeBuilder<DamageImpactType>& t) {
  using enum DamageImpactType;
  t.Value("Undefined", Undefined);
  t.Value("Projectile", Projectile);
  t.Value("Explosion", Explosion);
  t.Value("Wound", Wound);
  t.Value("Environment", Environment);
  t.Value("Fall", Fall);
  t.Value("Hit", Hit);
  t.Value("Radiation", Radiation);
}

// Covers the data members only. The two constants for the impact power are static, belong to no
// single record and so aren't listed.
void DamageData::Describe(engine::TypeBuilder<DamageData>& t) {
  t.Field("InstantKill", &DamageData::InstantKill);
  t.Field("IsMeleeDamage", &DamageData::IsMeleeDamage);
  t.Field("IsSpreadDamage", &DamageData::IsSpreadDamage);
  t.Field("IsNotLethal", &DamageData::IsNotLethal);
  t.Field("IgnoreBodyPartDamageResistance", &DamageData::IgnoreBodyPartDamageResistance);
  t.Field("IgnoreArmor", &DamageData::IgnoreArmor);
  t.Field("IgnoreItemUsageStatistics", &DamageData::IgnoreItemUsageStatistics);
  t.Field("Damage", &DamageData::Damage);
  // Each of the three kinds of damage is a pair of a full value and a minimum, registered as two
  // separate fields. Nothing here checks that the minimum is the smaller one.
  t.Field("MinDamage", &DamageData::MinDamage);
  t.Field("ArmorDamage", &DamageData::ArmorDamage);
  t.Field("MinArmorDamage", &DamageData::MinArmorDamage);
  t.Field("ArmorPenetratedDamage", &DamageData::ArmorPenetratedDamage);
  t.Field("MinArmorPenetratedDamage", &DamageData::MinArmorPenetratedDamage);
  t.Field("ArmorPiercingClass", &DamageData::ArmorPiercingClass);
  t.Field("DecreaseDamageStartDistance", &DamageData::DecreaseDamageStartDistance);
  t.Field("DecreaseDamageEndDistance", &DamageData::DecreaseDamageEndDistance);
  t.Field("DamageDecreaseSharedPercentage", &DamageData::DamageDecreaseSharedPercentage);
  t.Field("MinimumDamagePercentage", &DamageData::MinimumDamagePercentage);
  t.Field("ImpactType", &DamageData::ImpactType);
  t.Field("ImpactPowerRange", &DamageData::ImpactPowerRange);
  t.Field("ImpactPowerDecreaseByDistanceRange", &DamageData::ImpactPowerDecreaseByDistanceRange);
}

// Only the single bits have names. A combination is made of several of them: Walk, Run and Sprint
// together are 1 + 2 + 4 = 7, which has no entry of its own.
void Describe(engine::TypeBuilder<CharacterAbilities>& t) {
  using enum CharacterAbilities;
  t.Value("None", None);
  t.Value("Walk", Walk);
  t.Value("Run", Run);
  t.Value("Sprint", Sprint);
  t.Value("Jump", Jump);
  t.Value("Crouch", Crouch);
  t.Value("Stand", Stand);
  t.Value("AimDownSight", AimDownSight);
  t.Value("Attack", Attack);
}

void KnockBackEffectSettingsData::Describe(engine::TypeBuilder<KnockBackEffectSettingsData>& t) {
  t.Field("VelocityRange", &KnockBackEffectSettingsData::VelocityRange);
  t.Field("DurationRange", &KnockBackEffectSettingsData::DurationRange);
  t.Field("StopDurationRange", &KnockBackEffectSettingsData::StopDurationRange);
}

void StunEffectSettingsData::Describe(engine::TypeBuilder<StunEffectSettingsData>& t) {
  // A set of flags, so one stun can block several abilities at once; None blocks nothing.
  t.Field("BlockedAbilities", &StunEffectSettingsData::BlockedAbilities);
  t.Field("DurationRange", &StunEffectSettingsData::DurationRange);
  t.Field("IsRotationAllowed", &StunEffectSettingsData::IsRotationAllowed);
}

// A switch and its values are independent fields. A chance can therefore be set while its effect
// is switched off, and code that uses the chance has to look at the switch first.
void DamageEffectData::Describe(engine::TypeBuilder<DamageEffectData>& t) {
  t.Field("EnableStaminaBurnEffect", &DamageEffectData::EnableStaminaBurnEffect);
  t.Field("StaminaBurn", &DamageEffectData::StaminaBurn);
  t.Field("MinStaminaBurn", &DamageEffectData::MinStaminaBurn);
  t.Field("EnableLeakageEffect", &DamageEffectData::EnableLeakageEffect);
  t.Field("LeakageChance", &DamageEffectData::LeakageChance);
  t.Field("EnableJammedEffect", &DamageEffectData::EnableJammedEffect);
  t.Field("JammedChance", &DamageEffectData::JammedChance);
  t.Field("EnableKillFromDismemberEffect", &DamageEffectData::EnableKillFromDismemberEffect);
  t.Field("KillFromDismemberChance", &DamageEffectData::KillFromDismemberChance);
  t.Field("KillFromDismemberChanceFalloffByDistanceRange",
          &DamageEffectData::KillFromDismemberChanceFalloffByDistanceRange);
  t.Field("EnableDismemberEffect", &DamageEffectData::EnableDismemberEffect);
  t.Field("DismemberChance", &DamageEffectData::DismemberChance);
  t.Field("DismemberChanceFalloffByDistanceRange", &DamageEffectData::DismemberChanceFalloffByDistanceRange);
  t.Field("EnableKnockBackEffect", &DamageEffectData::EnableKnockBackEffect);
  t.Field("KnockBackEffectSettings", &DamageEffectData::KnockBackEffectSettings);
  t.Field("EnableStunEffect", &DamageEffectData::EnableStunEffect);
  t.Field("StunEffectSettings", &DamageEffectData::StunEffectSettings);
}

}  // namespace items
