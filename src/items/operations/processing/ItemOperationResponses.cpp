/*
 * Builds the two general responses, success and failure, and keeps responses from being used as
 * requests. A response takes the number of the operation that it answers, and is then executed
 * only locally. Both general responses change nothing when executed; what counts is their class,
 * which IsRefusal checks.
 */
#include "items/operations/processing/ItemOperationResponses.h"

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace items {

void AbstractItemOperationResponse::Describe(engine::TypeBuilder<AbstractItemOperationResponse>& t) {
  t.Base<AbstractItemOperation>();
}

// A response is what settles an operation, so there is no later answer that could undo it.
bool AbstractItemOperationResponse::RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  throw engine::InvalidOperation("Response shouldn't be reverted (Type=" + std::string(GetType().Name()) + ")");
}

ItemOperationPtr AbstractItemOperationResponse::ExecuteAuthoritative(ItemsOperationContext&,
                                                                     const core::ConnectionIdPtr&) {
  throw engine::InvalidOperation("Response shouldn't be executed on the server (Type=" + std::string(GetType().Name()) +
                                 ")");
}

void SuccessItemOperationResponse::Describe(engine::TypeBuilder<SuccessItemOperationResponse>& t) {
  t.TypeId("SuccessItemOperationResponse").Base<AbstractItemOperationResponse>().Layout(2);
}

ItemOperationPtr SuccessItemOperationResponse::Create(int32_t operationId) {
  auto response = std::make_shared<SuccessItemOperationResponse>();
  response->OperationId = operationId;
  return response;
}

void FailedItemOperationResponse::Describe(engine::TypeBuilder<FailedItemOperationResponse>& t) {
  t.TypeId("FailedItemOperationResponse").Base<AbstractItemOperationResponse>().Layout(2);
}

// The error may be left out; the response is still a refusal then.
ItemOperationPtr FailedItemOperationResponse::Create(int32_t operationId, ErrorCodes error) {
  auto response = std::make_shared<FailedItemOperationResponse>();
  response->OperationId = operationId;
  response->ErrorCode = error;
  return response;
}

// Any other class counts as success, including a response class of a particular operation.
bool IsRefusal(const AbstractItemOperation* response) {
  return engine::As<FailedItemOperationResponse>(response) != nullptr;
}

}  // namespace items
