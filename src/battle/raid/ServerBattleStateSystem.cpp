/*
 * Lets players into a raid on the server, and deals with connections that are lost or never become
 * a player. A connection first has its account token checked, and the outcome stays on it as an
 * Admission. Its request to join then waits until the account is decided, becomes a pending
 * connection with a player id, or -1 for a refusal, and is tried or refused in the same update.
 * The answer to an accepted player goes out once the connection carries SpawnPointAssignedTag.
 * Player ids and their connections live in the BattleSession, while results and escapes live in
 * the RaidSession; together they decide who may come back.
 */
#include "battle/raid/ServerBattleStateSystem.h"

#include "battle/raid/PlayerResultsSystem.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/character/CharacterContinuousOperationSystem.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/modes/GameModeEvents.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/statistics/IServerExperienceManager.h"
#include "battle/rules/world/SpawnPoints.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/serial/JwtPayload.h"
#include "core/time/DateTimeUtils.h"
#include "core/wire/OperationProcessor.h"
#include "engine/log/Log.h"
#include "engine/replication/Connection.h"
#include "engine/replication/Net.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "meta/session/SessionEvents.h"
#include "net/NetworkConfigVars.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/session/AcceptConnectionSystem.h"
#include "net/session/AccountTokenVerifier.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using net::AccountConnectedStatus;

namespace {

const engine::Logger kLog = engine::Logger::Get("ServerBattleStateSystem");
const engine::Logger kRequestLog = engine::Logger::Get("GoInBattleRequestHandler");

constexpr double kPatienceWithStrangers = 15;  // seconds: clients send their token at once

// Set by RegisterConfigVars. GetPlayerId reads it without a null check, so the variables have to
// be registered before the first request is handled.
core::ConfigVar* _allowNewPlayerIds;

}  // namespace

void ServerBattleStateSystem::Describe(engine::TypeBuilder<ServerBattleStateSystem>& t) {
  t.Base<engine::System>();
}
void ServerBattleStateSystem::Place(engine::SystemPlace& p) {
  // Created by hand because the constructor needs the RaidServices of one raid.
  p.In("InitializationGroup").On(engine::WorldKind::Server).ByHand();
}

// While the variable is false, an account can only get back the player id that it already had.
// When it is true, an account whose player is dead or has finished gets a new id.
void ServerBattleStateSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(
      _allowNewPlayerIds,
      {"game.session_server.allowed_connecting_to_same_session_with_new_player_id", "false",
       "Needs for testing, allow to use scenario play-death-circle multiple times is the same session"});
}

// Members are initialized in the order in which the class declares them, not in the order written
// here. _services and _battleSession therefore have to be declared before the members that are
// built from them.
ServerBattleStateSystem::ServerBattleStateSystem(const RaidServices& services)
    : _services(services),
      _battleSession(services.Session.BattleSession()),
      _sessionConnectionManager({.BattleSession = _battleSession,
                                 .Equipments = services.Session.Equipments(),
                                 .OperationProcessor = services.OperationProcessor,
                                 .NotificationManager = &services.NotificationManager,
                                 .Quests = &services.Session.Quests(),
                                 .QuestManager = &services.QuestManager,
                                 .Notifications = &services.Session.Notifications(),
                                 .AccountMetaManager = &services.Session.AccountMetaManager()}),
      _goInBattleRequestHandler(*this),
      _applySelfKillHandler(_battleSession, _battleSession.EntityManager()),
      _playerOperationHandlers(_battleSession, services.OperationProcessor) {}
ServerBattleStateSystem::~ServerBattleStateSystem() = default;

// Everything set up here with the processor, the event manager and the world's singles refers to
// this object or its session, and OnDestroy has to take it back.
void ServerBattleStateSystem::OnCreate() {
  _services.OperationProcessor.RegisterOperationHandler(_goInBattleRequestHandler);
  _services.OperationProcessor.RegisterOperationHandler(_applySelfKillHandler);
  _services.EventManager.Subscribe<items::SpawnItemEventArgs>(
      [this](const items::SpawnItemEventArgs& eventArgs) {
        // The item is requested through the commands of EndSimulation, so the world does not
        // change while the event is being raised.
        DroppedItemUtils::RequestDroppedItemSpawn(GetWorld().Commands(engine::Point::EndSimulation), _battleSession,
                                                  eventArgs);
      },
      this);
  GetWorld().SetSingle(BattleSessionAccessPoint{&_battleSession});
  GetWorld().SetSingle(GameModeAccessPoint{&_services.GameMode});
  _accountMessages = NewQuery().All<net::AccountConnectedMessage, engine::ReceivedFrom>();
  _assignedConnections = NewQuery().All<SpawnPointAssignedTag>();
  // An AcceptedConnection outlasts the stream of its connection. An entity that has the first
  // without the second is thus a connection that was lost and has not been handled yet.
  _lostConnections = NewQuery().All<net::AcceptedConnection>().None<engine::ConnectionStream>();
  _connections = NewQuery().All<net::AcceptedConnection, engine::ConnectionStream>();
}

