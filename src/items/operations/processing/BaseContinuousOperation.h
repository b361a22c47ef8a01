#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/operations/processing/AbstractContinuousItemOperation.h"

namespace items {

struct ContinuousOperationDto;
enum class InteractionId : int32_t;

// A continuous operation of equal steps, called actions: one cartridge after the other, one repair after the other.
class BaseContinuousOperation : public AbstractContinuousItemOperation {
 public:
  ENGINE_TYPE(BaseContinuousOperation)

  // The time begins to run when the player's character has begun with it.
  bool BlockTillPreparationFinished = false;

  float TimePassed() const { return _timePassed; }
  int32_t ActionsToDoCount() const { return _actionsToDoCount; }  // those left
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

  // The mark for the items that take part, from now on and for all actions that are to be done.
  ContinuousOperationDto CreateMark(float actionDuration, bool canBeStopped, const core::UniqueId& mainItemId) const;
  // Characters and screens show it from here...
  void PublishStarted(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                      const ContinuousOperationDto& mark, InteractionId interactionId, const core::UniqueId& itemId,
                      const core::UniqueId& destinationItemId = core::UniqueId::Empty,
                      int32_t interactionAnimationParam = 0) const;
  // ...to here. Only RevertLocally has to see to it: at the end, the base does.
  void PublishFinished(ItemsOperationContext& context, const core::ConnectionIdPtr& player) const;

  // Checks, marks the items, and publishes the start; false when it can't begin. This and the next three are called on
  // both sides.
  virtual bool BeforeStart(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) = 0;
  // Of one action; asked in every tick. Nothing ends the operation.
  virtual std::optional<float> GetActionDuration(ItemsOperationContext& context,
                                                 const core::ConnectionIdPtr& sender) = 0;
  // One action is over. False ends the operation.
  virtual bool ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                              bool isAuthority) = 0;
  // Takes the marks off the items.
  virtual void ReleaseItems(ItemsOperationContext& /*context*/) {}
  // On the authority: what has come out, for the client.
  virtual ItemOperationPtr CreateFinishConfirmation(ItemsOperationContext& /*context*/,
                                                    const core::ConnectionIdPtr& /*sender*/) {
    return Succeeded();
  }
  // On the client: takes it over. False when it can't.
  virtual bool ApplyFinishConfirmation(ItemsOperationContext& /*context*/,
                                       const AbstractFinishConfirmation& /*confirmation*/,
                                       const core::ConnectionIdPtr& /*owner*/) {
    return true;
  }

 private:
  bool Tick(float deltaTime, ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority);
  // As many as have become due; true when it was the last one.
  bool DoActions(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority);

  float _currentActionTimePassed = 0;
  float _timePassed = 0;
  int32_t _actionsToDoCount = 1;
};

}  // namespace items
