#pragma once

#include <vector>

#include "battle/rules/damage/DamageEvent.h"
#include "engine/entity/CommandPoint.h"
#include "engine/entity/SystemGroup.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// --- Hits, what they do, and who dies of them, after the tick's simulation. In this order:

class ProcessDamageSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ProcessDamageSystemGroup)
  static void Place(engine::SystemPlace& p);
};
// Between the gathering of the hits and their handling: armor.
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
// Tells the other side.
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

// A singleton of every world in which anybody can be hurt.
struct DamageSystemSettings {
  bool AlwaysDismemberEnabled = false;
  bool AlwaysInstantKillEnabled = false;
  bool AlwaysInterpolatedDeathEnable = true;
  bool DeathPredictionEnabled = false;
  bool ReduceDamageFromBots = false;
  int32_t PredictedDeathTickTolerance = 1;
  uint32_t PredictedDeathConfirmationTicks = 15;
  int32_t DeathAnimationRandomizerRange = 100;  // excluded
};

namespace DamageSystemConfigurator {

void RegisterConfigVars(core::ConfigVarManager& vars);
// Gives a new world the settings that the config variables have now.
void ApplyConfiguration(engine::World& world);

}  // namespace DamageSystemConfigurator

// --- Hits

// Takes the hits of the tick and works out what of them reaches their targets. Systems of the groups above read and
// change the list.
class DamageEventSystem final : public net::SystemBaseWithCommandBuffer<EndProcessDamageEntityCommandBufferSystem> {
 public:
  ENGINE_TYPE(DamageEventSystem)
  static void Place(engine::SystemPlace& p);

  // Whether the log tells of every hit.
  static bool IsDamageDebugEnabled();

  // Of this tick. On clients, their own predicted ones stay until the server's view has caught up.
  std::vector<DamageEvent>& GetDamageEvents() { return _damageEvents; }
  const std::vector<engine::Entity>& GetDamageTargetEntities() const { return _targets; }  // each once

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Prepare(DamageEvent& damageEvent, const DamageSystemSettings& settings);

  engine::EntityQuery _hits;
  std::vector<DamageEvent> _damageEvents;
  std::vector<engine::Entity> _targets;
};

// The player's id for logs and statistics; -1 for what isn't one.
int32_t GetPlayerIdOrNone(const engine::World& world, engine::Entity character);

}  // namespace battle