// The handlers are members and the subscription captures this, so a call after destruction would
// reach freed memory. The singles are overwritten with empty access points, so that other systems
// find no dangling pointers.
void ServerBattleStateSystem::OnDestroy() {
  _services.EventManager.UnsubscribeByKey(this);
  _services.OperationProcessor.UnregisterOperationHandler(_applySelfKillHandler);
  _services.OperationProcessor.UnregisterOperationHandler(_goInBattleRequestHandler);
  GetWorld().SetSingle(GameModeAccessPoint());
  GetWorld().SetSingle(BattleSessionAccessPoint());
}

// The order matters: HandleWaitingRequests fills the list that UpdatePendingConnections empties,
// so a decided request is dealt with in one update. Lost connections come after that, when a
// player may already be back over a new connection.
void ServerBattleStateSystem::OnUpdate() {
  _battleSession.ItemsOperationProcessor().Update(GetWorld().Time().delta);
  HandleWaitingRequests();
  UpdatePendingConnections();
  EndConnectionsOfStrangers();
  UpdateDisconnectedPlayers();
  UpdateGoInBattleResponse();
}

// --- Accounts of connections

AccountConnectedStatus ServerBattleStateSystem::HandleAccountConnected(const std::string& accountToken,
                                                                       Entity connection) {
  // Null if the token can't be read or isn't genuine, or if it belongs to another account than
  // before; in the last case the connection has already been ended.
  Admission* admission = ReadToken(accountToken, connection);
  if (!admission) return AccountConnectedStatus::Denied;
  // An account that already has a player in the session may come back even when the game mode
  // takes no new players.
  if (_services.GameMode.CanConnectNewPlayers() || _battleSession.FindPlayerIdByAccountId(admission->AccountId)) {
    // The status is written to the component on the connection, where IsAllowed and
    // EndConnectionsOfStrangers read it. It is asked for again on each call, even if the token is
    // unchanged.
    admission->Status = _services.Session.AccountMetaManager().AccountStartedSession(
        admission->AccountId, accountToken, _services.Session.Configuration(), _services.GameMode.GetModeDuration());
  } else {
    kLog.Warn("Can't connect new players (accountId={accountId})", admission->AccountId);
    admission->Status = AccountConnectedStatus::Denied;
  }
  return admission->Status;
}

ServerBattleStateSystem::Admission* ServerBattleStateSystem::ReadToken(const std::string& accountToken,
                                                                       Entity connection) {
  // The same token as before needs no second check: the stored Admission is returned as it is.
  auto* known = GetWorld().Get<Admission>(connection);
  if (known && known->AccountToken == accountToken) return known;

  const std::optional<core::JwtPayload> payload =
      core::JwtPayloadUtils::ParseToken(accountToken, _services.Session.Serializer());
  if (!payload || !IsGenuine(accountToken, payload->AccountId)) {
    kLog.Error("Can't parse the account token of a connection");
    return nullptr;
  }
  // A connection stays bound to its first account. A new token of the same account passes this
  // check and gets a fresh Admission; one of another account ends the connection.
  if (known && known->AccountId != payload->AccountId) {
    kLog.Error("A connection gives the token of another account than before (accountId={accountId})", known->AccountId);
    GetWorld().Net().Disconnect(connection);
    return nullptr;
  }
  // A player who left before he came into the raid may bring other things now, even if his old connection still lasts.
  if (!known && !_battleSession.FindPlayerIdByAccountId(payload->AccountId) &&
      !_services.Session.HasEscaped(payload->AccountId))
    _services.Session.AccountMetaManager().ForgetAccount(payload->AccountId);
  return GetWorld().Add(connection, Admission{accountToken, payload->AccountId});
}

