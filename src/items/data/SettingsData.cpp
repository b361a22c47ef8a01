/*
 * Describes the generic settings list and the aim assist settings that fill it.
 */
#include "items/data/SettingsData.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// The body is in this source file, so the explicit instantiation below is what lets other files
// link to it; another setting type needs its own.
template <class TSetting>
void SettingsData<TSetting>::Describe(engine::TypeBuilder<SettingsData>& t) {
  t.Field("Settings", &SettingsData::Settings);
}
template struct SettingsData<AimAssistSettings>;

void Describe(engine::TypeBuilder<AimAssistType>& t) {
  using enum AimAssistType;
  t.Value("Disabled", Disabled);
  t.Value("Cone", Cone);
  t.Value("Cylinder", Cylinder);
}

void AimAssistSettings::Describe(engine::TypeBuilder<AimAssistSettings>& t) {
  // GetSetting searches by this number. If nothing matches, the result has DetectionType Disabled,
  // which is 0.
  t.Field("SettingType", &AimAssistSettings::SettingType);
  t.Field("DetectionType", &AimAssistSettings::DetectionType);
  t.Field("TurnSpeed", &AimAssistSettings::TurnSpeed);
  t.Field("MaxDistance", &AimAssistSettings::MaxDistance);
  t.Field("MinInputValueToStopAimAssist", &AimAssistSettings::MinInputValueToStopAimAssist);
  t.Field("ConeAngle", &AimAssistSettings::ConeAngle);
  t.Field("CylinderRadius", &AimAssistSettings::CylinderRadius);
}

}  // namespace items
