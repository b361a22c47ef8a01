/*
 * Runs a repair that takes time: BeforeStart checks and marks both items, ExecuteOneTime does the
 * restoring, and finishing or reverting clears the marks. CreateFinishConfirmation packs the
 * outcome into a message, and ApplyFinishConfirmation brings the receiver's items in line with it.
 * Revert and BringKitBack are given no ids, so they depend on what _restoring kept from Execute
 * and have to be called on the same operation object.
 */
#include "items/operations/repair/RestoreConditionContinuousOperation.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/RepairComponents.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/model/BaseComponent.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("RestoreConditionContinuousOperation");

void RestoreConditionContinuousOperation::Describe(engine::TypeBuilder<RestoreConditionContinuousOperation>& t) {
  t.TypeId("RestoreConditionContinuousOperation").Base<BaseContinuousOperation>().Mark(core::kSentByClients);
  ConcurrentItemOperationAttribute<AddItemOperation>::AddTo(t);
  UseItemOperationAttribute::AddTo(t);
  t.Field("RepairKitId", &RestoreConditionContinuousOperation::RepairKitId).Key(3);
  t.Field("TargetItemId", &RestoreConditionContinuousOperation::TargetItemId).Key(4);
}

void RestoreConditionContinuousOperation::FinishConfirmation::Describe(engine::TypeBuilder<FinishConfirmation>& t) {
  t.TypeId("FinishConfirmation").Base<AbstractFinishConfirmation>();  // other ids name their operation
  t.Field("RemovedItemsId", &FinishConfirmation::RemovedItemsId).Key(2);
  t.Field("ChangedItemsDto", &FinishConfirmation::ChangedItemsDto).Key(3);
}

bool RestoreConditionContinuousOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  // Keeps the result of the check as the operation's error, so a refusal carries its reason.
  SetErrorInfo(ConditionRestoring::Check(context, TargetItemId, RepairKitId));
  return ErrorCode == ErrorCodes::None;
}

// --- Starting the repair

bool RestoreConditionContinuousOperation::BeforeStart(ItemsOperationContext& context,
                                                      const core::ConnectionIdPtr& player, bool) {
  // Checked again just before marking, as the items may have changed since CanExecute. Returning
  // here leaves both items unmarked and publishes nothing.
  if (ConditionRestoring::Check(context, TargetItemId, RepairKitId) != ErrorCodes::None) return false;
  const float duration = GetActionDuration(context, player).value_or(0);
  const ContinuousOperationDto mark = CreateMark(duration, true, TargetItemId);
  // Marked before the start is published, so that a subscriber called at once already finds both
  // items locked.
  MarkItems(context, mark);
  PublishStarted(context, player, mark, InteractionId::RepairItem, core::UniqueId::Empty);
  return true;
}

void RestoreConditionContinuousOperation::MarkItems(ItemsOperationContext& context,
                                                    const std::optional<ContinuousOperationDto>& mark) const {
  // The items are looked up by id on each call, so no pointers have to stay valid between start
  // and finish.
  for (const core::UniqueId& id : {TargetItemId, RepairKitId})
    Utils::MarkItemAsParticipatingInContinuousOperation(context, context.FindItem(id), mark);
}

// --- Repairing

std::optional<float> RestoreConditionContinuousOperation::GetActionDuration(ItemsOperationContext& context,
                                                                            const core::ConnectionIdPtr&) {
  // A missing kit, or one without the component, gives no value rather than 0. BeforeStart turns
  // that into a duration of 0 for the mark.
  const Item* repairKit = context.FindItem(RepairKitId);
  const auto* kit = repairKit ? repairKit->GetComponent<ConditionRestoreKitComponent>() : nullptr;
  return kit ? std::optional(kit->RestoreDuration()) : std::nullopt;
}

bool RestoreConditionContinuousOperation::ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr&,
                                                         bool) {
  return _restoring.Execute(context, TargetItemId, RepairKitId);
}

// --- Finishing the repair

bool RestoreConditionContinuousOperation::FinishLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  SetFinished();
  ReleaseItems(context);
  return true;
}

void RestoreConditionContinuousOperation::ReleaseItems(ItemsOperationContext& context) {
  // Passing no mark clears the one set by BeforeStart.
  MarkItems(context, std::nullopt);
}

ItemOperationPtr RestoreConditionContinuousOperation::CreateFinishConfirmation(ItemsOperationContext& context,
                                                                               const core::ConnectionIdPtr& sender) {
  if (Equipment* equipment = context.FindOwner(TargetItemId)) equipment->ReworkMeUpdateEquipmentVersion();
  auto confirmation = std::make_shared<FinishConfirmation>();
  // A used up kit is named by its id alone. The loop below describes the items that can still be
  // found, with the condition they have after the repair.
  if (_restoring.IsKitUsedUp()) confirmation->RemovedItemsId.push_back(RepairKitId);
  const IItemStatusProvider* statuses = context.GetItemStatusProvider(sender);
  for (const core::UniqueId& id : {TargetItemId, RepairKitId})
    if (const Item* item = context.FindItem(id))
      confirmation->ChangedItemsDto.push_back(ItemFactory::CreateDtoFrom(*item, statuses));
  return confirmation;
}

bool RestoreConditionContinuousOperation::ApplyFinishConfirmation(ItemsOperationContext& context,
                                                                  const AbstractFinishConfirmation& confirmation,
                                                                  const core::ConnectionIdPtr&) {
  const auto* result = engine::As<FinishConfirmation>(&confirmation);
  // A confirmation of another type has no item changes to apply, which counts as success.
  if (!result) return true;
  // A kit that the result doesn't list as removed has to be in place before the loop over
  // ChangedItemsDto looks it up. The empty result of a cancelled repair takes this way too.
  if (std::ranges::find(result->RemovedItemsId, RepairKitId) == result->RemovedItemsId.end())
    _restoring.BringKitBack(context);
  for (const core::UniqueId& id : result->RemovedItemsId)
    if (Item* item = context.FindItem(id)) Utils::RemoveItemFromStorageAndPublishEvent(*item, context);
  for (const ItemDto& dto : result->ChangedItemsDto) {
    if (Item* item = context.FindItem(dto.Id)) {
      ConditionRestoring::ApplyWear(*item, dto);
    } else {
      // A missing item is logged and skipped, so the remaining dtos are still applied.
      kLog.Error("Can't find changed item {ItemId}", dto.Id);
    }
  }
  // Published in a loop of its own, after all wear is applied, so a subscriber to the first change
  // doesn't see the second item in its old condition.
  for (const ItemDto& dto : result->ChangedItemsDto) Utils::PublishContainerChanged(context, dto.Id);
  return true;
}

bool RestoreConditionContinuousOperation::RevertLocally(ItemsOperationContext& context,
                                                        const core::ConnectionIdPtr& owner) {
  SetFinished();
  // Undone before the marks are cleared and the end is published, so subscribers find the earlier
  // state.
  _restoring.Revert(context);
  ReleaseItems(context);
  PublishFinished(context, owner);
  return true;
}

}  // namespace items
