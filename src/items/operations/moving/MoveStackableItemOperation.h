#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/operations/processing/CompositeOperation.h"

namespace items {

class Equipment;

// Moves a stack onto another stack, into a container, or into a loadout. Stacks of the same kind that are there are
// filled first; what is left becomes an item of its own. Empty slots of a loadout are never filled: there, what finds
// no place stays behind.
class MoveStackableItemOperation final : public CompositeOperation {
 public:
  ENGINE_TYPE(MoveStackableItemOperation)
  MoveStackableItemOperation() = default;
  MoveStackableItemOperation(const core::UniqueId& originItemId, const core::UniqueId& targetItemId,
                             bool isCreatedAuthoritative)
      : TargetItemId(targetItemId), OriginItemId(originItemId), IsCreatedAuthoritative(isCreatedAuthoritative) {}
  MoveStackableItemOperation(const core::UniqueId& originItemId, const Equipment& equipment,
                             bool isCreatedAuthoritative);

  core::UniqueId TargetItemId;            // for a stack or a container
  core::UniqueId OriginItemId;            // what moves
  core::UniqueId DestinationEquipmentId;  // for a loadout; the target is empty then
  // A server has started it: the client that gets it doesn't check it again.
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
