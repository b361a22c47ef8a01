#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "items/sorting/ItemsContainerSorter.h"

namespace items {

class ItemsContainer;

// Arranges the items of a grid anew. Client and authority sort on their own; only a hash travels, by which the
// authority sees whether both came to the same.
class SortItemsContainerOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(SortItemsContainerOperation)
  SortItemsContainerOperation() = default;
  SortItemsContainerOperation(const core::UniqueId& itemsContainerId, const items::SortingData& sortingData)
      : ItemsContainerId(itemsContainerId), SortingData(sortingData) {}

  core::UniqueId ItemsContainerId;
  items::SortingData SortingData;
  std::optional<int32_t> CheckingSortingHashCode;  // of whoever sorted first

  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  // Null without a grid that may be sorted.
  ItemsContainer* Sort(const ItemsOperationContext& context, bool logError, ItemsContainerSorter::Result& sorted);
  bool Execute(ItemsOperationContext& context);

  std::optional<std::vector<ItemInContainerInfo>> _arrangementBefore;  // while it is executed
  std::vector<ItemPtr> _items;                                         // holds those in it
};

}  // namespace items
