/*
 * Executes a list of child operations as one, on client or server. Both sides go through
 * ExecuteAll, which collects the children anew, executes them in order and, when one fails,
 * reverts those before it. The children stay in the list after a success, because OnConfirmation
 * and RevertLocally work on them later.
 */
#include "items/operations/processing/CompositeOperation.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("CompositeOperation");

void CompositeOperation::Describe(engine::TypeBuilder<CompositeOperation>& t) {
  t.Base<AbstractItemOperation>();
}

bool CompositeOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  return ExecuteAll(context, owner, [](AbstractItemOperation& operation, ItemsOperationContext& c, const auto& player) {
    return operation.ExecuteLocally(c, player);
  });
}

ItemOperationPtr CompositeOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                          const core::ConnectionIdPtr& sender) {
  // The children's own responses are only checked for a refusal and then dropped; the client gets
  // one response for the whole operation.
  return Respond(
      ExecuteAll(context, sender, [](AbstractItemOperation& operation, ItemsOperationContext& c, const auto& player) {
        return !IsRefusal(operation.ExecuteAuthoritative(c, player).get());
      }));
}

void CompositeOperation::OnConfirmation(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  if (!_operations) return;
  for (const ItemOperationPtr& operation : *_operations) operation->OnConfirmation(context, owner);
}

bool CompositeOperation::ExecuteAll(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                    Execution execute) {
  if (_operations) _operations->clear();  // steps of an earlier attempt that has failed
  if (!CollectOperations(context, player)) {
    OnFail(context, player);
    return false;
  }
  const size_t count = _operations ? _operations->size() : 0;
  for (size_t i = 0; i < count; ++i) {
    if (execute(*(*_operations)[i], context, player)) continue;
    // Takes over the child's error, then reverts the earlier children, last one first. If child 2
    // fails, children 1 and 0 are reverted; child 2 itself isn't, so a failing child must leave
    // nothing changed. The rollback goes on even if one child can't be reverted. It uses
    // RevertLocally on the server too.
    SetErrorInfo((*_operations)[i]->GetErrorInfo());
    while (i-- > 0) RevertChild(*(*_operations)[i], context, player);
    OnFail(context, player);
    return false;
  }
  OnSuccess(context, player);
  return true;
}

bool CompositeOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  if (!_operations) return true;
  // Goes backwards, because a later child may build on what an earlier one has changed.
  for (size_t i = _operations->size(); i-- > 0;)
    if (!RevertChild(*(*_operations)[i], context, owner)) return false;
  _operations->clear();
  return true;
}

bool CompositeOperation::RevertChild(AbstractItemOperation& operation, ItemsOperationContext& context,
                                     const core::ConnectionIdPtr& player) {
  if (operation.RevertLocally(context, player)) return true;
  // The callers see only true or false, so the log is where the type of the child is named.
  kLog.Error("Can't revert {0}", operation.GetType().Name());
  return false;
}

bool CompositeOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  if (!CollectOperations(context, owner)) return false;
  if (!_operations) return true;
  // Nothing is executed between the questions, so each child is judged by the items as they are
  // now, without the effects of the children before it.
  for (const ItemOperationPtr& operation : *_operations)
    if (!operation->CanExecute(context, owner)) return false;
  return true;
}

}  // namespace items
