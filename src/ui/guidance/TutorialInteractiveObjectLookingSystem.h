#pragma once

#include "engine/math/Types.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {
class BattleSession;
}
namespace core {
class ConfigVarManager;
}

namespace ui {

class HighlightWaypointUpdateSystem;
class WaypointDirectionHintsController;

// Shows arrows that tell the player to which side to turn when the way that is shown is out of view. Begins when the
// way is updated, and ends when a corner of the way comes into view or the target is near.
class TutorialInteractiveObjectLookingSystem final
    : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(TutorialInteractiveObjectLookingSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Call it whenever the player has got a character. Before the first call, the system does nothing.
  void InitializeFrom(const battle::BattleSession& battleSession, WaypointDirectionHintsController& directionHints);

  // Removes the shape at the end of the tick. The tutorial's map has exactly one.
  void DestroyPistolBlockingShape();

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void ShowPointer(const engine::Pose& character);

  const HighlightWaypointUpdateSystem* _waypointHighlightUpdateSystem = nullptr;
  const battle::BattleSession* _battleSession = nullptr;
  WaypointDirectionHintsController* _directionHints = nullptr;
  engine::Vec3 _lastWaypointValidPoint;  // the point to which the arrow leads
  bool _enabled = false;                 // arrows are shown
};

}  // namespace ui
