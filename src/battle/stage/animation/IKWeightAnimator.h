#pragma once

#include <map>

#include "engine/anim/Animator.h"

namespace battle {

// Beside an animator: the weights with which limbs are moved to their IK goals, blended over time. The animator's
// states set the weights (SetIKWeight); the component that places the goals reads them.
class IKWeightAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(IKWeightAnimator)

  // Blends from the current weights to these, in `duration` seconds.
  void SetIKWeight(engine::IkGoal ikGoal, float positionWeight, float rotationWeight, float duration);
  // 0 for a goal without weights.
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
  int32_t _ikToProcess = 0;  // number of goals that are being blended; with 0 the component is disabled
};

}  // namespace battle