bool ServerBattleStateSystem::IsGenuine(const std::string& accountToken, const UniqueId& accountId) const {
  // Without VerifiesTokens, a token that could be parsed is accepted with the account id it
  // contains.
  if (!_services.VerifiesTokens) return true;
  // Nobody renews a player's token in the raid: it may have expired when the player comes back.
  const bool isReturning = _battleSession.FindPlayerIdByAccountId(accountId).has_value();
  // For a returning player, the earliest possible time stands in for the current one, so no expiry
  // date lies in the past. The key is used in both cases.
  return net::AccountTokenVerifier::IsGenuine(accountToken, net::NetworkConfigVars::TokenVerificationKey(),
                                              isReturning ? engine::UtcTime::Min() : core::DateTimeUtils::UtcNow(),
                                              _services.Session.Serializer());
}

// Ends connections that have sent no valid token for too long: they take the place of players.
void ServerBattleStateSystem::EndConnectionsOfStrangers() {
  engine::World& world = GetWorld();
  const double now = world.Time().elapsed;
  Each(_connections, [&](Entity connection) {
    // An Admission with any status but Denied counts as welcome, so a connection is not ended
    // while its account is still being decided.
    const auto* admission = world.Get<Admission>(connection);
    const bool isWelcome = admission && admission->Status != AccountConnectedStatus::Denied;
    if (isWelcome || world.Get<net::AcceptedConnection>(connection)->PlayerId != -1) return;
    const auto* stranger = world.Get<Stranger>(connection);
    // The first update that finds a stranger only notes the time. One noted at 100 seconds is left
    // alone at 114.9 and disconnected in the first update from 115 on.
    if (!stranger) return Commands().Add(connection, Stranger{now});
    if (now - stranger->Since < kPatienceWithStrangers) return;
    kLog.Info("Nobody has come in over a connection (ConnectionId={ConnectionId})", connection.index);
    world.Net().Disconnect(connection);
  });
}

bool ServerBattleStateSystem::IsAllowed(Entity connection) const {
  const auto* admission = GetWorld().Get<Admission>(connection);
  return admission && admission->Status == AccountConnectedStatus::Allowed;
}

// Undecided means not allowed yet while a message with the account still exists for this
// connection. Once the message is gone, a connection that isn't allowed counts as refused.
bool ServerBattleStateSystem::IsUndecided(Entity connection) const {
  if (IsAllowed(connection)) return false;
  bool hasMessage = false;
  Each(_accountMessages,
       [&](Entity message) { hasMessage |= GetWorld().Get<engine::ReceivedFrom>(message)->connection == connection; });
  return hasMessage;
}

// --- Joining the battle

void ServerBattleStateSystem::GoInBattleRequestHandler::HandleOperation(const GoInBattleRequest& request,
                                                                        const core::ConnectionIdPtr& sender) {
  if (request.AccountId.IsEmpty()) return kLog.Error("Incoming connection with empty AccountId detected!");
  const Entity connection = net::RpcConnectionId::EntityOf(sender);
  // The services are asked for each player who comes in: a client that is in already can't have them asked again.
  const auto* accepted = _owner.GetWorld().Get<net::AcceptedConnection>(connection);
  // A player whose account has finished the raid may ask again despite the accepted connection,
  // and then gets the refusal that says so.
  if (accepted && accepted->PlayerId != -1 && !_owner.HasFinished(accepted->AccountId)) return;
  const auto isFromThere = [connection](const WaitingRequest& waiting) { return waiting.Connection == connection; };
  // One request per connection is enough; repeats are dropped while the first one waits.
  if (std::ranges::none_of(_owner._waitingRequests, isFromThere))
    _owner._waitingRequests.push_back({request.AccountId, connection});
}

void ServerBattleStateSystem::HandleWaitingRequests() {
  // The predicate also does the work: true removes the request, false keeps it for the next
  // update. AddPendingConnection must not change _waitingRequests, which is being traversed here.
  std::erase_if(_waitingRequests, [this](const WaitingRequest& request) {
    if (!GetWorld().Has<engine::ConnectionStream>(request.Connection)) return true;
    if (IsUndecided(request.Connection)) return false;
    AddPendingConnection(request);
    return true;
  });
}

