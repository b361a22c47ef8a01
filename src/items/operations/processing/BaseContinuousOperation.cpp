/*
 * Runs an operation as a row of timed actions, in the same way on client and authority. After the
 * start, both update functions feed Tick, which adds up the time and lets DoActions call
 * ExecuteOneTime for each duration that has elapsed. The paths share the finished flag: ticks and
 * cancels look at it first, and the endings set it. FinishLocally does no more than that, so on
 * the client the items are released later, in OnFinishConfirmed, while the authority releases them
 * as soon as it finishes.
 */
#include "items/operations/processing/BaseContinuousOperation.h"

#include <utility>

#include "core/events/EventBus.h"
#include "core/time/DateTimeUtils.h"
#include "engine/types/TypeBuilder.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/model/BaseComponent.h"
#include "items/operations/processing/ContinuousOperationMessages.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

void BaseContinuousOperation::Describe(engine::TypeBuilder<BaseContinuousOperation>& t) {
  t.Base<AbstractContinuousItemOperation>();
  t.Field("BlockTillPreparationFinished", &BaseContinuousOperation::BlockTillPreparationFinished).Key(2);
}

bool BaseContinuousOperation::BeforeStartLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  // The operation starts again from zero if it was reverted while it ran.
  SetFinished(false);
  _currentActionTimePassed = _timePassed = 0;
  // Has to come before BeforeStart, which may choose another number with SetActionsToDo; a reset
  // after it would lose that number.
  _actionsToDoCount = 1;
  return BeforeStart(context, owner, false);
}

bool BaseContinuousOperation::UpdateLocally(float deltaTime, ItemsOperationContext& context,
                                            const core::ConnectionIdPtr& owner) {
  return Tick(deltaTime, context, owner, false);
}

bool BaseContinuousOperation::UpdatedAuthoritative(float deltaTime, ItemsOperationContext& context,
                                                   const core::ConnectionIdPtr& sender) {
  return Tick(deltaTime, context, sender, true);
}

bool BaseContinuousOperation::Tick(float deltaTime, ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                   bool isAuthority) {
  // A finished operation does no further action, however often it is updated.
  if (IsFinished()) return true;
  // Returns before any time is added, so waiting for the preparation doesn't shorten the first
  // action.
  if (BlockTillPreparationFinished && !context.HasStartedContinuousOperation(player, OperationId)) return false;
  // Once the start has been seen, later ticks no longer ask for it.
  BlockTillPreparationFinished = false;
  _currentActionTimePassed += deltaTime;
  _timePassed += deltaTime;
  SetFinished(DoActions(context, player, isAuthority));
  return IsFinished();
}

bool BaseContinuousOperation::DoActions(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                        bool isAuthority) {
  // Asked once per tick, so all actions done in this tick use the same duration.
  const std::optional<float> duration = GetActionDuration(context, player);
  if (!duration) return true;
  // A long tick can do several actions, and the rest of the time counts for the next one. With a
  // duration of 0.5, 3 actions left and 1.2 passed, two actions run, 0.2 remains and one action is
  // left. A duration of 0 runs all remaining actions in one tick.
  while (_currentActionTimePassed >= *duration) {
    // An action that returns false isn't counted as done: ActionsToDoCount still includes it.
    if (!ExecuteOneTime(context, player, isAuthority)) return true;
    _currentActionTimePassed -= *duration;
    if (--_actionsToDoCount < 1) return true;
  }
  return false;
}

bool BaseContinuousOperation::FinishLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  SetFinished();
  return true;
}

ItemOperationPtr BaseContinuousOperation::FinishAuthoritative(ItemsOperationContext& context,
                                                              const core::ConnectionIdPtr& sender) {
  SetFinished();
  // The marks are removed first, so CreateFinishConfirmation sees the items already released.
  ReleaseItems(context);
  const ItemOperationPtr confirmation = CreateFinishConfirmation(context, sender);
  // The client needs the number to match the result with its operation. An override of
  // CreateFinishConfirmation must not return null, because the result is written to here.
  confirmation->OperationId = OperationId;
  PublishFinished(context, sender);
  return confirmation;
}

