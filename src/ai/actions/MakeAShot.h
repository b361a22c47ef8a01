#pragma once

#include "ai/actions/UpdateProjectileDirection.h"
#include "engine/base/FunctionRef.h"

namespace ai {

// When a bot pulls the trigger: single shots with pauses as its settings say, bursts, or all the time.
class FiringRhythm {
 public:
  // Whether to pull it in this turn, with weapon settings in force. Draws are in [0, 1].
  bool IsDue(const AIAgent& agent, engine::FunctionRef<float()> draw);

 private:
  bool IsSingleShotDue(const AIAgent& agent, engine::FunctionRef<float()> draw);
  bool IsBurstDue(const AIAgent& agent, engine::FunctionRef<float()> draw);

  uint32_t _lastShotTick = 0;
  float _shotDelay = 0;   // seconds
  float _burstDelay = 0;  // seconds; 0: a burst goes on
  int32_t _burstCounter = 0;
  int32_t _burstLength = 0;  // 0: still to be drawn
};

// Aims and shoots when it is time to. For an agent that is ready to shoot.
class MakeAShot {
 public:
  bool Execute(AIAgent& agent);  // always true

 private:
  UpdateProjectileDirection _updateProjectileDirection;
  FiringRhythm _rhythm;
};

}  // namespace ai
