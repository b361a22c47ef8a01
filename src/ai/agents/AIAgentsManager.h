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

// Gives a variable of one bot's scripts a value: of the bot with that player id, or of the last player with any of the
// tags.
class SetBlackboardPropertyValueEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(SetBlackboardPropertyValueEventArgs)
  SetBlackboardPropertyValueEventArgs(std::vector<int32_t> playerTags, core::BlackboardPropertySettings property)
      : PlayerTags(std::move(playerTags)), Property(std::move(property)) {}

  std::optional<int32_t> PlayerId;
  std::vector<int32_t> PlayerTags;
  core::BlackboardPropertySettings Property;
};

// The agents of a server's world. In each tick it gives them turns, one after the other, until their time is used up;
// the next tick goes on where this one stopped.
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

  // What the nodes of all bots find around them. Services that only nodes use are registered here.
  battle::SessionServerScriptingContext& Context() { return _context; }
  Mode Options() const { return _options; }
  const std::set<int32_t>& AiPlayerIds() const { return _aiPlayerIds; }

  struct NewAgent {
    int32_t PlayerId = 0;
    engine::Entity Entity;  // that of its controller
    items::Equipment& Equipment;
    const AISettingsData& Settings;
    const AiSoundsSettingsData& SoundsSettings;
    const AiWeaponsSettingsData& WeaponsSettings;
    std::unique_ptr<core::BehaviorTree> BehaviorTree;
    core::UniqueId IntroBehaviorId;
    std::shared_ptr<items::IAttributeHost> AttributeHost;
    std::vector<core::BlackboardPropertyData> ScriptProperties;  // the variables of its tree
  };
  // A player has one agent: asking again gives the same. Its entities are for the caller to set, once its character is
  // there; turns begin then.
  AIAgent& CreateAiAgent(NewAgent data);
  // After its entity has gone. Its player id still finds it.
  void ReleaseAiAgent(engine::Entity entity);

  // Null when there is none.
  AIAgent* TryGetAiAgent(engine::Entity aiEntity) const;
  AIAgent* TryGetAiAgent(int32_t playerId) const;
  void Traverse(engine::FunctionRef<void(AIAgent&)> visitor) const;

  // Once a tick, in this order. Nothing happens until there is a navigation mesh.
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
  const std::unique_ptr<core::Blackboard> _sharedBlackboard;  // of all bots

  AIDataSource _aiDataSource;
  engine::OrderedMap<int32_t, AgentPtr> _aiAgentsByPlayerId;  // with those that are gone
  engine::OrderedMap<engine::Entity, AgentPtr> _aiAgentsByAiEntity;
  std::vector<AgentPtr> _aiAgentsList;  // in the order of their turns
  std::set<int32_t> _aiPlayerIds;
  size_t _currentIndex = 0;                 // whose turn is next
  std::vector<float> _aiScriptPerformance;  // milliseconds of each turn since the last report
};

}  // namespace ai
