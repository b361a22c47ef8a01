/*
 * Keeps the players of a session by id and answers questions about them, on a server or on a
 * client. The constructor picks the item processor for its side, and InitializeFrom then supplies
 * the data that SetNewPlayerData needs to build a joining player. Queries go through FindPlayer or
 * the predicate search Find and give a neutral result for unknown players. Several setters go
 * through EnsurePlayerExist and so add a missing player, while SetPlayerStatus and
 * SetSessionCurrencies ignore one. The functions for the local player work on clients only.
 */
#include "battle/rules/session/BattleSession.h"

#include <algorithm>

#include "battle/rules/world/ISceneObjectManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Error.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "items/account/AccountComponent.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/AuthoritativeItemsOperationProcessor.h"
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"
#include "meta/account/AccountDto.h"
#include "meta/shops/Commodities.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

using core::ConnectionIdPtr;
using core::UniqueId;
using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("BattleSession");

// Throwing makes a call on the wrong side show at once, where a default such as -1 could pass for
// an unknown player.
[[noreturn]] void ThrowNothingLocal(std::string_view what) {
  throw engine::InvalidOperation("There is no such thing as " + std::string(what) + " in authoritative mode!");
}

}  // namespace

items::IItemsContainer* BattleSession::Player::SessionCurrenciesContainer() const {
  return SessionCurrencies ? SessionCurrencies->Container() : nullptr;
}

std::vector<items::Item*> BattleSession::Player::GatherItems() const {
  std::vector<items::Item*> items;
  if (AccountItem) items.push_back(AccountItem.get());
  Account.GatherAccountItems(items);
  return items;
}

// Members are built in the order of the header: the id provider, the items manager that uses it,
// then the context that uses the manager. The context gets *this while _players isn't constructed
// yet, so its constructor must not query the session.
BattleSession::BattleSession(bool isAuthoritative, engine::World& world,
                             const items::IItemTemplatesRepository& itemTemplatesRepository,
                             core::IOperationSender& operationSender, core::IEventPublisher& eventManager,
                             ConnectionIdPtr itemsOperationDefaultReceiver)
    : _isAuthoritative(isAuthoritative),
      _world(world),
      _itemsManager(itemTemplatesRepository, _idProvider, isAuthoritative),
      _itemsOperationContext(*this, _itemsManager, operationSender, eventManager,
                             {.DefaultReceiver = std::move(itemsOperationDefaultReceiver)}) {
  if (isAuthoritative) {
    _itemsOperationProcessor = std::make_unique<items::AuthoritativeItemsOperationProcessor>(_itemsOperationContext);
  } else {
    auto processor = std::make_unique<items::NonAuthoritativeItemsOperationProcessor>(_itemsOperationContext);
    // Taken before the move, which empties `processor`. The object itself stays where it is, so
    // the pointer is valid as long as _itemsOperationProcessor owns it.
    _clientProcessor = processor.get();
    _itemsOperationProcessor = std::move(processor);
  }
}
// Members are destroyed in reverse order, so the players release their items while the items
// manager and the id provider still exist.
BattleSession::~BattleSession() = default;

void BattleSession::InitializeFrom(core::ILoadableRepositoryManager& loadableRepositoryManager,
                                   const items::GameplayConstantsData& gameplayConstantsData,
                                   ISceneObjectManager& sceneObjectManager,
                                   const net::GlobalGameTimeProvider* globalGameTimeProvider) {
  // Only addresses are kept, so these objects have to outlive the session. GameplayConstantsData()
  // and SceneObjectManager() dereference them without a check and can't be used before this call.
  _loadableRepositoryManager = &loadableRepositoryManager;
  _gameplayConstantsData = &gameplayConstantsData;
  _sceneObjectManager = &sceneObjectManager;
  _globalGameTimeProvider = globalGameTimeProvider;
}

BattleSession::Player& BattleSession::AddPlayer(int32_t playerId) {
  auto player = std::make_unique<Player>();
  player->Id = playerId;
  // Each player has its own heap object, so a reference to one survives the adding and removal of
  // others. It dangles when the same id is added again, because the old object is destroyed.
  Player& added = *_players.Set(playerId, std::move(player));
  kLog.Info("Player added to battle session (PlayerId={PlayerId})", playerId);
  return added;
}

void BattleSession::RemovePlayer(int32_t playerId) {
  // Only the player object goes. The account's connection mapping, the self-kill mark and the
  // count of finished players stay. An unknown id changes nothing and isn't logged.
  if (_players.Erase(playerId)) kLog.Info("Player removed from battle session {PlayerId}", playerId);
}

