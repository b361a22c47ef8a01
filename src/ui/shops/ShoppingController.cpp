/*
 * Runs the trading screen. A tab, an arrow button or an opening request sets _tabs.SelectedShopId;
 * OnShopSelecting can hold the change back, and OnShopSelected passes the id to the panels and, on
 * a visible screen, starts OpenShop. OpenShop waits for the shop's details and gives them to
 * ShowShop, which sets the mode, the prices and the lock state. Item events only set
 * _isUpdateRequired, and OnUpdate does the refresh. InitializeFrom must come before any trading
 * and Shutdown undoes it; a non-null _inventory marks the time between them.
 */
#include "ui/shops/ShoppingController.h"

#include <utility>

#include "battle/client/localization/CurrencyTexts.h"
#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/EconomicComponents.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"
#include "items/resources/ShoppingUtils.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/shops/ShopNotifications.h"
#include "meta/state/ShopComponent.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/ControllerBuildingExtensions.h"
#include "ui/controllers/progress/CountdownTimerController.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/screens/UiManager.h"
#include "ui/shops/InAppStoreController.h"
#include "ui/shops/ShoppingNpcController.h"
#include "ui/shops/ShoppingTabs.h"

namespace ui {

using core::UniqueId;
using meta::ShopStatus;
using meta::UnlockItemsInShopNotification;
using meta::UnlockShopNotification;

static const engine::Logger kLog = engine::Logger::Get("ShoppingController");

void Describe(engine::TypeBuilder<ShoppingController::State>& t) {
  t.Value("Buy", ShoppingController::State::Buy);
  t.Value("Sell", ShoppingController::State::Sell);
  t.Value("InApp", ShoppingController::State::InApp);
}

void ShoppingController::Describe(engine::TypeBuilder<ShoppingController>& t) {
  using Self = ShoppingController;
  t.Base<AbstractController>().Implements<IShelterScreen>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &Self::_view);
  t.Field("_shopVendors", &Self::_shopVendors);
  t.Field("_buyController", &Self::_buyController);
  t.Field("_sellController", &Self::_sellController);
  t.Field("_iapStoreController", &Self::_iapStoreController);
  t.Field("_itemSelectionController", &Self::_itemSelectionController);
  t.Field("_shoppingNpcController", &Self::_shoppingNpcController);
  t.Field("_changeShopStateButton", &Self::_changeShopStateButton);
  t.Field("_inAppMerchantCountdownTimer", &Self::_inAppMerchantCountdownTimer);
  t.Field("_switchShopMessage", &Self::_switchShopMessage);
  t.Field("_switchToBuyButtonText", &Self::_switchToBuyButtonText);
  t.Field("_switchToSellButtonText", &Self::_switchToSellButtonText);
}

void ShoppingController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _itemsManager, _uiManager, _questGuidelineManager, _alertNotificationManager,
            _lobbyShopManager, _itemActionList);
  // Points into the repository's data, so that data must stay in place as long as this controller
  // uses it.
  _shopSettings = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().ShopSettings;

  const auto mapper = std::make_shared<ShopTabMapper>();
  // Both lists get the same mapper and the same selection property, so choosing a merchant in one
  // list replaces the choice in the other.
  for (ShopTabBarViewData::List* list : {&_tabs.Vendors, &_tabs.InAppVendors}) {
    list->AddController(mapper);
    TrackAlerts(*list, list->Map(), *_alertNotificationManager,
                [this](const ShopTab& shop) { return _lobbyShopManager->HasShopNotification(shop.ShopId); });
    list->AddSelection(_tabs.SelectedShopId, {.SelectFirst = true, .CanBeDeselected = true});
  }
  // The validation gets an accept callback instead of returning a result, because the answer may
  // have to wait for the player's reply to a message box.
  _tabs.SelectedShopId.AddValidation([this](const auto& shopId, auto accept) { OnShopSelecting(shopId, accept); });
  // The handler ignores values while _inventory is null, so it has no effect before
  // InitializeFrom.
  _selection = _tabs.SelectedShopId.Subscribe([this](const auto& shopId) { OnShopSelected(shopId); });
}

