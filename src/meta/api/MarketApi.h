/*
 * Sends different market operations through one route, since the request holds a pointer to their
 * common base class.
 */
#pragma once

#include <memory>
#include <string_view>

#include "meta/api/HttpContracts.h"
#include "meta/market/MarketOperations.h"

namespace meta {

namespace Routes::Market {
inline constexpr std::string_view kExecuteOperation = "market/execute-operation";
}  // namespace Routes::Market

struct MarketOperationApi {
  // Has to come before Request, which names it as a template argument; an incomplete type is
  // enough there.
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Market::kExecuteOperation> {
    ENGINE_TYPE(Request)
    std::shared_ptr<market::AbstractMarketOperationRequest> Operation;
  };
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    items::ItemOperationPtr Result;  // the response operation, or null
  };
};

}  // namespace meta
