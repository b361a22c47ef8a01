#include "ui/guidance/HighlightWaypointHandleSystem.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/zones/Highlights.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/guidance/GuidanceEvents.h"
#include "net/world/SystemGroups.h"

namespace ui {

void HighlightWaypointHandleSystem::Describe(engine::TypeBuilder<HighlightWaypointHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void HighlightWaypointHandleSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").After("HighlightWaypointUpdateSystem").On(engine::WorldKind::Client).NeedsServices();
}

void HighlightWaypointHandleSystem::InjectFrom(engine::Scope& scope) {
  _battleSession = &scope.Get<battle::BattleSession>();
  _eventManager = &scope.Get<core::EventManager>();
  _eventManager->Subscribe<meta::ActivateWaypointEventArgs>(
      [this](const meta::ActivateWaypointEventArgs& e) {
        const engine::Entity target = _battleSession->SceneObjectManager().FindSceneObjectEntity(
            e.SceneObjectId.get(), _battleSession->GetLocalPlayerId());
        ActivateWaypointHighlightForEntity(target, e.Active, e.HighlightConfiguration);
      },
      this);
  _eventManager->Subscribe<meta::ActivateWaypointHighlightForLocationEventArgs>(
      [this](const meta::ActivateWaypointHighlightForLocationEventArgs& e) {
        const engine::Entity target = _battleSession->SceneObjectManager().FindLocationEntity(e.LocationId);
        ActivateWaypointHighlightForEntity(target, e.IsActive, e.HighlightConfiguration);
      },
      this);
}

void HighlightWaypointHandleSystem::OnDestroy() {
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void HighlightWaypointHandleSystem::ActivateWaypointHighlightForEntity(
    engine::Entity entity, bool isActive, const meta::WaypointHighlightConfiguration& configuration) {
  if (!isActive || !configuration.DisplayRoute) return GetWorld().Remove<battle::HighlightWaypoint>(entity);
  const core::Vector3Data& offset = configuration.RouteTargetLocalOffset;
  GetWorld().Add(entity, battle::HighlightWaypoint{{offset.X, offset.Y, offset.Z}, true});
}

}  // namespace ui
