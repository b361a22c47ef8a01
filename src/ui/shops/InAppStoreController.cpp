/*
 * Loads the products of one shop, shows those on offer, and takes a chosen one through the
 * purchase to the letter with its items. RefreshProducts asks the purchase manager and
 * ShowProducts filters the answer; this happens at each opening, after a purchase, and after a
 * login change while visible. The entry mapper calls PurchaseItem, which starts the Purchase
 * coroutine or shows a message. InitializeFrom has to come before the first opening, which uses
 * the selection controller set there. OnBeforeOpen points the selection and dragging controllers
 * at item templates, and OnBeforeClose undoes it.
 */
#include "ui/shops/InAppStoreController.h"

#include <algorithm>
#include <utility>

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/photostudio/IPhotoStudio.h"
#include "core/events/EventManager.h"
#include "core/events/NetworkProblems.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/ScrollView.h"
#include "items/mailbox/ItemsReward.h"
#include "meta/account/AccountEvents.h"
#include "meta/account/LoginEvents.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/purchases/PurchaseChainFilter.h"
#include "meta/state/ShopComponent.h"
#include "ui/controllers/ButtonController.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/ItemViewDataMappers.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/rewards/ClaimLetterItemsController.h"
#include "ui/screens/InputLock.h"
#include "ui/screens/UiManager.h"
#include "ui/shops/InAppEntryMapper.h"

namespace ui {

using battle::InitializationResult;
using battle::MakePurchaseResultType;
using core::CommonNetworkProblemEventArgs;
using core::UniqueId;
using meta::InAppPurchaseComponent;
using State = InAppStoreViewData::InAppStoreState;

void InAppStoreController::Describe(engine::TypeBuilder<InAppStoreController>& t) {
  using Self = InAppStoreController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_claimItemsController", &Self::_claimItemsController);
  t.Field("_claimItemsCloseButton", &Self::_claimItemsCloseButton);
  t.Field("_connectFacebookMessage", &Self::_connectFacebookMessage);
  t.Field("_notInitializedStoreMessage", &Self::_notInitializedStoreMessage);
  t.Field("_congratulationMessage", &Self::_congratulationMessage);
  t.Field("_contactSupportMessage", &Self::_contactSupportMessage);
  t.Field("_freeAndAdCollectionMessage", &Self::_freeAndAdCollectionMessage);
  t.Field("_purchaseMessage", &Self::_purchaseMessage);
  t.Field("_inAppItemsScrollRect", &Self::_inAppItemsScrollRect);
}

void InAppStoreController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_inAppPurchaseManager, _purchaseChainFilterService, _uiItemsManager, _uiManager, _eventManager,
            _lobbyShopManager, _draggableItemController);

  const auto packItems = std::make_shared<CompositeController<items::ItemPtr, ItemViewData>>();
  packItems
      ->AddController(
          std::make_shared<ItemInfoController>(scope.Get<battle::IPhotoStudio>(), ItemInfoController::Options()))
      .AddController(std::make_shared<ItemEventsHandlerMapper>(_viewData.SelectionController, _dragController,
                                                               _highlightingDataProvider));
  // The callback captures `this`, so the controller has to outlive the entries' purchase
  // subscriptions.
  _viewData.InAppItems.AddController(std::make_shared<InAppEntryMapper>(
      *_uiItemsManager, packItems, [this](const items::ItemPtr& product) { PurchaseItem(product); },
      scope.Get<items::IItemTemplatesRepository>(), scope.Get<items::IItemPresetDataRepository>()));
}

void InAppStoreController::OnCreate() {
  _claimItemsCloseButton->OnClick().Add(this, [this] { CloseLetter(); });
}

void InAppStoreController::InitializeFrom(items::IItemsContainer& inventory,
                                          ItemSelectionController& itemSelectionController,
                                          ItemActionListController& itemActionList,
                                          std::function<void()> onLetterClosed) {
  // Drops the handler of an earlier call, so that initializing again doesn't reset the store twice
  // per login change.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<meta::ExternalLoginProviderChangedEventArgs>(
      [this](const auto&) {
        _inAppPurchaseManager->ResetStore();
        // A hidden screen needs no reload here, since OnBeforeOpen loads the products anyway.
        if (IsVisible()) RefreshProducts();
      },
      this);
  _itemSelectionController = &itemSelectionController;
  _itemActionList = &itemActionList;
  _onLetterClosed = std::move(onLetterClosed);
  _viewData.SelectionController.OnNext(&itemSelectionController);
  View().Bind(_viewData);
  _claimItemsController->InitializeFrom(inventory, [this] { CloseLetter(); });
}

