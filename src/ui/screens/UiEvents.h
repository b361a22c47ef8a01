#pragma once

#include <memory>

#include "core/events/GameEventArgs.h"
#include "core/events/NotificationData.h"
#include "core/values/UniqueId.h"
#include "items/model/Item.h"

// Events between screens, and from screens to the client's services. The events that quests know are in meta/events and
// meta/guidance.
namespace ui {

// The last message box or other modal screen has closed.
class AllPopupMessageClosedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AllPopupMessageClosedEventArgs)
};

// The settings screen has opened or closed.
class GamePreferencesViewVisibleChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(GamePreferencesViewVisibleChangedEventArgs)
  explicit GamePreferencesViewVisibleChangedEventArgs(bool isVisible) : IsVisible(isVisible) {}
  bool IsVisible;
};

// The player has clicked a notification to learn more.
class NotificationClickedEvent final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(NotificationClickedEvent)
  explicit NotificationClickedEvent(std::shared_ptr<const core::INotificationData> notificationData)
      : NotificationData(std::move(notificationData)) {}
  std::shared_ptr<const core::INotificationData> NotificationData;
};

class QuestNotificationClickedEvent final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(QuestNotificationClickedEvent)
  explicit QuestNotificationClickedEvent(const core::UniqueId& questId) : QuestId(questId) {}
  core::UniqueId QuestId;
};

// The player wants to see the letter with the items of that quest, purchase or other source.
class MailboxButtonClickedEvent final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(MailboxButtonClickedEvent)
  explicit MailboxButtonClickedEvent(const core::UniqueId& rewardDataId) : RewardDataId(rewardDataId) {}
  core::UniqueId RewardDataId;
};

class ItemSelectedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ItemSelectedEventArgs)
  explicit ItemSelectedEventArgs(items::ItemPtr selectedItem) : SelectedItem(std::move(selectedItem)) {}
  items::ItemPtr SelectedItem;  // null if nothing is selected any more
};

class ItemDragStartedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ItemDragStartedEventArgs)
  explicit ItemDragStartedEventArgs(items::ItemPtr draggableItem) : DraggableItem(std::move(draggableItem)) {}
  items::ItemPtr DraggableItem;
};

// The player has ended a drag, with or without a valid target.
class ItemDragFinishedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ItemDragFinishedEventArgs)
  explicit ItemDragFinishedEventArgs(items::ItemPtr draggableItem) : DraggableItem(std::move(draggableItem)) {}
  items::ItemPtr DraggableItem;
};

}  // namespace ui
