/*
 * Derives the padding and softness of a mask from the scroll position of the ScrollView on the
 * same object. The mask's own softness is read once at creation and is the base of each update, so
 * no update builds on the result of an earlier one. While enabled, the component listens to the
 * view's changes; enabling also updates at once, because the view may have moved while nothing
 * listened.
 */
#include "ui/framework/layout/ScrollViewRectMaskPaddingController.h"

#include "engine/math/Vector.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/ScrollView.h"

namespace ui {

static constexpr float kTolerance = 0.001f;  // of normalized positions

void ScrollViewRectMaskPaddingController::Describe(engine::TypeBuilder<ScrollViewRectMaskPaddingController>& t) {
  t.Base<engine::Component>().Mark(engine::Requires::kSiblings, {&engine::ScrollView::StaticType()});
  t.Field("_rectMask2D", &ScrollViewRectMaskPaddingController::_rectMask2D);
  t.Field("_offset", &ScrollViewRectMaskPaddingController::_offset);
}

void ScrollViewRectMaskPaddingController::OnCreate() {
  _softness = _rectMask2D->Softness();
}

void ScrollViewRectMaskPaddingController::OnEnable() {
  Find<engine::ScrollView>()->OnChanged().Add(this, [this](engine::Vec2) { UpdateMask(); });
  UpdateMask();
}

// Unlike the other methods here, copes with an object that has no ScrollView.
void ScrollViewRectMaskPaddingController::OnDisable() {
  if (auto* scroll = Find<engine::ScrollView>()) scroll->OnChanged().Remove(this);
}

void ScrollViewRectMaskPaddingController::UpdateMask() {
  const auto& scroll = *Find<engine::ScrollView>();
  const engine::Vec2 position = scroll.NormalizedPosition();
  // A padding of minus the softness moves the soft edge out of sight.
  const auto harden = [&](engine::Axis axis, int& softness, float& low, float& high) {
    const bool isAtLow = engine::Along(position, axis) <= kTolerance;
    const bool isAtHigh = engine::Along(position, axis) >= 1 - kTolerance;
    // For content of 1000 units, a viewport of 989 or more counts as large enough.
    const bool fits = scroll.Content() && scroll.Viewport().Size(axis) >= 0.989f * scroll.Content()->Size(axis);
    // Has to come before the shifts below: with a softness of 0 they subtract nothing, and the
    // padding of content that fits stays at _offset.
    if (fits && (isAtLow || isAtHigh) && (scroll.Scrolls(axis) || scroll.GetScrollbar(axis))) softness = 0;
    if (!scroll.Scrolls(axis)) return;
    // With an offset of 0 and a softness of 20, the padding at this end becomes -20.
    if (isAtLow) low -= static_cast<float>(softness);
    if (isAtHigh) high -= static_cast<float>(softness);
  };
  engine::MaskSoftness softness = _softness;
  engine::Vec4 padding = _offset;
  harden(engine::Axis::X, softness.x, padding.x, padding.z);
  harden(engine::Axis::Y, softness.y, padding.y, padding.w);

  engine::RectMask& mask = *_rectMask2D;
  // Compares squares, so the limit stands for a distance of 0.00001.
  if (engine::DistanceSquared(mask.Padding(), padding) >= 1e-10f) mask.SetPadding(padding);
  mask.SetSoftness(softness);
}

}  // namespace ui
