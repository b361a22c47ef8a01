#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>

#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "core/scripting/ScriptNode.h"
#include "meta/state/AccountNotifications.h"

// Script nodes that send notifications to the players of a raid.
namespace battle {

class BattleSession;
class ServerSessionNotificationManager;

using NotificationDataPtr = std::shared_ptr<const core::INotificationData>;

// The data of a notification. Two properties are equal when they have the same alert. Adding throws.
class NotificationProperty final : public core::ValueProperty<NotificationProperty, NotificationDataPtr> {
 public:
  ENGINE_TYPE(NotificationProperty)
  using ValueProperty::ValueProperty;
  void Add(const IBlackboardProperty* value) override;
  core::CompareResult Compare(const IBlackboardProperty* value) const override;
};

// The base of nodes that send notifications to clients. The script needs an owner.
class AbstractSendNotificationNode : public core::AbstractNode {
 public:
  ENGINE_TYPE(AbstractSendNotificationNode)
  enum class ReceiverType : int32_t { Nobody = 0, HumanScriptOwner = 1, AllHumanPlayers = 2 };

 protected:
  bool OnInitialize() override;
  bool ResolveServices();

  // These keep one notification for each player. The first call makes the notification, and writes its id into the
  // property, if there is one; later calls send the same notification again, and ignore `data`.
  core::NodeState SendToScriptOwner(const NotificationDataPtr& data, bool sendOnly,
                                    core::UniqueIdProperty* notificationIdProperty = nullptr);
  core::NodeState SendToAllHumanPlayers(const NotificationDataPtr& data, bool sendOnly);
  void SendToPlayerId(int32_t playerId, const NotificationDataPtr& data, bool sendOnly,
                      core::UniqueIdProperty* notificationIdProperty = nullptr);

  // Does nothing for players without notifications, such as bots.
  void SendToPlayerId(int32_t playerId, const meta::Notification& notification);
  void MarkAsReadForPlayerId(int32_t playerId, const core::UniqueId& notificationId);

  const battle::BattleSession* BattleSession() const { return _battleSession; }
  ServerSessionNotificationManager& NotificationManager() const { return *_notificationManager; }

 private:
  const battle::BattleSession* _battleSession = nullptr;
  ServerSessionNotificationManager* _notificationManager = nullptr;
  const core::IntegerProperty* _ownerPlayerId = nullptr;
  std::map<int32_t, meta::Notification> _notificationsCache;  // by player
};
void Describe(engine::TypeBuilder<AbstractSendNotificationNode::ReceiverType>& t);

struct SendNotificationNodeData {
  ENGINE_RECORD(SendNotificationNodeData)
  // Only used when a specific player is selected and no variable has the player's id.
  AbstractSendNotificationNode::ReceiverType ReceiverType = AbstractSendNotificationNode::ReceiverType::Nobody;
  core::PlayerPropertyParam PlayerParam;
  NotificationDataPtr Notification;  // used without NotificationParam
  core::BlackboardPropertyParam<NotificationProperty> NotificationParam;
  core::UniqueId
      OutputNotificationIdPropertyId;    // of the UniqueIdProperty that gets the notification's id; may be empty
  bool OneTimeSendNotification = false;  // used without OneTimeSendParam
  core::BlackboardPropertyParam<core::BooleanProperty> OneTimeSendParam;  // show it, but don't keep it
};

// Sends a notification, which replaces the one that this node sent before.
class SendNotificationNode final
    : public core::ScriptNode<SendNotificationNode, SendNotificationNodeData, AbstractSendNotificationNode> {
 public:
  ENGINE_TYPE(SendNotificationNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  core::NodeState ObsoleteSendNotification(const NotificationDataPtr& data);
  void SendNotification(const NotificationDataPtr& data);

  core::UniqueId _notificationId;  // empty before the first notification
  const core::IntegerProperty* _playerIdProperty = nullptr;
  core::UniqueIdProperty* _notificationIdProperty = nullptr;
  const NotificationProperty* _notificationProperty = nullptr;
  const core::BooleanProperty* _oneTimeSendProperty = nullptr;
};

struct MarkAsReadNotificationNodeData {
  ENGINE_RECORD(MarkAsReadNotificationNodeData)
  core::PlayerPropertyParam PlayerParam;
  core::BlackboardPropertyParam<core::UniqueIdProperty> NotificationIdParam;
};

// Marks a notification as read. The script needs no owner.
class MarkAsReadNotificationNode final
    : public core::ScriptNode<MarkAsReadNotificationNode, MarkAsReadNotificationNodeData,
                              AbstractSendNotificationNode> {
 public:
  ENGINE_TYPE(MarkAsReadNotificationNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::UniqueIdProperty* _notificationIdProperty = nullptr;
};

struct CleanMessagesFromNpcNodeData {
  ENGINE_RECORD(CleanMessagesFromNpcNodeData)
  core::PlayerPropertyParam PlayerParam;
};

// Clears the panel with messages from NPCs.
class CleanMessagesFromNpcNode final
    : public core::ScriptNode<CleanMessagesFromNpcNode, CleanMessagesFromNpcNodeData, AbstractSendNotificationNode> {
 public:
  ENGINE_TYPE(CleanMessagesFromNpcNode)
  CleanMessagesFromNpcNode();

 protected:
  core::NodeState OnUpdate() override;

 private:
  NotificationDataPtr _notification;
};

}  // namespace battle
