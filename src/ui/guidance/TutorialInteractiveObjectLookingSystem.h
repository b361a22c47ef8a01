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

// Tells the player by an arrow to which side he has to turn when he looks away from the way that he is shown. It begins
// when the way is built anew, and ends when a corner of it comes into view or the target is near.
class TutorialInteractiveObjectLookingSystem final
    : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(TutorialInteractiveObjectLookingSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Whenever the player has got a character; until then it does nothing.
  void InitializeFrom(const battle::BattleSession& battleSession, WaypointDirectionHintsController& directionHints);

  // The tutorial's map has exactly one. It goes at the end of the tick.
  void DestroyPistolBlockingShape();

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void ShowPointer(const engine::Pose& character);

  const HighlightWaypointUpdateSystem* _waypointHighlightUpdateSystem = nullptr;
  const battle::BattleSession* _battleSession = nullptr;
  WaypointDirectionHintsController* _directionHints = nullptr;
  engine::Vec3 _lastWaypointValidPoint;  // to which the arrow points
  bool _enabled = false;                 // arrows are being shown
};

}  // namespace ui
