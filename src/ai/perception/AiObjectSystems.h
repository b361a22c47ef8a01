#pragma once

#include "ai/agents/AiComponents.h"
#include "engine/base/Random.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

// How bots perceive objects other than characters.
namespace ai {

// Updates the list of thrown projectiles near each bot.
class AiObjectsDetectionSystem final : public engine::System {
 public:
  ENGINE_TYPE(AiObjectsDetectionSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void DetectKnownObjects();
  void CleanupKnownObjects(uint32_t tick);

  engine::EntityQuery _projectiles, _bots, _botsWithObjects;
  engine::Xorshift32 _random;
};

// Finds the door or other interactive object directly in front of each bot.
class AiLookingAtUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(AiLookingAtUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  engine::Entity FindInteractiveObject(const AIControllerComponent& controller) const;

  engine::EntityQuery _bots;
  float _maxDistance = 0;
};

}  // namespace ai
