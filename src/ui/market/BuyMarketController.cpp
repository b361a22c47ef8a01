/*
 * Runs the buying side of the market by publishing into _marketView, to which the view is bound.
 * SetCategory either requests the subcategories or publishes page 0, and a subscription to the
 * page number then requests the offers. Both kinds of request share _request, so the latest one
 * replaces the one before. A purchase runs apart from them: Buy updates the list when the answer
 * comes and then tries to open the letter with the goods. InjectFrom comes first, then
 * SetSelectionController and InitializeFrom, and only then may the screen open.
 */
#include "ui/market/BuyMarketController.h"

#include "battle/client/photostudio/IPhotoStudio.h"
#include "core/config/ConfigVar.h"
#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/process/FrameClock.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/EconomicComponents.h"
#include "items/mailbox/ItemsReward.h"
#include "items/model/BaseComponent.h"
#include "meta/market/MarketComponents.h"
#include "meta/market/TradersManager.h"
#include "meta/payments/IWallet.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/screens/information/ItemViewDataMappers.h"
#include "ui/items/views/interactions/BuyCommodityController.h"
#include "ui/items/views/interactions/ItemBuyButtonController.h"
#include "ui/market/MarketCategories.h"
#include "ui/market/MarketLotMapper.h"
#include "ui/rewards/ClaimLetterItemsController.h"
#include "ui/screens/UiManager.h"

namespace ui {

using items::ErrorCodes;
using meta::market::MarketLotComponent;

static constexpr float kRefreshCooldown = 30;  // seconds

void BuyMarketController::Describe(engine::TypeBuilder<BuyMarketController>& t) {
  using Self = BuyMarketController;
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &Self::_view);
  t.Field("_claimItemsController", &Self::_claimItemsController);
  t.Field("_cantDecreaseBalanceMessage", &Self::_cantDecreaseBalanceMessage);
  t.Field("_doYouWantToCancelLotMessage", &Self::_doYouWantToCancelLotMessage);
  t.Field("_confirmMessage", &Self::_confirmMessage);
  t.Field("_allItemsCategoryLocalizedName", &Self::_allItemsCategoryLocalizedName);
}

void BuyMarketController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_market, _uiManager);
  auto& photoStudio = scope.Get<battle::IPhotoStudio>();
  const auto& wallet = scope.Get<meta::IWallet>();

  _marketView.Items.AddSelection(_marketView.SelectedItemIndex, {.CanBeDeselected = true})
      .AddController(std::make_shared<ItemInfoController>(photoStudio, ItemInfoController::Options()))
      .AddController(std::make_shared<MarketCategoryInfoMapper>(*_market, _allItemsCategoryLocalizedName));

  // These controllers handle the item within an offer; MarketLotMapper below receives them as one,
  // next to those for the seller, the player's own offers and the buy button.
  const auto lotItems = std::make_shared<CompositeController<items::ItemPtr, ItemViewData>>();
  lotItems
      ->AddController(
          std::make_shared<ItemEventsHandlerMapper>(_selectionController, _dragController, _highlightingDataProvider))
      .AddController(
          std::make_shared<ItemInfoController>(photoStudio, ItemInfoController::Options{.InteractionEnabled = true}))
      .AddController(std::make_shared<ItemPriceController>());
  // The dialog for the amount and the confirmation ends in Buy, which does the actual work.
  const auto buying = std::make_shared<BuyCommodityController>(
      BuyCommodityController::Messages{_cantDecreaseBalanceMessage, _confirmMessage, {}},
      scope.Get<ItemMessageBoxController>(), *_uiManager,
      [this](items::ItemPtr lot, int32_t count) { return Buy(std::move(lot), count); }, wallet);
  _canBuy.OnNext(true);
  _marketLotMapper = std::make_shared<MarketLotMapper>(
      std::make_shared<PlayerEntryMapper>(scope.Get<meta::market::TradersManager>()), lotItems,
      std::make_shared<OwnLotMapper>(*_uiManager, _doYouWantToCancelLotMessage, *_market, [this] { RefreshPage(); }),
      std::make_shared<ItemBuyButtonController>(scope.Get<core::EventManager>(), buying, wallet, _canBuy));
  _marketView.Lots.AddSelection(_marketView.SelectedLotIndex, {.CanBeDeselected = true})
      .AddController(_marketLotMapper);

  // No cooldown has been started yet. OnUpdate enables the button just at the end of one, so the
  // first value has to be set here.
  _marketView.RefreshAvailable.OnNext(true);
  _changes = {
      _marketView.SelectedItemIndex.Subscribe([this](std::optional<int32_t> index) { SelectCategory(index); }),
      _marketView.Pages.CurrentPage.Subscribe([this](int32_t page) { RequestItemsPage(page); }),
      _marketView.RefreshPage.Subscribe([this](const Unit&) {
        // The cooldown is checked here too, so the command has no effect during it, however it was
        // sent.
        if (_marketView.RefreshAvailable.Value()) RefreshPage();
      }),
      _marketView.CloseClaimItems.Subscribe([this](const Unit&) { CloseLetter(); }),
  };
}

