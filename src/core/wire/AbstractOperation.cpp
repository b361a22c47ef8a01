/*
 * Checks the mark that lets clients send an operation.
 */
#include "core/wire/AbstractOperation.h"

#include "engine/types/TypeBuilder.h"

namespace core {

// Destructors of derived classes call this one, so it needs a body although it is pure virtual.
AbstractOperation::~AbstractOperation() = default;
void AbstractOperation::Describe(engine::TypeBuilder<AbstractOperation>&) {}

bool CanBeSentByClients(const AbstractOperation& operation) {
  return operation.GetType().HasOwnMark(kSentByClients);
}

}  // namespace core
