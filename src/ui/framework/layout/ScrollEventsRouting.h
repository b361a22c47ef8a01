#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvents.h"

namespace engine {
class ScrollView;
}

namespace ui {

// For a scroll view inside others: passes its drags on to the outer scroll views that scroll sideways.
class ScrollEventsRouting : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(ScrollEventsRouting)

  engine::PointerKinds Handles() const override { return engine::Pointer::AnyDrag; }
  void OnEnable() override { RefreshRouteTargets(); }
  void OnParentChanged() override { RefreshRouteTargets(); }

 protected:
  bool HasTargets() const { return !_routeTargets.empty(); }
  void Deliver(engine::PointerKind kind, engine::PointerEvent& e) const;

 private:
  void RefreshRouteTargets();

  bool _routeAllAncestors = false;  // passes drags on to all outer scroll views, not only to the nearest one
  std::vector<engine::Ref<engine::ScrollView>> _routeTargets;
};

// Drags scroll the inner and the outer view.
class ScrollEventsPropagation final : public ScrollEventsRouting {
 public:
  ENGINE_TYPE(ScrollEventsPropagation)
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override { Deliver(kind, e); }
};

// The start of a drag decides: sideways drags scroll the outer view, all other drags scroll this view.
class HorizontalEventsRouter final : public ScrollEventsRouting {
 public:
  ENGINE_TYPE(HorizontalEventsRouter)
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnDisable() override { EndRouting(); }

 private:
  bool IsSideways(engine::Vec2 movement) const;
  void EndRouting();

  float _horizontalBiasAngle = 35;  // the greatest angle of a sideways drag, in degrees
  engine::Vec2 _startPos;
  bool _routingToParent = false;
  bool _selfDisabledForRoute = false;
};

}  // namespace ui
