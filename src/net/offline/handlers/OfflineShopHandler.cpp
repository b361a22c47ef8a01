/*
 * Answers shop requests. The list and the details of shops come from the caller's account context,
 * while the state check needs no account.
 */
#include "net/offline/handlers/OfflineShopHandler.h"

#include "meta/api/ShopApi.h"
#include "meta/shops/ShoppingManagerUtils.h"
#include "net/offline/OfflineAccount.h"

namespace net {

void OfflineShopHandler::RegisterHandlers(HandlerRegistration& registration) {
  registration.AddForAccount<meta::GetShopsRequest>([](auto& context, const auto&, auto& response) {
    response.Shops = meta::ShoppingManagerUtils::GetShops(context, engine::UtcTime::Min());
  });
  registration.AddForAccount<meta::GetShopDetailsRequest>([](auto& context, const auto& request, auto& response) {
    // Either the price list is set or the request is refused with this text.
    HandlerRegistration::SetOrRefuse(response, response.Pricelist,
                                     meta::ShoppingManagerUtils::GetShopDetails(request.ShopId, context),
                                     "Can't get shop details");
  });
  // The answer is a default response, whatever the request holds.
  registration.Add<meta::CheckShopsStateApi::Request>(
      [](const auto&, const auto&) { return meta::CheckShopsStateApi::Response(); });
}

}  // namespace net
