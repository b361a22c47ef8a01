#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace battle {

// On a collider: the material of its surface. A shot that passes through loses the resistance from its piercing power;
// 0 stops every shot.
struct SurfaceMaterial {
  int32_t Type = 0;  // selects effects and sounds
  int32_t PiercingResistance = 0;
  bool IsTransparent = false;  // aiming ignores surfaces that the shot would pierce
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
