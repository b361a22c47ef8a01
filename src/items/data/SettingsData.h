#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace items {

// A list of settings for different types; each setting returns its type by Type().
template <class TSetting>
struct SettingsData {
  ENGINE_RECORD(SettingsData)
  std::vector<TSetting> Settings;

  // The first setting of that type. All its fields are zero when there is none.
  TSetting GetSetting(int32_t type) const {
    const auto found = std::ranges::find_if(Settings, [&](const TSetting& setting) { return setting.Type() == type; });
    return found == Settings.end() ? TSetting() : *found;
  }
};

enum class AimAssistType : int32_t { Disabled = 0, Cone = 1, Cylinder = 2 };
void Describe(engine::TypeBuilder<AimAssistType>& t);

// How far the player's view is pulled towards targets.
struct AimAssistSettings {
  ENGINE_RECORD(AimAssistSettings)
  int32_t SettingType = 0;
  AimAssistType DetectionType = AimAssistType::Disabled;
  float TurnSpeed = 0;
  float MaxDistance = 0;
  float MinInputValueToStopAimAssist = 0;
  float ConeAngle = 0;
  float CylinderRadius = 0;

  int32_t Type() const { return SettingType; }
};

}  // namespace items
