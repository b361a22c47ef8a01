/*
 * Creates the bots' agents, gives them their turns within a time limit per update, and ends them.
 * In a turn, the bot's components are copied into its agent, the behaviour script runs, waiting
 * signals are handled, and the results are written back to the world. Signals and blackboard
 * changes arrive as events: a signal waits in each agent's list until that agent's turn, while a
 * blackboard value is set at once. Nothing is updated before the navmesh is initialized. Register
 * the config variables before the first Update, and call Dispose before the manager goes.
 */
#include "ai/agents/AIAgentsManager.h"

#include <algorithm>
#include <utility>

#include "battle/raid/scripting/SessionBlackboardManager.h"
#include "battle/rules/character/CharacterFxMessages.h"
#include "battle/rules/session/BattleSession.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/scripting/Properties.h"
#include "core/utils/PerformanceCounter.h"
#include "engine/base/Clock.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"
#include "meta/session/SessionEvents.h"

namespace ai {

using core::NodeState;
using engine::Entity;

static const engine::Logger kLog = engine::Logger::Get("AIAgentsManager");
// Null until RegisterConfigVars has run; GiveTurns reads it without a check.
static core::ConfigVar* _scriptExecutionTimeLimit;

void SetBlackboardPropertyValueEventArgs::Describe(engine::TypeBuilder<SetBlackboardPropertyValueEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void AIAgentsManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_scriptExecutionTimeLimit, {"ai.script_execution_time_limit", "2.0",
                                                     "Time limit of scripting execution per tick in milliseconds",
                                                     core::ConfigVar::Flag::SendToServer});
}

AIAgentsManager::AIAgentsManager(engine::Scope& container, battle::BattleSession& battleSession,
                                 core::EventManager& eventManager, INavmeshState& navmeshManager,
                                 IInfluenceMapManager& influenceMapManager,
                                 const battle::SessionBlackboardManager& sessionBlackboardManager,
                                 const items::IGameplayConstantsDataRepository& gameplayConstantsDataRepository,
                                 const IAiBehaviorScriptDataRepository& aiBehaviorScriptDataRepository, Mode options)
    : _battleSession(battleSession),
      _eventManager(eventManager),
      _navmeshManager(navmeshManager),
      _influenceMapManager(influenceMapManager),
      _sessionBlackboardManager(sessionBlackboardManager),
      _gameplayConstants(gameplayConstantsDataRepository.GetData()),
      _options(options),
      _context(container, battleSession, eventManager),
      _sharedBlackboard(sessionBlackboardManager.CreateBlackboard(
          _gameplayConstants.BlackboardSettings.PredefinedBlackboardIds.AiSharedBlackboardId)) {
  // Behaviour trees are initialized with this context, so its instances have to be registered
  // before the first agent is created.
  _context.RegisterInstance(this);
  _context.RegisterInstance(&influenceMapManager);
  _context.RegisterInstance(&_gameplayConstants.BlackboardSettings.RuntimePropertyIds);
  _context.RegisterInstance(&aiBehaviorScriptDataRepository);
  // Subscribed here and not in Start, so blackboard values can be set on agents that are created
  // before Start.
  _eventManager.Subscribe<SetBlackboardPropertyValueEventArgs>(
      [this](const auto& event) { OnSetBlackboardPropertyValue(event); }, this);
}

AIAgentsManager::~AIAgentsManager() = default;

void AIAgentsManager::Start() {
  _eventManager.Subscribe<SendAiSignalGameEventArgs>([this](const auto& event) { OnSendAiSignal(event); }, this);
  _eventManager.Subscribe<meta::ReadyForBattleEventArgs>(
      [this](const auto& event) {
        // Takes the tick from the context of the latest Update, which is what
        // ShowEffectsToNewPlayers later measures from.
        _newPlayers.push_back({event.PlayerId, _aiDataSource.Tick()});
      },
      this);
}

