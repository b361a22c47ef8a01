#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "core/values/LocalizedReference.h"
#include "core/wire/AbstractOperation.h"
#include "core/wire/IConnectionId.h"
#include "items/operations/processing/ErrorCodes.h"
#include "items/operations/processing/ErrorInfo.h"

namespace items {

class AbstractItemOperation;
class ItemsOperationContext;
using ItemOperationPtr = std::shared_ptr<AbstractItemOperation>;

// Every change of items is an operation: an object with the parameters of one change, which can be applied, taken back,
// and sent. A client executes it at once on its own items and sends it to the authority (a battle server, or the meta
// side between raids), which executes it again on its own; when the authority refuses it, the client reverts it.
//
// A refusal by the rules is a result, never an exception: ErrorCode is set, and all items are as before. What an
// operation needs to take itself back (see ParentCache) it keeps in private fields, which don't travel. Operations are
// shared: one that takes its time is still at work after it was confirmed and disposed.
//
// `owner` and `sender` are the player for whom it is done: null on the meta side, where the context answers for its one
// account, and for bots.
class AbstractItemOperation : public core::AbstractOperation {
 public:
  ENGINE_TYPE(AbstractItemOperation)

  // Given by the client's processor; the response carries the number of its request. -1 is what a server starts by
  // itself.
  int32_t OperationId = -1;
  ErrorCodes ErrorCode = ErrorCodes::None;
  core::LocalizedReference ErrorMessage;  // stays in the process

  bool IsRequest() const { return OperationId != -1; }
  bool IsResponse() const { return OperationId != -1; }
  ErrorInfo GetErrorInfo() const { return ErrorInfo::Create(ErrorCode, ErrorMessage); }
  void SetErrorInfo(const ErrorInfo& errorInfo);

  // For the log: class and number. Override it to add the parameters that matter.
  virtual std::string ToString() const;
  std::string ToLogText() const { return ToString(); }

  // Gives back what is borrowed from pools. Called once nobody will revert it; it may still be asked things after that.
  virtual void Dispose() {}

  // Applies the change to this side's items before the authority has answered, or because the authority says so. Once
  // reverted, it may be applied anew, to other circumstances.
  virtual bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  // Brings back exactly what was before ExecuteLocally, or before ExecuteAuthoritative: on the authority, the steps of
  // a CompositeOperation are taken back this way. False when that is impossible by now.
  virtual bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  // Checks and applies the change on the authority. Gives the response: as a rule Succeeded() or Failed(), or one of
  // the operation's own that carries data. A FailedItemOperationResponse is the refusal.
  virtual ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context,
                                                const core::ConnectionIdPtr& sender) = 0;
  // On the client, when the authority has agreed.
  virtual void OnConfirmation(ItemsOperationContext& /*context*/, const core::ConnectionIdPtr& /*owner*/) {}
  // For operations that move something only then. Those with a response of their own do so by themselves.
  virtual bool ChangesItemsOnConfirmation() const { return false; }
  // What screens ask before they offer it. Changes nothing but the error.
  virtual bool CanExecute(ItemsOperationContext& /*context*/, const core::ConnectionIdPtr& /*owner*/) { return true; }

 protected:
  // The usual responses, with this operation's number. A refusal travels without its reason.
  ItemOperationPtr Succeeded() const;
  ItemOperationPtr Failed() const;
  ItemOperationPtr Respond(bool succeeded) const { return succeeded ? Succeeded() : Failed(); }

  // For operations that remember one execution. A processor that breaks the order is wrong, and gets an exception.
  static void CheckNotExecuted(bool isExecuted);  // before ExecuteLocally
  static void CheckExecuted(bool isExecuted);     // before RevertLocally
};

}  // namespace items
