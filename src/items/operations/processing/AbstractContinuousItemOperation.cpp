/*
 * Registers the common base of timed operations, which adds no fields, and builds the response
 * that tells the client by OperationId that its operation has begun.
 */
#include "items/operations/processing/AbstractContinuousItemOperation.h"

#include "engine/types/TypeBuilder.h"
#include "items/operations/processing/ContinuousOperationMessages.h"

namespace items {

void AbstractContinuousItemOperation::Describe(engine::TypeBuilder<AbstractContinuousItemOperation>& t) {
  t.Base<AbstractItemOperation>();
}

ItemOperationPtr AbstractContinuousItemOperation::Started() const {
  return SuccessfullyStartedContinuousItemOperationResponse::Create(OperationId);
}

}  // namespace items
