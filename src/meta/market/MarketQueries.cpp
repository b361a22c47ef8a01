/*
 * Answers the market's queries: pages of lots, counts, the configuration and the caller's own
 * lots. Each execution makes a response first, checks what it needs, and then fills the response
 * from the provider's lots, traders or configuration. When a check fails, the response still goes
 * back, with its defaults, and the reason is only in the log. The static Create functions build
 * the requests that name a category or a template, and the Describe functions register the types
 * with their fields.
 */
#include "meta/market/MarketQueries.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/market/MarketProvider.h"

namespace meta::market {

using core::UniqueId;
using items::ItemOperationPtr;
using items::ItemsOperationContext;

// Copying the id ties a response to its request, so make every response through here, even one
// that is returned after a failed check.
template <class TResponse>
static std::shared_ptr<TResponse> CreateResponse(const AbstractMarketOperationRequest& request) {
  auto response = std::make_shared<TResponse>();
  response->OperationId = request.OperationId;
  return response;
}

// Returns the market of the context, or null, with an error in the log, when it has none.
static IMarketProvider* GetProvider(const ItemsOperationContext& context, const engine::Logger& logger) {
  IMarketProvider* provider = context.MarketProvider();
  if (!provider) logger.Error("Incorrect context configuration");
  return provider;
}

// Whether a request names either a category or a template, and not both.
static bool HasOneSubject(const UniqueId& categoryId, const UniqueId& itemTemplateId) {
  // Comparing the two flags works as an exclusive or: with one id set they differ, while with none
  // (true, true) or both (false, false) they are equal and the request is refused.
  return categoryId.IsEmpty() != itemTemplateId.IsEmpty();
}

// Logs both ids, since the error stands for two cases: none is set, or both are.
static void LogWrongSubject(const engine::Logger& logger, const UniqueId& categoryId, const UniqueId& itemTemplateId) {
  logger.Error(
      "Incorrect operation parameters, CategoryId XOR ItemTemplateId required "
      "(CategoryId={CategoryId};ItemTemplateId={ItemTemplateId})",
      categoryId, itemTemplateId);
}

// Call it only after HasOneSubject has passed. With both ids the template would be ignored, and
// with none the count would be for an empty template id.
static int32_t CountLots(const ILots& lots, const UniqueId& categoryId, const UniqueId& itemTemplateId) {
  return categoryId.IsEmpty() ? lots.GetLotsCountForItemTemplate(itemTemplateId)
                              : lots.GetLotsCountForCategory(categoryId);
}

// --- A page of lots

std::shared_ptr<GetLotsToBuyItemOperationRequest> GetLotsToBuyItemOperationRequest::CreateForCategory(
    const UniqueId& categoryId, int32_t pageNumber) {
  // ItemTemplateId is left alone, because CanExecute refuses a request with both ids.
  auto request = std::make_shared<GetLotsToBuyItemOperationRequest>();
  request->CategoryId = categoryId;
  request->PageNumber = pageNumber;
  return request;
}

std::shared_ptr<GetLotsToBuyItemOperationRequest> GetLotsToBuyItemOperationRequest::CreateForItemTemplate(
    const UniqueId& itemTemplateId, int32_t pageNumber) {
  auto request = std::make_shared<GetLotsToBuyItemOperationRequest>();
  request->ItemTemplateId = itemTemplateId;
  request->PageNumber = pageNumber;
  return request;
}

// Looks only at the request's own fields, so the answer doesn't depend on the context or the
// sender.
bool GetLotsToBuyItemOperationRequest::CanExecute(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  return HasOneSubject(CategoryId, ItemTemplateId);
}

// Finds the templates to search, fetches one page of their lots, and turns each row into a dto.
// The number of pages is worked out only along with the first page.
engine::Task<ItemOperationPtr> GetLotsToBuyItemOperationRequest::ExecuteAuthoritativeAsync(
    ItemsOperationContext& context, core::ConnectionIdPtr sender) {
  static const engine::Logger kLog = engine::Logger::Get("GetLotsToBuyItemOperationRequest");
  const auto response = CreateResponse<GetLotsToBuyItemOperationResponse>(*this);
  if (!CanExecute(context, sender)) {
    LogWrongSubject(kLog, CategoryId, ItemTemplateId);
    co_return response;
  }
  IMarketProvider* provider = GetProvider(context, kLog);
  if (!provider) co_return response;
  const ILots& lots = provider->Lots();
  // A negative number is read as the first page, and so gets the number of pages too.
  const int32_t page = std::max(PageNumber, 0);
  // For later pages PagesCount keeps its default, so a client has to remember the number that came
  // with page 0.
  if (page == 0) {
    // 64 bits keep the rounding below from overflowing for a count near the limit of int32_t.
    const int64_t count = CountLots(lots, CategoryId, ItemTemplateId);
    // Rounds up, so that a partly filled last page counts. If kPageSize were 10, 21 lots would
    // give (21 + 9) / 10 = 3 pages, 20 would give 2, and 0 would give 0.
    response->PagesCount = static_cast<int32_t>((count + kPageSize - 1) / kPageSize);
  }
  // Starts as a list of the one template. For a category the whole list is replaced, so the empty
  // ItemTemplateId doesn't get into the search.
  std::vector<UniqueId> templates{ItemTemplateId};
  if (!CategoryId.IsEmpty()) templates = lots.GetItemTemplatesForCategory(CategoryId);
  const MarketConfigurationData& configuration = provider->GetMarketConfiguration();
  const UniqueId accountId = provider->AccountId();
  for (LotProjection& row : lots.GetLotsOnPage(templates, page, kPageSize)) {
    // Only the caller's own lots are converted with the configuration; the others get null.
    // GetSlotsItemOperationRequest passes it for all its lots, as they are all the caller's.
    const bool isOwn = row.Lot->TraderId == accountId;
    // A row has only the rating and the name of its trader, so a temporary trader with the id and
    // rating serves for the conversion. Its list of lots is empty and must not be taken for the
    // real one.
    const MarketTraderTable trader{.Id = row.Lot->TraderId, .Rating = row.TraderRating, .Nickname = {}, .Lots = {}};
    MarketLotDto dto = MarketDataExtensions::ToDto(*row.Lot, trader, isOwn ? &configuration : nullptr);
    // The name is put in after the conversion, as the temporary trader has none. It can be moved
    // out because the row belongs to this page alone, unlike row.Lot, which is shared with the
    // store and must not be changed here.
    dto.TraderNickname = std::move(row.TraderNickname);
    response->Lots.push_back(std::move(dto));
  }
  co_return response;
}

// --- Counts

std::shared_ptr<GetLotsCountItemOperationRequest> GetLotsCountItemOperationRequest::CreateForCategory(
    const UniqueId& categoryId) {
  // As for a page of lots, one id is set and the other is left alone.
  auto request = std::make_shared<GetLotsCountItemOperationRequest>();
  request->CategoryId = categoryId;
  return request;
}

std::shared_ptr<GetLotsCountItemOperationRequest> GetLotsCountItemOperationRequest::CreateForItemTemplate(
    const UniqueId& itemTemplateId) {
  auto request = std::make_shared<GetLotsCountItemOperationRequest>();
  request->ItemTemplateId = itemTemplateId;
  return request;
}

// Prints both ids, though one of them is empty in a valid request, so a wrong one can be
// recognised in the log.
std::string GetLotsCountItemOperationRequest::ToString() const {
  return "GetLotsCountItemOperationRequest(OperationId=" + std::to_string(OperationId) +
         ";CategoryId=" + CategoryId.ToString() + ";ItemTemplateId=" + ItemTemplateId.ToString() + ")";
}

bool GetLotsCountItemOperationRequest::CanExecute(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  return HasOneSubject(CategoryId, ItemTemplateId);
}

// All paths meet at the one co_return. A wrong subject or a missing provider is logged and leaves
// Count at its default.
engine::Task<ItemOperationPtr> GetLotsCountItemOperationRequest::ExecuteAuthoritativeAsync(
    ItemsOperationContext& context, core::ConnectionIdPtr sender) {
  static const engine::Logger kLog = engine::Logger::Get("GetLotsCountItemOperationRequest");
  const auto response = CreateResponse<GetLotsCountItemOperationResponse>(*this);
  if (!CanExecute(context, sender)) {
    LogWrongSubject(kLog, CategoryId, ItemTemplateId);
  } else if (IMarketProvider* provider = GetProvider(context, kLog)) {
    // The page query counts through the same function, so both treat a category or a template
    // alike.
    response->Count = CountLots(provider->Lots(), CategoryId, ItemTemplateId);
  }
  co_return response;
}

std::shared_ptr<GetLotsCountInsideCategoryItemOperationRequest>
GetLotsCountInsideCategoryItemOperationRequest::CreateForCategory(const UniqueId& categoryId) {
  auto request = std::make_shared<GetLotsCountInsideCategoryItemOperationRequest>();
  request->CategoryId = categoryId;
  return request;
}

std::string GetLotsCountInsideCategoryItemOperationRequest::ToString() const {
  return "GetLotsCountInsideCategoryItemOperationRequest(OperationId=" + std::to_string(OperationId) +
         ";CategoryId=" + CategoryId.ToString() + ")";
}

// There is no choice of subject here, so a category id is all that is needed.
bool GetLotsCountInsideCategoryItemOperationRequest::CanExecute(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  return !CategoryId.IsEmpty();
}

engine::Task<ItemOperationPtr> GetLotsCountInsideCategoryItemOperationRequest::ExecuteAuthoritativeAsync(
    ItemsOperationContext& context, core::ConnectionIdPtr sender) {
  static const engine::Logger kLog = engine::Logger::Get("GetLotsCountInsideCategoryItemOperationRequest");
  const auto response = CreateResponse<GetLotsCountInsideCategoryItemOperationResponse>(*this);
  if (!CanExecute(context, sender)) {
    kLog.Error("Incorrect operation parameters, CategoryId required (CategoryId={CategoryId})", CategoryId);
  } else if (IMarketProvider* provider = GetProvider(context, kLog)) {
    // The keys can be categories or templates, depending on the category asked for. The response
    // has no field that says which, so the client has to know it from the category.
    response->IdToCount = provider->Lots().GetLotsCountInsideCategory(CategoryId);
  }
  co_return response;
}

// --- Configuration of the market, and the caller's own lots

engine::Task<ItemOperationPtr> GetMarketConfigurationItemOperationRequest::ExecuteAuthoritativeAsync(
    ItemsOperationContext& context, core::ConnectionIdPtr) {
  static const engine::Logger kLog = engine::Logger::Get("GetMarketConfigurationItemOperationRequest");
  const auto response = CreateResponse<GetMarketConfigurationItemOperationResponse>(*this);
  const IMarketProvider* provider = GetProvider(context, kLog);
  if (!provider) co_return response;
  // An exception is logged and goes no further, so the client still gets a response, but without a
  // configuration.
  try {
    const MarketConfigurationData& configuration = provider->GetMarketConfiguration();
    // Clients get a selection and not the whole configuration: DefaultRating, for example, isn't
    // copied. A new setting reaches them only when it is added here as well.
    MarketConfigurationForClientDto dto;
    dto.MarketUnlockRequirement = configuration.MarketUnlockRequirement;
    dto.PlaceLotUnlockRequirement = configuration.PlaceLotUnlockRequirement;
    dto.PlaceLotRestriction = configuration.PlaceLotRestriction;
    dto.PlaceLotUnlockRequirementMessage = configuration.PlaceLotUnlockRequirementMessage;
    dto.MarketUnlockRequirementMessage = configuration.MarketUnlockRequirementMessage;
    dto.LotAlreadyBoughtMessage = configuration.LotAlreadyBoughtMessage;
    dto.PlaceLotCommissions = configuration.PlaceLotCommissions;
    dto.LotCancellationTimeout = configuration.LotCancelationTimeout;
    // Set as the last step, so that an exception while copying can't leave a half-filled
    // configuration in the response.
    response->Configuration = std::make_shared<MarketConfigurationForClientDto>(std::move(dto));
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Can't get market configuration");
  }
  co_return response;
}

// Reads the account's trader, derives the rating and the slots, and lists the lots on sale. The
// account comes from the provider, so the request can't name another one.
engine::Task<ItemOperationPtr> GetSlotsItemOperationRequest::ExecuteAuthoritativeAsync(ItemsOperationContext& context,
                                                                                       core::ConnectionIdPtr) {
  static const engine::Logger kLog = engine::Logger::Get("GetSlotsItemOperationRequest");
  const auto response = CreateResponse<GetSlotsItemOperationResponse>(*this);
  IMarketProvider* provider = GetProvider(context, kLog);
  if (!provider) co_return response;
  // This lookup makes no trader for an unknown account, which CreateOrGetWithLots would do, so a
  // mere query leaves the stored traders as they are.
  const MarketTraderPtr trader = provider->Traders().GetTraderWithLots(provider->AccountId());
  const MarketConfigurationData& configuration = provider->GetMarketConfiguration();
  // Has to come before SlotsCount, which is computed from it. An unknown trader gets the default
  // rating and its slots, with an empty list of lots.
  response->TraderRating = trader ? trader->Rating : configuration.DefaultRating;
  response->SlotsCount = configuration.GetSlotsCountByRating(response->TraderRating);
  if (!trader) co_return response;
  for (const MarketLotPtr& lot : trader->Lots) {
    // Lots in another state are left out and only logged; nothing is repaired here. They don't
    // change SlotsCount, which depends on the rating alone.
    if (lot->IsOffered()) {
      response->Lots.push_back(MarketDataExtensions::ToDto(*lot, *trader, &configuration));
    } else {
      kLog.Warn("Potential hanged lot (LotId={LotId};LotState={LotState})", lot->Id, lot->State);
    }
  }
  co_return response;
}

// --- Descriptions

void GetLotsToBuyItemOperationRequest::Describe(engine::TypeBuilder<GetLotsToBuyItemOperationRequest>& t) {
  // The registered names are strings of their own, so renaming a member in C++ doesn't change
  // them.
  t.TypeId("GetLotsToBuyItemOperationRequest").Base<AbstractMarketOperationRequest>();
  t.Field("CategoryId", &GetLotsToBuyItemOperationRequest::CategoryId);
  t.Field("ItemTemplateId", &GetLotsToBuyItemOperationRequest::ItemTemplateId);
  t.Field("PageNumber", &GetLotsToBuyItemOperationRequest::PageNumber);
}

void GetLotsToBuyItemOperationResponse::Describe(engine::TypeBuilder<GetLotsToBuyItemOperationResponse>& t) {
  t.TypeId("GetLotsToBuyItemOperationResponse").Base<items::AbstractItemOperationResponse>();
  t.Field("PagesCount", &GetLotsToBuyItemOperationResponse::PagesCount);
  t.Field("Lots", &GetLotsToBuyItemOperationResponse::Lots);
}

// Both ids are registered, so the executing side can check for itself that just one is set.
void GetLotsCountItemOperationRequest::Describe(engine::TypeBuilder<GetLotsCountItemOperationRequest>& t) {
  t.TypeId("GetLotsCountItemOperationRequest").Base<AbstractMarketOperationRequest>();
  t.Field("CategoryId", &GetLotsCountItemOperationRequest::CategoryId);
  t.Field("ItemTemplateId", &GetLotsCountItemOperationRequest::ItemTemplateId);
}

void GetLotsCountItemOperationResponse::Describe(engine::TypeBuilder<GetLotsCountItemOperationResponse>& t) {
  t.TypeId("GetLotsCountItemOperationResponse").Base<items::AbstractItemOperationResponse>();
  t.Field("Count", &GetLotsCountItemOperationResponse::Count);
}

void GetLotsCountInsideCategoryItemOperationRequest::Describe(
    engine::TypeBuilder<GetLotsCountInsideCategoryItemOperationRequest>& t) {
  t.TypeId("GetLotsCountInsideCategoryItemOperationRequest").Base<AbstractMarketOperationRequest>();
  t.Field("CategoryId", &GetLotsCountInsideCategoryItemOperationRequest::CategoryId);
}

void GetLotsCountInsideCategoryItemOperationResponse::Describe(
    engine::TypeBuilder<GetLotsCountInsideCategoryItemOperationResponse>& t) {
  t.TypeId("GetLotsCountInsideCategoryItemOperationResponse").Base<items::AbstractItemOperationResponse>();
  t.Field("IdToCount", &GetLotsCountInsideCategoryItemOperationResponse::IdToCount);
}

// Has no fields of its own, as the answer depends only on the provider.
void GetMarketConfigurationItemOperationRequest::Describe(
    engine::TypeBuilder<GetMarketConfigurationItemOperationRequest>& t) {
  t.TypeId("GetMarketConfigurationItemOperationRequest").Base<AbstractMarketOperationRequest>();
}

// A reader has to expect Configuration to be unset, which happens when there is no provider or
// reading failed.
void GetMarketConfigurationItemOperationResponse::Describe(
    engine::TypeBuilder<GetMarketConfigurationItemOperationResponse>& t) {
  t.TypeId("GetMarketConfigurationItemOperationResponse").Base<items::AbstractItemOperationResponse>();
  t.Field("Configuration", &GetMarketConfigurationItemOperationResponse::Configuration);
}

void GetSlotsItemOperationRequest::Describe(engine::TypeBuilder<GetSlotsItemOperationRequest>& t) {
  t.TypeId("GetSlotsItemOperationRequest").Base<AbstractMarketOperationRequest>();
}

// SlotsCount is the total for the rating, with the slots taken by Lots included.
void GetSlotsItemOperationResponse::Describe(engine::TypeBuilder<GetSlotsItemOperationResponse>& t) {
  t.TypeId("GetSlotsItemOperationResponse").Base<items::AbstractItemOperationResponse>();
  t.Field("SlotsCount", &GetSlotsItemOperationResponse::SlotsCount);
  t.Field("TraderRating", &GetSlotsItemOperationResponse::TraderRating);
  t.Field("Lots", &GetSlotsItemOperationResponse::Lots);
}

}  // namespace meta::market
