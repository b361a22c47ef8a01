/*
 * Brings quest messages and notifications to the message box of UiManager. Quest messages are
 * converted and wait in a queue with their delays; Tick takes out at most one per call.
 * Notifications skip this queue and go to UiManager as soon as their event arrives, with a
 * callback that marks them as read.
 */
#include "ui/screens/MessageBoxManager.h"

#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/session/SessionEvents.h"
#include "ui/screens/UiManager.h"

namespace ui {

static battle::MessageBoxConfiguration CreateMessageBoxConfiguration(
    const meta::ShowQuestMessageBoxEventArgs& eventArgs) {
  // An empty reference gives an empty text, so a message that leaves out its button texts can be
  // converted too.
  const auto textOf = [](const core::LocalizedReference& reference) {
    return core::LocalizationUtils::CreateLocalizedStringOrNullIfEmpty(reference).value_or(engine::LocalizedString());
  };
  const meta::QuestMessageBoxConfiguration& c = eventArgs.Configuration;
  battle::MessageBoxConfiguration message;
  message.Message = textOf(eventArgs.Message);
  message.MakeTextNormal = c.MakeTextNormal;
  message.SpriteAtlasName = c.SpriteAtlasName;
  message.SpriteName = c.SpriteName;
  message.OverrideBackgroundOpacity = c.OverrideBackgroundOpacity;
  message.BackgroundOpacity = c.BackgroundOpacity;
  message.OverrideConfirmButton = c.OverrideConfirmButton;
  message.ConfirmButton = textOf(c.ConfirmButton);
  message.GuideConfirmButton = c.GuideConfirmButton;
  message.ShowCancelButton = c.ShowCancelButton;
  message.OverrideCancelButton = c.OverrideCancelButton;
  message.CancelButton = textOf(c.CancelButton);
  message.ShowCloseButton = c.ShowCloseButton || c.DisableClosingByConfirmOrCancelClick;  // nothing else closes it
  message.ConfirmButtonStyleId = c.ConfirmButtonStyleId;
  message.CancelButtonStyleId = c.CancelButtonStyleId;
  message.OnButtonClickEvents = c.OnButtonClickEvents;
  message.DisableClosingByConfirmOrCancelClick = c.DisableClosingByConfirmOrCancelClick;
  return message;
}

MessageBoxManager::MessageBoxManager(core::EventManager& eventManager, UiManager& uiManager,
                                     meta::IClientNotificationManager& clientNotificationManager)
    : _eventManager(eventManager), _uiManager(uiManager), _clientNotificationManager(clientNotificationManager) {
  // The message is converted while the event is being handled, so the queue holds a configuration
  // of its own and needs no reference to the event.
  _eventManager.Subscribe<meta::ShowQuestMessageBoxEventArgs>(
      [this](const auto& eventArgs) {
        _messageQueue.Add(CreateMessageBoxConfiguration(eventArgs), eventArgs.DelayBeforeDisplay,
                          eventArgs.DisableInBattleSession);
      },
      this);
  _eventManager.Subscribe<meta::ReadyForBattleEventArgs>(
      [this](const auto& eventArgs) { AllowMessagesShowing(eventArgs.ShelterMode); }, this);
  _eventManager.Subscribe<meta::NewNotificationsEventArgs>(
      [this](const auto& eventArgs) { ShowNotifications(eventArgs); }, this);
}

MessageBoxManager::~MessageBoxManager() {
  // This object is the key of all three subscriptions. Their handlers capture it, so none may stay
  // subscribed after it is destroyed.
  _eventManager.UnsubscribeByKey(this);
}

void MessageBoxManager::Tick() {
  // The message is taken out only when both conditions hold; otherwise it keeps its place until a
  // later tick. Quest messages pass an empty callback, as there is no notification to mark.
  if (_messageQueue.IsNextDue() && _uiManager.IsAbleToDisplayMessage())
    _uiManager.ShowMessageBox(_messageQueue.TakeNext(), {});
}

void MessageBoxManager::ShowNotifications(const meta::NewNotificationsEventArgs& eventArgs) {
  for (const meta::Notification& notification : eventArgs.Notifications) {
    const auto* data = engine::As<meta::ShowMessageBoxNotification>(notification.Data.get());
    // Notifications of other types, or without a message, are skipped and not marked as read here.
    if (!data || !data->Message) continue;
    battle::MessageBoxConfiguration message;
    message.Message = core::LocalizationUtils::CreateLocalizedString(*data->Message);
    // The id is captured by value, because the callback can run after the event and its
    // notifications are gone. The span then covers just this one id.
    _uiManager.ShowMessageBox(message, [this, id = notification.Id] {
      _clientNotificationManager.MarkNotificationsAsRead(std::span(&id, 1));
    });
  }
}

}  // namespace ui
