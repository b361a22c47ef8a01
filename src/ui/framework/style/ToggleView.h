#pragma once

#include "ui/framework/data/BaseView.h"

namespace ui {

class ToggleStyleController;

// Shows whether something is on or off.
class ToggleView final : public BaseView {
 public:
  ENGINE_TYPE(ToggleView)

  bool IsOn() const { return _isOn; }
  void SetOn(bool isOn);

  void OnCreate() override { SetOn(_isOn); }

 private:
  engine::Ref<ToggleStyleController> _styleController;
  bool _isOn = false;
};

}  // namespace ui
