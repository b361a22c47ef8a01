#pragma once

#include "battle/rules/projectiles/ProjectileState.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

// Registers new bullets, so that they can be found by their id.
class ProjectileRegistrationSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(ProjectileRegistrationSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newProjectiles;
};

// Removes bullets whose end is confirmed, and the player's own bullets that the server never confirmed.
class ProjectileCleanUpSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(ProjectileCleanUpSystem)
  static void Place(engine::SystemPlace& p);

 private:
  static constexpr uint32_t ConfirmationTickTolerance = 5;

  void OnCreate() override;
  void OnUpdate() override;
  void Remove(engine::Entity projectile);

  engine::EntityQuery _unconfirmed, _completed;
};

}  // namespace battle
