/*
 * Registers names for the enum values and members of melee weapon and projectile data. Each
 * Describe pairs a string with a value or a member pointer, so the registered name stands apart
 * from the C++ identifier: renaming a member alone leaves the string as it was. The data records
 * list their values one by one, while the two components register a type id and the `_data` member
 * that leads to such a record.
 */
#include "items/components/WeaponComponents.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// Hit has the value 0 and is also what a new projectile record starts with.
void Describe(engine::TypeBuilder<ProjectileTriggerCondition>& t) {
  using enum ProjectileTriggerCondition;
  t.Value("Hit", Hit);
  t.Value("Timer", Timer);
}

void Describe(engine::TypeBuilder<ProjectileAreaOfEffectType>& t) {
  using enum ProjectileAreaOfEffectType;
  t.Value("Target", Target);
  t.Value("Sphere", Sphere);
}

void WeaponHandlingData::Describe(engine::TypeBuilder<WeaponHandlingData>& t) {
  t.Field("CrosshairType", &WeaponHandlingData::CrosshairType);
  t.Field("ReloadAnimationType", &WeaponHandlingData::ReloadAnimationType);
  t.Field("ShotAnimationType", &WeaponHandlingData::ShotAnimationType);
  t.Field("HandleAnimationType", &WeaponHandlingData::HandleAnimationType);
  t.Field("TacticalHandleAnimationType", &WeaponHandlingData::TacticalHandleAnimationType);
  t.Field("TakeRightAnimationType", &WeaponHandlingData::TakeRightAnimationType);
  t.Field("TakeLeftAnimationType", &WeaponHandlingData::TakeLeftAnimationType);
  t.Field("RemoveRightAnimationType", &WeaponHandlingData::RemoveRightAnimationType);
  t.Field("RemoveLeftAnimationType", &WeaponHandlingData::RemoveLeftAnimationType);
  t.Field("TakeInAdsAnimationType", &WeaponHandlingData::TakeInAdsAnimationType);
  t.Field("ActiveAttachPoint", &WeaponHandlingData::ActiveAttachPoint);
  t.Field("InactiveAttachPoint", &WeaponHandlingData::InactiveAttachPoint);
  t.Field("AimAssistType", &WeaponHandlingData::AimAssistType);
}

void MeleeWeaponComponentData::Describe(engine::TypeBuilder<MeleeWeaponComponentData>& t) {
  // Brings in the handling record that this one derives from, so its thirteen fields aren't
  // repeated here. Without this call the description would cover the melee values alone.
  t.Base<WeaponHandlingData>();
  t.Field("AttackDuration", &MeleeWeaponComponentData::AttackDuration);
  // A fraction of AttackDuration, not a time in seconds: with a duration of 0.8 and 0.5 here, the
  // damage falls 0.4 seconds after the start.
  t.Field("DamageTimeNormalized", &MeleeWeaponComponentData::DamageTimeNormalized);
  t.Field("AttackRange", &MeleeWeaponComponentData::AttackRange);
  t.Field("AttackColliderRadius", &MeleeWeaponComponentData::AttackColliderRadius);
  t.Field("Type", &MeleeWeaponComponentData::Type);
  t.Field("DamageData", &MeleeWeaponComponentData::DamageData);
  t.Field("DamageEffectData", &MeleeWeaponComponentData::DamageEffectData);
  t.Field("HitEffectDataId", &MeleeWeaponComponentData::HitEffectDataId);
}

void MeleeWeaponComponent::Describe(engine::TypeBuilder<MeleeWeaponComponent>& t) {
  // The interface is declared besides the base because the class inherits it separately.
  // Handling() returns `_data` itself, seen as its base record, so `_data` must be set before
  // anyone calls it.
  t.TypeId("MeleeWeaponComponent").Base<AbstractItemComponent>().Implements<IWeaponComponent>();
  t.Field("_data", &MeleeWeaponComponent::_data);
}

void ProjectileComponentData::Describe(engine::TypeBuilder<ProjectileComponentData>& t) {
  t.Field("DataId", &ProjectileComponentData::DataId);
  t.Field("Speed", &ProjectileComponentData::Speed);
  t.Field("Gravity", &ProjectileComponentData::Gravity);
  t.Field("MaterialPiercingPower", &ProjectileComponentData::MaterialPiercingPower);
  t.Field("MaxBounceCount", &ProjectileComponentData::MaxBounceCount);
  t.Field("ReflectionVelocityDecreaseFactor", &ProjectileComponentData::ReflectionVelocityDecreaseFactor);
  // An enum with its own Describe above; the default is Hit, with a timer of 0.
  t.Field("TriggerCondition", &ProjectileComponentData::TriggerCondition);
  t.Field("TriggerTimerInSeconds", &ProjectileComponentData::TriggerTimerInSeconds);
  t.Field("AreaOfEffect", &ProjectileComponentData::AreaOfEffect);
  t.Field("AreaOfEffectDimension", &ProjectileComponentData::AreaOfEffectDimension);
  t.Field("DamageData", &ProjectileComponentData::DamageData);
  t.Field("DamageEffectData", &ProjectileComponentData::DamageEffectData);
}

void ProjectileComponent::Describe(engine::TypeBuilder<ProjectileComponent>& t) {
  t.TypeId("ProjectileComponent").Base<AbstractItemComponent>();
  t.Field("_data", &ProjectileComponent::_data);
}

}  // namespace items
