#pragma once

#include "core/events/EventManager.h"

namespace battle {
class BattleSession;
}

namespace app {

// Hides the characters in the shelter while a camera for modules is on, so that they don't stand in the picture.
class ShelterModuleCameraChangedHandler {
 public:
  // Both arguments have to outlive the handler.
  ShelterModuleCameraChangedHandler(core::EventManager& eventManager, const battle::BattleSession& battleSession);
  ~ShelterModuleCameraChangedHandler();

 private:
  void SetVisualsVisible(bool value) const;

  core::EventManager& _eventManager;
  const battle::BattleSession& _battleSession;
};

}  // namespace app
