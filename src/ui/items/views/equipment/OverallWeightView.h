#pragma once

#include <cstdint>

#include "ui/framework/data/BaseView.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class Label;
}

namespace ui {

// The weight that a character carries, and the greatest weight that it can carry.
class OverallWeightView final : public BaseView {
 public:
  ENGINE_TYPE(OverallWeightView)

  // The overweight level selects the colour.
  void UpdateWeightView(float carryingWeight, float carryingWeightLimit, int32_t overweightLevel) const;

 private:
  engine::Ref<engine::Label> _overallWeight;
  UiStyleGroupConfig<int32_t> _styleGroupConfig;  // the looks by overweight level
};

}  // namespace ui
