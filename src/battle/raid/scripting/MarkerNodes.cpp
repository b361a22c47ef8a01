/*
 * Shows and hides markers and waypoints for players by sending them notifications. One family of
 * nodes points at a scene object: FindTarget fills in the target, searching for a concrete item if
 * necessary, and Send delivers the notification to the players that the parameter selects. The
 * other family points at an exit zone, location, scene object or item, and its Send chooses the
 * audience by receiver type. Notification objects are kept by the nodes and refilled with current
 * values before they are sent again.
 */
#include "battle/raid/scripting/MarkerNodes.h"

#include "battle/rules/scripting/ScriptingUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using core::NodeState;

// An absent property counts as false, so a marker without an active parameter is sent as inactive.
static bool ValueOf(const core::BooleanProperty* property) {
  return core::BlackboardPropertyExtensions::GetBooleanValueOrDefault(property, false);
}
// An absent offset becomes a default vector, which lets the callers assign the result without a
// test.
static core::Vector3Data ValueOf(const core::Vector3Property* property) {
  return property ? property->Value : core::Vector3Data();
}

// --- Markers for any scene object

void SceneObjectMarkerNodeData::Describe(engine::TypeBuilder<SceneObjectMarkerNodeData>& t) {
  t.Field("ObjectOnSceneParam", &SceneObjectMarkerNodeData::ObjectOnSceneParam);
  t.Field("ActiveParam", &SceneObjectMarkerNodeData::ActiveParam);
  t.Field("PlayerIdParam", &SceneObjectMarkerNodeData::PlayerIdParam);
  t.Field("PlayerParam", &SceneObjectMarkerNodeData::PlayerParam);
}

void AbstractSceneObjectMarkerNode::Describe(engine::TypeBuilder<AbstractSceneObjectMarkerNode>& t) {
  t.Base<AbstractSendNotificationNode>();
}

// Only the base class can make this fail. Target, active flag and player id may stay null, and the
// methods that read them handle that.
bool AbstractSceneObjectMarkerNode::Initialize(const SceneObjectMarkerNodeData& data) {
  if (!AbstractSendNotificationNode::OnInitialize()) return false;
  // FindItem writes the id it finds into the target. A target that is set on the node itself is
  // therefore cloned and used through the clone, whereas one from the blackboard is used directly,
  // so that its current value is read.
  if (Resolve(_target, data.ObjectOnSceneParam) && !data.ObjectOnSceneParam._data.UseValueFromBlackboard) {
    _ownTarget = _target->Clone();
    // The raw pointer looks into _ownTarget, which must live as long as _target is used.
    _target = engine::As<const meta::SceneObjectIdProperty>(_ownTarget.get());
  }
  Resolve(_active, data.ActiveParam);
  Resolve(_playerId, data.PlayerIdParam);
  return true;
}

// Sets target to the current scene object and makes sure that an item target has an id. Callers
// pass the field of their notification, so it is overwritten even when the result is not Success;
// they must not send it then.
NodeState AbstractSceneObjectMarkerNode::FindTarget(std::shared_ptr<const meta::SceneObjectId>& target) {
  target = _target ? _target->Value : nullptr;
  // No target, another type of object and an item with a known id need no search. As FindItem
  // stores the id in the target, later updates stop here and the marker stays with the item found
  // first, until the target's value is replaced.
  if (!target || target->ObjectType != meta::SceneObjectType::Item || !target->ItemId.IsEmpty())
    return NodeState::Success;
  // Passes the object through _target because the parameter only gives const access. Both refer to
  // the same object, so the new id is visible in the notification too.
  return FindItem(*_target->Value);
}

// Searches for an item entity that matches the description in the target, and writes to the target
// only on success.
NodeState AbstractSceneObjectMarkerNode::FindItem(meta::SceneObjectId& target) const {
  // Nearest needs a player to measure from, so a missing player id is a mistake in the script and
  // is logged as an Error.
  if (target.Nearest && !_playerId) {
    engine::Logger::Get(GetType().Name())
        .Error("Required field PlayerId is not defined (node={Name})", GetType().Name());
    return NodeState::Error;
  }
  // The location takes part in the search only if ItemInLocation is set. The player id of -1 can
  // occur only when Nearest is off, thanks to the check above.
  const ItemSearch search{.ItemsFilter = target.ItemFilter.get(),
                          .LocationId = target.ItemInLocation ? std::optional(target.ItemLocationId) : std::nullopt,
                          .Personal = target.Personal,
                          .Nearest = target.Nearest,
                          .PlayerId = _playerId ? _playerId->Value : -1};
  const engine::Entity found = BattleSession()->SceneObjectManager().FindItemEntity(search);
  const auto* itemId = BattleSession()->EntityManager().Get<ItemId>(found);
  // Failure leaves the target's id empty, so the next update searches again, for instance for an
  // item that appears later.
  if (!itemId || itemId->Value.IsEmpty()) return NodeState::Failure;
  target.ItemId = itemId->Value;
  return NodeState::Success;
}

