#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/model/ItemStatusId.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

// Moves as many units as possible from one stack to another of the same kind. A source without units left is removed
// from the manager.
class StackItemsOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(StackItemsOperation)
  StackItemsOperation() = default;
  StackItemsOperation(const core::UniqueId& sourceItemId, const core::UniqueId& destinationItemId,
                      bool skipCanExecute = false)
      : SourceItemId(sourceItemId), DestinationItemId(destinationItemId), SkipCanExecute(skipCanExecute) {}

  core::UniqueId SourceItemId;
  core::UniqueId DestinationItemId;
  bool SkipCanExecute = false;  // the rules were checked before the operation was made

  static bool CanBeStacked(const Item& source, const Item& destination);
  // Puts money onto a stack in the stash. Null for other items, and when no stack has room.
  static std::shared_ptr<StackItemsOperation> JoinMoney(const Item& item, const IItemsContainer& stash);

  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  // The quantities of both stacks before the operation.
  struct Before {
    int32_t sourceQuantity = 0;
    int32_t destinationQuantity = 0;
    ItemStatusId destinationStatuses = ItemStatusId::None;
  };

  bool CanExecute(const ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool logError) const;
  bool Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority);
  void PublishTaken(ItemsOperationContext& context, const Equipment* prevOwner, int32_t quantity) const;

  std::optional<Before> _before;  // set during the execution
  std::optional<Utils::RemovedItem> _removedSource;
};

}  // namespace items