void AIAgentsManager::Dispose() {
  for (const AgentPtr& agent : _aiAgentsList) End(*agent);
  _aiAgentsList.clear();
  _aiAgentsByAiEntity.Clear();
  _aiAgentsByPlayerId.Clear();
  _aiPlayerIds.clear();
  // The handlers capture `this`, so none may stay subscribed once the manager is gone. The key
  // covers those from the constructor and from Start.
  _eventManager.UnsubscribeByKey(this);
}

// --- Adding and removing agents

AIAgent& AIAgentsManager::CreateAiAgent(NewAgent data) {
  // A second call for the same player changes nothing: the known agent keeps its behaviour tree
  // and settings, and the new data is dropped.
  if (AIAgent* known = TryGetAiAgent(data.PlayerId)) return *known;
  // Has to be a shared_ptr, because SendSignal takes a weak pointer from the agent.
  const auto agent = std::make_shared<AIAgent>(AIAgent::Sources{.PlayerId = data.PlayerId,
                                                                .Behavior = std::move(data.BehaviorTree),
                                                                .Equipment = data.Equipment,
                                                                .Settings = data.Settings,
                                                                .SoundsSettings = data.SoundsSettings,
                                                                .WeaponsSettings = data.WeaponsSettings,
                                                                .GlobalSettings = _gameplayConstants.AISettings,
                                                                .DataSource = _aiDataSource,
                                                                .InfluenceMapManager = _influenceMapManager,
                                                                .EventPublisher = _eventManager,
                                                                .AttributeHost = std::move(data.AttributeHost),
                                                                .SpawnIntroBehavior = data.IntroBehaviorId});
  _aiAgentsList.push_back(agent);
  // The entity serves only as the key here. The agent's own Entity and CharacterEntity stay null,
  // and UpdateAgent passes over the agent until both are set.
  _aiAgentsByAiEntity[data.Entity] = agent;
  _aiAgentsByPlayerId[data.PlayerId] = agent;
  _aiPlayerIds.insert(data.PlayerId);
  // A failure is only logged: the agent stays in the lists and is returned, but its behaviour tree
  // has not been initialized.
  if (!TryInitializeBehaviorScript(*agent, data.ScriptProperties))
    kLog.Error("Can't initialize ai behavior properties (behaviorTree={BehaviorTreeName})", agent->Behavior->Name());
  return *agent;
}

// Fills a new blackboard in a fixed order: values from the bot's settings, then the caller's
// properties, and the player id last, so that neither of the others can replace it. A null value
// or an unknown id in the settings is logged and skipped, and the rest still applies. Without an
// AiPlayerId property it returns false before the tree receives the blackboard.
bool AIAgentsManager::TryInitializeBehaviorScript(AIAgent& agent,
                                                  std::span<const core::BlackboardPropertyData> scriptProperties) {
  const items::BlackboardSettingsData& ids = _gameplayConstants.BlackboardSettings;
  std::shared_ptr<core::Blackboard> blackboard = _sessionBlackboardManager.CreateBlackboard(
      ids.PredefinedBlackboardIds.AiPrivateBlackboardId, _sharedBlackboard.get());
  for (const auto& [id, value] : agent.Settings.BlackboardProperties) {
    if (!value) {
      kLog.Error("Property value can not be null (propertyId={PropertyId})", id);
    } else if (core::IBlackboardProperty* property = blackboard->TryGet(id)) {
      property->Set(value.get());
    } else {
      kLog.Error("Can't find property in ai blackboard (propertyId={PropertyId})", id);
    }
  }
  _sessionBlackboardManager.AddBlackboardProperties(*blackboard, scriptProperties);
  auto* playerId = blackboard->Get<core::IntegerProperty>(ids.RuntimePropertyIds.AiPlayerId);
  if (!playerId) return false;
  playerId->Value = agent.PlayerId;
  // The blackboard is moved into the tree, so everything has to be set on it before this call.
  agent.Behavior->InitializeFrom(_context, std::move(blackboard));
  return true;
}

