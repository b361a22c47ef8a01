/*
 * Runs a fight at range for as long as the bot has an enemy. OnEnter sets up the blackboard,
 * aiming and movement; OnUpdate points the aim at the enemy and hands over to UpdateFight, which
 * tries interrupting actions first, then the can't-hit handling, and only then keeps its distance
 * and shoots. _interruptActionRunning, written by UpdateFight, makes CanLeave refuse while an
 * interrupting action is under way.
 */
#include "ai/states/RangeFightBehaviorState.h"

#include "ai/actions/BehaviorStateUtils.h"
#include "ai/actions/Considerations.h"
#include "ai/nodes/AiScriptingUtils.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

void RangeFightBehaviorState::Describe(engine::TypeBuilder<RangeFightBehaviorState>& t) {
  t.TypeId("RangeFightBehaviorState").Base<AbstractBehaviorState>();
}

bool RangeFightBehaviorState::OnInitialize() {
  _keepShootingDistanceAction.InitializeFrom(Context(), Blackboard());
  return AbstractBehaviorState::OnInitialize();
}

bool RangeFightBehaviorState::CanEnter(AIAgent& agent) const {
  return AiScriptingUtils::CanStartRangeFight(agent) && !FightFromCoverConsideration::Execute(agent);
}

bool RangeFightBehaviorState::CanLeave(AIAgent& agent) const {
  if (_interruptActionRunning) return false;
  // The null check has to stay first, because the distance test dereferences EnemyInfo. Leaving is
  // judged by PreferredAttackDistance, whereas UpdateFight compares with MaxRangeAttackDistance.
  return !agent.EnemyInfo || agent.EnemyInfo->Distance > agent.WeaponInfo.PreferredAttackDistance() ||
         agent.Blackboard.DangerObjectEntity || agent.WeaponState.IsOutOfAmmo() ||
         agent.Controller.RequiredState == AIState::Ambush || AiScriptingUtils::CanStartMeleeFight(agent) ||
         FightFromCoverConsideration::Execute(agent) || BehaviorStateUtils::CanStartAmbushOnCloseInvisibleEnemy(agent);
}

void RangeFightBehaviorState::OnEnter(AIAgent& agent) {
  const uint32_t now = agent.DataSource.Tick();
  const AISettingsData::RangeFightSettingsData& settings = agent.Settings.RangeFightSettings;
  agent.Blackboard.LastRequestForSquadTick = now;
  agent.AnxietyInfoObsolete.SetMaxPowerLevel(now);
  agent.Controller.State = AIState::Fight;
  agent.Controller.HitsRequested = agent.Controller.HitsDetected = 0;
  agent.Aiming.IsActiveFromNode = agent.Aiming.IsAimDownSightFromNode = true;
  agent.Blackboard.ShootingDistanceThreshold = settings.ChangeShootingDistanceThreshold;
  agent.Blackboard.ShootingChangePositionTimeout = settings.LeavingLineOfFireTimeout;
  UpdateMissingState::Execute(agent, true);
  // Stops a movement left from before. It precedes the action's Start, so that it can't cancel a
  // movement begun there.
  agent.MovementInfo.Finish();
  _interruptActionRunning = false;
  _keepShootingDistanceAction.Start(agent);
}

void RangeFightBehaviorState::OnLeave(AIAgent& agent) {
  agent.MovementInfo.Finish();
  agent.Aiming.IsActiveFromNode = agent.Aiming.IsAimDownSightFromNode = false;
  agent.Controller.State = AIState::None;
  _keepShootingDistanceAction.Finish(agent);
  AbortInterruptActiveAction(agent);
}

NodeState RangeFightBehaviorState::OnUpdate(AIAgent& agent) {
  const AIEnemyInfo* target = agent.EnemyInfo.get();
  if (!target) {
    agent.Controller.RequiredState = AIState::HideoutsCheck;
    return NodeState::Success;
  }
  agent.AnxietyInfoObsolete.SetMaxPowerLevel(agent.DataSource.Tick());
  agent.Aiming.AimPoint = target->EyePosition();
  agent.Aiming.IsActiveFromNode = true;
  // A first value for this update: sights are used only at fire distance and with no obstacle
  // between. UpdateFight sets it to true once it gets as far as keeping distance and shooting, so
  // this value matters when it returns early.
  agent.Aiming.IsAimDownSightFromNode = target->AtFireDistance && !target->BehindObstacle;
  return UpdateFight(agent);
}

NodeState RangeFightBehaviorState::UpdateFight(AIAgent& agent) {
  _interruptActionRunning = UpdateInterruptActions(agent);
  if (_interruptActionRunning) return NodeState::Running;
  const AIEnemyInfo& target = *agent.EnemyInfo;
  const bool isOutOfReach = target.BehindObstacle || target.Distance > agent.WeaponInfo.MaxRangeAttackDistance();
  // A bot that mustn't move can't get closer or go round the obstacle, so the state ends; one that
  // may move goes on to the steps below.
  if (isOutOfReach && !agent.Settings.AllowMovement) return NodeState::Success;
  if (_canNotHitTargetConsideration.Update(agent)) return NodeState::Running;
  agent.Aiming.IsAimDownSightFromNode = true;
  _keepShootingDistanceAction.Update(agent);
  if (agent.IsReadyToShot()) {
    UpdateMissingState::Execute(agent);
    _makeAShot.Execute(agent);
  }
  agent.Controller.State = AIState::Fight;
  return NodeState::Running;
}

}  // namespace ai
