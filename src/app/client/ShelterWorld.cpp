#include "app/client/ShelterWorld.h"

#include "app/Register.h"
#include "app/client/ClientGameLoop.h"
#include "battle/raid/debug/NetworkDebugObject.h"
#include "battle/rules/attributes/AttributesSystems.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/items/ItemServices.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/statistics/IServerExperienceManager.h"
#include "battle/stage/culling/ScriptableCullingManager.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/log/Log.h"
#include "engine/replication/Net.h"
#include "engine/replication/RemoteCall.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/tasks/FrameWaits.h"
#include "net/NetworkConfigVars.h"
#include "net/session/HandshakeMessages.h"
#include "net/time/GameTime.h"
#include "net/world/InjectionExtensions.h"
#include "net/world/PhysicsConfigurator.h"
#include "net/world/SystemGroups.h"

namespace app {

namespace {

const engine::Logger kLog = engine::Logger::Get("ShelterWorld");

int ScopeOf(const engine::World& client) {
  return static_cast<int>(client.Number());
}

}  // namespace

ShelterWorld::ShelterWorld(ClientGameLoop& owner)
    : _owner(owner),
      _serializer(owner.CurrentScope().Get<core::TypeResolver>()),
      _repositories(owner.CurrentScope().Get<core::ILoadableRepositoryManager>()),
      _clientWorld(owner.World()),
      _serverWorld(CreateServerWorld(owner.World())),
      _connection(owner.World()) {
  engine::World& server = *_serverWorld.Get();
  _serverChannel.emplace(server);
  _stateSystem = &server.Add(std::make_unique<battle::ServerShelterStateSystem>(
      battle::ServerShelterStateSystem::Services{.OperationProcessor = _serverChannel->Processor(),
                                                 .EventManager = _eventManager,
                                                 .IdProvider = _idProvider,
                                                 .LoadableRepositoryManager = _repositories,
                                                 .Serializer = _serializer}));
  engine::ScopeBuilder services(&owner.CurrentScope());
  services.Instance(_eventManager);
  services.Instance(_stateSystem->BattleSession());
  services.Single<battle::NullServerExperienceManager>().As<battle::IServerExperienceManager>();
  battle::AddShelterItemServices(services);
  services.Single<battle::ShelterSessionConfiguration>().As<battle::IBattleSessionConfiguration>();
  services.Single<battle::NetworkDebugManager>();
  services.Single<battle::NullScriptableCullingManager>().As<battle::IScriptableCullingManager>();
  _serverScope = services.Build();
  net::InjectInWorld(*_serverScope, server);
  _gameMode.InitializeFrom(server, nullptr, nullptr);
  _stateSystem->SetGameMode(_gameMode);
  server.Initialization().Append(*_stateSystem);
  _stateSystem->ConnectAccount(owner.Account());
  for (engine::World* world : {&server, &owner.World()}) {
    world->Initialization().Append(world->GetOrCreate<battle::HybridCompanionSystem>());
    AddAttributes(*world);
  }
  net::BattleServerConnectionListener(server).Listen();

  owner.World().Net().UseLocal(ScopeOf(owner.World()));
  Enter();
}

ShelterWorld::~ShelterWorld() {
  EndTasks();
  _entry.reset();
  if (engine::World* client = _clientWorld.Get())
    if (auto* attributes = client->Find<battle::ShelterAttributesUpdateSystem>()) client->Destroy(*attributes);
  engine::World* server = _serverWorld.Get();
  if (!server) return;
  server->Destroy(*_stateSystem);
  _serverChannel.reset();
  server->Dispose();
}

void ShelterWorld::AddAttributes(engine::World& world) const {
  auto& system = world.Add(std::make_unique<battle::ShelterAttributesUpdateSystem>(
      *_repositories.GetRepository<items::IAttributeDataRepository>()));
  world.GetOrCreate<battle::AttributesUpdateSystemGroup>().Append(system);
}

engine::World& ShelterWorld::CreateServerWorld(const engine::World& client) {
  engine::World& world = engine::Worlds::Create("ShelterWorld_" + client.Name(), engine::WorldKind::Server);
  world.Net().UseLocal(ScopeOf(client));
  RegisterReplication(world);
  world.SetSingle(net::GlobalGameTime());
  net::PhysicsConfigurator(world).ApplyConfiguration();
  battle::DamageSystemConfigurator::ApplyConfiguration(world);
  world.EachSystem([](engine::System& system) {
    if (system.GetType().HasMark(net::kDisableInShelter)) system.SetEnabled(false);
  });
  return world;
}

engine::Task<> ShelterWorld::Enter() {
  _connection.Connect({"127.0.0.1", net::NetworkConfigVars::SessionServerPort()});
  while (!_connection.IsConnected()) co_await engine::NextFrame();
  engine::World& world = *_clientWorld.Get();
  engine::Call(world, net::AccountConnectedMessage::Create(_owner.GetAccountToken()), engine::ToServer());
  kLog.Info("AccountConnectedMessage has been sent");
  _entry.emplace(world, _connection.GetConnection(), _owner.AccountId(),
                 _owner.CurrentScope().Get<core::EventManager>());
}

void ShelterWorld::Update() {
  if (!_serverWorld.IsAlive() || !_clientWorld.IsAlive()) return;
  _serverChannel->Update();
  _eventManager.Update();
  if (_entry) _entry->Update();
}

}  // namespace app
