#pragma once

#include <cstdint>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace core {

// A number that the player chooses on a slider.
struct SettingsRangeValue {
  ENGINE_RECORD(SettingsRangeValue)
  // Whatever was stored, in whole steps and between the bounds.
  float Value() const;
  void SetValue(float value) { _value = value; }

 private:
  float _minValue = 0.01f;
  float _maxValue = 4;
  float _step = 0;  // 0: any
  float _value = 1;
};

// How fast the view turns.
struct InputSettings {
  ENGINE_RECORD(InputSettings)

  enum class CameraType : int32_t {
    Default = 0,
    ThirdPersonAiming = 1,
    FirstPersonAiming = 2,
    AimDownSight = 3,
    ThirdPersonAimDownSight = 4
  };

  struct CameraSensitivitySettings {
    ENGINE_RECORD(CameraSensitivitySettings)
    SettingsRangeValue Horizontal;
    SettingsRangeValue Vertical;
    int32_t Magnification = 1;  // 1 to 8, only for AimDownSight
  };

  // For AimDownSight by what the sight magnifies; the first one for those that have none of their own.
  const CameraSensitivitySettings& GetCameraSensitivitySettings(CameraType cameraType, float magnification) const;

 private:
  CameraSensitivitySettings _default;
  CameraSensitivitySettings _thirdPersonAiming;
  CameraSensitivitySettings _thirdPersonAimDownSight;
  CameraSensitivitySettings _firstPersonAiming;
  std::vector<CameraSensitivitySettings> _aimDownSight = {{}};
};

}  // namespace core
