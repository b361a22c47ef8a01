#pragma once

#include "engine/ui/Graphics.h"

namespace ui {

// Shows the picture on the same object as large as possible with its proportions kept. Can turn the picture by a
// quarter: wide ones stand up clockwise, tall ones lie down to the left, where the numbers of a cell don't cover their
// top.
class ImageRotation final : public engine::Component, public engine::IGraphicEffect {
 public:
  ENGINE_TYPE(ImageRotation)
  void SetRotated(bool rotated);
  void Change(const engine::Graphic& graphic, std::span<engine::CanvasVertex> vertices) override;

 private:
  bool _rotated = false;
};

}  // namespace ui
