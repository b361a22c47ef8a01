/*
 * Runs a server world inside the client's process, which the client joins over a local connection.
 * The constructor creates and configures the world and starts to listen. Begin adds the operation
 * channel and the state system, builds the scope on top of them and connects the account. Update
 * then advances the channel, the game mode and the events, and attaches a requested AI as soon as
 * the player's character exists. The destructor takes this apart from the scope down to the world.
 */
#include "app/client/ShelterWorld.h"

#include <algorithm>

#include "ai/agents/AgentServices.h"
#include "ai/agents/AiComponents.h"
#include "ai/navigation/NavigationServices.h"
#include "ai/spawn/SpawnServices.h"
#include "app/Register.h"
#include "app/client/ClientGameLoop.h"
#include "battle/raid/debug/NetworkDebugObject.h"
#include "battle/raid/scripting/ScriptingServices.h"
#include "battle/raid/scripting/SessionServerScriptingContext.h"
#include "battle/rules/attributes/AttributesSystems.h"
#include "battle/rules/character/CharacterInteractions.h"
#include "battle/rules/character/CharacterUpdate.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/items/ItemServices.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/session/IScriptingManager.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "battle/rules/sound/MovementSoundsSystem.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/statistics/IServerExperienceManager.h"
#include "battle/stage/culling/ScriptableCullingManager.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/entity/CommandPoint.h"
#include "engine/entity/TickRate.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/replication/Connection.h"
#include "engine/replication/Net.h"
#include "engine/scope/ScopeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "net/session/AccountConnectedMessageServerSystem.h"
#include "net/time/GameTime.h"
#include "net/world/InjectionExtensions.h"
#include "net/world/PhysicsConfigurator.h"
#include "net/world/SystemGroups.h"

