#pragma once

#include <cstdint>

#include "ui/framework/data/BaseView.h"
#include "ui/framework/style/GenericSwitcher.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class Label;
}

namespace ui {

// A badge with the number of points that can be spent. It has a different look without points.
class UpdatePointsView final : public BaseView {
 public:
  ENGINE_TYPE(UpdatePointsView)
  void SetUpdatePointsCount(int32_t value);

 private:
  engine::Ref<engine::Label> _updatePointsLabel;
  UiStyleGroupConfig<bool> _uiStyleGroupConfig;
  GenericSwitcher<bool> _stateSwitcher;
};

}  // namespace ui
