#include "core/prefs/InputSettings.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/base/Numeric.h"
#include "engine/types/TypeBuilder.h"

namespace core {

void Describe(engine::TypeBuilder<InputSettings::CameraType>& t) {
  using Type = InputSettings::CameraType;
  t.Value("Default", Type::Default).Value("ThirdPersonAiming", Type::ThirdPersonAiming);
  t.Value("FirstPersonAiming", Type::FirstPersonAiming).Value("AimDownSight", Type::AimDownSight);
  t.Value("ThirdPersonAimDownSight", Type::ThirdPersonAimDownSight);
}

void InputSettings::CameraSensitivitySettings::Describe(engine::TypeBuilder<CameraSensitivitySettings>& t) {
  t.Field("Horizontal", &CameraSensitivitySettings::Horizontal);
  t.Field("Vertical", &CameraSensitivitySettings::Vertical);
  t.Field("Magnification", &CameraSensitivitySettings::Magnification);
  t.Field("LocalizedName", &CameraSensitivitySettings::LocalizedName).NotWritten();
}

void InputSettings::Describe(engine::TypeBuilder<InputSettings>& t) {
  t.Field("_defaultCameraSensitivitySettings", &InputSettings::_default);
  t.Field("_thirdPersonAimingCameraSensitivitySettings", &InputSettings::_thirdPersonAiming);
  t.Field("_thirdPersonAimDownSightCameraSensitivitySettings", &InputSettings::_thirdPersonAimDownSight);
  t.Field("_firstPersonAimingCameraSensitivitySettings", &InputSettings::_firstPersonAiming);
  t.Field("_aimDownSightCameraSensitivitySettings", &InputSettings::_aimDownSight);
}

const InputSettings::CameraSensitivitySettings& InputSettings::GetCameraSensitivitySettings(CameraType cameraType,
                                                                                            float magnification) const {
  switch (cameraType) {
    case CameraType::Default:
      return _default;
    case CameraType::ThirdPersonAiming:
      return _thirdPersonAiming;
    case CameraType::FirstPersonAiming:
      return _firstPersonAiming;
    case CameraType::ThirdPersonAimDownSight:
      return _thirdPersonAimDownSight;
    case CameraType::AimDownSight: {
      const int32_t wanted = engine::TruncToInt32(engine::RoundHalfEven(std::clamp(magnification, 1.0f, 8.0f)));
      const auto found = std::find_if(_aimDownSight.begin(), _aimDownSight.end(),
                                      [&](const auto& settings) { return settings.Magnification == wanted; });
      if (found != _aimDownSight.end()) return *found;
      return _aimDownSight.empty() ? _default : _aimDownSight.front();
    }
  }
  throw engine::OutOfRange("cameraType");
}

bool InputSettings::HasSensitivitySettingsForMagnification(CameraType cameraType, int32_t magnification) const {
  if (cameraType != CameraType::AimDownSight) return magnification == 1;
  return std::ranges::count(_aimDownSight, magnification, &CameraSensitivitySettings::Magnification) > 0;
}

void InputSettings::CompleteFrom(const InputSettings& defaults) {
  std::vector<CameraSensitivitySettings> completed = defaults._aimDownSight;
  for (CameraSensitivitySettings& loaded : _aimDownSight) {
    const auto known = std::ranges::find(completed, loaded.Magnification, &CameraSensitivitySettings::Magnification);
    if (known == completed.end()) {
      completed.push_back(std::move(loaded));
    } else {
      known->Horizontal = loaded.Horizontal;
      known->Vertical = loaded.Vertical;
    }
  }
  _aimDownSight = std::move(completed);
}

}  // namespace core
