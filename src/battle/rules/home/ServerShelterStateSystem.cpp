/*
 * Runs a battle session inside the shelter's world and takes a player from the join request to the
 * response. OnCreate builds the session and its helpers in the order in which they depend on each
 * other. A request then goes through GoInBattleRequestHandler to SpawnPlayer, which hands the
 * connection to the SessionConnectionManager. Once the connection carries a SpawnPointAssignedTag,
 * OnUpdate sends the response. ConnectAccount has to come after OnCreate, which makes the
 * equipment repository, and before the first request, which is otherwise refused.
 */
#include "battle/rules/home/ServerShelterStateSystem.h"

#include "battle/rules/accounts/OfflineSessionAccountEquipmentRepository.h"
#include "battle/rules/accounts/SessionAccountEquipmentRepository.h"
#include "battle/rules/world/SpawnPoints.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "core/prefs/GameConfiguration.h"
#include "core/wire/OperationProcessor.h"
#include "engine/log/Log.h"
#include "engine/replication/Connection.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/EquipmentFactory.h"
#include "meta/account/AccountDto.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("ServerShelterStateSystem");
const engine::Logger kRequestLog = engine::Logger::Get("GoInBattleRequestHandler");

}  // namespace

void ServerShelterStateSystem::Describe(engine::TypeBuilder<ServerShelterStateSystem>& t) {
  t.Base<engine::System>();
}
void ServerShelterStateSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Server).ByHand();
}

ServerShelterStateSystem::ServerShelterStateSystem(const Services& services)
    : _services(services), _goInBattleRequestHandler(*this) {}
ServerShelterStateSystem::~ServerShelterStateSystem() = default;

void ServerShelterStateSystem::OnCreate() {
  const core::ILoadableRepositoryManager& repositories = _services.LoadableRepositoryManager;
  const auto& itemTemplates = *repositories.GetRepository<items::IItemTemplatesRepository>();
  const auto& equipmentSettings = *repositories.GetRepository<items::IEquipmentSettingsRepository>();

  // The session and the scene object manager need each other: the manager is constructed with the
  // session, and the session gets the manager in InitializeFrom. So the session is first
  // constructed, and initialized only when both exist.
  _battleSession.emplace(true, GetWorld(), itemTemplates, _services.OperationProcessor, _services.EventManager);
  _sceneObjectManager.emplace(*_battleSession);
  _battleSession->InitializeFrom(_services.LoadableRepositoryManager,
                                 repositories.GetRepository<items::IGameplayConstantsDataRepository>()->GetData(),
                                 *_sceneObjectManager, nullptr);
  // The demo has an equipment repository of its own. The rest of the system uses both kinds
  // through the same interface.
  if (core::GameConfiguration::IsDemo())
    _sessionAccountEquipmentRepository = std::make_unique<DemoOfflineSessionAccountEquipmentRepository>(
        *_battleSession, itemTemplates, equipmentSettings, _services.Serializer);
  else
    _sessionAccountEquipmentRepository = std::make_unique<SessionAccountEquipmentRepository>(
        _battleSession->ItemsManager(), equipmentSettings, _services.IdProvider);
  _notificationManager.emplace(_services.OperationProcessor, *_battleSession);
  _sessionConnectionManager.emplace(
      SessionConnectionManager::Services{.BattleSession = *_battleSession,
                                         .Equipments = *_sessionAccountEquipmentRepository,
                                         .OperationProcessor = _services.OperationProcessor,
                                         .NotificationManager = &*_notificationManager});

  // Requests can arrive from here on, so what SpawnPlayer uses has to exist by now, above all the
  // equipment repository and the connection manager.
  _services.OperationProcessor.RegisterOperationHandler(_goInBattleRequestHandler);
  _playerOperationHandlers.emplace(*_battleSession, _services.OperationProcessor);
  // Lets other code in this world find the session. OnDestroy replaces it with an empty access
  // point, so that the pointer doesn't outlast the session.
  GetWorld().SetSingle(BattleSessionAccessPoint{&*_battleSession});
  _assignedConnections = NewQuery().All<SpawnPointAssignedTag>();
}

