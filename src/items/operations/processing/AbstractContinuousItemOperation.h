#pragma once

#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

class AbstractFinishConfirmation;

// An operation that takes time: searching, loading a magazine, repairing. Client and authority both start it, count the
// time, and end it independently; then the client adopts the authority's result. The player can cancel the operation:
// it then ends early, with the result so far. Most such operations derive from BaseContinuousOperation.
//
// `owner` is the player in calls on the client, `sender` the player in calls on the authority. Times are in seconds.
class AbstractContinuousItemOperation : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AbstractContinuousItemOperation)

  bool IsFinished() const { return _isFinished; }

  // Starts the operation. The client marks the items (Utils::MarkItemAsParticipatingInContinuousOperation); when the
  // authority refuses the operation, RevertLocally removes the marks.
  virtual bool BeforeStartLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  // Returns Started() or Failed().
  virtual ItemOperationPtr BeforeStartAuthoritative(ItemsOperationContext& context,
                                                    const core::ConnectionIdPtr& sender) = 0;

  // Called in each tick; returns true when the operation has finished.
  virtual bool UpdateLocally(float deltaTime, ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  virtual bool UpdatedAuthoritative(float deltaTime, ItemsOperationContext& context,
                                    const core::ConnectionIdPtr& sender) = 0;

  // Ends the operation, also a cancelled one. Has to call SetFinished. The client may already show the result.
  virtual bool FinishLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  // Returns the operation's FinishConfirmation or Failed(). Publishes ContinuousOperationFinishedEventArgs.
  virtual ItemOperationPtr FinishAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) = 0;
  // Ends the operation on the authority after an error, perhaps one in FinishAuthoritative: releases the items and
  // publishes the end, without a result.
  virtual void Abandon(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) = 0;
  // Applies the authority's result on the client; false when that fails. In any case removes the marks of the items and
  // publishes ContinuousOperationFinishedEventArgs.
  virtual bool OnFinishConfirmed(ItemsOperationContext& context, const AbstractFinishConfirmation& confirmation,
                                 const core::ConnectionIdPtr& owner) = 0;

  // Returns the request for the authority; null when the operation can't be cancelled.
  virtual ItemOperationPtr CancelLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  // Returns the response to the client; a refusal isn't sent.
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
