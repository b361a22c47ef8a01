#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Layout.h"
#include "ui/framework/GenericListController.h"

// What keeps parts of a screen where they belong. All of these write only what has changed, so that a screen that
// stands still costs no layout.
namespace ui {

class OnRectTransformChangeExpose;

// The nearest point between these. What is too large for its bounds, so that they cross, gets one of them.
engine::Vec2 KeepWithin(engine::Vec2 point, engine::Vec2 low, engine::Vec2 high);

// Follows another element, but stays within bounds.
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
  engine::Ref<engine::RectTransform> _positionLimiter;  // by default the parent
  engine::Vec2 _positionOffset;                         // from the target's centre
  engine::Ref<OnRectTransformChangeExpose> _rectTransformChangeExpose;
  bool _setPositionOnEnable = true;
  bool _setPositionOnUpdate = false;
  bool _setPositionOnLateUpdate = true;
};

// Is as large as another object, or so many times as large.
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

// Hangs its object on the part of the screen that no notch covers. Its parent fills the screen.
class SafeAreaFitter final : public engine::Component {
 public:
  ENGINE_TYPE(SafeAreaFitter)
  void OnEnable() override { OnUpdate(); }
  void OnUpdate() override;

 private:
  engine::Rect _lastSafeArea;
};

// Stretches a background over the whole canvas, wherever in it the object lies.
class FillScreenRect final : public engine::Component {
 public:
  ENGINE_TYPE(FillScreenRect)
  void OnStart() override;
};

// Keeps one row of placeholders as wide as the grid on its object.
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

// Works out the layout at once, and if wanted once more at the end of the frame. Nothing while the owner is inactive.
void ForceRebuildLayoutImmediate(engine::Component& owner, engine::RectTransform* transform,
                                 bool additionallyRebuildAtNextFrame);
// Both times, for the whole content of the scroll view that it lies in, if there is one.
void ForceRebuildLayoutImmediateWithFindScroll(engine::Component& owner, engine::RectTransform* transform);

}  // namespace LayoutRebuilderUtils

}  // namespace ui
