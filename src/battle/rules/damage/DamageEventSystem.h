#pragma once

#include <vector>

#include "battle/rules/state/DamageEvent.h"
#include "engine/entity/CommandPoint.h"
#include "engine/entity/SystemGroup.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// --- The groups that handle hits and deaths, after the tick's simulation. They run in this order:

class ProcessDamageSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ProcessDamageSystemGroup)
  static void Place(engine::SystemPlace& p);
};
// Handles armor: runs after the hits are gathered and before they are applied.
class PrepareDamageSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(PrepareDamageSystemGroup)
  static void Place(engine::SystemPlace& p);
};
class HandleDamageSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(HandleDamageSystemGroup)
  static void Place(engine::SystemPlace& p);
};
class HandleDamagePhaseSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(HandleDamagePhaseSystemGroup)
  static void Place(engine::SystemPlace& p);
};
class HandleBodyPartDamagePhaseSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(HandleBodyPartDamagePhaseSystemGroup)
  static void Place(engine::SystemPlace& p);
};
class HandleDeathPhaseSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(HandleDeathPhaseSystemGroup)
  static void Place(engine::SystemPlace& p);
};
// Sends the results to clients, and handles them there.
class ProcessMessageSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ProcessMessageSystemGroup)
  static void Place(engine::SystemPlace& p);
};
class EndProcessDamageEntityCommandBufferSystem final : public engine::CommandPoint {
 public:
  ENGINE_TYPE(EndProcessDamageEntityCommandBufferSystem)
  static void Place(engine::SystemPlace& p);
};

// --- Settings

// Singleton of every world in which characters can take damage.
struct DamageSystemSettings {
  bool AlwaysDismemberEnabled = false;
  bool AlwaysInstantKillEnabled = false;
  bool AlwaysInterpolatedDeathEnable = true;
  bool DeathPredictionEnabled = false;
  bool ReduceDamageFromBots = false;
  int32_t PredictedDeathTickTolerance = 1;
  uint32_t PredictedDeathConfirmationTicks = 15;
  int32_t DeathAnimationRandomizerRange = 100;  // the number itself is excluded
  bool DamageHitsFromClientEnabled = true;      // see DamageHitFromClientHandleSystem
};

namespace DamageSystemConfigurator {

void RegisterConfigVars(core::ConfigVarManager& vars);
// Gives a new world the settings that the config variables have now.
void ApplyConfiguration(engine::World& world);

}  // namespace DamageSystemConfigurator

// --- Hits

// Gathers the hits of the tick and calculates how much damage reaches their targets. The systems of the damage groups
// read and change the list.
class DamageEventSystem final : public net::SystemBaseWithCommandBuffer<EndProcessDamageEntityCommandBufferSystem> {
 public:
  ENGINE_TYPE(DamageEventSystem)
  static void Place(engine::SystemPlace& p);

  // Whether every hit is written to the log.
  static bool IsDamageDebugEnabled();

  // The hits of this tick. On a client, predicted hits stay until the server's state has reached their tick.
  std::vector<DamageEvent>& GetDamageEvents() { return _damageEvents; }
  const std::vector<engine::Entity>& GetDamageTargetEntities() const { return _targets; }  // no duplicates

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Prepare(DamageEvent& damageEvent, const DamageSystemSettings& settings);

  engine::EntityQuery _hits;
  std::vector<DamageEvent> _damageEvents;
  std::vector<engine::Entity> _targets;
};

// The player's id for logs and statistics; -1 for an entity that is no player's character.
int32_t GetPlayerIdOrNone(const engine::World& world, engine::Entity character);

}  // namespace battle
