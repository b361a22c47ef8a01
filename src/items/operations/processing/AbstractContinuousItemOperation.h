#pragma once

#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

class AbstractFinishConfirmation;

// An operation that takes its time: searching, loading a magazine, repairing. Client and authority both start it, both
// count the time, and end it on their own; then the authority sends its result, which the client takes over. The
// player can cancel it: it then ends early, with the result reached so far. Most derive from BaseContinuousOperation.
//
// All calls on the client have `owner`, all on the authority `sender`; times are in seconds.
class AbstractContinuousItemOperation : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AbstractContinuousItemOperation)

  bool IsFinished() const { return _isFinished; }

  // To start it. The client marks the items that take part (Utils::MarkItemAsParticipatingInContinuousOperation); when
  // the authority refuses, it takes that back in RevertLocally.
  virtual bool BeforeStartLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  // Gives Started() or Failed().
  virtual ItemOperationPtr BeforeStartAuthoritative(ItemsOperationContext& context,
                                                    const core::ConnectionIdPtr& sender) = 0;

  // One tick; true when it has finished.
  virtual bool UpdateLocally(float deltaTime, ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  virtual bool UpdatedAuthoritative(float deltaTime, ItemsOperationContext& context,
                                    const core::ConnectionIdPtr& sender) = 0;

  // The end, also of a cancelled one: call SetFinished. The client's may show the result already.
  virtual bool FinishLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  // Gives the operation's FinishConfirmation or Failed(). Publishes ContinuousOperationFinishedEventArgs.
  virtual ItemOperationPtr FinishAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) = 0;
  // The authority's end when something has gone wrong, perhaps in FinishAuthoritative: releases the items and publishes
  // the end, but gives nothing.
  virtual void Abandon(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) = 0;
  // The client takes over the authority's result; false when it can't. In any case it clears the marks of the items
  // and publishes ContinuousOperationFinishedEventArgs.
  virtual bool OnFinishConfirmed(ItemsOperationContext& context, const AbstractFinishConfirmation& confirmation,
                                 const core::ConnectionIdPtr& owner) = 0;

  // Gives the request to send, null when there is nothing to cancel.
  virtual ItemOperationPtr CancelLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  // Gives what to answer; a refusal isn't sent.
  virtual ItemOperationPtr CancelAuthoritative(ItemsOperationContext& context, const AbstractItemOperation& request,
                                               const core::ConnectionIdPtr& sender) = 0;

  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) final {
    return BeforeStartLocally(context, owner);
  }
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) final {
    return BeforeStartAuthoritative(context, sender);
  }

 protected:
  void SetFinished(bool value = true) { _isFinished = value; }
  ItemOperationPtr Started() const;

 private:
  bool _isFinished = false;
};

}  // namespace items
