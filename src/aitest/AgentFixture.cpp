/*
 * Builds a raid in which bots run a function supplied by the test. The constructor registers
 * types, loads small settings and builds aiScope; AddAgent then connects a player and creates an
 * agent whose tree is a single Thinker, which calls Thinker::think. A test advances its bots
 * either with Update, which calls the manager directly, or through AddSystems, which puts the AI
 * systems into the world.
 */
#include "aitest/AgentFixture.h"

#include "ai/Register.h"
#include "ai/agents/AgentServices.h"
#include "ai/agents/AiAgentSpawnSystem.h"
#include "ai/agents/AiBehaviorUpdateSystem.h"
#include "ai/agents/AiControllerSystems.h"
#include "battle/raid/scripting/SessionBlackboardManager.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/SessionConnectionManager.h"
#include "core/config/ConfigVarManager.h"
#include "engine/files/Files.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/serial/TypeNames.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "meta/account/Account.h"
#include "net/world/InjectionExtensions.h"

namespace ai {

void Thinker::Describe(engine::TypeBuilder<Thinker>& t) {
  DescribeNode(t);
}

// Looks the agent up by the player ID on the blackboard. Returning false when there is none
// matters, since OnUpdate dereferences _agent without a check.
bool Thinker::OnInitialize() {
  const auto& ids = *Context().GetInstance<const core::BlackboardRuntimePropertyIds>();
  _agent = Context().GetInstance<AIAgentsManager>()->TryGetAiAgent(
      Blackboard().Get<core::IntegerProperty>(ids.AiPlayerId)->Value);
  return _agent;
}

core::NodeState Thinker::OnUpdate() {
  think(*_agent);
  return core::NodeState::Running;
}

AgentTest::AgentTest() {
  ai::RegisterTypes(engine::TypeRegistry::Shared());
  // Registered before the scripts are loaded below, because their text names it as the root node.
  engine::TypeRegistry::Shared().Add<Thinker>();
  ai::RegisterConfigVars(configVars);
  configVars.ResetAllToDefault();
  // The function is static and outlives a test, so it is replaced here: one left by an earlier
  // test could refer to destroyed locals, and calling an empty std::function throws.
  Thinker::think = [](AIAgent&) {};

  Load(settings, kSettings);
  // The IDs ending in 3, 4 and 1, here and below, match the references in kSettings.
  Load(sounds, R"([{"Id": "00000000-0000-0000-0000-000000000003"}])");
  Load(weapons, R"([{"Id": "00000000-0000-0000-0000-000000000004"}])");
  Load(scripts, engine::WithTypeIds(R"([{"$type": "@BehaviorTreeScriptData",
    "Id": "00000000-0000-0000-0000-000000000001", "RootNode": {"$type": "@Thinker"}}])"));
  Load(blackboards, engine::ReadText(engine::PackagedFolder(), "Repositories/blackboard_properties.json").value());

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

// Members are destroyed in reverse order of declaration, so aiScope goes before the repositories,
// navmesh and influence maps registered with it.
AgentTest::~AgentTest() = default;

// Has to return void, because ASSERT_TRUE leaves the function with a plain return.
void AgentTest::AddPlayer(int32_t playerId) {
  const UniqueId accountId = UniqueId::New();
  Allow(accountId);
  ASSERT_TRUE(TryConnect({accountId, meta::Account().GetCharacterTemplateId(), World().Create(), playerId}));
}

AIAgent& AgentTest::AddAgent(int32_t playerId) {
  AddPlayer(playerId);
  const Entity entity = World().Create(AIControllerComponent(), AIWeaponState(), AIControllerInputs(),
                                       AIControllerButtonsList(), AIKnownObjectsList());
  const auto attributes = session->FindPlayer(playerId)->Attributes->Attributes();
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
  // The character is an entity of its own, with only these two components; a test that needs more
  // has to add them.
  agent.CharacterEntity = World().Create(AICharacterInfo(), battle::CharacterState());
  return agent;
}

engine::SystemGroup& AgentTest::AddSystems() {
  World().SetSingle(net::GlobalGameTime());
  auto& simulation = Put<AiSimulationSystemGroup>(World().Simulation());
  Put<EndAiSimulationCommandBufferSystem>(simulation);
  auto& collecting = Put<AiDataCollectingSystemGroup>(simulation);
  auto& deciding = Put<AiDecisionMakingSystemGroup>(simulation);
  auto& acting = Put<AiEndSimulationSystemGroup>(simulation);
  Put<AiAgentSpawnSystem>(World().Initialization());
  Put<AiInputInitializationSystem>(collecting);
  Put<AiControllerStateUpdateSystem>(collecting);
  Put<AiBehaviorUpdateSystem>(deciding);
  Put<AiInputUpdateSystem>(acting);
  Put<AiTerminateSystem>(acting);
  // Runs once the systems above exist. BotFight, which adds more to the returned group, injects
  // again afterwards.
  net::InjectInWorld(*aiScope, World());
  return collecting;
}

// A tick is 1/30 s here, so the default of 100 stands for about 3.3 s, and a later call has to
// pass 130 to let one second go by.
void AgentTest::Update(uint32_t tick) {
  net::GameTime time;
  time.SetTickRate(30);
  time.Tick = tick;
  Manager().Update({.GameTime = time, .World = &World(), .Commands = &World().Commands(engine::Point::EndSimulation)});
}

AIAgentsManager& AgentTest::Manager() {
  return aiScope->Get<AIAgentsManager>();
}

const items::GameplayConstantsData& AgentTest::Constants() {
  return session->GameplayConstantsData();
}

}  // namespace ai
