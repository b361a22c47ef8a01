#pragma once

#include "core/values/UniqueId.h"
#include "items/model/Cell.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

class IItemsContainer;

// Puts an item into a cell or module slot, and what was there to where the item came from: a character reloads with
// another magazine. In a battle, what finds no room there falls to the ground. Servers start it.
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
  // Where an item was, and where it is now. Both of no item when there was none.
  struct Way {
    ParentCache initial;
    ParentCache current;
  };

  bool Execute(ItemsOperationContext& context, bool isAuthority);

  Way _item;
  Way _itemAtDestination;
};

}  // namespace items
