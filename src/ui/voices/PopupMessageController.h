#pragma once

#include <cstdint>
#include <string>

#include "engine/locale/LocalizedString.h"
#include "meta/notifications/PopupNotificationConfiguration.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class Label;
class LocalizedText;
}  // namespace engine

namespace ui {

// A strip with one line of text. Its colour shows whether the news is good or bad. The owner counts its time down.
class PopupMessageController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(PopupMessageController)

  // `duration` is in seconds. A pin order above 0 pins the message.
  void InitializeFrom(const engine::LocalizedString& message, float duration, meta::PopupNotificationColor color,
                      int32_t pinOrder);
  void InitializeFrom(const engine::LocalizedString& message, meta::PopupNotificationColor color, int32_t pinOrder) {
    InitializeFrom(message, 0, color, pinOrder);
  }
  void InitializeFrom(const std::string& message, float duration, meta::PopupNotificationColor color, int32_t pinOrder);

  const std::string& Text() const;
  engine::LocalizedString& LocalizedString() const;  // for changing the values of its variables
  float Duration() const { return _duration; }
  void DecreaseDuration(float seconds) { _duration -= seconds; }
  int32_t PinOrder() const { return _pinOrder; }
  bool IsPinned() const { return _pinOrder > 0; }

 private:
  void Prepare(bool isLocalized, float duration, meta::PopupNotificationColor color, int32_t pinOrder);

  engine::Ref<engine::LocalizedText> _messageLocalizeStringEvent;  // the text of the label
  engine::Ref<engine::Label> _messageLabel;
  UiStyleGroupConfig<meta::PopupNotificationColor> _uiStyleGroupConfig;
  float _duration = 0;  // the seconds that are left
  int32_t _pinOrder = 0;
};

}  // namespace ui
