#pragma once

#include <cstdint>

#include "battle/stage/visuals/WeaponModes.h"
#include "core/values/UniqueId.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/components/FirearmComponent.h"
#include "items/model/DamageData.h"
#include "items/model/Item.h"

namespace items {
class UsableItemComponent;
}

// A weapon in a raid is an entity of its own, made from an item of its character's equipment. These are its components,
// and those that link it to the character. Durations are seconds, angles radians, ticks those of the simulation.
namespace battle {

// Marks the entity of a weapon.
struct Weapon {
  enum class Action : int32_t {
    Idle = 0,
    Attack = 1,
    Reload = 2,  // with an empty chamber, like ReloadStart and ReloadEnd
    ChangeFireMode = 3,
    Charge = 4,
    WaitForTriggerRelease = 5,  // the magazine is empty
    WaitForAnotherCartridge = 6,
    WaitForAnotherCartridgeWithAmmoCharged = 7,
    ReloadStart = 8,
    ReloadEnd = 9,
    ReloadWithAmmoChargedStart = 10,
    ReloadWithAmmoCharged = 11,
    ReloadWithAmmoChargedEnd = 12,
    ReloadMagazineWithSingleCartridge = 13,
    AttackCooldown = 14  // only for melee weapons
  };
  using GripMode = WeaponGripMode;
};

// The kinds of items that can be held in hands, each with a template of its own. With NonWeaponTag there is no Weapon.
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

// The character's wishes for the weapon in its hands. Written in each tick before the weapon's update. Not sent.
struct WeaponControl {
  enum class Action : int32_t { None = 0, Attack = 1, Reload = 2, ChangeFireMode = 3 };

  Action DesiredAction = Action::None;
  Weapon::Action DesiredWeaponAction = Weapon::Action::Idle;  // DesiredAction, translated by the weapon's update
  Weapon::GripMode PreferredGripMode = Weapon::GripMode::Normal;
  core::UniqueId NewMagazineId;  // the magazine that a reload puts in
  int32_t MagazineCapacity = 0;  // of the new magazine, as is AmmoInMagazine
  int32_t AmmoInMagazine = 0;
  core::UniqueId CartridgeToLoadId;
  float SourceReloadDurationMultiplier = 0;  // 0: the magazine's place has none
};

// Sent only to the weapon's owner, whose client predicts it. The last three fields aren't sent.
struct WeaponPredictedState {
  uint32_t FireStartTick = 0;   // of the first shot since the trigger was pulled
  float LastTickRemainder = 0;  // part of the action's first tick that was over when it began; steps of 1/10000
  core::UniqueId MagazineId;
  int32_t AmmoInClip = 0;
  int32_t MagazineCapacity = 0;
  items::WeaponFireMode SelectedFireMode = items::WeaponFireMode::None;  // a single mode
  bool CancelReloadWithCartridges = false;                               // after the cartridge that is being loaded
  uint32_t Random = 0;                                                   // source of the seed of each shot
  float PiercingPower = 0;                                               // of the next cartridge
  uint32_t MeleeAttackTick = 0;                                          // of the last swing whose hit was shown
};

// Sent to all clients, except for the last three fields.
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

// Whether the weapon fires automatically: it has ammunition, and the trigger is held.
bool IsFiring(Weapon::Action currentWeaponAction, const WeaponPredictedState& predictedState);

struct WeaponTypeInfo {
  using WeaponSide = battle::WeaponSide;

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

// On items that a character holds or could take into its hands. Sent to all clients.
struct UsableItem {
  engine::Entity Owner;
  int32_t OwnerPlayerId = 0;
  core::UniqueId ItemId;
  bool IsActive = false;  // in the owner's hands
};
struct UsableItemState {
  WeaponTypeInfo::WeaponSide InactiveSide = WeaponTypeInfo::WeaponSide::Right;  // its place when not in hand
  bool ShowWhenInactive = false;                                                // not sent
};

// --- Not sent: each world takes these values from the item

struct WeaponCharacteristics {
  float CartridgeGravity = 0;
  float ZeroingDistance = 0;
  float ProjectilesSpreadAngle = 0;  // half of the cone's angle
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
  engine::Vec3 BarrelShootPoint;  // from the weapon's model; all other fields come from the item

  static void UpdateFrom(WeaponCharacteristics& characteristics, const items::FirearmComponent& firearm);
};

// How the weapon is aimed through its sight. Depends on its modules.
struct WeaponAimingSettings {
  items::AimDownSightMode AimDownSightMode = items::AimDownSightMode::ThirdPerson;
  float Magnification = 0;
  float AdsAnimationMultiplier = 0;
  engine::Vec3 SightPoint;  // from the weapon's model
};
struct SupportAdsMode {};  // the weapon can be aimed through its sight

// Replaces values of the item, for tests and scripts.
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
  // The first action of a reload: not every weapon has a start phase.
  Weapon::Action GetFirstReloadAction(bool isAmmoCharged) const;
};

// A loaded cartridge. The list has AmmoInClip valid entries, of which the last one fires next.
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

// The magazine from which the list of loaded cartridges was made.
struct MagazineCache {
  core::UniqueId Id;
  int32_t CartridgesHash = -1;
  int32_t CartridgesLeft = 0;
  items::ItemPtr MagazineItem;
  core::UniqueId MissingId;    // a magazine whose item the client hasn't received yet
  int32_t CountInWeapon = -1;  // the server's count of the weapon in the tick before
};

// The light on a firearm that shows when auto shoot will fire.
struct WeaponGlow {
  enum class States : uint8_t { None = 0, Charging = 1, Holding = 2, Cooling = 3 };

  float Glow = 0;  // 0 to 1
  States State = States::None;
  uint32_t StateEnteredTick = 0;
  uint32_t TriggerReleaseRequestTick = 0;  // when the weapon last waited for the trigger to be released
  uint32_t TriggerReleaseProcessedTick = 0;
  bool ShootingAllowed = false;
  bool OutsideHipLimitedDistance = false;
  bool HasTargetInSight = false;
};

// --- Components of characters

// One of the character's weapons.
struct WeaponEntry {
  engine::Entity Entity;
  core::UniqueId Id;  // the weapon's item
  bool IsLoaded = false;

  bool operator==(const WeaponEntry&) const = default;
};
using WeaponsList = engine::DynamicList<WeaponEntry>;

bool HasWeapon(const WeaponsList& weapons, const core::UniqueId& itemId);
WeaponEntry FindWeapon(const WeaponsList& weapons, const core::UniqueId& itemId);  // an empty entry: none
int32_t FindWeaponIndex(const WeaponsList& weapons, engine::Entity weapon);        // -1: none

// The weapon in the character's hands, or null.
struct WeaponLink {
  engine::Entity Value;
};

}  // namespace battle
