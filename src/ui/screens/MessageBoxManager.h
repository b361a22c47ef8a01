#pragma once

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/scope/EntryPoints.h"
#include "ui/screens/MessageQueue.h"

namespace core {
class EventManager;
}
namespace meta {
class IClientNotificationManager;
class NewNotificationsEventArgs;
}  // namespace meta

namespace ui {

class UiManager;

// Shows the messages of quests, each when its turn has come and nothing else has to be read, and at once those that the
// meta side sends.
class MessageBoxManager final : public engine::ITickable {
 public:
  MessageBoxManager(core::EventManager& eventManager, UiManager& uiManager,
                    meta::IClientNotificationManager& clientNotificationManager);
  ~MessageBoxManager() override;

  // For places that don't tell it by ReadyForBattleEventArgs.
  void AllowMessagesShowing(bool isShelterMode) { _messageQueue.Begin(isShelterMode); }
  void Tick() override;

 private:
  void ShowNotifications(const meta::NewNotificationsEventArgs& eventArgs);

  core::EventManager& _eventManager;
  UiManager& _uiManager;
  meta::IClientNotificationManager& _clientNotificationManager;
  MessageQueue<battle::MessageBoxConfiguration> _messageQueue;
};

}  // namespace ui
