/*
 * Contracts for buying a product outside the game: list the products of a payment service, ask
 * whether one may be bought, then report the paid purchase with the store's token. The answer to
 * that report carries the item operation for the product. Each pair of nested Request and Response
 * names the other as a template argument, which lets a sender derive the type of the answer from
 * the request.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "meta/api/HttpContracts.h"

// Requests for products that are paid outside the game.
namespace meta {

namespace Routes::Meta {
inline constexpr std::string_view kGetProducts = "in-app-purchase/get-products";
inline constexpr std::string_view kCanPurchaseProduct = "in-app-purchase/can-purchase-product";
inline constexpr std::string_view kProductPurchasePaid = "in-app-purchase/product-purchase-completed";
}  // namespace Routes::Meta

// The service that receives the payment.
enum class PaymentServiceType : int32_t { None, GooglePlay, AppleStore, RewardedAd, Free };
void Describe(engine::TypeBuilder<PaymentServiceType>& t);

struct GetProductsApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Meta::kGetProducts> {
    ENGINE_TYPE(Request)
    PaymentServiceType ServiceType = PaymentServiceType::None;
  };
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    std::vector<core::UniqueId> Products;
  };
};

struct CanPurchaseProductApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Meta::kCanPurchaseProduct> {
    ENGINE_TYPE(Request)
    PaymentServiceType ServiceType = PaymentServiceType::None;
    std::string Sku;
  };
  // Success starts as false, so an answer that was only created and not filled, as
  // CreateErrorResponse makes it, reads as a refusal; check ErrorInfo to tell the two apart.
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    bool Success = false;
  };
};

struct ProductPurchasePaidApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Meta::kProductPurchasePaid> {
    ENGINE_TYPE(Request)
    PaymentServiceType ServiceType = PaymentServiceType::None;
    std::string Sku;
    std::string Token;  // the store's proof of the purchase
  };
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    items::ItemOperationPtr ResultOperation;  // grants the product
  };
};

}  // namespace meta
