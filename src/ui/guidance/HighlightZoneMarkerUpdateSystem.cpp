/*
 * Passes each enabled HighlightZoneMarker to the HighlightZoneMarkerManager in every update and
 * takes its mark away when the marker is disabled or gone. HighlightZoneMarkerActiveTag records
 * which entities have a mark, so that one can still be found after its marker component has
 * vanished. Show adds the tag and Hide removes it.
 */
#include "ui/guidance/HighlightZoneMarkerUpdateSystem.h"

#include "battle/rules/zones/Highlights.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"
#include "ui/guidance/HighlightZoneMarkerManager.h"
#include "ui/guidance/NavMeshPathRefiner.h"

namespace ui {

using battle::HighlightZoneMarker;
using engine::Entity;

void HighlightZoneMarkerUpdateSystem::Describe(engine::TypeBuilder<HighlightZoneMarkerUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void HighlightZoneMarkerUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client).NeedsServices();
}

void HighlightZoneMarkerUpdateSystem::InjectFrom(engine::Scope& scope) {
  _highlightZoneMarkerManager = scope.TryGet<HighlightZoneMarkerManager>();
}

void HighlightZoneMarkerUpdateSystem::OnCreate() {
  _markers = NewQuery().All<HighlightZoneMarker, engine::Position>();
  _endedMarkers = NewQuery().All<HighlightZoneMarkerActiveTag>().None<HighlightZoneMarker>();
}

void HighlightZoneMarkerUpdateSystem::OnUpdate() {
  if (!_highlightZoneMarkerManager) return;
  Each(_endedMarkers, [this](Entity entity) { Hide(entity); });
  Each(_markers, [this](Entity entity) {
    auto& marker = *GetWorld().Get<HighlightZoneMarker>(entity);
    if (marker.Enabled) {
      // Repeated in each update even if nothing has changed, since the manager finishes its loads
      // and follows moving entities only when called.
      Show(entity, marker);
    } else if (GetWorld().Has<HighlightZoneMarkerActiveTag>(entity)) {
      Hide(entity);
    }
  });
}

void HighlightZoneMarkerUpdateSystem::Show(Entity entity, HighlightZoneMarker& marker) {
  const engine::Vec3 position = PoseOf(GetWorld(), entity).position;
  // The ground is looked for once, from 1 metre above the entity to 1 metre below, and the offset
  // is kept in the marker. With the entity at height 5 and the ground at 4.7, the offset is -0.3
  // from then on. Without a hit, the mark stays at the entity's own height.
  if (std::exchange(marker.CalculateGroundOffset, false)) {
    engine::CollisionHit ground;
    const bool hasGround = GetWorld().Physics().Collisions().CastRay(
        position + engine::Vec3{0, 1, 0}, position - engine::Vec3{0, 1, 0}, kGroundRay, ground);
    marker.PositionOffset = hasGround ? ground.position - position : engine::Vec3();
  }
  _highlightZoneMarkerManager->ActivateHighlightZone(entity, position + marker.PositionOffset, marker.HighlightRadius,
                                                     marker.HighlightTemplateId, marker.Number);
  if (!GetWorld().Has<HighlightZoneMarkerActiveTag>(entity)) GetWorld().Add(entity, HighlightZoneMarkerActiveTag());
}

void HighlightZoneMarkerUpdateSystem::Hide(Entity entity) {
  _highlightZoneMarkerManager->DeactivateHighlightZone(entity);
  // Without the removal, an entity whose marker is gone would match _endedMarkers again in the
  // next update.
  GetWorld().Remove<HighlightZoneMarkerActiveTag>(entity);
}

}  // namespace ui
