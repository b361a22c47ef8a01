#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "core/events/EventBus.h"
#include "items/account/IAccount.h"
#include "items/model/IItemsManager.h"

namespace items {
class IAttributesDataProvider;
class IHealthDataProvider;
class Mailbox;
class RepairScheduler;
}  // namespace items

namespace meta {

// One account with everything that the rules of the meta game work on. Whoever makes it owns its parts, which have to
// outlive it. Shared by those who wait for something on its behalf.
class AccountContext {
 public:
  struct Parts {
    items::IAccount& Account;
    items::IItemsManager& ItemsManager;  // of all items of the account
    core::IEventPublisher& EventPublisher;
    // These may be missing.
    items::Mailbox* Mailbox = nullptr;
    items::IAttributesDataProvider* AttributesDataProvider = nullptr;
    items::IHealthDataProvider* HealthDataProvider = nullptr;
    items::RepairScheduler* RepairScheduler = nullptr;
  };

  explicit AccountContext(const Parts& parts) : _parts(parts) {}
  AccountContext(const AccountContext&) = delete;
  AccountContext& operator=(const AccountContext&) = delete;
  virtual ~AccountContext() = default;

  items::IAccount& Account() const { return _parts.Account; }
  items::IItemsManager& ItemsManager() const { return _parts.ItemsManager; }
  core::IEventPublisher& GetEventPublisher() const { return _parts.EventPublisher; }
  items::Mailbox* Mailbox() const { return _parts.Mailbox; }
  items::IAttributesDataProvider* GetAttributesDataProvider() const { return _parts.AttributesDataProvider; }
  items::IHealthDataProvider* GetHealthDataProvider() const { return _parts.HealthDataProvider; }
  items::RepairScheduler* GetRepairScheduler() const { return _parts.RepairScheduler; }

  // Items that may go to the inventory after the raid. Absent when there are none.
  const std::optional<std::vector<core::UniqueId>>& GetMoveItemsToInventoryAfterSessionIds() const {
    return _moveItemsToInventoryAfterSessionIds;
  }
  void SetMoveItemsToInventoryAfterSessionIds(std::optional<std::vector<core::UniqueId>> ids) {
    _moveItemsToInventoryAfterSessionIds = ids && !ids->empty() ? std::move(ids) : std::nullopt;
  }

  template <core::GameEvent T>
  void PublishEvent(T eventArgs) {
    _parts.EventPublisher.Publish(std::move(eventArgs));
  }
  // Has the account's rules hear of what was published since the last call. Only the meta side's own contexts do so.
  virtual void ProcessEvents() {}

 private:
  const Parts _parts;
  std::optional<std::vector<core::UniqueId>> _moveItemsToInventoryAfterSessionIds;
};

}  // namespace meta
