#pragma once

#include "battle/rules/scripting/NotificationNodes.h"
#include "meta/guidance/GuidanceNotifications.h"
#include "meta/guidance/SceneObjectIdProperty.h"

// Nodes that switch markers over objects, and ways to them, on and off for the players of a raid. Each player keeps one
// notification of a node: its last one. Without a value for ActiveParam, a node always switches off.
namespace battle {

// --- Any object for any players

struct SceneObjectMarkerNodeData {
  ENGINE_RECORD(SceneObjectMarkerNodeData)
  core::BlackboardPropertyParam<> ObjectOnSceneParam;  // a SceneObjectIdProperty
  core::BlackboardPropertyParam<> ActiveParam;
  core::BlackboardPropertyParam<core::IntegerProperty> PlayerIdParam;  // for items near a player, or dropped for one
  core::PlayerPropertyParam PlayerParam;                               // who sees it
};

// An item that is only described is searched once; the variable then has its id. Fails while there is no such item.
class AbstractSceneObjectMarkerNode : public AbstractSendNotificationNode {
 public:
  ENGINE_TYPE(AbstractSceneObjectMarkerNode)

 protected:
  bool Initialize(const SceneObjectMarkerNodeData& data);
  // Success: `target` is the object, or null without one.
  core::NodeState FindTarget(std::shared_ptr<const meta::SceneObjectId>& target);
  bool IsActive() const;
  void Send(const core::PlayerPropertyParam& players, const NotificationDataPtr& data);

 private:
  core::NodeState FindItem(meta::SceneObjectId& target) const;

