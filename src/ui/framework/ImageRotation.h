#pragma once

#include "engine/ui/Graphics.h"

namespace ui {

// Shows the picture on the same object turned a quarter, clockwise, and as large as fits with its proportions kept.
class ImageRotation final : public engine::Component, public engine::IGraphicEffect {
 public:
  ENGINE_TYPE(ImageRotation)
  void Change(const engine::Graphic& graphic, std::span<engine::CanvasVertex> vertices) override;
  void OnEnable() override { Find<engine::Image>()->MarkChanged(); }
  void OnDisable() override { Find<engine::Image>()->MarkChanged(); }
};

}  // namespace ui
