#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Canvas.h"

namespace ui {

// Gives the mask of a scroll view soft edges, but only on the sides where more of the content follows.
class ScrollViewRectMaskPaddingController final : public engine::Component {
 public:
  ENGINE_TYPE(ScrollViewRectMaskPaddingController)

  // Runs by itself whenever the view has scrolled.
  void UpdateMask();

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Ref<engine::RectMask> _rectMask2D;
  engine::Vec4 _offset;  // the least padding: left, bottom, right, top

  engine::MaskSoftness _softness;  // the softness of an edge with more content behind it; by default the mask's own
};

}  // namespace ui
