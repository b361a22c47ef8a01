/*
 * Collects the outer scroll views that scroll sideways, nearest first, and sends them the drag
 * events that reach the inner view. The list is rebuilt on enable and when the parent changes. One
 * subclass forwards each event; the other decides at the start of a drag who gets it, and switches
 * its own scroll view off until the drag ends.
 */
#include "ui/framework/layout/ScrollEventsRouting.h"

#include <cmath>

#include "engine/math/Vector.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/ScrollView.h"

namespace ui {

// --- ScrollEventsRouting

void ScrollEventsRouting::Describe(engine::TypeBuilder<ScrollEventsRouting>& t) {
  t.Base<engine::Component>().Implements<engine::IPointerHandler>();
  t.Mark(engine::Requires::kSiblings, {&engine::ScrollView::StaticType()}).Mark(engine::Requires::kOnePerObject);
  t.Field("_routeAllAncestors", &ScrollEventsRouting::_routeAllAncestors);
}

void ScrollEventsRouting::RefreshRouteTargets() {
  _routeTargets.clear();
  // The walk starts at the parent, as an event sent to this object would come straight back here.
  // Outer views that don't scroll along X are skipped, not treated as the end.
  for (const engine::SceneObject* object = Parent(); object; object = object->Parent()) {
    auto* scrollView = object->Find<engine::ScrollView>();
    if (!scrollView || !scrollView->Scrolls(engine::Axis::X)) continue;
    _routeTargets.emplace_back(scrollView);
    if (!_routeAllAncestors) return;
  }
}

void ScrollEventsRouting::Deliver(engine::PointerKind kind, engine::PointerEvent& e) const {
  // A target may have been destroyed since the list was built.
  for (const auto& target : _routeTargets)
    if (target) engine::SendPointer(target->Object(), kind, e);
}

void ScrollEventsPropagation::Describe(engine::TypeBuilder<ScrollEventsPropagation>& t) {
  t.Base<ScrollEventsRouting>();
}

// --- HorizontalEventsRouter

void HorizontalEventsRouter::Describe(engine::TypeBuilder<HorizontalEventsRouter>& t) {
  t.Base<ScrollEventsRouting>();
  t.Field("_horizontalBiasAngle", &HorizontalEventsRouter::_horizontalBiasAngle);
}

void HorizontalEventsRouter::OnPointer(engine::PointerKind kind, engine::PointerEvent& e) {
  // The direction isn't known yet, so the targets get this event in any case.
  if (kind == engine::Pointer::PossibleDrag) {
    _startPos = e.position;
    return Deliver(kind, e);
  }
  if (kind == engine::Pointer::BeginDrag) {
    _routingToParent = HasTargets() && IsSideways(e.position - _startPos);
    auto* scrollView = Find<engine::ScrollView>();
    // Only a view that was enabled is marked, so EndRouting doesn't switch on one that was already
    // off.
    if (_routingToParent && scrollView->IsEnabled()) {
      scrollView->StopMovement();
      scrollView->SetEnabled(false);
      _selfDisabledForRoute = true;
    }
  }
  // EndDrag has to be delivered before EndRouting clears the flag, or the outer views would miss
  // the end of the drag.
  if (_routingToParent) Deliver(kind, e);
  if (kind == engine::Pointer::EndDrag) EndRouting();
}

// Absolute values make left and right alike. With a limit of 35 degrees, (-10, 5) lies at about 27
// and counts as sideways, (10, 8) at about 39 doesn't. No movement fails the first test.
bool HorizontalEventsRouter::IsSideways(engine::Vec2 movement) const {
  const engine::Vec3 direction = {std::abs(movement.x), std::abs(movement.y), 0};
  return direction.x > direction.y && engine::Angle(direction, {1, 0, 0}) <= _horizontalBiasAngle;
}

void HorizontalEventsRouter::EndRouting() {
  if (_selfDisabledForRoute) Find<engine::ScrollView>()->SetEnabled(true);
  _selfDisabledForRoute = _routingToParent = false;
}

}  // namespace ui
