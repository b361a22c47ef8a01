/*
 * Puts items of an account on sale as one lot, in an order that allows each step to be undone. The
 * request and the items are checked, the lot is created but kept from buyers, the items and the
 * fee are taken, and only then does the lot go on sale. A lot that the market refuses therefore
 * costs the player nothing, and a NewLot guard deletes one whose later steps fail. The client's
 * part checks little beforehand and applies the account changes that the answer brings.
 */
#include "meta/market/PlaceLotOperation.h"

#include <algorithm>
#include <numeric>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/processing/ItemTemplateAndIdForLog.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/resources/ShoppingUtils.h"
#include "meta/market/AccountSteps.h"
#include "meta/market/MarketProviderUtils.h"

namespace meta::market {

using core::UniqueId;
using items::ItemOperationPtr;
using items::ItemPtr;
using Statuses = PlaceLotItemOperationResponse::Statuses;

// Shared by the request and the helpers below; the response logs under its own name.
static const engine::Logger kLog = engine::Logger::Get("PlaceLotItemOperationRequest");

void PlaceLotItemOperationRequest::Describe(engine::TypeBuilder<PlaceLotItemOperationRequest>& t) {
  t.TypeId("PlaceLotItemOperationRequest").Base<AbstractMarketOperationRequest>();
  t.Field("ItemIds", &PlaceLotItemOperationRequest::ItemIds);
  t.Field("ItemCounts", &PlaceLotItemOperationRequest::ItemCounts);
  t.Field("PricePerItem", &PlaceLotItemOperationRequest::PricePerItem);
}

// Base names only AbstractItemOperationResponse, so the inherited fields that describe account
// changes are listed here by hand.
void PlaceLotItemOperationResponse::Describe(engine::TypeBuilder<PlaceLotItemOperationResponse>& t) {
  t.TypeId("PlaceLotItemOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("CreatedLot", &PlaceLotItemOperationResponse::CreatedLot);
  t.Field("Status", &PlaceLotItemOperationResponse::Status);
  t.Field("ChangedContainerIds", &PlaceLotItemOperationResponse::ChangedContainerIds);
  t.Field("DeletedItemIds", &PlaceLotItemOperationResponse::DeletedItemIds);
  t.Field("ChangedItems", &PlaceLotItemOperationResponse::ChangedItems);
  t.Field("SpentCurrencies", &PlaceLotItemOperationResponse::SpentCurrencies);
}

// A new status needs its own entry here besides the one in the enum.
void Describe(engine::TypeBuilder<Statuses>& t) {
  t.Value("Success", Statuses::Success)
      .Value("IncorrectRequest", Statuses::IncorrectRequest)
      .Value("UnknownError", Statuses::UnknownError)
      .Value("Restricted", Statuses::Restricted);
}

// --- On the client

bool PlaceLotItemOperationRequest::ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) {
  // Only stops an empty request early. Counts, duplicates and prices are checked on the market by
  // CheckRequest.
  return !ItemIds.empty() && !ItemCounts.empty();
}

// Applies the account changes without passing on Status, because a failed answer can carry changes
// too: they are filled in before the lot goes on sale.
bool PlaceLotItemOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                   const core::ConnectionIdPtr& owner) {
  static const engine::Logger kResponseLog = engine::Logger::Get("PlaceLotItemOperationResponse");
  return Apply(context, owner, kResponseLog);
}

// --- On the market

namespace {

// A lot that is being placed. The destructor removes it from the market unless it got on sale.
class NewLot {
 public:
  // Keeps a reference to the lots, which have to outlive the guard, and shares the lot with the
  // caller, who sees the changes of State.
  NewLot(ILots& lots, MarketLotPtr lot) : _lots(lots), _lot(std::move(lot)) {}
  // A copy would have its own _isOnSale, and its destructor could delete a lot that the other one
  // has put on sale.
  NewLot(const NewLot&) = delete;
  NewLot& operator=(const NewLot&) = delete;
  ~NewLot() {
    if (!_isOnSale && !_lots.DeleteLot(*_lot)) kLog.Error("Can't delete lot (lotId={lotId})", _lot->Id);
  }

