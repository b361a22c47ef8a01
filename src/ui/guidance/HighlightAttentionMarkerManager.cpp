/*
 * Creates, moves and releases one mark object for each entity. Loading is asynchronous and nothing
 * waits for it: the first ActivateMarker call starts the load, and a later call notices that it is
 * done, connects the object and starts to position it. This is why callers must repeat the call
 * every frame.
 */
#include "ui/guidance/HighlightAttentionMarkerManager.h"

#include "engine/hudnav/NavigationElement.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "ui/guidance/HighlightRequesterController.h"

namespace ui {

HighlightAttentionMarkerManager::~HighlightAttentionMarkerManager() {
  for (const auto& [entity, marker] : _markers) engine::ReleaseInstance(marker.Object);
}

void HighlightAttentionMarkerManager::ActivateMarker(engine::Entity entity, engine::Vec3 position, float distance,
                                                     bool additionally) {
  if (!_markersParent) return;
  Marker* marker = _markers.Find(entity);
  if (!marker) {
    // The choice of template is made only here, so a different value of additionally in later
    // calls has no effect until the mark is deactivated.
    const char* address = additionally ? "Gameplay/SelectedNavigationMarker" : "Gameplay/NavigationMarker";
    _markers.Set(entity, {.Load = engine::InstantiateAsync(address, _markersParent)});
    return;
  }
  if (!marker->IsLoaded && marker->Load.IsDone()) FinishLoad(*marker);
  engine::NavigationElement* element = marker->Element.Get();
  if (!element) return;
  // Only the sign matters here: -1 hides the distance, 12.5 shows it.
  element->SetDistanceVisible(distance > 0);
  element->SetPosition(position);
}

void HighlightAttentionMarkerManager::FinishLoad(Marker& marker) {
  // Set before the object is checked, so that a failed load is handled once and not on every call.
  // Its element stays null and ActivateMarker then stops early.
  marker.IsLoaded = true;
  marker.Object = marker.Load.Result().object;
  const engine::SceneObject* object = marker.Object.Get();
  if (!object) return;
  if (auto* requester = object->FindBelow<HighlightRequesterController>())
    requester->InitializeDependencies(_highlightSelectedMarkerManager, nullptr);
  marker.Element = object->FindBelow<engine::NavigationElement>();
}

void HighlightAttentionMarkerManager::DeactivateMarker(engine::Entity entity) {
  if (const Marker* marker = _markers.Find(entity)) engine::ReleaseInstance(marker->Object);
  _markers.Erase(entity);  // also ends a load that is still running
}

void AttentionMarkersArea::Describe(engine::TypeBuilder<AttentionMarkersArea>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>();
}

void AttentionMarkersArea::InjectFrom(engine::Scope& scope) {
  scope.Get<HighlightAttentionMarkerManager>().SetMarkerParent(Object());
}

}  // namespace ui