bool AbstractSceneObjectMarkerNode::IsActive() const {
  return ValueOf(_active);
}

// Sends the data to each selected player in place of what this node sent before.
void AbstractSceneObjectMarkerNode::Send(const core::PlayerPropertyParam& players, const NotificationDataPtr& data) {
  // Created on the first send and then kept, so that all later sends of this node refer to the
  // same notification.
  if (_notificationId.IsEmpty()) _notificationId = core::UniqueId::New();
  const meta::Notification notification{_notificationId, data};
  ScriptingUtils::ForAllCompatiblePlayer(players, Blackboard(), BattleSession(), [&](int32_t playerId) {
    // The earlier notification with this id is marked as read before the new one goes out; in the
    // opposite order the mark would come after the new one.
    MarkAsReadForPlayerId(playerId, _notificationId);
    SendToPlayerId(playerId, notification);
  });
}

void ActivateAttentionMarkerNodeData::Describe(engine::TypeBuilder<ActivateAttentionMarkerNodeData>& t) {
  t.Base<SceneObjectMarkerNodeData>();
  t.Field("HideDistanceParam", &ActivateAttentionMarkerNodeData::HideDistanceParam);
  t.Field("OffsetPositionParam", &ActivateAttentionMarkerNodeData::OffsetPositionParam);
}

void ActivateAttentionMarkerNode::Describe(engine::TypeBuilder<ActivateAttentionMarkerNode>& t) {
  DescribeNode(t);
}

// Hide distance and offset are optional, so their results are ignored and only Initialize decides.
bool ActivateAttentionMarkerNode::OnInitialize() {
  Resolve(_hideDistance, Data().HideDistanceParam);
  Resolve(_offset, Data().OffsetPositionParam);
  return Initialize(Data());
}

// The values are read anew on each update, so changed variables reach the players with the next
// send. Without a found target nothing is sent.
NodeState ActivateAttentionMarkerNode::OnUpdate() {
  const NodeState result = FindTarget(_markerNotification->SceneObjectId);
  if (result != NodeState::Success) return result;
  _markerNotification->Active = IsActive();
  _markerNotification->HideDistance = ValueOf(_hideDistance);
  _markerNotification->OffsetPosition = ValueOf(_offset);
  Send(Data().PlayerParam, _markerNotification);
  return NodeState::Success;
}

void ActivateWaypointNodeData::Describe(engine::TypeBuilder<ActivateWaypointNodeData>& t) {
  t.Base<SceneObjectMarkerNodeData>();
  t.Field("HighlightConfiguration", &ActivateWaypointNodeData::HighlightConfiguration);
}

void ActivateWaypointNode::Describe(engine::TypeBuilder<ActivateWaypointNode>& t) {
  DescribeNode(t);
}

bool ActivateWaypointNode::OnInitialize() {
  // Comes from the node's fixed data rather than from a variable, so setting it once is enough;
  // OnUpdate refreshes just the target and the active flag.
  _waypointNotification->HighlightConfiguration = Data().HighlightConfiguration;
  return Initialize(Data());
}

NodeState ActivateWaypointNode::OnUpdate() {
  const NodeState result = FindTarget(_waypointNotification->SceneObjectId);
  if (result != NodeState::Success) return result;
  _waypointNotification->Active = IsActive();
  Send(Data().PlayerParam, _waypointNotification);
  return NodeState::Success;
}

// --- Attention markers for one kind of object

void AttentionMarkerNodeData::Describe(engine::TypeBuilder<AttentionMarkerNodeData>& t) {
  t.Field("ActiveParam", &AttentionMarkerNodeData::ActiveParam);
  t.Field("HideDistanceParam", &AttentionMarkerNodeData::HideDistanceParam);
  t.Field("OffsetPositionParam", &AttentionMarkerNodeData::OffsetPositionParam);
  t.Field("ReceiverType", &AttentionMarkerNodeData::ReceiverType);
}

void AbstractAttentionMarkerNode::Describe(engine::TypeBuilder<AbstractAttentionMarkerNode>& t) {
  t.Base<AbstractSendNotificationNode>();
}

// The three parameters are optional, and their defaults come from ValueOf.
bool AbstractAttentionMarkerNode::Initialize(const AttentionMarkerNodeData& data) {
  Resolve(_active, data.ActiveParam);
  Resolve(_hideDistance, data.HideDistanceParam);
  Resolve(_offset, data.OffsetPositionParam);
  return AbstractSendNotificationNode::OnInitialize();
}

