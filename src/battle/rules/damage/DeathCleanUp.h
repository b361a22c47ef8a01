#pragma once

#include "engine/scene/Component.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// Removes entities after their death.
namespace battle {

// On a character whose dead body is an item of its own: the character's entity is removed when the body lies still.
struct OptimizeDeadBodyTag {};

// The entity is removed when it dies; with a DeathDuration after so many seconds.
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
