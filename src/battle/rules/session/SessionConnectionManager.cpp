/*
 * Lets players into a battle, either as new ones or back to the character they already have.
 * TryPlayerConnection chooses the path: with a character it goes to InitReconnection, which
 * replaces the old connection and sends the whole state again. Otherwise it gathers the account's
 * data from the repositories, and AddNewPlayer registers the player with the session, the quests
 * and the notifications, then requests a spawn point. DoThinServerConnection takes the same path
 * without quests and currencies. Both paths share the activation of map objects on the player's
 * client.
 */
#include "battle/rules/session/SessionConnectionManager.h"

#include <algorithm>

#include "battle/rules/accounts/ISessionAccountEquipmentRepository.h"
#include "battle/rules/accounts/SessionAccountMetaManager.h"
#include "battle/rules/accounts/SessionAccountRepositories.h"
#include "battle/rules/character/CharacterContinuousOperationSystem.h"
#include "battle/rules/modes/GameModeAccessPoint.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/SpawnPoints.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/wire/OperationProcessor.h"
#include "engine/base/Error.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/Connection.h"
#include "items/equipment/EquipmentFactory.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::CommandBuffer;
using engine::Entity;

static const engine::Logger kLog = engine::Logger::Get("SessionConnectionManager");

// Takes the ids of the quests' data, not the QuestId of each quest, to match the DataId values
// used for active quests.
static std::vector<core::UniqueId> DataIdsOf(const std::vector<meta::ReadyToGiveRewardQuest>& quests) {
  std::vector<core::UniqueId> ids;
  for (const meta::ReadyToGiveRewardQuest& quest : quests) ids.push_back(quest.Data->Id);
  return ids;
}

bool SessionConnectionManager::TryPlayerConnection(const PlayerConnectionInfo& info, CommandBuffer& commandBuffer,
                                                   const IServerGameMode& gameMode, engine::World& world) {
  // These services may be null in other setups, so their absence here is a configuration error and
  // throws, while a problem with a single player just returns false.
  if (!_services.Quests) throw engine::Argument("Needed on battle servers", "_sessionAccountQuestRepository");
  if (!_services.QuestManager) throw engine::Argument("Needed on battle servers", "_sessionQuestManager");
  if (!_services.AccountMetaManager) throw engine::Argument("Needed on battle servers", "_sessionAccountMetaManager");

  // The text is a log template that has to have places for the player id and the account id, in
  // this order. Returning false lets each check refuse in one statement.
  const auto refuse = [&info](std::string_view text) {
    kLog.Error(text, info.PlayerId, info.AccountId);
    return false;
  };
  if (info.PlayerId == -1) return refuse("Invalid player id (PlayerId={PlayerId};AccountId={AccountId})");
  // Comes before CanConnectNewPlayers, so a player with a character can return even when the mode
  // admits nobody new. A player who lost the connection before getting a character isn't found
  // here and takes the path for new players.
  if (const Entity character = _services.BattleSession.GetPlayerEntity(info.PlayerId)) {
    kLog.Info("Reconnecting old player (PlayerId={PlayerId};AccountId={AccountId})", info.PlayerId, info.AccountId);
    InitReconnection(info, character, commandBuffer, gameMode, world);
    return true;
  }
  if (!gameMode.CanConnectNewPlayers())
    return refuse("Connecting new players is not allowed (PlayerId={PlayerId};AccountId={AccountId})");

  // Everything is looked up before AddNewPlayer is called, so a refused player leaves nothing half
  // registered in the session.
  items::Equipment* equipment = _services.Equipments.GetEquipment(info.AccountId);
  if (!equipment) return refuse("No equipment for player (PlayerId={PlayerId};AccountId={AccountId})");
  const meta::QuestInfo* quests = _services.Quests->TryGetQuests(info.AccountId);
  if (!quests) return refuse("No quests for player (PlayerId={PlayerId};AccountId={AccountId})");
  // A missing notification repository is treated like a missing entry: the player is refused. An
  // account without notifications therefore still needs an empty entry.
  const meta::AccountNotifications* notifications =
      _services.Notifications ? _services.Notifications->TryGetNotifications(info.AccountId) : nullptr;
  if (!notifications) return refuse("No notifications for player (PlayerId={PlayerId};AccountId={AccountId})");
  const meta::AccountDto* account = _services.AccountMetaManager->TryGetAccountInfo(info.AccountId);
  if (!account) return refuse("No account info for player (PlayerId={PlayerId};AccountId={AccountId})");

  kLog.Info("Connecting new player (PlayerId={PlayerId};AccountId={AccountId})", info.PlayerId, info.AccountId);
  AddNewPlayer(info, commandBuffer, *account, *equipment, quests, *notifications,
               _services.AccountMetaManager->GetAccountCurrencies(info.AccountId));
  return true;
}

