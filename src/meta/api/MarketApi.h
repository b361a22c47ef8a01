#pragma once

#include <memory>

#include "meta/api/HttpContracts.h"
#include "meta/api/Routes.h"
#include "meta/market/MarketOperations.h"

namespace meta {

struct MarketOperationApi {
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
