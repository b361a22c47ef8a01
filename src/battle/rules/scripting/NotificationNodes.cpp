/*
 * Lets scripts send notifications to players and mark them as read. The base class finds the
 * battle session and the notification manager and offers the steps for sending; the nodes choose
 * the content and the players. A notification gets its id in one of two ways: the base class keeps
 * one notification per player in _notificationsCache, while SendNotification uses a single id of
 * the node for all its players. Either way, the id is marked as read before the notification is
 * sent again.
 */
#include "battle/rules/scripting/NotificationNodes.h"

#include "battle/rules/scripting/ScriptingUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "core/events/GameEvents.h"
#include "core/scripting/BlackboardData.h"
#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using core::CompareResult;
using core::NodeState;

void NotificationProperty::Describe(engine::TypeBuilder<NotificationProperty>& t) {
  DescribeProperty(t);
}

void NotificationProperty::Add(const IBlackboardProperty*) {
  throw engine::NotSupported("Add action is not supported for property of Notification type");
}

// Notifications have no order, so the result is Equal or NotEqual and never less or greater. Two
// null values are equal, a null and a set value aren't, and two separate objects are compared
// through Equals. When Same returns null, the result is NotEqual.
CompareResult NotificationProperty::Compare(const IBlackboardProperty* value) const {
  const NotificationProperty* same = Same(value);
  const bool isEqual = same && (same->Value == Value || (same->Value && Value && Value->Equals(*same->Value)));
  return isEqual ? CompareResult::Equal : CompareResult::NotEqual;
}

// --- AbstractSendNotificationNode

void AbstractSendNotificationNode::Describe(engine::TypeBuilder<AbstractSendNotificationNode>& t) {
  t.Base<core::AbstractNode>();
}

void Describe(engine::TypeBuilder<AbstractSendNotificationNode::ReceiverType>& t) {
  using enum AbstractSendNotificationNode::ReceiverType;
  t.Value("Nobody", Nobody).Value("HumanScriptOwner", HumanScriptOwner).Value("AllHumanPlayers", AllHumanPlayers);
}

bool AbstractSendNotificationNode::ResolveServices() {
  return Resolve(_battleSession) && Resolve(_notificationManager);
}

// Takes the property with the owner's player id, or the one with the AI player's id when the first
// is missing. Without either it fails, and so does a derived node that builds on it.
bool AbstractSendNotificationNode::OnInitialize() {
  const core::BlackboardRuntimePropertyIds* ids = nullptr;
  if (!ResolveServices() || !Resolve(ids)) return false;
  _ownerPlayerId = Blackboard().TryGet<core::IntegerProperty>(ids->OwnerPlayerId);
  if (!_ownerPlayerId) _ownerPlayerId = Blackboard().TryGet<core::IntegerProperty>(ids->AiPlayerId);
  return _ownerPlayerId;
}

NodeState AbstractSendNotificationNode::SendToScriptOwner(const NotificationDataPtr& data, bool sendOnly,
                                                          core::UniqueIdProperty* notificationIdProperty) {
  if (!_ownerPlayerId) return NodeState::Error;
  // The id is read at the time of sending, so a change of the property after OnInitialize takes
  // effect.
  SendToPlayerId(_ownerPlayerId->Value, data, sendOnly, notificationIdProperty);
  return NodeState::Success;
}

// Gives no id back: each player has a separate entry in the cache, and one property could hold
// only one id.
NodeState AbstractSendNotificationNode::SendToAllHumanPlayers(const NotificationDataPtr& data, bool sendOnly) {
  if (!_battleSession) return NodeState::Error;
  _battleSession->TraversePlayerIds([&](int32_t playerId) {
    if (!_battleSession->IsBotPlayer(playerId)) SendToPlayerId(playerId, data, sendOnly);
  });
  return NodeState::Success;
}

