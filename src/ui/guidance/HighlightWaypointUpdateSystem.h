#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "engine/entity/System.h"
#include "engine/math/Types.h"
#include "engine/scene/Ref.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"

namespace ai {
class NavmeshManager;
struct NavmeshPath;
}  // namespace ai
namespace battle {
class BattleSession;
}
namespace core {
class ConfigVarManager;
class EventManager;
}  // namespace core

namespace ui {

class WaypointDrawer;

// The player is shown the way to something else.
class WaypointHighlightChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(WaypointHighlightChangedEventArgs)
  WaypointHighlightChangedEventArgs(bool isActive, engine::Vec3 position) : IsActive(isActive), Position(position) {}
  bool IsActive;
  engine::Vec3 Position;
};

// Shows the player the way to the first thing that has an enabled HighlightWaypoint, and builds it anew as he walks.
class HighlightWaypointUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(HighlightWaypointUpdateSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

  struct ActiveWaypointHighlight {
    std::vector<engine::Vec3> Corners;  // from the player on; empty before the first way is found
    engine::Entity OriginEntity;
    engine::Entity DestinationEntity;
    engine::Vec3 DestinationLocalOffset;
    uint32_t RebuildLastTick = 0;  // 0: as soon as possible

    bool IsValid() const { return OriginEntity && DestinationEntity; }
  };
  // Null while there is nowhere to go.
  const ActiveWaypointHighlight* GetActiveWaypointHighlight() const { return _active.IsValid() ? &_active : nullptr; }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  // These two are true while a way is being shown, or looked for.
  bool UpdateRouteHighlight();
  bool UpdatePathRequest(uint32_t tick);
  bool IsHighlighted() const;
  void ChooseTarget();
  void ShowRoute();
  void ClearRoute();
  void ForgetPathRequest();
  void LoadDrawer();
  engine::Vec3 GetDestination() const;

  engine::EntityQuery _waypoints;
  battle::BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
  ai::NavmeshManager* _navmeshManager = nullptr;
  float _routeHintRebuildFrequency = 0;  // seconds

  ActiveWaypointHighlight _active;
  std::shared_ptr<ai::NavmeshPath> _navmeshPath;    // that was asked for
  std::optional<engine::InstanceLoad> _drawerLoad;  // from the first target on
  engine::Ref<engine::SceneObject> _drawerObject;
  engine::Ref<WaypointDrawer> _waypointDrawer;
};

}  // namespace ui
