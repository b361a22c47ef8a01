/*
 * Connects the battle pass data to the widgets of three views: the whole pass, a day and a reward.
 * Describe registers the fields of a view with the engine under their member names. Initialize
 * binds them to the properties of the view data, and Cleanup clears the same bindings, so a
 * binding added to one of the two needs its counterpart in the other.
 */
#include "ui/calendars/BattlePassView.h"

#include "ui/controllers/UiStyleConfigType.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"

namespace ui {

// --- BattlePassView

void BattlePassView::Describe(engine::TypeBuilder<BattlePassView>& t) {
  t.Base<BaseView>();
  t.Field("_claimButton", &BattlePassView::_claimButton);
  t.Field("_claimButtonStyle", &BattlePassView::_claimButtonStyle);
  t.Field("_events", &BattlePassView::_events);
  t.Field("_eventsScroll", &BattlePassView::_eventsScroll);
  t.Field("_selectedReward", &BattlePassView::_selectedReward);
  t.Field("_duration", &BattlePassView::_duration);
  t.Field("_calendarType", &BattlePassView::_calendarType);
  t.Field("_canBuyPremium", &BattlePassView::_canBuyPremium);
  t.Field("_buyPremium", &BattlePassView::_buyPremium);
  t.Field("_activeBattlePass", &BattlePassView::_activeBattlePass);
  t.Field("_notActiveBattlePass", &BattlePassView::_notActiveBattlePass);
}

void BattlePassView::Initialize(BattlePassViewData& viewData) {
  _claimButton.Bind(viewData.ClaimRewardsCommand);
  _claimButtonStyle.Bind(viewData.CanClaimRewards);
  _events.Bind(viewData.Events.Map().AsIndexed());
  _selectedReward.Bind(viewData.SelectedReward);
  _duration.Bind(viewData.Duration);
  _calendarType.Bind(viewData.CalendarType);
  _canBuyPremium.Bind(viewData.CanBuyPremium);
  _buyPremium.Bind(viewData.BuyPremium);
  // Both groups get the same flag, so which of them shows for true and which for false depends on
  // the set-up of each binding, not on this code.
  _activeBattlePass.Bind(viewData.BattlePassIsActive);
  _notActiveBattlePass.Bind(viewData.BattlePassIsActive);
  // The callback captures this and uses _eventsScroll, so the subscription is kept in a member for
  // Cleanup to end.
  _positionChanges = viewData.CurrentEventRelativePosition.Subscribe([this](float position) {
    // The position is the horizontal part, and the vertical part stays at 1: a position of 0.5
    // scrolls to {0.5, 1}.
    _eventsScroll->ScrollToNormalizedPosition({position, 1}, true);
  });
}

void BattlePassView::Cleanup(BattlePassViewData&) {
  _claimButton.Clear();
  _claimButtonStyle.Clear();
  _events.Clear();
  _selectedReward.Clear();
  _duration.Clear();
  _calendarType.Clear();
  _canBuyPremium.Clear();
  _buyPremium.Clear();
  _activeBattlePass.Clear();
  _notActiveBattlePass.Clear();
  // Without this, a new position could still scroll the view after it has let go of its data.
  _positionChanges.End();
}

// --- EventView

void EventView::Describe(engine::TypeBuilder<EventView>& t) {
  t.Base<BaseView>();
  t.Field("_dim", &EventView::_dim);
  t.Field("_active", &EventView::_active);
  t.Field("_rewards", &EventView::_rewards);
  t.Field("_dayNumber", &EventView::_dayNumber);
}

void EventView::Initialize(EventViewData& viewData) {
  // The dim and the active mark follow one flag, which EventMapper sets for the current day.
  _dim.Bind(viewData.Active);
  _active.Bind(viewData.Active);
  _rewards.Bind(viewData.Rewards.Map().AsIndexed());
  _dayNumber.Bind(viewData.DayNumber);
}

void EventView::Cleanup(EventViewData&) {
  _dim.Clear();
  _active.Clear();
  _rewards.Clear();
  _dayNumber.Clear();
}

// --- EventRewardView

void EventRewardView::Describe(engine::TypeBuilder<EventRewardView>& t) {
  t.Base<BaseView>();
  t.Field("_reward", &EventRewardView::_reward);
  t.Field("_selected", &EventRewardView::_selected);
  t.Field("_collected", &EventRewardView::_collected);
  t.Field("_locked", &EventRewardView::_locked);
  t.Field("_highlighted", &EventRewardView::_highlighted);
}

void EventRewardView::Initialize(EventRewardViewData& viewData) {
  _reward.Bind(viewData.Reward);
  // This flag belongs to the nested item data. RewardMapper does not set it itself, but publishes
  // the id of the selected item.
  _selected.Bind(viewData.Reward.Selected);
  _collected.Bind(viewData.Collected);
  _locked.Bind(viewData.Locked);
  _highlighted.Bind(viewData.Highlighted);
}

void EventRewardView::Cleanup(EventRewardViewData&) {
  _reward.Clear();
  _selected.Clear();
  _collected.Clear();
  _locked.Clear();
  _highlighted.Clear();
}

}  // namespace ui