void InAppStoreController::Shutdown() {
  // The selection controller doubles as the mark of being initialized: without InitializeFrom, or
  // on a second call, there is nothing to do.
  if (!_itemSelectionController) return;
  _claimItemsController->Shutdown();
  SetVisible(false);
  _eventManager->UnsubscribeByKey(this);
  View().Clear();
  _viewData.InAppItems.Clear();
  // Reset only after hiding, because OnBeforeClose still uses the pointer.
  _itemSelectionController = nullptr;
}

// --- Opening and closing

void InAppStoreController::SetVisible(bool value) {
  // With a letter open it takes two calls to hide the screen: the first ends in CloseLetter, the
  // second finds no letter and passes the value on.
  if (!value && !CanBecomeInvisible()) return CloseLetter();
  AbstractController::SetVisible(value);
}

bool InAppStoreController::CanBecomeInvisible() const {
  return !_claimItemsController->IsVisible();
}

void InAppStoreController::OnBeforeOpen() {
  // The items shown here are made from templates, so ids are looked up among the templates.
  // Selection and dragging get the same lookup.
  const auto findItem = [this](const UniqueId& itemId) { return _uiItemsManager->GetTemplateAsItem(itemId).get(); };
  _itemSelectionController->InitializeFrom(findItem, _itemActionList, {});
  _draggableItemController->SetDataProvider(findItem);
  if (engine::ScrollView* scroll = _inAppItemsScrollRect.Get()) scroll->SetNormalizedPosition(engine::Axis::X, 0);
  RefreshProducts();
}

void InAppStoreController::OnBeforeClose() {
  _itemSelectionController->ResetSelection();
  _draggableItemController->SetDefaultDataProvider();
}

void InAppStoreController::OnAfterClose() {
  // Hides the letter directly, without the callback that CloseLetter makes.
  _claimItemsController->SetVisible(false);
}

// The letter is hidden before the callback, so code called there finds CanBecomeInvisible true.
// The callback must not be empty: calling an empty std::function throws.
void InAppStoreController::CloseLetter() {
  _claimItemsController->SetVisible(false);
  _onLetterClosed();
}

// --- The products

void InAppStoreController::RefreshProducts() {
  _viewData.State.OnNext(State::Loading);
  // The answer may come late. If shop A is asked for and SetShopId then picks B, the answer for A
  // no longer matches and is dropped. The check of `self` does the same for a controller that is
  // gone.
  _inAppPurchaseManager->GetProducts(
      [self = engine::Ref(this), shopId = _currentShopId](InitializationResult result, const auto& products) {
        if (self && self->_currentShopId == shopId) self->ShowProducts(result, products);
      });
}

void InAppStoreController::ShowProducts(InitializationResult result, const std::vector<items::ItemPtr>& products) {
  _viewData.InAppItems.Clear();
  // The message doesn't end the method: the list and the state are still updated, so the screen
  // leaves Loading.
  if (result == InitializationResult::PurchasingUnavailable) ShowMessage(_notInitializedStoreMessage);
  const meta::ShopComponent* shop = _lobbyShopManager->TryGetShopDetailsWithoutUpdate(_currentShopId);
  std::vector<UniqueId> offered;
  // Without shop details, an in-app shop or a price list, `offered` stays empty and isOffered is
  // false for every product.
  if (shop && shop->Shop.InAppShop && shop->Pricelist)
    for (const meta::CommodityDto& commodity : shop->Pricelist->Commodities)
      offered.push_back(commodity.ItemDto.TemplateId);
  const auto isOffered = [&](const UniqueId& productId) { return std::ranges::count(offered, productId) > 0; };

  const meta::PurchaseChainFilter& chains = _purchaseChainFilterService->BuildAndGetFilter();
  for (const items::ItemPtr& product : products) {
    const UniqueId& productId = product->TemplateId();
    // Every product passed in must have the purchase component, since it is read without a check.
    const bool isPurchased =
        product->GetComponent<InAppPurchaseComponent>()->State == meta::InAppPurchaseState::Purchased;
    // A bought product that is no longer offered stays if its chain has an offered one. With only
    // B offered, a bought A is shown if the filter links it to B; an A not yet bought is left out.
    if (isOffered(productId) || (isPurchased && chains.HasAnyChainProduct(productId, isOffered)))
      _viewData.InAppItems.Add(product);
  }
  _viewData.State.OnNext(_viewData.InAppItems.Count() == 0 ? State::Empty : State::Showing);
}

