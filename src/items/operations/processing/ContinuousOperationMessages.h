#pragma once

#include "items/operations/processing/AbstractItemOperation.h"

// What client and authority tell each other about an operation that takes its time. All carry its number.
namespace items {

// The authority has begun, too.
class SuccessfullyStartedContinuousItemOperationResponse final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(SuccessfullyStartedContinuousItemOperationResponse)
  static ItemOperationPtr Create(int32_t operationId);
  bool ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  // These two throw.
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
};

// The client wants it to end now.
class CancelContinuousItemOperationRequest final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(CancelContinuousItemOperationRequest)
  static ItemOperationPtr Create(int32_t operationId);
  bool ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  // These two throw.
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
};

// The base of the results: each operation has its own nested FinishConfirmation with what has come out. It is only
// handed to OnFinishConfirmed; all steps throw.
class AbstractFinishConfirmation : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AbstractFinishConfirmation)
  ~AbstractFinishConfirmation() override = 0;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) final;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) final;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) final;
};

}  // namespace items