namespace app {

using engine::Entity;

namespace {

constexpr int32_t kTicksPerSecond = 30;  // half of a raid's, for the battery

// Returns a number for the client's local connection, so that clients of one process don't get into each other's
// shelters.
int ScopeOf(const engine::World& client) {
  return static_cast<int>(client.Number());
}

}  // namespace

ShelterWorld::ShelterWorld(ClientGameLoop& owner)
    : _owner(owner),
      _serializer(owner.CurrentScope().Get<core::TypeResolver>()),
      _repositories(owner.CurrentScope().Get<core::ILoadableRepositoryManager>()) {
  engine::World& client = owner.World();
  engine::World& world = engine::Worlds::Create("ShelterWorld_" + client.Name(), engine::WorldKind::Server);
  // A handle that doesn't keep the world alive: the destructor and Update check whether the world
  // still exists.
  _world = world;
  // Both sides have to use the same number, or the client wouldn't find this server. It comes from
  // the client's world, so two clients get different ones.
  world.Net().UseLocal(ScopeOf(client));
  client.Net().UseLocal(ScopeOf(client));
  RegisterReplication(world);
  net::PhysicsConfigurator physics(world);
  // The constant is an upper limit: a configured rate of 60 becomes 30, while 20 stays 20.
  physics.FixedSimulationTickRate = std::min(physics.FixedSimulationTickRate, kTicksPerSecond);
  physics.ApplyConfiguration();
  battle::DamageSystemConfigurator::ApplyConfiguration(world);
  ApplyShelterSettings(world, _repositories);
  // Find's result is used unchecked here and in the next line, so a new server world has to
  // contain both systems.
  world.Find<net::AccountConnectedMessageServerSystem>()->SetEnabled(false);  // the only player needs no login
  world.Find<battle::MovementSoundsSystem>()->SetEnabled(false);              // the client plays the steps
  net::BattleServerConnectionListener(world).Listen();
}

ShelterWorld::~ShelterWorld() {
  // The services in the scope use the state system, the channel's processor and the world, so they
  // have to go before these.
  _scope.reset();
  engine::World* world = _world.Get();
  if (!world) return;
  // Null if Begin was never called. The system holds the channel's processor, so it goes before
  // the channel, and the channel before its world.
  if (_stateSystem) world->Destroy(*_stateSystem);
  _channel.reset();
  world->Dispose();
}

void ShelterWorld::ApplyShelterSettings(engine::World& world, core::ILoadableRepositoryManager& repositories) {
  constexpr float kReach = 1;  // metres: players use only objects right in front of them
  world.SetSingle(net::GlobalGameTime());
  world.SetSingle(engine::TickRate{kTicksPerSecond, kTicksPerSecond, 4});
  world.SetSingle(engine::LagCompensation{1, 1});
  world.SetSingle(core::DataRepositoriesAccessPoint(repositories));
  // A system is kept out of the shelter by a mark on its type, not by a list here. This reaches
  // just the systems that exist now, not those added below or in Begin.
  world.EachSystem([](engine::System& system) {
    if (system.GetType().HasMark(net::kDisableInShelter)) system.SetEnabled(false);
  });
  if (auto* characters = world.Find<battle::CharacterUpdateSystem>())
    characters->SetInteractiveObjectsMaxCastDistance(kReach);
  if (auto* looks = world.Find<battle::CharacterLookingAtUpdateSystem>())
    looks->SetInteractiveObjectsMaxCastDistance(kReach);
  auto& attributes = world.Add(std::make_unique<battle::ShelterAttributesUpdateSystem>(
      *repositories.GetRepository<items::IAttributeDataRepository>()));
  // Adding a system to the world doesn't yet give it a place in the update order; appending it to
  // a group does.
  world.GetOrCreate<battle::AttributesUpdateSystemGroup>().Append(attributes);
  world.Initialization().Append(world.GetOrCreate<battle::HybridCompanionSystem>());
}

// The order follows the dependencies: the state system needs the channel's processor, and the
// scope needs the state system's session. The system joins the update order last, so it doesn't
// run before the account is connected.
void ShelterWorld::Begin() {
  engine::World& world = World();
  _channel.emplace(world);
  // The world owns the system; the member only points to it.
  _stateSystem = &world.Add(std::make_unique<battle::ServerShelterStateSystem>(
      battle::ServerShelterStateSystem::Services{.OperationProcessor = _channel->Processor(),
                                                 .EventManager = _eventManager,
                                                 .IdProvider = _idProvider,
                                                 .LoadableRepositoryManager = _repositories,
                                                 .Serializer = _serializer}));
  BuildScope();
  _gameMode.InitializeFrom(world, nullptr, &_channel->Processor());
  _stateSystem->SetGameMode(_gameMode);
  _stateSystem->ConnectAccount(_owner.Account());
  world.Initialization().Append(*_stateSystem);
}

void ShelterWorld::BuildScope() {
  engine::ScopeBuilder b(&_owner.CurrentScope());
  b.Instance(World());
  b.Instance(_eventManager).As<core::IEventPublisher>().As<core::IEventSubscriber>();
  b.Instance(_stateSystem->BattleSession());
  b.Instance(_stateSystem->BattleSession().SceneObjectManager());
  b.Instance(_stateSystem->NotificationManager());
  b.Instance(_channel->Processor());
  // This and the two Null classes fill interfaces that the shared services ask for, without a
  // raid's configuration, culling or experience.
  b.Single<battle::ShelterSessionConfiguration>().As<battle::IBattleSessionConfiguration>();
  b.Single<battle::NullScriptableCullingManager>().As<battle::IScriptableCullingManager>();
  b.Single<battle::NullServerExperienceManager>().As<battle::IServerExperienceManager>();
  b.Single<battle::ServerSessionQuestManager, core::OperationProcessor, battle::BattleSession, core::EventManager,
           battle::ServerSessionNotificationManager, battle::IScriptingManager, items::IItemTemplatesRepository>()
      .EntryPoint();
  b.Single<battle::NetworkDebugManager>();
  battle::AddShelterItemServices(b);
  battle::AddServerScripting(b);
  ai::AddNavigation(b);
  ai::AddAgents(b, ai::AIAgentsManager::Mode::DisableEquippedItemsCache);
  ai::AddBotSpawning(b);
  ai::AddInfluenceMaps(b);
  _scope = b.Build();
  // Scripts reach these two objects by registration, which needs the finished scope.
  auto& scripts = _scope->Get<battle::SessionServerScriptingContext>();
  scripts.RegisterInstance(&_scope->Get<battle::ServerSessionNotificationManager>());
  scripts.RegisterInstance(&_scope->Get<battle::IAIAgentsManager>());
  net::InjectInWorld(*_scope, World());
}

void ShelterWorld::Update() {
  // Before Begin there is no channel, so a call then does nothing.
  if (!_channel || !_world.IsAlive()) return;
  if (_requestedAiForPlayerId) AttachRequestedAi();
  _channel->Update();
  _gameMode.Update();
  // Comes last, after whatever the channel and the game mode published in this call.
  _eventManager.Update();
}

void ShelterWorld::AttachRequestedAi() {
  engine::World& world = World();
  const Entity character = BattleSession().GetPlayerEntity(*_requestedAiForPlayerId);
  // The request stays set, so the next Update tries again.
  if (!character) return;
  // Reads and clears the request in one step, so one request makes one agent.
  const int32_t playerId = *std::exchange(_requestedAiForPlayerId, std::nullopt);
  const items::ShelterSettingsData& settings = BattleSession().GameplayConstantsData().ShelterSettings;
  const engine::Pose pose = PoseOf(world, character);
  const Entity agent = world.Create(
      ai::AIControllerComponent{.SpawnPosition = pose.position,
                                .SpawnLookDirection = engine::Rotate(pose.rotation, engine::Vec3::Forward()),
                                .SpawnRotation = pose.rotation,
                                .IdleItemTemplateId = settings.IdleItemTemplateId,
                                .DefaultIdleState = settings.IdleState});
  world.Add(agent, ai::AIAgentSpawnRequest{.AiSettingsId = settings.AiSettings, .PlayerId = playerId});
  world.Add(agent, ai::AIWeaponState());
  world.Add(agent, engine::CommandTarget{character});
  // An empty target cuts the player's connection off from the character, whose commands now come
  // from the agent.
  world.Add(BattleSession().GetPlayerConnection(playerId), engine::CommandTarget());
  // Takes the character away from the player, whose client would otherwise also play his input.
  battle::SetCharacterOwner(world.Commands(engine::Point::EndSimulation), world, character, 0);
}

}  // namespace app