void ShoppingController::OnCreate() {
  _changeShopStateButton->OnClick().Add(this, [this] { SwitchShoppingState(); });
}

void ShoppingController::InitializeFrom(const ShelterScreenContext& context) {
  // A repeated initialization first drops the old subscriptions, which would otherwise handle each
  // event twice. The first time, Shutdown returns at once because _inventory is still null.
  Shutdown();
  _inventory = &context.Inventory;
  _account = &context.AccountContext.Account();
  _setRetrievingInformation = context.SetRetrievingInformation;

  // The arrow buttons set the same property as the tabs, so they go through the same validation
  // and the same question about a filled cart.
  const auto select = [this](const UniqueId& shopId) { _tabs.SelectedShopId.OnNext(shopId); };
  _shoppingNpcController->SetCallbacks(
      [this, select] { select(_lobbyShopManager->GetPreviousShopId(SelectedShopId())); },
      [this, select] { select(_lobbyShopManager->GetNextShopId(SelectedShopId())); });
  _buyController->InitializeFrom(*_itemSelectionController, *_itemActionList);
  _sellController->InitializeFrom(*_itemSelectionController, *_itemActionList);
  if (InAppStoreController* store = _iapStoreController.Get())
    store->InitializeFrom(*_inventory, *_itemSelectionController, *_itemActionList, [this] { SetUpItemPanels(); });
  // The sell panel starts on the stash without a filter. ShowShop sets the filter once a
  // merchant's price list is known.
  _sellController->SetItemsFilter(nullptr);
  _sellController->InitializeItemsContainerController(*_inventory, {});

  // Only sets a flag, so several changes before the next OnUpdate cost a single refresh.
  _eventManager->Subscribe<items::ItemChangedEventArgs>([this](const auto&) { _isUpdateRequired = true; }, this);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& changed) {
        // Climbs from the changed container through its parents. If a box inside a bag in the
        // stash changes, the walk goes box, bag, stash owner and sets the flag; a container
        // elsewhere ends at null. With a refresh already pending, item starts as null and the walk
        // is skipped.
        const items::Item* item = _isUpdateRequired ? nullptr : _itemsManager->Find(changed.ContainerItemId);
        while (item && item != _inventory->Owner()) item = item->Parent();
        if (item) _isUpdateRequired = true;
      },
      this);
  _eventManager->Subscribe<meta::ShopsUpdatedEventArgs>(
      [this](const auto&) {
        // Loads the open shop again, since its status, stock or prices may differ now. A closed
        // screen needs nothing, because opening it loads the shop anyway.
        if (IsVisible()) OpenShop();
      },
      this);
  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, false);
  InitializeVendorsTabBar(_lobbyShopManager->GetShopIds());
}

void ShoppingController::Shutdown() {
  // Makes a second call harmless, and also a call before InitializeFrom.
  if (!_inventory) return;
  // Must come while _inventory is still set, because closing removes the prices from its items.
  SetVisible(false);
  _eventManager->UnsubscribeByKey(this);
  _alertNotificationManager->UnsubscribeByKey(this);
  _buyController->Shutdown();
  _sellController->Shutdown();
  if (InAppStoreController* store = _iapStoreController.Get()) store->Shutdown();
  _shoppingNpcController->SetCallbacks({}, {});
  _shopVendors->Clear();
  _shop = nullptr;
  _inventory = nullptr;
}

bool ShoppingController::HasNotification() const {
  return _alertNotificationManager->HasAlert<UnlockShopNotification>() ||
         _alertNotificationManager->HasAlert<UnlockItemsInShopNotification>();
}

// --- Opening and closing

