/*
 * Evaluates a condition, set up as data, against one culling event: visibility and distance band
 * are judged separately, then joined by the chosen operator.
 */
#include "battle/stage/culling/CullingCondition.h"

#include "engine/render/CullingGroup.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void Describe(engine::TypeBuilder<CullingCondition::LogicalOperator>& t) {
  using LogicalOperator = CullingCondition::LogicalOperator;
  t.Value("And", LogicalOperator::And).Value("Or", LogicalOperator::Or);
}

void CullingCondition::Describe(engine::TypeBuilder<CullingCondition>& t) {
  t.Field("CheckVisibility", &CullingCondition::CheckVisibility);
  t.Field("VisibilityValue", &CullingCondition::VisibilityValue);
  t.Field("CheckDistance", &CullingCondition::CheckDistance);
  t.Field("VisibilityAndDistanceOperator", &CullingCondition::VisibilityAndDistanceOperator);
  t.Field("LeftDistance", &CullingCondition::LeftDistance);
  t.Field("RightDistance", &CullingCondition::RightDistance);
}

bool CullingCondition::Check(const engine::CullingEvent& event) const {
  // A visibility that isn't checked counts as right. Joined with And, it leaves the decision to
  // the distance; joined with Or, it makes the whole condition true at any distance.
  const bool isVisibilityRight = !CheckVisibility || event.isVisible == VisibilityValue;
  if (!CheckDistance) return isVisibilityRight;
  // Both ends are included: with 1 and 2, bands 1 and 2 match, 0 and 3 don't. If the left value is
  // greater than the right, no band matches.
  const bool isDistanceRight = LeftDistance <= event.distanceBand && event.distanceBand <= RightDistance;
  return VisibilityAndDistanceOperator == LogicalOperator::And ? isVisibilityRight && isDistanceRight
                                                               : isVisibilityRight || isDistanceRight;
}

}  // namespace battle
