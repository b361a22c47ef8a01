#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvents.h"

namespace engine {
class ScrollView;
}

namespace ui {

// For a scroll view within others: hands its drags on to those above it that scroll sideways.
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

  bool _routeAllAncestors = false;  // not only to the nearest one
  std::vector<engine::Ref<engine::ScrollView>> _routeTargets;
};

// Both scroll.
class ScrollEventsPropagation final : public ScrollEventsRouting {
 public:
  ENGINE_TYPE(ScrollEventsPropagation)
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override { Deliver(kind, e); }
};

// How a drag begins decides: those that go sideways scroll what is above, all others this view.
class HorizontalEventsRouter final : public ScrollEventsRouting {
 public:
  ENGINE_TYPE(HorizontalEventsRouter)
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnDisable() override { EndRouting(); }

 private:
  bool IsSideways(engine::Vec2 movement) const;
  void EndRouting();

  float _horizontalBiasAngle = 35;  // degrees
  engine::Vec2 _startPos;
  bool _routingToParent = false;
  bool _selfDisabledForRoute = false;
};

}  // namespace ui