void ServerBattleStateSystem::AddPendingConnection(const WaitingRequest& request) {
  const auto* admission = GetWorld().Get<Admission>(request.Connection);
  // The account id in the request is only the client's claim, so it has to match the one from the
  // token. IsAllowed also guarantees that admission isn't null.
  const bool isAllowed = IsAllowed(request.Connection) && admission->AccountId == request.AccountId;
  // A refused request is queued too, with -1, because UpdatePendingConnections sends the refusal.
  const int32_t playerId = isAllowed ? GetPlayerId(request.AccountId) : -1;
  UniqueId platformId = _battleSession.GetCharacterPlatformId(playerId);
  if (platformId.IsEmpty())
    platformId = _battleSession.GameplayConstantsData().DroidVisualSettings.HumanCharacterDefaultTemplateId;
  const auto* networkId = GetWorld().Get<engine::NetworkId>(request.Connection);
  kRequestLog.Info("Server setting connection {ConnectionId} with uniquePlayerId {PlayerId} to in game",
                   networkId ? networkId->value : 0, playerId);
  _pendingPlayerConnections.push_back({request.AccountId, platformId, request.Connection, playerId});
}

// Returns the id to play with, or -1 to refuse. An id that the account already has is preferred,
// and a new one is generated only when nothing speaks against it.
int32_t ServerBattleStateSystem::GetPlayerId(const UniqueId& accountId) {
  // Else two players would share the account's items.
  if (std::ranges::any_of(_pendingPlayerConnections, [&](const PlayerConnectionInfo& pending) {
        // Pending entries with -1 are refusals and don't block a later request of the same
        // account.
        return pending.AccountId == accountId && pending.PlayerId != -1;
      }))
    return -1;
  for (const int32_t playerId : _battleSession.GetPlayerIdsByAccountId(accountId)) {
    // Refused whatever the config variable says, since another connection is just coming in with
    // this id.
    if (IsBeingAdmitted(playerId)) return -1;
    if (IsUsable(playerId)) {
      kRequestLog.Info("Reconnecting player (playerId={playerId};accountId={accountId})", playerId, accountId);
      return playerId;
    }
    // By default the first unusable id ends the search: an account whose player 3 is dead gets -1.
    // With the variable set, the loop goes on to the other ids, and a new one may follow.
    if (!_allowNewPlayerIds->BoolValue()) return -1;
  }
  // Else a player who has escaped would bring the same items again.
  if (_services.Session.HasEscaped(accountId) && !_allowNewPlayerIds->BoolValue()) return -1;
  const int32_t playerId = _battleSession.GenerateNextPlayerId();
  kRequestLog.Info("Generated next player id (playerId={playerId};accountId={accountId})", playerId, accountId);
  return playerId;
}

// The player has a live connection but no character has been spawned yet. If that connection is
// lost, this turns false and IsUsable lets the account take up the id again.
bool ServerBattleStateSystem::IsBeingAdmitted(int32_t playerId) const {
  return !_battleSession.GetEntityHasBeenSpawned(playerId) &&
         GetWorld().Has<engine::ConnectionStream>(_battleSession.GetPlayerConnection(playerId));
}

bool ServerBattleStateSystem::IsUsable(int32_t playerId) const {
  if (_services.Session.HasResult(playerId)) return false;
  const Entity character = _battleSession.GetPlayerEntity(playerId);
  // Without a character, the id is usable only if none was ever spawned, as when the player left
  // while joining. If one was spawned and is gone, the player can't return to it.
  if (!character) return !_battleSession.GetEntityHasBeenSpawned(playerId);
  return !GetWorld().Has<IsDeadState>(character) && !GetWorld().Has<PlayerResultsSystem::EscapedTag>(character);
}

// Both sources are needed: a player who has escaped is removed from the session after the report,
// so the ids of the account may no longer lead to the result.
bool ServerBattleStateSystem::HasFinished(const UniqueId& accountId) const {
  const std::vector<int32_t> playerIds = _battleSession.GetPlayerIdsByAccountId(accountId);
  return _services.Session.HasEscaped(accountId) ||
         std::ranges::any_of(playerIds, [this](int32_t playerId) { return _services.Session.HasResult(playerId); });
}

