/*
 * Handles two threats: a dangerous object, from which the bot runs into cover, and a suspicious
 * character, which it records as an enemy. The first state describes the wanted cover in the
 * blackboard's Cover fields, which it fills before starting TakeCoverAction and clears after
 * finishing it. The second does its work in a single update and passes the result on through
 * EnemiesList.
 */
#include "ai/states/ThreatStates.h"

#include "ai/navigation/NavmeshManager.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

// --- HideFromGrenadeBehaviorState

void HideFromGrenadeBehaviorState::Describe(engine::TypeBuilder<HideFromGrenadeBehaviorState>& t) {
  t.TypeId("HideFromGrenadeBehaviorState").Base<AbstractBehaviorState>();
}

bool HideFromGrenadeBehaviorState::OnInitialize() {
  Resolve(_navmeshManager);
  _takeCoverAction.InitializeFrom(Context(), Blackboard());
  return AbstractBehaviorState::OnInitialize();
}

bool HideFromGrenadeBehaviorState::CanEnter(AIAgent& agent) const {
  // The check of _navmeshManager protects OnEnter, which uses the pointer without another check.
  return _navmeshManager && agent.Settings.AllowMovement && !agent.Settings.AllowGrenadeIntrepidity &&
         agent.Blackboard.DangerObjectEntity;
}

void HideFromGrenadeBehaviorState::OnEnter(AIAgent& agent) {
  AIBlackboard& blackboard = agent.Blackboard;
  // The bot flees from the direction in which the path to the grenade begins.
  const auto path = _navmeshManager->CalculateNavmeshPath(agent.Controller.Position, blackboard.DangerObjectPosition,
                                                          agent.GlobalSettings.CompatibleNavigationLayers, 0);
  // On a path with corners A, B and C, the threat is placed at B, which may be far from the
  // grenade itself if the path bends. Without a valid path, the grenade's own position is used.
  blackboard.CoverThreatPosition = path->IsValid() ? path->Corners[1] : blackboard.DangerObjectPosition;
  blackboard.CoverDuration = 5;
  blackboard.CoverInCrouch = blackboard.CoverInHaste = blackboard.CoverBackFromTarget = true;
  _takeCoverAction.Start(agent);
}

NodeState HideFromGrenadeBehaviorState::OnUpdate(AIAgent& agent) {
  return _takeCoverAction.Update(agent) ? NodeState::Running : NodeState::Failure;
}

void HideFromGrenadeBehaviorState::OnLeave(AIAgent& agent) {
  _takeCoverAction.Finish(agent);
  // The next cover may be from somebody: the bot mustn't turn its back on him.
  AIBlackboard& blackboard = agent.Blackboard;
  blackboard.CoverThreatPosition = {};
  blackboard.CoverDuration = 0;
  blackboard.CoverInCrouch = blackboard.CoverInHaste = blackboard.CoverBackFromTarget = false;
}

bool HideFromGrenadeBehaviorState::CanLeave(AIAgent& agent) const {
  return !agent.Blackboard.DangerObjectEntity;
}

// --- IdentifyBehaviorState

void IdentifyBehaviorState::Describe(engine::TypeBuilder<IdentifyBehaviorState>& t) {
  t.TypeId("IdentifyBehaviorState").Base<AbstractBehaviorState>();
}

void IdentifyBehaviorState::OnEnter(AIAgent& agent) {
  agent.MovementInfo.Finish();
  agent.Aiming.IsActiveFromNode = agent.Aiming.IsAimDownSightFromNode = true;
}

NodeState IdentifyBehaviorState::OnUpdate(AIAgent& agent) {
  const SuspiciousEntityInfo& seen = agent.Blackboard.SuspiciousEntity;
  // An enemy already on the list keeps its record, so what is known of it isn't overwritten by
  // this sighting.
  if (!agent.EnemiesList.Has(seen.Entity)) {
    const auto enemy = std::make_shared<AIEnemyInfo>(seen.Entity);
    enemy->InFieldOfView = true;
    enemy->LastVisibleTick = agent.DataSource.Tick();
    enemy->LastVisiblePosition = seen.Position;
    enemy->Distance = engine::Distance(agent.CharacterInfo.Position, seen.Position);
    agent.EnemiesList[seen.Entity] = enemy;
  }
  // Level with the bot's eyes: a position of (10, 0, 4) and eyes at height 1.6 give (10, 1.6, 4).
  agent.Aiming.AimPoint = {seen.Position.x, agent.CharacterInfo.EyePosition.y, seen.Position.z};
  return NodeState::Success;
}

}  // namespace ai
