#pragma once

#include "engine/scene/Component.h"

namespace ui {

// For what needs a certain width: where the parent is narrower, its object is shown smaller, and still fills the
// parent.
class FitToWidth final : public engine::Component {
 public:
  ENGINE_TYPE(FitToWidth)
  void OnEnable() override { Fit(); }
  void OnRectChanged() override { Fit(); }

 private:
  void Fit() const;

  float _width = 1920;
};

}  // namespace ui
