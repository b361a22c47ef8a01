#pragma once

#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

// A response, which only clients can execute: reverting it or executing it on the authority throws.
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

// Whether the response is a refusal. Null, the response of some operations, counts as success.
bool IsRefusal(const AbstractItemOperation* response);

}  // namespace items
