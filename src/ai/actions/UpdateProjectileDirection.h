#pragma once

#include "ai/agents/AIAgent.h"
#include "core/random/Selectors.h"

namespace ai {

// Decides after each shot whether the bot's next shot shall miss: more often with a worse aim.
struct UpdateMissingState {
  // False when there was no shot since the last turn. With `force`, decides in any case.
  static bool Execute(AIAgent& agent, bool force = false);
};

// Chooses the target point of a bot's next shot: a random visible part of the target's body, according to the parts'
// weights, or a point beside the target if the shot shall miss.
class UpdateProjectileDirection {
 public:
  // False without a target, and when no part of the target can be hit.
  bool Execute(AIAgent& agent);
  // The same with the random number `draw` in [0, 1]: a larger one selects a less likely part. Needs a target.
  bool Execute(AIAgent& agent, float draw);

 private:
  void InitializeBodyPartTargets(const AIAgent& agent);
  const AIBodyPartTarget* TryGetTargetHitPoint(const AIBodyPartsTargetInfo& parts, float draw) const;

  core::UniqueId _lastActiveWeaponItemId;
  core::IndexByWeightSelector _indexSelector;
  std::vector<int32_t> _bodyPartIdCache;  // has an entry for each weight
};

}  // namespace ai
