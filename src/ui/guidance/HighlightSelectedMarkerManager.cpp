#include "ui/guidance/HighlightSelectedMarkerManager.h"

#include <algorithm>

#include "core/events/EventManager.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BaseComponent.h"
#include "items/model/Item.h"
#include "meta/guidance/GuidanceEvents.h"

namespace ui {

void HighlightRequesterController::Describe(engine::TypeBuilder<HighlightRequesterController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &HighlightRequesterController::_view);
  t.Field("_name", &HighlightRequesterController::_name);
  t.Field("_legendPriority", &HighlightRequesterController::_legendPriority);
}

void HighlightRequesterController::InitializeDependencies(HighlightSelectedMarkerManager& selectedMarkerManager,
                                                          const items::Item* item) {
  _selectedMarkerManager = &selectedMarkerManager;
  const auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
  _shownName = base && !base->LocalizedName().IsEmpty() ? base->LocalizedName() : _name;
  // Marks of one template have the same name.
  _markerKindId = static_cast<int32_t>(std::hash<std::string>()(Object().Name()));
  selectedMarkerManager.Register(*this);
}

void HighlightRequesterController::Request() {
  if (_selectedMarkerManager) _selectedMarkerManager->ToggleMarkerSelection(*this);
}

void HighlightRequesterController::OnDestroy() {
  if (_selectedMarkerManager) _selectedMarkerManager->Unregister(*this);
}

// Scene objects live until the end of the frame.
HighlightSelectedMarkerManager::~HighlightSelectedMarkerManager() {
  for (HighlightRequesterController* marker : _markers) marker->ForgetManager();
}

void HighlightSelectedMarkerManager::Register(HighlightRequesterController& marker) {
  _markers.push_back(&marker);
  int32_t last = 0;
  for (const HighlightRequesterController* other : _markers)
    if (other->MarkerKindId() == marker.MarkerKindId()) last = std::max(last, other->Index());
  marker.SetIndex(last + 1);
  MarkerAdded.Raise(marker);
}

void HighlightSelectedMarkerManager::Unregister(HighlightRequesterController& marker) {
  if (_selectedMarker == &marker) Unselect();
  MarkerRemoved.Raise(marker);
  std::erase(_markers, &marker);
}

void HighlightSelectedMarkerManager::ToggleMarkerSelection(HighlightRequesterController& marker) {
  if (_selectedMarker == &marker) return Unselect();
  Select(marker);
}

void HighlightSelectedMarkerManager::Select(HighlightRequesterController& marker) {
  _selectedMarker = &marker;
  meta::UserActivateAtPositionAttentionMarkEventArgs mark;
  mark.IsActive = true;
  mark.Position = core::ToVector3Data(marker.Position());
  meta::ActivateWaypointHighlightEventArgs way;
  way.IsSetByUser = way.IsActive = way.HighlightConfiguration.DisplayRoute = true;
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
