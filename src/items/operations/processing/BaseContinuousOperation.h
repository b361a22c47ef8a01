#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/operations/processing/AbstractContinuousItemOperation.h"

namespace items {

struct ContinuousOperationDto;
enum class InteractionId : int32_t;

// A continuous operation of equal steps, called actions, such as loading single cartridges or repeated repairs.
class BaseContinuousOperation : public AbstractContinuousItemOperation {
 public:
  ENGINE_TYPE(BaseContinuousOperation)

  // True if the time starts only when the player's character has begun the animation.
  bool BlockTillPreparationFinished = false;

  float TimePassed() const { return _timePassed; }
  int32_t ActionsToDoCount() const { return _actionsToDoCount; }  // the actions that are left
  std::optional<float> GetCurrentActionDuration(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) {
    return GetActionDuration(context, sender);
  }

  bool BeforeStartLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr BeforeStartAuthoritative(ItemsOperationContext& context,
                                            const core::ConnectionIdPtr& sender) override {
    return BeforeStart(context, sender, true) ? Started() : Failed();
  }
  bool UpdateLocally(float deltaTime, ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool UpdatedAuthoritative(float deltaTime, ItemsOperationContext& context,
                            const core::ConnectionIdPtr& sender) override;
  bool FinishLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr FinishAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) final;
  void Abandon(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) final;
  bool OnFinishConfirmed(ItemsOperationContext& context, const AbstractFinishConfirmation& confirmation,
                         const core::ConnectionIdPtr& owner) final;
  ItemOperationPtr CancelLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr CancelAuthoritative(ItemsOperationContext& context, const AbstractItemOperation& request,
                                       const core::ConnectionIdPtr& sender) override;

 protected:
  void SetActionsToDo(int32_t count) { _actionsToDoCount = count; }

  // The mark for the items that take part, for the whole time of all remaining actions.
  ContinuousOperationDto CreateMark(float actionDuration, bool canBeStopped, const core::UniqueId& mainItemId) const;
  // Call it at the start: characters and screens then show the operation until PublishFinished.
  void PublishStarted(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                      const ContinuousOperationDto& mark, InteractionId interactionId, const core::UniqueId& itemId,
                      const core::UniqueId& destinationItemId = core::UniqueId::Empty,
                      int32_t interactionAnimationParam = 0) const;
  // Ends what PublishStarted has begun. The base calls it at the end; call it only in RevertLocally.
  void PublishFinished(ItemsOperationContext& context, const core::ConnectionIdPtr& player) const;

  // Checks the rules, marks the items, and publishes the start; false when the operation can't start. BeforeStart,
  // GetActionDuration, ExecuteOneTime and ReleaseItems are called on client and server.
  virtual bool BeforeStart(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) = 0;
  // The duration of one action, asked in every tick. Returning nothing ends the operation.
  virtual std::optional<float> GetActionDuration(ItemsOperationContext& context,
                                                 const core::ConnectionIdPtr& sender) = 0;
  // Does one action after its duration. False ends the operation.
  virtual bool ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                              bool isAuthority) = 0;
  // Removes the marks of the items.
  virtual void ReleaseItems(ItemsOperationContext& /*context*/) {}
  // Called on the authority at the end. Returns the result for the client.
  virtual ItemOperationPtr CreateFinishConfirmation(ItemsOperationContext& /*context*/,
                                                    const core::ConnectionIdPtr& /*sender*/) {
    return Succeeded();
  }
  // Called on the client: applies the authority's result. False when that fails.
  virtual bool ApplyFinishConfirmation(ItemsOperationContext& /*context*/,
                                       const AbstractFinishConfirmation& /*confirmation*/,
                                       const core::ConnectionIdPtr& /*owner*/) {
    return true;
  }

 private:
  bool Tick(float deltaTime, ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority);
  // Does all actions whose time has come; true after the last action.
  bool DoActions(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority);

  float _currentActionTimePassed = 0;
  float _timePassed = 0;
  int32_t _actionsToDoCount = 1;
};

}  // namespace items