// Null quests keep AddNewPlayer away from the quest manager, which may be missing here. If there
// is a notification manager, the player starts with an empty list plus the broadcasts so far.
void SessionConnectionManager::DoThinServerConnection(const PlayerConnectionInfo& info, CommandBuffer& commandBuffer,
                                                      const meta::AccountDto& account, items::Equipment& equipment) {
  AddNewPlayer(info, commandBuffer, account, equipment, nullptr, {}, nullptr);
}

void SessionConnectionManager::AddNewPlayer(const PlayerConnectionInfo& info, CommandBuffer& commandBuffer,
                                            const meta::AccountDto& account, items::Equipment& equipment,
                                            const meta::QuestInfo* quests,
                                            const meta::AccountNotifications& notifications,
                                            items::ItemPtr sessionCurrencies) {
  auto attributes = std::make_unique<CharacterAttributesDataProvider>(_services.BattleSession, info.PlayerId);
  // The reference is taken before the pointer moves into the session's data. Moving a unique_ptr
  // leaves the object where it is, so the reference works as long as the session keeps the
  // provider.
  CharacterAttributesDataProvider& playerAttributes = *attributes;
  BattleSession::NewPlayerData data{.Connection = info.ConnectionEntity,
                                    .CharacterPlatformId = info.CharacterPlatformId,
                                    .AccountId = info.AccountId,
                                    .Equipment = &equipment,
                                    .Attributes = std::move(attributes),
                                    .SessionCurrencies = std::move(sessionCurrencies)};
  // The ids have to be filled in before data is moved into the session below.
  if (quests) {
    for (const meta::QuestPtr& quest : quests->ActiveQuests) data.ActiveQuestIds.push_back(quest->DataId());
    data.CompletedQuestDataIds = DataIdsOf(quests->CompletedQuests);
    data.ReadyToGiveRewardQuestDataIds = DataIdsOf(quests->ReadyToGiveRewardQuests);
  }
  _services.BattleSession.SetNewPlayerData(info.PlayerId, account, std::move(data));
  playerAttributes.InitializeAttributeHostWithGlobals();
  // The test of quests comes first because QuestManager may be null when there are none.
  // HasPlayerActiveQuests is also true for a player whose list is empty, so it tells whether
  // SetPlayerQuests has run. Running it again would start the quests' scripts a second time.
  if (quests && _services.QuestManager->HasPlayerActiveQuests(info.PlayerId)) {
    // The quests have begun over an earlier connection, which was lost before the player had a character.
    ClientEntitiesActivationReconnectionUtils::ActivateClientRelatedEntitiesOnReconnection(
        _services.BattleSession.EntityManager(), info.PlayerId, info.ConnectionEntity, commandBuffer);
  } else {
    // Passes a copy, because SetPlayerQuests moves parts out of its argument and the repository's
    // data is const.
    if (quests) _services.QuestManager->SetPlayerQuests(info.PlayerId, *quests);
    // With quests, this runs just on the first connection, so a second one keeps the list with
    // what was added or read since.
    if (_services.NotificationManager)
      _services.NotificationManager->SetInitialNotificationsForPlayer(info.PlayerId, notifications);
  }
  // A new player gets no GoInBattleResponse here; the request on the connection entity is the last
  // step of this path.
  commandBuffer.Add(info.ConnectionEntity, SpawnPointRequest{info.AccountId});
}

