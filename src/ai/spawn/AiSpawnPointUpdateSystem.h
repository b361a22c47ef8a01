/*
 * Declares an entity system that deals with bot spawns from two sides: the passes of its update,
 * which work with ticks and game time, and handlers for two events. CreateSpawnRequest takes the
 * spawn point, the triggering player and the SpawnOverrides of one request. The entity queries,
 * the bot limit and the last counting tick are members, so they last from one update to the next.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "battle/rules/world/SpawnPoints.h"
#include "core/values/LocalizedReference.h"
#include "engine/scope/EntryPoints.h"
#include "net/time/GameTime.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {
class ISceneObjectManager;
}
namespace core {
class ConfigVarManager;
class EventManager;
}  // namespace core
namespace meta {
class ReadyForBattleEventArgs;
}

namespace ai {

class SpawnBotEventArgs;

// Decides when bots spawn: by the schedule of each spawn point, up to a maximum number, and on request of scripts.
// AiCharacterSpawnSystem makes the bots.
class AiSpawnPointUpdateSystem final : public net::SystemBaseWithCommandBuffer<engine::BeginInitializationPoint>,
                                       public engine::IInjectable {
 public:
  ENGINE_TYPE(AiSpawnPointUpdateSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

 private:
  // Empty fields mean the values of the spawn point.
  struct SpawnOverrides {
    core::UniqueId BotPresetId;
    core::UniqueId AiSettingsId;
    core::UniqueId IntroBehaviorId;
    core::UniqueId IdleItemTemplateId;
    core::LocalizedReference FirstName;
    core::LocalizedReference LastName;
    // 0 counts as empty, so an override can't ask for level 0.
    int32_t BotAccountLevel = 0;
    // Optional, because a zero vector is a valid place and can't stand for "not set". The same
    // goes for the rotation.
    std::optional<engine::Vec3> Position;
    std::optional<engine::Quat> Rotation;
    bool IgnoreGuardAreaFromSpawnPoint = false;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  void OnReadyForBattleEventHandler(const meta::ReadyForBattleEventArgs& event);
  void OnSpawnBotEventHandler(const SpawnBotEventArgs& event);
  // playerTags is only a view: the caller's array has to live until the call returns, and tags
  // needed for longer have to be copied.
  bool CreateSpawnRequest(engine::Entity spawnPointEntity, int32_t triggeredByPlayerId,
                          std::span<const int32_t> playerTags, const SpawnOverrides& overrides);

  void TrackSpawnedBotsAlive(uint32_t tick);
  void HandleSpawnResults();
  void TriggerSpawnPoints(const net::GameTime& time, uint32_t mainPhaseStartTick);

  engine::EntityQuery _spawnPoints, _results, _aliveBots;
  core::EventManager* _eventManager = nullptr;
  battle::ISceneObjectManager* _sceneObjectManager = nullptr;
  int32_t _maxAliveBotsCount = 0;
  uint32_t _lastCountingTick = 0;
};

}  // namespace ai