// Takes the helpers down in the reverse order of their creation, because the later ones hold
// references to the earlier ones. The session itself stays until the destructor, so it outlives
// them.
void ServerShelterStateSystem::OnDestroy() {
  _playerOperationHandlers.reset();
  _sessionConnectionManager.reset();
  _notificationManager.reset();
  _services.OperationProcessor.UnregisterOperationHandler(_goInBattleRequestHandler);
  GetWorld().SetSingle(BattleSessionAccessPoint());
}

void ServerShelterStateSystem::SetGameMode(IServerGameMode& gameMode) {
  _gameMode = &gameMode;
  GetWorld().SetSingle(GameModeAccessPoint{&gameMode});
}

// Of the account, only the pointer is kept, which SpawnPlayer checks for null. The equipment goes
// to the repository as a DTO made at this moment, so later changes to the account's equipment need
// another call.
void ServerShelterStateSystem::ConnectAccount(const meta::Account& account) {
  _connectedAccount = &account;
  if (const items::Equipment* equipment = account.GetEquipment())
    _sessionAccountEquipmentRepository->SetEquipmentFor(account.GetId(),
                                                        items::EquipmentFactory::CreateDtoFrom(*equipment), true);
}

void ServerShelterStateSystem::GoInBattleRequestHandler::HandleOperation(const GoInBattleRequest& request,
                                                                         const core::ConnectionIdPtr& sender) {
  // Refused before a player id is taken, so such a request doesn't use one up: the first request
  // with an account gets 0, the next one 1.
  if (request.AccountId.IsEmpty()) return kRequestLog.Error("Incoming connection with empty AccountId detected!");
  _owner.SpawnPlayer(request.AccountId, _owner._playerIdIteration++, net::RpcConnectionId::EntityOf(sender));
}

void ServerShelterStateSystem::SpawnPlayer(const core::UniqueId& accountId, int32_t playerId, Entity connection) {
  if (!_connectedAccount) return kLog.Error("You should call ConnectAccount first");
  // The network id is just for the log, where 0 stands for a connection without one.
  const auto* networkId = GetWorld().Get<engine::NetworkId>(connection);
  kLog.Info("Server setting connection {ConnectionId} with uniquePlayerId {PlayerId} to in game",
            networkId ? networkId->value : 0, playerId);
  items::Equipment* equipment = _sessionAccountEquipmentRepository->GetEquipment(accountId);
  if (!equipment) return kLog.Error("You should call ConnectAccount first");

  // The session's account data is a stub with a fixed nickname and a new chip id. The real account
  // contributes its id and its equipment.
  meta::AccountDto account;
  account.Nickname = "Placeholder";
  account.AuthChipTemplateId = core::UniqueId::New();
  const PlayerConnectionInfo info{
      accountId, _battleSession->GameplayConstantsData().DroidVisualSettings.HumanCharacterDefaultTemplateId,
      connection, playerId};
  _sessionConnectionManager->DoThinServerConnection(info, Commands(), account, *equipment);
}

void ServerShelterStateSystem::OnUpdate() {
  Each(_assignedConnections, [this](Entity connection) {
    // Removed even if no response can be sent, so that each assignment is handled once. The
    // removal goes through the command buffer because the query is still being iterated.
    Commands().Remove<SpawnPointAssignedTag>(connection);
    SendGoInBattleResponse(connection);
  });
}

void ServerShelterStateSystem::SendGoInBattleResponse(Entity connection) {
  const int32_t playerId = _battleSession->FindPlayerIdByConnection(connection);
  const items::Equipment* equipment = _battleSession->GetPlayerEquipment(playerId);
  if (!equipment) return;  // the player has left meanwhile
  // The statistics start from the equipment that the player joins with, the same that the response
  // describes.
  _battleSession->CreatePlayerStatistics(playerId).SetInitialEquipment(*equipment);
  GoInBattleResponse response;
  response.PlayerId = playerId;
  response.EquipmentDto =
      items::EquipmentFactory::CreateDtoFrom(*equipment, _battleSession->GetItemStatusProvider(playerId));
  response.AccountQuests.reset();  // the client has the account's quests already
  // The game mode is optional: without a call to SetGameMode the client is told None.
  response.GameModeType = _gameMode ? _gameMode->GameModeType() : GameMode::None;
  _services.OperationProcessor.Send(response, net::RpcConnectionId::Of(connection));
}

}  // namespace battle
