/*
 * Fills the view data of a calendar day and its rewards. EventMapper sorts the day's reward types,
 * works out which are locked and which one starts selected, and adds an EventRewardInfo for each
 * to the day's list. RewardMapper is a controller of that list: it turns an info into a displayed
 * item and publishes the item's id if the info starts selected. Clear releases the shown item and
 * resets the flags.
 */
#include "ui/calendars/BattlePassMappers.h"

#include <algorithm>

#include "items/components/StackableComponent.h"
#include "items/data/RewardData.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/rewards/RewardItemsList.h"

namespace ui {

// --- RewardMapper

void RewardMapper::InitializeFrom(const EventRewardInfo& info, EventRewardViewData& view) {
  if (const items::ItemPtr item = TryGetItemFromReward(info.Template)) {
    _itemsController.InitializeFrom(item, view.Reward);
    // The selection is the id of the item, so a reward without an item leaves the former selection
    // in place.
    if (info.InitiallySelected) _selectedRewardId.OnNext(item->Id());
  }
  view.Collected.OnNext(info.Collected);
  view.Locked.OnNext(info.Locked);
  view.Highlighted.OnNext(info.Highlighted);
}

void RewardMapper::Clear(EventRewardViewData& view) {
  _itemsController.Clear(view.Reward);
  // The item is released before OnNext() empties the property, which is where it is read from.
  if (view.Reward.Item.Value()) {
    std::vector<items::ItemPtr> shown = {view.Reward.Item.Value()};
    ReleaseUiItems(_uiItemsManager, shown);
    view.Reward.Item.OnNext();
    view.Reward.Sprite.OnNext();
  }
  view.Collected.OnNext(false);
  view.Locked.OnNext(false);
  view.Highlighted.OnNext(false);
}

items::ItemPtr RewardMapper::TryGetItemFromReward(const meta::EventRewardTemplate& reward) const {
  const items::IRewardData* first = reward.Rewards.empty() ? nullptr : reward.Rewards.front().get();
  const auto* things = engine::As<items::ItemsRewardData>(first);
  if (!things) return nullptr;
  // Presets win over plain items: if there are any, ItemRewards is not looked at, even when the
  // presets yield nothing.
  if (!things->ItemPresetRewards.empty()) {
    const auto items = _uiItemsManager.GetItemsFromPreset(things->ItemPresetRewards);
    return items->empty() ? nullptr : items->front();
  }
  if (things->ItemRewards.empty()) return nullptr;
  items::ItemPtr item = _uiItemsManager.CreateItemWithOptionalContainer(things->ItemRewards.front());
  auto* stack = item ? item->GetComponent<items::StackableComponent>() : nullptr;
  // One item shows the whole count, even beyond a full stack.
  if (stack) stack->Quantity = things->ItemRewards.front().Count;
  return item;
}

// --- EventMapper

void EventMapper::InitializeFrom(const CalendarDay& day, EventViewData& view) {
  const auto& event = day.Event;
  view.Active.OnNext(event.IsCurrent());
  view.Rewards.AddController(_rewardMapper);
  engine::LocalizedString dayNumber = _dayNumberLocalization;
  dayNumber.Variables().Set("day", std::make_shared<engine::IntVariable>(day.Number));
  view.DayNumber.OnNext(std::move(dayNumber));

  std::vector<meta::EventCalendarRewardType> types;
  for (const auto& [type, reward] : event.Rewards) types.push_back(type);
  std::ranges::sort(types, std::greater());
  // On days other than today this starts as true, so nothing is preselected. Today the first
  // unlocked type in sorted order wins: if the first is locked and the second is not, the flag
  // stays false past the first, the second is selected, and the flag then rules out the rest.
  bool isSelected = !event.IsCurrent();
  for (const meta::EventCalendarRewardType type : types) {
    // A type without an entry counts as locked.
    const bool* isUnlocked = _unlockedRewardTypes.Find(type);
    const bool isLocked = !isUnlocked || !*isUnlocked;
    view.Rewards.Add({.Id = type,
                      .Collected = std::ranges::count(event.TookRewardTypes, type) > 0,
                      .Template = *event.Rewards.Find(type),
                      .Locked = isLocked,
                      .InitiallySelected = !isLocked && !isSelected,
                      .Highlighted = type != meta::EventCalendarRewardType::Free});
    isSelected |= !isLocked;
  }
}

void EventMapper::Clear(EventViewData& view) {
  view.Rewards.Clear();
  view.Active.OnNext(false);
}

}  // namespace ui
