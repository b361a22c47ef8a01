/*
 * Waits for an interaction with a chosen object and compares the object's state and the player
 * with what the script wants. Event handlers only store the last interaction and set
 * `_wasChanged`; OnUpdate later consumes that flag and gives the verdict. The legacy form
 * subscribes to interactions with numbered map objects, the other form to those with items that
 * pass a filter. Several interactions between two updates overwrite each other, so the last one
 * counts.
 */
#include "battle/raid/scripting/CheckInteractiveObjectStateNode.h"

#include "battle/rules/scripting/ScriptingUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/InteractiveObject.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/IItemsManager.h"
#include "meta/guidance/SceneObjectId.h"
#include "meta/session/SessionEvents.h"

namespace battle {

using core::NodeState;

void CheckInteractiveObjectStateNodeData::Describe(engine::TypeBuilder<CheckInteractiveObjectStateNodeData>& t) {
  t.Field("IsLegacy", &CheckInteractiveObjectStateNodeData::IsLegacy);
  t.Field("ActiveObjectOnSceneParam", &CheckInteractiveObjectStateNodeData::ActiveObjectOnSceneParam);
  t.Field("ObjectStateId", &CheckInteractiveObjectStateNodeData::ObjectStateId);
  t.Field("SceneObjectIdParam", &CheckInteractiveObjectStateNodeData::SceneObjectIdParam);
  t.Field("ObjectStateIdParam", &CheckInteractiveObjectStateNodeData::ObjectStateIdParam);
  t.Field("PlayerParam", &CheckInteractiveObjectStateNodeData::PlayerParam);
}

void CheckInteractiveObjectStateNode::Describe(engine::TypeBuilder<CheckInteractiveObjectStateNode>& t) {
  DescribeNode(t);
}

bool CheckInteractiveObjectStateNode::OnInitialize() {
  if (!Resolve(_battleSession) || !Resolve(_eventManager)) return false;
  // The result is ignored because IsValid decides whether a missing player id is acceptable for
  // this parameter.
  Resolve(_playerId, Data().PlayerParam);
  if (!ScriptingUtils::IsValid(Data().PlayerParam, _playerId)) return false;
  if (Data().IsLegacy) {
    if (!Resolve(_activeObjectId, Data().ActiveObjectOnSceneParam)) return false;
    _eventManager->Subscribe<meta::ActiveObjectOnSceneInteractionEventArgs>(
        [this](const auto& eventArgs) { OnInteractWithObjectHandler(eventArgs); }, this);
    return true;
  }
  // Optional: a null pointer later means that any state will do.
  Resolve(_objectStateId, Data().ObjectStateIdParam);
  if (!Resolve(_sceneObjectId, Data().SceneObjectIdParam)) return false;
  _eventManager->Subscribe<meta::InteractWithItemEventArgs>(
      [this](const auto& eventArgs) { OnInteractWithItemHandler(eventArgs); }, this);
  return true;
}

void CheckInteractiveObjectStateNode::OnInteractWithObjectHandler(
    const meta::ActiveObjectOnSceneInteractionEventArgs& eventArgs) {
  if (eventArgs.ObjectId != _activeObjectId->Value) return;
  _lastObjectStateId = eventArgs.ObjectState;
  _lastInteractedPlayerId = eventArgs.PlayerId;
  _wasChanged = true;
}

// The state is read from the entity right when the event arrives. OnStart doesn't refresh it in
// this form, because `_activeObjectId` stays null.
void CheckInteractiveObjectStateNode::OnInteractWithItemHandler(const meta::InteractWithItemEventArgs& eventArgs) {
  const std::shared_ptr<meta::SceneObjectId> id = _sceneObjectId->Value;
  const items::Item* item = _battleSession->ItemsManager().Find(eventArgs.ItemId);
  if (!id || !id->ItemFilter || !item || !id->ItemFilter->IsCompatible(*item)) return;
  _lastObjectStateId = GetStateOf(_battleSession->SceneObjectManager().FindItemEntity(eventArgs.ItemId));
  _lastInteractedPlayerId = eventArgs.PlayerId;
  _wasChanged = true;
}

int32_t CheckInteractiveObjectStateNode::GetStateOf(engine::Entity object) const {
  const auto* interactive = _battleSession->EntityManager().Get<InteractiveObject>(object);
  // An object without the component yields -1, so a wanted state of 2 doesn't match it, while
  // "any" still does.
  return interactive ? interactive->CurrentStateId : -1;
}

// Runs before each check: the object's present state counts, not the one that the interaction gave it.
void CheckInteractiveObjectStateNode::OnStart() {
  if (_activeObjectId)
    _lastObjectStateId =
        GetStateOf(_battleSession->SceneObjectManager().FindActiveObjectOnSceneEntity(_activeObjectId->Value));
}

NodeState CheckInteractiveObjectStateNode::OnUpdate() {
  if (!_wasChanged) return NodeState::Failure;
  // Cleared before the comparison, so an unsuitable interaction is used up as well. If state 3 is
  // wanted and the object is in state 1, this update fails, and so do later ones until a new
  // interaction arrives.
  _wasChanged = false;
  return IsObjectStateCompatible() && ScriptingUtils::IsPlayerCompatible(Data().PlayerParam, _battleSession, _playerId,
                                                                         _lastInteractedPlayerId)
             ? NodeState::Success
             : NodeState::Failure;
}

// Zero means "any" only in the legacy form. In the other form a resolved value of 0 matches state
// 0 alone.
bool CheckInteractiveObjectStateNode::IsObjectStateCompatible() const {
  if (Data().IsLegacy) return Data().ObjectStateId == 0 || Data().ObjectStateId == _lastObjectStateId;
  return !_objectStateId || _objectStateId->Value == _lastObjectStateId;
}

void CheckInteractiveObjectStateNode::OnShutdown() {
  // The subscribed handlers capture `this`, so they have to go before the node does. The pointer
  // is null if initialization failed before resolving it.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

}  // namespace battle
