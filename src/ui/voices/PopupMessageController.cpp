/*
 * Fills a strip with either a localized text or a plain string. Both ways call Prepare first,
 * which empties the label and stores time, colour and pin order, and then set their text.
 */
#include "ui/voices/PopupMessageController.h"

#include "engine/ui/Label.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void PopupMessageController::Describe(engine::TypeBuilder<PopupMessageController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &PopupMessageController::_view);
  t.Field("_messageLocalizeStringEvent", &PopupMessageController::_messageLocalizeStringEvent);
  t.Field("_messageLabel", &PopupMessageController::_messageLabel);
  t.Field("_uiStyleGroupConfig", &PopupMessageController::_uiStyleGroupConfig);
}

void PopupMessageController::InitializeFrom(const engine::LocalizedString& message, float duration,
                                            meta::PopupNotificationColor color, int32_t pinOrder) {
  // This has to come first, as Prepare empties the label.
  Prepare(true, duration, color, pinOrder);
  _messageLocalizeStringEvent->SetString(message);
}

void PopupMessageController::InitializeFrom(const std::string& message, float duration,
                                            meta::PopupNotificationColor color, int32_t pinOrder) {
  Prepare(false, duration, color, pinOrder);
  _messageLabel->SetText(message);
}

void PopupMessageController::Prepare(bool isLocalized, float duration, meta::PopupNotificationColor color,
                                     int32_t pinOrder) {
  _messageLocalizeStringEvent->SetEnabled(isLocalized);  // else it would write over the plain text
  _messageLabel->SetText({});
  _duration = duration;
  _pinOrder = pinOrder;
  _uiStyleGroupConfig.SetValue(color);
}

// Reads the label itself, so for a localized message this is the text that the component has
// written there, not its key.
const std::string& PopupMessageController::Text() const {
  return _messageLabel->Text();
}
engine::LocalizedString& PopupMessageController::LocalizedString() const {
  // Prepare disables the component for a plain text but doesn't replace its string, so this is
  // useful after a localized message.
  return _messageLocalizeStringEvent->GetString();
}

}  // namespace ui