  // The new state is set first because UpdateLot receives the lot itself. An exception counts as a
  // refusal: _isOnSale stays false, the state goes back to Pending, and the destructor deletes the
  // lot later.
  bool PutOnSale() {
    _lot->State = MarketLotState::ReadyToBuy;
    try {
      _isOnSale = _lots.UpdateLot(*_lot);
    } catch (const std::exception& exception) {
      kLog.Error(exception, "Can't update lot");
    }
    if (_isOnSale) return true;
    kLog.Error("Can't update lot (lotId={lotId})", _lot->Id);
    _lot->State = MarketLotState::Pending;
    return false;
  }

 private:
  ILots& _lots;
  const MarketLotPtr _lot;
  bool _isOnSale = false;
};

// A price that isn't zero as a whole can still have a negative part, such as 100 of one resource
// and -1 of another, so each part is checked as well.
bool IsPrice(const items::PriceDto& price) {
  return !items::ShoppingUtils::IsZero(price) &&
         std::ranges::all_of(price.Items, [](const items::ItemAsResource& each) { return each.Count >= 0; });
}

// Returns the number of units of all items, or nothing when a count isn't positive or an item is named twice.
std::optional<int32_t> CountUnits(const PlaceLotItemOperationRequest& request) {
  if (request.ItemIds.size() != request.ItemCounts.size()) return std::nullopt;
  // Sorts a copy to bring equal ids together; the request's own order must stay, since ItemIds and
  // ItemCounts belong together by index.
  std::vector<UniqueId> ids = request.ItemIds;
  std::ranges::sort(ids);
  if (std::ranges::adjacent_find(ids) != ids.end()) return std::nullopt;
  if (std::ranges::any_of(request.ItemCounts, [](int32_t count) { return count < 1; })) return std::nullopt;
  // Adds in 64 bits so that the sum can't overflow before the check. Two counts of 2000000000 give
  // 4000000000, which is above INT32_MAX (2147483647), and the request is refused.
  const int64_t sum = std::accumulate(request.ItemCounts.begin(), request.ItemCounts.end(), int64_t{0});
  return sum > INT32_MAX ? std::nullopt : std::optional(static_cast<int32_t>(sum));
}

// Returns the number of units of all items, or nothing, with a log entry, when the request is wrong.
std::optional<int32_t> CheckRequest(const PlaceLotItemOperationRequest& request) {
  if (request.ItemIds.empty() || request.ItemCounts.empty()) {
    kLog.Error("Can't place lot with empty items");
    return std::nullopt;
  }
  const std::optional<int32_t> count = CountUnits(request);
  if (count && IsPrice(request.PricePerItem)) return count;
  kLog.Error("Can't place lot with wrong counts or prices");
  return std::nullopt;
}

// Uses the request's id for the lot, so that a repeated request doesn't place a second one.
UniqueId ChooseLotId(const std::string& requestId) {
  // The same request id gives the same lot id each time. An id that can't be parsed gets a random
  // one, and then a repetition can't be recognised by its lot id.
  if (const std::optional<UniqueId> id = UniqueId::Parse(requestId)) return *id;
  kLog.Warn("Can not get request id for lot id (requestId={requestId})", requestId);
  return UniqueId::New();
}

bool HasFreeSlot(const MarketTraderTable& trader, const MarketConfigurationData& configuration) {
  const int32_t slotsCount = configuration.GetSlotsCountByRating(trader.Rating);
  // Lots that aren't offered take no slot. With three slots, two offered lots leave room for one
  // more, and three don't.
  const auto lotsCount = std::ranges::count_if(trader.Lots, [](const MarketLotPtr& lot) { return lot->IsOffered(); });
  if (lotsCount < slotsCount) return true;
  kLog.Error("Can't create lot. No slots available (Rating={Rating};slotsCount={slotsCount};lotsCount={lotsCount})",
             trader.Rating, slotsCount, lotsCount);
  return false;
}

// Returns one unit of the items, which have to be equal, or null, with the reason in `status`, when they can't be sold.
ItemPtr CreateLotItem(const std::vector<items::ItemWithContainerDto>& items, const IMarketProvider& provider,
                      const items::IItemsFilter* restriction, Statuses& status) {
  // Holds the unit of the item before, and after the loop the last unit, which stands for the
  // whole lot.
  ItemPtr previous;
  for (size_t i = 0; i < items.size(); ++i) {
    const items::ItemDto& dto = items[i].Item;
    ItemPtr unit = provider.CreateItemForLot(items[i]);
    if (!unit) {
      kLog.Error("Can't create item for lot (ItemId={ItemId})", dto.Id);
      status = Statuses::UnknownError;
      return nullptr;
    }
    // The check without the restriction comes first, so an item that can't be sold at all gives
    // IncorrectRequest, and Restricted is left for items that only the configured filter refuses.
    if (!MarketProviderUtils::CanSell(*unit, nullptr)) {
      kLog.Error("Can't create lot. Item can't be sold (ItemTemplateId={ItemTemplateId};ItemId={ItemId})",
                 dto.TemplateId, dto.Id);
      status = Statuses::IncorrectRequest;
      return nullptr;
    }
    if (!MarketProviderUtils::CanSell(*unit, restriction)) {
      kLog.Error("Can't place lot due to restrictions (ItemTemplateId={ItemTemplateId};ItemId={ItemId})",
                 dto.TemplateId, dto.Id);
      status = Statuses::Restricted;
      return nullptr;
    }
    // Compares neighbours only, so three items take two comparisons. `previous` is null for the
    // first item, which also keeps items[i - 1] within range.
    if (previous && !MarketProviderUtils::CanSellInOneLot(*previous, *unit)) {
      const items::ItemDto& before = items[i - 1].Item;
      kLog.Error(
          "Can't create lot. Items is not matching (Item0Template={Item0Template};Item0Id={Item0Id};"
          "Item1Template={Item1Template};Item1Id={Item1Id})",
          before.TemplateId, before.Id, dto.TemplateId, dto.Id);
      status = Statuses::IncorrectRequest;
      return nullptr;
    }
    previous = std::move(unit);
  }
  return previous;
}

// Creates a lot that isn't on sale yet. Returns null when the market refuses it.
MarketLotPtr CreateLot(IMarketProvider& provider, const UniqueId& id, const items::Item& item, int32_t count,
                       const UniqueId& traderId, const items::PriceDto& pricePerItem) {
  // The price is stored twice, normalized and as JSON of the price as it was asked; the item is
  // stored as JSON of one unit, with the number of units beside it.
  const auto lot = std::make_shared<MarketLotTable>(
      MarketLotTable::Create(item.TemplateId(), count, traderId, items::ShoppingUtils::GetNormalizedPrice(pricePerItem),
                             provider.PriceToJson(pricePerItem), provider.ItemToJson(item)));
  // Has to be set before CreateLot, so that the market stores the lot under the id chosen from the
  // request.
  lot->Id = id;
  items::ItemTemplateAndIdForLog ids;
  ids.Append(item);
  kLog.Info("Creating lot (lotId={lotId};ids={ids})", lot->Id, ids);
  if (provider.Lots().CreateLot(lot)) return lot;
  kLog.Error("Can't create lot");
  return nullptr;
}

}  // namespace

