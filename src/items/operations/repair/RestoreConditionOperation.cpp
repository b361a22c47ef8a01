/*
 * Repairs an item in a single step by handing both ids to _restoring. ExecuteLocally can be taken
 * back with RevertLocally, while ExecuteAuthoritative does the same work and turns its success
 * into a response. CanExecute runs the matching check on the same two items.
 */
#include "items/operations/repair/RestoreConditionOperation.h"

#include "engine/types/TypeBuilder.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/SanitizeClientRequest.h"

namespace items {

void RestoreConditionOperation::Describe(engine::TypeBuilder<RestoreConditionOperation>& t) {
  // Marked kNotInBattles, unlike RestoreConditionContinuousOperation, which does the same repair
  // over time.
  t.TypeId("RestoreConditionOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients).Mark(kNotInBattles);
  ConcurrentItemOperationAttribute<AddItemOperation>::AddTo(t);
  UseItemOperationAttribute::AddTo(t);
  t.Field("RepairKitId", &RestoreConditionOperation::RepairKitId).Key(3);
  t.Field("TargetItemId", &RestoreConditionOperation::TargetItemId).Key(4);
}

bool RestoreConditionOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  // The result is stored as the operation's error, so a refusal carries its reason.
  SetErrorInfo(ConditionRestoring::Check(context, TargetItemId, RepairKitId));
  return ErrorCode == ErrorCodes::None;
}

bool RestoreConditionOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  return _restoring.Execute(context, TargetItemId, RepairKitId);
}

bool RestoreConditionOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  // Revert gets no ids and relies on what _restoring kept from ExecuteLocally.
  _restoring.Revert(context);
  return true;
}

ItemOperationPtr RestoreConditionOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                 const core::ConnectionIdPtr&) {
  return Respond(_restoring.Execute(context, TargetItemId, RepairKitId));
}

}  // namespace items
