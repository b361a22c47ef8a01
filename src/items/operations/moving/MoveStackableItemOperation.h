#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/operations/processing/CompositeOperation.h"

namespace items {

class Equipment;

// Moves a stack onto another stack, into a container, or into an equipment. First fills up stacks of the same kind
// there; the rest becomes a separate item. In an equipment, empty slots are never filled: units without room stay where
// they are.
class MoveStackableItemOperation final : public CompositeOperation {
 public:
  ENGINE_TYPE(MoveStackableItemOperation)
  MoveStackableItemOperation() = default;
  MoveStackableItemOperation(const core::UniqueId& originItemId, const core::UniqueId& targetItemId,
                             bool isCreatedAuthoritative)
      : TargetItemId(targetItemId), OriginItemId(originItemId), IsCreatedAuthoritative(isCreatedAuthoritative) {}
  MoveStackableItemOperation(const core::UniqueId& originItemId, const Equipment& equipment,
                             bool isCreatedAuthoritative);

  core::UniqueId TargetItemId;            // set for a stack or a container as target
  core::UniqueId OriginItemId;            // the stack that moves
  core::UniqueId DestinationEquipmentId;  // set for an equipment as target; TargetItemId is empty then
  // True when a server has started the operation: then the client doesn't check the rules again.
  bool IsCreatedAuthoritative = false;

  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 protected:
  bool CollectOperations(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  void OnSuccess(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 private:
  class Plan;

  bool _isExecutingLocally = false;
};

}  // namespace items
