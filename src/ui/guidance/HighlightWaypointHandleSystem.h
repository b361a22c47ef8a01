#pragma once

#include <memory>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/entity/System.h"
#include "engine/math/Types.h"
#include "engine/scope/EntryPoints.h"
#include "ui/guidance/MarkedNearestExit.h"

namespace battle {
class BattleSession;
}
namespace core {
class EventManager;
}
namespace meta {
class ActivateWaypointHighlightEventArgs;
struct SceneObjectId;
struct WaypointHighlightConfiguration;
}  // namespace meta

namespace ui {

// Makes objects the targets of the way that is shown to the player, and marks the ground there, when quests and scripts
// ask for it. Without the way, the object gets its own mark back.
class HighlightWaypointHandleSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(HighlightWaypointHandleSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  // What the mark on the ground was before a waypoint changed it.
  struct HighlightZoneMarkerState {
    bool WasEnabled = false;
    bool WasAddedWithWaypoints = false;
    core::UniqueId HighlightTemplateId;
    float HighlightRadius = 0;
  };
  // The item is no longer new: its waiting waypoint was set.
  struct HighlightWaypointSpawnHandledTag {};
  struct Waypoint;

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  void SubscribeToEvents();
  void ActivateWaypoint(const Waypoint& waypoint);
  void ActivateWaypoint(const meta::ActivateWaypointHighlightEventArgs& eventArgs);
  // These return false when there was nothing to switch off.
  bool ActivateWaypointHighlightForEntity(engine::Entity entity, bool isActive,
                                          const meta::WaypointHighlightConfiguration& configuration);
  bool HighlightUserSelectedPoint(bool isActive, const meta::WaypointHighlightConfiguration& configuration);
  void ShowZoneMarker(engine::Entity entity, const meta::WaypointHighlightConfiguration& configuration);
  void RestoreZoneMarker(engine::Entity entity, const HighlightZoneMarkerState& state);

  engine::EntityQuery _userSelectedPositions, _newItems;
  const battle::BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
  MarkedNearestExit _nearestExit;
  engine::OrderedMap<core::UniqueId, std::shared_ptr<const Waypoint>> _droppedItemWaypoints;  // to items to come
};

}  // namespace ui
