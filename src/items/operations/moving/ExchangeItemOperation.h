#pragma once

#include "core/values/UniqueId.h"
#include "items/model/Cell.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

class IItemsContainer;

// Puts an item into a cell or module slot, and the previous item there to the first item's old place: a character
// changes the magazine. In a battle, an item without room there falls to the ground. Only servers start the operation.
class ExchangeItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(ExchangeItemOperation)
  ExchangeItemOperation() = default;
  ExchangeItemOperation(const Item& item, const IItemsContainer& itemsContainer, Cell position);

  core::UniqueId ItemId;
  core::UniqueId DestinationContainerId;
  Cell Position;

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  // The old and the new place of an item. Both are empty without an item.
  struct Way {
    ParentCache initial;
    ParentCache current;
  };

  bool Execute(ItemsOperationContext& context, bool isAuthority);

  Way _item;
  Way _itemAtDestination;
};

}  // namespace items
