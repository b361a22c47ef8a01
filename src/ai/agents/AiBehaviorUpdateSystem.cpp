/*
 * Ties server bots to their agents from the first turn until after death. Each tick, new
 * controllers get their agent and the mark AIBehaviorState, marked controllers that were destroyed
 * give their agent back, and the agents manager then runs its update. The mark is added and
 * removed through the command buffer, so the queries see a change only once the buffer has been
 * played back. The second system destroys the controller of a dead character, which leads that
 * controller into the release step of the first.
 */
#include "ai/agents/AiBehaviorUpdateSystem.h"

#include "ai/agents/AIAgentsManager.h"
#include "ai/agents/AIUtils.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "core/config/ConfigVar.h"
#include "engine/log/Log.h"
#include "engine/math/Rotation.h"
#include "engine/replication/Connection.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"

namespace ai {

using engine::Entity;

static const engine::Logger kLog = engine::Logger::Get("AiTerminateSystem");

void AiBehaviorUpdateSystem::Describe(engine::TypeBuilder<AiBehaviorUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void AiBehaviorUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AiDecisionMakingSystemGroup").On(engine::WorldKind::Server);
  p.Requires<net::GlobalGameTime>().NeedsServices();
}

void AiBehaviorUpdateSystem::InjectFrom(engine::Scope& scope) {
  const auto* configuration = scope.TryGet<battle::IBattleSessionConfiguration>();
  // Without a configuration, or with AI disabled in it, the manager stays null and OnUpdate
  // returns at once.
  _agentsManager = configuration && configuration->IsAISystemEnabled ? scope.TryGet<AIAgentsManager>() : nullptr;
  _navmeshManager = scope.TryGet<INavmeshState>();
}

void AiBehaviorUpdateSystem::OnCreate() {
  _newBots = NewQuery().All<AIControllerInputs, AIControllerComponent>().None<AIBehaviorState>();
  // The mark is a cleanup component and outlives the destruction of its entity, whereas
  // AIControllerComponent doesn't. A mark without a controller therefore means a destroyed bot.
  _goneBots = NewQuery().All<AIBehaviorState>().None<AIControllerComponent>();
}

void AiBehaviorUpdateSystem::OnUpdate() {
  if (!_agentsManager || !AIUtils::PathFindingEnabled->BoolValue()) return;
  // Done at the first update that gets this far, so sessions without bots don't start the navmesh
  // from here.
  if (!_navmeshManager->Initialized()) _navmeshManager->Initialize();
  InitializeBehavior();
  ReleaseBehavior();
  UpdateBehavior();
}

void AiBehaviorUpdateSystem::InitializeBehavior() {
  engine::World& world = GetWorld();
  Each(_newBots, [&](Entity entity) {
    auto& controller = *world.Get<AIControllerComponent>(entity);
    const auto* equipment = world.Get<battle::EquipmentAccess>(controller.CharacterEntity);
    AIAgent* agent = _agentsManager->TryGetAiAgent(entity);
    // A bot that isn't ready gets no mark, so it stays in _newBots and is tried again in the next
    // tick.
    if (!equipment || equipment->EquipmentId.IsEmpty() || !agent) return;
    agent->Entity = entity;
    agent->CharacterEntity = controller.CharacterEntity;
    agent->FightMode = agent->Settings.AllowRangeFight ? AiFightMode::Range : AiFightMode::Melee;
    Commands().Add(entity, AIBehaviorState());
    // Replaces the direction that AiInputInitializationSystem took from the character's pose.
    world.Get<AIControllerInputs>(entity)->LookDirection = engine::ForwardOf(controller.SpawnRotation);
    controller.State = AIState::None;
  });
}

void AiBehaviorUpdateSystem::ReleaseBehavior() {
  Each(_goneBots, [this](Entity entity) {
    _agentsManager->ReleaseAiAgent(entity);
    Commands().Remove<AIBehaviorState>(entity);
  });
}

void AiBehaviorUpdateSystem::UpdateBehavior() {
  engine::World& world = GetWorld();
  const net::GameTime time = world.Single<net::GlobalGameTime>()->Time;
  // Comes before Update, so the agents take their turns after the alert level has moved on to this
  // tick.
  _agentsManager->UpdateAlertLevel(time.Tick, time.TickInterval);
  _agentsManager->Update({.GameTime = time, .World = &world, .Commands = &Commands()});
}

// --- AiTerminateSystem

void AiTerminateSystem::Describe(engine::TypeBuilder<AiTerminateSystem>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter);
}
void AiTerminateSystem::Place(engine::SystemPlace& p) {
  p.In("AiEndSimulationSystemGroup").On(engine::WorldKind::Server);
}

void AiTerminateSystem::OnCreate() {
  _bots = NewQuery().All<AIControllerComponent, engine::CommandTarget>();
}

void AiTerminateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_bots, [&](Entity entity) {
    const Entity character = world.Get<engine::CommandTarget>(entity)->entity;
    if (!world.Has<battle::IsDeadState>(character)) return;
    kLog.Debug("Bot player {PlayerId} has been killed and disconnected",
               world.Get<AIControllerComponent>(entity)->PlayerId);
    Commands().Destroy(entity);
    // The controller is gone after playback and sends nothing more, so its last input on the body
    // is overwritten with defaults.
    Commands().Set(character, battle::LocomotionInput());
    Commands().Set(character, battle::CharacterCommands());
  });
}

}  // namespace ai
