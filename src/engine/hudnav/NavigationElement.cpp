/*
 * Keeps the list of enabled navigation elements and the parts that show each of them: a compass
 * entry, an indicator and a map icon. Elements enter and leave the list as they are enabled and
 * disabled. HudNavigationSystem walks it, has the parts made from templates, and passes on
 * distances and places. An indicator switches between its two marks by whether the point is in
 * view, and turns its arrow towards points that aren't.
 */
#include "engine/hudnav/NavigationElement.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"

namespace engine {

void CompassBarEntry::Describe(TypeBuilder<CompassBarEntry>& t) {
  t.Base<Component>();
}

void NavigationIndicator::Describe(TypeBuilder<NavigationIndicator>& t) {
  t.Base<Component>();
  t.Field("group", &NavigationIndicator::_group);
  t.Field("onScreen", &NavigationIndicator::_onScreen);
  t.Field("offScreen", &NavigationIndicator::_offScreen);
  t.Field("arrow", &NavigationIndicator::_arrow);
}

void NavigationIndicator::Place(Vec2 position, bool isInView, float fromMiddle) const {
  // The cast is unchecked, so an indicator must sit on an object with a RectTransform.
  static_cast<RectTransform&>(GetTransform()).SetAnchoredPosition(position);
  if (SceneObject* onScreen = _onScreen.Get()) onScreen->SetActive(isInView);
  if (SceneObject* offScreen = _offScreen.Get()) offScreen->SetActive(!isInView);
  // Fades the mark near the middle: at 160 units or more alpha is 1, at 110 it is 0.5, and from 90
  // inwards it stays at 0.3.
  constexpr float kFaint = 0.3f, kNear = 60, kFar = 160;  // the last two in canvas units
  if (CanvasGroup* group = _group.Get())
    group->SetAlpha(std::clamp((fromMiddle - kNear) / (kFar - kNear), kFaint, 1.0f));
  if (isInView || !_arrow) return;
  // With x before y, the angle counts clockwise from up: a point to the right, (100, 0), gives 90.
  // Positive rotation about z turns the other way, hence the minus below.
  const float clockwise = std::atan2(position.x, position.y) * 180 / std::numbers::pi_v<float>;
  _arrow->SetLocalRotation(Quat::Euler(0, 0, -clockwise));
}

// A static within the function exists from the first call on, whatever the order in which other
// statics are set up.
static std::vector<NavigationElement*>& EnabledElements() {
  static std::vector<NavigationElement*> elements;
  return elements;
}

void NavigationElement::Describe(TypeBuilder<NavigationElement>& t) {
  t.Base<Component>();
  t.Field("compassBar", &NavigationElement::_compassBarTemplate);
  t.Field("indicator", &NavigationElement::_indicatorTemplate);
  t.Field("mapIcon", &NavigationElement::_mapIconTemplate);
  t.Field("hiddenOnCompass", &NavigationElement::_isHiddenOnCompass);
  t.Field("showsDistance", &NavigationElement::_showsDistance);
}

const std::vector<NavigationElement*>& NavigationElement::Enabled() {
  return EnabledElements();
}

void NavigationElement::SetPosition(Vec3 position) const {
  if (Position() != position) GetTransform().SetPosition(position);
}

void NavigationElement::OnEnable() {
  EnabledElements().push_back(this);
}
// Leaving the list here is required: it holds plain pointers, which would outlive the element.
void NavigationElement::OnDisable() {
  std::erase(EnabledElements(), this);
  ReleaseParts();
}

void NavigationElement::MakeParts(SceneObject& compassEntries, SceneObject& indicators, SceneObject& mapIcons) {
  if (_hasParts) return;
  // Set before anything is made, so that an element without templates isn't tried again each
  // frame, and a handler of _ready that leads back here doesn't make the parts twice.
  _hasParts = true;
  const auto make = [](const AssetRef<Template>& source, SceneObject& parent) {
    return source ? Instantiate(source, &parent, Place::Local) : nullptr;
  };
  if (SceneObject* entry = make(_compassBarTemplate, compassEntries)) _compassBar = entry->Find<CompassBarEntry>();
  if (SceneObject* indicator = make(_indicatorTemplate, indicators))
    _indicator = indicator->Find<NavigationIndicator>();
  _mapIcon = make(_mapIconTemplate, mapIcons);
  // Comes last, so that handlers can already reach the new parts.
  _ready.Raise();
}

// Destroys the whole objects, not just the components found in them. Clearing _hasParts lets a
// later MakeParts start over.
void NavigationElement::ReleaseParts() {
  _hasParts = false;
  if (_compassBar) Destroy(&_compassBar->Object());
  if (_indicator) Destroy(&_indicator->Object());
  Destroy(_mapIcon.Get());
  _compassBar = {};
  _indicator = {};
  _mapIcon = {};
}

void NavigationElement::ShowDistance(int metres) const {
  if (CompassBarEntry* entry = _compassBar.Get()) {
    // This runs each frame, so the visibility is set only when it differs.
    if (entry->IsDistanceTextVisible() != _showsDistance) entry->SetDistanceTextVisible(_showsDistance);
    if (_showsDistance) entry->SetDistance(metres);
  }
  NavigationIndicator* indicator = _indicator.Get();
  if (!indicator) return;
  // Both texts get the distance, because Place may switch from one mark to the other at any frame.
  for (const IndicatorText text : {IndicatorText::OnScreen, IndicatorText::OffScreen}) {
    if (indicator->IsDistanceTextVisible(text) != _showsDistance)
      indicator->SetDistanceTextVisible(text, _showsDistance);
    if (_showsDistance) indicator->SetDistance(text, metres);
  }
}

}  // namespace engine
