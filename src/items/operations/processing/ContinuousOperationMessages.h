#pragma once

#include "items/operations/processing/AbstractItemOperation.h"

// Messages about continuous operations between client and authority. All of them have the operation's number.
namespace items {

// The authority has started the operation.
class SuccessfullyStartedContinuousItemOperationResponse final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(SuccessfullyStartedContinuousItemOperationResponse)
  static ItemOperationPtr Create(int32_t operationId);
  bool ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  // Both functions throw.
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
};

// The client asks the authority to end the operation now.
class CancelContinuousItemOperationRequest final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(CancelContinuousItemOperationRequest)
  static ItemOperationPtr Create(int32_t operationId);
  bool ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  // Both functions throw.
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
};

// The base of the results of continuous operations: each operation has its own nested FinishConfirmation. It is only
// passed to OnFinishConfirmed; executing it throws.
class AbstractFinishConfirmation : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AbstractFinishConfirmation)
  ~AbstractFinishConfirmation() override = 0;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) final;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) final;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) final;
};

}  // namespace items
