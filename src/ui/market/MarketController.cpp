/*
 * Runs the market screen and switches it between a buying and a selling tab. InitializeFrom gives
 * both tab controllers the same selection controller and subscribes to the commands of
 * _marketView. Opening the screen subscribes to game events, shows balance, rating and slots, and
 * selects buying. A change of tab is a write to SelectedMarketMode, which leads to
 * UpdateMarketMode. _commands also tells whether the screen is initialized.
 */
#include "ui/market/MarketController.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/base/TextFormat.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsManager.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/market/MarketDtos.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/market/BuyMarketController.h"
#include "ui/market/MarketManager.h"
#include "ui/market/SellMarketController.h"
#include "ui/screens/UiManager.h"

namespace ui {

void MarketController::Describe(engine::TypeBuilder<MarketController>& t) {
  using Self = MarketController;
  t.Base<AbstractController>().Implements<IShelterScreen>();
  t.Field("_view", &Self::_view);
  t.Field("_buyMarketController", &Self::_buyMarketController);
  t.Field("_sellMarketController", &Self::_sellMarketController);
  t.Field("_itemSelectionController", &Self::_itemSelectionController);
  t.Field("_switchToSellLocalizedName", &Self::_switchToSellLocalizedName);
  t.Field("_switchToBuyLocalizedName", &Self::_switchToBuyLocalizedName);
}

void MarketController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _itemsManager, _marketManager, _uiManager, _itemActionListController);
}

void MarketController::InitializeFrom(const ShelterScreenContext& context) {
  // Drops the subscriptions of an earlier call. It must run before the callbacks below are
  // replaced, because hiding the screen still calls the old _setCloseButtonVisible.
  Shutdown();
  _setCloseButtonVisible = context.SetTabBarCloseButtonVisible;
  _close = context.CloseShelterModule;

  ItemSelectionController& selection = *_itemSelectionController;
  selection.InitializeFrom(
      [this](const core::UniqueId& itemId) { return _itemsManager->Find(itemId); }, nullptr,
      {.DoNotUpdateItemPrice = true, .AutoExpand = ItemSelectionController::AutoExpandInfo::Always});
  const core::UniqueId accountId = context.AccountContext.Account().GetId();
  // The buying tab also receives a callback with which it can set up the item panels again.
  _buyMarketController->SetSelectionController(selection, [this] { SetUpItemPanels(); });
  _buyMarketController->InitializeFrom(accountId, context.Inventory);
  _sellMarketController->SetSelectionController(selection);
  // The selling tab reports its slots here, and the number of its lots counts as the used slots.
  _sellMarketController->InitializeFrom(accountId, context.Inventory, [this](const MarketManager::Slots& slots) {
    ShowSlots(static_cast<int32_t>(slots.Lots.size()), slots.SlotsCount, slots.Rating);
  });

  _commands.push_back(_marketView.Back.Subscribe([this](const Unit&) { Back(); }));
  _commands.push_back(_marketView.ToggleMarketModeCommand.Subscribe([this](const Unit&) { ToggleMarketMode(); }));
  _commands.push_back(
      _marketView.SelectedMarketMode.Subscribe([this](const MarketMode& mode) { UpdateMarketMode(mode); }));
  _marketView.MarketModeToggleText.OnNext({_switchToSellLocalizedName});
  View().Bind(_marketView);
}

void MarketController::Shutdown() {
  // No commands means that the screen was not initialized or is already shut down. This also keeps
  // the first InitializeFrom from touching controllers that have not been set up.
  if (_commands.empty()) return;
  // The screen is hidden while the tabs and the view are still in place, and only then are they
  // taken down.
  SetVisible(false);
  _buyMarketController->Shutdown();
  _sellMarketController->Shutdown();
  View().Clear();
  _commands.clear();
}

TabBarChecker::Availability MarketController::CheckAvailability() const {
  return _marketManager->ValidateMarketUnlockRequirement();
}

// --- Opening and closing

void MarketController::SetVisible(bool value) {
  // A repeated value must not reach the tab bar's button. InitializeFrom has to run before the
  // visibility first changes, since calling an empty std::function throws.
  if (value == IsVisible()) return;
  _setCloseButtonVisible(!value);  // the market has a button of its own to go back
  AbstractController::SetVisible(value);
}

void MarketController::OnBeforeOpen() {
  // `this` is the key of all four subscriptions, by which OnBeforeClose removes them in one call.
  _eventManager->Subscribe<items::ContainerChangedEventArgs>([this](const auto&) { UpdateView(); }, this);
  _eventManager->Subscribe<core::AccountBalanceChangedEventArgs>([this](const auto&) { UpdateView(); }, this);
  _eventManager->Subscribe<MarketConfigurationChangedEventArgs>([this](const auto&) { MarketConfigurationChanged(); },
                                                                this);
  _eventManager->Subscribe<meta::market::LotAlreadyBoughtEventArgs>([this](const auto&) { OnLotAlreadyBought(); },
                                                                    this);
  UpdateView();
  // The rating that is already known appears at once; the answer to RequestSlots replaces it
  // later.
  ShowRating(_marketManager->GetOwnRating());
  RequestSlots();
}

