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

// Shows the messages of quests one after the other, while no other message is open. Shows messages from the meta server
// at once.
class MessageBoxManager final : public engine::ITickable {
 public:
  MessageBoxManager(core::EventManager& eventManager, UiManager& uiManager,
                    meta::IClientNotificationManager& clientNotificationManager);
  ~MessageBoxManager() override;

  // Starts the messages, for places that don't publish ReadyForBattleEventArgs.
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
