/*
 * Turns the exit named by a scene object id on or off by publishing an event with the zone's own
 * id; the zone component itself is only read here. The id leads either to one fixed exit or to the
 * nearest exit of each matching player.
 */
#include "battle/raid/scripting/ActivateExitZoneNode.h"

#include "battle/rules/scripting/ScriptingUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/zones/ExitZones.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/guidance/SceneObjectId.h"

namespace battle {

using core::NodeState;

void ActivateExitZoneNodeData::Describe(engine::TypeBuilder<ActivateExitZoneNodeData>& t) {
  t.Field("SceneObjectIdParam", &ActivateExitZoneNodeData::SceneObjectIdParam);
  t.Field("ActiveParam", &ActivateExitZoneNodeData::ActiveParam);
  t.Field("PlayerParam", &ActivateExitZoneNodeData::PlayerParam);
}

void ActivateExitZoneNode::Describe(engine::TypeBuilder<ActivateExitZoneNode>& t) {
  DescribeNode(t);
}

// All four values are required, so OnUpdate can use the pointers unchecked. The player parameter
// is evaluated at each update instead.
bool ActivateExitZoneNode::OnInitialize() {
  return Resolve(_battleSession) && Resolve(_eventManager) && Resolve(_sceneObjectId, Data().SceneObjectIdParam) &&
         Resolve(_isActive, Data().ActiveParam);
}

NodeState ActivateExitZoneNode::OnUpdate() {
  const std::shared_ptr<meta::SceneObjectId> id = _sceneObjectId->Value;
  if (!id) return NodeState::Error;
  // A fixed exit needs no player, and a missing one is a Failure.
  if (!id->ExitZone.Nearest) return SetExitZoneActive(*id, -1) ? NodeState::Success : NodeState::Failure;
  // Results of single players are ignored, so this branch succeeds even if no exit was found. If
  // players 3 and 5 share a nearest exit, two events with the same content are published.
  ScriptingUtils::ForAllCompatiblePlayer(Data().PlayerParam, Blackboard(), _battleSession,
                                         [&](int32_t playerId) { SetExitZoneActive(*id, playerId); });
  return NodeState::Success;
}

bool ActivateExitZoneNode::SetExitZoneActive(const meta::SceneObjectId& id, int32_t playerId) const {
  const engine::Entity entity =
      _battleSession->SceneObjectManager().FindExitZoneEntity(id.ExitZone.Nearest, id.ExitZone.ExitZoneId, playerId);
  const auto* zone = _battleSession->EntityManager().Get<ExitZone>(entity);
  if (!zone) return false;
  meta::ActivateExitZoneEventArgs event;
  event.UniqueId = zone->UniqueId;
  event.IsActive = _isActive->Value;
  _eventManager->Publish(std::move(event));
  return true;
}

}  // namespace battle
