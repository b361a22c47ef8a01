#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "core/prefs/SettingsValues.h"

namespace core {

// The sensitivity of the camera.
struct InputSettings {
  ENGINE_RECORD(InputSettings)

  enum class CameraType : int32_t {
    Default = 0,
    ThirdPersonAiming = 1,
    FirstPersonAiming = 2,
    AimDownSight = 3,
    ThirdPersonAimDownSight = 4
  };
  friend void Describe(engine::TypeBuilder<CameraType>& t);

  struct CameraSensitivitySettings {
    ENGINE_RECORD(CameraSensitivitySettings)
    SettingsRangeValue Horizontal{1, 0.01f, 4};
    SettingsRangeValue Vertical{1, 0.01f, 4};
    int32_t Magnification = 1;  // 1 to 8, only for AimDownSight
    LocalizedReference LocalizedName;
  };

  // For AimDownSight, selects by the sight's magnification; the first settings are for sights without their own.
  const CameraSensitivitySettings& GetCameraSensitivitySettings(CameraType cameraType, float magnification) const;
  CameraSensitivitySettings& GetCameraSensitivitySettings(CameraType cameraType, float magnification) {
    return const_cast<CameraSensitivitySettings&>(
        std::as_const(*this).GetCameraSensitivitySettings(cameraType, magnification));
  }
  bool HasSensitivitySettingsForMagnification(CameraType cameraType, int32_t magnification) const;
  // For settings from a file, whose list of magnifications has replaced that of the defaults: adds the magnifications
  // that the file lacks, and the names.
  void CompleteFrom(const InputSettings& defaults);

 private:
  CameraSensitivitySettings _default;
  CameraSensitivitySettings _thirdPersonAiming;
  CameraSensitivitySettings _thirdPersonAimDownSight;
  CameraSensitivitySettings _firstPersonAiming;
  std::vector<CameraSensitivitySettings> _aimDownSight = {{}};
};

}  // namespace core
