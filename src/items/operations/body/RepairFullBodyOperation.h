#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {

// Between raids: repairs the whole body at once for money, as far as the money goes. The client only checks whether
// there is something to repair.
class RepairFullBodyOperationRequest final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(RepairFullBodyOperationRequest)
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
};

class RepairFullBodyOperationResponse final : public AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(RepairFullBodyOperationResponse)
  std::vector<ItemDto> ChangedBodyPartItems;
  // Of the money
  std::vector<core::UniqueId> DeletedItemIds;
  std::vector<ItemDto> ChangedItems;

  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace items
