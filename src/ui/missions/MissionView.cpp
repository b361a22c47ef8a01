/*
 * Fills one mission entry from MissionData and passes the player's taps on to the events handler.
 * SetMission is the centre: it rebuilds the item cells, chooses from their number whether the
 * entry can be expanded, then sets prices and timers. InitializeDependency and InitializeFrom come
 * first, since the cells need the photo studio, the item provider and the click handler. Expanding
 * and shrinking stay inside the view and survive a new SetMission through _currentState.
 */
#include "ui/missions/MissionView.h"

#include <utility>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/base/Clock.h"
#include "engine/base/TextFormat.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"
#include "ui/framework/layout/LayoutHelpers.h"
#include "ui/framework/style/GenericSwitcherType.h"

namespace ui {

void Describe(engine::TypeBuilder<MissionView::StyleState>& t) {
  using State = MissionView::StyleState;
  t.Value("Ready", State::Ready).Value("InProgress", State::InProgress).Value("Locked", State::Locked);
}

void Describe(engine::TypeBuilder<MissionView::ItemsState>& t) {
  using State = MissionView::ItemsState;
  t.Value("WithoutItems", State::WithoutItems).Value("Expanded", State::Expanded).Value("Hidden", State::Hidden);
}

void MissionView::Describe(engine::TypeBuilder<MissionView>& t) {
  t.Base<BaseView>();
  t.Field("_icon", &MissionView::_icon);
  t.Field("_mapNameLocalizeStringEvent", &MissionView::_mapNameLocalizeStringEvent);
  t.Field("_dateLabel", &MissionView::_dateLabel);
  t.Field("_availableTimeCountdown", &MissionView::_availableTimeCountdown);
  t.Field("_progressCountdown", &MissionView::_progressCountdown);
  t.Field("_startButtonTextFallback", &MissionView::_startButtonTextFallback);
  t.Field("_startButton", &MissionView::_startButton);
  t.Field("_removeButton", &MissionView::_removeButton);
  t.Field("_alternativeStartButton", &MissionView::_alternativeStartButton);
  t.Field("_alternativePriceRoot", &MissionView::_alternativePriceRoot);
  t.Field("_stateSwitcher", &MissionView::_stateSwitcher);
  t.Field("_itemsList", &MissionView::_itemsList);
  t.Field("_expandButton", &MissionView::_expandButton);
  t.Field("_shrinkButton", &MissionView::_shrinkButton);
  t.Field("_itemsSwitcher", &MissionView::_itemsSwitcher);
  t.Field("_itemsScrollExpand", &MissionView::_itemsScrollExpand);
  t.Field("_gridLayout", &MissionView::_gridLayout);
}

void MissionView::OnCreate() {
  // The buttons are wired once, possibly before InitializeFrom has set the handler, hence the
  // check at each tap. The click lambdas copy start, because the local variable is gone when a tap
  // arrives.
  const auto start = [this](bool useAlternativePrice) {
    if (_eventsHandler) _eventsHandler->OnStartMission(useAlternativePrice);
  };
  _startButton->OnClick().Add(this, [start] { start(false); });
  _alternativeStartButton->OnClick().Add(this, [start] { start(true); });
  _removeButton->OnClick().Add(this, [this] {
    if (_eventsHandler) _eventsHandler->OnDeleteMission();
  });
  // Both buttons run the same toggle: the current state decides the direction, not the button.
  _expandButton->OnClick().Add(this, [this] { SwitchItems(); });
  _shrinkButton->OnClick().Add(this, [this] { SwitchItems(); });
}

void MissionView::InitializeDependency(battle::IPhotoStudio& photoStudioManager) {
  _photoStudioManager = &photoStudioManager;
}

void MissionView::InitializeFrom(IEventsHandler& eventsHandler,
                                 ItemView::IClickEventsHandler& itemViewClickEventsHandler,
                                 ItemDataProvider itemDataProvider) {
  _eventsHandler = &eventsHandler;
  _itemViewClickEventsHandler = &itemViewClickEventsHandler;
  _itemDataProvider = std::move(itemDataProvider);
}

void MissionView::SetMission(const MissionData& data) {
  _icon->InitializeFrom(data.MapIconAtlasName, data.MapIconSpriteName);
  core::LocalizationUtils::CopyFrom(_mapNameLocalizeStringEvent->GetString(), data.MapName);
  SetDate(data.Date);
  SetItems(data.InsuredItems);
  // Has to follow SetItems, because it counts the cells that were really made, without the items
  // that couldn't be created. With 5 columns, 5 items fit the row and there is nothing to expand,
  // while 6 don't. An entry that was expanded stays so; any other starts hidden.
  const bool fitsRow = _itemsList.Count() <= _gridLayout->ConstraintCount();
  SetState(fitsRow                                 ? ItemsState::WithoutItems
           : _currentState == ItemsState::Expanded ? ItemsState::Expanded
                                                   : ItemsState::Hidden);
  SetPrice(data.Price, data.AlternativePrice);
  SetExpiredTimer(data.ExpiredDuration, data.ExpiredTimeLeft);
  SetProgressTimer(data.MissionDuration, data.MissionTimeLeft);
  // Changes only the colour: a tap on the red button still reaches the handler.
  _startButton->SetStyle(data.HasCurrenciesForMission ? UiStyle::Yellow : UiStyle::Red);
  // New data also ends the wait for a request, so the owner needn't reset the indicator itself.
  SetBusyIndicator(false);
}

// Covers deleting as well as both ways to start, so that one request can't be followed by another.
// Expanding the items stays possible.
void MissionView::SetBusyIndicator(bool value) const {
  for (const auto& button : {_startButton, _alternativeStartButton, _removeButton})
    button->SetOperationInProgress(value);
}

// The day is the player's local one: 23:30 UTC at an offset of two hours shows the next day.
// Without a date the label is emptied, so that it doesn't keep the date of the previous mission.
void MissionView::SetDate(const std::optional<engine::UtcTime>& date) const {
  std::string text;
  if (date) {
    const engine::LocalTime local = engine::LocalTime::From(*date, engine::LocalOffset());
    text = engine::FormatDate(local, engine::Culture::Current().shortDate);
  }
  _dateLabel->SetText(text);
}

// --- The items

void MissionView::SetItems(const std::vector<items::ItemWithContainerDto>& itemDtos) {
  // Pending icon requests refer to the cells' views, so they are cancelled while those can still
  // be found in the list.
  for (int32_t i = 0; i < _itemsList.Count(); ++i)
    _photoStudioManager->CancelRequestForItemView(*_itemsList.Get(i)->Find<ItemView>());
  _itemsList.Clear();
  // Comes after the cells are cleared, because their views were set up with plain pointers to
  // these items.
  _items.clear();
  for (const items::ItemWithContainerDto& itemDto : itemDtos) AddItemView(itemDto);
}

void MissionView::AddItemView(const items::ItemWithContainerDto& rewardDto) {
  // An item that the provider can't create gets no cell, so there can be fewer cells than rewards.
  const items::ItemPtr item = _itemDataProvider ? _itemDataProvider(rewardDto) : nullptr;
  if (!item) return;
  ItemView& itemView = *_itemsList.Add().Find<ItemView>();
  itemView.InitializeFrom(item.get(), false, false);
  // Each item takes a single upright cell whatever its size in the inventory, which lets
  // SetMission compare the number of items with the number of columns.
  itemView.SetSize(1, 1);
  itemView.SetRotated(false);
  itemView.ClickEventsHandler = _itemViewClickEventsHandler;
  _photoStudioManager->SetItemIcon(item.get(), itemView, true);
  // The view and the photo studio only got a plain pointer, so the item is held here for as long
  // as its cell exists.
  _items.push_back(item);
}

// The only place that changes _currentState, which keeps it in step with the scroll area and the
// switcher.
void MissionView::SetState(ItemsState state) {
  _currentState = state;
  _itemsScrollExpand->SetExpanded(state == ItemsState::Expanded);
  _itemsSwitcher.SetState(state);
}

void MissionView::SwitchItems() {
  // Everything is visible in the first row already, so there is nothing to toggle.
  if (_currentState == ItemsState::WithoutItems) return;
  SetState(_currentState == ItemsState::Expanded ? ItemsState::Hidden : ItemsState::Expanded);
}

// --- Prices and times

void MissionView::SetPrice(const std::optional<engine::LocalizedString>& price,
                           const std::optional<engine::LocalizedString>& alternativePrice) const {
  _startButton->SetName(price.value_or(_startButtonTextFallback));
  // Without an alternative price the whole block disappears. Its button still gets the fallback
  // text, so no price from an earlier mission is left in it.
  _alternativePriceRoot->SetVisible(alternativePrice.has_value());
  _alternativeStartButton->SetName(alternativePrice.value_or(_startButtonTextFallback));
}

// A missing time counts as 0 and hides the countdown. That covers missions that have started,
// which come without these times, and those whose time to start has run out.
void MissionView::SetExpiredTimer(std::optional<int32_t> duration, std::optional<int32_t> left) const {
  const bool isShown = duration.value_or(0) > 0 && left.value_or(0) > 0;
  CountdownWithProgressController& countdown = *_availableTimeCountdown;
  if (isShown) countdown.StartCountdown(static_cast<float>(*duration), static_cast<float>(*left));
  countdown.SetVisible(isShown);
}

void MissionView::SetProgressTimer(std::optional<int32_t> duration, std::optional<int32_t> left) {
  // Only the presence of both times counts, not their values: a mission with 0 or fewer seconds
  // left is still in progress and doesn't go back to Ready.
  const bool isInProgress = duration && left;
  _stateSwitcher.SetState(isInProgress ? StyleState::InProgress : StyleState::Ready);
  if (isInProgress) _progressCountdown->StartCountdown(static_cast<float>(*duration), static_cast<float>(*left));
}

}  // namespace ui
