#pragma once

#include <cstdint>
#include <vector>

#include "ui/framework/BaseView.h"

namespace engine {
class Label;
}

namespace ui {

// What a character carries, and how much it could.
class OverallWeightView final : public BaseView {
 public:
  ENGINE_TYPE(OverallWeightView)

  // The colour tells the level.
  void UpdateWeightView(float carryingWeight, float carryingWeightLimit, int32_t overweightLevel) const;
};

}  // namespace ui