// --- Purchases

void InAppStoreController::PurchaseItem(const items::ItemPtr& product) {
  // The order of the checks picks the outcome: bought already gives the congratulation, access
  // starts the purchase, and no access leads to the login question for store payments or the
  // network message for other kinds.
  const auto& purchase = *product->GetComponent<InAppPurchaseComponent>();
  if (_inAppPurchaseManager->AlreadyBought(purchase.Sku())) return ShowMessage(_congratulationMessage);
  if (_inAppPurchaseManager->HasAccessToBuy(purchase.Sku())) {
    Purchase(product);
  } else if (purchase.PaymentType() == meta::PaymentType::Store) {
    AskToConnect();
  } else {
    ShowMessage(battle::LocalizationConstantsAsset::Instance()->CheckNetworkAndTryAgain);
  }
}

void InAppStoreController::AskToConnect() const {
  const auto connect = [this](core::ExternalLoginProvider provider) {
    // The inner callback copies the event manager's pointer and the provider instead of `this`, so
    // it doesn't depend on the controller once the box is open.
    return [events = _eventManager, provider] {
      meta::ConnectExternalLoginProviderClickedEventArgs eventArgs;
      eventArgs.ExternalLoginProvider = provider;
      events->Publish(eventArgs);
    };
  };
  _uiManager->ShowMessageBox(_connectFacebookMessage, connect(core::ExternalLoginProvider::Facebook), true,
                             connect(core::ExternalLoginProvider::GooglePlayGamesServices), false, {});
}

// The product is taken by value on purpose: the coroutine keeps its own pointer, so `purchase`
// stays valid after RefreshProducts has cleared the entry that started it.
engine::Task<> InAppStoreController::Purchase(items::ItemPtr product) {
  const auto& purchase = *product->GetComponent<InAppPurchaseComponent>();
  InputLock lock(_uiManager);
  _viewData.State.OnNext(State::Loading);
  co_await engine::NextFrame();  // the clicked button must be done before its list is rebuilt
  const engine::Task<battle::PurchaseAnswer> buying = _inAppPurchaseManager->MakePurchaseAsync(purchase.Sku());
  const battle::PurchaseAnswer answer = co_await buying;
  // Unlocked before the messages and the letter below, which need the player's input.
  lock = {};
  // Done for every result, failures and cancelling included, because it also replaces the Loading
  // state set above.
  RefreshProducts();
  switch (answer.Result) {
    case MakePurchaseResultType::ReloginRequired:
      _eventManager->Publish(CommonNetworkProblemEventArgs(CommonNetworkProblemEventArgs::Types::NeedRelogin));
      co_return;
    case MakePurchaseResultType::ContactSupport:
      co_return ShowMessage(_contactSupportMessage);
    case MakePurchaseResultType::UnknownError:
      co_return ShowMessage(battle::LocalizationConstantsAsset::Instance()->CheckNetworkAndTryAgain);
    case MakePurchaseResultType::NoError:
      break;
  }
  if (answer.TrackingId.IsEmpty()) co_return;  // the player has cancelled the purchase
  // The payment type is copied, since the letter may call this after the coroutine and its
  // `answer` have ended.
  const auto showCompletion = [this, paymentType = answer.PaymentType] {
    ShowMessage(paymentType == meta::PaymentType::Store ? _purchaseMessage : _freeAndAdCollectionMessage);
  };
  // Without items there is no letter to open, so the message comes at once. Otherwise the tracking
  // id leads to the letter, which receives the message as a callback.
  if (!purchase.HasItemsInPurchase()) co_return showCompletion();
  _claimItemsController->TryOpenLetterWithRewards<items::PurchaseItemsOrigin>(answer.TrackingId, showCompletion);
}

// Passes no callbacks, so the player's reply to the box triggers nothing here.
void InAppStoreController::ShowMessage(const battle::MessageBoxConfiguration& message) const {
  _uiManager->ShowMessageBox(message, {}, false, {}, false, {});
}

}  // namespace ui
