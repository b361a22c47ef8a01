#pragma once

#include <string>

#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"

// What all operations of the player market have in common. They are executed by a service of their own, which doesn't
// have the account's items.
namespace meta {

class AbstractMarketOperationRequest : public items::AbstractItemOperation, public items::IExecuteAuthoritativeAsync {
 public:
  ENGINE_TYPE(AbstractMarketOperationRequest)

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    return ExecuteAuthoritativeNotImplemented();
  }

  // The service's: tells whether a request comes a second time. Doesn't travel with the operation.
  void SetRequestId(std::string requestId) { _requestId = std::move(requestId); }
  const std::string& GetRequestId() const { return _requestId; }

 private:
  std::string _requestId;
};

// What a client answers itself when the market can't be reached.
class MarketUnavailableResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(MarketUnavailableResponse)
  static items::ItemOperationPtr Create(int32_t operationId);
  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
};

}  // namespace meta
