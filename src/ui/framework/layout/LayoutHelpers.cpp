/*
 * Adapts the sizes of user interface elements to their content, their parents or each other. The
 * fitter marks its layout when a mode or its rectangle changes, and computes its size in FitSelf,
 * one axis at a time. ChangeSizeOfParent carries its own size up to its ancestors as soon as it
 * changes. MinMaxLayoutController waits for the next update after its content has changed, so that
 * a burst of changes is handled once, while SetExpanded takes effect at once.
 */
#include "ui/framework/layout/LayoutHelpers.h"

#include <algorithm>
#include <utility>

#include "engine/base/Numeric.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/LayoutQueue.h"
#include "engine/ui/UiHost.h"

namespace ui {

void Describe(engine::TypeBuilder<ContentSizeFitterExtended::FitMode>& t) {
  using FitMode = ContentSizeFitterExtended::FitMode;
  t.Value("Unconstrained", FitMode::Unconstrained).Value("MinSize", FitMode::MinSize);
  t.Value("PreferredSize", FitMode::PreferredSize);
  t.Value("PreferredSizeButNotLessThanParent", FitMode::PreferredSizeButNotLessThanParent);
}

void ContentSizeFitterExtended::Describe(engine::TypeBuilder<ContentSizeFitterExtended>& t) {
  t.Base<engine::Component>().Implements<engine::ILayoutFitter>();
  t.Mark(engine::Requires::kSiblings, {&engine::RectTransform::StaticType()});
  t.Field("_horizontalFit", &ContentSizeFitterExtended::_horizontalFit);
  t.Field("_verticalFit", &ContentSizeFitterExtended::_verticalFit);
}

void ContentSizeFitterExtended::Set(FitMode& fit, FitMode mode) {
  // Setting the same mode again costs no layout.
  if (std::exchange(fit, mode) != mode) engine::MarkLayout(Object());
}

void ContentSizeFitterExtended::OnRectChanged() {
  const engine::UiHost* host = engine::UiHost::Find();
  // FitSelf changes this rectangle itself, so marking the layout during a rebuild would request
  // yet another one.
  if (host && !host->Layouts().IsRebuilding()) engine::MarkLayout(Object());
}

void ContentSizeFitterExtended::FitSelf(engine::Axis axis) {
  const FitMode mode = axis == engine::Axis::X ? _horizontalFit : _verticalFit;
  if (mode == FitMode::Unconstrained) return;
  engine::RectTransform& rect = *engine::RectTransform::Of(Object());
  const engine::LayoutSizes sizes = engine::ElementSizes(rect, axis);
  float size = mode == FitMode::MinSize ? sizes.min : sizes.preferred;
  const engine::RectTransform* parent = rect.ParentRect();
  if (mode == FitMode::PreferredSizeButNotLessThanParent && parent) {
    const float preferred = engine::ElementSizes(*parent, axis).preferred;
    // The parent's preferred size counts if it has one, otherwise its current size. With an own
    // preferred size of 300, a parent that prefers 400 gives 400; one that prefers 0 and is 500
    // wide gives 500. Without a parent, the own preferred size is used.
    size = std::max(size, engine::NearlyEqual(preferred, 0) ? parent->Size(axis) : preferred);
  }
  rect.SetSize(axis, size);
}

void ChangeSizeOfParent::Describe(engine::TypeBuilder<ChangeSizeOfParent>& t) {
  t.Base<engine::Component>();
  t.Field("_vertical", &ChangeSizeOfParent::_vertical);
  t.Field("_horizontal", &ChangeSizeOfParent::_horizontal);
  t.Field("_changeParentLayoutElement", &ChangeSizeOfParent::_changeParentLayoutElement);
  t.Field("_rootParent", &ChangeSizeOfParent::_rootParent);
}

void ChangeSizeOfParent::OnRectChanged() {
  const engine::RectTransform& rect = *engine::RectTransform::Of(Object());
  // Taken as a copy before the loop, so every ancestor gets the same values even if resizing one
  // of them changes this rectangle.
  const engine::Vec2 size = rect.SizeDelta();
  // If a layout element is found, it gets the size as its minimum and the ancestors' rectangles
  // stay as they are. The loop then serves to reach _rootParent.
  auto* element = _changeParentLayoutElement ? Find<engine::LayoutElement>() : nullptr;
  for (engine::RectTransform* parent = rect.ParentRect(); parent; parent = parent->ParentRect()) {
    if (element) {
      if (_horizontal) element->SetMin(engine::Axis::X, size.x);
      if (_vertical) element->SetMin(engine::Axis::Y, size.y);
    } else {
      const engine::Vec2 old = parent->SizeDelta();
      // An axis that isn't selected keeps the ancestor's own value.
      const engine::Vec2 changed(_horizontal ? size.x : old.x, _vertical ? size.y : old.y);
      if (changed != old) parent->SetSizeDelta(changed);
    }
    // The walk ends at _rootParent. If that isn't among the ancestors, it goes up to the last one,
    // and no rebuild is started here.
    if (parent != _rootParent.Get()) continue;
    if (engine::RectTransform* above = parent->ParentRect()) engine::RebuildNow(*above);
    return;
  }
}

void OnRectTransformChangeExpose::Describe(engine::TypeBuilder<OnRectTransformChangeExpose>& t) {
  t.Base<engine::Component>();
  t.Field("_onRectTransformChange", &OnRectTransformChangeExpose::_onRectTransformChange);
}

void MinMaxLayoutController::Describe(engine::TypeBuilder<MinMaxLayoutController>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_minHeight", &MinMaxLayoutController::_minHeight);
  t.Field("_layoutElement", &MinMaxLayoutController::_layoutElement);
  t.Field("_watchFor", &MinMaxLayoutController::_watchFor);
  t.Field("_contentPadding", &MinMaxLayoutController::_contentPadding);
  t.Field("_autoExpand", &MinMaxLayoutController::_autoExpand);
  t.Field("_onLayoutUpdated", &MinMaxLayoutController::_onLayoutUpdated);
  t.Method("SetExpanded", &MinMaxLayoutController::SetExpanded);
}

void MinMaxLayoutController::OnCreate() {
  // Several changes within a frame cost one recalculation in the next.
  _watchFor->OnRectTransformChange().Add(this, [this] { SetTicking(true); });
  // Updates are only needed after a change of the content, whose handler switches them on.
  SetTicking(false);
  _expanded = _autoExpand;
}

void MinMaxLayoutController::OnDestroy() {
  // The content may be gone before this object, so the reference is checked before the handler is
  // removed.
  if (OnRectTransformChangeExpose* content = _watchFor.Get()) content->OnRectTransformChange().Remove(this);
}

void MinMaxLayoutController::OnUpdate() {
  // Has to come before the recalculation: a change reported during the rebuild switches updates on
  // again, and switching them off afterwards would lose it.
  SetTicking(false);
  // Without _autoExpand, changes of the content have no effect until SetExpanded is called.
  if (_autoExpand) RecalculateSize(false);
}

void MinMaxLayoutController::SetExpanded(bool expanded) {
  _expanded = expanded;
  RecalculateSize(false);
}

void MinMaxLayoutController::RecalculateSize(bool force) {
  const float content = engine::RectTransform::Of(_watchFor->Object())->SizeDelta().y + _contentPadding;
  // With a minimum of 100 and a padding of 20, content of 180 gives 200 when expanded, and content
  // of 50 gives 100. Collapsed, the height is 100 in both cases.
  const float height = _expanded ? std::max(_minHeight, content) : _minHeight;
  engine::LayoutElement& element = *_layoutElement;
  // An unchanged height ends the call without a rebuild or an event, unless `force` is set.
  if (!force && engine::NearlyEqual(element.Preferred(engine::Axis::Y), height)) return;
  element.SetPreferred(engine::Axis::Y, height);
  // The rebuild comes before the event, so handlers find the parent's layout already updated.
  // Without a parent, the event is raised all the same.
  if (engine::RectTransform* parent = engine::RectTransform::Of(Object())->ParentRect()) engine::RebuildNow(*parent);
  _onLayoutUpdated.Raise();
}

}  // namespace ui
