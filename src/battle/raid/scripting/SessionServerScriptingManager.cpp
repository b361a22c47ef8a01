/*
 * Starts, updates and ends the behaviour trees of a battle session. A ready-for-battle event
 * selects map scripts whose requirements the player meets, and quest scripts arrive through
 * RunScriptForQuest. Both go through RunScriptForContext, which gives the tree a blackboard of its
 * own below that of the player or quest. AddToPool holds the tree back until its player's
 * character has spawned, after which Tick updates it until it stops running. Start must be called
 * for this to work, because its subscriptions start the map scripts and release the waiting trees.
 */
#include "battle/raid/scripting/SessionServerScriptingManager.h"

#include <utility>

#include "battle/raid/scripting/SessionBlackboardManager.h"
#include "battle/raid/scripting/SessionServerScriptingContext.h"
#include "battle/rules/modes/GameModeAccessPoint.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/SessionEvents.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "engine/base/Error.h"
#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "items/model/Requirement.h"
#include "meta/maps/MapSettingsData.h"
#include "meta/session/SessionEvents.h"

namespace battle {

using core::NodeState;
using core::BlackboardPropertyExtensions::TrySetPropertyValue;

static const engine::Logger kLog = engine::Logger::Get("SessionServerScriptingManager");

static core::ConfigVar* debugEnable;  // unused

void SessionServerScriptingManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(debugEnable, {"scripting.debug_enable", "false", "Enables game script debugging"});
}

// The two id members are references into the gameplay constants, which therefore have to outlive
// this manager.
SessionServerScriptingManager::SessionServerScriptingManager(
    BattleSession& battleSession, core::EventManager& eventManager, SessionBlackboardManager& blackboardManager,
    SessionServerScriptingContext& scriptingContext,
    const core::IGameBehaviorScriptDataRepository& scriptDataRepository,
    const items::IGameplayConstantsDataRepository& gameplayConstants)
    : _battleSession(battleSession),
      _eventManager(eventManager),
      _blackboardManager(blackboardManager),
      _scriptingContext(scriptingContext),
      _scriptDataRepository(scriptDataRepository),
      _blackboardPropertyIds(gameplayConstants.GetData().BlackboardSettings.RuntimePropertyIds),
      _blackboardPredefinedIds(gameplayConstants.GetData().BlackboardSettings.PredefinedBlackboardIds) {
  // Lets nodes look up the property ids by type. The context throws on a second registration of a
  // type, so it can serve one manager. typeid ignores const, so the ids are found under their
  // plain type.
  _scriptingContext.RegisterInstance(&_blackboardPropertyIds);
}

void SessionServerScriptingManager::AddInstance(const std::type_info& type, void* instance) {
  _scriptingContext.RegisterInstance(type, instance);
}

// Both handlers are subscribed with this object as the key, which lets Dispose remove them in one
// call.
void SessionServerScriptingManager::Start() {
  _eventManager.Subscribe<meta::ReadyForBattleEventArgs>(
      [this](const meta::ReadyForBattleEventArgs& eventArgs) { HandleReadyForBattle(eventArgs.PlayerId); }, this);
  _eventManager.Subscribe<CharacterSpawnedEventArgs>(
      [this](const CharacterSpawnedEventArgs& eventArgs) { HandleCharacterSpawned(eventArgs.PlayerId); }, this);
}

