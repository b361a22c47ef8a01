/*
 * Contracts for shops: get the list of shops, get the price list of one shop by its id, or just
 * ask whether shops have changed. The last answer is a single flag without shop data, so new data
 * takes another request.
 */
#pragma once

#include <string_view>

#include "core/values/UniqueId.h"
#include "meta/api/HttpContracts.h"
#include "meta/state/ShopDto.h"

namespace meta {

namespace Routes::Meta {
inline constexpr std::string_view kGetShops = "shopping/get-shops";
inline constexpr std::string_view kGetShopDetails = "shopping/get-shop-details";
inline constexpr std::string_view kCheckShopsState = "shopping/check-shops-state";
}  // namespace Routes::Meta

struct GetShopsRequest : AbstractHttpRequest<struct GetShopsResponse, Routes::Meta::kGetShops> {};
struct GetShopsResponse : AbstractHttpResponse<GetShopsRequest> {
  ENGINE_TYPE(GetShopsResponse)
  std::vector<ShopDto> Shops;
};

struct GetShopDetailsRequest : AbstractHttpRequest<struct GetShopDetailsResponse, Routes::Meta::kGetShopDetails> {
  ENGINE_TYPE(GetShopDetailsRequest)
  core::UniqueId ShopId;
};
struct GetShopDetailsResponse : AbstractHttpResponse<GetShopDetailsRequest> {
  ENGINE_TYPE(GetShopDetailsResponse)
  PricelistDto Pricelist;
};

struct CheckShopsStateApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Meta::kCheckShopsState> {};
  // ShopChanged starts as false, so an error answer looks like no change unless ErrorInfo is
  // checked.
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    bool ShopChanged = false;
  };
};

}  // namespace meta