BattleSession::Player* BattleSession::FindPlayer(int32_t playerId) const {
  const auto* player = _players.Find(playerId);
  return player ? player->get() : nullptr;
}

BattleSession::Player& BattleSession::EnsurePlayerExist(int32_t playerId) {
  Player* player = FindPlayer(playerId);
  return player ? *player : AddPlayer(playerId);
}

void BattleSession::SetNewPlayerData(int32_t playerId, const meta::AccountDto& accountInfo, NewPlayerData data) {
  // Starts from a fresh player, so the statistics, status and tags of an earlier player with this
  // id are lost.
  Player& player = AddPlayer(playerId);
  player.Connection = data.Connection;
  player.Attributes = std::move(data.Attributes);
  player.CharacterPlatformId = data.CharacterPlatformId;
  player.SessionCurrencies = std::move(data.SessionCurrencies);
  player.NicknameData.FullName = accountInfo.Nickname;

  // The order matters: the provider refers to the statuses, the account takes the provider, and
  // the account item below reads the finished account. Without equipment the statuses aren't
  // filled from any.
  player.ItemStatuses = std::make_unique<items::SessionItemStatusForAccount>(true);
  if (data.Equipment) player.ItemStatuses->InitializeFrom(*data.Equipment);
  player.ItemsProvider = std::make_unique<items::SessionAccountItemsProvider>(*player.ItemStatuses, data.Equipment,
                                                                              &player.ItemsUsedCache);
  meta::Account& account = player.Account;
  account.SetAccountId(data.AccountId);
  account.InitializeFrom(accountInfo.ExperienceDto, accountInfo.SkillsDto, *player.ItemsProvider,
                         &accountInfo.Counters);
  account.SetNickname(accountInfo.Nickname);
  account.SetAuthChipTemplateId(accountInfo.AuthChipTemplateId);
  // Comes after the account has received the stored counters, so a stored SessionNumber of 4
  // becomes 5 for this session.
  account.Counters().AddToValue(items::CounterType::SessionNumber, 1);
  // A missing id is stored as an empty string, which is also what GetAccountIdConnectionMapping
  // returns for an unknown account.
  _accountIdConnectionMapping.Set(data.AccountId, accountInfo.SessionServerAccountId.value_or(std::string()));

  // The quest ids are moved out of `data`, but the counters and attributes are passed as pointers
  // into the player. That is why both have to be in place by now.
  const items::AccountInfo info{account.GetLevel(),
                                &account.GetCounters(),
                                std::move(data.ActiveQuestIds),
                                std::move(data.CompletedQuestDataIds),
                                std::move(data.ReadyToGiveRewardQuestDataIds),
                                player.Attributes ? &player.Attributes->GetAttributeHost() : nullptr};
  player.AccountItem = items::ItemUtils::CreateFakeAccountItem(info, _gameplayConstantsData, _itemsManager);
}

void BattleSession::TraversePlayerIds(engine::FunctionRef<void(int32_t playerId)> visitor) const {
  TraversePlayers([&](const Player& player) { visitor(player.Id); });
}

void BattleSession::TraversePlayers(engine::FunctionRef<void(Player&)> visitor) const {
  std::vector<int32_t> playerIds;  // the visitor may add and remove players
  for (const auto& [playerId, player] : _players) playerIds.push_back(playerId);
  // Each id is looked up again, so removed players are skipped and new ones aren't visited. With
  // players 1, 2 and 3, a visitor that removes 2 and adds 4 during its first call sees 1 and 3.
  for (const int32_t playerId : playerIds)
    if (Player* player = FindPlayer(playerId)) visitor(*player);
}

int32_t BattleSession::CalculateNumberOfPlayers(engine::FunctionRef<bool(const Player&)> predicate) const {
  // Unlike TraversePlayers, this runs over the map itself, so the predicate must not add or remove
  // players.
  return static_cast<int32_t>(
      std::ranges::count_if(_players, [&](const auto& entry) { return predicate(*entry.second); }));
}

std::vector<int32_t> BattleSession::GetPlayerIdsByAccountId(const UniqueId& accountId) const {
  std::vector<int32_t> playerIds;
  // Several players can belong to one account, for example after it came in again under a new id.
  // FindPlayerIdByAccountId gives just the first of them.
  for (const auto& [playerId, player] : _players)
    if (player->Account.GetId() == accountId) playerIds.push_back(playerId);
  return playerIds;
}

// Stops at the first match in the map's order. `fits` runs during the iteration and must not
// change the set of players.
BattleSession::Player* BattleSession::Find(engine::FunctionRef<bool(const Player&)> fits) const {
  for (const auto& [playerId, player] : _players)
    if (fits(*player)) return player.get();
  return nullptr;
}

