/*
 * Withdraws a lot on the server and lowers its trader's rating in return. The request gets the
 * market provider from the context, cancels the lot under that provider's account id, and works
 * out the rating change from the lot it gets back. The response carries only a Status; when run
 * locally, it turns AlreadyBought into an event on the bus.
 */
#include "meta/market/CancelLotOperation.h"

#include "core/events/EventBus.h"
#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/market/MarketDtos.h"
#include "meta/market/MarketProvider.h"
#include "meta/market/MarketProviderUtils.h"

namespace meta::market {

using Statuses = CancelLotItemOperationResponse::Statuses;

static const engine::Logger kLog = engine::Logger::Get("CancelLotItemOperationRequest");

void CancelLotItemOperationRequest::Describe(engine::TypeBuilder<CancelLotItemOperationRequest>& t) {
  t.TypeId("CancelLotItemOperationRequest").Base<AbstractMarketOperationRequest>();
  t.Field("LotId", &CancelLotItemOperationRequest::LotId);
}

void CancelLotItemOperationResponse::Describe(engine::TypeBuilder<CancelLotItemOperationResponse>& t) {
  t.TypeId("CancelLotItemOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("Status", &CancelLotItemOperationResponse::Status);
}

void Describe(engine::TypeBuilder<Statuses>& t) {
  t.Value("Success", Statuses::Success).Value("AlreadyBought", Statuses::AlreadyBought);
}

std::string CancelLotItemOperationRequest::ToString() const {
  return engine::Format("{0}(OperationId={1};LotId={2})", "CancelLotItemOperationRequest", OperationId, LotId);
}

bool CancelLotItemOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                    const core::ConnectionIdPtr&) {
  // A lost lot is news for listeners, not a failed operation, so the method returns true in this
  // case too.
  if (Status == Statuses::AlreadyBought) context.EventPublisher().Publish(LotAlreadyBoughtEventArgs());
  return true;
}

engine::Task<items::ItemOperationPtr> CancelLotItemOperationRequest::ExecuteAuthoritativeAsync(
    items::ItemsOperationContext& context, core::ConnectionIdPtr) {
  IMarketProvider* provider = context.MarketProvider();
  // Without a provider no lot can be looked up, so the operation ends in Failed() instead of a
  // response with a Status.
  if (!provider) {
    kLog.Error("Incorrect context configuration");
    co_return Failed();
  }
  const auto response = std::make_shared<CancelLotItemOperationResponse>();
  response->OperationId = OperationId;
  // The trader comes from the provider, not from the request, so a client can name a lot but not
  // whose it is.
  const core::UniqueId traderId = provider->AccountId();
  const MarketLotPtr lot = provider->Lots().CancelLot(traderId, LotId);
  // No lot means nothing was withdrawn, so the rating must stay as it is: leave before it is
  // computed.
  if (!lot) {
    kLog.Info("Nothing to cancel");
    response->Status = Statuses::AlreadyBought;
    co_return response;
  }
  const float ratingDelta =
      MarketProviderUtils::ComputeRatingDeltaForFailed(lot->Count, provider->PriceFromJson(lot->PricePerItemJson),
                                                       provider->GetMarketConfiguration().RatingConfiguration);
  kLog.Info("Updating trader rating (TraderId={TraderId};ratingDelta={ratingDelta})", traderId, ratingDelta);
  // The delta is computed as an amount to lose and negated here: 2.5 is passed as -2.5. The log
  // line above shows it before the change of sign.
  provider->Traders().UpdateRatingByDelta(traderId, -ratingDelta);
  co_return response;
}

}  // namespace meta::market
