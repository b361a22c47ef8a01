/*
 * Connects the elements of the compass bar, the on-screen and off-screen indicators and the
 * minimap with the views that display them. The compass and indicator elements pass whole metres
 * and visibility on to distance meters, while the minimap element sets a number and takes a click
 * callback. The views are references registered in Describe.
 */
#include "ui/guidance/NavigationElementParts.h"

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/DistanceMeter.h"

namespace ui {

void CompassBarElement::Describe(engine::TypeBuilder<CompassBarElement>& t) {
  t.Base<engine::CompassBarEntry>();
  t.Field("_distanceMeterView", &CompassBarElement::_distanceMeterView);
  t.Field("_distanceGroup", &CompassBarElement::_distanceGroup);
}

bool CompassBarElement::IsDistanceTextVisible() const {
  return _distanceMeterView->IsVisible();
}
void CompassBarElement::SetDistanceTextVisible(bool visible) {
  // The meter is used without a null check here and in the methods around it, so
  // _distanceMeterView must be set. Only _distanceGroup may be missing.
  _distanceMeterView->SetVisible(visible);
}
void CompassBarElement::SetDistance(int metres) {
  _distance = metres;
  _distanceMeterView->SetDistance(static_cast<float>(metres));
}
void CompassBarElement::SetDistanceLeftOut(bool leftOut) const {
  // Works through the group's alpha and doesn't call SetVisible, so leaving the distance out is a
  // separate switch from its visibility. Without a group, nothing happens.
  if (engine::CanvasGroup* group = _distanceGroup.Get()) group->SetAlpha(leftOut ? 0 : 1);
}
void CompassBarElement::SetBlinkAnimationVisible(bool visible) const {
  _distanceMeterView->SetBlinkAnimationVisible(visible);
}

void IndicatorElement::Describe(engine::TypeBuilder<IndicatorElement>& t) {
  t.Base<engine::NavigationIndicator>();
  t.Field("_onScreenDistanceMeterView", &IndicatorElement::_onScreenDistanceMeterView);
  t.Field("_offScreenDistanceMeterView", &IndicatorElement::_offScreenDistanceMeterView);
}

DistanceMeterView* IndicatorElement::Find(engine::IndicatorText text) const {
  switch (text) {
    case engine::IndicatorText::OnScreen:
      return _onScreenDistanceMeterView.Get();
    case engine::IndicatorText::OffScreen:
      return _offScreenDistanceMeterView.Get();
  }
  // Reached for a value outside the two cases. The callers check for null, which also covers a
  // meter that isn't set.
  return nullptr;
}

bool IndicatorElement::IsDistanceTextVisible(engine::IndicatorText text) const {
  const DistanceMeterView* view = Find(text);
  // A missing meter counts as not visible.
  return view && view->IsVisible();
}
void IndicatorElement::SetDistanceTextVisible(engine::IndicatorText text, bool visible) {
  if (DistanceMeterView* view = Find(text)) view->SetVisible(visible);
}
void IndicatorElement::SetDistance(engine::IndicatorText text, int metres) {
  if (DistanceMeterView* view = Find(text)) view->SetDistance(static_cast<float>(metres));
}

void MinimapElement::Describe(engine::TypeBuilder<MinimapElement>& t) {
  t.Base<engine::Component>();
  t.Field("_indexLabel", &MinimapElement::_indexLabel);
  t.Field("_button", &MinimapElement::_button);
}

void MinimapElement::SetIndex(int32_t index) const {
  engine::SetText(_indexLabel, std::to_string(index));
}

void MinimapElement::SetClickCallback(std::function<void()> callback) const {
  // Unlike the indicator's meters, the button is used unchecked and must be set before a callback
  // is given.
  _button->OnClick().Add(this, std::move(callback));
}

}  // namespace ui
