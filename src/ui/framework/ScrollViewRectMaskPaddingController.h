#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Canvas.h"

namespace ui {

// Keeps the soft edges of a scroll view's mask only where more of the content follows.
class ScrollViewRectMaskPaddingController final : public engine::Component {
 public:
  ENGINE_TYPE(ScrollViewRectMaskPaddingController)

  // By itself whenever the view has scrolled.
  void UpdateMask();

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Ref<engine::RectMask> _rectMask2D;
  engine::Vec4 _offset;  // padding that is always there: left, bottom, right, top

  engine::MaskSoftness _softness;  // of an edge with more behind it: what the mask has at first
};

}  // namespace ui
