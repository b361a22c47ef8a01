#pragma once

#include <map>

#include "engine/anim/Animator.h"

namespace battle {

// Beside an animator: how strongly each limb is led to its goal, blended over time. The states of the animator say when
// (SetIKWeight); who places the goals in the IK pass asks for the weights.
class IKWeightAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(IKWeightAnimator)

  // From the present weights, in that many seconds.
  void SetIKWeight(engine::IkGoal ikGoal, float positionWeight, float rotationWeight, float duration);
  // 0 for a goal that was never set.
  float GetIKPositionWeight(engine::IkGoal ikGoal) const;
  float GetIKRotationWeight(engine::IkGoal ikGoal) const;

  void OnUpdate() override;

 private:
  struct Data {
    float FromPositionWeight = 0;
    float CurrentPositionWeight = 0;
    float TargetPositionWeight = 0;
    float FromRotationWeight = 0;
    float CurrentRotationWeight = 0;
    float TargetRotationWeight = 0;
    float CurrentTime = 0;
    float Duration = 0;
    bool Finished = false;
  };

  std::map<engine::IkGoal, Data> _ikData;
  int32_t _ikToProcess = 0;  // goals on their way; with none the component is disabled
};

}  // namespace battle