void SessionConnectionManager::InitReconnection(const PlayerConnectionInfo& info, Entity character,
                                                CommandBuffer& commandBuffer, const IServerGameMode& gameMode,
                                                engine::World& world) {
  BattleSession& session = _services.BattleSession;
  // Has to run before SetPlayerConnection below, which replaces the old connection that is needed
  // here. After an orderly disconnect there is none, and the block is skipped.
  if (const Entity oldConnection = session.GetPlayerConnection(info.PlayerId)) {
    kLog.Error("Abort operations due of player renew his connection (playerId={PlayerId})", info.PlayerId);
    // Item operations are aborted by connection and continuous ones by character, so both calls
    // are needed. They also run when the same connection asks again.
    session.ItemsOperationProcessor().Abort(net::RpcConnectionId::Of(oldConnection));
    ContinuousOperationUtils::AbortContinuousOperation(world, character);
    // The first condition keeps a player who repeats the request on the same connection from being
    // told that the raid was taken over. The second skips old connections that no longer have a
    // stream to send on.
    if (oldConnection != info.ConnectionEntity && world.Has<engine::ConnectionStream>(oldConnection)) {
      // Else two devices would control the same character. The old device is told, because its client would connect
      // again if the connection just ended.
      world.Remove<engine::CommandTarget>(oldConnection);
      _services.OperationProcessor.Send(GoInBattleResponse::Refuse(RaidRefusal::IsTakenOver),
                                        net::RpcConnectionId::Of(oldConnection));
    }
  }
  // The connection is recorded twice: as a component on the character, and in the session, where
  // the quest and notification managers look it up when they send.
  commandBuffer.Add(character, net::PlayerConnection{info.ConnectionEntity});
  session.SetPlayerConnection(info.PlayerId, info.ConnectionEntity);
  ClientEntitiesActivationReconnectionUtils::ActivateClientRelatedEntitiesOnReconnection(
      world, info.PlayerId, info.ConnectionEntity, commandBuffer);
  commandBuffer.Add(character, ResendExitAssignmentTag());

  // The response has all that he wears, also what is in bags that he hasn't searched.
  items::IItemStatusProvider* statuses = session.GetItemStatusProvider(info.PlayerId);
  // Has to precede SendGoInBattleResponse, which builds the equipment's DTO with the same status
  // provider. Only containers are marked: a worn bag becomes inspected, while a plain item in it
  // keeps its status.
  if (const items::Equipment* equipment = session.GetPlayerEquipment(info.PlayerId); equipment && statuses) {
    std::vector<items::Item*> worn;
    equipment->GatherItems(worn, true);
    for (const items::Item* item : worn)
      if (item->IsContainer()) statuses->SetIsInspected(item->Id(), true);
  }
  SendGoInBattleResponse(info.PlayerId, info.ConnectionEntity, gameMode);
}

// Collects the player's current state from the session and the managers. The quest manager and the
// account meta manager have to exist, which TryPlayerConnection checks before it reconnects
// anybody. A missing equipment, account or notification manager leaves its part of the response at
// the default.
void SessionConnectionManager::SendGoInBattleResponse(int32_t playerId, Entity connection,
                                                      const IServerGameMode& gameMode) {
  const BattleSession& session = _services.BattleSession;
  GoInBattleResponse response;
  response.PlayerId = playerId;
  if (const items::Equipment* equipment = session.GetPlayerEquipment(playerId))
    response.EquipmentDto = items::EquipmentFactory::CreateDtoFrom(*equipment, session.GetItemStatusProvider(playerId));
  response.AccountQuests = _services.QuestManager->GetPlayerActiveQuestsToSendToClient(playerId);
  // Returns a copy of the stored list. If none was set for the player, the response gets an empty
  // one and an error is logged.
  if (_services.NotificationManager) response.Notifications = _services.NotificationManager->GetNotifications(playerId);
  response.GameModeType = gameMode.GameModeType();
  if (const meta::Account* account = session.GetPlayerAccount(playerId))
    response.SessionCurrencies = _services.AccountMetaManager->GetAccountCurrencyDtos(account->GetId());
  response.Pricelist = _services.AccountMetaManager->GetSessionPricelist();
  _services.OperationProcessor.Send(response, net::RpcConnectionId::Of(connection));
}

// Sends the activations for this player again, because a new connection hasn't received those sent
// to an earlier one. The world is only read; the commands go into the buffer.
void ClientEntitiesActivationReconnectionUtils::ActivateClientRelatedEntitiesOnReconnection(
    engine::World& world, int32_t playerId, Entity connection, CommandBuffer& commandBuffer) {
  // Objects that are active for everyone from the start are left out, as they need no activation
  // per player.
  const engine::EntityQuery objects = world.NewQuery()
                                          .All<ActiveObjectOnScene, engine::DynamicList<AvailableFor>>()
                                          .None<ActiveOnStartAndForEveryoneTag>();
  Each(objects, [&](Entity object) {
    const auto& players = *world.Get<engine::DynamicList<AvailableFor>>(object);
    // One match is enough, so an object is activated once even if the player is listed repeatedly.
    // With players 3 and 7 in the list, a connection of player 7 gets the command and one of
    // player 5 doesn't.
    if (std::ranges::find(players, playerId, &AvailableFor::PlayerId) != players.end())
      ClientActivationUtils::SendClientActivationCommand(commandBuffer, world.Get<ActiveObjectOnScene>(object)->Id,
                                                         world.Tick(), connection);
  });

  const engine::EntityQuery destinations =
      world.NewQuery().All<ActiveObjectOnScene, engine::DynamicList<PlaceItemDestination>>();
  Each(destinations, [&](Entity object) {
    // Here each matching entry counts, because each has its own data: an object with two
    // destinations for the player gives two commands.
    for (const PlaceItemDestination& destination : *world.Get<engine::DynamicList<PlaceItemDestination>>(object))
      if (destination.PlayerId == playerId)
        ClientActivationUtils::SendClientPlaceItemDestinationActivationCommand(
            commandBuffer, world.Get<ActiveObjectOnScene>(object)->Id, destination.Data, connection);
  });
}

}  // namespace battle
