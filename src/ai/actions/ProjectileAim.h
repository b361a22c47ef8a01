#pragma once

#include "ai/agents/AIAgent.h"
#include "core/random/Selectors.h"

namespace ai {

// Chooses the point that a bot's next shot goes to: a part of the target's body that nothing hides, the likelier ones
// first, or, when it is to miss, a point beside the target.
class ProjectileAim {
 public:
  // The larger the draw in [0, 1], the less likely the part. False when there is nothing to hit.
  bool AimToHit(AIAgent& agent, float draw);
  static void AimToMiss(AIAgent& agent);

  // After each shot, or when forced: whether the next one is to miss. False when there was no shot since the last turn.
  static bool UpdateMissingState(AIAgent& agent, bool force = false);

 private:
  void UpdateWeapon(const AIAgent& agent);
  const AIBodyPartTarget* ChoosePart(const AIBodyPartsTargetInfo& parts, float draw) const;

  core::UniqueId _lastActiveWeaponItemId;
  core::IndexByWeightSelector _indexSelector;
  std::vector<int32_t> _bodyPartIds;  // one for each weight
};

}  // namespace ai
