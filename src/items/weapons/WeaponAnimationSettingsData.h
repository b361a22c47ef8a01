/*
 * Holds the timing and aiming settings of weapon animations as plain records, together with the
 * repository that names their JSON file. WeaponAnimationSettingsData is the root: its two lists
 * are searched by attach point or by reload type, with a default key for each. Numbers that are
 * not set stay zero.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "core/data/SingleObjectDataRepository.h"
#include "engine/types/TypeInfo.h"

// The durations of actions with weapons, in seconds.
namespace items {

struct WeaponChangeDuration {
  ENGINE_RECORD(WeaponChangeDuration)
  float TakeDuration = 0;
  float RemoveDuration = 0;
};

// An entry of ChangeAnimationList. InactiveAttachPoint is the key that GetChangeAnimationDuration
// compares with the requested attach point.
struct WeaponAnimationChangeDuration {
  ENGINE_RECORD(WeaponAnimationChangeDuration)
  int32_t InactiveAttachPoint = 0;
  WeaponChangeDuration ChangeDuration;
};

struct WeaponReloadDuration {
  ENGINE_RECORD(WeaponReloadDuration)
  float Start = 0;
  float Reload = 0;
  float End = 0;
};

// An entry of ReloadAnimationList, found by its ReloadAnimationType.
struct WeaponAnimationReloadDurations {
  ENGINE_RECORD(WeaponAnimationReloadDurations)
  int32_t ReloadAnimationType = 0;
  WeaponReloadDuration ChargeDuration;
  WeaponReloadDuration NormalReloadDuration;
  WeaponReloadDuration ReloadWithAmmoChargedDuration;
};

struct ThrowAnimationDuration {
  ENGINE_RECORD(ThrowAnimationDuration)
  float TakeDuration = 0;
  float AttackDuration = 0;
  float EndAttackDuration = 0;
};

struct WeaponAnimationSettingsData {
  ENGINE_RECORD(WeaponAnimationSettingsData)

  // The movement of the weapon while the character aims with its sights.
  struct WeaponAdsAnimationSettingsData {
    ENGINE_RECORD(WeaponAdsAnimationSettingsData)
    float VelocityMultiplier = 0;
    float OffsetYawRange = 0;
    float OffsetPitchRange = 0;
    float MoveOffsetYawRange = 0;
    float MoveOffsetPitchRange = 0;
    float DumpingRate = 0;
    float DumpingDistance = 0;
    float NoiseIntensity = 0;
    float NoiseInfluence = 0;
  };

  // Types that aren't listed use the entries of these default types. Without such entries, the lookups throw.
  int32_t DefaultInactiveAttachPoint = 0;
  int32_t DefaultReloadAnimationType = 0;
  // Keys in both lists should be unique, since the lookups stop at the first match and a later
  // duplicate is never reached.
  std::vector<WeaponAnimationChangeDuration> ChangeAnimationList;
  std::vector<WeaponAnimationReloadDurations> ReloadAnimationList;
  WeaponAdsAnimationSettingsData AdsAnimationSettingsData;
  ThrowAnimationDuration FastThrowGrenadeDuration;

  // Both lookups return references into the lists above, so the settings object has to outlive
  // their use.
  const WeaponAnimationReloadDurations& GetReloadAnimationDurations(int32_t reloadAnimationType) const;
  const WeaponChangeDuration& GetChangeAnimationDuration(int32_t attachPointId) const;
};

using IWeaponAnimationSettingsDataRepository = core::ISingleObjectDataRepository<WeaponAnimationSettingsData>;

// The settings are one object and not a table of rows, so the file holds a single
// WeaponAnimationSettingsData.
class WeaponAnimationSettingsDataRepository final
    : public core::SingleObjectDataRepository<WeaponAnimationSettingsData> {
 public:
  std::string_view FilePath() const override { return "weapon_animation_settings.json"; }
};

}  // namespace items
