#pragma once

#include <cstdint>
#include <vector>

#include "engine/anim/Curve.h"
#include "engine/scene/Ref.h"
#include "engine/scene/TemplateReader.h"

namespace battle {

class SoundEvent;

struct FootstepFx {
  ENGINE_RECORD(FootstepFx)
  engine::Ref<const SoundEvent> Sound;
};

// The sounds of footsteps for each kind of ground. Speeds are those of SpeedCalculator: 1 is the fastest.
class FootstepsFxContainer final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(FootstepsFxContainer)

  struct Data {
    ENGINE_RECORD(Data)
    int32_t MaterialType = 0;
    FootstepFx Fx;
  };

  const FootstepFx& GetFxFor(int32_t material) const;
  float GetVolumeScaleForSpeed(float speed) const { return _volumeScaleCurve.Evaluate(speed); }
  float GetPitchScaleForSpeed(float speed) const { return _pitchScaleCurve.Evaluate(speed); }

 private:
  engine::Curve _volumeScaleCurve = engine::Curve::Linear(0, 0, 1, 1);
  engine::Curve _pitchScaleCurve = engine::Curve::Constant(1);
  FootstepFx _defaultFx;
  std::vector<Data> _data;
};

}  // namespace battle
