#pragma once

#include "ai/agents/AIAgent.h"
#include "core/random/Selectors.h"

namespace ai {

// Decides after each shot whether the next one is to miss: the worse the aim, the more often.
struct UpdateMissingState {
  // False when there was no shot since the last turn. Forced it decides all the same.
  static bool Execute(AIAgent& agent, bool force = false);
};

// Chooses the point that a bot's next shot goes to: a part of the target's body that nothing hides, the likelier ones
// first, or, when it is to miss, a point beside the target.
class UpdateProjectileDirection {
 public:
  // False when there is nobody, or nothing of him to hit.
  bool Execute(AIAgent& agent);
  // The same for a draw in [0, 1]: the larger it is, the less likely the part. There has to be a target.
  bool Execute(AIAgent& agent, float draw);

 private:
  void InitializeBodyPartTargets(const AIAgent& agent);
  const AIBodyPartTarget* TryGetTargetHitPoint(const AIBodyPartsTargetInfo& parts, float draw) const;

  core::UniqueId _lastActiveWeaponItemId;
  core::IndexByWeightSelector _indexSelector;
  std::vector<int32_t> _bodyPartIdCache;  // one for each weight
};

}  // namespace ai
