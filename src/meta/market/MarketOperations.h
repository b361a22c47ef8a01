#pragma once

#include <string>

#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"

// The base of all operations of the player market. A separate service executes them, which has no access to the
// account's items.
namespace meta::market {

class AbstractMarketOperationRequest : public items::AbstractItemOperation, public items::IExecuteAuthoritativeAsync {
 public:
  ENGINE_TYPE(AbstractMarketOperationRequest)

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    return ExecuteAuthoritativeNotImplemented();
  }

  // Set by the service, which recognises repeated requests by it. Not part of the sent operation.
  void SetRequestId(std::string requestId) { _requestId = std::move(requestId); }
  const std::string& GetRequestId() const { return _requestId; }

 private:
  std::string _requestId;
};

// The client itself makes this response when it can't reach the market.
class MarketUnavailableResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(MarketUnavailableResponse)
  static items::ItemOperationPtr Create(int32_t operationId);
  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
};

}  // namespace meta::market
