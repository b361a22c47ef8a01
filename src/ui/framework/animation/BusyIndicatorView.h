#pragma once

#include "ui/framework/data/BaseView.h"

namespace ui {

// A sign that turns in steps while the player has to wait.
class BusyIndicatorView final : public BaseView {
 public:
  ENGINE_TYPE(BusyIndicatorView)
  void OnEnable() override;
  void OnUpdate() override;

 private:
  float _updateInterval = 0.3f;  // seconds
  float _timer = 0;
};

}  // namespace ui
