#pragma once

#include "ai/actions/UpdateProjectileDirection.h"
#include "engine/base/FunctionRef.h"

namespace ai {

// Decides when a bot pulls the trigger: single shots with pauses from its settings, bursts, or continuous fire.
class FiringRhythm {
 public:
  // Whether to pull the trigger in this turn. The bot needs weapon settings. `draw` returns random numbers in [0, 1].
  bool IsDue(const AIAgent& agent, engine::FunctionRef<float()> draw);

 private:
  bool IsSingleShotDue(const AIAgent& agent, engine::FunctionRef<float()> draw);
  bool IsBurstDue(const AIAgent& agent, engine::FunctionRef<float()> draw);

  uint32_t _lastShotTick = 0;
  float _shotDelay = 0;   // seconds
  float _burstDelay = 0;  // seconds; 0 during a burst
  int32_t _burstCounter = 0;
  int32_t _burstLength = 0;  // 0: the length of the next burst isn't chosen yet
};

// Aims and shoots at the right time. The agent has to be ready to shoot.
class MakeAShot {
 public:
  bool Execute(AIAgent& agent);  // always true

 private:
  UpdateProjectileDirection _updateProjectileDirection;
  FiringRhythm _rhythm;
};

}  // namespace ai