std::optional<int32_t> BattleSession::FindPlayerIdByAccountId(const UniqueId& accountId) const {
  const Player* found = Find([&](const Player& player) { return player.Account.GetId() == accountId; });
  return found ? std::optional(found->Id) : std::nullopt;
}

int32_t BattleSession::FindPlayerIdByConnection(Entity connection) const {
  // Bots and disconnected players have a null connection. Without the first check, a null argument
  // would match one of them.
  const Player* found = Find([&](const Player& player) { return connection && player.Connection == connection; });
  return found ? found->Id : -1;
}

bool BattleSession::HasHumanPlayers(std::optional<Statuses> status) const {
  return Find([&](const Player& player) { return !player.IsBot && (!status || player.Status == *status); });
}

std::vector<int32_t> BattleSession::GetHumanPlayerIds(Statuses status) const {
  std::vector<int32_t> playerIds;
  for (const auto& [playerId, player] : _players)
    if (!player->IsBot && player->Status == status) playerIds.push_back(playerId);
  return playerIds;
}

bool BattleSession::IsBotPlayer(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  return player && player->IsBot;
}

bool BattleSession::IsPlayerIsDead(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  return player && player->IsDead;
}

meta::Account* BattleSession::GetPlayerAccount(int32_t playerId) const {
  Player* player = FindPlayer(playerId);
  return player ? &player->Account : nullptr;
}

items::Equipment* BattleSession::GetPlayerEquipment(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  return player ? player->Equipment() : nullptr;
}

items::IAccountItemsProvider& BattleSession::GetPlayerItemsProvider(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  // Gives a shared null object instead of a null pointer, so callers can use the result without a
  // check, also for a player whose provider isn't set yet.
  return player && player->ItemsProvider ? *player->ItemsProvider : items::IAccountItemsProvider::Null();
}

void BattleSession::SetPlayerItemProvider(int32_t playerId,
                                          std::unique_ptr<items::SessionItemStatusForAccount> itemStatuses,
                                          items::Equipment* equipment) {
  Player& player = EnsurePlayerExist(playerId);
  // The provider refers to the statuses object, which stays at its address when the unique_ptr is
  // moved below.
  auto provider =
      std::make_unique<items::SessionAccountItemsProvider>(*itemStatuses, equipment, &player.ItemsUsedCache);
  // The account switches to the new provider before the old one is destroyed. The old statuses go
  // last, since the old provider refers to them.
  player.Account.SetItemsProvider(*provider);
  player.ItemsProvider = std::move(provider);
  player.ItemStatuses = std::move(itemStatuses);
}

void BattleSession::RemovePlayerEquipment(int32_t playerId) {
  EnsurePlayerExist(playerId).Account.RemoveEquipment();
}

UniqueId BattleSession::GetCharacterPlatformId(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  return player ? player->CharacterPlatformId : UniqueId::Empty;
}

UniqueId BattleSession::GetAuthenticatorChipTemplateId(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  if (!player) return UniqueId::Empty;
  const items::Equipment* equipment = player->Equipment();
  // A chip in the equipment slot wins. With an empty slot or no equipment, the template stored in
  // the account counts.
  const items::Item* chip =
      equipment ? equipment->GetItemFromSlot(items::EquipmentSlotType::AuthenticatorChip) : nullptr;
  return chip ? chip->TemplateId() : player->Account.GetAuthChipTemplateId();
}

meta::BattlePlayerStatistics* BattleSession::GetPlayerStatistics(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  return player ? player->Statistics.get() : nullptr;
}

meta::BattlePlayerStatistics& BattleSession::CreatePlayerStatistics(int32_t playerId) {
  Player& player = EnsurePlayerExist(playerId);
  if (player.Statistics)
    kLog.Error("Statistics already created for the player: {PlayerId}", playerId);
  else
    player.Statistics = std::make_unique<meta::BattlePlayerStatistics>();
  // Not null on either path, so the reference is valid. Existing statistics keep their values.
  return *player.Statistics;
}

void BattleSession::SetSessionCurrencies(int32_t playerId,
                                         const std::optional<std::vector<items::ItemDto>>& currencies) {
  Player* player = FindPlayer(playerId);
  if (!player) return;
  // The equipment's id goes into the conversion, or Empty for a player without equipment. The new
  // item replaces the previous one, so pointers from SessionCurrenciesContainer have to be fetched
  // again.
  const UniqueId equipmentId = player->Equipment() ? player->Equipment()->Id() : UniqueId::Empty;
  player->SessionCurrencies = meta::ShoppingUtils::ConvertCurrencies(_itemsManager, equipmentId, currencies);
}

