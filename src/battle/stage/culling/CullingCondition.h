#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace engine {
struct CullingEvent;
}

namespace battle {

// Tells by what a culling group reports whether something is to be shown or to run. Without any check it always is.
struct CullingCondition {
  ENGINE_RECORD(CullingCondition)
  enum class LogicalOperator : int32_t { And = 0, Or = 1 };

  bool Check(const engine::CullingEvent& event) const;

  bool CheckVisibility = false;
  bool VisibilityValue = false;
  bool CheckDistance = false;
  LogicalOperator VisibilityAndDistanceOperator = LogicalOperator::And;
  // The bands of distance that pass, both included; 0 is the nearest.
  int32_t LeftDistance = 0;
  int32_t RightDistance = 0;
};
void Describe(engine::TypeBuilder<CullingCondition::LogicalOperator>& t);

}  // namespace battle
