#pragma once

#include <span>
#include <vector>

#include "battle/damage/DamageEvent.h"
#include "battle/damage/Health.h"
#include "battle/locomotion/LocomotionState.h"
#include "engine/entity/SystemGroup.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
}

namespace items {
struct FallingDamageData;
}

namespace battle {

class BattleSession;

// Hits, what they do, and who dies of them, after the tick's simulation.
class ProcessDamageSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ProcessDamageSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Servers: applies the hits of the tick to health and body parts. Death is HandleDeathServerSystem's.
class HandleDamageEventSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                      public engine::IInjectable {
 public:
  ENGINE_TYPE(HandleDamageEventSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void TakeEvents();
  void Handle(engine::Entity character, std::span<DamageEvent> events);
  void AddItemUsageEvent(const DamageEvent& damageEvent);

  engine::EntityQuery _hits;
  engine::EntityQuery _characters;
  std::vector<DamageEvent> _damageEvents;  // those of one character lie side by side
  float _lastHitKillTrackingDuration = 0;
};

// On characters of servers.
struct DamageByFallingState {
  LocomotionPhase LastLocomotionPhase{};
  float PreviousY = 0;
  float FallingOriginY = 0;  // the highest point
  bool IsFalling = false;
};

// Servers: who lands after a deep fall is hurt.
class HandleBodyPartFallingDamageSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(HandleBodyPartFallingDamageSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void ApplyDamageFromFalling(engine::Entity character, float fallingHeight);

  engine::EntityQuery _characters;
  const BattleSession* _battleSession = nullptr;
  const items::FallingDamageData* _fallingDamageSettings = nullptr;
  bool _isEnabled = false;
};

}  // namespace battle
