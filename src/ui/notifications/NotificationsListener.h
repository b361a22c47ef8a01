#pragma once

#include <functional>
#include <span>

#include "engine/locale/LocalizedString.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/shelter/ShelterModuleFoundationData.h"
#include "ui/notifications/NotificationController.h"

namespace battle {
class MailboxManager;
}
namespace core {
class EventManager;
}
namespace items {
class IItemsManager;
}
namespace meta {
class AbstractShopNotification;
class IClientNotificationManager;
class LobbyCraftManager;
struct Notification;
}  // namespace meta

namespace ui {

// Makes notes of the account's notifications, except for those about quests. Only for the shelter.
class NotificationsListener final : public engine::Component, public engine::IInjectable {
 public:
  ENGINE_TYPE(NotificationsListener)
  using Data = NotificationController::Data;

  void InjectFrom(engine::Scope& scope) override;
  // Also makes notes of the notifications that are unread now.
  void InitializeFrom(std::function<void(const Data&)> handleNotificationCallback);
  void Shutdown();

 private:
  void HandleNotifications(std::span<const meta::Notification> notifications);
  // Nothing for other kinds of notifications, and for those about things that don't exist.
  std::optional<Data> CreateNote(const core::INotificationData& notification);
  std::optional<Data> CreateShopNote(const meta::AbstractShopNotification& notification) const;

  engine::LocalizedString _newMessageText;
  engine::LocalizedString _craftCompletedText;
  engine::LocalizedString _newSkillPointText;
  engine::LocalizedString _newSkillPointCountText;    // {count}
  engine::LocalizedString _moduleBuildCompletedText;  // {module-name}
  engine::LocalizedString _unlockShopTitle;
  engine::LocalizedString _unlockItemsInShopTitle;
  engine::LocalizedString _unlockShopText;  // {vendor-name}
  engine::LocalizedString _newMissionTitle;
  engine::LocalizedString _newMissionText;  // {module-name}

  core::EventManager* _eventManager = nullptr;
  const meta::INpcBioDataRepository* _npcBioDataRepository = nullptr;
  battle::MailboxManager* _mailboxManager = nullptr;
  const meta::LobbyCraftManager* _craftManager = nullptr;
  const meta::IClientNotificationManager* _clientNotificationManager = nullptr;
  const items::IItemsManager* _itemsManager = nullptr;
  const meta::IShelterModuleFoundationDataRepository* _foundations = nullptr;
  std::function<void(const Data&)> _handleNotificationCallback;
  int16_t _maxSkillPointCount = 0;  // of the delivery; 0 once there is a note of it
};

}  // namespace ui
