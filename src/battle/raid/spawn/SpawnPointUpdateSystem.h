#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "battle/rules/world/SpawnPoints.h"
#include "engine/scope/EntryPoints.h"
#include "meta/maps/MapSettingsData.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

class BattleSession;
class SceneManager;

// Assigns each waiting player the safest spawn point: one that wasn't used yet, with nobody near.
class SpawnPointUpdateSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint>,
                                     public engine::IInjectable {
 public:
  ENGINE_TYPE(SpawnPointUpdateSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

 private:
  struct SpawnPointWeight {
    engine::Entity SpawnPoint;
    int32_t UsageCount = 0;
    float Weight = 0;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void AssignSpawnPoint(engine::Entity connection);
  // Null when the usual spawn points apply.
  const meta::MapSettingsData::SpawnPointPresetData* TryGetSpawnPointOverrideData(
      std::span<items::Item* const> playerItems) const;
  SpawnPointLink GetRandomSpawnPoint(int32_t accountLevel,
                                     const meta::MapSettingsData::SpawnPointPresetData* overrideData);
  float CalculateWeight(const SpawnPointWeight& point, int32_t accountLevel,
                        const meta::MapSettingsData::SpawnPointPresetData* overrideData) const;

  engine::EntityQuery _requests, _spawnPoints, _livingCharacters;
  BattleSession* _battleSession = nullptr;
  const meta::IMapSettingsDataRepository* _mapSettings = nullptr;
  const SceneManager* _sceneManager = nullptr;

  std::vector<SpawnPointWeight> _weights;  // of all spawn points; filled by the first request
  std::vector<engine::Vec3> _threats;      // the positions of other players in this tick
};

}  // namespace battle
