/*
 * Registers the fields of the shop messages. Responses name BaseHttpResponse as their base;
 * GetShopsRequest and CheckShopsStateApi::Request have no fields and no Describe.
 */
#include "meta/api/ShopApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void GetShopsResponse::Describe(engine::TypeBuilder<GetShopsResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Shops", &GetShopsResponse::Shops);
}

void GetShopDetailsRequest::Describe(engine::TypeBuilder<GetShopDetailsRequest>& t) {
  t.Field("ShopId", &GetShopDetailsRequest::ShopId);
}

void GetShopDetailsResponse::Describe(engine::TypeBuilder<GetShopDetailsResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Pricelist", &GetShopDetailsResponse::Pricelist);
}

// Response means the nested type here, as the qualified method name opens the scope of
// CheckShopsStateApi::Response.
void CheckShopsStateApi::Response::Describe(engine::TypeBuilder<Response>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("ShopChanged", &Response::ShopChanged);
}

}  // namespace meta
