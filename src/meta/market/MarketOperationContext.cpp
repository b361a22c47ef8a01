/*
 * Makes an items operation context for work that needs the market provider but no accounts or
 * items. Create puts the context and the parts it is built on into one shared block; only the
 * provider comes from outside. The parts answer a few simple questions with constants, while calls
 * for accounts, items, sending or publishing end in Refuse, which throws NotImplemented.
 */
#include "meta/market/MarketOperationContext.h"

#include "core/events/EventBus.h"
#include "core/wire/IOperationSender.h"
#include "engine/base/Error.h"

namespace meta::market::ItemsOperationContextFactory {

using core::ConnectionIdPtr;
using core::UniqueId;
using items::Item;
using items::ItemPtr;

namespace {

// The noreturn attribute lets functions that return values or references end with this call,
// without a made-up result.
[[noreturn]] void Refuse() {
  throw engine::NotImplemented("The market's operations have no access to accounts and items");
}

// Some questions about the session get fixed answers, so code that merely asks them can go on.
// Whatever would hand out a player, an account or equipment throws.
class EmptyDataProvider final : public items::ItemsOperationContext::IDataProvider {
 public:
  bool IsBattleSession() const override { return false; }
  uint32_t GetSessionTick() const override { return 0; }
  float CalculateDistanceToItem(int32_t, const UniqueId&) const override { return 0; }
  bool CanPlayerLootVictim(int32_t, int32_t) const override { return true; }

  core::ILoadableRepositoryManager& GetLoadableRepositoryManager() const override { Refuse(); }
  std::optional<int32_t> FindPlayerIdByConnectionId(const ConnectionIdPtr&) const override { Refuse(); }
  // A null could pass for "not found" and mislead the caller later; the exception stops the
  // operation at the call. The same goes for the empty optionals that the Find functions could
  // return.
  items::IAccount* GetAccount(const ConnectionIdPtr&) const override { Refuse(); }
  AccountContext* GetAccountContext(const ConnectionIdPtr&) const override { Refuse(); }
  bool IsPlayerDead(std::optional<int32_t>) const override { Refuse(); }
  UniqueId GetCharacterItemId(int32_t) const override { Refuse(); }
  std::vector<Item*> GetPlayerAccountItems(int32_t) const override { Refuse(); }
  items::ItemsUsedCache& GetPlayerItemsUsedCache(int32_t) const override { Refuse(); }
  items::IItemStatusProvider* GetItemStatusProvider(const ConnectionIdPtr&) const override { Refuse(); }
  items::IItemStatusProvider* GetItemStatusProvider(int32_t) const override { Refuse(); }
  items::IItemsContainer* GetSessionCurrencies(const ConnectionIdPtr&) const override { Refuse(); }
  items::IAttributesDataProvider* GetPlayerAttributesDataProvider(const ConnectionIdPtr&) const override { Refuse(); }
  items::IHealthDataProvider* GetPlayerHealthDataProvider(const ConnectionIdPtr&) const override { Refuse(); }
  items::RepairScheduler* GetPlayerRepairScheduler(const ConnectionIdPtr&) const override { Refuse(); }
  items::Mailbox* GetMailbox() const override { Refuse(); }
  ConnectionIdPtr GetLocalConnectionIdHackReplaceWithAccountContext() const override { Refuse(); }
  bool HasStartedContinuousOperation(const ConnectionIdPtr&) const override { Refuse(); }
  bool HasStartedContinuousOperation(const ConnectionIdPtr&, int32_t) const override { Refuse(); }
  items::Equipment* FindEquipment(const UniqueId&) const override { Refuse(); }
  items::Equipment* FindEquipmentContainingItem(const UniqueId&) const override { Refuse(); }
  items::Equipment* FindEquipmentByPlayerId(int32_t) const override { Refuse(); }
  std::optional<int32_t> FindPlayerIdByEquipment(const items::Equipment&) const override { Refuse(); }
  std::optional<int32_t> FindOwnerPlayerId(const UniqueId&) const override { Refuse(); }
  bool IsPickedUpByClient(const UniqueId&) const override { Refuse(); }
};

// Its events can be subscribed to, as they are real objects, but this class never raises them.
// Lookups by id throw instead of returning null.
class EmptyItemsManager final : public items::IItemsManager {
 public:
  bool IsAuthoritative() const override { return false; }
  engine::Event<Item&>& ItemAdded() override { return _itemAdded; }
  engine::Event<Item&>& ItemRemoved() override { return _itemRemoved; }

  ItemPtr Create(const UniqueId&) override { Refuse(); }
  ItemPtr Create(const UniqueId&, const UniqueId&) override { Refuse(); }
  ItemPtr Create(const items::ItemDto&) override { Refuse(); }
  ItemPtr CreateWithoutRegistration(const UniqueId&) override { Refuse(); }
  ItemPtr CreateWithoutRegistration(const items::ItemDto&) override { Refuse(); }
  ItemPtr CreateOrUpdate(const items::ItemDto&) override { Refuse(); }
  bool TryUpdate(const items::ItemDto&) override { Refuse(); }
  Item* Find(const UniqueId&) const override { Refuse(); }
  void Remove(const UniqueId&) override { Refuse(); }
  void Erase(const UniqueId&) override { Refuse(); }
  bool AddPreviouslyRemovedItem(Item&) override { Refuse(); }
  const Item* TryGetTemplate(const UniqueId&) const override { Refuse(); }
  const Item& FindTemplate(const UniqueId&) const override { Refuse(); }

 private:
  engine::Event<Item&> _itemAdded;
  engine::Event<Item&> _itemRemoved;
};

class EmptyOperationSender final : public core::IOperationSender {
 public:
  void Send(const core::AbstractOperation&, const ConnectionIdPtr&) override { Refuse(); }
};

class EmptyEventPublisher final : public core::IEventPublisher {
 protected:
  // Throws instead of dropping the event silently, so that an operation can't take it for
  // published.
  void Enqueue(core::SharedEvent, float) override { Refuse(); }
};

}  // namespace

std::shared_ptr<items::ItemsOperationContext> Create(IMarketProvider& marketProvider) {
  // Members are built in this order and destroyed in reverse. Context comes last, since its
  // constructor takes the other parts, which have to exist before it and stay until it is gone.
  struct Parts {
    EmptyDataProvider DataProvider;
    EmptyItemsManager ItemsManager;
    EmptyOperationSender OperationSender;
    EmptyEventPublisher EventPublisher;
    items::ItemsOperationContext Context;

    // Only the provider's address goes in: the returned pointer doesn't keep it alive, so it has
    // to outlive the context.
    explicit Parts(IMarketProvider& provider)
        : Context(DataProvider, ItemsManager, OperationSender, EventPublisher, {.MarketProvider = &provider}) {}
  };
  const auto parts = std::make_shared<Parts>(marketProvider);
  // The aliasing constructor of shared_ptr: the result points to Context but owns all of Parts.
  // Otherwise the other parts would die at the end of this function, before the context that is
  // built on them.
  return {parts, &parts->Context};
}

}  // namespace meta::market::ItemsOperationContextFactory
