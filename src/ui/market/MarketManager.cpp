/*
 * Keeps the market's state in one pointer, _configuration: it is filled when the market answers
 * the request of Initialize, and a failure that closes the market sets it back to null. Both
 * changes pass through InitializeSettings, which publishes the event. Requests go on to
 * IMarketRequests, and their error codes decide whether the market closes. The rules for sellers
 * combine the configuration with MarketProviderUtils. RegisterConfigVars has to run before
 * Disabled or Initialize, as these read a pointer that it sets.
 */
#include "ui/market/MarketManager.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "core/serial/TypeResolver.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/EconomicComponents.h"
#include "items/data/GameplayConstantsData.h"
#include "items/data/UnclassifiedGameParametersData.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/spawn/SpawnPointItemsHelper.h"
#include "meta/account/AccountContext.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/lobby/MarketLotsRequester.h"
#include "meta/market/MarketCategoryToItemTemplatesMapper.h"
#include "meta/market/MarketComponents.h"
#include "meta/market/MarketDtos.h"
#include "meta/market/MarketProviderUtils.h"
#include "meta/market/TradersManager.h"
#include "meta/payments/IWallet.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/items/views/item/UiItemsManager.h"

namespace ui {

namespace market = meta::market;
using core::ConfigVar;
using core::UniqueId;
using engine::Task;
using items::ErrorCodes;
using items::ItemPtr;

static const engine::Logger kLog = engine::Logger::Get("MarketManager");

static ConfigVar* disabledVar = nullptr;
ConfigVar* MarketManager::ShowItemCategoriesWithoutLots = nullptr;

void MarketConfigurationChangedEventArgs::Describe(engine::TypeBuilder<MarketConfigurationChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void MarketManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  // Switched off by default: with no other value set, Initialize sends no request and the market
  // stays closed.
  vars.RegisterConfigVar(disabledVar, {"game.market.disabled", "true", "Disable Black Market feature"});
  vars.RegisterConfigVar(ShowItemCategoriesWithoutLots, {"game.market.show_item_categories_without_lots", "false",
                                                         "Show item preview in categories without lots"});
}

MarketManager::MarketManager(const Services& services)
    : _services(services),
      _categoryTree(services.UiItemsManager.CreateWithoutRegistration(services.GameParameters.MarketCategories)) {
  if (!_categoryTree) kLog.Error("Can't find categories root, check Template ID in Unclassified Data repository");
}

MarketManager::~MarketManager() {
  // The base class's destructor runs only after the members are gone, so tasks that still use
  // _services or _configuration have to end here.
  EndTasks();
}

void MarketManager::InitializeFrom(std::shared_ptr<meta::AccountContext> accountContext) {
  _accountContext = std::move(accountContext);
}

bool MarketManager::Disabled() {
  return disabledVar->BoolValue();
}

// --- Configuration

void MarketManager::Initialize() {
  if (!Disabled()) RequestConfiguration();
}

Task<> MarketManager::RequestConfiguration() {
  Configuration configuration = co_await _services.MarketRequests.GetMarketSettings();
  InitializeSettings(std::move(configuration));
}

void MarketManager::InitializeSettings(Configuration configuration) {
  // Stored before the event goes out, so that a handler that asks IsAvailable sees the new state.
  _configuration = std::move(configuration);
  _services.EventPublisher.Publish(MarketConfigurationChangedEventArgs());
}

// Closes the market after a failed request. Many requests can fail together, but only the first one publishes an event.
void MarketManager::Close() {
  // A failure before the rules have arrived changes nothing, so the answer to Initialize's request
  // can still open the market.
  if (_configuration) InitializeSettings(nullptr);
}

const items::IItemsFilter* MarketManager::PlaceLotRestriction() const {
  // Borrowed from _configuration: don't hold the pointer across a co_await, since Close may
  // release the object meanwhile.
  return _configuration ? _configuration->PlaceLotRestriction.get() : nullptr;
}

// --- Categories

void MarketManager::UpdateCategory(items::Item& categoryItem) {
  const auto* category = categoryItem.GetComponent<items::FleaMarketCategory>();
  // Entries that are already there end the call, so a category isn't filled twice. A category item
  // must have a container.
  if (!category || categoryItem.Container()->ItemsCount() > 0) return;
  AddMarketRarity(categoryItem);
  if (const ItemPtr allLots = _services.UiItemsManager.CreateWithoutRegistration(categoryItem.TemplateId())) {
    // Without the component, UpdateCategory returns at once for this entry, so it isn't filled
    // like the category whose template it shares.
    allLots->TryRemoveComponent<items::FleaMarketCategory>();
    AddMarketRarity(*allLots);
    AddEntry(categoryItem, *allLots);
  }

  const items::IItemsFilter* restriction = PlaceLotRestriction();
  const auto& templates = _services.ItemTemplates.GetAllData();
  for (const auto& itemTemplate : templates) {
    // The two filters work in opposite ways: the category's filter names what belongs in it, the
    // restriction what can't be sold. A template that matches both is left out, and with both null
    // each template passes.
    if (!items::IsNullOrCompatible(category->ItemsFilter(), *itemTemplate) ||
        (restriction && restriction->IsCompatible(*itemTemplate)))
      continue;
    const ItemPtr entry = _services.UiItemsManager.CreateWithoutRegistration(itemTemplate->Id());
    if (!entry) continue;
    if (!AddEntry(categoryItem, *entry)) {
      kLog.Error("Category of the market is full (CategoryId={CategoryId};ItemTemplateId={ItemTemplateId})",
                 categoryItem.TemplateId(), itemTemplate->Id());
      return;
    }
    // A subcategory isn't filled here: its own call of UpdateCategory does that, so the tree grows
    // level by level.
    if (entry->HasComponent<items::FleaMarketCategory>()) {
      AddMarketRarity(*entry);
    } else {
      items::SpawnPointItemsHelper::InitializeItemByDefaults(_services.UiItemsManager.Manager(), *entry, templates);
    }
  }
}

// False means that the category didn't take the entry. UpdateCategory ignores that for the entry
// of all lots, and stops filling at any other.
bool MarketManager::AddEntry(items::Item& category, items::Item& entry) {
  if (entry.IsContainer()) entry.Container()->SetInspected(true);
  return category.Container()->AddItem(entry);
}

void MarketManager::AddMarketRarity(items::Item& item) const {
  const items::RarityComponentData rarity{.RarityId = _services.GameParameters.MarketCategoryRarity};
  item.AddComponent(std::make_unique<items::RarityComponent>(rarity));
}

Task<int32_t> MarketManager::GetLotsCount(UniqueId templateId) {
  const auto count = co_await _services.MarketRequests.GetLotsCount(templateId);
  // Here each error closes the market, not only ServiceUnavailable as in CloseIfUnavailable. A 0
  // can thus mean no lots or a failure; after a failure IsAvailable is false.
  if (count.Error == ErrorCodes::None) co_return count.Value;
  Close();
  co_return 0;
}

Task<std::optional<MarketManager::LotsCounts>> MarketManager::GetLotsCountInsideCategory(ItemPtr category) {
  auto counts = co_await _services.MarketRequests.GetLotsCountInsideCategory(std::move(category));
  // A member of a local isn't moved by itself: without std::move the whole map would be copied.
  // The optional keeps a failure apart from an empty map.
  if (counts.Error == ErrorCodes::None) co_return std::move(counts.IdToCount);
  Close();
  co_return std::nullopt;
}

// --- Lots

void MarketManager::CloseIfUnavailable(ErrorCodes error) {
  // Other errors concern one request, such as a lot that is gone, and leave the market open.
  if (error == ErrorCodes::ServiceUnavailable) Close();
}

Task<MarketManager::LotsPage> MarketManager::GetItemsToBuy(UniqueId templateId, int32_t page) {
  LotsPage answer = co_await _services.MarketRequests.GetLotsToBuy(templateId, page);
  // Closed before the answer is handed on, so a caller that sees ServiceUnavailable finds
  // IsAvailable already false.
  CloseIfUnavailable(answer.Error);
  co_return answer;
}

Task<MarketManager::Slots> MarketManager::RequestSlots(bool noCache) {
  Slots slots = co_await _services.MarketRequests.GetSlots(noCache);
  CloseIfUnavailable(slots.Error);
  co_return slots;
}

Task<MarketManager::SlotsCount> MarketManager::GetSlotsCount() {
  const Slots slots = co_await RequestSlots(false);
  // The player's rating is stored under the id of the wallet, where GetOwnRating looks for it. On
  // errors it is unknown, so the stored one stays.
  if (slots.Error == ErrorCodes::None) _services.TradersManager.UpdateTrader(_services.Wallet.Id(), slots.Rating, "");
  co_return SlotsCount{static_cast<int32_t>(slots.Lots.size()), slots.SlotsCount, slots.Rating, slots.Error};
}

Task<MarketManager::OperationResult> MarketManager::Buy(UniqueId lotId, int32_t count) {
  return _services.MarketRequests.BuyLot(lotId, count);
}

Task<MarketManager::OperationResult> MarketManager::CancelLot(UniqueId lotId) {
  OperationResult result = co_await _services.MarketRequests.CancelLot(lotId);
  CloseIfUnavailable(result.ErrorInfo.ErrorCode);
  co_return result;
}

Task<MarketManager::OperationResult> MarketManager::CreateLot(std::vector<UniqueId> itemIds,
                                                              items::PriceDto pricePerItem) {
  std::vector<int32_t> counts;
  const items::Item* first = nullptr;
  for (const UniqueId& id : itemIds) {
    // The first item is checked alone and the others against it: for A, B and C that means A, then
    // B with A, then C with A. One refusal ends the call before a request is sent.
    if (!CanAddToLot(first, id)) co_return OperationResult{.ErrorInfo = ErrorCodes::NotCompatibleFilter};
    // Can't be null: CanAddToLot has just found the same id.
    const items::Item& item = *_services.ItemsManager.Find(id);
    if (!first) first = &item;
    // The counts run parallel to itemIds: stacks of 30 and 12 units give {30, 12}, in the order of
    // the ids.
    counts.push_back(items::ItemUtils::GetQuantity(item));
  }
  const Task<OperationResult> placed =
      _services.MarketRequests.CreateLot(std::move(itemIds), std::move(counts), std::move(pricePerItem));
  OperationResult result = co_await placed;
  CloseIfUnavailable(result.ErrorInfo.ErrorCode);
  co_return result;
}

// --- Rules for sellers

bool MarketManager::CanAddToLot(const items::Item* alreadyInLot, const UniqueId& itemId) const {
  const items::Item* item = _services.ItemsManager.Find(itemId);
  // The order of the conditions matters: a missing item ends the check before anything reads it,
  // and alreadyInLot is only read when there is one.
  return item && market::MarketProviderUtils::CanSell(*item, PlaceLotRestriction()) &&
         (!alreadyInLot || market::MarketProviderUtils::CanSellInOneLot(*alreadyInLot, *item));
}

std::optional<items::PriceDto> MarketManager::GetBasePrice(const items::Item& item) const {
  return market::MarketProviderUtils::ConfigureBasePrice(_services.ItemsManager, _services.ShopSettings, item);
}

std::optional<market::BigAmounts> MarketManager::CalculateFee(const items::Item* item, int32_t quantity,
                                                              const items::PriceDto& price) const {
  // Without a configuration there are no commissions to calculate with. SellMarketController takes
  // a missing fee as one that can be paid.
  if (!item || !_configuration || price.Items.empty()) return std::nullopt;
  return market::MarketProviderUtils::CalculateLotTax(*item, quantity, price, _configuration->PlaceLotCommissions,
                                                      _services.ItemsManager, _services.ShopSettings);
}

bool MarketManager::CanPay(const market::BigAmounts& fee) const {
  return _services.Wallet.CanDecreaseCurrencies({market::MarketProviderUtils::TaxToResources(fee)});
}

engine::UtcTime MarketManager::CalculateLotReturnTime() const {
  // While the market is closed the timeout counts as 0, and the result is the current time.
  return core::DateTimeUtils::UtcNow() + (_configuration ? _configuration->LotCancellationTimeout : 0);
}

// --- Conditions and account

TabBarChecker::Availability MarketManager::ValidateMarketUnlockRequirement() const {
  if (!_configuration) return RefuseWhileClosed();
  return Validate(_configuration->MarketUnlockRequirement, _configuration->MarketUnlockRequirementMessage);
}

TabBarChecker::Availability MarketManager::ValidatePlaceLotUnlockRequirement() const {
  if (!_configuration) return RefuseWhileClosed();
  return Validate(_configuration->PlaceLotUnlockRequirement, _configuration->PlaceLotUnlockRequirementMessage);
}

TabBarChecker::Availability MarketManager::RefuseWhileClosed() {
  const auto& texts = battle::LocalizationConstantsAsset::Instance()->Market;
  return {.IsAvailable = false, .ErrorMessage = texts.MarketIsCurrentlyUnavailable};
}

TabBarChecker::Availability MarketManager::Validate(const items::ItemsFilterPtr& requirement,
                                                    const core::LocalizedReference& message) const {
  // An empty Availability means yes, so a market without a requirement is open to everybody.
  if (!requirement) return {};
  const items::Item* account =
      _accountContext ? _accountContext->GetOrCreateAccountItemCachedOneFrameMightHaveConsequencesOrNot() : nullptr;
  // Without an account the requirement counts as not met, and the refusal below follows.
  if (account && requirement->IsCompatible(*account)) return {};
  engine::LocalizedString text = core::LocalizationUtils::CreateLocalizedString(message);
  _services.LocalizationHelper.AddVariableFromFilter(text, *requirement);
  return {.IsAvailable = false, .ErrorMessage = std::move(text)};
}

std::string MarketManager::GetBalance() const {
  return _services.Wallet.GetCurrenciesAsString();
}

float MarketManager::GetOwnRating() const {
  const auto* trader = _services.TradersManager.TryGetTrader(_services.Wallet.Id());
  return trader ? trader->Rating : 0;
}

std::optional<core::LocalizedReference> MarketManager::GetLotAlreadyBoughtMessage() const {
  if (!_configuration) return std::nullopt;
  return _configuration->LotAlreadyBoughtMessage;
}

// --- MarketBuilderExtensions

void MarketBuilderExtensions::RegisterMarket(engine::ScopeBuilder& builder) {
  builder.Single<market::MarketCategoryToItemTemplatesMapper, items::IItemTemplatesRepository,
                 items::IUnclassifiedGameParametersDataRepository>();
  // The scope offers the requester only as IMarketRequests, so that its users, such as
  // MarketManager, depend on the interface alone.
  builder
      .Single<market::MarketLotsRequester, items::IItemsOperationProcessor, core::TypeResolver, items::IItemsManager,
              market::TradersManager, meta::LobbyShopManager, core::EventManager,
              market::MarketCategoryToItemTemplatesMapper>()
      .OnlyAs<market::IMarketRequests>();
  builder.Make<market::TradersManager>([](engine::Scope& scope) {
    return std::make_unique<market::TradersManager>(
        scope.Get<items::IItemsManager>(), scope.Get<items::IUnclassifiedGameParametersDataRepository>().GetData(),
        scope.Get<meta::IWallet>());
  });
  builder.Single<market::NpcMarketInitializer, market::TradersManager, meta::INpcBioDataRepository>().EntryPoint();
  builder
      .Make<MarketManager>([](engine::Scope& scope) {
        // MarketManager copies this struct, but the struct holds references: what GetData returns
        // has to live as long as the manager.
        return std::make_unique<MarketManager>(MarketManager::Services{
            .ItemTemplates = scope.Get<items::IItemTemplatesRepository>(),
            .ItemsManager = scope.Get<items::IItemsManager>(),
            .UiItemsManager = scope.Get<IUiItemsManager>(),
            .GameParameters = scope.Get<items::IUnclassifiedGameParametersDataRepository>().GetData(),
            .ShopSettings = scope.Get<items::IGameplayConstantsDataRepository>().GetData().ShopSettings,
            .MarketRequests = scope.Get<market::IMarketRequests>(),
            .TradersManager = scope.Get<market::TradersManager>(),
            .Wallet = scope.Get<meta::IWallet>(),
            .EventPublisher = scope.Get<core::IEventPublisher>(),
            .LocalizationHelper = scope.Get<LocalizationHelper>()});
      })
      .EntryPoint();
}

}  // namespace ui
