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
namespace meta::market {
class IMarketProvider;
}

namespace items {

class Equipment;
class IAccount;
class IAttributesDataProvider;
class IHealthDataProvider;
class ILeaderboardManager;
class IMetaEquipmentManager;
class ItemsUsedCache;
class Mailbox;
class RepairScheduler;

// Gives operations access to all data that they may read or change. One context serves a battle session, a client's
// shelter screens, or a single operation on the meta server. The IDataProvider has the differences between these.
class ItemsOperationContext {
 public:
  // Answers questions about players. For missing objects, functions return null or nothing; they only throw for
  // questions that make no sense. Trailing comments tell what the meta server returns, with its single account.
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
    virtual std::vector<Item*> GetPlayerAccountItems(int32_t playerId) const = 0;  // items from the account
    virtual ItemsUsedCache& GetPlayerItemsUsedCache(int32_t playerId) const = 0;
    virtual IItemStatusProvider* GetItemStatusProvider(const core::ConnectionIdPtr& connection) const = 0;  // null
    virtual IItemStatusProvider* GetItemStatusProvider(int32_t playerId) const = 0;                         // null
    virtual IItemsContainer* GetSessionCurrencies(const core::ConnectionIdPtr& connection) const = 0;       // null
    virtual IAttributesDataProvider* GetPlayerAttributesDataProvider(const core::ConnectionIdPtr& connection) const = 0;
    virtual IHealthDataProvider* GetPlayerHealthDataProvider(const core::ConnectionIdPtr& connection) const = 0;
    virtual RepairScheduler* GetPlayerRepairScheduler(const core::ConnectionIdPtr& connection) const = 0;
    virtual Mailbox* GetMailbox() const = 0;
    // The player of this client. Throws on an authority, which has no such player.
    virtual core::ConnectionIdPtr GetLocalConnectionIdHackReplaceWithAccountContext() const = 0;

    // Whether the character has begun the animation of any continuous operation, or of that one. Meta server: true.
    virtual bool HasStartedContinuousOperation(const core::ConnectionIdPtr& connection) const = 0;
    virtual bool HasStartedContinuousOperation(const core::ConnectionIdPtr& connection, int32_t operationId) const = 0;

    // --- Equipments and their owners

    virtual Equipment* FindEquipment(const core::UniqueId& id) const = 0;
    // The equipment that has the item in a slot, or at any depth inside an item in a slot.
    virtual Equipment* FindEquipmentContainingItem(const core::UniqueId& itemId) const = 0;
    virtual Equipment* FindEquipmentByPlayerId(int32_t playerId) const = 0;                        // throws
    virtual std::optional<int32_t> FindPlayerIdByEquipment(const Equipment& equipment) const = 0;  // nothing
    virtual std::optional<int32_t> FindOwnerPlayerId(const core::UniqueId& itemId) const = 0;      // nothing

    // --- Looting

    // The distance from the player's character to an item in the world, or to the owner of an equipment. Negative when
    // one of them doesn't exist. Meta server: 0.
    virtual float CalculateDistanceToItem(int32_t playerId, const core::UniqueId& itemId) const = 0;
    // Whether the player's client picks up the item, also from further away, and chooses its place. Meta server: false.
    virtual bool IsPickedUpByClient(const core::UniqueId& itemId) const = 0;
    // Whether one player may loot the other: one has to be dead. False for the same player. Meta server: true.
    virtual bool CanPlayerLootVictim(int32_t playerId, int32_t anotherPlayerId) const = 0;
  };

  // Services that only exist in some places.
  struct Services {
    meta::IPaymentService* PaymentService = nullptr;
    core::ConnectionIdPtr DefaultReceiver;  // the receiver of a client's operations; null on an authority
    meta::market::IMarketProvider* MarketProvider = nullptr;
    ILeaderboardManager* LeaderboardManager = nullptr;
    meta::EventCalendarManager* EventCalendarManager = nullptr;
    IMetaEquipmentManager* MetaEquipmentManager = nullptr;
  };

  // All arguments have to outlive the context.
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
  meta::market::IMarketProvider* MarketProvider() const { return _services.MarketProvider; }
  ILeaderboardManager& LeaderboardManager() const { return *_services.LeaderboardManager; }
  meta::EventCalendarManager* EventCalendarManager() const { return _services.EventCalendarManager; }
  IMetaEquipmentManager& MetaEquipmentManager() const { return *_services.MetaEquipmentManager; }

  Item* FindItem(const core::UniqueId& itemId) const { return _itemsManager.Find(itemId); }

  // True while a client repeats what the authority has already done. Another player may have moved the items since, or
  // be shown as still using them, so distances and locks don't count then.
  bool IsRepeating() const { return _isRepeating; }
  void SetRepeating(bool isRepeating) { _isRepeating = isRepeating; }

  // --- Functions of the data provider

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
  bool _isRepeating = false;
};

}  // namespace items
