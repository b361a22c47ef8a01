/*
 * Places a mark over a world point and shows the distance to it in whole metres, or hides the
 * distance if it isn't positive.
 */
#include "ui/guidance/NavigationElement.h"

#include <string>

#include "engine/base/Numeric.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "ui/framework/WorldSpaceAnchor.h"

namespace ui {

void NavigationElement::Describe(engine::TypeBuilder<NavigationElement>& t) {
  t.Base<engine::Component>();
  t.Field("_anchor", &NavigationElement::_anchor);
  t.Field("_distance", &NavigationElement::_distance);
  t.Field("_distanceLabel", &NavigationElement::_distanceLabel);
}

void NavigationElement::Show(engine::Vec3 position, float distance) {
  _position = position;
  _anchor->SetAnchorPosition(position);
  _distance->SetActive(distance > 0);
  const int metres = engine::TruncToInt32(distance);
  // The text is only rebuilt when the whole metre changes: 7.9 and 7.2 both read "7 m".
  if (distance <= 0 || metres == _shownDistance) return;
  _shownDistance = metres;
  _distanceLabel->SetText(std::to_string(metres) + " m");
}

}  // namespace ui
