#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "battle/rules/state/AttributesHolders.h"
#include "engine/base/FunctionRef.h"
#include "engine/base/OrderedMap.h"
#include "engine/entity/Entity.h"
#include "items/account/AccountNickname.h"
#include "items/containers/ItemsUsedCache.h"
#include "items/damage/IHealthDataProvider.h"
#include "items/damage/RepairScheduler.h"
#include "items/equipment/SessionAccountItemsProvider.h"
#include "items/model/SessionItemStatusForAccount.h"
#include "items/model/SessionItemsManager.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/Account.h"
#include "meta/session/BattlePlayerStatistics.h"

namespace engine {
class World;
}
namespace items {
struct GameplayConstantsData;
class NonAuthoritativeItemsOperationProcessor;
}  // namespace items
namespace meta {
struct AccountDto;
}
namespace net {
class GlobalGameTimeProvider;
}

namespace battle {

class ISceneObjectManager;
struct ContinuousOperationState;

// The players of one raid or shelter stay, people and bots, with their state, and the session's items. Each world of a
// session has its own BattleSession; the server's one decides, a client's one knows only the client's player. Rules
// about items ask it for distances, owners and the like. Main thread only.
//
// Player ids start at 1, in the shelter at 0. For unknown players, queries return false, null or -1.
class BattleSession final : public items::ItemsOperationContext::IDataProvider {
 public:
  struct Player {
    enum class Statuses : int32_t { Normal = 0, Escaped = 1, Dead = 2, LostSignal = 3 };

    int32_t Id = -1;
    bool IsBot = false;
    bool IsDead = false;
    bool EntityHasBeenSpawned = false;  // stays true when the character is gone
    engine::Entity Entity;              // the character
    engine::Entity Connection;          // null for bots and disconnected players
    meta::Account Account;
    items::AccountNickname NicknameData;
    core::UniqueId CharacterItemId;      // the item that represents the character
    core::UniqueId CharacterPlatformId;  // the character's template
    std::unique_ptr<meta::BattlePlayerStatistics> Statistics;
    Statuses Status = Statuses::Normal;
    std::optional<engine::UtcTime> DisconnectedAtUtc;  // absent while connected
    std::unique_ptr<CharacterAttributesDataProvider> Attributes;
    std::unique_ptr<items::IHealthDataProvider> CharacterHealth;  // null while the player has no character
    items::ItemPtr SessionCurrencies;                             // the item that contains the currencies; may be null
    std::set<int32_t> Tags;
    items::ItemsUsedCache ItemsUsedCache;
    items::ItemPtr AccountItem;  // may be null

    items::Equipment* Equipment() const { return Account.GetEquipment(); }
    items::IItemsContainer* SessionCurrenciesContainer() const;
    // The items that filters check: the account item, then all items of the account. Don't keep the pointers.
    std::vector<items::Item*> GatherItems() const;

    std::unique_ptr<items::Equipment> BotEquipment;  // only for bots; the repository owns the equipments of people
    // The objects behind the account's items provider; set by the session.
    std::unique_ptr<items::SessionItemStatusForAccount> ItemStatuses;
    std::unique_ptr<items::SessionAccountItemsProvider> ItemsProvider;
    std::optional<items::RepairScheduler> RepairScheduler;  // made by the first request
  };
  using Statuses = Player::Statuses;

  // The data of a player who joins the server.
  struct NewPlayerData {
    engine::Entity Connection;
    core::UniqueId CharacterPlatformId;
    core::UniqueId AccountId;
    items::Equipment* Equipment = nullptr;  // owned by the session's repository
    std::unique_ptr<CharacterAttributesDataProvider> Attributes;
    // Ids of the quests' design data.
    std::vector<core::UniqueId> ActiveQuestIds;
    std::vector<core::UniqueId> CompletedQuestDataIds;
    std::vector<core::UniqueId> ReadyToGiveRewardQuestDataIds;
    items::ItemPtr SessionCurrencies;
  };

  // Clients pass the receiver of their item operations. All arguments have to outlive the session.
  BattleSession(bool isAuthoritative, engine::World& world,
                const items::IItemTemplatesRepository& itemTemplatesRepository, core::IOperationSender& operationSender,
                core::IEventPublisher& eventManager, core::ConnectionIdPtr itemsOperationDefaultReceiver = {});
  BattleSession(const BattleSession&) = delete;
  BattleSession& operator=(const BattleSession&) = delete;
  ~BattleSession() override;

  // Call it before the first player is added. Without a time provider the session's tick is 0.
  void InitializeFrom(core::ILoadableRepositoryManager& loadableRepositoryManager,
                      const items::GameplayConstantsData& gameplayConstantsData,
                      ISceneObjectManager& sceneObjectManager,
                      const net::GlobalGameTimeProvider* globalGameTimeProvider);

