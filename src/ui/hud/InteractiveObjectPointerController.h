#pragma once

#include <vector>

#include "battle/stage/effects/PositionProviders.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class Polyline;
class RectTransform;
}  // namespace engine

namespace ui {

class MultiSwitcher;
class WorldSpaceAnchor;

// Connects the object in view with the list of its actions by a line, which draws itself when it appears.
class InteractiveObjectPointerController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(InteractiveObjectPointerController)

  // Whether the line begins at the object. Otherwise it begins at the middle of the screen.
  bool HasWorldAnchor() const { return !_worldPositionInScreenCenter; }
  void SetWorldAnchor(battle::PositionProviderPtr positionProvider);
  void ResetWorldAnchor();
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  engine::Vec2 PlaceOnCanvas(const engine::Transform& point) const;

  engine::Ref<WorldSpaceAnchor> _pointerAnchor;
  engine::Ref<engine::RectTransform> _pointerRect;
  engine::Ref<MultiSwitcher> _pointerType;
  engine::Vec2 _pointerLineOffset;
  engine::Ref<engine::Polyline> _lineRenderer;
  std::vector<engine::Ref<engine::RectTransform>> _linePoints;  // the points after the first one
  float _lineSegmentAnimationTime = 0.1f;                       // seconds
  bool _worldPositionInScreenCenter = false;
  float _lineAnimationTimer = 0;
  size_t _lineAnimationSegmentIndex = 0;  // the segment that is being drawn
};

}  // namespace ui
