/*
 * Turns the requests of screens and the notifications of the server into messages for
 * NpcMessageController. The public ShowMessage overloads all end in the one that takes a text and
 * a duration, which holds the check for repeated texts. ShowNotifications goes past that check and
 * also passes on a sender. InjectFrom has to run before the rest, since it fetches the two objects
 * that do the work.
 */
#include "ui/voices/PopupNotificationController.h"

#include <limits>

#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/notifications/BattleSessionNotification.h"
#include "meta/notifications/NotificationEvents.h"
#include "ui/voices/NpcMessageController.h"

namespace ui {

using core::LocalizationUtils::CreateLocalizedString;

void PopupNotificationController::Describe(engine::TypeBuilder<PopupNotificationController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &PopupNotificationController::_view);
  t.Field("_messageDuration", &PopupNotificationController::_messageDuration);
}

void PopupNotificationController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _npcMessageController);
}

void PopupNotificationController::InitializeFrom(std::span<const meta::Notification> notifications) {
  // A second subscription would show new notifications twice. The notifications that are passed to
  // a further call are dropped too.
  if (std::exchange(_initialized, true)) return;
  _eventManager->Subscribe<meta::NewNotificationsEventArgs>(
      [this](const auto& eventArgs) { ShowNotifications(eventArgs.Notifications); }, this);
  ShowNotifications(notifications);
}

void PopupNotificationController::Shutdown() {
  // Resets the flag as well, so InitializeFrom works again afterwards. The handler holds `this`,
  // so call Shutdown before this object goes away.
  if (std::exchange(_initialized, false)) _eventManager->UnsubscribeByKey(this);
}

float PopupNotificationController::ShowMessage(const engine::LocalizedString& text, bool checkLastMessage,
                                               int32_t pinOrder) {
  return ShowMessage(text, _messageDuration, checkLastMessage, pinOrder);
}

float PopupNotificationController::ShowMessage(const engine::LocalizedString& text, float duration,
                                               bool checkLastMessage, int32_t pinOrder) {
  if (checkLastMessage) {
    // Compares the table and the entry, not the values of variables: "5 coins" and then "7 coins"
    // from the same entry count as a repetition.
    const bool isRepeated = _lastLocalizedMessage && _lastLocalizedMessage->Table() == text.Table() &&
                            _lastLocalizedMessage->Entry().ToString() == text.Entry().ToString();
    if (isRepeated) return 0;
    // Unchecked messages don't get here. After a checked A and an unchecked B, a checked A is
    // still a repetition.
    _lastLocalizedMessage = text;
  }
  // The pin order serves as the priority in the queue, so a message with pin order 3 goes ahead of
  // a waiting one with kNotPinned, which is -1.
  _npcMessageController->ShowMessage(text, duration, pinOrder);
  return duration;
}

float PopupNotificationController::ShowMessage(const meta::PopupNotificationConfiguration& configuration,
                                               bool checkLastMessage) {
  return ShowMessage(CreateLocalizedString(configuration.LocalizedText), configuration.Duration, checkLastMessage,
                     configuration.PinOrder);
}

float PopupNotificationController::ShowMessage(const meta::PopupNotificationConfiguration& configuration,
                                               const Variables& variables, bool checkLastMessage) {
  engine::LocalizedString text = CreateLocalizedString(configuration.LocalizedText);
  for (const auto& [name, variable] : variables) text.Variables().Set(name, variable);
  return ShowMessage(text, configuration.Duration, checkLastMessage, configuration.PinOrder);
}

void PopupNotificationController::ShowNotifications(std::span<const meta::Notification> notifications) const {
  for (const meta::Notification& notification : notifications) {
    const auto* data = engine::As<meta::BattleSessionNotification>(notification.Data.get());
    if (!data) continue;
    // Pinning is tested first, so the Duration of a pinned notification is ignored. For one that
    // isn't pinned, 0 stands for the usual time: with _messageDuration at 2, a Duration of 0 gives
    // 2 and a Duration of 5 gives 5.
    const float duration = data->IsPinned        ? std::numeric_limits<float>::max()  // until it is closed
                           : data->Duration == 0 ? _messageDuration
                                                 : data->Duration;
    // The pin order counts just for pinned data: with IsPinned false and PinOrder 9, the message
    // still goes in with -1.
    _npcMessageController->ShowMessage(data->NpcBioId, CreateLocalizedString(data->Text), duration,
                                       data->IsPinned ? data->PinOrder : kNotPinned);
  }
}

}  // namespace ui
