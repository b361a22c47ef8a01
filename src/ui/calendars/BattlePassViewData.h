#pragma once

#include <optional>

#include "engine/locale/LocalizedString.h"
#include "meta/calendars/EventCalendarComponent.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/items/screens/information/ItemViewData.h"

// The data that the battle pass shows. The mappers in BattlePassMappers.h fill the days.
namespace ui {

// The reward of one type for one day.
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
  int32_t Number = 0;  // the number of the day, from 1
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
  ListViewData<int32_t, CalendarDay, EventViewData> Events;  // in the order of the days
  Property<std::optional<core::UniqueId>> SelectedRewardId;  // the id of the reward's item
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
