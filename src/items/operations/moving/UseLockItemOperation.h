#pragma once

#include <memory>
#include <optional>
#include <string>

#include "core/values/UniqueId.h"
#include "items/components/LockComponent.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

// Opens or closes the lock of an item with a key, or breaks the lock without a key. Using a key costs one point of its
// durability, and a worn-out key is removed; a key without durability lasts forever.
class UseLockItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(UseLockItemOperation)
  using LockState = LockComponent::LockState;

  UseLockItemOperation() = default;
  UseLockItemOperation(const core::UniqueId& lockItemId, const core::UniqueId& applyItemId, LockState targetState)
      : LockItemId(lockItemId), ApplyItemId(applyItemId), TargetState(targetState) {}
  // For servers only: requests of clients to break a lock are refused.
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
  float _cachedDurability = 0;  // the key's durability
  std::optional<Utils::RemovedItem> _usedUpKey;
};

}  // namespace items