  engine::World& EntityManager() const { return _world; }
  items::IItemsManager& ItemsManager() const { return _itemsManager; }
  items::IItemsOperationProcessor& ItemsOperationProcessor() const { return *_itemsOperationProcessor; }
  // On clients: changes items to what the server has told, and keeps what the player has done since.
  void ApplyState(engine::FunctionRef<void()> change);
  items::ItemsOperationContext& ItemsOperationContext() { return _itemsOperationContext; }
  const items::GameplayConstantsData& GameplayConstantsData() const { return *_gameplayConstantsData; }
  ISceneObjectManager& SceneObjectManager() const { return *_sceneObjectManager; }

  // --- The players

  int32_t GenerateNextPlayerId() { return _nextPlayerIdToGenerate++; }
  // Replaces a player with the same id.
  Player& AddPlayer(int32_t playerId);
  void RemovePlayer(int32_t playerId);
  // Null for an unknown id.
  Player* FindPlayer(int32_t playerId) const;
  // Returns the player with that id, and adds one if there is none.
  Player& EnsurePlayerExist(int32_t playerId);
  // For servers: call it when an account joins.
  void SetNewPlayerData(int32_t playerId, const meta::AccountDto& accountInfo, NewPlayerData data);

  void TraversePlayerIds(engine::FunctionRef<void(int32_t playerId)> visitor) const;
  void TraversePlayers(engine::FunctionRef<void(Player&)> visitor) const;
  int32_t CalculateNumberOfPlayers(engine::FunctionRef<bool(const Player&)> predicate) const;
  std::vector<int32_t> GetPlayerIdsByAccountId(const core::UniqueId& accountId) const;
  std::optional<int32_t> FindPlayerIdByAccountId(const core::UniqueId& accountId) const;
  int32_t FindPlayerIdByConnection(engine::Entity connection) const;
  // Without a status, players with any status count.
  bool HasHumanPlayers(std::optional<Statuses> status = {}) const;
  std::vector<int32_t> GetHumanPlayerIds(Statuses status) const;

  // --- The state of the players

  bool IsBotPlayer(int32_t playerId) const;
  bool IsPlayerIsDead(int32_t playerId) const;
  void SetPlayerIsBot(int32_t playerId, bool value) { EnsurePlayerExist(playerId).IsBot = value; }
  void SetPlayerIsDead(int32_t playerId, bool value) { EnsurePlayerExist(playerId).IsDead = value; }
  meta::Account* GetPlayerAccount(int32_t playerId) const;
  items::Equipment* GetPlayerEquipment(int32_t playerId) const;
  items::IAccountItemsProvider& GetPlayerItemsProvider(int32_t playerId) const;
  void SetPlayerItemProvider(int32_t playerId, std::unique_ptr<items::SessionItemStatusForAccount> itemStatuses,
                             items::Equipment* equipment);
  void RemovePlayerEquipment(int32_t playerId);
  core::UniqueId GetCharacterPlatformId(int32_t playerId) const;
  core::UniqueId GetAuthenticatorChipTemplateId(int32_t playerId) const;
  meta::BattlePlayerStatistics* GetPlayerStatistics(int32_t playerId) const;
  // Returns the existing statistics, if any, with an error in the log.
  meta::BattlePlayerStatistics& CreatePlayerStatistics(int32_t playerId);
  // Makes a new item that contains the currencies.
  void SetSessionCurrencies(int32_t playerId, const std::optional<std::vector<items::ItemDto>>& currencies);

  // The player's character; null when it isn't in the world.
  engine::Entity GetPlayerEntity(int32_t playerId) const;
  void SetPlayerEntity(int32_t playerId, engine::Entity entity);
  bool GetEntityHasBeenSpawned(int32_t playerId) const;
  engine::Entity GetPlayerConnection(int32_t playerId) const;
  // The player's connection, as a receiver of item operations. Null for bots and disconnected players.
  core::ConnectionIdPtr GetPlayerConnectionId(int32_t playerId) const;
  void SetPlayerConnection(int32_t playerId, engine::Entity connection);
  std::optional<engine::UtcTime> GetPlayerDisconnectedAtUtc(int32_t playerId) const;

  // The account's id on the platform that hosts the session; empty when unknown.
  std::string GetAccountIdConnectionMapping(const core::UniqueId& accountId) const;

  // --- The end of the session for players

  void SetPlayerStatus(int32_t playerId, Statuses status);
  void SetPlayerLeaveSessionWithSelfKill(int32_t playerId) { _playerLeaveSessionWithSelfKill.push_back(playerId); }
  bool IsPlayerLeaveSession(int32_t playerId) const;
  int32_t GetPlayersCountConfiguration() const { return _playersCountConfiguration; }
  void SetPlayersCountConfiguration(int32_t playersCount) { _playersCountConfiguration = playersCount; }
  bool AllExpectedHumanPlayersFinishedSession() const {
    return _playersCountConfiguration == _humanPlayersFinishedSessionCount;
  }

  // --- The player of this client. Servers have none: these functions throw there.

