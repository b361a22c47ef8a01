#pragma once

#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// Measures the speed of its object, however the object is moved.
class SpeedCalculator final : public engine::Component {
 public:
  ENGINE_TYPE(SpeedCalculator)

  void SetMaxSpeed(float value) { _maxSpeed = value; }
  float GetSpeed() const { return _currentSpeed; }  // metres a second
  // 0 to 1, which stands for the highest speed of the object.
  float GetNormalizedSpeed() const;

  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  float _maxSpeed = 5;
  float _currentSpeed = 0;
  engine::Vec3 _previousPosition;
};

}  // namespace battle
