#pragma once

#include <cstdint>
#include <vector>

#include "battle/settings/ISettings.h"

namespace battle {

// How long objects keep their finer shapes as they get smaller.
class LodBiasSettings final : public ISettings {
 public:
  ENGINE_TYPE(LodBiasSettings)
  void Apply() const override;
  bool IsValid() const override;

 private:
  float _lodBias = -1;
};

// How far the main camera shows the objects of a layer.
class ObjectsDrawDistanceSettings final : public ISettings {
 public:
  ENGINE_TYPE(ObjectsDrawDistanceSettings)
  void Apply() const override;

 private:
  struct LayerSettings {
    ENGINE_RECORD(LayerSettings)
    int32_t LayerIndex = 0;
    float MaxDistance = 0;
  };

  std::vector<LayerSettings> _layerSettings;
};

}  // namespace battle