BattleSession* BattleSessionAccessPoint::Find(engine::World& world) {
  const auto* accessPoint = world.Single<BattleSessionAccessPoint>();
  // Null has two causes: the world has no access point, or it has one whose session isn't set.
  return accessPoint ? accessPoint->BattleSession : nullptr;
}

Entity BattleSession::GetPlayerEntity(int32_t playerId) const {
  Player* player = FindPlayer(playerId);
  if (!player) return {};
  // The stored entity serves as a cache. When it no longer exists in the world, the character is
  // looked up again by its item id, and the result is stored even if it is null, so a later call
  // can still find a character that appears then. This path doesn't set EntityHasBeenSpawned; only
  // SetPlayerEntity does.
  if (!_world.Exists(player->Entity))
    player->Entity = _sceneObjectManager ? _sceneObjectManager->FindItemEntity(player->CharacterItemId) : Entity();
  return player->Entity;
}

void BattleSession::SetPlayerEntity(int32_t playerId, Entity entity) {
  Player& player = EnsurePlayerExist(playerId);
  player.Entity = entity;
  // Clearing the entity leaves the flag alone, so a player whose character is gone can be told
  // from one who never had any.
  if (entity) player.EntityHasBeenSpawned = true;
}

bool BattleSession::GetEntityHasBeenSpawned(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  return player && player->EntityHasBeenSpawned;
}

Entity BattleSession::GetPlayerConnection(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  return player ? player->Connection : Entity();
}

ConnectionIdPtr BattleSession::GetPlayerConnectionId(int32_t playerId) const {
  const Entity connection = GetPlayerConnection(playerId);
  return connection ? net::RpcConnectionId::Of(connection) : nullptr;
}

void BattleSession::SetPlayerConnection(int32_t playerId, Entity connection) {
  Player& player = EnsurePlayerExist(playerId);
  player.Connection = connection;
  // A new connection clears the time. Another call with null starts it again from now, so call
  // this once for each disconnection. A player who was added but never connected has neither a
  // connection nor a time.
  player.DisconnectedAtUtc = connection ? std::nullopt : std::optional(core::DateTimeUtils::UtcNow());
}

std::optional<engine::UtcTime> BattleSession::GetPlayerDisconnectedAtUtc(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  return player ? player->DisconnectedAtUtc : std::nullopt;
}

std::string BattleSession::GetAccountIdConnectionMapping(const UniqueId& accountId) const {
  const std::string* found = _accountIdConnectionMapping.Find(accountId);
  return found ? *found : std::string();
}

void BattleSession::SetPlayerStatus(int32_t playerId, Statuses status) {
  Player* player = FindPlayer(playerId);
  if (!player) return;
  player->Status = status;
  // Give each human player a final status once: every such call adds one to the count, which
  // AllExpectedHumanPlayersFinishedSession compares for equality. With 2 expected players, it
  // becomes true when the second one gets Escaped, Dead or LostSignal. Bots don't count.
  if (status != Statuses::Normal && !player->IsBot) ++_humanPlayersFinishedSessionCount;
}

bool BattleSession::IsPlayerLeaveSession(int32_t playerId) const {
  // Marks are kept by id and aren't taken back, so this stays true after RemovePlayer. A player
  // added later under the same id would inherit the mark.
  return std::ranges::find(_playerLeaveSessionWithSelfKill, playerId) != _playerLeaveSessionWithSelfKill.end();
}

void BattleSession::SetLocalPlayerId(int32_t playerId) {
  if (_isAuthoritative) ThrowNothingLocal("localPlayerId");
  _localPlayerId = playerId;
}

int32_t BattleSession::GetLocalPlayerId() const {
  if (_isAuthoritative) ThrowNothingLocal("localPlayerId");
  return _localPlayerId;
}

void BattleSession::SetLocalConnectionId(ConnectionIdPtr connection) {
  if (_isAuthoritative) ThrowNothingLocal("localConnectionId");
  // Copied here and moved in the next line: the session and the processor have to hold the same
  // connection, so change it only through this function.
  _localConnectionId = connection;
  _clientProcessor->SetLocalConnectionId(std::move(connection));
}

void BattleSession::ApplyState(engine::FunctionRef<void()> change) {
  // The check also protects the next line, because _clientProcessor is null in authoritative mode.
  if (_isAuthoritative) ThrowNothingLocal("state of another side");
  _clientProcessor->ApplyState(change);
}

ConnectionIdPtr BattleSession::GetLocalConnectionIdHackReplaceWithAccountContext() const {
  if (_isAuthoritative) ThrowNothingLocal("localConnectionId");
  return _localConnectionId;
}

}  // namespace battle
