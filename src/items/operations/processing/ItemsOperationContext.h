#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "core/wire/IConnectionId.h"
#include "items/model/IItemsManager.h"

namespace core {
class IEventPublisher;
class ILoadableRepositoryManager;
class IOperationSender;
}  // namespace core
namespace meta {
class AccountContext;
class EventCalendarManager;
class IPaymentService;
}  // namespace meta

namespace items {

class Equipment;
class IAccount;
class IAttributesDataProvider;
class IHealthDataProvider;
class ILeaderboardManager;
class IMarketProvider;
class IMetaEquipmentManager;
class ItemsUsedCache;
class Mailbox;
class RepairScheduler;

// Everything that an operation may read or change. One context serves a battle session, a client's shelter screens, or
// a single operation on the meta side; what they answer differently comes from the IDataProvider.
class ItemsOperationContext {
 public:
  // Answers about players and their surroundings. What doesn't exist is null or nothing; only questions that make no
  // sense in a place throw there. The comments tell the answers of the meta side, which knows a single account.
  class IDataProvider {
   public:
    virtual ~IDataProvider() = default;

    virtual bool IsBattleSession() const = 0;
    virtual uint32_t GetSessionTick() const = 0;  // 0
    virtual core::ILoadableRepositoryManager& GetLoadableRepositoryManager() const = 0;

    // --- Players and their connections

    virtual std::optional<int32_t> FindPlayerIdByConnectionId(const core::ConnectionIdPtr& connection) const = 0;
    virtual IAccount* GetAccount(const core::ConnectionIdPtr& connection) const = 0;
    virtual meta::AccountContext* GetAccountContext(const core::ConnectionIdPtr& connection) const = 0;
    virtual bool IsPlayerDead(std::optional<int32_t> playerId) const = 0;          // false
    virtual core::UniqueId GetCharacterItemId(int32_t playerId) const = 0;         // empty
    virtual std::vector<Item*> GetPlayerAccountItems(int32_t playerId) const = 0;  // brought from the account
    virtual ItemsUsedCache& GetPlayerItemsUsedCache(int32_t playerId) const = 0;
    virtual IItemStatusProvider* GetItemStatusProvider(const core::ConnectionIdPtr& connection) const = 0;  // null
    virtual IItemStatusProvider* GetItemStatusProvider(int32_t playerId) const = 0;                         // null
    virtual IItemsContainer* GetSessionCurrencies(const core::ConnectionIdPtr& connection) const = 0;       // null
    virtual IAttributesDataProvider* GetPlayerAttributesDataProvider(const core::ConnectionIdPtr& connection) const = 0;
    virtual IHealthDataProvider* GetPlayerHealthDataProvider(const core::ConnectionIdPtr& connection) const = 0;
    virtual RepairScheduler* GetPlayerRepairScheduler(const core::ConnectionIdPtr& connection) const = 0;
    virtual Mailbox* GetMailbox() const = 0;
    // The player of this client. Throws on an authority: it has none.
    virtual core::ConnectionIdPtr GetLocalConnectionIdHackReplaceWithAccountContext() const = 0;

    // Whether the character has begun what the player does in an operation that takes its time, or in that one. True.
    virtual bool HasStartedContinuousOperation(const core::ConnectionIdPtr& connection) const = 0;
    virtual bool HasStartedContinuousOperation(const core::ConnectionIdPtr& connection, int32_t operationId) const = 0;

    // --- Loadouts, and who wears them

    virtual Equipment* FindEquipment(const core::UniqueId& id) const = 0;
    // The one that holds the item in a slot, or anywhere inside what is in one.
    virtual Equipment* FindEquipmentContainingItem(const core::UniqueId& itemId) const = 0;
    virtual Equipment* FindEquipmentByPlayerId(int32_t playerId) const = 0;                        // throws
    virtual std::optional<int32_t> FindPlayerIdByEquipment(const Equipment& equipment) const = 0;  // nothing
    virtual std::optional<int32_t> FindOwnerPlayerId(const core::UniqueId& itemId) const = 0;      // nothing

    // --- Looting

    // From the player's character to an item in the world, or to the wearer of an equipment. Negative when one of them
    // isn't there. 0.
    virtual float CalculateDistanceToItem(int32_t playerId, const core::UniqueId& itemId) const = 0;
    // Whether the player's client picks that item up, and says where it goes. It may do so from further away. False.
    virtual bool IsPickedUpByClient(const core::UniqueId& itemId) const = 0;
    // Whether the first may take from the second: one of them has to be dead. False for oneself. True.
    virtual bool CanPlayerLootVictim(int32_t playerId, int32_t anotherPlayerId) const = 0;
  };

  // What only some places have.
  struct Services {
    meta::IPaymentService* PaymentService = nullptr;
    core::ConnectionIdPtr DefaultReceiver;  // of operations that a client sends; null on an authority
    IMarketProvider* MarketProvider = nullptr;
    ILeaderboardManager* LeaderboardManager = nullptr;
    meta::EventCalendarManager* EventCalendarManager = nullptr;
    IMetaEquipmentManager* MetaEquipmentManager = nullptr;
  };

