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

// Tells the player in passing what has happened: screens ask it to, and the raid's server sends notifications. The
// banner of the people shows it.
class PopupNotificationController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(PopupNotificationController)
  static constexpr int32_t kNotPinned = -1;
  using Variables = engine::OrderedMap<std::string, std::shared_ptr<engine::LocalizedVariable>>;

  void InjectFrom(engine::Scope& scope) override;
  // Shows these, and from now on all that the server sends. Nothing when it does so already.
  void InitializeFrom(std::span<const meta::Notification> notifications);
  void Shutdown();

  // Gives for how many seconds the message is shown. With the check a text that was also the last one with it isn't
  // shown again, which gives 0. A higher pin order goes first.
  float ShowMessage(const engine::LocalizedString& text, bool checkLastMessage, int32_t pinOrder = kNotPinned);
  float ShowMessage(const engine::LocalizedString& text, float duration, bool checkLastMessage,
                    int32_t pinOrder = kNotPinned);
  float ShowMessage(const meta::PopupNotificationConfiguration& configuration, bool checkLastMessage);
  // With values for {name} in the text.
  float ShowMessage(const meta::PopupNotificationConfiguration& configuration, const Variables& variables,
                    bool checkLastMessage);

 private:
  void ShowNotifications(std::span<const meta::Notification> notifications) const;

  float _messageDuration = 2;  // seconds
  core::EventManager* _eventManager = nullptr;
  NpcMessageController* _npcMessageController = nullptr;
  std::optional<engine::LocalizedString> _lastLocalizedMessage;  // of those with the check
  bool _initialized = false;
};

}  // namespace ui
