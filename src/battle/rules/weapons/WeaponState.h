#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/components/FirearmComponent.h"
#include "items/damage/DamageData.h"
#include "items/model/Item.h"

namespace items {
class UsableItemComponent;
}

// A weapon in a raid is an entity of its own, made from an item of its character's equipment. These are its components
// and those that tie it to the character. Durations are seconds, angles radians, ticks those of the simulation.
namespace battle {

// Marks the entity of a weapon.
struct Weapon {
  enum class Action : int32_t {
    Idle = 0,
    Attack = 1,
    Reload = 2,  // with an empty chamber, like ReloadStart and ReloadEnd
    ChangeFireMode = 3,
    Charge = 4,
    WaitForTriggerRelease = 5,  // fired out
    WaitForAnotherCartridge = 6,
    WaitForAnotherCartridgeWithAmmoCharged = 7,
    ReloadStart = 8,
    ReloadEnd = 9,
    ReloadWithAmmoChargedStart = 10,
    ReloadWithAmmoCharged = 11,
    ReloadWithAmmoChargedEnd = 12,
    ReloadMagazineWithSingleCartridge = 13,
    AttackCooldown = 14  // of melee weapons only
  };
  enum class GripMode : int32_t { Normal = 0, AimDownSight = 1, Aiming = 2 };
};

// The kinds of what is held in hands; each has a template of its own. The last one has no Weapon.
struct FirearmWeaponTag {};
struct MeleeWeaponTag {};
struct NonWeaponTag {};

bool IsReloading(Weapon::Action action);
bool IsWaitingForAnotherCartridge(Weapon::Action action);
bool IsAllowReload(Weapon::Action action);
bool IsAmmoChargedDuringReload(Weapon::Action action);
bool IsOperated(Weapon::Action action);
constexpr bool IsAimed(Weapon::GripMode grip) {
  return grip != Weapon::GripMode::Normal;
}

// What the character wants of the weapon in its hands, written each tick before the weapon acts. Not sent.
struct WeaponControl {
  enum class Action : int32_t { None = 0, Attack = 1, Reload = 2, ChangeFireMode = 3 };

  Action DesiredAction = Action::None;
  Weapon::Action DesiredWeaponAction = Weapon::Action::Idle;  // the same, translated by the weapon's update
  Weapon::GripMode PreferredGripMode = Weapon::GripMode::Normal;
  core::UniqueId NewMagazineId;  // that a reload puts in
  int32_t MagazineCapacity = 0;  // of it, and what it holds
  int32_t AmmoInMagazine = 0;
  core::UniqueId CartridgeToLoadId;
  float SourceReloadDurationMultiplier = 0;  // 0: the source has none
};

// Sent only to the weapon's owner, who plays it ahead; the last three are each world's own.
struct WeaponPredictedState {
  uint32_t FireStartTick = 0;   // of the first shot since the trigger was pulled
  float LastTickRemainder = 0;  // of the action's first tick, used up before it began; steps of 1/10000
  core::UniqueId MagazineId;
  int32_t AmmoInClip = 0;
  int32_t MagazineCapacity = 0;
  items::WeaponFireMode SelectedFireMode = items::WeaponFireMode::None;  // one of them
  bool CancelReloadWithCartridges = false;                               // after the one that is being loaded
  uint32_t Random = 0;                                                   // gives each shot its seed
  float PiercingPower = 0;                                               // of the cartridge that is next
  uint32_t MeleeAttackTick = 0;                                          // of the last swing whose hit was shown
};

// Sent to everybody; the last three are each world's own.
struct WeaponInterpolatedState {
  Weapon::Action Action = Weapon::Action::Idle;
  uint32_t ActionStartTick = 0;
  uint32_t ActionRandom = 0;  // seed of the last shot
  uint32_t FireTick = 0;      // of the last shot
  Weapon::GripMode GripMode = Weapon::GripMode::Normal;
  float SourceReloadDurationMultiplier = 0;
  int32_t FireProjectilesCount = 0;
  core::UniqueId FireCartridgeTemplateId;
  Weapon::GripMode LastGripMode = Weapon::GripMode::Normal;

  void SetAction(Weapon::Action action, uint32_t tick) {
    Action = action;
    ActionStartTick = tick;
  }
};

// Loaded, automatic, and the trigger is held.
bool IsFiring(Weapon::Action currentWeaponAction, const WeaponPredictedState& predictedState);

struct WeaponTypeInfo {
  enum class WeaponSide : int32_t { Right = 0, Left = 1 };

  int32_t ReloadAnimationType = 0;
  int32_t ShotAnimationType = 0;
  int32_t HandleAnimationType = 0;
  int32_t TacticalHandleAnimationType = 0;
  int32_t TakeRightAnimationType = 0;
  int32_t TakeLeftAnimationType = 0;
  int32_t RemoveRightAnimationType = 0;
  int32_t RemoveLeftAnimationType = 0;
  int32_t TakeInAdsAnimationType = 0;
  int32_t AimAssistType = 0;
  bool CanBeReloaded = false;
  uint32_t ChangedTick = 0;

