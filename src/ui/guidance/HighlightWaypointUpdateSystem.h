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

// The way that is shown to the player has a new target, its target has moved, or the way has ended. It then has the
// target's last place.
class WaypointHighlightChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(WaypointHighlightChangedEventArgs)
  WaypointHighlightChangedEventArgs(bool isActive, engine::Vec3 position) : IsActive(isActive), Position(position) {}
  bool IsActive;
  engine::Vec3 Position;
};

// Shows the player the way to the first entity with an enabled HighlightWaypoint, and updates it as the player walks.
// The point that the player has chosen on the map goes before those of quests and scripts.
class HighlightWaypointUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(HighlightWaypointUpdateSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

  struct ActiveWaypointHighlight {
    std::vector<engine::Vec3> Corners;  // the way, beginning at the player; empty until a way is found
    engine::Entity OriginEntity;
    engine::Entity DestinationEntity;
    engine::Vec3 DestinationLocalOffset;
    uint32_t RebuildLastTick = 0;  // 0: update the way as soon as possible

    bool IsValid() const { return OriginEntity && DestinationEntity; }
  };
  // Null if there is no target.
  const ActiveWaypointHighlight* GetActiveWaypointHighlight() const { return _active.IsValid() ? &_active : nullptr; }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  // The update functions return true while a way is shown or searched for.
  bool UpdateRouteHighlight();
  bool UpdatePathRequest(uint32_t tick);
  engine::Entity FindFirst(const engine::EntityQuery& waypoints) const;  // an enabled one
  bool IsHighlighted() const;  // whether the current target is still the right one
  void ChooseTarget();
  void TellOfTarget();  // if something about it has changed
  void ShowRoute();
  void ClearRoute();
  void ForgetPathRequest();
  void LoadDrawer();
  engine::Vec3 GetDestination() const;

  engine::EntityQuery _waypoints, _ownWaypoints;
  battle::BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
  ai::NavmeshManager* _navmeshManager = nullptr;
  float _routeHintRebuildFrequency = 0;  // seconds

  ActiveWaypointHighlight _active;
  std::optional<engine::Vec3> _toldPlace;           // the target's place in the last event; nothing without a target
  std::shared_ptr<ai::NavmeshPath> _navmeshPath;    // the path that was requested last
  std::optional<engine::InstanceLoad> _drawerLoad;  // loaded with the first target
  engine::Ref<engine::SceneObject> _drawerObject;
  engine::Ref<WaypointDrawer> _waypointDrawer;
};

}  // namespace ui
