#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"

namespace core {
class EventManager;
}
namespace meta {
struct Notification;
struct PopupNotificationConfiguration;
}  // namespace meta

namespace ui {

class NpcMessageController;

// Shows short messages about events: those that screens request, and the notifications of the raid's server. The banner
// for characters' messages displays them.
class PopupNotificationController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(PopupNotificationController)
  static constexpr int32_t kNotPinned = -1;
  using Variables = engine::OrderedMap<std::string, std::shared_ptr<engine::LocalizedVariable>>;

  void InjectFrom(engine::Scope& scope) override;
  // Shows these notifications, and from now on all that the server sends. Does nothing on further calls.
  void InitializeFrom(std::span<const meta::Notification> notifications);
  void Shutdown();

  // Returns the seconds for which the message is shown. With `checkLastMessage`, a text that equals the last checked
  // one isn't shown, which returns 0. Messages with a higher pin order come first.
  float ShowMessage(const engine::LocalizedString& text, bool checkLastMessage, int32_t pinOrder = kNotPinned);
  float ShowMessage(const engine::LocalizedString& text, float duration, bool checkLastMessage,
                    int32_t pinOrder = kNotPinned);
  float ShowMessage(const meta::PopupNotificationConfiguration& configuration, bool checkLastMessage);
  // `variables` has the values for the names in the text.
  float ShowMessage(const meta::PopupNotificationConfiguration& configuration, const Variables& variables,
                    bool checkLastMessage);

 private:
  void ShowNotifications(std::span<const meta::Notification> notifications) const;

  float _messageDuration = 2;  // seconds
  core::EventManager* _eventManager = nullptr;
  NpcMessageController* _npcMessageController = nullptr;
  std::optional<engine::LocalizedString> _lastLocalizedMessage;  // the last message with `checkLastMessage`
  bool _initialized = false;
};

}  // namespace ui