void AIAgentsManager::ReleaseAiAgent(Entity entity) {
  const auto* known = _aiAgentsByAiEntity.Find(entity);
  if (!known) return;
  // `known` points into the map and is invalid after the Erase below. The copy also keeps the
  // agent alive until End has finished with it.
  const AgentPtr agent = *known;
  // From now on, HandleSignals ignores signals that this agent sent earlier and that others
  // haven't handled yet.
  _aiPlayerIds.erase(agent->PlayerId);
  _aiAgentsByAiEntity.Erase(entity);
  std::erase(_aiAgentsList, agent);
  // The path is a member of the agent, so its calculation has to stop before the agent is gone.
  _influenceMapManager.AbortCalculation(agent->InfluenceMapPath);
  _influenceMapManager.RemoveInfluenceMapForEntity(agent->Entity);
  End(*agent);
}

// Stops the script before the rest is taken apart, as its nodes may still use the agent while they
// finish. The equipment is restored from the agent's snapshots, and Dispose comes last.
void AIAgentsManager::End(AIAgent& agent) {
  // Both point to lists in the world. With Buttons null, a PressButton call from a stopping node
  // does nothing.
  agent.Buttons = nullptr;
  agent.KnownObjects = nullptr;
  agent.Behavior->Stop();
  agent.Behavior->Shutdown();
  agent.RestoreOriginalEquippedItems(_battleSession.ItemsManager());
  agent.Dispose();
}

AIAgent* AIAgentsManager::TryGetAiAgent(Entity aiEntity) const {
  const auto* agent = _aiAgentsByAiEntity.Find(aiEntity);
  return agent ? agent->get() : nullptr;
}

AIAgent* AIAgentsManager::TryGetAiAgent(int32_t playerId) const {
  const auto* agent = _aiAgentsByPlayerId.Find(playerId);
  return agent ? agent->get() : nullptr;
}

// The visitor must not create or release agents, since both change the list during the loop.
void AIAgentsManager::Traverse(engine::FunctionRef<void(AIAgent&)> visitor) const {
  for (const AgentPtr& agent : _aiAgentsList) visitor(*agent);
}

std::optional<AiAlertStateId> AIAgentsManager::TryGetAlertState(int32_t playerId) const {
  const AIAgent* agent = TryGetAiAgent(playerId);
  return agent ? std::optional(agent->CurrentAlertStateId) : std::nullopt;
}

// --- Update

void AIAgentsManager::UpdateAlertLevel(uint32_t tick, float tickInterval) {
  if (!_navmeshManager.Initialized()) return;
  // Covers all agents in each call, not only those that get a turn, so alert levels don't depend
  // on the script time limit. Bots in the old mode are left out.
  for (const AgentPtr& agent : _aiAgentsList) {
    if (!agent->Settings.DontUseOldAnxietyLevelMode) continue;
    agent->AlertState.Update(tick, tickInterval);
    agent->CurrentAlertStateId = agent->AlertState.CurrentAlertStateId();
  }
}

void AIAgentsManager::Update(AIContext aiContext) {
  if (!_navmeshManager.Initialized()) return;
  // Has to come first: the turns and the waiting time of new players read the tick, the world and
  // the commands from here.
  _aiDataSource.Context = std::move(aiContext);
  GiveTurns();
  ShowEffectsToNewPlayers();
  _influenceMapManager.Update();
}

