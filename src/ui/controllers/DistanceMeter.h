#pragma once

#include <optional>
#include <string>

#include "engine/math/Types.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class Label;
class SequencePlayer;
}  // namespace engine

namespace ui {

// Shows a distance in whole metres.
class DistanceMeterView final : public BaseView {
 public:
  ENGINE_TYPE(DistanceMeterView)

  // Ignores changes below a threshold.
  void SetDistance(float meters);
  void SetBlinkAnimationVisible(bool isVisible) const;

 private:
  engine::Ref<engine::Label> _distanceLabel;
  float _minDistanceChangeThreshold = 1;
  engine::Ref<engine::SequencePlayer> _tweenAnimation;  // lets the distance blink; may be null
  std::string _suffix = "m";
  std::optional<float> _currentDistance;
};

// Shows how far it is from one point to another.
class DistanceMeterController final : public GenericController<DistanceMeterView> {
 public:
  ENGINE_TYPE(DistanceMeterController)

  // The view changes with the next call of another function.
  void InitializeFrom(engine::Vec3 target) { TargetPosition = target; }
  void SetTarget(engine::Vec3 target);
  void SetOrigin(engine::Vec3 origin);
  void SetBlinkAnimationVisible(bool isVisible) const { View().SetBlinkAnimationVisible(isVisible); }

  engine::Vec3 TargetPosition;

 private:
  engine::Vec3 _originPosition;
};

}  // namespace ui