void ShoppingController::SetVisible(bool value) {
  // Before InitializeFrom, or when the visibility doesn't change, there is nothing to load or
  // undo, so only the base class is called.
  if (!_inventory || value == IsVisible()) return AbstractController::SetVisible(value);
  if (value) {
    // The merchants may have changed while the screen was closed.
    if (_lobbyShopManager->GetShopIds() != _shopIds) InitializeVendorsTabBar(_lobbyShopManager->GetShopIds());
    // Runs while the screen is still invisible, so OnShopSelected only passes on the id. The
    // explicit OpenShop below then loads the shop once, even if the selection is the same as last
    // time.
    SelectShopForOpening();
    SetUpItemPanels();
    AbstractController::SetVisible(true);
    // Each opening starts with buying, whatever mode was left last time.
    SetState(State::Buy, false);
    OpenShop();
    return;
  }
  // Makes an OpenShop that is still waiting outdated. It then returns before it hides the loading
  // indicator, so the next line does that here.
  ++_openings;
  if (_setRetrievingInformation) _setRetrievingInformation(false);
  if (InAppStoreController* store = _iapStoreController.Get()) store->SetVisible(false);
  _buyController->SetVisible(false);
  _sellController->SetVisible(false);
  _itemActionList->SetVisible(false);
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  AbstractController::SetVisible(false);
  // The prices belong to the merchant, so the player's items must not keep them after the screen
  // closes.
  _inventoryPriceManager.reset();
  RemoveInventoryPrices();
}

// The in-app store works with the same action list and gets this method as a callback, so that
// these settings can be put in place again.
void ShoppingController::SetUpItemPanels() {
  _itemActionList->InitializeFrom(
      *_itemSelectionController,
      {.InfoOnlyAvailableCheck = [](const items::Item&) { return true; },
       .ShowContainerViewCheck = [](const items::Item&) { return true; },
       .CanShowInformationCheck =
           [this](const items::Item&) { return _questGuidelineManager->CanShowItemInformationView(); }});
}

// If the store shows the items of a purchase, closing closes only these.
void ShoppingController::SetVisible(bool value, const std::function<void()>& successCallback) {
  // Stays null outside the InApp mode, so the next check concerns only a store that is in use.
  // When that check stops the closing, successCallback isn't called, because this screen stays
  // open.
  InAppStoreController* store = _currentState == State::InApp ? _iapStoreController.Get() : nullptr;
  if (!value && store && !store->CanBecomeInvisible()) return store->SetVisible(false);
  AbstractController::SetVisible(value, successCallback);
}

bool ShoppingController::CanBecomeInvisible() const {
  return !_questGuidelineManager->IsFollowingGuidelineRequired(*this);
}

// --- The merchants

void ShoppingController::InitializeVendorsTabBar(const std::vector<UniqueId>& shopIds) {
  // An empty list keeps the existing tabs and _shopIds.
  if (shopIds.empty()) return kLog.Error("ShopIds is null, abort initialization");
  kLog.Info("Initialize vendors tab (shopIdsCount={shopIdsCount})", shopIds.size());
  // Keeps the full list, including shops skipped below. SetVisible compares it with the manager's
  // list, and a list of tabs alone would differ at each opening if one shop were hidden.
  _shopIds = shopIds;
  _tabs.Vendors.Clear();
  _tabs.InAppVendors.Clear();
  for (const UniqueId& shopId : shopIds) {
    const meta::ShopComponent* shop = _lobbyShopManager->TryGetShopDetailsWithoutUpdate(shopId);
    if (!shop || shop->Shop.HideInInterface || (shop->Shop.InAppShop && !_iapStoreController)) continue;
    (shop->Shop.InAppShop ? _tabs.InAppVendors : _tabs.Vendors).Add({shopId, shop->Npc});
  }
  _shopVendors->Bind(_tabs);
}

void ShoppingController::SetCurrentShopForOpen(const UniqueId& shopId) {
  if (_lobbyShopManager->ContainsShop(shopId)) _currentShopForOpen = shopId;
}

void ShoppingController::SetNextShopForOpen(const UniqueId& shopId) {
  if (!IsVisible()) return SetCurrentShopForOpen(shopId);
  _tabs.SelectedShopId.OnNext(shopId);
}

