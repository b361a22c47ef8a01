#pragma once

#include <cstdint>
#include <vector>

#include "ai/spawn/SpawnProperties.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "core/scripting/ScriptNode.h"
#include "core/values/LocalizedReference.h"
#include "engine/base/Random.h"
#include "engine/entity/Entity.h"
#include "engine/scope/EntryPoints.h"
#include "items/scripting/ItemsFilterProperty.h"
#include "meta/guidance/SceneObjectIdProperty.h"

namespace battle {
class BattleSession;
}
namespace core {
class EventManager;
}

// Nodes of map scripts that call and count bots. All of them finish at once. Bots that were requested before a failure
// come all the same.
namespace ai {

class AIAgentsManager;

// The base of nodes that act for the player whose script it is.
class AbstractSpawnBotNode : public core::AbstractNode, public engine::IInjectable {
 public:
  ENGINE_TYPE(AbstractSpawnBotNode)
  void InjectFrom(engine::Scope& scope) override;

 protected:
  AbstractSpawnBotNode();
  bool OnInitialize() override;

  core::EventManager* _eventManager = nullptr;
  const core::IntegerProperty* _ownerPlayer = nullptr;
  engine::Xorshift32 _random;

 private:
  core::UniqueId _ownerPlayerPropertyId;
};

struct SpawnBotsNodeData {
  ENGINE_RECORD(SpawnBotsNodeData)
  core::BlackboardPropertyParam<core::IntegerProperty> CountParam;
  core::BlackboardPropertyParam<meta::ListSceneObjectIdProperty> BotSpawnPointIdsParam;
  core::BlackboardPropertyParam<ListBotPresetIdProperty> BotPresetIdsParam;
  core::BlackboardPropertyParam<core::ListIntegerProperty> BotPresetChancesParam;  // one for each preset, or unused
};

// Spreads bots of random presets over spawn points: all points are used before one is used again.
class SpawnBotsNode final : public core::ScriptNode<SpawnBotsNode, SpawnBotsNodeData, AbstractSpawnBotNode> {
 public:
  ENGINE_TYPE(SpawnBotsNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  std::vector<float> GetChances() const;

  const core::IntegerProperty* _count = nullptr;
  const meta::ListSceneObjectIdProperty* _spawnPoints = nullptr;
  const ListBotPresetIdProperty* _presets = nullptr;
  const core::ListIntegerProperty* _chances = nullptr;
};

// All parameters are optional but the first two.
struct SpawnBotInAreaNodeData {
  ENGINE_RECORD(SpawnBotInAreaNodeData)
  core::BlackboardPropertyParam<meta::SceneObjectIdProperty> BotSpawnPointIdParam;
  core::BlackboardPropertyParam<BotPresetIdProperty> BotPresetIdParam;
  core::BlackboardPropertyParam<core::IntegerProperty> CountParam;
  core::BlackboardPropertyParam<core::BooleanProperty> IgnoreGuardAreaFromSpawnPointParam;
  core::BlackboardPropertyParam<core::BooleanProperty> SpawnOnGroundParam;
  core::BlackboardPropertyParam<core::BooleanProperty> NearPlayerParam;
  core::PlayerPropertyParam PlayerPropertyParam;
  core::BlackboardPropertyParam<core::FloatProperty> MinDistanceToPlayerParam;
  core::BlackboardPropertyParam<core::FloatProperty> MaxDistanceToPlayerParam;
};

// Requests bots in the guard area of a spawn point, divided among the players near whom they shall appear.
class SpawnBotInAreaNode final : public core::ScriptNode<SpawnBotInAreaNode, SpawnBotInAreaNodeData> {
 public:
  ENGINE_TYPE(SpawnBotInAreaNode)
  SpawnBotInAreaNode();

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  void Request(int32_t playerId, int32_t count) const;

  const battle::BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
  const meta::SceneObjectIdProperty* _spawnPoint = nullptr;
  const BotPresetIdProperty* _preset = nullptr;
  const core::IntegerProperty* _count = nullptr;
  const core::BooleanProperty* _ignoreGuardArea = nullptr;
  const core::BooleanProperty* _spawnOnGround = nullptr;
  const core::BooleanProperty* _nearPlayer = nullptr;
  const core::FloatProperty* _minDistance = nullptr;
  const core::FloatProperty* _maxDistance = nullptr;
  engine::Xorshift32 _random;
};

struct SpawnBotNodeDeprecatedData {
  ENGINE_RECORD(SpawnBotNodeDeprecatedData)

  struct BotPresetEntry {
    ENGINE_RECORD(BotPresetEntry)
    core::UniqueId BotPresetId;
    float Chance = 1;
    // Each switch makes the next field replace the value of the preset or the spawn point.
    bool OverrideSettingsId = false;
    core::UniqueId AiSettingsId;
    bool OverrideIntroBehavior = false;
    core::UniqueId IntroBehavior;
    bool OverrideSpawnIdleItem = false;
    core::UniqueId SpawnIdleItemTemplateId;
    core::LocalizedReference OverrideFirstName;
    core::LocalizedReference OverrideLastName;
    int32_t OverrideBotAccountLevel = 0;
  };
  struct SpawnPointEntry {
    ENGINE_RECORD(SpawnPointEntry)
    core::UniqueId BotSpawnPointId;
    std::vector<int32_t> Tags;
    std::vector<BotPresetEntry> BotPresets;
  };

  std::vector<SpawnPointEntry> SpawnPoints;
};

// The older form, which scripts know as SpawnBotNode: one bot for each spawn point.
class SpawnBotNodeDeprecated final
    : public core::ScriptNode<SpawnBotNodeDeprecated, SpawnBotNodeDeprecatedData, AbstractSpawnBotNode> {
 public:
  ENGINE_TYPE(SpawnBotNodeDeprecated)

 protected:
  core::NodeState OnUpdate() override;
};

struct CalculateBotsCountNodeData {
  ENGINE_RECORD(CalculateBotsCountNodeData)
  core::BlackboardPropertyParam<meta::ListSceneObjectIdProperty> AreaIdsParam;    // spawn points; none: all bots
  core::BlackboardPropertyParam<items::ItemsFilterProperty> BotItemsFilterParam;  // optional
  core::BlackboardPropertyParam<core::IntegerProperty> OutputParam;
};

// Counts the bots that guard the areas of these spawn points.
class CalculateBotsCountNode final : public core::ScriptNode<CalculateBotsCountNode, CalculateBotsCountNodeData>,
                                     public engine::IInjectable {
 public:
  ENGINE_TYPE(CalculateBotsCountNode)
  void InjectFrom(engine::Scope& scope) override;

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  void OnStop() override { _guardAreas.clear(); }
  core::NodeState OnUpdate() override;

 private:
  bool HasItems(int32_t playerId) const;

  const battle::BattleSession* _battleSession = nullptr;
  const AIAgentsManager* _agentsManager = nullptr;
  const meta::ListSceneObjectIdProperty* _areas = nullptr;
  const items::ItemsFilterProperty* _itemsFilter = nullptr;
  core::IntegerProperty* _output = nullptr;
  std::vector<engine::Entity> _guardAreas;
};

}  // namespace ai
