/*
 * Registers the fields of the contracts for listing products, checking a purchase and reporting a
 * paid one, and the names of the payment services. Each request names its ServiceType, and the
 * last two add the Sku of one product. Each response gets ErrorInfo through its base.
 */
#include "meta/api/PurchaseApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void GetProductsApi::Request::Describe(engine::TypeBuilder<Request>& t) {
  t.Field("ServiceType", &Request::ServiceType);
}

void GetProductsApi::Response::Describe(engine::TypeBuilder<Response>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Products", &Response::Products);
}

void CanPurchaseProductApi::Request::Describe(engine::TypeBuilder<Request>& t) {
  t.Field("ServiceType", &Request::ServiceType);
  t.Field("Sku", &Request::Sku);
}

void CanPurchaseProductApi::Response::Describe(engine::TypeBuilder<Response>& t) {
  t.Base<BaseHttpResponse>();
  // Separate from ErrorInfo, so an answer without an error can still say no.
  t.Field("Success", &Response::Success);
}

void ProductPurchasePaidApi::Request::Describe(engine::TypeBuilder<Request>& t) {
  t.Field("ServiceType", &Request::ServiceType);
  t.Field("Sku", &Request::Sku);
  // The check above sends the same two fields without a Token; only this request carries one.
  t.Field("Token", &Request::Token);
}

void ProductPurchasePaidApi::Response::Describe(engine::TypeBuilder<Response>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("ResultOperation", &Response::ResultOperation);
}

// A new payment service needs a line here to have a name in the type information.
void Describe(engine::TypeBuilder<PaymentServiceType>& t) {
  t.Value("None", PaymentServiceType::None);
  t.Value("GooglePlay", PaymentServiceType::GooglePlay);
  t.Value("AppleStore", PaymentServiceType::AppleStore);
  t.Value("RewardedAd", PaymentServiceType::RewardedAd);
  t.Value("Free", PaymentServiceType::Free);
}

}  // namespace meta
