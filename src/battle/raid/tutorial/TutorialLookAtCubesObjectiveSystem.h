#pragma once

#include "core/events/GameEventArgs.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class IEventPublisher;
}

namespace battle {

class PlayerLookedAtCubesInTutorialEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(PlayerLookedAtCubesInTutorialEventArgs)
  explicit PlayerLookedAtCubesInTutorialEventArgs(int32_t cubeIndex = 0) : CubeIndex(cubeIndex) {}
  int32_t CubeIndex;
};

// On the cube that the player looks at.
struct CubeLookingProcess {
  float LookingTimer = 0;  // seconds
};

// Shows the cubes of the tutorial one after the other. Each cube disappears, and an event is published, when the player
// has looked at it for LookingTime. Looking at nothing restarts the time. The tutorial adds the system by hand.
class TutorialLookAtCubesObjectiveSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(TutorialLookAtCubesObjectiveSystem)
  static void Place(engine::SystemPlace& p);

  static constexpr int32_t kFinalCubeIndex = 3;
  const float LookingTime = 0.5f;  // seconds

  void InitializeFrom(core::IEventPublisher& eventPublisher, engine::Entity playerEntity);
  // Call it when the player gets another character.
  void SetPlayerEntity(engine::Entity playerEntity) { _playerEntity = playerEntity; }

 private:
  struct StartHandledTag {};
  struct ActiveCubeTag {};
  struct ActivateNextCubeEvent {};

  void OnCreate() override;
  void OnUpdate() override;
  void HideNewCubes();
  void LightNextCube();
  void Look(engine::Entity seen);
  void LookAway();

  engine::EntityQuery _newCubes, _activationEvents, _inactiveCubesQuery, _litCubes, _cubesLookedAt;
  core::IEventPublisher* _eventPublisher = nullptr;
  engine::Entity _playerEntity;
  int32_t _currentActiveCubeIndex = 0;
};

}  // namespace battle
