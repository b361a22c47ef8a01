#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace engine {
struct CullingEvent;
}

namespace battle {

// Decides by the state of a culling group whether an object is shown or active. Always true without any check.
struct CullingCondition {
  ENGINE_RECORD(CullingCondition)
  enum class LogicalOperator : int32_t { And = 0, Or = 1 };

  bool Check(const engine::CullingEvent& event) const;

  bool CheckVisibility = false;
  bool VisibilityValue = false;
  bool CheckDistance = false;
  LogicalOperator VisibilityAndDistanceOperator = LogicalOperator::And;
  // The first and the last band of distance in which the condition is true; 0 is the nearest band.
  int32_t LeftDistance = 0;
  int32_t RightDistance = 0;
};
void Describe(engine::TypeBuilder<CullingCondition::LogicalOperator>& t);

}  // namespace battle
