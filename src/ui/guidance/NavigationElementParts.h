#pragma once

#include <functional>

#include "engine/hudnav/NavigationElement.h"

namespace engine {
class CanvasGroup;
class Label;
}  // namespace engine

// What shows the navigation elements of a raid: see engine::NavigationElement.
namespace ui {

class ButtonController;
class DistanceMeterView;

class CompassBarElement final : public engine::CompassBarEntry {
 public:
  ENGINE_TYPE(CompassBarElement)
  bool IsDistanceTextVisible() const override;
  void SetDistanceTextVisible(bool visible) override;
  void SetDistance(int metres) override;
  int Distance() const { return _distance; }
  void SetBlinkAnimationVisible(bool visible) const;
  // Hides the distance where another one stands already.
  void SetDistanceLeftOut(bool leftOut) const;

 private:
  engine::Ref<DistanceMeterView> _distanceMeterView;
  engine::Ref<engine::CanvasGroup> _distanceGroup;  // optional
  int _distance = 0;                                // metres
};

// Either distance may be missing.
class IndicatorElement final : public engine::NavigationIndicator {
 public:
  ENGINE_TYPE(IndicatorElement)
  bool IsDistanceTextVisible(engine::IndicatorText text) const override;
  void SetDistanceTextVisible(engine::IndicatorText text, bool visible) override;
  void SetDistance(engine::IndicatorText text, int metres) override;

 private:
  DistanceMeterView* Find(engine::IndicatorText text) const;

  engine::Ref<DistanceMeterView> _onScreenDistanceMeterView;
  engine::Ref<DistanceMeterView> _offScreenDistanceMeterView;
};

// An icon on the map, and its copy in the map's legend.
class MinimapElement final : public engine::Component {
 public:
  ENGINE_TYPE(MinimapElement)
  void SetIndex(int32_t index) const;
  // Adds a callback for taps on the icon.
  void SetClickCallback(std::function<void()> callback) const;

 private:
  engine::Ref<engine::Label> _indexLabel;  // optional
  engine::Ref<ButtonController> _button;
};

}  // namespace ui
