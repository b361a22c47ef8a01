/*
 * Keeps the list of selectable marks, numbers them by kind, and tells the rest of the game through
 * events which one is chosen. The list holds plain pointers that it doesn't own, so a mark has to
 * unregister before it dies. At most one mark is selected at a time.
 */
#include "ui/guidance/HighlightSelectedMarkerManager.h"

#include <algorithm>

#include "core/events/EventManager.h"
#include "meta/guidance/GuidanceEvents.h"
#include "ui/guidance/HighlightRequesterController.h"

namespace ui {

// Markers may outlive this manager, since scene objects live until the end of the frame.
HighlightSelectedMarkerManager::~HighlightSelectedMarkerManager() {
  // Clears the back pointers, so that a later OnDestroy or Request doesn't call into a destroyed
  // manager.
  for (HighlightRequesterController* marker : _markers) marker->ForgetManager();
}

void HighlightSelectedMarkerManager::Register(HighlightRequesterController& marker, int32_t number) {
  _markers.push_back(&marker);
  int32_t last = 0;
  for (const HighlightRequesterController* other : _markers)
    if (other->MarkerKindId() == marker.MarkerKindId()) last = std::max(last, other->Index());
  // With marks 1 and 3 of this kind present, a fresh mark gets 4: gaps aren't filled. The new mark
  // is already in the list, but its own index of 0 doesn't raise the maximum.
  marker.SetIndex(number != 0 ? number : last + 1);
  MarkerAdded.Raise(marker);
}

void HighlightSelectedMarkerManager::Unregister(HighlightRequesterController& marker) {
  // Switches the mark and the way off while the marker is still valid, so _selectedMarker never
  // dangles.
  if (_selectedMarker == &marker) Unselect();
  // Listeners still find the marker in Markers() here, as it is erased afterwards.
  MarkerRemoved.Raise(marker);
  std::erase(_markers, &marker);
}

void HighlightSelectedMarkerManager::ToggleMarkerSelection(HighlightRequesterController& marker) {
  if (_selectedMarker == &marker) return Unselect();
  // Choosing another mark replaces the old one directly, without the switch-off events of
  // Unselect.
  Select(marker);
}

void HighlightSelectedMarkerManager::Select(HighlightRequesterController& marker) {
  _selectedMarker = &marker;
  meta::UserActivateAtPositionAttentionMarkEventArgs mark;
  mark.IsActive = true;
  mark.Position = core::ToVector3Data(marker.Position());
  meta::ActivateWaypointHighlightEventArgs way;
  way.IsSetByUser = way.IsActive = way.HighlightConfiguration.DisplayRoute = true;
  // Has to be read before mark is moved into Publish below.
  way.Position = mark.Position;
  _eventManager.Publish(std::move(mark));
  _eventManager.Publish(std::move(way));
}

void HighlightSelectedMarkerManager::Unselect() {
  _selectedMarker = nullptr;
  _eventManager.Publish(meta::UserActivateAtPositionAttentionMarkEventArgs());
  meta::ActivateWaypointHighlightEventArgs way;
  way.IsSetByUser = true;
  _eventManager.Publish(std::move(way));
}

}  // namespace ui