  // All of them have to outlive the context.
  ItemsOperationContext(IDataProvider& dataProvider, IItemsManager& itemsManager,
                        core::IOperationSender& operationSender, core::IEventPublisher& eventPublisher,
                        Services services);
  ItemsOperationContext(IDataProvider& dataProvider, IItemsManager& itemsManager,
                        core::IOperationSender& operationSender, core::IEventPublisher& eventPublisher)
      : ItemsOperationContext(dataProvider, itemsManager, operationSender, eventPublisher, Services()) {}
  ItemsOperationContext(const ItemsOperationContext&) = delete;
  ItemsOperationContext& operator=(const ItemsOperationContext&) = delete;

  IDataProvider& DataProvider() const { return _dataProvider; }
  IItemsManager& ItemsManager() const { return _itemsManager; }
  core::IOperationSender& OperationSender() const { return _operationSender; }
  core::IEventPublisher& EventPublisher() const { return _eventPublisher; }

  const core::ConnectionIdPtr& DefaultReceiver() const { return _services.DefaultReceiver; }
  meta::IPaymentService* PaymentService() const { return _services.PaymentService; }
  IMarketProvider* MarketProvider() const { return _services.MarketProvider; }
  ILeaderboardManager& LeaderboardManager() const { return *_services.LeaderboardManager; }
  meta::EventCalendarManager* EventCalendarManager() const { return _services.EventCalendarManager; }
  IMetaEquipmentManager& MetaEquipmentManager() const { return *_services.MetaEquipmentManager; }

  Item* FindItem(const core::UniqueId& itemId) const { return _itemsManager.Find(itemId); }

  // --- What the data provider says

  using Connection = const core::ConnectionIdPtr&;

  bool IsBattleSession() const { return _dataProvider.IsBattleSession(); }
  uint32_t GetSessionTick() const { return _dataProvider.GetSessionTick(); }
  core::ILoadableRepositoryManager& GetLoadableRepositoryManager() const {
    return _dataProvider.GetLoadableRepositoryManager();
  }

  std::optional<int32_t> FindPlayerIdByConnectionId(Connection connection) const {
    return _dataProvider.FindPlayerIdByConnectionId(connection);
  }
  IAccount* GetAccount(Connection connection) const { return _dataProvider.GetAccount(connection); }
  meta::AccountContext* GetAccountContext(Connection connection) const {
    return _dataProvider.GetAccountContext(connection);
  }
  bool IsPlayerDead(std::optional<int32_t> playerId) const { return _dataProvider.IsPlayerDead(playerId); }
  core::UniqueId GetCharacterItemId(int32_t playerId) const { return _dataProvider.GetCharacterItemId(playerId); }
  std::vector<Item*> GetPlayerAccountItems(int32_t playerId) const {
    return _dataProvider.GetPlayerAccountItems(playerId);
  }
  ItemsUsedCache& GetPlayerItemsUsedCache(int32_t playerId) const {
    return _dataProvider.GetPlayerItemsUsedCache(playerId);
  }
  IItemStatusProvider* GetItemStatusProvider(Connection connection) const {
    return _dataProvider.GetItemStatusProvider(connection);
  }
  IItemStatusProvider* GetItemStatusProvider(int32_t playerId) const {
    return _dataProvider.GetItemStatusProvider(playerId);
  }
  IItemsContainer* GetAccountSessionCurrencies(Connection connection) const {
    return _dataProvider.GetSessionCurrencies(connection);
  }
  IAttributesDataProvider* GetAttributesDataProvider(Connection connection) const {
    return _dataProvider.GetPlayerAttributesDataProvider(connection);
  }
  IHealthDataProvider* GetHealthDataProvider(Connection connection) const {
    return _dataProvider.GetPlayerHealthDataProvider(connection);
  }
  RepairScheduler* GetRepairScheduler(Connection connection) const {
    return _dataProvider.GetPlayerRepairScheduler(connection);
  }
  Mailbox* GetMailbox() const { return _dataProvider.GetMailbox(); }
  bool HasStartedContinuousOperation(Connection connection, int32_t operationId) const {
    return _dataProvider.HasStartedContinuousOperation(connection, operationId);
  }

  Equipment* FindEquipment(const core::UniqueId& id) const { return _dataProvider.FindEquipment(id); }
  Equipment* FindOwner(const core::UniqueId& itemId) const { return _dataProvider.FindEquipmentContainingItem(itemId); }
  Equipment* FindEquipmentByPlayerId(int32_t playerId) const { return _dataProvider.FindEquipmentByPlayerId(playerId); }
  std::optional<int32_t> FindPlayerIdByEquipment(const Equipment* equipment) const {
    return equipment ? _dataProvider.FindPlayerIdByEquipment(*equipment) : std::nullopt;
  }
  std::optional<int32_t> FindOwnerPlayerId(const core::UniqueId& itemId) const {
    return _dataProvider.FindOwnerPlayerId(itemId);
  }
  float CalculateDistanceToItem(int32_t playerId, const core::UniqueId& itemId) const {
    return _dataProvider.CalculateDistanceToItem(playerId, itemId);
  }
  bool IsPickedUpByClient(const core::UniqueId& itemId) const { return _dataProvider.IsPickedUpByClient(itemId); }
  bool CanPlayerLootVictim(int32_t playerId, int32_t anotherPlayerId) const {
    return _dataProvider.CanPlayerLootVictim(playerId, anotherPlayerId);
  }

 private:
  IDataProvider& _dataProvider;
  IItemsManager& _itemsManager;
  core::IOperationSender& _operationSender;
  core::IEventPublisher& _eventPublisher;
  Services _services;
};

}  // namespace items