// The first call for a player creates the notification and stores it. Later calls send the stored
// one again and don't use the data and sendOnly they are given; they also leave the id property as
// it is. A player for whom the manager has no notifications gets no cache entry, so a later call
// can still be the first.
void AbstractSendNotificationNode::SendToPlayerId(int32_t playerId, const NotificationDataPtr& data, bool sendOnly,
                                                  core::UniqueIdProperty* notificationIdProperty) {
  if (!_notificationManager->HasNotificationsForPlayer(playerId)) return;
  const auto [sent, isFirst] = _notificationsCache.try_emplace(playerId);
  meta::Notification& notification = sent->second;
  if (isFirst) {
    notification = meta::Notification::Create(data, sendOnly);
    if (notificationIdProperty) notificationIdProperty->Value = notification.Id;
  }
  // Has to come before the sending: both steps use the same id, so marking afterwards would
  // concern the copy just sent.
  MarkAsReadForPlayerId(playerId, notification.Id);
  SendToPlayerId(playerId, notification);
}

void AbstractSendNotificationNode::SendToPlayerId(int32_t playerId, const meta::Notification& notification) {
  if (_notificationManager->HasNotificationsForPlayer(playerId))
    _notificationManager->AddNotifications(playerId, {&notification, 1});
}

void AbstractSendNotificationNode::MarkAsReadForPlayerId(int32_t playerId, const core::UniqueId& notificationId) {
  if (_notificationManager->HasNotificationsForPlayer(playerId))
    _notificationManager->MarkNotificationsAsRead(playerId, {&notificationId, 1});
}

// --- Nodes

void SendNotificationNodeData::Describe(engine::TypeBuilder<SendNotificationNodeData>& t) {
  t.Field("ReceiverType", &SendNotificationNodeData::ReceiverType);
  t.Field("PlayerParam", &SendNotificationNodeData::PlayerParam);
  t.Field("Notification", &SendNotificationNodeData::Notification);
  t.Field("NotificationParam", &SendNotificationNodeData::NotificationParam);
  t.Field("OutputNotificationIdPropertyId", &SendNotificationNodeData::OutputNotificationIdPropertyId);
  t.Field("OneTimeSendNotification", &SendNotificationNodeData::OneTimeSendNotification);
  t.Field("OneTimeSendParam", &SendNotificationNodeData::OneTimeSendParam);
}

void SendNotificationNode::Describe(engine::TypeBuilder<SendNotificationNode>& t) {
  DescribeNode(t);
}

// The properties resolved here are optional, so their results aren't checked. Where one stays
// null, OnUpdate uses the value from Data(), or writes no id.
bool SendNotificationNode::OnInitialize() {
  if (!AbstractSendNotificationNode::OnInitialize()) return false;
  Resolve(_playerIdProperty, Data().PlayerParam);
  if (!Data().OutputNotificationIdPropertyId.IsEmpty())
    Resolve(_notificationIdProperty, Data().OutputNotificationIdPropertyId);
  Resolve(_notificationProperty, Data().NotificationParam);
  Resolve(_oneTimeSendProperty, Data().OneTimeSendParam);
  return true;
}

NodeState SendNotificationNode::OnUpdate() {
  // A resolved property wins even when it holds null: the node then fails and doesn't fall back to
  // Data().Notification.
  const NotificationDataPtr& data = _notificationProperty ? _notificationProperty->Value : Data().Notification;
  if (!data) return NodeState::Failure;
  if (!_playerIdProperty && Data().PlayerParam.IsPlayerSpecified()) return ObsoleteSendNotification(data);
  SendNotification(data);
  return NodeState::Success;
}

