/*
 * Provides a raid in which bots run a behaviour written in the test itself. The constructor loads
 * minimal settings into repositories and builds a scope with the agents' services on top of the
 * raid's scope. AddAgent then makes a player and a bot whose behaviour tree is a single Thinker
 * node, which calls the shared function Thinker::think. A test drives the bots either by hand with
 * Update or through the world's systems after AddSystems. The bots don't think until
 * navmesh.isInitialized is true.
 */
#pragma once

#include "../../battle/raid/RaidFixture.h"
#include "ai/Register.h"
#include "ai/agents/AIAgentsManager.h"
#include "ai/agents/AgentServices.h"
#include "ai/agents/AiAgentSpawnSystem.h"
#include "ai/agents/AiBehaviorUpdateSystem.h"
#include "ai/agents/AiControllerSystems.h"
#include "battle/raid/scripting/SessionBlackboardManager.h"
#include "core/scripting/ScriptNode.h"
#include "engine/replication/Connection.h"
#include "engine/testing/DesignText.h"
#include "engine/types/TypeBuilder.h"

// A raid with bots that do what the test says, without a map.
namespace ai {

using core::UniqueId;
using engine::Entity;

struct TestNavmesh final : INavmeshState {
  // Starts as false, so that a test can see bots wait. Most tests set it directly.
  bool isInitialized = false;
  bool Initialized() const override { return isInitialized; }
  void Initialize() override { isInitialized = true; }
};

// Knows no place.
struct TestInfluenceMaps final : IInfluenceMapManager {
  // Counts the calls of Update, from which a test learns in which ticks the manager got that far.
  int updates = 0;
  std::shared_ptr<InfluenceMapRequest> CalculateInfluenceMap(AIAgent&, InfluenceMapPath&,
                                                             std::vector<InfluenceMapMarker>, InfluenceMapPointType,
                                                             engine::Vec3, engine::Vec3, float, bool, bool,
                                                             engine::Vec3) override {
    // The request has failed already when it is returned, so nobody waits for a result that would
    // never come.
    const auto request = std::make_shared<InfluenceMapRequest>();
    request->SetState(InfluenceMapRequest::RequestState::Error);
    return request;
  }
  void AbortCalculation(const InfluenceMapPath&) override {}
  void Update() override { ++updates; }
  void RemoveInfluenceMapForEntity(Entity) override {}
  void RecordPerformanceValues(core::PerformanceCounter&, float) override {}
};

// The whole behaviour of a bot: what the test gives it.
class Thinker final : public core::ScriptNode<Thinker> {
 public:
  // The function below is static, so all bots of a test share it and tell themselves apart by the
  // agent they get. AgentTest's constructor resets it, because a function left from an earlier
  // test may refer to local variables that are gone.
  ENGINE_TYPE(Thinker)
  static inline std::function<void(AIAgent&)> think;

 protected:
  bool OnInitialize() override {
    // The node learns whose tree it is in from the player id on the blackboard. If the manager has
    // no agent with that id, the null pointer turns into false and the initialization fails.
    const auto& ids = *Context().GetInstance<const core::BlackboardRuntimePropertyIds>();
    _agent = Context().GetInstance<AIAgentsManager>()->TryGetAiAgent(
        Blackboard().Get<core::IntegerProperty>(ids.AiPlayerId)->Value);
    return _agent;
  }
  core::NodeState OnUpdate() override {
    think(*_agent);
    // Never finishes, so the tree stays at this node and think is called again at the next turn.
    return core::NodeState::Running;
  }

 private:
  AIAgent* _agent = nullptr;
};
inline void Thinker::Describe(engine::TypeBuilder<Thinker>& t) {
  DescribeNode(t);
}

inline constexpr const char* kScriptId = "00000000-0000-0000-0000-000000000001";
// The ids refer to the rows that the constructor loads: 3 for sounds, 4 for weapons and 1 for the
// behaviour script. Change them only together.
inline constexpr const char* kSettings = R"([{"Id": "00000000-0000-0000-0000-000000000002",
  "SoundsHearingSettingsId": "00000000-0000-0000-0000-000000000003",
  "WeaponsHandlingSettingsId": "00000000-0000-0000-0000-000000000004",
  "BehaviorSettings": {"UpdateBehaviorScriptId": "00000000-0000-0000-0000-000000000001"}}])";

class AgentTest : public battle::RaidTest {
 protected:
  AgentTest() {
    ai::RegisterTypes(engine::TypeRegistry::Shared());
    // Must come before the scripts are loaded, since their text names this type as its root node.
    engine::TypeRegistry::Shared().Add<Thinker>();
    ai::RegisterConfigVars(configVars);
    configVars.ResetAllToDefault();
    Thinker::think = [](AIAgent&) {};

    Load(settings, kSettings);
    Load(sounds, R"([{"Id": "00000000-0000-0000-0000-000000000003"}])");
    Load(weapons, R"([{"Id": "00000000-0000-0000-0000-000000000004"}])");
    Load(scripts, engine::WithTypeIds(R"([{"$type": "@BehaviorTreeScriptData",
      "Id": "00000000-0000-0000-0000-000000000001", "RootNode": {"$type": "@Thinker"}}])"));
    // The real properties of the program, as the bots' code looks them up by the ids in the
    // gameplay constants.
    Load(blackboards, engine::ReadText(engine::PackagedFolder(), "Repositories/blackboard_properties.json").value());

