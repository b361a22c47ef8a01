/*
 * Registers the operation that a market request carries and the result that its response brings
 * back beside ErrorInfo.
 */
#include "meta/api/MarketApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void MarketOperationApi::Request::Describe(engine::TypeBuilder<Request>& t) {
  t.Field("Operation", &Request::Operation);
}

void MarketOperationApi::Response::Describe(engine::TypeBuilder<Response>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Result", &Response::Result);
}

}  // namespace meta