// Writes the common values into the caller's notification, then delivers it. The result of the
// delivery becomes the state of the node.
NodeState AbstractAttentionMarkerNode::Send(
    const std::shared_ptr<meta::AbstractAttentionMarkerNotification>& notification, ReceiverType receiverType) {
  notification->Active = ValueOf(_active);
  notification->HideDistance = ValueOf(_hideDistance);
  notification->OffsetPosition = ValueOf(_offset);
  switch (receiverType) {
    case ReceiverType::AllHumanPlayers:
      return SendToAllHumanPlayers(notification, false);
    case ReceiverType::HumanScriptOwner:
      return SendToScriptOwner(notification, false);
    default:
      // A receiver type without a case of its own sends nothing, although the notification has
      // been filled in by then.
      return NodeState::Failure;
  }
}

void ActivateExitZoneAttentionMarkerNodeData::Describe(
    engine::TypeBuilder<ActivateExitZoneAttentionMarkerNodeData>& t) {
  t.Base<AttentionMarkerNodeData>();
  t.Field("NearestExitZone", &ActivateExitZoneAttentionMarkerNodeData::NearestExitZone);
  t.Field("ExitZoneIdParam", &ActivateExitZoneAttentionMarkerNodeData::ExitZoneIdParam);
}
void ActivateExitZoneAttentionMarkerNode::Describe(engine::TypeBuilder<ActivateExitZoneAttentionMarkerNode>& t) {
  DescribeNode(t);
}
bool ActivateExitZoneAttentionMarkerNode::OnInitialize() {
  Resolve(_exitZoneId, Data().ExitZoneIdParam);
  return Initialize(Data());
}
// The notification is made on the first start and reused on later ones. The zone id is thus fixed
// at that moment, with 0 standing in for an absent parameter.
void ActivateExitZoneAttentionMarkerNode::OnStart() {
  if (_notification) return;
  _notification = std::make_shared<meta::ExitZoneAttentionMarkerNotification>(Data().NearestExitZone,
                                                                              _exitZoneId ? _exitZoneId->Value : 0);
}

void ActivateLocationAttentionMarkerNodeData::Describe(
    engine::TypeBuilder<ActivateLocationAttentionMarkerNodeData>& t) {
  t.Base<AttentionMarkerNodeData>();
  t.Field("LocationIdParam", &ActivateLocationAttentionMarkerNodeData::LocationIdParam);
}
void ActivateLocationAttentionMarkerNode::Describe(engine::TypeBuilder<ActivateLocationAttentionMarkerNode>& t) {
  DescribeNode(t);
}
bool ActivateLocationAttentionMarkerNode::OnInitialize() {
  Resolve(_locationId, Data().LocationIdParam);
  return Initialize(Data());
}
// As with exit zones, the location id is read at the first start only, after OnInitialize has
// resolved it.
void ActivateLocationAttentionMarkerNode::OnStart() {
  if (_notification) return;
  _notification = std::make_shared<meta::LocationAttentionMarkerNotification>(_locationId ? _locationId->Value : 0);
}

void ActivateSceneObjectAttentionMarkerNodeData::Describe(
    engine::TypeBuilder<ActivateSceneObjectAttentionMarkerNodeData>& t) {
  t.Base<AttentionMarkerNodeData>();
  t.Field("SceneObjectIdParam", &ActivateSceneObjectAttentionMarkerNodeData::SceneObjectIdParam);
}
void ActivateSceneObjectAttentionMarkerNode::Describe(engine::TypeBuilder<ActivateSceneObjectAttentionMarkerNode>& t) {
  DescribeNode(t);
}
bool ActivateSceneObjectAttentionMarkerNode::OnInitialize() {
  Resolve(_sceneObjectId, Data().SceneObjectIdParam);
  return Initialize(Data());
}
// Builds the notification once, with the id that the property holds at the first start.
void ActivateSceneObjectAttentionMarkerNode::OnStart() {
  if (_notification) return;
  _notification =
      std::make_shared<meta::SceneObjectAttentionMarkerNotification>(_sceneObjectId ? _sceneObjectId->Value : 0);
}

void ActivateItemAttentionMarketNodeData::Describe(engine::TypeBuilder<ActivateItemAttentionMarketNodeData>& t) {
  t.Base<AttentionMarkerNodeData>();
  t.Field("ItemIdPropertyId", &ActivateItemAttentionMarketNodeData::ItemIdPropertyId);
}
void ActivateItemAttentionMarketNode::Describe(engine::TypeBuilder<ActivateItemAttentionMarketNode>& t) {
  DescribeNode(t);
}
// Here the id is required, unlike in the sibling nodes, because OnUpdate reads it without a test.
bool ActivateItemAttentionMarketNode::OnInitialize() {
  return Initialize(Data()) && Resolve(_itemId, Data().ItemIdPropertyId);
}
NodeState ActivateItemAttentionMarketNode::OnUpdate() {
  // Copied on each update, so the marker follows the variable when another node stores a different
  // item id in it.
  _notification->ItemId = _itemId->Value;
  return Send(_notification, Data().ReceiverType);
}

}  // namespace battle