    // A scope on top of the raid's. The objects given to it remain members of this fixture, so a
    // test can change them later, as with navmesh.isInitialized.
    engine::ScopeBuilder builder(scope.get());
    builder.Instance(settings).As<IAISettingsDataRepository>();
    builder.Instance(sounds).As<IAiSoundsSettingsDataRepository>();
    builder.Instance(weapons).As<IAiWeaponsSettingsDataRepository>();
    builder.Instance(scripts).As<IAiBehaviorScriptDataRepository>();
    builder.Instance(blackboards).As<core::IBlackboardDataRepository>();
    builder.Instance(navmesh).As<INavmeshState>();
    builder.Instance(influenceMaps).As<IInfluenceMapManager>();
    builder.Single<battle::SessionBlackboardManager, core::IBlackboardDataRepository,
                   items::IGameplayConstantsDataRepository>();
    AddAgents(builder, AIAgentsManager::Mode::None);
    aiScope = builder.Build();
  }

  AIAgentsManager& Manager() { return aiScope->Get<AIAgentsManager>(); }
  const items::GameplayConstantsData& Constants() { return session->GameplayConstantsData(); }

  // A player with all that he wears.
  void AddPlayer(int32_t playerId) {
    // A new account for each call, so that one raid can hold several players.
    const UniqueId accountId = UniqueId::New();
    Allow(accountId);
    ASSERT_TRUE(TryConnect({accountId, meta::Account().GetCharacterTemplateId(), World().Create(), playerId}));
  }
  // An agent that has its entities already.
  AIAgent& AddAgent(int32_t playerId) {
    AddPlayer(playerId);
    const Entity entity = World().Create(AIControllerComponent(), AIWeaponState(), AIControllerInputs(),
                                         AIControllerButtonsList(), AIKnownObjectsList());
    const auto attributes = session->FindPlayer(playerId)->Attributes->Attributes();
    // Every agent gets the first row of each repository. The tree is built here from a Thinker,
    // not from the loaded script.
    AIAgent& agent = Manager().CreateAiAgent(
        {.PlayerId = playerId,
         .Entity = entity,
         .Equipment = *session->GetPlayerEquipment(playerId),
         .Settings = *settings.GetAllData()[0],
         .SoundsSettings = *sounds.GetAllData()[0],
         .WeaponsSettings = *weapons.GetAllData()[0],
         .BehaviorTree = std::make_unique<core::BehaviorTree>(std::make_unique<Thinker>(), "Thinker"),
         .AttributeHost = {attributes, &attributes->AttributeHost}});
    agent.Entity = entity;
    agent.CharacterEntity = World().Create(AICharacterInfo(), battle::CharacterState());
    return agent;
  }
  // Has the world play bots by itself. They see nothing: that is for the test to add to the group that it gets.
  engine::SystemGroup& AddSystems() {
    World().SetSingle(net::GlobalGameTime());
    auto& simulation = Put<AiSimulationSystemGroup>(World().Simulation());
    Put<EndAiSimulationCommandBufferSystem>(simulation);
    // The groups are appended in the order of a bot's turn: collect what it knows, decide, then
    // act on the decision.
    auto& collecting = Put<AiDataCollectingSystemGroup>(simulation);
    auto& deciding = Put<AiDecisionMakingSystemGroup>(simulation);
    auto& acting = Put<AiEndSimulationSystemGroup>(simulation);
    Put<AiAgentSpawnSystem>(World().Initialization());
    Put<AiInputInitializationSystem>(collecting);
    Put<AiControllerStateUpdateSystem>(collecting);
    Put<AiBehaviorUpdateSystem>(deciding);
    Put<AiInputUpdateSystem>(acting);
    Put<AiTerminateSystem>(acting);
    // Comes last, when all the systems exist that need services from the scope.
    net::InjectInWorld(*aiScope, World());
    return collecting;
  }
  template <class T>
  T& Put(engine::SystemGroup& group) {
    // The world keeps the system. The reference lets the caller fill a group or set up a system
    // further.
    T& system = World().GetOrCreate<T>();
    group.Append(system);
    return system;
  }
  void Update(uint32_t tick = 100) {
    net::GameTime time;
    time.SetTickRate(30);
    time.Tick = tick;
    // Commands recorded during the update wait in the buffer of the end of the simulation. A test
    // that looks for their effects has to play that buffer first.
    Manager().Update(
        {.GameTime = time, .World = &World(), .Commands = &World().Commands(engine::Point::EndSimulation)});
  }

  AISettingsDataRepository settings;
  AiSoundsSettingsDataRepository sounds;
  AiWeaponsSettingsDataRepository weapons;
  AiBehaviorScriptDataRepository scripts;
  core::BlackboardDataRepository blackboards;
  TestNavmesh navmesh;
  TestInfluenceMaps influenceMaps;
  // Declared after the repositories and the two test services, so it is destroyed before the
  // objects that it uses.
  std::unique_ptr<engine::Scope> aiScope;

  template <class Repository>
  void Load(Repository& repository, const std::string& text) {
    // The repository needs its serializer before it can read a text.
    repository.InitializeFrom(
        core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
    ASSERT_TRUE(repository.Load(text));
  }
};

}  // namespace ai
