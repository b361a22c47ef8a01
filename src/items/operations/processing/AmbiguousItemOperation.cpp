/*
 * Holds two possible operations for a choice and refuses to be run itself: executing, reverting
 * and the authority's execution all end in Refuse, which throws.
 */
#include "items/operations/processing/AmbiguousItemOperation.h"

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace items {

void AmbiguousItemOperation::Describe(engine::TypeBuilder<AmbiguousItemOperation>& t) {
  t.Base<AbstractItemOperation>();
}

bool AmbiguousItemOperation::ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  Refuse();
}

bool AmbiguousItemOperation::RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  Refuse();
}

ItemOperationPtr AmbiguousItemOperation::ExecuteAuthoritative(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  Refuse();
}

// Both operations must be set, because their type names are read for the message. As this never
// returns, the callers need no return value.
void AmbiguousItemOperation::Refuse() const {
  throw engine::InvalidOperation("This operation can not be executed because of ambiguous behavior (operationA=" +
                                 std::string(_operationA->GetType().Name()) +
                                 ";operationB=" + std::string(_operationB->GetType().Name()) + ")");
}

}  // namespace items
