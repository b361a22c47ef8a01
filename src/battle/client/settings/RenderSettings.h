#pragma once

#include <cstdint>
#include <vector>

#include "battle/client/settings/ISettings.h"

namespace battle {

// How long objects keep their finer shapes as they get smaller.
class LodBiasSettings final : public ISettings {
 public:
  ENGINE_TYPE(LodBiasSettings)
  void Apply(engine::Scope* scope) const override;
  bool IsValid() const override;

 private:
  float _lodBias = -1;
};

// How far the main camera shows the objects of a layer.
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

// How far the player sees at most.
class CameraRenderDistanceSettings final : public ISettings {
 public:
  ENGINE_TYPE(CameraRenderDistanceSettings)
  void Apply(engine::Scope* scope) const override;
  bool IsValid() const override { return _maxDistance > 0; }

 private:
  float _maxDistance = -1;
};

}  // namespace battle
