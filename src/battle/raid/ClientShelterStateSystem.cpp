/*
 * Lets the player's character into the shelter and keeps the client's session for it. OnCreate
 * builds the session and registers for the server's answer; GoInBattle sends the request, and an
 * accepted answer chooses the game mode, adds the player, informs the owner and finally reports to
 * the server that the client is ready. OnUpdate drives the session's item operations. Unlike in
 * the raid, a refusal is only logged.
 */
#include "battle/raid/ClientShelterStateSystem.h"

#include "battle/raid/LocalPlayer.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "core/wire/OperationProcessor.h"
#include "engine/log/Log.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/session/HandshakeMessages.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("ClientShelterStateSystem");

}

void ClientShelterStateSystem::Describe(engine::TypeBuilder<ClientShelterStateSystem>& t) {
  t.Base<engine::System>();
}
void ClientShelterStateSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Client).ByHand();
}

ClientShelterStateSystem::ClientShelterStateSystem(const Services& services,
                                                   std::function<void(int32_t)> onGoInBattleResponse)
    : _services(services), _onGoInBattleResponse(std::move(onGoInBattleResponse)) {}
ClientShelterStateSystem::~ClientShelterStateSystem() = default;

void ClientShelterStateSystem::OnCreate() {
  core::ILoadableRepositoryManager& repositories = _services.LoadableRepositoryManager;
  // The session gets this system's own null sender, whereas the item handlers below get the real
  // processor.
  _battleSession.emplace(false, GetWorld(), *repositories.GetRepository<items::IItemTemplatesRepository>(),
                         _operationSender, _services.EventManager, net::RpcConnectionId::Of({}));
  _sceneObjectManager.emplace(*_battleSession);
  // The manager was built on the session and is now handed back to it, so both must exist before
  // this call. No game time provider is given here.
  _battleSession->InitializeFrom(repositories,
                                 repositories.GetRepository<items::IGameplayConstantsDataRepository>()->GetData(),
                                 *_sceneObjectManager, nullptr);
  _services.OperationProcessor.RegisterOperationHandler(*this);
  _itemHandlers.emplace(*_battleSession, *repositories.GetRepository<items::IEquipmentSettingsRepository>(),
                        _services.EventManager, _services.OperationProcessor);
  // Set once the session is initialized; it points into this system's member and has to be cleared
  // in OnDestroy.
  GetWorld().SetSingle(BattleSessionAccessPoint{&*_battleSession});
}

void ClientShelterStateSystem::OnUpdate() {
  _battleSession->ItemsOperationProcessor().Update(GetWorld().Time().delta);
}

void ClientShelterStateSystem::OnDestroy() {
  // Null if the server never let the player in.
  if (_gameMode) _gameMode->Shutdown();
  // Cleared while the session still exists, so that nobody in the world is left with a pointer to
  // a destroyed one.
  GetWorld().SetSingle(BattleSessionAccessPoint());
  _itemHandlers.reset();
  _services.OperationProcessor.UnregisterOperationHandler(*this);
}

void ClientShelterStateSystem::GoInBattle() const {
  GoInBattleRequest request;
  request.AccountId = _services.PlayerAccount.GetId();
  _services.OperationProcessor.Send(request, nullptr);
}

void ClientShelterStateSystem::HandleOperation(const GoInBattleResponse& response,
                                               const core::ConnectionIdPtr& sender) {
  // On -1 nothing changes and the owner's function isn't called.
  if (response.PlayerId == -1) return kLog.Error("Received invalid player id");
  kLog.Info("Received GoInBattleResponse (PlayerId={PlayerId};EquipmentId={EquipmentId})", response.PlayerId,
            response.EquipmentDto.Id);
  IClientGameMode::Change(_gameMode, response.GameModeType, GetWorld(), _services.OperationProcessor,
                          _services.EventManager);
  AddLocalPlayer(*_battleSession, _services.PlayerAccount, response, net::RpcConnectionId::EntityOf(sender),
                 _equipment);
  // Relies on AddLocalPlayer having just added this player, as the result of the lookup is used
  // directly.
  _battleSession->FindPlayer(response.PlayerId)->Attributes =
      std::make_unique<CharacterAttributesDataProvider>(*_battleSession, response.PlayerId);
  // Called without a test, so the constructor must be given a function that isn't empty. It runs
  // before the server hears that the client is ready.
  _onGoInBattleResponse(response.PlayerId);
  engine::Call(GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
}

}  // namespace battle
