/*
 * Runs the screen where players see their own offers and put chosen items up as a new one. Input
 * and state travel through _viewData: the subscriptions made in InjectFrom turn its commands and
 * values into calls, and the results are written back to it. Item, quantity and price lead to the
 * fee in UpdateCommission, Confirm sends the offer, and UpdateSlots loads the list afresh.
 * InjectFrom has to come before InitializeFrom, which uses the mapper it creates, and
 * SetSelectionController before the first CreateSlot.
 */
#include "ui/market/SellMarketController.h"

#include <algorithm>

#include "battle/client/localization/CurrencyTexts.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Text.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "meta/market/MarketComponents.h"
#include "meta/market/MarketProviderUtils.h"
#include "meta/market/TradersManager.h"
#include "net/offline/OfflineMetaServer.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemViewDataMappers.h"
#include "ui/items/views/interactions/ItemBuyButtonController.h"
#include "ui/market/MarketLotMapper.h"
#include "ui/screens/ScreenOperation.h"
#include "ui/screens/UiManager.h"

namespace ui {

void SellMarketController::Describe(engine::TypeBuilder<SellMarketController>& t) {
  using Self = SellMarketController;
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &Self::_view);
  t.Field("_containerWidget", &Self::_containerWidget);
  t.Field("_offlineHint", &Self::_offlineHint);
  t.Field("_doYouWantToCancelLotMessage", &Self::_doYouWantToCancelLotMessage);
  t.Field("_priceCanNotBeEmpty", &Self::_priceCanNotBeEmpty);
  t.Field("_notEnoughCreditsForCommission", &Self::_notEnoughCreditsForCommission);
}

void SellMarketController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_market, _uiManager, _photoStudio);
  _offlineHint->SetActive(scope.TryGet<net::OfflineMetaServer>() != nullptr);
  // Holds one entry in the default currency from the start, because UpdateCommission writes to
  // _price.Items[0] without adding one.
  _price.Items = {
      {scope.Get<items::IGameplayConstantsDataRepository>().GetData().ItemSettings.DefaultCurrencyTemplateId}};
  _itemsSelectionController.emplace(scope.Get<items::IItemsManager>(), _viewData.SelectedItemData.Item,
                                    _viewData.Quantity);

  const auto itemMapper = std::make_shared<CompositeController<items::ItemPtr, ItemViewData>>();
  itemMapper
      ->AddController(
          std::make_shared<ItemEventsHandlerMapper>(_selectionController, _dragController, _highlightingDataProvider))
      .AddController(std::make_shared<ItemInfoController>(*_photoStudio, ItemInfoController::Options()))
      .AddController(std::make_shared<ItemPriceController>());
  _marketLotMapper = std::make_shared<MarketLotMapper>(
      std::make_shared<PlayerEntryMapper>(scope.Get<meta::market::TradersManager>()), itemMapper,
      std::make_shared<OwnLotMapper>(*_uiManager, _doYouWantToCancelLotMessage, *_market, [this] { UpdateSlots(); }),
      nullptr);
  _viewData.Items.AddSelection(_viewData.SelectedLotIndex, {.CanBeDeselected = true});
  _viewData.Items.AddController(_marketLotMapper);

  ItemViewData& chosen = _viewData.SelectedItemData;
  _changes.push_back(_viewData.CreateSlotCommand.Subscribe([this](const Unit&) { CreateSlot(); }));
  _changes.push_back(_viewData.SlotCreation.Subscribe([this](bool value) { UpdateSlotCreationVisibility(value); }));
  // Choosing an item starts a chain: InitializeItems suggests a price through SetPriceCommand,
  // EnterPrice stores it, and UpdateCommission works out the fee.
  _changes.push_back(chosen.Item.Subscribe([this](const items::ItemPtr& item) { InitializeItems(item); }));
  _changes.push_back(_viewData.Quantity.Subscribe([this](int32_t) { UpdateCommission(); }));
  _changes.push_back(_viewData.ConfirmAddCommand.Subscribe([this](const Unit&) { Confirm(); }));
  _changes.push_back(_viewData.SetPriceCommand.Subscribe([this](const std::string& text) { EnterPrice(text); }));
}

void SellMarketController::SetSelectionController(ItemSelectionController& selection) {
  _selectionController.OnNext(&selection);
}

void SellMarketController::InitializeFrom(const core::UniqueId& accountId, items::IItemsContainer& inventory,
                                          SlotsCallback onSlots) {
  _targetItemsContainer = &inventory;
  _marketLotMapper->InitializeOwnAccountId(accountId);
  _onSlots = std::move(onSlots);
  View().Bind(_viewData);
}

void SellMarketController::Shutdown() {
  SetVisible(false);
  // The view is unbound before its data is cleared, so the widgets don't follow the clean-up.
  View().Clear();
  _itemsSelectionController->ResetSelection();
  _viewData.Items.Clear();
  _viewData.AddSlotsButtons.Clear();
  _targetItemsContainer = nullptr;
}

