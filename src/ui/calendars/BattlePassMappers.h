#pragma once

#include <memory>

#include "ui/calendars/BattlePassViewData.h"
#include "ui/calendars/UiEventCalendarService.h"

namespace ui {

class IUiItemsManager;

// A reward, as the first thing that it brings. The chain shows the thing, and keeps the selected one.
class RewardMapper final : public IController<EventRewardInfo, EventRewardViewData> {
 public:
  using ItemsController = IController<items::ItemPtr, ItemViewData>;

  RewardMapper(ItemsController& itemsController, IUiItemsManager& uiItemsManager,
               Property<std::optional<core::UniqueId>>& selectedRewardId)
      : _itemsController(itemsController), _uiItemsManager(uiItemsManager), _selectedRewardId(selectedRewardId) {}

  void InitializeFrom(const EventRewardInfo& info, EventRewardViewData& view) override;
  void Clear(EventRewardViewData& view) override;

 private:
  items::ItemPtr TryGetItemFromReward(const meta::EventRewardTemplate& reward) const;  // null without one

  ItemsController& _itemsController;
  IUiItemsManager& _uiItemsManager;
  Property<std::optional<core::UniqueId>>& _selectedRewardId;
};

// A day with its rewards, the premium one first. Of today's, the best that the player can have is selected.
class EventMapper final : public IController<CalendarDay, EventViewData> {
 public:
  EventMapper(std::shared_ptr<RewardMapper> rewardMapper, const UnlockedRewardTypes& unlockedRewardTypes,
              const engine::LocalizedString& dayNumberLocalization)
      : _rewardMapper(std::move(rewardMapper)),
        _unlockedRewardTypes(unlockedRewardTypes),
        _dayNumberLocalization(dayNumberLocalization) {}

  void InitializeFrom(const CalendarDay& day, EventViewData& view) override;
  void Clear(EventViewData& view) override;

 private:
  const std::shared_ptr<RewardMapper> _rewardMapper;
  const UnlockedRewardTypes& _unlockedRewardTypes;
  const engine::LocalizedString& _dayNumberLocalization;  // with {day}
};

}  // namespace ui