// Needed before the first opening, because SetRequest uses the selection controller without a null
// check.
void BuyMarketController::SetSelectionController(IItemSelectionController& selection,
                                                 std::function<void()> onLetterClosed) {
  _selectionController.OnNext(&selection);
  _onLetterClosed = std::move(onLetterClosed);
}

// Relies on InjectFrom, which creates _marketLotMapper.
void BuyMarketController::InitializeFrom(const core::UniqueId& accountId, items::IItemsContainer& inventory) {
  _marketLotMapper->InitializeOwnAccountId(accountId);
  _claimItemsController->InitializeFrom(inventory, [this] { CloseLetter(); });
  View().Bind(_marketView);
}

void BuyMarketController::Shutdown() {
  SetVisible(false);
  _claimItemsController->Shutdown();
  // The view is unbound before the lists are emptied, so it needn't follow their removal.
  View().Clear();
  _marketView.Items.Clear();
  _marketView.Lots.Clear();
}

// --- Opening and closing

void BuyMarketController::OnBeforeOpen() {
  if (items::Item* root = _market->GetRootCategory()) SetCategory(root->shared_from_this());
}

void BuyMarketController::OnBeforeClose() {
  CloseLetter();
  // An empty task just stops the running one. That one then can't reset Loading itself, which is
  // why the next line does.
  SetRequest({});
  _marketView.Loading.OnNext(false);
}

bool BuyMarketController::Back() {
  // An open letter takes the step back for itself; the category stays until the next call.
  if (_claimItemsController->IsVisible()) {
    CloseLetter();
    return true;
  }
  const items::ItemPtr& category = _marketView.SelectedCategory.Value();
  if (!category || !category->HasParent()) return false;
  SetCategory(category->Parent()->shared_from_this());
  return true;
}

void BuyMarketController::OnUpdate() {
  const float cooldown = _marketView.RefreshCooldown.Value();
  if (cooldown <= 0) return;
  _marketView.RefreshCooldown.OnNext(cooldown - engine::FrameClock::Get().Delta());
  // Happens once per cooldown: with 0.01 s left and a frame of 0.016 s the value drops to -0.006
  // and the button is enabled, and the next frame leaves at the check above.
  if (_marketView.RefreshCooldown.Value() <= 0) _marketView.RefreshAvailable.OnNext(true);
}

// --- The categories

void BuyMarketController::SetCategory(const items::ItemPtr& category) {
  _market->UpdateCategory(*category);
  if (const auto* base = category->GetComponent<items::BaseComponent>())
    _marketView.CategoryName.OnNext(core::LocalizationUtils::CreateLocalizedString(base->LocalizedName()));
  // SelectedCategory and ShowItems have to be set before the page is published below, since
  // RequestItemsPage reads both.
  _marketView.SelectedCategory.OnNext(category);
  const bool isCategory = category->HasComponent<items::FleaMarketCategory>();
  _marketView.ShowItems.OnNext(!isCategory);
  // Nothing is known about the new list yet, so the message and the page buttons stay hidden until
  // OnListChanged.
  _marketView.NoItemsOnSale.OnNext(false);
  _marketView.PaginationVisible.OnNext(false);
  _marketView.Lots.Clear();
  // The subscription to the page starts the request. This counts on a notification even if the
  // page was 0 already.
  if (!isCategory) return _marketView.Pages.CurrentPage.OnNext(0);
  SetRequest(UpdateAvailableCategories(category));
}

// The old request is stopped so that a late answer can't fill the list of another category. New
// requests wait a frame before they touch the lists, which leaves time for this exchange.
void BuyMarketController::SetRequest(engine::Task<> request) {
  _request.Stop();
  _request = std::move(request);
  _selectionController.Value()->ResetSelection();  // closes the panel of an offer
}

void BuyMarketController::SelectCategory(std::optional<int32_t> index) {
  // Setting the index to nothing at the end calls this method again, and that call stops here.
  if (!index) return;
  // Holds its own pointer to the entry, as the list it came from can be refilled. The index is
  // cleared afterwards so that the same position can be chosen again.
  if (const items::ItemPtr entry = _marketView.Items.Map().FindDataById(*index)) SetCategory(entry);
  _marketView.SelectedItemIndex.OnNext(std::nullopt);
}

// Takes the category by value, to keep it alive while the coroutine waits.
engine::Task<> BuyMarketController::UpdateAvailableCategories(items::ItemPtr category) {
  co_await engine::NextFrame();  // the tapped category may still be handling its tap
  const auto request = _market->GetLotsCountInsideCategory(category);
  // An answer that is there at once doesn't bring up the loading sign.
  _marketView.Loading.OnNext(!request.IsFinished());
  const std::optional<MarketManager::LotsCounts> lotsCounts = co_await request;
  _marketView.Loading.OnNext(false);
  if (lotsCounts) {
    const bool showAll = MarketManager::ShowItemCategoriesWithoutLots->BoolValue();
    _marketView.Items.InitializeFrom(GetMarketEntries(*category, *lotsCounts, showAll));
  }
  OnListChanged();
}

