#pragma once

#include <cstdint>
#include <string>

#include "battle/rules/world/SpawnPoints.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"
#include "engine/scene/SceneObject.h"

namespace battle {

// Makes its object a spawn point for players or bots.
class SpawnPointAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(SpawnPointAuthoring)
  void Convert(engine::ConvertContext& context) override;

  // The settings of spawn points for bots.
  struct AISpawnPointInfo {
    ENGINE_RECORD(AISpawnPointInfo)
    int32_t FirstSpawnDelayInSeconds = 0;
    int32_t SpawnPauseInSeconds = 0;
    bool KeepBotAlive = false;
    bool ApplyIdleStateForFirstSpawnOnly = false;
    bool OverrideAiSettings = false;
    core::UniqueId AiSettingsId;
    bool OverrideIntroBehavior = false;
    core::UniqueId IntroBehaviorId;
    items::AiIdleState SpawnIdleState = items::AiIdleState::Default;
    core::UniqueId SpawnIdleItemTemplateId;
  };

 private:
  AIPlayerSpawnPoint MakeBotSpawnPoint(const engine::ConvertContext& context) const;

  SpawnPoint::Type _objectType = SpawnPoint::Type::Player;
  int32_t _spawnPointId = 0;
  core::UniqueId _sceneObjectStringId;
  bool _setMinLevel = false;
  int32_t _minLevel = 0;
  bool _setMaxLevel = false;
  int32_t _maxLevel = 0;
  AISpawnPointInfo _spawnPointInfo;
  // Objects for bots that become entities, too; may be null.
  engine::Ref<engine::SceneObject> _wayPointSource;
  bool _allowPatrolWayPointsRandomly = true;
  engine::Ref<engine::SceneObject> _guardAreaSource;
  // The spawn point exists only in that mode.
  bool _forDemonstration = false;
  bool _forPerformanceTest = false;
};

}  // namespace battle
