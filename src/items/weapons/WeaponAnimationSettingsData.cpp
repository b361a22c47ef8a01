/*
 * Finds the durations of weapon animations and describes the settings records to the engine's type
 * system. Both lookups go through FindOrDefault and differ only in the list, the key member and
 * the default key they pass. The Describe methods bind each field name to its member, and nested
 * records are described by their own methods.
 */
#include "items/weapons/WeaponAnimationSettingsData.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace items {

// Returns the first entry with the value, else the first with the default value.
template <class Entry, class Key>
static const Entry& FindOrDefault(const std::vector<Entry>& entries, Key Entry::*key, Key value, Key defaultValue) {
  // The member pointer serves as the projection, so the search compares only the key of each
  // entry. It runs from the front, which makes the order of the list matter when a key occurs
  // twice.
  auto found = std::ranges::find(entries, value, key);
  // With entries for types 0 and 2 and default 0, a request for 5 finds nothing at first and then
  // gets the entry for 0.
  if (found == entries.end()) found = std::ranges::find(entries, defaultValue, key);
  // An empty list ends here too. Without this check the end iterator would be dereferenced below.
  if (found == entries.end())
    throw engine::OutOfRange("Weapon animations have no default entry: " + std::to_string(defaultValue));
  // The result refers to an element of the caller's list, so it is valid only until that list is
  // changed or destroyed.
  return *found;
}

// Returns the whole entry, key included. After a fallback its ReloadAnimationType is the default
// one and not the requested one.
const WeaponAnimationReloadDurations& WeaponAnimationSettingsData::GetReloadAnimationDurations(
    int32_t reloadAnimationType) const {
  return FindOrDefault(ReloadAnimationList, &WeaponAnimationReloadDurations::ReloadAnimationType, reloadAnimationType,
                       DefaultReloadAnimationType);
}

// Returns only the durations inside the entry, so the caller can't see whether the default attach
// point was used.
const WeaponChangeDuration& WeaponAnimationSettingsData::GetChangeAnimationDuration(int32_t attachPointId) const {
  return FindOrDefault(ChangeAnimationList, &WeaponAnimationChangeDuration::InactiveAttachPoint, attachPointId,
                       DefaultInactiveAttachPoint)
      .ChangeDuration;
}

void WeaponChangeDuration::Describe(engine::TypeBuilder<WeaponChangeDuration>& t) {
  t.Field("TakeDuration", &WeaponChangeDuration::TakeDuration);
  t.Field("RemoveDuration", &WeaponChangeDuration::RemoveDuration);
}

// ChangeDuration is a record itself; its two fields come from WeaponChangeDuration::Describe.
void WeaponAnimationChangeDuration::Describe(engine::TypeBuilder<WeaponAnimationChangeDuration>& t) {
  t.Field("InactiveAttachPoint", &WeaponAnimationChangeDuration::InactiveAttachPoint);
  t.Field("ChangeDuration", &WeaponAnimationChangeDuration::ChangeDuration);
}

void WeaponReloadDuration::Describe(engine::TypeBuilder<WeaponReloadDuration>& t) {
  t.Field("Start", &WeaponReloadDuration::Start);
  t.Field("Reload", &WeaponReloadDuration::Reload);
  t.Field("End", &WeaponReloadDuration::End);
}

// ReloadAnimationType is the key of the lookup. The three durations share one record type, so each
// of them has its own start, reload and end.
void WeaponAnimationReloadDurations::Describe(engine::TypeBuilder<WeaponAnimationReloadDurations>& t) {
  t.Field("ReloadAnimationType", &WeaponAnimationReloadDurations::ReloadAnimationType);
  t.Field("ChargeDuration", &WeaponAnimationReloadDurations::ChargeDuration);
  t.Field("NormalReloadDuration", &WeaponAnimationReloadDurations::NormalReloadDuration);
  t.Field("ReloadWithAmmoChargedDuration", &WeaponAnimationReloadDurations::ReloadWithAmmoChargedDuration);
}

void ThrowAnimationDuration::Describe(engine::TypeBuilder<ThrowAnimationDuration>& t) {
  t.Field("TakeDuration", &ThrowAnimationDuration::TakeDuration);
  t.Field("AttackDuration", &ThrowAnimationDuration::AttackDuration);
  t.Field("EndAttackDuration", &ThrowAnimationDuration::EndAttackDuration);
}

void WeaponAnimationSettingsData::WeaponAdsAnimationSettingsData::Describe(
    engine::TypeBuilder<WeaponAdsAnimationSettingsData>& t) {
  t.Field("VelocityMultiplier", &WeaponAdsAnimationSettingsData::VelocityMultiplier);
  t.Field("OffsetYawRange", &WeaponAdsAnimationSettingsData::OffsetYawRange);
  t.Field("OffsetPitchRange", &WeaponAdsAnimationSettingsData::OffsetPitchRange);
  t.Field("MoveOffsetYawRange", &WeaponAdsAnimationSettingsData::MoveOffsetYawRange);
  t.Field("MoveOffsetPitchRange", &WeaponAdsAnimationSettingsData::MoveOffsetPitchRange);
  t.Field("DumpingRate", &WeaponAdsAnimationSettingsData::DumpingRate);
  t.Field("DumpingDistance", &WeaponAdsAnimationSettingsData::DumpingDistance);
  t.Field("NoiseIntensity", &WeaponAdsAnimationSettingsData::NoiseIntensity);
  t.Field("NoiseInfluence", &WeaponAdsAnimationSettingsData::NoiseInfluence);
}

// The two default keys must each match an entry in their list: DefaultInactiveAttachPoint in
// ChangeAnimationList and DefaultReloadAnimationType in ReloadAnimationList.
void WeaponAnimationSettingsData::Describe(engine::TypeBuilder<WeaponAnimationSettingsData>& t) {
  t.Field("DefaultInactiveAttachPoint", &WeaponAnimationSettingsData::DefaultInactiveAttachPoint);
  t.Field("DefaultReloadAnimationType", &WeaponAnimationSettingsData::DefaultReloadAnimationType);
  t.Field("ChangeAnimationList", &WeaponAnimationSettingsData::ChangeAnimationList);
  t.Field("ReloadAnimationList", &WeaponAnimationSettingsData::ReloadAnimationList);
  t.Field("AdsAnimationSettingsData", &WeaponAnimationSettingsData::AdsAnimationSettingsData);
  t.Field("FastThrowGrenadeDuration", &WeaponAnimationSettingsData::FastThrowGrenadeDuration);
}

}  // namespace items