// Tells new players which effects bots show. Effects are switched by remote calls, which reach only players who are
// there at that moment, and only characters that already have a figure.
void AIAgentsManager::ShowEffectsToNewPlayers() {
  constexpr float kSecondsToMakeFigures = 3;
  // Returning true takes the player off the list: after the messages have been sent, or without
  // any if the player has left or has no connection. Each player is thus told only once per
  // ReadyForBattle event.
  std::erase_if(_newPlayers, [this](const NewPlayer& joined) {
    if (_aiDataSource.DurationSinceTick(joined.ReadyTick) < kSecondsToMakeFigures) return false;
    const battle::BattleSession::Player* player = _battleSession.FindPlayer(joined.PlayerId);
    if (!player || !player->Connection) return true;
    for (const AgentPtr& agent : _aiAgentsList)
      for (const int32_t effect : agent->ShownEffects)
        engine::Call(_aiDataSource.Commands(), battle::ControlVisualEffectMessage{agent->PlayerId, effect, true},
                     engine::To(player->Connection));
    return true;
  });
}

// Gives turns in rotation and goes on in the next update where it stopped. With a limit of 2 ms
// and turns of 0.8 ms, the third turn brings the time to 2.4 ms and is the last; the next update
// begins with the fourth agent. A turn is never cut short, so the limit can be exceeded by one
// turn. A limit of 0 gives no turns at all.
void AIAgentsManager::GiveTurns() {
  const float limit = _scriptExecutionTimeLimit->FloatValue();
  float time = 0;
  // The count of turns keeps an agent from getting a second turn in the same update when there is
  // time left.
  for (size_t turns = 0; time < limit && turns < _aiAgentsList.size(); ++turns) {
    // The index survives between updates, and agents may have been released since, so it is
    // checked before each access.
    if (_currentIndex >= _aiAgentsList.size()) _currentIndex = 0;
    const engine::Stopwatch stopwatch;
    UpdateAgent(*_aiAgentsList[_currentIndex++]);
    // Stores the duration and adds it to the sum in one step. The list grows until
    // RecordPerformanceValues empties it.
    time += _aiScriptPerformance.emplace_back(static_cast<float>(stopwatch.Milliseconds()));
  }
}

void AIAgentsManager::UpdateAgent(AIAgent& agent) {
  if (!agent.Entity || !agent.CharacterEntity) return;
  if (!BeforeUpdateAiAgent(agent)) return;
  UpdateAiAgent(agent);
  HandleSignals(agent);
  AfterUpdateAiAgent(agent);
}

bool AIAgentsManager::BeforeUpdateAiAgent(AIAgent& agent) {
  engine::World& world = _aiDataSource.World();
  // These are pointers to the lists in the world, not copies, and are fetched again for each turn.
  // Without both lists the turn is skipped.
  agent.KnownObjects = world.Get<AIKnownObjectsList>(agent.Entity);
  agent.Buttons = world.Get<AIControllerButtonsList>(agent.Entity);
  if (!agent.KnownObjects || !agent.Buttons) return false;
  const auto take = [&world](auto& copy, Entity entity) {
    // If the entity lacks the component, the agent keeps its copy from an earlier turn.
    if (const auto* value = world.Get<std::remove_reference_t<decltype(copy)>>(entity)) copy = *value;
  };
  take(agent.Controller, agent.Entity);
  take(agent.CharacterInfo, agent.CharacterEntity);
  take(agent.WeaponState, agent.Entity);
  take(agent.CharacterState, agent.CharacterEntity);
  take(agent.Inputs, agent.Entity);
  agent.BeginTurn();
  // Buttons pressed in the previous turn stay in the list until here, which is how a press lasts
  // from one turn to the next.
  agent.Buttons->Clear();
  // Has to follow the copying above, which would bring the old inputs back.
  agent.Inputs.Reset();
  return true;
}

void AIAgentsManager::UpdateAiAgent(AIAgent& agent) {
  agent.WeaponInfo.Update(agent);
  // A script that has finished isn't started again here, but the agent still gets its turns and
  // handles signals.
  if (agent.Behavior->RootNode()->State() == NodeState::Running) UpdateBehaviorScript(*agent.Behavior);
  // Comes after the script, so that this turn's fire tick doesn't replace the stored one while
  // nodes still run.
  agent.WeaponInfo.SetLastFireTick(agent.WeaponState.LastFireTick);
}

