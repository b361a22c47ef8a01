#pragma once

#include <memory>

#include "ui/calendars/BattlePassViewData.h"
#include "ui/calendars/UiEventCalendarService.h"

namespace ui {

class IUiItemsManager;

// Shows a reward by the first item that it contains, and keeps the selected reward.
class RewardMapper final : public IController<EventRewardInfo, EventRewardViewData> {
 public:
  using ItemsController = IController<items::ItemPtr, ItemViewData>;

  RewardMapper(ItemsController& itemsController, IUiItemsManager& uiItemsManager,
               Property<std::optional<core::UniqueId>>& selectedRewardId)
      : _itemsController(itemsController), _uiItemsManager(uiItemsManager), _selectedRewardId(selectedRewardId) {}

  void InitializeFrom(const EventRewardInfo& info, EventRewardViewData& view) override;
  void Clear(EventRewardViewData& view) override;

 private:
  items::ItemPtr TryGetItemFromReward(const meta::EventRewardTemplate& reward) const;  // null if the reward has no item

  ItemsController& _itemsController;
  IUiItemsManager& _uiItemsManager;
  Property<std::optional<core::UniqueId>>& _selectedRewardId;
};

// Shows a day with its rewards, the premium reward first. Selects the best of today's rewards that the player can have.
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
