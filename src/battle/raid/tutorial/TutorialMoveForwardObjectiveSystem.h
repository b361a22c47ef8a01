#pragma once

#include "core/events/GameEventArgs.h"
#include "engine/entity/System.h"

namespace core {
class IEventPublisher;
}

namespace battle {

class BattleSession;

class PlayerMovedForwardEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(PlayerMovedForwardEventArgs)
};

// Publishes an event for every metre that the player's character walks, in any direction. At most one event a tick; the
// rest follows later. The tutorial adds the system by hand.
class TutorialMoveForwardObjectiveSystem final : public engine::System {
 public:
  ENGINE_TYPE(TutorialMoveForwardObjectiveSystem)
  static void Place(engine::SystemPlace& p);

  void InitializeFrom(const BattleSession& battleSession, core::IEventPublisher& eventPublisher);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
  const BattleSession* _battleSession = nullptr;
  core::IEventPublisher* _eventPublisher = nullptr;
  float _distancePassed = 0;  // metres since the last report
};

}  // namespace battle