void AIAgentsManager::UpdateBehaviorScript(core::BehaviorTree& tree) {
  const NodeState state = tree.Update();
  if (state == NodeState::Running) return;
  // Failure is a regular end for a script too; only the remaining states are logged as errors.
  if (state == NodeState::Success || state == NodeState::Failure) {
    kLog.Info("AI script finished successfully (scriptName={ScriptName})", tree.Name());
  } else {
    kLog.Error("AI script finished incorrectly (scriptName={ScriptName};state={State})", tree.Name(), state);
  }
}

void AIAgentsManager::HandleSignals(AIAgent& agent) {
  // Takes the whole list out first: a signal sent by a handler goes into the emptied list and
  // waits for the next turn, instead of changing the list under the loop.
  for (const auto& signal : std::exchange(agent.IncomingSignalList, {})) {
    const std::shared_ptr<AIAgent> owner = signal->Owner();
    // All agents hold the same signal object, so one that is already handled is skipped by the
    // others. Signals also lapse when their sender no longer exists or has been released.
    if (!signal->Handled() && owner && _aiPlayerIds.contains(owner->PlayerId)) signal->TryHandleSignal(agent);
  }
}

void AIAgentsManager::AfterUpdateAiAgent(AIAgent& agent) {
  engine::World& world = _aiDataSource.World();
  const auto give = [&world](const auto& copy, Entity entity) {
    // Replaces the whole component, so a change made to it directly in the world during this turn
    // is lost.
    if (auto* value = world.Get<std::remove_cvref_t<decltype(copy)>>(entity)) *value = copy;
  };
  give(agent.Controller, agent.Entity);
  give(agent.WeaponState, agent.Entity);
  give(agent.CharacterState, agent.CharacterEntity);
  give(agent.Inputs, agent.Entity);
  // Cleared after the turn and not before it, because sounds gather between turns and the script
  // has to find them.
  agent.SoundEventList.clear();
}

void AIAgentsManager::RecordPerformanceValues(core::PerformanceCounter& counter, float deltaTime) {
  counter.RecordValues(_aiScriptPerformance, deltaTime);
  _aiScriptPerformance.clear();
}

// --- Events

void AIAgentsManager::OnSendAiSignal(const SendAiSignalGameEventArgs& event) {
  // The sender gets its own signal as well. Agents created later don't receive it.
  for (const AgentPtr& agent : _aiAgentsList) agent->IncomingSignalList.push_back(event.Signal);
}

void AIAgentsManager::OnSetBlackboardPropertyValue(const SetBlackboardPropertyValueEventArgs& event) {
  // -1 stands for no player. A given PlayerId makes the tags irrelevant.
  int32_t playerId = event.PlayerId.value_or(-1);
  if (playerId == -1) {
    // One matching tag is enough. The search doesn't stop at the first match, so if players 5 and
    // 8 both match and are visited in that order, 8 is chosen.
    _battleSession.TraversePlayers([&](const battle::BattleSession::Player& player) {
      const auto isPlayers = [&player](int32_t tag) { return player.Tags.contains(tag); };
      if (player.Id != -1 && std::ranges::any_of(event.PlayerTags, isPlayers)) playerId = player.Id;
    });
  }
  if (playerId == -1) {
    kLog.Error("Can't find PlayerId by tags (PlayerId={PlayerId})", event.PlayerId);
  } else if (const AIAgent* agent = TryGetAiAgent(playerId); !agent) {
    kLog.Error("Can't find ai agent by PlayerId (PlayerId={PlayerId})", event.PlayerId);
  } else if (const core::IBlackboard* blackboard = agent->Behavior->Blackboard()) {
    event.Property.ConfigureProperty(*blackboard);
  }
}

}  // namespace ai
