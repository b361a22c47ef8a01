#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {

// Repairs the whole body between raids for money, without taking time, as far as the money suffices. The client only
// checks whether any body part needs repair.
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
  // The stacks of money that the payment has changed:
  std::vector<core::UniqueId> DeletedItemIds;
  std::vector<ItemDto> ChangedItems;

  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace items
