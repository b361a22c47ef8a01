#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Animator;
}

namespace battle {

// On the visual effect of a condition: plays the animation that shows the condition grow, as slowly as it really grows.
class EnvironmentalConditionAnimationController final : public engine::Component {
 public:
  ENGINE_TYPE(EnvironmentalConditionAnimationController)

  // Seconds until the condition has its full strength, and how many of them have passed.
  void SetDegradationDuration(float degradationDuration, float degradationCurrentTime);

  void OnFieldsSet() override;
  void OnUpdate() override;

 private:
  engine::Ref<engine::Animator> _animator;  // by default that of its object
  float _degradationAnimationDuration = 0.5f;
  float _degradationDuration = 0;
  float _degradationTime = 0;
};

}  // namespace battle