engine::Task<ItemOperationPtr> PlaceLotItemOperationRequest::ExecuteAuthoritativeAsync(
    items::ItemsOperationContext& context, core::ConnectionIdPtr) {
  const auto response = std::make_shared<PlaceLotItemOperationResponse>();
  response->OperationId = OperationId;
  // The field's default is Success, so without this line the early returns below would report a
  // success.
  response->Status = Statuses::IncorrectRequest;
  const std::optional<int32_t> count = CheckRequest(*this);
  if (!count) co_return response;
  IMarketProvider* provider = context.MarketProvider();
  if (!provider) {
    kLog.Error("Incorrect context configuration");
    response->Status = Statuses::UnknownError;
    co_return response;
  }
  const MarketTraderPtr trader = provider->Traders().CreateOrGetWithLots(provider->AccountId());
  const MarketConfigurationData& configuration = provider->GetMarketConfiguration();
  // Leaves IncorrectRequest as the status, the same as for a malformed request.
  if (!HasFreeSlot(*trader, configuration)) co_return response;
  const UniqueId lotId = ChooseLotId(GetRequestId());
  // Taken from the lot id rather than from GetRequestId, so the account steps and the lot share
  // one id even when a new one had to be made.
  const std::string requestId = lotId.ToString();

  kLog.Info("Getting items info before place lot");
  const auto question = std::make_shared<GetItemsInfoItemOperationRequest>();
  question->OperationId = OperationId;
  question->ItemIds = ItemIds;
  const ItemOperationPtr answer = co_await AccountSteps::Execute(*provider, question, requestId);
  const auto* info = engine::As<GetItemsInfoItemOperationResponse>(answer.get());
  // A different number of answers means that not all items were described, and the lot can't be
  // checked as a whole.
  if (!info || info->Items.size() != ItemIds.size()) {
    kLog.Error("Can't find item information");
    co_return response;
  }
  const ItemPtr itemForLot =
      CreateLotItem(info->Items, *provider, configuration.PlaceLotRestriction.get(), response->Status);
  if (!itemForLot) co_return response;

  // From here on a failure isn't the request's fault, so the remaining early returns report
  // UnknownError.
  response->Status = Statuses::UnknownError;
  // Calculated before the lot exists, so a failure here leaves nothing to undo.
  const std::optional<BigAmounts> tax = provider->CalculateLotTax(*itemForLot, *count, PricePerItem);
  if (!tax) {
    kLog.Error("Can't calculate tax");
    co_return response;
  }
  const MarketLotPtr lot = CreateLot(*provider, lotId, *itemForLot, *count, trader->Id, PricePerItem);
  if (!lot) co_return response;
  // From here on each way out deletes the lot unless PutOnSale succeeded, also when an awaited
  // step throws.
  NewLot newLot(provider->Lots(), lot);

  kLog.Info("Taking items from account (itemIds=({itemIds});itemCounts=({itemCounts}))", ItemIds, ItemCounts);
  const auto request = std::make_shared<TakeItemsFromAccountItemOperationRequest>();
  request->OperationId = OperationId;
  // The fee travels in the same request as the items, so both are taken in one step.
  request->Resources = MarketProviderUtils::TaxToResources(*tax);
  request->ItemIds = ItemIds;
  request->ItemCounts = ItemCounts;
  const auto taken = co_await AccountSteps::Take(
      *provider, request, requestId,
      "Can't take items from account (ErrorCode={ErrorCode};ErrorMessage={ErrorMessage};Status={Status})");
  if (!taken) co_return response;
  // Comes before PutOnSale, so the answer carries these changes even if the lot then fails to go
  // on sale.
  response->TakeFrom(*taken);
  if (!newLot.PutOnSale()) {
    // The items go back while the lot still exists; the guard deletes it when the coroutine
    // returns.
    co_await AccountSteps::GiveBack(*provider, OperationId, taken->TakenItems, lot->Id, requestId);
    co_return response;
  }
  // Must stay behind the failure branch, which already gives back the taken items themselves.
  std::vector<items::ItemWithContainerDto> cartridges = provider->CreateCartridges(taken->TakenItems);
  co_await AccountSteps::GiveBack(*provider, OperationId, std::move(cartridges), lot->Id, requestId);

  if (trader->Nickname.empty()) {
    kLog.Info("Updating empty nickname (nickname={nickname})", taken->AccountNickname);
    provider->Traders().UpdateNickname(trader->Id, taken->AccountNickname);
  }
  // Built after PutOnSale, so the lot's state is already ReadyToBuy.
  response->CreatedLot = MarketDataExtensions::ToDto(*lot, *trader, &configuration);
  response->SpentCurrencies = request->Resources;
  response->Status = Statuses::Success;
  co_return response;
}

}  // namespace meta::market
