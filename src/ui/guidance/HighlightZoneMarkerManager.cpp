/*
 * Keeps one mark per entity in _zoneMarkerDrawers and loads its look asynchronously. The first
 * ActivateHighlightZone call for an entity only starts the load; later calls finish it and then
 * place and scale the look, so the caller has to keep calling. A changed template replaces the
 * whole entry, and the player's selection is carried over to the new mark. DeactivateHighlightZone
 * and the destructor release the loaded objects.
 */
#include "ui/guidance/HighlightZoneMarkerManager.h"

#include <algorithm>
#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/BaseComponent.h"
#include "items/model/Item.h"
#include "ui/guidance/HighlightRequesterController.h"
#include "ui/guidance/HighlightSelectedMarkerManager.h"
#include "ui/guidance/WaypointDrawer.h"

namespace ui {

void RadiusToScale::Describe(engine::TypeBuilder<RadiusToScale>& t) {
  t.Base<engine::Component>();
  t.Field("_sourceRadius", &RadiusToScale::_sourceRadius);
  t.Field("_scaleTarget", &RadiusToScale::_scaleTarget);
}

void RadiusToScale::SetRadius(float radius) const {
  if (!_scaleTarget) return;
  // With a source radius of 2, a radius of 5 gives a scale of 2.5. The lower bound of 0.1 prevents
  // a division by zero.
  const float scale = radius / std::max(_sourceRadius, 0.1f);
  _scaleTarget->SetLocalScale({scale, scale, scale});
}

void RadiusToScale::SetRadius(const engine::SceneObject& look, float radius) {
  if (const auto* scaler = look.Find<RadiusToScale>()) return scaler->SetRadius(radius);
  look.GetTransform().SetLocalScale({radius, radius, radius});
}

HighlightZoneMarkerManager::~HighlightZoneMarkerManager() {
  for (const auto& [entity, drawer] : _zoneMarkerDrawers) engine::ReleaseInstance(drawer.Source);
}

std::string HighlightZoneMarkerManager::AddressOf(const core::UniqueId& templateId) const {
  const items::Item* item = _itemTemplatesRepository.TryGetData(templateId);
  const auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
  // Also empty for an item without a BaseComponent; ActivateHighlightZone then loads the waypoint
  // drawer instead.
  return base ? base->VisualName() : std::string();
}

void HighlightZoneMarkerManager::ActivateHighlightZone(engine::Entity entity, engine::Vec3 position, float radius,
                                                       const core::UniqueId& highlightTemplateId, int32_t number) {
  Drawer* drawer = _zoneMarkerDrawers.Find(entity);
  if (!drawer || drawer->HighlightTemplateId != highlightTemplateId) {
    // The selection has to be read before DeactivateHighlightZone, which erases the entry that
    // drawer points to.
    const HighlightRequesterController* replaced = drawer ? FindRequester(*drawer) : nullptr;
    const bool isChosen = replaced && _highlightSelectedMarkerManager.IsSelected(*replaced);
    DeactivateHighlightZone(entity);
    const std::string address = AddressOf(highlightTemplateId);
    _zoneMarkerDrawers.Set(entity,
                           {.HighlightTemplateId = highlightTemplateId,
                            .Load = engine::InstantiateAsync(address.empty() ? "Gameplay/WaypointDrawer" : address),
                            .Number = number,
                            .IsToBeChosen = isChosen});
    return;
  }
  // IsLoaded lets FinishLoad run once per entry, even if the load has failed.
  if (!drawer->IsLoaded && drawer->Load.IsDone()) FinishLoad(*drawer);
  // A look with a WaypointDrawer takes position and radius itself, so the scaling and the request
  // below don't apply to it.
  if (ui::WaypointDrawer* waypointDrawer = drawer->WaypointDrawer.Get())
    return waypointDrawer->ShowDestination(position, radius, AddressOf(highlightTemplateId));
  const engine::SceneObject* source = drawer->Source.Get();
  if (!source) return;
  source->GetTransform().SetPosition(position);
  RadiusToScale::SetRadius(*source, radius);
  // The flag is cleared as it is read, so the request is made once and not in each frame. By now
  // FinishLoad has given the requester its dependencies and the mark is in place.
  if (std::exchange(drawer->IsToBeChosen, false))
    if (HighlightRequesterController* requester = FindRequester(*drawer)) requester->Request();
}

HighlightRequesterController* HighlightZoneMarkerManager::FindRequester(const Drawer& drawer) {
  const engine::SceneObject* source = drawer.Source.Get();
  return source ? source->FindBelow<HighlightRequesterController>() : nullptr;
}

void HighlightZoneMarkerManager::FinishLoad(Drawer& drawer) {
  // Set before the result is checked, so a failed load isn't tried again: the entry stays without
  // a Source and shows nothing.
  drawer.IsLoaded = true;
  drawer.Source = drawer.Load.Result().object;
  const engine::SceneObject* source = drawer.Source.Get();
  if (!source) return;
  drawer.WaypointDrawer = source->Find<ui::WaypointDrawer>();
  if (auto* requester = FindRequester(drawer))
    requester->InitializeDependencies(_highlightSelectedMarkerManager,
                                      _itemTemplatesRepository.TryGetData(drawer.HighlightTemplateId), drawer.Number);
}

void HighlightZoneMarkerManager::DeactivateHighlightZone(engine::Entity entity) {
  // The object must be released first, as the entry holds the reference to it.
  if (const Drawer* drawer = _zoneMarkerDrawers.Find(entity)) engine::ReleaseInstance(drawer->Source);
  _zoneMarkerDrawers.Erase(entity);  // also ends a load that is still running
}

}  // namespace ui
