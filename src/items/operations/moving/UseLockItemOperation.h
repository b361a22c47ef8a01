#pragma once

#include <memory>
#include <optional>
#include <string>

#include "core/values/UniqueId.h"
#include "items/components/LockComponent.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

// Opens or closes the lock of an item with a key. That costs the key one point of its durability, and a worn-out key is
// gone; one without durability lasts for ever. Or breaks the lock, which needs no key.
class UseLockItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(UseLockItemOperation)
  using LockState = LockComponent::LockState;

  UseLockItemOperation() = default;
  UseLockItemOperation(const core::UniqueId& lockItemId, const core::UniqueId& applyItemId, LockState targetState)
      : LockItemId(lockItemId), ApplyItemId(applyItemId), TargetState(targetState) {}
  // For servers, and the only way to break a lock: clients that ask for it are refused.
  static std::shared_ptr<UseLockItemOperation> CreateBreakLockOperation(const core::UniqueId& lockItemId);

  core::UniqueId LockItemId;
  core::UniqueId ApplyItemId;  // the key
  LockState TargetState = LockState::Close;

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  bool Execute(ItemsOperationContext& context);
  bool UseKey(LockComponent& lock, ItemsOperationContext& context);
  void WearOffKey(Item& key, ItemsOperationContext& context);

  bool _canBreak = false;
  bool _executed = false;
  LockState _previousState = LockState::Close;
  float _cachedDurability = 0;  // of the key
  std::optional<Utils::RemovedItem> _usedUpKey;
};

}  // namespace items
