/*
 * Declares the list entry for a mission, together with the data it is given and the interface
 * through which it reports taps. The owner sets the dependencies and handlers once, then calls
 * SetMission whenever the mission changes. The view turns reward descriptions into items through
 * the ItemDataProvider and keeps those items itself. Between two calls it remembers only what it
 * shows and whether the player has expanded it.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "engine/base/Time.h"
#include "engine/locale/LocalizedString.h"
#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "ui/framework/lists/GenericListController.h"
#include "ui/framework/style/GenericSwitcher.h"
#include "ui/items/views/item/ItemView.h"

namespace battle {
class IPhotoStudio;
}
namespace engine {
class GridGroup;
class Label;
class LocalizedText;
}  // namespace engine

namespace ui {

class AssetImageController;
class ButtonController;
class CountdownWithProgressController;
class MinMaxLayoutController;

// A mission in the list: its possible rewards, its price, and the time until it ends or can no longer be started. Items
// beyond the first row are only shown when the player expands the entry.
class MissionView final : public BaseView {
 public:
  ENGINE_TYPE(MissionView)

  enum class StyleState { Ready = 0, InProgress = 1, Locked = 2 };
  // WithoutItems also stands for items that all fit the first row. Hidden means that there are
  // more, and the player can switch between it and Expanded.
  enum class ItemsState { WithoutItems = 0, Expanded = 1, Hidden = 2 };

  // The calls don't name a mission, so the handler has to know which one this view shows.
  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    // The flag tells which of the two start buttons was tapped.
    virtual void OnStartMission(bool useAlternativePrice) = 0;
    virtual void OnDeleteMission() = 0;
  };
  using ItemDataProvider = std::function<items::ItemPtr(const items::ItemWithContainerDto& rewardDto)>;

  // Times are in seconds.
  struct MissionData {
    core::UniqueId Id;
    core::LocalizedReference MapName;
    std::string MapIconAtlasName;
    std::string MapIconSpriteName;
    // In UTC; the view converts it to local time.
    std::optional<engine::UtcTime> Date;
    // Without a value the start button shows the fallback text.
    std::optional<engine::LocalizedString> Price;
    // Without a value the second start button is hidden.
    std::optional<engine::LocalizedString> AlternativePrice;
    // The time in which the mission can be started, in full and what is left of it. The countdown
    // needs both to be above 0.
    std::optional<int32_t> ExpiredDuration;
    std::optional<int32_t> ExpiredTimeLeft;
    // Having both values is what marks the mission as in progress.
    std::optional<int32_t> MissionDuration;
    std::optional<int32_t> MissionTimeLeft;
    // Concerns the main price: it colours the first start button and not the alternative one.
    bool HasCurrenciesForMission = true;
    std::vector<items::ItemWithContainerDto> InsuredItems;
  };

  // Has to come before the first SetMission, which uses the photo studio for the item icons.
  void InitializeDependency(battle::IPhotoStudio& photoStudioManager);
  // Both handlers have to outlive the view.
  void InitializeFrom(IEventsHandler& eventsHandler, ItemView::IClickEventsHandler& itemViewClickEventsHandler,
                      ItemDataProvider itemDataProvider);
  // Can be called again at any time to replace what is shown. It also ends the busy state.
  void SetMission(const MissionData& data);
  // While a request is running, the player can't use the mission.
  void SetBusyIndicator(bool value) const;

  void OnCreate() override;

 private:
  void SetDate(const std::optional<engine::UtcTime>& date) const;
  // Replaces all cells, and drops the icon requests of the old ones.
  void SetItems(const std::vector<items::ItemWithContainerDto>& itemDtos);
  void AddItemView(const items::ItemWithContainerDto& rewardDto);
  void SetState(ItemsState state);
  void SwitchItems();
  void SetPrice(const std::optional<engine::LocalizedString>& price,
                const std::optional<engine::LocalizedString>& alternativePrice) const;
  void SetExpiredTimer(std::optional<int32_t> duration, std::optional<int32_t> left) const;
  void SetProgressTimer(std::optional<int32_t> duration, std::optional<int32_t> left);

  engine::Ref<AssetImageController> _icon;
  engine::Ref<engine::LocalizedText> _mapNameLocalizeStringEvent;
  engine::Ref<engine::Label> _dateLabel;
  engine::Ref<CountdownWithProgressController> _availableTimeCountdown;
  engine::Ref<CountdownWithProgressController> _progressCountdown;
  engine::LocalizedString _startButtonTextFallback;  // the text for missions without a price
  engine::Ref<ButtonController> _startButton;
  engine::Ref<ButtonController> _removeButton;
  engine::Ref<ButtonController> _alternativeStartButton;
  engine::Ref<BaseView> _alternativePriceRoot;
  GenericSwitcher<StyleState> _stateSwitcher;
  GenericListController _itemsList;
  engine::Ref<ButtonController> _expandButton;
  engine::Ref<ButtonController> _shrinkButton;
  GenericSwitcher<ItemsState> _itemsSwitcher;
  engine::Ref<MinMaxLayoutController> _itemsScrollExpand;
  // Its constraint count is the number of items that fit the first row.
  engine::Ref<engine::GridGroup> _gridLayout;

  // The view doesn't own the objects behind these three pointers.
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  IEventsHandler* _eventsHandler = nullptr;
  ItemView::IClickEventsHandler* _itemViewClickEventsHandler = nullptr;
  ItemDataProvider _itemDataProvider;
  std::vector<items::ItemPtr> _items;  // the items in the cells
  // Starts as Hidden, so a new entry with more than one row of items is collapsed at first.
  ItemsState _currentState = ItemsState::Hidden;
};
// Free functions, because an enum can't have a Describe member as the view does.
void Describe(engine::TypeBuilder<MissionView::StyleState>& t);
void Describe(engine::TypeBuilder<MissionView::ItemsState>& t);

}  // namespace ui
