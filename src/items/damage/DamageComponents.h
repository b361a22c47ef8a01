#pragma once

#include <cstdint>
#include <vector>

#include "items/model/AbstractItemComponent.h"
#include "items/model/DamageData.h"

// Components of items that hurt by themselves.
namespace items {

struct DamageZoneSettingsData {
  ENGINE_RECORD(DamageZoneSettingsData)
  float TriggerTimeout = 0;     // seconds between two hits on a character who stays inside
  bool TriggerOnEnter = false;  // the first hit comes at once
  bool TriggerForHumans = false;
  bool TriggerForBots = false;
  items::DamageData DamageData;
  DamageEffectData DamageEffect;
};

struct DamageZoneComponentData {
  ENGINE_RECORD(DamageZoneComponentData)
  items::DamageZoneSettingsData DamageZoneSettings;
};

// Hurts whoever is inside the item's TriggerZoneComponent.
class DamageZoneComponent final : public DataComponent<DamageZoneComponent, DamageZoneComponentData> {
 public:
  ENGINE_TYPE(DamageZoneComponent)
  using DataComponent::DataComponent;

  const DamageZoneSettingsData& DamageZoneSettings() const { return _data->DamageZoneSettings; }
};

struct SelfInflictDamageComponentData {
  ENGINE_RECORD(SelfInflictDamageComponentData)
  std::vector<int32_t> BodyPartIds;
  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
  int32_t HitEffectDataId = 0;
};

// A tool or weapon that hurts these body parts of its user with each use.
class SelfInflictDamageComponent final
    : public DataComponent<SelfInflictDamageComponent, SelfInflictDamageComponentData> {
 public:
  ENGINE_TYPE(SelfInflictDamageComponent)
  using DataComponent::DataComponent;

  const std::vector<int32_t>& BodyPartIds() const { return _data->BodyPartIds; }
  const items::DamageData& DamageData() const { return _data->DamageData; }
  const items::DamageEffectData& DamageEffectData() const { return _data->DamageEffectData; }
  int32_t HitEffectDataId() const { return _data->HitEffectDataId; }
};

}  // namespace items