void ShoppingController::SelectShopForOpening() {
  // Takes the request and clears it, so it counts for one opening. If that shop has no tab, a shop
  // with a notification comes next, then the first shop. For example, a request for a hidden shop
  // falls through to the second choice.
  UniqueId shopId = std::exchange(_currentShopForOpen, UniqueId::Empty);
  if (!_tabs.FindTab(shopId)) shopId = _lobbyShopManager->TryGetFirstShopWithNotification();
  if (!_tabs.FindTab(shopId)) shopId = _lobbyShopManager->GetFirstShopId();
  _tabs.SelectedShopId.OnNext(shopId);
}

void ShoppingController::OnShopSelecting(const std::optional<UniqueId>& shopId, const std::function<void()>& accept) {
  const TabViewData* tab = shopId ? _tabs.FindTab(*shopId) : nullptr;
  // Returning without accept refuses the change, so a shop without a tab can't be selected.
  if (!tab) return;
  const engine::SceneObject* element = tab->Object.Get();
  // A quest guideline can restrict which elements the player may use. The check needs the tab's
  // scene object and is skipped while no view shows the tab.
  if (element && !_questGuidelineManager->IsCorrectGuidelineUiElementInteraction(element, true)) return;
  AskBeforeLeavingCart(accept);
}

void ShoppingController::OnShopSelected(const std::optional<UniqueId>& shopId) {
  if (!shopId || !_inventory) return;
  // All panels learn the id before the shop opens, including those that are hidden now.
  _buyController->SetShopId(*shopId);
  _sellController->SetShopId(*shopId);
  if (InAppStoreController* store = _iapStoreController.Get()) store->SetShopId(*shopId);
  if (IsVisible()) OpenShop();
}

engine::Task<> ShoppingController::OpenShop() {
  // Each call takes a new number. If shop A gets 1 and the player picks shop B, which gets 2, A's
  // details arrive with 1 against 2 and are dropped, even if they arrive after B's.
  const uint32_t opening = ++_openings;
  _itemSelectionController->ResetSelection();
  const UniqueId shopId = SelectedShopId().IsEmpty() ? _lobbyShopManager->GetFirstShopId() : SelectedShopId();
  const engine::Task<items::ItemPtr> details = _lobbyShopManager->GetShopDetails(shopId);
  // Details that are ready at once show no indicator, which avoids a flicker.
  if (_setRetrievingInformation && !details.IsFinished()) _setRetrievingInformation(true);
  items::ItemPtr shop = co_await details;
  if (opening != _openings) co_return;  // the player has left, or chosen another shop
  // Not tied to the condition above: an outdated opening may have turned the indicator on and
  // returned without turning it off.
  if (_setRetrievingInformation) _setRetrievingInformation(false);
  ShowShop(std::move(shop));
}

// A null item, or one without a ShopComponent, is shown as a locked shop. The price manager then
// stays empty, so UpdateView hides the merchant's goods and the player's items carry no prices.
void ShoppingController::ShowShop(items::ItemPtr shopItem) {
  const auto* shop = shopItem ? shopItem->GetComponent<meta::ShopComponent>() : nullptr;
  ShoppingBuyController& buying = *_buyController;
  ShoppingSellController& selling = *_sellController;
  _inventoryPriceManager.reset();
  ShopStatus status = ShopStatus::Locked;
  std::optional<engine::LocalizedString> unlockRequirement;
  if (shop) {
    status = shop->Shop.Status;
    if (const auto& message = shop->Shop.UnlockRequirementMessage)
      unlockRequirement = core::LocalizationUtils::CreateLocalizedStringOrNullIfEmpty(*message);
    ShowMerchant(*shop);
    // An in-app merchant has no use for the price list and lock state set below. SetState calls
    // UpdateView itself, which also removes the prices of the previous merchant.
    if (shop->Shop.InAppShop) return SetState(State::InApp, true);
    // Only a player who comes from an in-app merchant is moved to buying. Between ordinary
    // merchants the mode stays, so a player who is selling goes on selling.
    if (_currentState == State::InApp) SetState(State::Buy, true);
  }
  if (shop && shop->Pricelist) {
    _inventoryPriceManager.emplace(*_itemsManager, *_shopSettings, shop->Pricelist->SellToShopDatas,
                                   shop->Pricelist->AuthenticatorChipLevelCoefficient);
    selling.SetItemsFilter(_inventoryPriceManager->AnySellToShop());
    buying.InitializeItemsContainerController(
        *shopItem->Container(),
        {.SelfDropBanned = true, .EnableHighlighting = false, .ClampContainerGridByItemHeight = true});
    // Replaced only after the buy panel has moved to the new container, so the previous shop is
    // held while its grid is still in use.
    _shop = std::move(shopItem);
  }
  buying.SetShopState(status, unlockRequirement);
  selling.SetShopState(status, unlockRequirement);
  UpdateView();
  UpdateGuidelines();
}

