#pragma once

#include <cstdint>
#include <list>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "battle/raid/scripting/SessionScriptingUtils.h"
#include "battle/rules/session/IScriptingManager.h"
#include "core/scripting/BehaviorTree.h"
#include "core/scripting/ScriptData.h"
#include "engine/base/FunctionRef.h"
#include "engine/base/OrderedMap.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class ConfigVarManager;
class EventManager;
}  // namespace core

namespace battle {

class BattleSession;
class SessionBlackboardManager;
class SessionServerScriptingContext;

// Runs the scripts of a session on its server: map scripts for each player who becomes ready for battle, and quest
// scripts when the quest manager asks. Each script belongs to a player, and begins when the player's character has
// appeared.
class SessionServerScriptingManager final : public IScriptingManager,
                                            public engine::IStartable,
                                            public engine::ITickable,
                                            public engine::IDisposable {
 public:
  SessionServerScriptingManager(BattleSession& battleSession, core::EventManager& eventManager,
                                SessionBlackboardManager& blackboardManager,
                                SessionServerScriptingContext& scriptingContext,
                                const core::IGameBehaviorScriptDataRepository& scriptDataRepository,
                                const items::IGameplayConstantsDataRepository& gameplayConstants);

  static void RegisterConfigVars(core::ConfigVarManager& vars);

  const core::BlackboardRuntimePropertyIds& RuntimePropertyIds() const override { return _blackboardPropertyIds; }
  // Throws for an unknown script.
  void RunScriptForQuest(const core::BehaviorScriptSettings& scriptSettings, const core::UniqueId& questId,
                         const core::UniqueId& questDataId, int32_t playerId, int32_t scriptIndex) override;
  core::Blackboard* GetQuestBlackboard(const core::UniqueId& questId) const override;

  void Start() override;
  // Removes scripts that have finished, whether they succeeded or failed. Only errors are logged.
  void Tick() override;
  void Dispose() override;

  using BlackboardPropertyList = std::span<const std::shared_ptr<const core::IBlackboardPropertySettings>>;
  // Throws for an unknown script.
  void RunMapScriptForPlayer(int32_t mapScriptIndex, const core::UniqueId& scriptId, int32_t playerId,
                             bool activateForEachPlayer, BlackboardPropertyList blackboardProperties);

 protected:
  void AddInstance(const std::type_info& type, void* instance) override;

 private:
  using BehaviorTreePtr = std::unique_ptr<core::BehaviorTree>;
  using BlackboardPtr = std::unique_ptr<core::Blackboard>;

  void HandleReadyForBattle(int32_t playerId);
  void HandleCharacterSpawned(int32_t playerId);
  bool IsMapScriptRunning(int32_t mapScriptIndex, int32_t playerId, bool activateForEachPlayer) const;

  // The blackboards that the scripts of a player or a quest share; null when the data lacks the property for the owner.
  core::Blackboard* GetOrCreatePlayerContext(int32_t playerId);
  core::Blackboard* GetOrCreateQuestContext(const core::UniqueId& questId, const core::Blackboard& playerContext);
  // `onCreate` gets the script's own blackboard, after the nodes have found its variables.
  void RunScriptForContext(const core::Blackboard& scriptContext, int32_t playerId, const core::UniqueId& scriptId,
                           const std::string& scriptDescription,
                           engine::FunctionRef<void(const core::Blackboard&)> onCreate);
  void AddToPool(int32_t playerId, BehaviorTreePtr tree);

  BattleSession& _battleSession;
  core::EventManager& _eventManager;
  SessionBlackboardManager& _blackboardManager;
  SessionServerScriptingContext& _scriptingContext;
  const core::IGameBehaviorScriptDataRepository& _scriptDataRepository;
  const core::BlackboardRuntimePropertyIds& _blackboardPropertyIds;
  const core::BlackboardPredefinedIds& _blackboardPredefinedIds;

  PlayerEquippedItems _equippedItemsCache;
  std::unordered_map<int32_t, BlackboardPtr> _playersContext;
  std::unordered_map<core::UniqueId, BlackboardPtr> _questsContext;
  std::unordered_set<int32_t> _spawnedPlayerIds;
  std::unordered_set<int32_t> _runningMapScripts;  // by index; map scripts that run only once
  std::unordered_map<int32_t, std::unordered_set<int32_t>> _runningMapScriptsPerPlayer;
  // Declared after the blackboards that the scripts use, so that the scripts are destroyed first.
  std::list<BehaviorTreePtr> _runningScriptList;
  engine::OrderedMap<int32_t, std::vector<BehaviorTreePtr>> _deferredScripts;  // waiting for the player's character
};

}  // namespace battle
