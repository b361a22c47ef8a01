/*
 * Turns the callback of Execute into a task; the callback holds its own copy of the source, so it
 * may run later.
 */
#include "items/operations/processing/IItemsOperationProcessor.h"

#include "engine/tasks/Task.h"

namespace items {

engine::Task<IItemsOperationProcessor::OperationResult> IItemsOperationProcessor::ExecuteAsync(
    const ItemOperationPtr& operation) {
  engine::TaskSource<OperationResult> done;
  Execute(operation, [done](const OperationResult& result) mutable { done.Set(result); });
  return done.GetTask();
}

}  // namespace items