// A tree appended during the walk is reached in the same call unless the last tree appended it.
// With trees A and B in the list, one added by A runs in this Tick; one added by B waits for the
// next, because the iterator is already at the end.
void SessionServerScriptingManager::Tick() {
  for (auto next = _runningScriptList.begin(); next != _runningScriptList.end();) {
    const auto current = next++;  // before the script runs: it may add scripts
    // This value remains when Update throws, so the script is then removed below like one that
    // returned Error.
    NodeState state = NodeState::Error;
    bool isBroken = false;
    try {
      state = (*current)->Update();
    } catch (const std::exception& exception) {
      isBroken = true;
      kLog.Error(exception, "Script failed (scriptName={ScriptName})", (*current)->Name());
    }
    if (state == NodeState::Running) continue;
    // The tree leaves the list before Stop and Shutdown run, so the list doesn't keep an emptied
    // entry. Erasing from a std::list leaves the next iterator valid.
    const BehaviorTreePtr finished = std::move(*current);
    _runningScriptList.erase(current);
    // Failure is an ordinary outcome of a behaviour tree, so it is logged as a normal end.
    if (state == NodeState::Success || state == NodeState::Failure) {
      kLog.Info("Script finished successfully (scriptName={ScriptName})", finished->Name());
    } else {
      kLog.Error("Script finished incorrectly (scriptName={ScriptName};state={State})", finished->Name(), state);
    }
    // An exception may have cut the tree off in the middle of an update, so it is stopped first. A
    // tree that returned a final state goes straight to Shutdown.
    if (isBroken) finished->Stop();
    finished->Shutdown();
  }
}

// Unsubscribing comes first, so that no event adds a script during the teardown. Trees still
// waiting for a character are ended like running ones, and all trees are destroyed before the
// blackboards that they use.
void SessionServerScriptingManager::Dispose() {
  _eventManager.UnsubscribeByKey(this);
  const auto end = [](core::BehaviorTree& tree) {
    tree.Stop();
    tree.Shutdown();
  };
  for (const BehaviorTreePtr& tree : _runningScriptList) end(*tree);
  for (const auto& [playerId, trees] : _deferredScripts)
    for (const BehaviorTreePtr& tree : trees) end(*tree);
  _runningScriptList.clear();
  _deferredScripts.Clear();
  // Quest blackboards were created with player blackboards as parents, so they go first.
  _questsContext.clear();
  _playersContext.clear();
  _runningMapScripts.clear();
  _runningMapScriptsPerPlayer.clear();
}

// May run repeatedly for a player: scripts already started are skipped, while those that threw or
// whose requirement wasn't met get another chance.
void SessionServerScriptingManager::HandleReadyForBattle(int32_t playerId) {
  const meta::MapSettingsData* mapSettings = GameModeAccessPoint::TryGetMapSettings(_battleSession.EntityManager());
  if (!mapSettings) return;
  if (!SessionScriptingUtils::TryGatherPlayerEquippedItems(playerId, _scriptingContext, _equippedItemsCache)) {
    kLog.Error("Can't gather player equipped items (PlayerId={playerId})", playerId);
    return;
  }
  for (size_t i = 0; i < mapSettings->Scripts.size(); ++i) {
    const meta::MapSettingsData::MapScriptSettingsData& script = mapSettings->Scripts[i];
    const auto index = static_cast<int32_t>(i);
    // A script is identified by its position in the map's list, so the same script data listed
    // twice counts as two scripts. Without ActivateForEachPlayer, the first player who meets the
    // requirement starts it for the whole session: once player 7 has started index 2, player 9
    // skips it.
    if (IsMapScriptRunning(index, playerId, script.ActivateForEachPlayer)) continue;
    if (!items::IsMet(script.Requirement, _equippedItemsCache.Items)) continue;
    try {
      RunMapScriptForPlayer(index, script.Script, playerId, script.ActivateForEachPlayer, script.BlackboardProperties);
    } catch (const std::exception& exception) {
      // The other scripts run without this one.
      kLog.Error(exception, "Can't run map script (scriptDataId={ScriptDataId};playerId={PlayerId})", script.Script,
                 playerId);
    }
  }
  // The list holds raw pointers to the player's items, so it isn't kept beyond this event.
  _equippedItemsCache = {};
}

// Running means started here: an index stays recorded after its script has finished, so a later
// ready event doesn't start the script again.
bool SessionServerScriptingManager::IsMapScriptRunning(int32_t mapScriptIndex, int32_t playerId,
                                                       bool activateForEachPlayer) const {
  if (!activateForEachPlayer) return _runningMapScripts.contains(mapScriptIndex);
  const auto ofPlayer = _runningMapScriptsPerPlayer.find(playerId);
  return ofPlayer != _runningMapScriptsPerPlayer.end() && ofPlayer->second.contains(mapScriptIndex);
}

