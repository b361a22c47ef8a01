#pragma once

#include <cstdint>

#include "ui/framework/BaseView.h"
#include "ui/framework/UiStyleConfig.h"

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

 private:
  engine::Ref<engine::Label> _overallWeight;
  UiStyleGroupConfig<int32_t> _styleGroupConfig;  // by the level
};

}  // namespace ui