// Takes the flag from Data() and doesn't look at OneTimeSendParam. Only HumanScriptOwner can write
// the id property, and Nobody ends in Failure.
NodeState SendNotificationNode::ObsoleteSendNotification(const NotificationDataPtr& data) {
  switch (Data().ReceiverType) {
    case ReceiverType::AllHumanPlayers:
      return SendToAllHumanPlayers(data, Data().OneTimeSendNotification);
    case ReceiverType::HumanScriptOwner:
      return SendToScriptOwner(data, Data().OneTimeSendNotification, _notificationIdProperty);
    default:
      return NodeState::Failure;
  }
}

void SendNotificationNode::SendNotification(const NotificationDataPtr& data) {
  // Created once and then kept, so every later update sends under the same id and can first mark
  // the previous copy as read.
  if (_notificationId.IsEmpty()) _notificationId = core::UniqueId::New();
  const bool sendOnly = core::BlackboardPropertyExtensions::GetBooleanValueOrDefault(_oneTimeSendProperty,
                                                                                     Data().OneTimeSendNotification);
  const meta::Notification notification{_notificationId, data, sendOnly};
  ScriptingUtils::ForAllCompatiblePlayer(Data().PlayerParam, Blackboard(), BattleSession(), [&](int32_t playerId) {
    MarkAsReadForPlayerId(playerId, _notificationId);
    // Also replaces the notification whose id the script's property holds.
    if (_notificationIdProperty) MarkAsReadForPlayerId(playerId, _notificationIdProperty->Value);
    SendToPlayerId(playerId, notification);
  });
  // Written after the loop, because the loop needs the former value for each player. If the
  // property holds A and the node's id is B, all players have A marked as read before the property
  // becomes B.
  if (_notificationIdProperty) _notificationIdProperty->Value = _notificationId;
}

void MarkAsReadNotificationNodeData::Describe(engine::TypeBuilder<MarkAsReadNotificationNodeData>& t) {
  t.Field("PlayerParam", &MarkAsReadNotificationNodeData::PlayerParam);
  t.Field("NotificationIdParam", &MarkAsReadNotificationNodeData::NotificationIdParam);
}

void MarkAsReadNotificationNode::Describe(engine::TypeBuilder<MarkAsReadNotificationNode>& t) {
  DescribeNode(t);
}

bool MarkAsReadNotificationNode::OnInitialize() {
  // Leaves out the OnInitialize of the base class, so this node needs no owner. The id property is
  // required, since OnUpdate reads it without a check.
  return ResolveServices() && Resolve(_notificationIdProperty, Data().NotificationIdParam);
}

NodeState MarkAsReadNotificationNode::OnUpdate() {
  ScriptingUtils::ForAllCompatiblePlayer(Data().PlayerParam, Blackboard(), BattleSession(), [this](int32_t playerId) {
    MarkAsReadForPlayerId(playerId, _notificationIdProperty->Value);
  });
  return NodeState::Success;
}

void CleanMessagesFromNpcNodeData::Describe(engine::TypeBuilder<CleanMessagesFromNpcNodeData>& t) {
  t.Field("PlayerParam", &CleanMessagesFromNpcNodeData::PlayerParam);
}

void CleanMessagesFromNpcNode::Describe(engine::TypeBuilder<CleanMessagesFromNpcNode>& t) {
  DescribeNode(t);
}

// The event is filled in while the object can still be changed, then stored once for all sends of
// this node.
CleanMessagesFromNpcNode::CleanMessagesFromNpcNode() {
  auto notification = std::make_shared<core::ScriptingGameEventNotification>();
  notification->ScriptingEvent = std::make_shared<core::CleanMessagesFromNpc>();
  _notification = std::move(notification);
}

NodeState CleanMessagesFromNpcNode::OnUpdate() {
  // Goes through the cache of the base class: when the node runs again, a player gets the same
  // notification once more, after its id was marked as read.
  ScriptingUtils::ForAllCompatiblePlayer(Data().PlayerParam, Blackboard(), BattleSession(),
                                         [this](int32_t playerId) { SendToPlayerId(playerId, _notification, true); });
  return NodeState::Success;
}

}  // namespace battle
