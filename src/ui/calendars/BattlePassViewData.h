#pragma once

#include <optional>

#include "engine/locale/LocalizedString.h"
#include "meta/calendars/EventCalendarComponent.h"
#include "ui/framework/ListViewData.h"
#include "ui/items/screens/information/ItemViewData.h"

// What the battle pass shows. BattlePassMappers.h fills the days.
namespace ui {

// One kind of reward of one day.
struct EventRewardInfo {
  meta::EventCalendarRewardType Id = meta::EventCalendarRewardType::Free;
  bool Collected = false;
  meta::EventRewardTemplate Template;
  bool Locked = false;
  bool InitiallySelected = false;
  bool Highlighted = false;

  friend bool operator==(const EventRewardInfo& a, const EventRewardInfo& b) { return a.Id == b.Id; }
};

struct EventRewardViewData {
  ItemViewData Reward;
  Property<bool> Collected;
  Property<bool> Locked;
  Property<bool> Highlighted;
};

struct CalendarDay {
  int32_t Number = 0;  // from 1
  meta::EventCalendarComponent::Event Event;

  friend bool operator==(const CalendarDay& a, const CalendarDay& b) { return a.Number == b.Number; }
};

struct EventViewData {
  static meta::EventCalendarRewardType IdOf(const EventRewardInfo& reward) { return reward.Id; }

  ListViewData<meta::EventCalendarRewardType, EventRewardInfo, EventRewardViewData> Rewards{&IdOf};
  Property<bool> Active;
  Property<engine::LocalizedString> DayNumber;
};

struct BattlePassViewData {
  ListViewData<int32_t, CalendarDay, EventViewData> Events;  // in their order
  Property<std::optional<core::UniqueId>> SelectedRewardId;  // of its item
  ItemViewData SelectedReward;
  Property<float> CurrentEventRelativePosition;  // where the row of days scrolls to, 0 to 1
  Property<meta::EventCalendarRewardType> CalendarType;
  Property<engine::LocalizedString> Duration;
  Property<Unit> ClaimRewardsCommand;
  Property<bool> BattlePassIsActive;
  Property<bool> CanClaimRewards;
  Property<bool> CanBuyPremium;
  Property<Unit> BuyPremium;
};

}  // namespace ui
