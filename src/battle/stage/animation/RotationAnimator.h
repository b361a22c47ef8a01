#pragma once

#include "engine/scene/Component.h"

namespace battle {

// Keeps turning its object.
class RotationAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(RotationAnimator)

  enum class Space : int32_t { World = 0, Self = 1 };
  friend void Describe(engine::TypeBuilder<Space>& t);

  void OnUpdate() override;

 private:
  float _xForceDirection = 0;  // degrees a second about each axis
  float _yForceDirection = 0;
  float _zForceDirection = 0;
  float _speedMultiplier = 1;
  Space _spacePivot = Space::Self;  // whose axes are used
};

}  // namespace battle