void MarketController::OnAfterOpen() {
  // The panels come before the mode, because writing the mode resets the selection and shows the
  // buying tab, which uses them.
  SetUpItemPanels();
  _marketView.SelectedMarketMode.OnNext(MarketMode::Buy);
  // UpdateMarketMode writes this label with IsAnimated set. Writing it again without the flag
  // makes the opening screen end with the plain label.
  _marketView.MarketModeToggleText.OnNext({_switchToSellLocalizedName});
}

void MarketController::SetUpItemPanels() {
  _itemActionListController->InitializeFrom(*_itemSelectionController,
                                            {.InfoOnlyAvailableCheck = [](const items::Item&) { return true; }});
  // The list starts hidden and is handed to the selection controller only after it has been
  // initialized.
  _itemActionListController->SetVisible(false);
  _itemSelectionController->SetItemActionList(_itemActionListController);
}

void MarketController::OnBeforeClose() {
  _eventManager->UnsubscribeByKey(this);
  _buyMarketController->SetVisible(false);
  _sellMarketController->SetVisible(false);
  _itemActionListController->SetVisible(false);
  // The action list comes from the scope and does not belong to this screen, so the selection
  // controller lets go of it on closing.
  _itemSelectionController->SetItemActionList(nullptr);
}

// --- Buttons

void MarketController::Back() {
  // The active tab handles the tap first. The screen closes only if that tab returns false.
  const bool isSelling = _marketView.SelectedMarketMode.Value() == MarketMode::Sell;
  const bool wentBack = isSelling ? _sellMarketController->Back() : _buyMarketController->Back();
  if (!wentBack) _close();
}

void MarketController::ToggleMarketMode() {
  // Going back to buying needs no check, while selling has an unlock requirement of its own. If
  // that fails, the mode stays at Buy, and a missing or empty message shows no box.
  if (_marketView.SelectedMarketMode.Value() == MarketMode::Sell)
    return _marketView.SelectedMarketMode.OnNext(MarketMode::Buy);
  const TabBarChecker::Availability selling = _marketManager->ValidatePlaceLotUnlockRequirement();
  if (selling.IsAvailable) return _marketView.SelectedMarketMode.OnNext(MarketMode::Sell);
  if (selling.ErrorMessage && !selling.ErrorMessage->IsEmpty()) _uiManager->ShowMessageBox(*selling.ErrorMessage);
}

// Changing to Sell hides buying and then shows selling; changing to Buy hides selling and then
// shows buying.
void MarketController::UpdateMarketMode(MarketMode mode) {
  const bool isSelling = mode == MarketMode::Sell;
  _marketView.MarketModeToggleText.OnNext(
      {.Name = isSelling ? _switchToBuyLocalizedName : _switchToSellLocalizedName, .IsAnimated = true});
  // Both tabs share the selection, so an item chosen in one must not stay selected in the other.
  _itemSelectionController->ResetSelection();
  // Hides one tab before it shows the other: both use the same item panels.
  if (isSelling) _buyMarketController->SetVisible(false);
  _sellMarketController->SetVisible(isSelling);
  if (!isSelling) _buyMarketController->SetVisible(true);
}

// --- Balance, slots and rating

void MarketController::UpdateView() {
  _marketView.Balance.OnNext(_marketManager->GetBalance());
}

engine::Task<> MarketController::RequestSlots() {
  const MarketManager::SlotsCount slots = co_await _marketManager->GetSlotsCount();
  // After an error the slots and the rating stay as they were.
  if (slots.Error == items::ErrorCodes::None) ShowSlots(slots.UsedSlots, slots.SlotsCount, slots.Rating);
}

// With 3 used slots out of 10, the text is "3/10".
void MarketController::ShowSlots(int32_t usedSlots, int32_t slotsCount, float rating) {
  _marketView.Slots.OnNext(engine::Format("{0}/{1}", usedSlots, slotsCount));
  ShowRating(rating);
}

void MarketController::ShowRating(float rating) {
  // Two decimals in the player's number format: 4.5 becomes "4.50", or "4,50" where the culture
  // uses a comma.
  static constexpr std::string_view kRatingFormat = "0.00";
  _marketView.Rating.OnNext(engine::FormatNumber(rating, kRatingFormat, engine::Culture::Current()));
}

// --- Events of the market

void MarketController::MarketConfigurationChanged() {
  // The event reports any change of the configuration, but only a market that is no longer
  // available matters here.
  if (_marketManager->IsAvailable()) return;
  // _close goes to the message box instead of being called here, so the screen does not vanish
  // before the player sees the message.
  _uiManager->ShowMessageBox(
      {.Message = battle::LocalizationConstantsAsset::Instance()->Market.MarketIsCurrentlyUnavailable}, _close);
}

void MarketController::OnLotAlreadyBought() {
  if (const auto message = _marketManager->GetLotAlreadyBoughtMessage())
    _uiManager->ShowMessageBox(core::LocalizationUtils::CreateLocalizedString(*message));
}

}  // namespace ui
