/*
 * Describes the market's base request and its unavailable response to the type system, and builds
 * that response for a given operation id.
 */
#include "meta/market/MarketOperations.h"

#include "engine/types/TypeBuilder.h"

namespace meta::market {

// No field is registered for the request id, which keeps it out of the sent operation.
void AbstractMarketOperationRequest::Describe(engine::TypeBuilder<AbstractMarketOperationRequest>& t) {
  t.Base<items::AbstractItemOperation>().Implements<items::IExecuteAuthoritativeAsync>();
}

void MarketUnavailableResponse::Describe(engine::TypeBuilder<MarketUnavailableResponse>& t) {
  t.TypeId("MarketUnavailableResponse").Base<items::AbstractItemOperationResponse>();
}

items::ItemOperationPtr MarketUnavailableResponse::Create(int32_t operationId) {
  auto response = std::make_shared<MarketUnavailableResponse>();
  response->OperationId = operationId;
  response->ErrorCode = items::ErrorCodes::ServiceUnavailable;
  return response;
}

}  // namespace meta::market