// Records the index after the script has been added, so a start that throws isn't recorded and can
// be repeated. A repeated index isn't checked here; HandleReadyForBattle does that beforehand.
void SessionServerScriptingManager::RunMapScriptForPlayer(int32_t mapScriptIndex, const core::UniqueId& scriptId,
                                                          int32_t playerId, bool activateForEachPlayer,
                                                          BlackboardPropertyList blackboardProperties) {
  const core::Blackboard* playerContext = GetOrCreatePlayerContext(playerId);
  if (!playerContext) {
    kLog.Error("Can't create script context for player (PlayerId={playerId})", playerId);
    return;
  }
  // Applies the settings in order and stops at the first that fails, which leaves the later ones
  // and PersonalPlayerScript unset. The caller logs a false result and the script stays in the
  // pool.
  const auto configure = [&](const core::Blackboard& blackboard) {
    for (const auto& settings : blackboardProperties) {
      if (settings->ConfigureProperty(blackboard)) continue;
      kLog.Error("Can't configure blackboard property (Property={PropertyId})", settings->GetPropertyId());
      return false;
    }
    return TrySetPropertyValue(blackboard.Get(_blackboardPropertyIds.PersonalPlayerScript), activateForEachPlayer);
  };
  RunScriptForContext(
      *playerContext, playerId, scriptId, engine::Format("[mapScript:{0}; player:{1}]", mapScriptIndex, playerId),
      [&](const core::Blackboard& blackboard) {
        if (!configure(blackboard))
          kLog.Error("Can't initialize script properties (scriptDataId={ScriptDataId},playerId={PlayerId})", scriptId,
                     playerId);
      });

  if (!activateForEachPlayer) {
    _runningMapScripts.insert(mapScriptIndex);
  } else if (const auto ofPlayer = _runningMapScriptsPerPlayer.find(playerId);
             ofPlayer != _runningMapScriptsPerPlayer.end()) {
    ofPlayer->second.insert(mapScriptIndex);
  } else {
    // GetOrCreatePlayerContext creates the player's set together with the blackboard, so this
    // branch means that the two have come apart.
    kLog.Fatal("Broken initialization flow: runningMapScriptsPerPlayer should be initialized before");
  }
}

// Unlike with map scripts, a setting that fails is logged by itself and the following ones are
// still applied. Starts aren't recorded: a second call with the same arguments adds a second tree.
void SessionServerScriptingManager::RunScriptForQuest(const core::BehaviorScriptSettings& scriptSettings,
                                                      const core::UniqueId& questId, const core::UniqueId& questDataId,
                                                      int32_t playerId, int32_t scriptIndex) {
  const core::Blackboard* playerContext = GetOrCreatePlayerContext(playerId);
  if (!playerContext) {
    kLog.Error("Can't create script context for player (PlayerId={playerId})", playerId);
    return;
  }
  const core::Blackboard* questContext = GetOrCreateQuestContext(questId, *playerContext);
  if (!questContext) {
    kLog.Error("Can't create script context for quest (PlayerId={playerId})", playerId);
    return;
  }
  RunScriptForContext(*questContext, playerId, scriptSettings.ScriptId,
                      engine::Format("[player:{0};quest:{1};index:{2}]", playerId, questDataId.ToString(), scriptIndex),
                      [&](const core::Blackboard& blackboard) {
                        for (const auto& settings : scriptSettings.BlackboardProperties)
                          if (!settings->ConfigureProperty(blackboard))
                            kLog.Error(
                                "Can't configure blackboard property for quest "
                                "(QuestDataId={questDataId},playerId={playerId},Property={PropertyId})",
                                questDataId, playerId, settings->GetPropertyId());
                      });
}

// Null until RunScriptForQuest has created the quest's blackboard.
core::Blackboard* SessionServerScriptingManager::GetQuestBlackboard(const core::UniqueId& questId) const {
  const auto context = _questsContext.find(questId);
  return context == _questsContext.end() ? nullptr : context->second.get();
}

