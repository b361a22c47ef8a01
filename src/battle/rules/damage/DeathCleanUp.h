#pragma once

#include "engine/scene/Component.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// What doesn't stay when it is dead.
namespace battle {

// On a character whose body lies on without it, as an item: its entity goes when the body has come to rest.
struct OptimizeDeadBodyTag {};

// It is gone at once, or after so many seconds.
struct DestroyOnDeathTag {};
struct DeathDuration {
  float Value = 0;
};

class DeathReactionAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(DeathReactionAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  bool _destroyOnDeath = false;
  float _deathDuration = 0;  // seconds
};

class DeathCleanUpServerSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(DeathCleanUpServerSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _bodies, _others;
};

}  // namespace battle
