#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "ai/agents/AIAgent.h"
#include "ai/navigation/INavmeshState.h"
#include "ai/settings/AiBehaviorScripts.h"
#include "battle/raid/scripting/SessionServerScriptingContext.h"
#include "battle/rules/bots/IAIAgentsManager.h"
#include "core/events/GameEventArgs.h"
#include "core/scripting/BlackboardParams.h"
#include "engine/base/FunctionRef.h"
#include "engine/scope/EntryPoints.h"
#include "items/data/GameplayConstantsData.h"

namespace core {
class ConfigVarManager;
class EventManager;
}  // namespace core
namespace battle {
class BattleSession;
class SessionBlackboardManager;
}  // namespace battle

namespace ai {

// Sets a variable in the scripts of one bot: the bot with that player id, or the last player with any of the tags.
class SetBlackboardPropertyValueEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(SetBlackboardPropertyValueEventArgs)
  SetBlackboardPropertyValueEventArgs(std::vector<int32_t> playerTags, core::BlackboardPropertySettings property)
      : PlayerTags(std::move(playerTags)), Property(std::move(property)) {}

  std::optional<int32_t> PlayerId;
  std::vector<int32_t> PlayerTags;
  core::BlackboardPropertySettings Property;
};

// The agents of a server's world. In each tick, gives them turns one after the other until the time limit is reached;
// the next tick continues with the next agent.
class AIAgentsManager final : public battle::IAIAgentsManager, public engine::IStartable, public engine::IDisposable {
 public:
  enum class Mode : int32_t { None = 0, DisableEquippedItemsCache = 1 };  // flags

  static void RegisterConfigVars(core::ConfigVarManager& vars);

  AIAgentsManager(engine::Scope& container, battle::BattleSession& battleSession, core::EventManager& eventManager,
                  INavmeshState& navmeshManager, IInfluenceMapManager& influenceMapManager,
                  const battle::SessionBlackboardManager& sessionBlackboardManager,
                  const items::IGameplayConstantsDataRepository& gameplayConstantsDataRepository,
                  const IAiBehaviorScriptDataRepository& aiBehaviorScriptDataRepository, Mode options = Mode::None);
  ~AIAgentsManager() override;

  void Start() override;
  void Dispose() override;

  // The scripting context of all bots. Register services here that only script nodes use.
  battle::SessionServerScriptingContext& Context() { return _context; }
  Mode Options() const { return _options; }
  const std::set<int32_t>& AiPlayerIds() const { return _aiPlayerIds; }

  struct NewAgent {
    int32_t PlayerId = 0;
    engine::Entity Entity;  // the entity of the bot's controller
    items::Equipment& Equipment;
    const AISettingsData& Settings;
    const AiSoundsSettingsData& SoundsSettings;
    const AiWeaponsSettingsData& WeaponsSettings;
    std::unique_ptr<core::BehaviorTree> BehaviorTree;
    core::UniqueId IntroBehaviorId;
    std::shared_ptr<items::IAttributeHost> AttributeHost;
    std::vector<core::BlackboardPropertyData> ScriptProperties;  // the variables of the bot's behaviour tree
  };
  // Makes the agent of a player, or returns the existing one. The caller has to set its entities when the character
  // exists; then the agent gets turns.
  AIAgent& CreateAiAgent(NewAgent data);
  // Call it when the agent's entity was destroyed. The agent can still be found by its player id.
  void ReleaseAiAgent(engine::Entity entity);

  // Both return null for an unknown agent.
  AIAgent* TryGetAiAgent(engine::Entity aiEntity) const;
  AIAgent* TryGetAiAgent(int32_t playerId) const;
  void Traverse(engine::FunctionRef<void(AIAgent&)> visitor) const;

  // Call these functions once a tick, in this order. They do nothing until there is a navigation mesh.
  void UpdateAlertLevel(uint32_t tick, float tickInterval);
  void Update(AIContext aiContext);

  std::optional<AiAlertStateId> TryGetAlertState(int32_t playerId) const override;
  void RecordPerformanceValues(core::PerformanceCounter& counter, float deltaTime) override;

 private:
  using AgentPtr = std::shared_ptr<AIAgent>;

  bool TryInitializeBehaviorScript(AIAgent& agent, std::span<const core::BlackboardPropertyData> scriptProperties);
  void End(AIAgent& agent);
  void GiveTurns();
  void UpdateAgent(AIAgent& agent);
  bool BeforeUpdateAiAgent(AIAgent& agent);
  void UpdateAiAgent(AIAgent& agent);
  void HandleSignals(AIAgent& agent);
  void AfterUpdateAiAgent(AIAgent& agent);
  void UpdateBehaviorScript(core::BehaviorTree& tree);
  void ShowEffectsToNewPlayers();
  void OnSendAiSignal(const SendAiSignalGameEventArgs& event);
  void OnSetBlackboardPropertyValue(const SetBlackboardPropertyValueEventArgs& event);

  battle::BattleSession& _battleSession;
  core::EventManager& _eventManager;
  INavmeshState& _navmeshManager;
  IInfluenceMapManager& _influenceMapManager;
  const battle::SessionBlackboardManager& _sessionBlackboardManager;
  const items::GameplayConstantsData& _gameplayConstants;
  const Mode _options;
  battle::SessionServerScriptingContext _context;
  const std::unique_ptr<core::Blackboard> _sharedBlackboard;  // shared by all bots

  AIDataSource _aiDataSource;
  engine::OrderedMap<int32_t, AgentPtr> _aiAgentsByPlayerId;  // includes agents whose entity was destroyed
  engine::OrderedMap<engine::Entity, AgentPtr> _aiAgentsByAiEntity;
  std::vector<AgentPtr> _aiAgentsList;  // in the order of the agents' turns
  std::set<int32_t> _aiPlayerIds;
  size_t _currentIndex = 0;  // the index of the agent with the next turn
  struct NewPlayer {
    int32_t PlayerId = 0;
    uint32_t ReadyTick = 0;
  };
  std::vector<NewPlayer> _newPlayers;       // who haven't been told yet which effects the bots show
  std::vector<float> _aiScriptPerformance;  // milliseconds of each turn since the last report
};

}  // namespace ai
