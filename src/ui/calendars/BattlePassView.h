#pragma once

#include "ui/calendars/BattlePassViewData.h"
#include "ui/controllers/Bindings.h"
#include "ui/controllers/UiStyleBinding.h"
#include "ui/framework/lists/GenericListView.h"
#include "ui/framework/lists/RecyclableListController.h"

namespace ui {

// The whole battle pass. Shows one of its two groups: one for a running calendar, the other for none.
class BattlePassView final : public BoundView<BattlePassViewData> {
 public:
  ENGINE_TYPE(BattlePassView)

 private:
  void Initialize(BattlePassViewData& viewData) override;
  void Cleanup(BattlePassViewData& viewData) override;

  ButtonBinding _claimButton;
  UiStyleBinding<bool> _claimButtonStyle;  // true if there are rewards to claim
  RecyclableListController _events;
  engine::Ref<ScrollViewAutoScrollTo> _eventsScroll;
  NestedViewBinding<ItemViewData> _selectedReward;
  LocalizedTextBinding _duration;
  SwitcherBinding<meta::EventCalendarRewardType> _calendarType;
  BaseViewBinding _canBuyPremium;
  ButtonBinding _buyPremium;
  BaseViewBinding _activeBattlePass;
  BaseViewBinding _notActiveBattlePass;
  engine::Subscription _positionChanges;
};

// A day in the row of days.
class EventView final : public BoundView<EventViewData> {
 public:
  ENGINE_TYPE(EventView)

 private:
  void Initialize(EventViewData& viewData) override;
  void Cleanup(EventViewData& viewData) override;

  BaseViewBinding _dim;
  BaseViewBinding _active;
  GenericListView _rewards;
  LocalizedTextBinding _dayNumber;
};

// A reward of a day.
class EventRewardView final : public BoundView<EventRewardViewData> {
 public:
  ENGINE_TYPE(EventRewardView)

 private:
  void Initialize(EventRewardViewData& viewData) override;
  void Cleanup(EventRewardViewData& viewData) override;

  NestedViewBinding<ItemViewData> _reward;
  BaseViewBinding _selected;
  BaseViewBinding _collected;
  BaseViewBinding _locked;
  UiStyleBinding<bool> _highlighted;
};

}  // namespace ui
