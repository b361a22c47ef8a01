#pragma once

#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// How fast an object moves, whatever moves it.
class SpeedCalculator final : public engine::Component {
 public:
  ENGINE_TYPE(SpeedCalculator)

  float GetSpeed() const { return _currentSpeed; }  // metres a second
  // 1 at the greatest speed.
  float GetNormalizedSpeed() const;

  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  float _maxSpeed = 5;
  float _currentSpeed = 0;
  engine::Vec3 _previousPosition;
};

}  // namespace battle
