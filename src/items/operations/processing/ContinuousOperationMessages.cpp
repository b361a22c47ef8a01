/*
 * Implements the messages that start, cancel and finish continuous operations. They carry an
 * operation's number and do no work of their own: the running operation handles them, and the
 * steps that make no sense for a message throw.
 */
#include "items/operations/processing/ContinuousOperationMessages.h"

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace items {

namespace {

// The number is that of the operation which the message is about, not a new one for the message
// itself.
template <class T>
ItemOperationPtr CreateWithId(int32_t operationId) {
  auto operation = std::make_shared<T>();
  operation->OperationId = operationId;
  return operation;
}

// Being noreturn, it lets the functions below end without a return statement although they have a
// result type. The type name in the error tells which message was misused.
[[noreturn]] void RefuseStep(const AbstractItemOperation& operation) {
  throw engine::InvalidOperation(std::string(operation.GetType().Name()) + " can only be executed on the client");
}

}  // namespace

void SuccessfullyStartedContinuousItemOperationResponse::Describe(
    engine::TypeBuilder<SuccessfullyStartedContinuousItemOperationResponse>& t) {
  t.TypeId("SuccessfullyStartedContinuousItemOperationResponse").Base<AbstractItemOperation>().Layout(2);
}

ItemOperationPtr SuccessfullyStartedContinuousItemOperationResponse::Create(int32_t operationId) {
  return CreateWithId<SuccessfullyStartedContinuousItemOperationResponse>(operationId);
}

// ExecuteLocally changes nothing for this message, so there is nothing that could be reverted.
bool SuccessfullyStartedContinuousItemOperationResponse::RevertLocally(ItemsOperationContext&,
                                                                       const core::ConnectionIdPtr&) {
  RefuseStep(*this);
}

ItemOperationPtr SuccessfullyStartedContinuousItemOperationResponse::ExecuteAuthoritative(
    ItemsOperationContext&, const core::ConnectionIdPtr&) {
  RefuseStep(*this);
}

void CancelContinuousItemOperationRequest::Describe(engine::TypeBuilder<CancelContinuousItemOperationRequest>& t) {
  t.TypeId("CancelContinuousItemOperationRequest").Base<AbstractItemOperation>().Layout(2);
  // Of the types described here only this one has the mark, because CancelLocally creates it on
  // the client; the start response and the confirmations come from the authority.
  t.Mark(core::kSentByClients);
}

ItemOperationPtr CancelContinuousItemOperationRequest::Create(int32_t operationId) {
  return CreateWithId<CancelContinuousItemOperationRequest>(operationId);
}

bool CancelContinuousItemOperationRequest::RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  RefuseStep(*this);
}

// The authority must pass this request to CancelAuthoritative of the running operation instead of
// executing it.
ItemOperationPtr CancelContinuousItemOperationRequest::ExecuteAuthoritative(ItemsOperationContext&,
                                                                            const core::ConnectionIdPtr&) {
  RefuseStep(*this);
}

void AbstractFinishConfirmation::Describe(engine::TypeBuilder<AbstractFinishConfirmation>& t) {
  t.Base<AbstractItemOperation>();
}

// A pure virtual destructor still needs a body, because the destructors of derived classes call
// it. It keeps the class abstract although its other functions are defined.
AbstractFinishConfirmation::~AbstractFinishConfirmation() = default;

// This and the two functions below are final, so a nested FinishConfirmation can't give them a
// meaning; its effect belongs in ApplyFinishConfirmation.
bool AbstractFinishConfirmation::ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  throw engine::NotImplemented();
}

bool AbstractFinishConfirmation::RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  throw engine::NotImplemented();
}

ItemOperationPtr AbstractFinishConfirmation::ExecuteAuthoritative(ItemsOperationContext&,
                                                                  const core::ConnectionIdPtr&) {
  throw engine::NotImplemented();
}

}  // namespace items