  void SetLocalPlayerId(int32_t playerId);
  int32_t GetLocalPlayerId() const;
  void SetLocalConnectionId(core::ConnectionIdPtr connection);

  // --- For operations on items: see IDataProvider

  bool IsBattleSession() const override { return true; }
  uint32_t GetSessionTick() const override;
  core::ILoadableRepositoryManager& GetLoadableRepositoryManager() const override {
    return *_loadableRepositoryManager;
  }
  std::optional<int32_t> FindPlayerIdByConnectionId(const core::ConnectionIdPtr& connection) const override;
  meta::Account* GetAccount(const core::ConnectionIdPtr& connection) const override;
  meta::AccountContext* GetAccountContext(const core::ConnectionIdPtr& connection) const override;  // throws
  bool IsPlayerDead(std::optional<int32_t> playerId) const override { return playerId && IsPlayerIsDead(*playerId); }
  core::UniqueId GetCharacterItemId(int32_t playerId) const override;
  std::vector<items::Item*> GetPlayerAccountItems(int32_t playerId) const override;
  items::ItemsUsedCache& GetPlayerItemsUsedCache(int32_t playerId) const override;
  items::IItemStatusProvider* GetItemStatusProvider(const core::ConnectionIdPtr& connection) const override;
  items::IItemStatusProvider* GetItemStatusProvider(int32_t playerId) const override;
  items::IItemsContainer* GetSessionCurrencies(const core::ConnectionIdPtr& connection) const override;
  items::IAttributesDataProvider* GetPlayerAttributesDataProvider(
      const core::ConnectionIdPtr& connection) const override;
  items::IHealthDataProvider* GetPlayerHealthDataProvider(const core::ConnectionIdPtr& connection) const override;
  items::RepairScheduler* GetPlayerRepairScheduler(const core::ConnectionIdPtr& connection) const override;
  items::Mailbox* GetMailbox() const override;  // throws
  core::ConnectionIdPtr GetLocalConnectionIdHackReplaceWithAccountContext() const override;
  bool HasStartedContinuousOperation(const core::ConnectionIdPtr& connection) const override;
  bool HasStartedContinuousOperation(const core::ConnectionIdPtr& connection, int32_t operationId) const override;
  items::Equipment* FindEquipment(const core::UniqueId& id) const override;
  items::Equipment* FindEquipmentContainingItem(const core::UniqueId& itemId) const override;
  items::Equipment* FindEquipmentByPlayerId(int32_t playerId) const override { return GetPlayerEquipment(playerId); }
  std::optional<int32_t> FindPlayerIdByEquipment(const items::Equipment& equipment) const override;
  std::optional<int32_t> FindOwnerPlayerId(const core::UniqueId& itemId) const override;
  float CalculateDistanceToItem(int32_t playerId, const core::UniqueId& itemId) const override;
  bool IsPickedUpByClient(const core::UniqueId& itemId) const override;
  bool CanPlayerLootVictim(int32_t playerId, int32_t anotherPlayerId) const override;

 private:
  // The first player for which `fits` returns true; null if there is none.
  Player* Find(engine::FunctionRef<bool(const Player&)> fits) const;
  Player* FindPlayer(const core::ConnectionIdPtr& connection) const;
  // False when the player's character shows no such operation; true for an unknown player.
  bool ShowsContinuousOperation(const core::ConnectionIdPtr& connection,
                                engine::FunctionRef<bool(const ContinuousOperationState&)> isMeant) const;

  const bool _isAuthoritative;
  engine::World& _world;
  items::IdProvider _idProvider;
  mutable items::SessionItemsManager _itemsManager;
  items::ItemsOperationContext _itemsOperationContext;
  std::unique_ptr<items::IItemsOperationProcessor> _itemsOperationProcessor;
  items::NonAuthoritativeItemsOperationProcessor* _clientProcessor = nullptr;  // the same object, on clients

  core::ILoadableRepositoryManager* _loadableRepositoryManager = nullptr;
  const items::GameplayConstantsData* _gameplayConstantsData = nullptr;
  ISceneObjectManager* _sceneObjectManager = nullptr;
  const net::GlobalGameTimeProvider* _globalGameTimeProvider = nullptr;

  engine::OrderedMap<int32_t, std::unique_ptr<Player>> _players;
  engine::OrderedMap<core::UniqueId, std::string> _accountIdConnectionMapping;
  std::vector<int32_t> _playerLeaveSessionWithSelfKill;
  int32_t _nextPlayerIdToGenerate = 1;
  int32_t _playersCountConfiguration = 0;
  int32_t _humanPlayersFinishedSessionCount = 0;
  int32_t _localPlayerId = -1;
  core::ConnectionIdPtr _localConnectionId;
};

// Gives systems access to the session: a singleton of its world.
struct BattleSessionAccessPoint {
  battle::BattleSession* BattleSession = nullptr;

  // Null while no session runs.
  static battle::BattleSession* Find(engine::World& world);
};

}  // namespace battle
