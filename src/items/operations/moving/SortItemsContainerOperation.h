#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "items/sorting/ItemsContainerSorter.h"

namespace items {

class ItemsContainer;

// Sorts the items of a grid. Client and server sort independently; the client only sends a hash of its result, with
// which the server checks that both results are the same.
class SortItemsContainerOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(SortItemsContainerOperation)
  SortItemsContainerOperation() = default;
  SortItemsContainerOperation(const core::UniqueId& itemsContainerId, const items::SortingData& sortingData)
      : ItemsContainerId(itemsContainerId), SortingData(sortingData) {}

  core::UniqueId ItemsContainerId;
  items::SortingData SortingData;
  std::optional<int32_t> CheckingSortingHashCode;  // the result of the first sorting

  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  // Null for an item without a grid, and for a grid that can't be sorted.
  ItemsContainer* Sort(const ItemsOperationContext& context, bool logError, ItemsContainerSorter::Result& sorted);
  bool Execute(ItemsOperationContext& context);

  std::optional<std::vector<ItemInContainerInfo>> _arrangementBefore;  // set during the execution
  std::vector<ItemPtr> _items;                                         // owns the items of _arrangementBefore
};

}  // namespace items
