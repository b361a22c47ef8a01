#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Layout.h"
#include "ui/framework/lists/GenericListController.h"

// Components that keep parts of a screen in their place. They only write values that have changed, so that an unchanged
// screen needs no new layout.
namespace ui {

class OnRectTransformChangeExpose;

// The nearest point within the bounds. If the bounds cross, returns one of them.
engine::Vec2 KeepWithin(engine::Vec2 point, engine::Vec2 low, engine::Vec2 high);

// Follows the position of another element, but stays within bounds.
class PositionTracker final : public engine::Component {
 public:
  ENGINE_TYPE(PositionTracker)
  void OnCreate() override;
  void OnDestroy() override;
  void OnEnable() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnRectChanged() override { UpdatePosition(); }

 private:
  void UpdatePosition() const;
  engine::Vec2 CalculateTargetPosition(const engine::RectTransform& own) const;

  engine::Ref<engine::RectTransform> _observableTarget;
  engine::Ref<engine::RectTransform> _positionLimiter;  // the bounds; by default the parent
  engine::Vec2 _positionOffset;                         // from the target's centre
  engine::Ref<OnRectTransformChangeExpose> _rectTransformChangeExpose;
  bool _setPositionOnEnable = true;
  bool _setPositionOnUpdate = false;
  bool _setPositionOnLateUpdate = true;
};

// Gives its object the scale of another object, with a factor and an offset.
class ScaleTracker final : public engine::Component {
 public:
  ENGINE_TYPE(ScaleTracker)
  engine::Vec3 CalculateScale(engine::Vec3 scale) const { return scale * _scaleFactor + _scaleOffset; }
  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  void UpdateScale() const;

  engine::Ref<engine::Transform> _observableTarget;
  engine::Vec3 _scaleOffset;
  engine::Vec3 _scaleFactor = {1, 1, 1};
  bool _setOnEnable = true;
  bool _setOnLateUpdate = true;
};

// Fits its object to the part of the screen that no notch covers. Its parent has to fill the screen.
class SafeAreaFitter final : public engine::Component {
 public:
  ENGINE_TYPE(SafeAreaFitter)
  void OnEnable() override { OnUpdate(); }
  void OnUpdate() override;

 private:
  engine::Rect _lastSafeArea;
};

// Stretches a background over the whole canvas, wherever the object lies in the canvas.
class FillScreenRect final : public engine::Component {
 public:
  ENGINE_TYPE(FillScreenRect)
  void OnStart() override;
};

// Keeps a row of placeholders as wide as the grid on its object.
class FillGridBackgroundWithPlaceholders final : public engine::Component {
 public:
  ENGINE_TYPE(FillGridBackgroundWithPlaceholders)
  void OnUpdate() override;

 private:
  GenericListController _listController;
  engine::Ref<engine::GridGroup> _grid;
  float _checkedWidth = 0;
};

namespace LayoutRebuilderUtils {

// Updates the layout at once and, if wanted, again at the end of the frame. Does nothing while the owner is inactive.
void ForceRebuildLayoutImmediate(engine::Component& owner, engine::RectTransform* transform,
                                 bool additionallyRebuildAtNextFrame);
// Updates the layout at once and at the end of the frame, for the whole content of the surrounding scroll view, if any.
void ForceRebuildLayoutImmediateWithFindScroll(engine::Component& owner, engine::RectTransform* transform);

}  // namespace LayoutRebuilderUtils

}  // namespace ui
