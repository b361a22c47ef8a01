#pragma once

#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"

namespace engine {

class CanvasGroup;
class RectTransform;

// The entry of a navigation element on a compass. The navigation HUD makes it and tells it the distance; whoever draws
// the compass places it.
class CompassBarEntry : public Component {
 public:
  ENGINE_TYPE(CompassBarEntry)
  virtual bool IsDistanceTextVisible() const = 0;
  virtual void SetDistanceTextVisible(bool visible) = 0;
  virtual void SetDistance(int metres) = 0;
};

// The texts of an indicator: one for points in view, one for the mark at the edge that leads to other points.
enum class IndicatorText : uint8_t { OnScreen = 0, OffScreen = 1 };

// Marks the point of a navigation element over the picture of the scene, or tells at its edge where to look.
class NavigationIndicator : public Component {
 public:
  ENGINE_TYPE(NavigationIndicator)
  virtual bool IsDistanceTextVisible(IndicatorText text) const = 0;
  virtual void SetDistanceTextVisible(IndicatorText text, bool visible) = 0;
  virtual void SetDistance(IndicatorText text, int metres) = 0;

  // `position` is relative to the middle of the parent, `fromMiddle` its distance from that of the screen.
  void Place(Vec2 position, bool isInView, float fromMiddle) const;

 private:
  Ref<CanvasGroup> _group;  // optional: lets the player see whom he aims at behind the mark
  Ref<SceneObject> _onScreen;
  Ref<SceneObject> _offScreen;
  Ref<RectTransform> _arrow;  // points up by itself, and is turned towards the point; optional
};

// Makes the position of its object a point that the navigation HUD shows: on the compass, over the scene and on the
// map, with a template for each. A template that is left out shows nothing there. Disabling the component hides all.
class NavigationElement final : public Component {
 public:
  ENGINE_TYPE(NavigationElement)

  // The enabled elements of all scenes, in the order in which they were enabled.
  static const std::vector<NavigationElement*>& Enabled();

  Vec3 Position() const { return GetTransform().Position(); }
  void SetPosition(Vec3 position) const;
  bool IsDistanceVisible() const { return _showsDistance; }
  void SetDistanceVisible(bool visible) { _showsDistance = visible; }
  bool IsHiddenOnCompass() const { return _isHiddenOnCompass; }
  const AssetRef<Template>& MapIconTemplate() const { return _mapIconTemplate; }

  // What shows the element now; null without a template, and while no navigation HUD runs.
  CompassBarEntry* CompassBar() const { return _compassBar.Get(); }
  NavigationIndicator* Indicator() const { return _indicator.Get(); }
  SceneObject* MapIcon() const { return _mapIcon.Get(); }
  // Raised each time that these three were made.
  HandlerList<>& Ready() { return _ready; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class HudNavigationSystem;

  void MakeParts(SceneObject& compassEntries, SceneObject& indicators, SceneObject& mapIcons);
  void ReleaseParts();
  void ShowDistance(int metres) const;

  AssetRef<Template> _compassBarTemplate;
  AssetRef<Template> _indicatorTemplate;
  AssetRef<Template> _mapIconTemplate;
  bool _isHiddenOnCompass = false;
  bool _showsDistance = true;

  bool _hasParts = false;
  Ref<CompassBarEntry> _compassBar;
  Ref<NavigationIndicator> _indicator;
  Ref<SceneObject> _mapIcon;
  HandlerList<> _ready;
};

}  // namespace engine