  core::UniqueId _notificationId;                         // empty before the first notification
  std::unique_ptr<core::IBlackboardProperty> _ownTarget;  // a copy of a constant, which other scripts share
  const meta::SceneObjectIdProperty* _target = nullptr;
  const core::BooleanProperty* _active = nullptr;
  const core::IntegerProperty* _playerId = nullptr;
};

struct ActivateAttentionMarkerNodeData : SceneObjectMarkerNodeData {
  ENGINE_RECORD(ActivateAttentionMarkerNodeData)
  core::BlackboardPropertyParam<> HideDistanceParam;
  core::BlackboardPropertyParam<> OffsetPositionParam;
};

class ActivateAttentionMarkerNode final
    : public core::ScriptNode<ActivateAttentionMarkerNode, ActivateAttentionMarkerNodeData,
                              AbstractSceneObjectMarkerNode> {
 public:
  ENGINE_TYPE(ActivateAttentionMarkerNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  // The notifications that players have already got show the changes, too.
  const std::shared_ptr<meta::AttentionMarkerNotification> _markerNotification =
      std::make_shared<meta::AttentionMarkerNotification>();
  const core::BooleanProperty* _hideDistance = nullptr;
  const core::Vector3Property* _offset = nullptr;
};

struct ActivateWaypointNodeData : SceneObjectMarkerNodeData {
  ENGINE_RECORD(ActivateWaypointNodeData)
  meta::WaypointHighlightConfiguration HighlightConfiguration;
};

class ActivateWaypointNode final
    : public core::ScriptNode<ActivateWaypointNode, ActivateWaypointNodeData, AbstractSceneObjectMarkerNode> {
 public:
  ENGINE_TYPE(ActivateWaypointNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const std::shared_ptr<meta::WaypointNotification> _waypointNotification =
      std::make_shared<meta::WaypointNotification>();
};

// --- One kind of object, for the script's owner or for everybody

struct AttentionMarkerNodeData {
  ENGINE_RECORD(AttentionMarkerNodeData)
  core::BlackboardPropertyParam<> ActiveParam;
  core::BlackboardPropertyParam<> HideDistanceParam;
  core::BlackboardPropertyParam<> OffsetPositionParam;
  AbstractSendNotificationNode::ReceiverType ReceiverType = AbstractSendNotificationNode::ReceiverType::Nobody;
};

class AbstractAttentionMarkerNode : public AbstractSendNotificationNode {
 public:
  ENGINE_TYPE(AbstractAttentionMarkerNode)

 protected:
  bool Initialize(const AttentionMarkerNodeData& data);
  core::NodeState Send(const std::shared_ptr<meta::AbstractAttentionMarkerNotification>& notification,
                       ReceiverType receiverType);

 private:
  const core::BooleanProperty* _active = nullptr;
  const core::BooleanProperty* _hideDistance = nullptr;
  const core::Vector3Property* _offset = nullptr;
};

struct ActivateExitZoneAttentionMarkerNodeData : AttentionMarkerNodeData {
  ENGINE_RECORD(ActivateExitZoneAttentionMarkerNodeData)
  bool NearestExitZone = false;  // nearest to the player who sees the marker
  core::BlackboardPropertyParam<> ExitZoneIdParam;
};

// This node and the next two keep the object that their variable named when they were started first.
class ActivateExitZoneAttentionMarkerNode final
    : public core::ScriptNode<ActivateExitZoneAttentionMarkerNode, ActivateExitZoneAttentionMarkerNodeData,
                              AbstractAttentionMarkerNode> {
 public:
  ENGINE_TYPE(ActivateExitZoneAttentionMarkerNode)

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  core::NodeState OnUpdate() override { return Send(_notification, Data().ReceiverType); }

 private:
  std::shared_ptr<meta::ExitZoneAttentionMarkerNotification> _notification;
  const core::ExitZoneIdProperty* _exitZoneId = nullptr;
};

struct ActivateLocationAttentionMarkerNodeData : AttentionMarkerNodeData {
  ENGINE_RECORD(ActivateLocationAttentionMarkerNodeData)
  core::BlackboardPropertyParam<> LocationIdParam;
};

class ActivateLocationAttentionMarkerNode final
    : public core::ScriptNode<ActivateLocationAttentionMarkerNode, ActivateLocationAttentionMarkerNodeData,
                              AbstractAttentionMarkerNode> {
 public:
  ENGINE_TYPE(ActivateLocationAttentionMarkerNode)

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  core::NodeState OnUpdate() override { return Send(_notification, Data().ReceiverType); }

 private:
  std::shared_ptr<meta::LocationAttentionMarkerNotification> _notification;
  const core::LocationIdProperty* _locationId = nullptr;
};

struct ActivateSceneObjectAttentionMarkerNodeData : AttentionMarkerNodeData {
  ENGINE_RECORD(ActivateSceneObjectAttentionMarkerNodeData)
  core::BlackboardPropertyParam<> SceneObjectIdParam;  // an ActiveObjectOnSceneIdProperty
};

class ActivateSceneObjectAttentionMarkerNode final
    : public core::ScriptNode<ActivateSceneObjectAttentionMarkerNode, ActivateSceneObjectAttentionMarkerNodeData,
                              AbstractAttentionMarkerNode> {
 public:
  ENGINE_TYPE(ActivateSceneObjectAttentionMarkerNode)

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  core::NodeState OnUpdate() override { return Send(_notification, Data().ReceiverType); }

 private:
  std::shared_ptr<meta::SceneObjectAttentionMarkerNotification> _notification;
  const core::ActiveObjectOnSceneIdProperty* _sceneObjectId = nullptr;
};

struct ActivateItemAttentionMarketNodeData : AttentionMarkerNodeData {
  ENGINE_RECORD(ActivateItemAttentionMarketNodeData)
  core::UniqueId ItemIdPropertyId;
};

// Marks the item that its variable names now. Design data knows the node by this name.
class ActivateItemAttentionMarketNode final
    : public core::ScriptNode<ActivateItemAttentionMarketNode, ActivateItemAttentionMarketNodeData,
                              AbstractAttentionMarkerNode> {
 public:
  ENGINE_TYPE(ActivateItemAttentionMarketNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const std::shared_ptr<meta::ItemAttentionMarkerNotification> _notification =
      std::make_shared<meta::ItemAttentionMarkerNotification>();
  const core::UniqueIdProperty* _itemId = nullptr;
};

}  // namespace battle
