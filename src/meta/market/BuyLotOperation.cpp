/*
 * Lets a player buy units of another player's lot. The server reserves the units, checks what the
 * deal needs, takes the money, sends the goods to the buyer, and only then pays the trader, tidies
 * up the lot and raises or lowers the rating by the computed delta. A failure before delivery puts
 * the units back through ReservedUnits, and money already taken is returned by letter. The client
 * then applies the account changes in the response.
 */
#include "meta/market/BuyLotOperation.h"

#include "core/serial/JwtPayload.h"
#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/market/AccountSteps.h"
#include "meta/market/MarketProviderUtils.h"

namespace meta::market {

using Statuses = BuyLotItemOperationResponse::Statuses;

static const engine::Logger kLog = engine::Logger::Get("BuyLotItemOperationRequest");

void BuyLotItemOperationRequest::Describe(engine::TypeBuilder<BuyLotItemOperationRequest>& t) {
  t.TypeId("BuyLotItemOperationRequest").Base<AbstractMarketOperationRequest>();
  t.Field("LotId", &BuyLotItemOperationRequest::LotId);
  t.Field("Count", &BuyLotItemOperationRequest::Count);
}

void BuyLotItemOperationResponse::Describe(engine::TypeBuilder<BuyLotItemOperationResponse>& t) {
  t.TypeId("BuyLotItemOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("Status", &BuyLotItemOperationResponse::Status);
  t.Field("ChangedContainerIds", &BuyLotItemOperationResponse::ChangedContainerIds);
  t.Field("DeletedItemIds", &BuyLotItemOperationResponse::DeletedItemIds);
  t.Field("ChangedItems", &BuyLotItemOperationResponse::ChangedItems);
  t.Field("SpentCurrencies", &BuyLotItemOperationResponse::SpentCurrencies);
}

void Describe(engine::TypeBuilder<Statuses>& t) {
  t.Value("Success", Statuses::Success)
      .Value("AlreadyBought", Statuses::AlreadyBought)
      .Value("IncorrectRequest", Statuses::IncorrectRequest)
      .Value("UnknownError", Statuses::UnknownError);
}

std::string BuyLotItemOperationRequest::ToString() const {
  return engine::Format("{0}(OperationId={1};LotId={2};Count={3})", "BuyLotItemOperationRequest", OperationId, LotId,
                        Count);
}

// Doesn't look at Status. A deal that failed after the payment still carries the items taken, and
// the client has to remove them; the mailbox request that follows can bring the letter with the
// refund. A deal that failed earlier has no changes, so nothing happens.
bool BuyLotItemOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                 const core::ConnectionIdPtr& owner) {
  static const engine::Logger kResponseLog = engine::Logger::Get("BuyLotItemOperationResponse");
  return Apply(context, owner, kResponseLog);
}

namespace {

// Units of a lot that are reserved for a buyer. The destructor gives them back to the lot unless they were delivered.
class ReservedUnits {
 public:
  // Reserves nothing itself: create it only after TryDecreaseLotCount has succeeded, with the same
  // lot and count.
  ReservedUnits(ILots& lots, const core::UniqueId& lotId, int32_t count) : _lots(lots), _lotId(lotId), _count(count) {}
  // A copy would give the same units back twice.
  ReservedUnits(const ReservedUnits&) = delete;
  ReservedUnits& operator=(const ReservedUnits&) = delete;
  ~ReservedUnits() {
    // With 10 units in the lot and 3 reserved, 7 are left; without delivery this brings the lot
    // back to 10.
    if (!AreDelivered && !_lots.RevertDecreaseLotCount(_lotId, _count))
      kLog.Error("Can't unlock lot (LotId={LotId})", _lotId);
  }

  bool AreDelivered = false;