void ShoppingController::ShowMerchant(const meta::ShopComponent& shop) {
  const UniqueId& shopId = shop.Shop.Id;
  ShoppingNpcController& merchant = *_shoppingNpcController;
  merchant.SetNpc(shop);
  // The first shop gets false for the first flag and the last shop false for the second. A single
  // shop gets false for both.
  merchant.SetButtonsState(!_lobbyShopManager->IsFirstShop(shopId), !_lobbyShopManager->IsLastShop(shopId));
  _buyController->SetNpcId(shop.Npc->Id);
  _sellController->SetNpcId(shop.Npc->Id);
  if (CountdownTimerController* countdown = _inAppMerchantCountdownTimer.Get()) {
    const double seconds = (shop.Shop.NextStatusWillBeAtUtc - core::DateTimeUtils::UtcNow()).Seconds();
    // With the next status 90 seconds ahead, an unlocked in-app shop counts down from 90. With
    // that time already past, seconds is negative and the timer is hidden, as it is for ordinary
    // merchants.
    const bool isCounting =
        shop.Shop.InAppShop && !shop.Shop.HideCountdownTimer && seconds > 0 && shop.Shop.Status != ShopStatus::Locked;
    if (isCounting) countdown->StartCountdown(seconds);
    countdown->SetVisible(isCounting);
  }
  // Showing the merchant counts as seeing its news, so both alerts end here and the mark on its
  // tab goes out.
  _alertNotificationManager->DeactivateAlert<UnlockShopNotification>(shopId);
  _alertNotificationManager->DeactivateAlert<UnlockItemsInShopNotification>(shopId);
  if (TabViewData* tab = _tabs.FindTab(shopId)) tab->ShowAlert.OnNext(false);
}

// --- Buying and selling

void ShoppingController::SetState(State state, bool animate) {
  kLog.Info("Changed shopping state (State={State})", state);
  _currentState = state;
  ShoppingBuyController& buying = *_buyController;
  ShoppingSellController& selling = *_sellController;
  // The panels that aren't needed close before the new one opens, so buying and selling are never
  // both left visible.
  if (state != State::Buy) buying.SetVisible(false);
  if (state != State::Sell) selling.SetVisible(false);
  InAppStoreController* store = _iapStoreController.Get();
  // ShowShop also comes here when the shops are updated during the InApp mode. Leaving the store
  // alone in that case keeps the items of a purchase on the screen.
  if (store && (state != State::InApp || store->CanBecomeInvisible())) {  // else it shows the items of a purchase
    store->SetVisible(false);                                             // closed first, so that it opens anew
    store->SetVisible(state == State::InApp);
  }
  if (state == State::Buy) buying.SetVisible(true);
  if (state == State::Sell) selling.SetVisible(true);
  ButtonController& button = *_changeShopStateButton;
  // The button names the mode it leads to, not the current one: while selling, it offers buying.
  button.SetName(state == State::Sell ? _switchToBuyButtonText : _switchToSellButtonText, animate);
  button.SetVisible(state != State::InApp);
  _shoppingNpcController->SetVisible(state != State::InApp);
  UpdateView();
}