// --- The offers of an item

void BuyMarketController::RequestItemsPage(int32_t page) {
  // The page number also changes hands while categories are shown, for instance through
  // RefreshPage; there it means nothing.
  if (!_marketView.ShowItems.Value()) return;
  SetRequest(UpdateLots(_marketView.SelectedCategory.Value()->TemplateId(), page));
}

engine::Task<> BuyMarketController::UpdateLots(core::UniqueId templateId, int32_t page) {
  co_await engine::NextFrame();  // a button of an offer may still be handling its click
  const auto request = _market->GetItemsToBuy(templateId, page);
  _marketView.Loading.OnNext(!request.IsFinished());
  const MarketManager::LotsPage answer = co_await request;
  _marketView.Loading.OnNext(false);
  _marketView.Lots.InitializeFrom(answer.Lots);
  if (answer.Error != ErrorCodes::None) {
    // MarketController tells that the market can't be reached.
    if (answer.Error != ErrorCodes::ServiceUnavailable) _uiManager->ShowMessageBox(answer.Error, true);
    // Skips OnListChanged, so a failed request isn't presented as an item that nobody sells.
    co_return;
  }
  // Set before the jump to page 0 below. That jump ends in SetRequest, which stops this very task,
  // so it has to be the last thing done here.
  _marketView.Pages.PagesCount.OnNext(answer.PagesCount);
  // Other players may have bought the offers of the last pages.
  if (answer.Lots.empty() && page > 0) co_return _marketView.Pages.CurrentPage.OnNext(0);
  OnListChanged();
}

// Expects the list to be filled already. An item with no offers gives the message and no page
// buttons; a category never gets page buttons.
void BuyMarketController::OnListChanged() {
  const bool showsLots = _marketView.ShowItems.Value();
  const bool isEmpty = (showsLots ? _marketView.Lots.Count() : _marketView.Items.Count()) == 0;
  _marketView.NoItemsOnSale.OnNext(isEmpty);
  _marketView.PaginationVisible.OnNext(showsLots && !isEmpty);
}

// Publishes the current page again, so page 2 is requested as page 2. The cooldown starts for
// whoever calls this, including a purchase that failed on a missing offer, but it holds back just
// the button.
void BuyMarketController::RefreshPage() {
  _marketView.RefreshCooldown.OnNext(kRefreshCooldown);
  _marketView.RefreshAvailable.OnNext(false);
  _marketView.Pages.CurrentPage.OnNext(_marketView.Pages.CurrentPage.Value());
}

// --- Buying

engine::Task<BuyMarketController::OperationResult> BuyMarketController::Buy(items::ItemPtr lot, int32_t count) {
  const auto* component = lot->GetComponent<MarketLotComponent>();
  if (!component) co_return OperationResult();
  // Copied before the wait, because the offer's component may be gone or changed afterwards.
  const core::UniqueId lotId = component->LotId;
  const engine::Task<OperationResult> request = _market->Buy(lotId, count);
  const OperationResult result = co_await request;
  _marketView.SelectedLotIndex.OnNext(std::nullopt);
  // The offer no longer exists, so the list is out of date and the page is requested again. Other
  // errors go back to the caller in the result and leave the list as it is.
  if (result.ErrorInfo.ErrorCode == ErrorCodes::CantFindLotInMarketCache) {
    RefreshPage();
  } else if (result.Success) {
    OnLotBought(lot);
  }
  // The id of the offer serves to find the letter that belongs to this purchase.
  if (result.Success) _claimItemsController->TryOpenLetterWithRewards<items::MarketOrigin>(lotId);
  co_return result;
}

// A change of category or page doesn't stop a purchase, so the offer may have left the list by
// now; then there is nothing to update.
void BuyMarketController::OnLotBought(const items::ItemPtr& lot) {
  const std::optional<int32_t> index = _marketView.Lots.Map().TryFindId(lot);
  if (!index) return;
  const auto* component = lot->GetComponent<MarketLotComponent>();
  // If 3 pieces remain the row is redrawn. At 0, or without the component, it is removed.
  if (component && component->Count != 0) return _marketView.Lots.Refresh(*index);
  _marketView.Lots.RemoveById(*index);
  const PaginationViewData& pages = _marketView.Pages;
  // Say the last of 3 pages loses its only offer: page 2 is requested again, comes back empty, and
  // UpdateLots goes on to page 0.
  if (_marketView.Lots.Count() == 0 && pages.PagesCount.Value() > 1)
    return _marketView.Pages.CurrentPage.OnNext(pages.CurrentPage.Value());  // fetches the offers that have moved up
  OnListChanged();
}

void BuyMarketController::CloseLetter() {
  // Several paths lead here, such as Back and closing the screen. The check keeps _onLetterClosed
  // to one call per open letter.
  if (!_claimItemsController->IsVisible()) return;
  _marketView.SelectedLotIndex.OnNext(std::nullopt);
  _claimItemsController->SetVisible(false);
  // Called after the letter is hidden, as the callback takes the item panels back for the market.
  if (_onLetterClosed) _onLetterClosed();
}

}  // namespace ui
