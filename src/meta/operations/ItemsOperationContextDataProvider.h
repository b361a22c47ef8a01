/*
 * Adapts a single account to the interface through which operations see a battle with many
 * players. Questions about the account are passed on to it, while those about sessions, other
 * players and the world get fixed neutral answers. An operation can thus run the same code here as
 * in a raid. InitializeFrom has to come first, because several getters dereference what it sets.
 */
#pragma once

#include "items/account/AccountHealthDataProvider.h"
#include "items/attributes/IAttributesDataProvider.h"
#include "items/containers/ItemsUsedCache.h"
#include "items/damage/RepairScheduler.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace meta {

// Provides data for operations between raids: a single account, without a world or other players.
class ItemsOperationContextDataProvider : public items::ItemsOperationContext::IDataProvider {
 public:
  // All arguments have to outlive the provider.
  explicit ItemsOperationContextDataProvider(core::ILoadableRepositoryManager& loadableRepositoryManager)
      : _loadableRepositoryManager(loadableRepositoryManager) {}
  // Ready for use at once, with the account's own attributes. The other constructor leaves the
  // account pointer null until InitializeFrom is called.
  ItemsOperationContextDataProvider(AccountContext& accountContext,
                                    core::ILoadableRepositoryManager& loadableRepositoryManager)
      : ItemsOperationContextDataProvider(loadableRepositoryManager) {
    InitializeFrom(accountContext);
  }
  // Call it before the first operation. Without `attributesDataProvider`, the functions for weights throw.
  void InitializeFrom(AccountContext& accountContext, items::IAttributesDataProvider* attributesDataProvider = nullptr);

  bool IsBattleSession() const override { return false; }
  // There is no session and so no passing time: every operation sees tick 0.
  uint32_t GetSessionTick() const override { return 0; }
  core::ILoadableRepositoryManager& GetLoadableRepositoryManager() const override { return _loadableRepositoryManager; }

  // Players have no numeric id here. Callers must cope with an empty result, as with the two other
  // searches for player ids below.
  std::optional<int32_t> FindPlayerIdByConnectionId(const core::ConnectionIdPtr&) const override { return {}; }
  items::IAccount* GetAccount(const core::ConnectionIdPtr&) const override;
  // Any connection id, even null, leads to the same account. This is what lets
  // ItemOperationManager pass a null sender.
  AccountContext* GetAccountContext(const core::ConnectionIdPtr&) const override { return _accountContext; }
  bool IsPlayerDead(std::optional<int32_t>) const override { return false; }
  // No item stands for the character, so the id is the empty one.
  core::UniqueId GetCharacterItemId(int32_t) const override { return core::UniqueId::Empty; }
  std::vector<items::Item*> GetPlayerAccountItems(int32_t) const override { return {}; }
  // One cache serves every player id. It is mutable because this const function hands out a
  // reference that can be changed.
  items::ItemsUsedCache& GetPlayerItemsUsedCache(int32_t) const override { return _itemsUsedCache; }
  // Null means that there is no status provider, so callers have to check the result.
  items::IItemStatusProvider* GetItemStatusProvider(const core::ConnectionIdPtr&) const override { return nullptr; }
  items::IItemStatusProvider* GetItemStatusProvider(int32_t) const override { return nullptr; }
  items::IItemsContainer* GetSessionCurrencies(const core::ConnectionIdPtr&) const override { return nullptr; }
  // Returns the caller's provider if InitializeFrom got one, otherwise the account's attributes,
  // whose weight functions throw.
  items::IAttributesDataProvider* GetPlayerAttributesDataProvider(const core::ConnectionIdPtr&) const override {
    return _attributesDataProvider;
  }
  // Dereferences _player, so calling it before InitializeFrom is undefined behavior. The same goes
  // for the repair scheduler.
  items::IHealthDataProvider* GetPlayerHealthDataProvider(const core::ConnectionIdPtr&) const override {
    return &_player->Health;
  }
  items::RepairScheduler* GetPlayerRepairScheduler(const core::ConnectionIdPtr&) const override {
    return &_player->Repairs;
  }
  items::Mailbox* GetMailbox() const override;
  core::ConnectionIdPtr GetLocalConnectionIdHackReplaceWithAccountContext() const override;
  // Always true, so an operation that demands a continuous operation started earlier isn't stopped
  // by that condition.
  bool HasStartedContinuousOperation(const core::ConnectionIdPtr&) const override { return true; }
  bool HasStartedContinuousOperation(const core::ConnectionIdPtr&, int32_t) const override { return true; }

  items::Equipment* FindEquipment(const core::UniqueId& id) const override;
  items::Equipment* FindEquipmentContainingItem(const core::UniqueId& itemId) const override;
  items::Equipment* FindEquipmentByPlayerId(int32_t playerId) const override;
  std::optional<int32_t> FindPlayerIdByEquipment(const items::Equipment&) const override { return {}; }
  std::optional<int32_t> FindOwnerPlayerId(const core::UniqueId&) const override { return {}; }
  // Everything counts as within reach: with a distance of 0, a check against a maximum such as 2
  // passes.
  float CalculateDistanceToItem(int32_t, const core::UniqueId&) const override { return 0; }
  // With no other players, nobody can be holding an item.
  bool IsPickedUpByClient(const core::UniqueId&) const override { return false; }
  bool CanPlayerLootVictim(int32_t, int32_t) const override { return true; }

 private:
  // The account's attributes. The functions for weights throw.
  class AttributesDataProvider final : public items::IAttributesDataProvider {
   public:
    explicit AttributesDataProvider(const items::IReadOnlyAttributeHost& attributeHost)
        : _attributeHost(attributeHost) {}
    const items::IReadOnlyAttributeHost& GetAttributeHost() const override { return _attributeHost; }
    float GetCarryingWeightLimit() const override;
    float GetCarryingWeight() const override;
    int32_t GetOverweightLevel() const override;

   private:
    // Not owned: the host belongs to the account context, which has to live longer.
    const items::IReadOnlyAttributeHost& _attributeHost;
  };

  // Groups the helpers that need an account, so that they can be created together once it is
  // known. Keep Health above Repairs, whose constructor receives it.
  struct Player {
    explicit Player(AccountContext& accountContext);
    AttributesDataProvider Attributes;
    items::AccountHealthDataProvider Health;
    items::RepairScheduler Repairs;
  };

  core::ILoadableRepositoryManager& _loadableRepositoryManager;
  AccountContext* _accountContext = nullptr;
  // Not owned. Points either to the caller's provider or into _player, so it must be set again
  // whenever _player is replaced.
  items::IAttributesDataProvider* _attributesDataProvider = nullptr;
  // Null until InitializeFrom, as the first constructor has no account to build it from.
  std::unique_ptr<Player> _player;
  mutable items::ItemsUsedCache _itemsUsedCache;
};

}  // namespace meta
