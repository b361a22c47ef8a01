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

// Every change of items is an operation: an object with the parameters of one change, which can be applied, undone and
// sent. A client first applies it to its own items and sends it to the authority (a battle server, or between raids the
// meta server). The authority applies it to its items; if it refuses, the client undoes the operation.
//
// When a rule refuses an operation, no exception is thrown: ErrorCode is set, and all items are unchanged. Private
// fields hold the data for undoing the operation (see ParentCache) and aren't sent. Operations are shared: continuous
// operations keep running after they were confirmed and disposed.
//
// `owner` and `sender` are the player who does the operation. They are null for bots, and on the meta server, where the
// context only knows one account.
class AbstractItemOperation : public core::AbstractOperation {
 public:
  ENGINE_TYPE(AbstractItemOperation)

  // Assigned by the client's processor; the response has the number of its request. -1 for operations that a server
  // starts.
  int32_t OperationId = -1;
  ErrorCodes ErrorCode = ErrorCodes::None;
  core::LocalizedReference ErrorMessage;  // isn't sent

  bool IsRequest() const { return OperationId != -1; }
  bool IsResponse() const { return OperationId != -1; }
  ErrorInfo GetErrorInfo() const { return ErrorInfo::Create(ErrorCode, ErrorMessage); }
  void SetErrorInfo(const ErrorInfo& errorInfo);

  // The text for the log: class and number. Overrides add the important parameters.
  virtual std::string ToString() const;
  std::string ToLogText() const { return ToString(); }

  // Returns pooled objects. Called when the operation won't be undone any more; its getters still have to work then.
  virtual void Dispose() {}

  // Applies the change to the items of this side: before the authority has answered, or because the authority has sent
  // the operation. May be called again after RevertLocally, perhaps with other items around.
  virtual bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  // Restores the exact state before ExecuteLocally or ExecuteAuthoritative: the authority also uses it to undo the
  // steps of a CompositeOperation. False when undoing is no longer possible.
  virtual bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  // Checks and applies the change on the authority. Returns the response: usually Succeeded() or Failed(), or a class
  // of its own with data. A FailedItemOperationResponse means a refusal.
  virtual ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context,
                                                const core::ConnectionIdPtr& sender) = 0;
  // Called on the client when the authority has accepted the operation.
  virtual void OnConfirmation(ItemsOperationContext& /*context*/, const core::ConnectionIdPtr& /*owner*/) {}
  // True for operations that change items in OnConfirmation. Not needed for operations with a response of their own.
  virtual bool ChangesItemsOnConfirmation() const { return false; }
  // Whether the operation is possible now; screens call it before they offer the operation. Changes only ErrorCode.
  virtual bool CanExecute(ItemsOperationContext& /*context*/, const core::ConnectionIdPtr& /*owner*/) { return true; }

 protected:
  // The usual responses, with this operation's number. Failed() doesn't send the reason.
  ItemOperationPtr Succeeded() const;
  ItemOperationPtr Failed() const;
  ItemOperationPtr Respond(bool succeeded) const { return succeeded ? Succeeded() : Failed(); }

  // For operations that store the data of one execution. Throw an exception if a processor breaks the order of calls.
  static void CheckNotExecuted(bool isExecuted);  // before ExecuteLocally
  static void CheckExecuted(bool isExecuted);     // before RevertLocally
};

}  // namespace items