 private:
  ILots& _lots;
  const core::UniqueId _lotId;
  const int32_t _count;
};

}  // namespace

// A coroutine that works on this request and on `context` after it resumes, so both have to live
// until the task is done.
engine::Task<items::ItemOperationPtr> BuyLotItemOperationRequest::ExecuteAuthoritativeAsync(
    items::ItemsOperationContext& context, core::ConnectionIdPtr) {
  const auto response = std::make_shared<BuyLotItemOperationResponse>();
  response->OperationId = OperationId;
  IMarketProvider* provider = context.MarketProvider();
  // Count has to be positive, as it is cast to an unsigned type for the price: -1 would become
  // 18446744073709551615.
  if (!provider || Count < 1) {
    kLog.Error(provider ? "Can't buy less than one unit" : "Incorrect context configuration");
    response->Status = provider ? Statuses::IncorrectRequest : Statuses::UnknownError;
    co_return response;
  }
  // The units leave the lot before the payment is awaited, so they aren't on offer in the
  // meantime. A refusal is answered with AlreadyBought, whatever its reason.
  const MarketLotPtr lot = provider->Lots().TryDecreaseLotCount(LotId, Count, provider->AccountId());
  if (!lot) {
    kLog.Warn("Can't decrease lot count (LotId={LotId};Count={Count})", LotId, Count);
    response->Status = Statuses::AlreadyBought;
    co_return response;
  }
  // From here on, each early return and each exception gives the units back, until AreDelivered is
  // set.
  ReservedUnits units(provider->Lots(), LotId, Count);
  // One id serves all steps of the deal: the payment, the letter and a refund.
  std::string requestId = GetRequestId();
  if (requestId.empty()) {
    requestId = core::JwtPayloadUtils::CreateRequestId();
    kLog.Warn("RequestId is null, generate new (requestId={requestId})", requestId);
  }

  // Checks everything that can be missing before the buyer pays.
  response->Status = Statuses::UnknownError;
  if (!provider->HasAccount(lot->TraderId)) {
    kLog.Error("Can't send money to trader (LotId={LotId};BuyerAccountId={AccountId};BuyCount={BuyCount})", LotId,
               provider->AccountId(), Count);
    co_return response;
  }
  // Built before the payment, so a lot whose item can't be turned into a letter costs the buyer
  // nothing.
  std::optional<items::LetterToSendDescription> letter =
      provider->CreateLetterWithLotItemForConsumer(lot->LotItemJson, Count, lot->Id, lot->TraderId);
  if (!letter || letter->Rewards.empty()) {
    kLog.Error("Can't create letter for consumer");
    co_return response;
  }
  const items::PriceDto pricePerItem = provider->PriceFromJson(lot->PricePerItemJson);

  kLog.Info("Taking money for lot");
  const auto request = std::make_shared<TakeItemsFromAccountItemOperationRequest>();
  request->OperationId = OperationId;
  // The price is for one unit: at 250 each, a Count of 3 takes 750.
  request->Resources = MarketProviderUtils::MultiplyBig(pricePerItem, static_cast<uint64_t>(Count));
  const auto taken = co_await AccountSteps::Take(
      *provider, request, requestId,
      "Can't take money to buy from account (ErrorCode={ErrorCode};ErrorMessage={ErrorMessage};Status={Status})");
  if (!taken) co_return response;
  // Done before the delivery is tried, so that a failed response also tells the client what has
  // left the account. TakenItems stays in `taken` for the refund or the trader.
  response->TakeFrom(*taken);

  kLog.Info("Sending lot items to consumer (ids={ids})",
            items::MailboxUtils::CreateItemTemplateAndIdForLog(letter->Rewards));
  // The result goes straight into the guard: once the letter is sent, the units are no longer
  // returned, whatever happens below.
  units.AreDelivered = co_await AccountSteps::SendLetter(*provider, OperationId, std::move(*letter), requestId);
  if (!units.AreDelivered) {
    kLog.Error("Can't send item to consumer");
    // The buyer gets the payment back first; the units return to the lot when `units` is destroyed
    // at the return.
    co_await AccountSteps::GiveBack(*provider, OperationId, taken->TakenItems, lot->Id, requestId);
    co_return response;
  }

  // Passes on the very items taken from the buyer. They are moved out, so `taken` can't serve for
  // a refund after this.
  provider->SendLetterWithMoneyToTrader(std::move(taken->TakenItems), lot->TraderId, lot->Id);
  // Deleting has to wait for the delivery, since a failure before it needs the lot to put the
  // units back.
  provider->Lots().TryDeleteEmptyLot(LotId);
  const float ratingDelta = MarketProviderUtils::ComputeRatingDeltaForSuccess(
      Count, pricePerItem, provider->GetMarketConfiguration().RatingConfiguration);
  kLog.Info("Updating trader rating (TraderId={TraderId};ratingDelta={ratingDelta})", lot->TraderId, ratingDelta);
  provider->Traders().UpdateRatingByDelta(lot->TraderId, ratingDelta);
  // Set only for a finished deal, so the client publishes no spending for a payment that was
  // returned. The request still has its resources, because Take was given a copy of the pointer.
  response->SpentCurrencies = request->Resources;
  // Replaces the UnknownError that was set before the checks and that the failures in between
  // leave in place.
  response->Status = Statuses::Success;
  co_return response;
}

}  // namespace meta::market
