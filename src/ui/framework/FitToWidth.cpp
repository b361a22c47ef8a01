/*
 * Scales an object down to a narrower parent and enlarges its size by the inverse, so that it
 * still covers the parent.
 */
#include "ui/framework/FitToWidth.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"

namespace ui {

void FitToWidth::Describe(engine::TypeBuilder<FitToWidth>& t) {
  t.Base<engine::Component>();
  t.Field("_width", &FitToWidth::_width);
}

void FitToWidth::Fit() const {
  engine::RectTransform* rect = engine::RectTransform::Of(Object());
  const engine::RectTransform* parent = rect ? rect->ParentRect() : nullptr;
  if (!parent || parent->Size().x <= 0) return;
  // A parent 1440 wide and a _width of 1920 give scale 0.75 and 480 extra; with stretched anchors
  // that is 1920 * 0.75 = 1440 again. A width of 0 was ruled out above, as 1 / scale needs it.
  const float scale = std::min(1.0f, parent->Size().x / _width);
  const engine::Vec2 beyondParent = parent->Size() * (1 / scale - 1);
  // Fit also runs from OnRectChanged, so values that are already right aren't written again.
  if (rect->LocalScale().x == scale && rect->SizeDelta() == beyondParent) return;
  rect->SetLocalScale({scale, scale, 1});
  rect->SetSizeDelta(beyondParent);
}

}  // namespace ui