void ShoppingController::SwitchShoppingState() {
  AskBeforeLeavingCart([self = engine::Ref(this)] {
    // The answer may come after this controller is gone, so the callback holds a Ref and checks
    // it. The mode is read when the callback runs, not when the question is asked.
    if (self) self->SetState(self->_currentState == State::Sell ? State::Buy : State::Sell, true);
  });
}

// Only the cart of the current mode counts. In the InApp mode the result is false.
bool ShoppingController::HasItemsInCart() const {
  return (_currentState == State::Buy && _buyController->HasItemsInShopCart()) ||
         (_currentState == State::Sell && _sellController->HasItemsInShopCart());
}

// The callback runs either before this method returns or later from the message box, so a caller
// must put everything that depends on the change into it.
void ShoppingController::AskBeforeLeavingCart(std::function<void()> leave) {
  if (!HasItemsInCart()) return leave();
  _uiManager->ShowMessageBox(_switchShopMessage, std::move(leave), true, {}, false, 0, 0);
}

// --- Prices and money

void ShoppingController::OnUpdate() {
  // While the screen is closed the flag stays set. Opening calls UpdateView through SetState,
  // which clears it.
  if (!_isUpdateRequired || !_inventory || !IsVisible()) return;
  UpdateView();
  UpdateGuidelines();
}

void ShoppingController::UpdateView() {
  // Cleared before the work, so a change reported during the refresh is kept for the next
  // OnUpdate.
  _isUpdateRequired = false;
  ConfigureInventoryPrices();
  SetBalances();
  // The goods show only if prices exist and the loaded shop is the selected one. The manager is
  // tested first because _shop can be null without it.
  _buyController->SetVisibleItemsContainer(_inventoryPriceManager && _shop->Id() == SelectedShopId());
  _sellController->SetVisibleItemsContainer(true);
  _sellController->UpdateItemsContainerController();  // shows the new prices
}

void ShoppingController::ConfigureInventoryPrices() {
  RemoveInventoryPrices();  // an item that has a price would keep it
  if (_inventoryPriceManager && !_inventoryPriceManager->ConfigurePrices(*_inventory))
    kLog.Error("Can't configure prices for inventory (ShopId={ShopId}) ", SelectedShopId());
}

void ShoppingController::RemoveInventoryPrices() const {
  // Items without a price are included, hence the Try variant. Needs a non-null _inventory.
  for (items::Item& item : _inventory->GetItems(true)) item.TryRemoveComponent<items::CommodityComponent>();
}

void ShoppingController::SetBalances() {
  const meta::ShopComponent* shop = _lobbyShopManager->TryGetShopDetailsWithoutUpdate(SelectedShopId());
  const items::PriceDto shopBalance =
      shop ? items::ShoppingUtils::GetAsPriceDto(shop->Shop.Balance) : items::PriceDto();
  const items::PriceDto accountBalance = _account->GetCurrenciesAsPriceDto();
  // Each panel gets the money of the side that pays: the player's when buying, the merchant's when
  // selling. If the shop isn't known, the merchant's balance is a default PriceDto.
  _buyController->SetBalance(accountBalance);
  _sellController->SetBalance(shopBalance);
  _sellController->SetAccountCurrencies(battle::CurrencyTypeUtils::GetAsString(accountBalance));
  _shoppingNpcController->SetBalance(shopBalance);
}

// --- Guidelines of quests

void ShoppingController::UpdateGuidelines() {
  if (!IsVisible()) return;
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  // The sell panel is asked only if the buy panel reports no item guideline. The result goes to
  // the guidelines of the other interface elements, so they must come last.
  const bool hasItemGuideline = _buyController->UpdateGuidelines(*this) || _sellController->UpdateGuidelines(*this);
  _questGuidelineManager->UpdateUiElementsGuidelines(*this, hasItemGuideline);
}

}  // namespace ui
