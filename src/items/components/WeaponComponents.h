#pragma once

#include <cstdint>

#include "items/model/AbstractItemComponent.h"
#include "items/model/DamageData.h"

// Weapons without modules, and the data that all weapons share.
namespace items {

// How a weapon is carried, held and shown. All fields are ids of names.
struct WeaponHandlingData {
  ENGINE_RECORD(WeaponHandlingData)
  int32_t CrosshairType = 0;
  int32_t ReloadAnimationType = 0;
  int32_t ShotAnimationType = 0;
  int32_t HandleAnimationType = 0;
  int32_t TacticalHandleAnimationType = 0;
  int32_t TakeRightAnimationType = 0;
  int32_t TakeLeftAnimationType = 0;
  int32_t RemoveRightAnimationType = 0;
  int32_t RemoveLeftAnimationType = 0;
  int32_t TakeInAdsAnimationType = 0;
  int32_t ActiveAttachPoint = 0;    // the place of the weapon while it is in the hand
  int32_t InactiveAttachPoint = 0;  // the place of the weapon while it is carried
  int32_t AimAssistType = 0;
};

class IWeaponComponent {
 public:
  ENGINE_INTERFACE(IWeaponComponent)
  virtual const WeaponHandlingData& Handling() const = 0;
  virtual bool CanBeReloaded() const = 0;
};

struct MeleeWeaponComponentData : WeaponHandlingData {
  ENGINE_RECORD(MeleeWeaponComponentData)
  float AttackDuration = 0;        // seconds
  float DamageTimeNormalized = 0;  // the moment of the damage within the attack: 0 to 1
  float AttackRange = 0;
  float AttackColliderRadius = 0;
  int32_t Type = 0;
  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
  int32_t HitEffectDataId = 0;
};

// Melee weapons, such as knives.
class MeleeWeaponComponent final : public DataComponent<MeleeWeaponComponent, MeleeWeaponComponentData>,
                                   public IWeaponComponent {
 public:
  ENGINE_TYPE(MeleeWeaponComponent)
  using DataComponent::DataComponent;

  const MeleeWeaponComponentData& Melee() const { return *_data; }
  int32_t WeaponType() const { return _data->Type; }
  const WeaponHandlingData& Handling() const override { return *_data; }
  bool CanBeReloaded() const override { return false; }
  bool ShowsContent() const override { return true; }
};

enum class ProjectileTriggerCondition : int32_t { Hit = 0, Timer = 1 };
void Describe(engine::TypeBuilder<ProjectileTriggerCondition>& t);

enum class ProjectileAreaOfEffectType : int32_t { Target = 0, Sphere = 1 };
void Describe(engine::TypeBuilder<ProjectileAreaOfEffectType>& t);

struct ProjectileComponentData {
  ENGINE_RECORD(ProjectileComponentData)
  int32_t DataId = 0;
  float Speed = 0;
  float Gravity = 9.81f;  // unused
  int32_t MaterialPiercingPower = 100;
  int32_t MaxBounceCount = 20;
  float ReflectionVelocityDecreaseFactor = 0.5f;
  ProjectileTriggerCondition TriggerCondition = ProjectileTriggerCondition::Hit;
  float TriggerTimerInSeconds = 0;
  ProjectileAreaOfEffectType AreaOfEffect = ProjectileAreaOfEffectType::Target;
  float AreaOfEffectDimension = 0;
  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
};

// A projectile that is an item itself, such as a grenade.
class ProjectileComponent final : public DataComponent<ProjectileComponent, ProjectileComponentData> {
 public:
  ENGINE_TYPE(ProjectileComponent)
  using DataComponent::DataComponent;
};

}  // namespace items
