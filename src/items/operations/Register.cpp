#include "items/operations/Register.h"

#include "engine/types/TypeRegistry.h"
#include "items/operations/AddItemOperation.h"
#include "items/operations/ContinuousOperationMessages.h"
#include "items/operations/ItemOperationResponses.h"
#include "items/operations/RemoveFromParentOperation.h"

namespace items {

// One a line: each operation comes with a change of its own.
void RegisterOperations(engine::TypeRegistry& r) {
  r.Add<SuccessItemOperationResponse>();
  r.Add<FailedItemOperationResponse>();
  r.Add<SuccessfullyStartedContinuousItemOperationResponse>();
  r.Add<CancelContinuousItemOperationRequest>();
  r.Add<AddItemOperation>();
  r.Add<RemoveFromParentOperation>();
}

}  // namespace items