  int32_t GetTakeAnimationType(WeaponSide side) const {
    return side == WeaponSide::Right ? TakeRightAnimationType : TakeLeftAnimationType;
  }
  int32_t GetRemoveAnimationType(WeaponSide side) const {
    return side == WeaponSide::Right ? RemoveRightAnimationType : RemoveLeftAnimationType;
  }
  static WeaponTypeInfo CreateFrom(const items::IWeaponComponent& weapon);
  static WeaponTypeInfo CreateFrom(const items::UsableItemComponent& usableItem);
};

// On whatever a character holds or could take into its hands. Sent to everybody.
struct UsableItem {
  engine::Entity Owner;
  int32_t OwnerPlayerId = 0;
  core::UniqueId ItemId;
  bool IsActive = false;  // in its hands
};
struct UsableItemState {
  WeaponTypeInfo::WeaponSide InactiveSide = WeaponTypeInfo::WeaponSide::Right;  // where it hangs meanwhile
  bool ShowWhenInactive = false;                                                // not sent
};

// --- Not sent: each world takes these from the item

struct WeaponCharacteristics {
  float CartridgeGravity = 0;
  float ZeroingDistance = 0;
  float ProjectilesSpreadAngle = 0;  // half of the cone
  float ProjectilesTrailStartDistance = 0;
  bool ProjectilesTrailZeroingClipping = false;
  items::WeaponFireMode FireModes = items::WeaponFireMode::None;
  int32_t CartridgesInBurst = 0;
  items::ChargeType ChargeType = items::ChargeType::Automatic;
  float ChargeDuration = 0;
  float ShotDuration = 0;
  items::ReloadType ReloadType = items::ReloadType::WithMagazine;
  float ReloadDurationMultiplier = 0;
  float DecreaseDamageStartDistanceMultiplier = 0;
  float DecreaseDamageEndDistanceMultiplier = 0;
  engine::Vec3 BarrelShootPoint;  // of the model; all else comes from the item

  static void UpdateFrom(WeaponCharacteristics& characteristics, const items::FirearmComponent& firearm);
};

// How it is aimed down its sight, as its modules decide.
struct WeaponAimingSettings {
  items::AimDownSightMode AimDownSightMode = items::AimDownSightMode::ThirdPerson;
  float Magnification = 0;
  float AdsAnimationMultiplier = 0;
  engine::Vec3 SightPoint;  // of the model
};
struct SupportAdsMode {};  // it can be

// For tests and scripts.
struct WeaponCharacteristicsOverride {
  bool IsInfiniteMagazineEnabled = false;
  bool OverrideDamageData = false;
  bool OverrideDamageEffect = false;
  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
};

struct WeaponReloadDuration {
  float Start = 0;
  float Reload = 0;
  float End = 0;
};
struct WeaponAnimationDurations {
  struct {
    float TakeDuration = 0;
    float RemoveDuration = 0;
  } ChangeDuration;
  struct {
    int32_t ReloadAnimationType = 0;
    float ChargeDuration = 0;
    WeaponReloadDuration NormalReloadDuration;
    WeaponReloadDuration ReloadWithAmmoChargedDuration;
  } ReloadDurations;

  const WeaponReloadDuration& GetReloadDuration(bool isAmmoCharged) const {
    return isAmmoCharged ? ReloadDurations.ReloadWithAmmoChargedDuration : ReloadDurations.NormalReloadDuration;
  }
  // What a reload begins with: not every weapon has a start phase.
  Weapon::Action GetFirstReloadAction(bool isAmmoCharged) const;
};

// One loaded cartridge. The one that fires next is the last that AmmoInClip counts.
struct LoadedCartridge {
  core::UniqueId ItemTemplateId;
  int32_t ProjectileId = 0;
  float MuzzleVelocity = 0;
  float MaterialPiercingPower = 0;
  int32_t ProjectilesCount = 1;
  int32_t CartridgeType = 0;
  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
};
using CartridgesList = engine::DynamicList<LoadedCartridge>;

// From which magazine the list was made.
struct MagazineCache {
  core::UniqueId Id;
  int32_t CartridgesHash = -1;
  items::ItemPtr MagazineItem;
  core::UniqueId MissingId;  // whose item hasn't come yet
};

// The light on a firearm that tells when it will fire by itself.
struct WeaponGlow {
  enum class States : uint8_t { None = 0, Charging = 1, Holding = 2, Cooling = 3 };

  float Glow = 0;  // 0 to 1
  States State = States::None;
  uint32_t StateEnteredTick = 0;
  uint32_t TriggerReleaseRequestTick = 0;  // when the weapon last needed the trigger to be let go
  uint32_t TriggerReleaseProcessedTick = 0;
  bool ShootingAllowed = false;
  bool OutsideHipLimitedDistance = false;
  bool HasTargetInSight = false;
};

// --- On a character

// One of its weapons.
struct WeaponEntry {
  engine::Entity Entity;
  core::UniqueId Id;  // of the item
  bool IsLoaded = false;

  bool operator==(const WeaponEntry&) const = default;
};
using WeaponsList = engine::DynamicList<WeaponEntry>;

bool HasWeapon(const WeaponsList& weapons, const core::UniqueId& itemId);
WeaponEntry FindWeapon(const WeaponsList& weapons, const core::UniqueId& itemId);  // an empty one: none
int32_t FindWeaponIndex(const WeaponsList& weapons, engine::Entity weapon);        // -1: none

// The weapon in its hands, or null.
struct WeaponLink {
  engine::Entity Value;
};

}  // namespace battle
