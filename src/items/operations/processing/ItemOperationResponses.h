#pragma once

#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

// A response that can only be executed on the client: the other two throw.
class AbstractItemOperationResponse : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AbstractItemOperationResponse)
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
};

class SuccessItemOperationResponse final : public AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(SuccessItemOperationResponse)
  static ItemOperationPtr Create(int32_t operationId);
  bool ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
};

class FailedItemOperationResponse final : public AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(FailedItemOperationResponse)
  static ItemOperationPtr Create(int32_t operationId, ErrorCodes error = ErrorCodes::None);
  bool ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
};

// Null, which some operations answer, is a success.
bool IsRefusal(const AbstractItemOperation* response);

}  // namespace items
