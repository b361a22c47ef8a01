#pragma once

#include <cstdint>
#include <vector>

#include "battle/client/settings/ISettings.h"

namespace battle {

// How small objects may get on the screen before their simpler models are shown.
class LodBiasSettings final : public ISettings {
 public:
  ENGINE_TYPE(LodBiasSettings)
  void Apply(engine::Scope* scope) const override;
  bool IsValid() const override;

 private:
  float _lodBias = -1;
};

// The distance up to which the main camera shows the objects of each layer.
class ObjectsDrawDistanceSettings final : public ISettings {
 public:
  ENGINE_TYPE(ObjectsDrawDistanceSettings)
  void Apply(engine::Scope* scope) const override;

 private:
  struct LayerSettings {
    ENGINE_RECORD(LayerSettings)
    int32_t LayerIndex = 0;
    float MaxDistance = 0;
  };

  std::vector<LayerSettings> _layerSettings;
};

// The distance up to which the camera shows anything.
class CameraRenderDistanceSettings final : public ISettings {
 public:
  ENGINE_TYPE(CameraRenderDistanceSettings)
  void Apply(engine::Scope* scope) const override;
  bool IsValid() const override { return _maxDistance > 0; }

 private:
  float _maxDistance = -1;
};

}  // namespace battle