void ServerBattleStateSystem::UpdatePendingConnections() {
  while (!_pendingPlayerConnections.empty()) {
    // Copied, because pop_back destroys the entry. The newest entry is taken first.
    const PlayerConnectionInfo info = _pendingPlayerConnections.back();
    _pendingPlayerConnections.pop_back();
    // A finished account can still carry a valid id here if the config variable gave it a new one,
    // so -1 is part of the condition.
    const bool isFinished = info.PlayerId == -1 && HasFinished(info.AccountId);
    if (isFinished) kRequestLog.Info("The player has finished this raid (accountId={accountId})", info.AccountId);
    if (!isFinished &&
        _sessionConnectionManager.TryPlayerConnection(info, Commands(), _services.GameMode, GetWorld())) {
      // Added to the world directly rather than through Commands, so that
      // EndConnectionsOfStrangers already sees the player id later in this update.
      GetWorld().Add(info.ConnectionEntity, net::AcceptedConnection{info.PlayerId, info.AccountId});
      _services.Session.AccountMetaManager().AccountConnectedToSession(info.AccountId);
      _services.Session.PlayerConnected.Raise(info.PlayerId, info.AccountId);
      _services.Session.Tell(info.PlayerId, "came in");
    } else {
      // The client is told that the raid is finished only if its account has a result or has
      // escaped; other refusals go out as Unknown.
      const RaidRefusal reason = HasFinished(info.AccountId) ? RaidRefusal::IsFinished : RaidRefusal::Unknown;
      _services.OperationProcessor.Send(GoInBattleResponse::Refuse(reason, _services.GameMode.GetTimeLeft()),
                                        net::RpcConnectionId::Of(info.ConnectionEntity));
    }
  }
}

void ServerBattleStateSystem::UpdateGoInBattleResponse() {
  Each(_assignedConnections, [this](Entity connection) {
    // The tag is a one-time signal: taking it off keeps the next updates from answering again.
    Commands().Remove<SpawnPointAssignedTag>(connection);
    AnswerRequest(connection);
  });
}

void ServerBattleStateSystem::AnswerRequest(Entity connection) {
  const int32_t playerId = _battleSession.FindPlayerIdByConnection(connection);
  const items::Equipment* equipment = _battleSession.GetPlayerEquipment(playerId);
  // Without equipment the client gets no answer, and neither statistics nor the start of the
  // session are recorded.
  if (!equipment) return kLog.Error("Player without equipment (playerId={playerId})", playerId);
  // Comes before the statistics and the experience manager receive the equipment, so both start
  // from its state after this step.
  items::ItemUtils::WearOffPerfectCondition(*equipment);
  _battleSession.CreatePlayerStatistics(playerId).SetInitialEquipment(*equipment);
  _services.ExperienceManager.PlayerJoined(playerId, *equipment);

  _sessionConnectionManager.SendGoInBattleResponse(playerId, connection, _services.GameMode);
  // Add returns true only the first time, so a player who is answered again after a reconnect
  // doesn't publish a second start of the session.
  if (_startedPlayers.Add(playerId))
    _services.EventManager.Publish(meta::StartedSessionEventArgs(playerId, _services.MapId));
}

// --- Lost connections

void ServerBattleStateSystem::UpdateDisconnectedPlayers() {
  Each(_lostConnections, [this](Entity connection) {
    // A copy, since the component is about to be removed and its values are needed until the last
    // line.
    const net::AcceptedConnection lost = *GetWorld().Get<net::AcceptedConnection>(connection);
    // Takes the entity out of the query, so each loss is handled once.
    Commands().Remove<net::AcceptedConnection>(connection);
    if (lost.PlayerId == -1) return;  // no player has joined over this connection
    kLog.Info("Abort operations due of player disconnected (playerId={PlayerId})", lost.PlayerId);
    // Operations belong to the connection, not the player, so they are aborted even if the player
    // is already back over another one.
    _battleSession.ItemsOperationProcessor().Abort(net::RpcConnectionId::Of(connection));
    // Otherwise the player is already back on another connection.
    if (_battleSession.GetPlayerConnection(lost.PlayerId) == connection) {
      HandlePlayerDisconnected(lost.PlayerId);
      if (!_services.Session.HasResult(lost.PlayerId)) _services.Session.Tell(lost.PlayerId, "lost the connection");
    }
    _services.Session.PlayerDisconnected.Raise(lost.PlayerId, lost.AccountId);
  });
}

// The character stays in the world without an owner, and the player id stays known. That is what
// lets GetPlayerId hand the same id to the account when it returns.
void ServerBattleStateSystem::HandlePlayerDisconnected(int32_t playerId) {
  if (const Entity character = _battleSession.GetPlayerEntity(playerId)) {  // else the player was still joining
    kLog.Info("Handle player {PlayerId} disconnected", playerId);
    ContinuousOperationUtils::AbortContinuousOperation(GetWorld(), character);
    SetCharacterOwner(Commands(), GetWorld(), character, 0);
    Commands().Add(character, net::PlayerConnection());
  }
  // Also needed when there is no character: a player lost while joining must not keep pointing to
  // the old connection.
  _battleSession.SetPlayerConnection(playerId, {});
}

}  // namespace battle