// The blackboard is stored after its owner is set, so a failure leaves nothing behind and the next
// call tries again. The map keeps ownership; the returned pointer stays valid as the map grows,
// because the entries are unique pointers.
core::Blackboard* SessionServerScriptingManager::GetOrCreatePlayerContext(int32_t playerId) {
  if (const auto known = _playersContext.find(playerId); known != _playersContext.end()) return known->second.get();
  BlackboardPtr context = _blackboardManager.CreateBlackboard(_blackboardPredefinedIds.PlayerBlackboardId);
  if (!TrySetPropertyValue(context->Get(_blackboardPropertyIds.OwnerPlayerId), playerId)) return nullptr;
  // Creates the entry even when the player has no script yet; RunMapScriptForPlayer expects to
  // find it.
  _runningMapScriptsPerPlayer[playerId].clear();
  return (_playersContext[playerId] = std::move(context)).get();
}

// The player's blackboard matters at creation alone: a known quest keeps the parent that it was
// created with.
core::Blackboard* SessionServerScriptingManager::GetOrCreateQuestContext(const core::UniqueId& questId,
                                                                         const core::Blackboard& playerContext) {
  if (core::Blackboard* known = GetQuestBlackboard(questId)) return known;
  BlackboardPtr context =
      _blackboardManager.CreateBlackboard(_blackboardPredefinedIds.QuestBlackboardId, &playerContext);
  if (!TrySetPropertyValue(context->Get(_blackboardPropertyIds.QuestId), questId)) return nullptr;
  return (_questsContext[questId] = std::move(context)).get();
}

void SessionServerScriptingManager::RunScriptForContext(const core::Blackboard& scriptContext, int32_t playerId,
                                                        const core::UniqueId& scriptId,
                                                        const std::string& scriptDescription,
                                                        engine::FunctionRef<void(const core::Blackboard&)> onCreate) {
  const core::BehaviorTreeScriptData& script = _scriptDataRepository.GetData(scriptId);
  // Checked before anything is created, so a script without a root leaves no tree in the pool.
  if (!script.RootNode) throw engine::InvalidOperation("Script has no root node (scriptName=" + script.Name + ")");
  const std::shared_ptr<core::Blackboard> blackboard =
      _blackboardManager.CreateBlackboard(_blackboardPredefinedIds.ScriptBlackboardId, &scriptContext);
  // Links and declared properties have to be in place before InitializeFrom, where the nodes look
  // up their variables.
  _blackboardManager.LinkReferencedBlackboards(*blackboard, script.ExternalBlackboards);
  _blackboardManager.AddBlackboardProperties(*blackboard, script.Properties);

  // The script data is shared between runs, so each tree works on its own copy of the nodes.
  auto tree = std::make_unique<core::BehaviorTree>(script.RootNode->Clone(), script.Name + " " + scriptDescription);
  tree->InitializeFrom(_scriptingContext, blackboard);
  // Copied because the tree is moved away before the message is written.
  const std::string name = tree->Name();
  AddToPool(playerId, std::move(tree));
  kLog.Info("Script added successfully (scriptName={ScriptName})", name);
  // AddToPool just stores the tree, so the values set here are in place before its first Update.
  onCreate(*blackboard);
}

// A player's id stays recorded after the first spawn, so scripts added later go straight to the
// running list, even between two characters.
void SessionServerScriptingManager::AddToPool(int32_t playerId, BehaviorTreePtr tree) {
  if (_spawnedPlayerIds.contains(playerId)) {
    _runningScriptList.push_back(std::move(tree));
  } else {
    _deferredScripts[playerId].push_back(std::move(tree));
  }
}

// Deferred trees join the running list in the order in which they were added. Later spawns of the
// same player find none, because AddToPool no longer defers for a recorded id.
void SessionServerScriptingManager::HandleCharacterSpawned(int32_t playerId) {
  _spawnedPlayerIds.insert(playerId);
  std::vector<BehaviorTreePtr>* deferred = _deferredScripts.Find(playerId);
  if (!deferred) return;
  for (BehaviorTreePtr& tree : *deferred) _runningScriptList.push_back(std::move(tree));
  _deferredScripts.Erase(playerId);
}

}  // namespace battle
