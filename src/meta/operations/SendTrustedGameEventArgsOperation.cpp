/*
 * Hands a game event from a client to the account's event publisher on the meta server, provided
 * that the event's type implements ITrustedGameEventArgs. The same type check decides in every
 * step: the public CanExecute asks quietly, while ExecuteLocally and ExecuteAuthoritative log a
 * refusal. The local step publishes nothing, so there is nothing to undo when it is reverted.
 */
#include "meta/operations/SendTrustedGameEventArgsOperation.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/AccountContext.h"

namespace meta {

static const engine::Logger kLog = engine::Logger::Get("SendTrustedGameEventArgsOperation");

void SendTrustedGameEventArgsOperation::Describe(engine::TypeBuilder<SendTrustedGameEventArgsOperation>& t) {
  t.TypeId("SendTrustedGameEventArgsOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("TrustedGameEventArgs", &SendTrustedGameEventArgsOperation::TrustedGameEventArgs);
}

// A missing event is refused like one of the wrong type; the log then gets nullopt in place of a
// type name.
bool SendTrustedGameEventArgsOperation::CanExecute(bool logError) const {
  const core::GameEventArgs* eventArgs = TrustedGameEventArgs.get();
  if (eventArgs && eventArgs->GetType().IsA<core::ITrustedGameEventArgs>()) return true;
  if (logError) {
    kLog.Error("Trying to execute not trusted event (EventType={EventType})",
               eventArgs ? std::optional(eventArgs->GetType().Name()) : std::nullopt);
  }
  return false;
}

bool SendTrustedGameEventArgsOperation::CanExecute(items::ItemsOperationContext&, const core::ConnectionIdPtr&) {
  return CanExecute(false);
}

bool SendTrustedGameEventArgsOperation::ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) {
  return CanExecute(true);
}

items::ItemOperationPtr SendTrustedGameEventArgsOperation::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                                const core::ConnectionIdPtr& sender) {
  const AccountContext* accountContext = context.GetAccountContext(sender);
  // An unknown sender fails first, without the error about the event. The type is checked again
  // here because the event comes from the client.
  if (!accountContext || !CanExecute(true)) return Failed();
  accountContext->GetEventPublisher().Publish(TrustedGameEventArgs);
  return Succeeded();
}

}  // namespace meta