// --- Opening and closing

void SellMarketController::OnBeforeOpen() {
  UpdateSlots();
  _viewData.ShowItemInfo.OnNext(false);
  _viewData.SlotCreation.OnNext(false);
}

void SellMarketController::OnAfterOpen() {
  auto* grid = _containerWidget.TryGetComponent<PageItemsContainerController>();
  if (!grid || !_targetItemsContainer) return;
  _itemContainerController = grid;
  grid->InitializeFrom(*_targetItemsContainer, *_itemsSelectionController,
                       {.Grid = {.ItemViewModifier = [this](ItemView& itemView) { UpdateItemDimOverlay(itemView); },
                                 .SelfDropBanned = true,
                                 .EnableInteraction = false}});
  grid->SetInspectionViewVisible(false, false);
}

void SellMarketController::OnBeforeClose() {
  PageItemsContainerController* grid = std::exchange(_itemContainerController, {}).Get();
  if (!grid) return;
  grid->SetVisible(false);
  grid->Shutdown();
}

bool SellMarketController::Back() {
  // True means that the step back was used to leave the new offer; on false, nothing has changed
  // here.
  const bool wasCreating = _viewData.SlotCreation.Value();
  if (wasCreating) _viewData.SlotCreation.OnNext(false);
  return wasCreating;
}

// --- The player's offers

engine::Task<> SellMarketController::UpdateSlots() {
  // Calls can overlap, for instance when an offer is cancelled during a reload. Each takes a
  // number, and after the wait only the newest goes on: if 4 is answered while 5 is under way, it
  // returns without touching the view data, and 5 ends the loading state.
  const uint32_t request = ++_slotsRequests;
  // Otherwise a time that has passed would make OnUpdate send a new request in each frame until
  // the answer is there.
  _slotsOutdatedAt.reset();
  _viewData.Loading.OnNext(true);
  _viewData.AddSlotsButtons.Clear();
  const MarketManager::Slots slots = co_await _market->RequestSlots(true);
  if (request != _slotsRequests) co_return;
  _viewData.Loading.OnNext(false);
  _viewData.Items.InitializeFrom(slots.Lots);
  // One button for each free slot: with 2 lots and 5 slots, i runs through 2, 3 and 4. When all
  // slots are taken, there is none.
  for (auto i = static_cast<int32_t>(slots.Lots.size()); i < slots.SlotsCount; ++i)
    _viewData.AddSlotsButtons.Add(_viewData.CreateSlotCommand);
  ScheduleUpdate(slots.Lots);
  if (slots.Error == items::ErrorCodes::None) co_return _onSlots(slots);
  // MarketController tells that the market can't be reached.
  if (slots.Error != items::ErrorCodes::ServiceUnavailable) _uiManager->ShowMessageBox(slots.Error, true);
}

void SellMarketController::ScheduleUpdate(const MarketManager::Items& lots) {
  const engine::Duration longestDelay = engine::Duration::FromSeconds(10);  // of the market in returning an expired lot
  for (const items::ItemPtr& lot : lots) {
    const auto finish = lot->GetComponent<meta::market::MarketLotComponent>()->Finish;
    if (!finish) continue;
    // A lot that finishes at 12:00:00 leads to a reload at 12:00:10. If it is still listed at
    // 12:05:00, max moves the reload to 12:05:10; without it, the time would lie in the past and
    // each answer would set off the next request at once.
    const engine::UtcTime returned = std::max(*finish, core::DateTimeUtils::UtcNow()) + longestDelay;
    // The earliest time wins; if no lot has a Finish, no reload is planned.
    if (!_slotsOutdatedAt || returned < *_slotsOutdatedAt) _slotsOutdatedAt = returned;
  }
}

// --- A new offer

void SellMarketController::CreateSlot() {
  _selectionController.Value()->ResetSelection();  // closes the panel of a selected offer
  _itemsSelectionController->ResetSelection();
  _viewData.SlotCreation.OnNext(true);
  _viewData.SetPriceCommand.OnNext();
}

void SellMarketController::UpdateSlotCreationVisibility(bool creatingNewSlot) {
  if (PageItemsContainerController* grid = _itemContainerController.Get()) grid->SetVisible(creatingNewSlot);
}

void SellMarketController::UpdateItemDimOverlay(ItemView& itemView) {
  MultiSelectionController& selection = *_itemsSelectionController;
  const bool isChosen = std::ranges::count(selection.GetSelectedIds(), itemView.ItemId()) > 0;
  // A chosen item stays available so that it can be deselected. The others have to go with
  // InteractionItem, or only have to be fit for sale when nothing is chosen.
  const bool canBeChosen = isChosen || _market->CanAddToLot(selection.InteractionItem(), itemView.ItemId());
  itemView.SetSelected(isChosen);
  itemView.SetDimOverlay(!canBeChosen);
  // Clicks on a dimmed item come to OnItemClick, which explains the refusal; those on other items
  // go to the selection.
  itemView.ClickEventsHandler = this;
  if (canBeChosen) itemView.ClickEventsHandler = &selection;
  itemView.EventsHandler = nullptr;  // items can't be dragged on this screen
}

