#pragma once

#include <memory>

#include "core/events/GameEventArgs.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace meta {

// Brings an event from the client to the meta side, which publishes it for the account as if it had happened there.
// Only events that are marked with ITrustedGameEventArgs are taken.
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
