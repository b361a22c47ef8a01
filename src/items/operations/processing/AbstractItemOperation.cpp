/*
 * Gives all item operations their two sent fields, their error state, the usual responses and the
 * checks on the order of calls. A response copies the OperationId of its operation, which lets the
 * client match it to the request.
 */
#include "items/operations/processing/AbstractItemOperation.h"

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {

void AbstractItemOperation::Describe(engine::TypeBuilder<AbstractItemOperation>& t) {
  t.Base<core::AbstractOperation>();
  t.Field("OperationId", &AbstractItemOperation::OperationId).Key(0);
  t.Field("ErrorCode", &AbstractItemOperation::ErrorCode).Key(1);
}

void AbstractItemOperation::SetErrorInfo(const ErrorInfo& errorInfo) {
  ErrorCode = errorInfo.ErrorCode;
  ErrorMessage = errorInfo.ErrorMessage;
}

std::string AbstractItemOperation::ToString() const {
  return std::string(GetType().Name()) + " Id: " + std::to_string(OperationId);
}

// The flag is kept by the derived class. A second execution would overwrite the data stored for
// undoing the first.
void AbstractItemOperation::CheckNotExecuted(bool isExecuted) {
  if (isExecuted) throw engine::InvalidOperation("Double local execution is forbidden. Call RevertLocally first.");
}

void AbstractItemOperation::CheckExecuted(bool isExecuted) {
  if (!isExecuted) throw engine::InvalidOperation("Can't revert not executed operation. Call ExecuteLocally first.");
}

ItemOperationPtr AbstractItemOperation::Succeeded() const {
  return SuccessItemOperationResponse::Create(OperationId);
}

// Hands on ErrorCode as it is now, so a rule has to set it before this call.
ItemOperationPtr AbstractItemOperation::Failed() const {
  return FailedItemOperationResponse::Create(OperationId, ErrorCode);
}

}  // namespace items