// Ends like FinishAuthoritative, but creates no confirmation, so there is no result to send.
void BaseContinuousOperation::Abandon(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) {
  SetFinished();
  ReleaseItems(context);
  PublishFinished(context, sender);
}

bool BaseContinuousOperation::OnFinishConfirmed(ItemsOperationContext& context,
                                                const AbstractFinishConfirmation& confirmation,
                                                const core::ConnectionIdPtr& owner) {
  // The result is applied while the items are still marked. If that fails, the marks are removed
  // and the end is published all the same; the caller learns of the failure from the return value.
  const bool isApplied = ApplyFinishConfirmation(context, confirmation, owner);
  ReleaseItems(context);
  PublishFinished(context, owner);
  return isApplied;
}

ItemOperationPtr BaseContinuousOperation::CancelLocally(ItemsOperationContext& context,
                                                        const core::ConnectionIdPtr& owner) {
  // Null means that there is nothing to cancel: the operation has already finished, or an override
  // of FinishLocally has refused.
  if (IsFinished() || !FinishLocally(context, owner)) return nullptr;
  return CancelContinuousItemOperationRequest::Create(OperationId);
}

ItemOperationPtr BaseContinuousOperation::CancelAuthoritative(ItemsOperationContext& context,
                                                              const AbstractItemOperation& request,
                                                              const core::ConnectionIdPtr& sender) {
  // A request of another type is refused and leaves the operation running.
  if (IsFinished() || !engine::As<CancelContinuousItemOperationRequest>(&request)) return Failed();
  // A cancel ends like a normal finish, so the client gets the same kind of confirmation.
  return FinishAuthoritative(context, sender);
}

ContinuousOperationDto BaseContinuousOperation::CreateMark(float actionDuration, bool canBeStopped,
                                                           const core::UniqueId& mainItemId) const {
  ContinuousOperationDto mark;
  mark.OperationId = OperationId;
  mark.CanBeStopped = canBeStopped;
  // Uses the count of this moment, so SetActionsToDo has to be called before. Four actions of 1.5
  // give 6.
  mark.OperationDuration = actionDuration * static_cast<float>(_actionsToDoCount);
  mark.ActionDuration = actionDuration;
  mark.ActionsCount = _actionsToDoCount;
  mark.StartDateTime = core::DateTimeUtils::UtcNow();
  mark.MainItemId = mainItemId;
  return mark;
}

// Times, count and main item are taken from the mark, so the event agrees with what the items
// carry.
void BaseContinuousOperation::PublishStarted(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                             const ContinuousOperationDto& mark, InteractionId interactionId,
                                             const core::UniqueId& itemId, const core::UniqueId& destinationItemId,
                                             int32_t interactionAnimationParam) const {
  ContinuousOperationStartedEventArgs eventArgs;
  eventArgs.ConnectionId = player;
  eventArgs.OperationId = mark.OperationId;
  eventArgs.CanBeStopped = mark.CanBeStopped;
  eventArgs.InteractionId = interactionId;
  eventArgs.InteractionAnimationParam1 = interactionAnimationParam;
  eventArgs.ItemId = itemId;
  eventArgs.DestinationItemId = destinationItemId;
  eventArgs.MainItemId = mark.MainItemId;
  eventArgs.ActionDuration = mark.ActionDuration;
  eventArgs.ActionsCount = mark.ActionsCount;
  eventArgs.OperationDuration = mark.OperationDuration;
  eventArgs.StartDateTime = mark.StartDateTime;
  context.EventPublisher().Publish(std::move(eventArgs));
}

void BaseContinuousOperation::PublishFinished(ItemsOperationContext& context,
                                              const core::ConnectionIdPtr& player) const {
  ContinuousOperationFinishedEventArgs eventArgs;
  eventArgs.ConnectionId = player;
  eventArgs.OperationId = OperationId;
  // Reports the error as it is now, so it has to be set before the operation ends.
  eventArgs.ErrorCode = ErrorCode;
  context.EventPublisher().Publish(std::move(eventArgs));
}

}  // namespace items
