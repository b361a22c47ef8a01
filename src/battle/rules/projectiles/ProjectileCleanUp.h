#pragma once

#include "battle/rules/projectiles/ProjectileState.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

// From then on a new bullet is found by its id.
class ProjectileRegistrationSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(ProjectileRegistrationSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newProjectiles;
};

// Takes away the bullets whose end is confirmed, and those of the own player that the server never heard of.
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
