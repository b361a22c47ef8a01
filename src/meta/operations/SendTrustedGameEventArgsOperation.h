#pragma once

#include <memory>

#include "core/events/GameEventArgs.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace meta {

// Sends an event from the client to the meta server, which publishes it for the account. Only accepts events that
// implement ITrustedGameEventArgs.
class SendTrustedGameEventArgsOperation final : public items::AbstractItemOperation {
 public:
  ENGINE_TYPE(SendTrustedGameEventArgsOperation)
  SendTrustedGameEventArgsOperation() = default;
  explicit SendTrustedGameEventArgsOperation(std::shared_ptr<const core::GameEventArgs> trustedGameEventArgs)
      : TrustedGameEventArgs(std::move(trustedGameEventArgs)) {}

  std::shared_ptr<const core::GameEventArgs> TrustedGameEventArgs;

  bool CanExecute(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  bool CanExecute(bool logError) const;
};

}  // namespace meta
