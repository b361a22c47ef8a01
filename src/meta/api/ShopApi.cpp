#include "meta/api/ShopApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void GetShopDetailsRequest::Describe(engine::TypeBuilder<GetShopDetailsRequest>& t) {
  t.Field("ShopId", &GetShopDetailsRequest::ShopId);
}

void CheckShopsStateApi::Response::Describe(engine::TypeBuilder<Response>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("ShopChanged", &Response::ShopChanged);
}

}  // namespace meta