void SellMarketController::OnItemClick(engine::PointerEvent&, ItemView& itemView, bool, bool&) {
  const items::Item* item = _targetItemsContainer->FindItem(itemView.ItemId(), /*recursively=*/true);
  if (!item) return;
  // Asks again as if nothing were chosen: if the item could start a lot, only the present choice
  // stands in its way. Otherwise it has to be emptied first or can't be sold.
  _uiManager->ShowMessageBox(_market->CanAddToLot(nullptr, item->Id())
                                 ? engine::LocalizedString("Market", "needs-own-offer")
                             : meta::market::MarketProviderUtils::HasToBeEmptied(*item)
                                 ? engine::LocalizedString("UI_Main", "SELECT_CONTAINER_WITH_ITEMS")
                                 : engine::LocalizedString("Market", "not-for-market"));
}

void SellMarketController::InitializeItems(const items::ItemPtr& item) {
  _isGridOutdated = true;  // not at once: the tap that has chosen the item still uses its cell
  _viewData.ShowItemInfo.OnNext(item != nullptr);
  if (!item) return _photoStudio->CancelRequestForItemView(_viewData.SelectedItemData);
  _photoStudio->SetItemIcon(item.get(), _viewData.SelectedItemData, false);
  CalculateStartingPrice(*item);
}

void SellMarketController::OnUpdate() {
  PageItemsContainerController* grid = _itemContainerController.Get();
  // The first choice decides what else fits, so the whole grid is gone through after a change. The
  // exchange clears the flag, which keeps this to one pass; items without a view are skipped.
  if (std::exchange(_isGridOutdated, false) && grid && grid->IsVisible())
    for (const items::Item& item : grid->ItemsContainer()->GetItems(false))
      if (ItemView* itemView = grid->FindItemView(item.Id())) UpdateItemDimOverlay(*itemView);
  if (_slotsOutdatedAt && core::DateTimeUtils::UtcNow() >= *_slotsOutdatedAt) UpdateSlots();
}

void SellMarketController::CalculateStartingPrice(const items::Item& item) {
  const std::optional<items::PriceDto> price = _market->GetBasePrice(item);
  // The suggestion takes the same way as typed text, so EnterPrice checks it too.
  _viewData.SetPriceCommand.OnNext(price && !price->Items.empty() ? std::to_string(price->Items[0].Count) : "");
}

void SellMarketController::EnterPrice(const std::string& text) {
  const int32_t price = std::max(engine::ParseInt32(text).value_or(0), 0);
  // Text that gives no positive price is replaced by an empty one: abc and -5 both become 0, the
  // command is sent again without text, and the second call stores the price 0. A text of 250 goes
  // straight on.
  if (price == 0 && !text.empty()) return _viewData.SetPriceCommand.OnNext();
  _viewData.PricePerItem.OnNext(price);
  UpdateCommission();
}

void SellMarketController::UpdateCommission() {
  const items::Item* item = _itemsSelectionController->InteractionItem();
  const int32_t price = _viewData.PricePerItem.Value();
  // Confirm hands _price to CreateLot, so it has to follow PricePerItem.
  _price.Items[0].Count = price;
  std::optional<meta::market::BigAmounts> fee;
  if (price > 0) fee = _market->CalculateFee(item, _viewData.Quantity.Value(), _price);
  // No fee counts as payable, so a missing price isn't reported as a lack of money.
  const bool canPay = !fee || _market->CanPay(*fee);
  const uint64_t amount = fee && !fee->IsEmpty() ? fee->begin()->second : 0;
  _viewData.MarketCommission.OnNext(battle::CurrencyTypeUtils::FormatCurrency(amount));
  _viewData.CanPayMarketCommission.OnNext(canPay);
  _viewData.ConfirmAvailable.OnNext(item && price > 0 && canPay);
}

engine::Task<> SellMarketController::Confirm() {
  const std::vector<core::UniqueId> itemIds = _itemsSelectionController->GetSelectedIds();
  // Confirming keeps a second tap from creating the lot twice while the first request is under
  // way.
  if (itemIds.empty() || _viewData.Confirming.Value()) co_return;
  if (_viewData.PricePerItem.Value() == 0) {
    _uiManager->ShowMessageBox(_priceCanNotBeEmpty, {});
    co_return;
  }
  if (!_viewData.CanPayMarketCommission.Value()) {
    _uiManager->ShowMessageBox(_notEnoughCreditsForCommission, {});
    co_return;
  }
  _viewData.Confirming.OnNext(true);
  auto operation = ExecuteForScreen(*_uiManager, _market->CreateLot(itemIds, _price));
  co_await operation;
  _viewData.Confirming.OnNext(false);
  _viewData.SlotCreation.OnNext(false);
  // UpdateSlots asks without the cache, so a new lot shows up in the list.
  UpdateSlots();
}

}  // namespace ui
