#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace battle {

// On a collider: what its surface is made of. A shot spends the resistance of its piercing power to get through; 0
// stops everything.
struct SurfaceMaterial {
  int32_t Type = 0;  // by which effects and sounds are found
  int32_t PiercingResistance = 0;
  bool IsTransparent = false;  // aiming looks through what the shot would pierce
};

class SurfaceMaterialAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(SurfaceMaterialAuthoring)
  SurfaceMaterial Material() const { return {_type, _piercingResistance, _isTransparent}; }
  void Convert(engine::ConvertContext& context) override;

 private:
  int32_t _type = 0;
  int32_t _piercingResistance = 0;
  bool _isTransparent = false;
};

}  // namespace battle
