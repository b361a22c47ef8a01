/*
 * Sends a bot to a suspect area and has it look around there, as a small state machine inside one
 * behaviour state. OnEnter picks the area and resets the step to None; the updates then go from
 * StartMoving through UpdateMoveToPosition to UpdateLookAround. Step changes go through SetAction,
 * which also stamps the tick that times the look-around. Finishing an area clears _suspectArea, so
 * the following update fails, and it takes another OnEnter to pick the next area.
 */
#include "ai/states/InvestigateBehaviorState.h"

#include <numbers>

#include "ai/actions/BehaviorStateUtils.h"
#include "ai/agents/AIUtils.h"
#include "ai/navigation/NavmeshManager.h"
#include "ai/perception/SignalHandlers.h"
#include "engine/base/DetMath.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;
using engine::Vec3;

// Returns the point to look at in the area, level with the bot's eyes.
static Vec3 GetLookPoint(const AIAgent& agent, const AbstractSuspectArea& area) {
  return {area.Position.x, agent.CharacterInfo.EyePosition.y, area.Position.z};
}

// Shared by CanEnter and CanLeave, so whatever blocks entry here also ends a running
// investigation. An empty suspect list counts as well: there is nothing to look for.
static bool HasGreaterWorries(const AIAgent& agent) {
  return agent.SuspectAreasList.empty() || agent.Blackboard.SuspiciousEntity.Entity ||
         agent.Blackboard.DangerObjectEntity;
}

void InvestigateBehaviorState::Describe(engine::TypeBuilder<InvestigateBehaviorState>& t) {
  t.TypeId("InvestigateBehaviorState").Base<AbstractBehaviorState>();
}

bool InvestigateBehaviorState::OnInitialize() {
  Resolve(_navmeshManager);
  return AbstractBehaviorState::OnInitialize();
}

bool InvestigateBehaviorState::CanEnter(AIAgent& agent) const {
  return !HasGreaterWorries(agent);
}

bool InvestigateBehaviorState::CanLeave(AIAgent& agent) const {
  // The duration counts from OnEnter; a change of step or area doesn't restart it.
  return HasGreaterWorries(agent) || agent.IsSquadMember() ||
         agent.DataSource.DurationSinceTick(_tickStarted) > agent.Settings.AlertSettings.AlertDuration;
}

void InvestigateBehaviorState::OnEnter(AIAgent& agent) {
  agent.MovementInfo.Finish();
  agent.Controller.State = AIState::None;
  agent.Aiming.IsActiveFromNode = agent.Aiming.IsAimDownSightFromNode = false;
  _tickStarted = agent.DataSource.Tick();
  _suspectArea = agent.FindDangerousArea();
  SetAction(agent, StateAction::None);
}

void InvestigateBehaviorState::OnLeave(AIAgent& agent) {
  agent.Controller.State = AIState::None;
  agent.Aiming.IsActiveFromNode = agent.Aiming.IsAimDownSightFromNode = false;
  AbortInterruptActiveAction(agent);
}

NodeState InvestigateBehaviorState::OnUpdate(AIAgent& agent) {
  if (!_suspectArea || !_navmeshManager || CanLeave(agent)) return NodeState::Failure;
  agent.AnxietyInfoObsolete.LastIncreaseTick = agent.DataSource.Tick();
  if (UpdateInterruptActions(agent)) return NodeState::Running;
  switch (_action) {
    case StateAction::None:
      StartMoving(agent);
      break;
    case StateAction::MoveToPosition:
      UpdateMoveToPosition(agent);
      break;
    case StateAction::LookAround:
      UpdateLookAround(agent);
      break;
  }
  return NodeState::Running;
}

void InvestigateBehaviorState::StartMoving(AIAgent& agent) {
  if (!agent.Settings.AllowMovement) {
    // A bot that mustn't move takes the same step without a path. With no movement under way, the
    // next update goes on to looking around, unless a worse area turns up.
    agent.Aiming.LookPoint = GetLookPoint(agent, *_suspectArea);
    return SetAction(agent, StateAction::MoveToPosition);
  }
  engine::Xorshift32 random = agent.GetRandom();
  // Drawn in its own statement because C++ leaves the evaluation order of arguments open: two
  // draws in one call could swap between compilers.
  const float angleFactor = random.NextFloat();
  const Vec3 point = _suspectArea->GetPointInArea(angleFactor, random.NextFloat());
  if (BehaviorStateUtils::MoveToPosition(*_navmeshManager, agent, point, true, 1))
    return SetAction(agent, StateAction::MoveToPosition);
  // No enemy can be where no path leads, so the area is given up.
  agent.MovementInfo.Finish();
  _suspectArea->Disable();
  _suspectArea = agent.FindDangerousArea();
  SetAction(agent, StateAction::None);
}

void InvestigateBehaviorState::UpdateMoveToPosition(AIAgent& agent) {
  const std::shared_ptr<AbstractSuspectArea> worst = agent.FindDangerousArea();
  // Strictly greater, so an area of equal threat, such as the current one, doesn't restart the
  // movement over and over.
  if (worst && worst->ThreatLevel() > _suspectArea->ThreatLevel()) {
    _suspectArea = worst;
    agent.MovementInfo.Finish();
    return SetAction(agent, StateAction::None);
  }
  if (agent.MovementInfo.IsMoving()) return;
  agent.Aiming.IsActiveFromNode = true;
  if (agent.Settings.AllowMovement) {
    _lookAroundYawAnchor = AIUtils::GetYaw(agent.Controller.Rotation);
    agent.SendSignal(std::make_shared<RequestEnemyTargetSignalHandler>(), 5);
  } else {
    agent.Aiming.AimPoint = GetLookPoint(agent, *_suspectArea);
    _lookAroundYawAnchor = AIUtils::GetYaw(engine::Normalize(_suspectArea->Position - agent.Controller.Position));
  }
  SetAction(agent, StateAction::LookAround);
}

// Makes the bot look to one side, back, and to the other side.
void InvestigateBehaviorState::UpdateLookAround(AIAgent& agent) {
  // Over 1.5 pi the sine rises from 0 to 1, returns through 0 and falls to -1. With
  // AlertLookAroundDuration 3 and AlertLookAroundAngle 60, the yaw is 60 above the anchor at
  // duration 1, at the anchor at 2, and 60 below it at 3.
  constexpr float kEnd = 1.5f * std::numbers::pi_v<float>;
  const AISettingsData::AlertSettingsData& settings = agent.Settings.AlertSettings;
  const float phase =
      agent.DataSource.DurationSinceTick(_actionTickStarted) * (kEnd / settings.AlertLookAroundDuration);
  const float yaw = _lookAroundYawAnchor + engine::det::Sin(phase) * settings.AlertLookAroundAngle;
  agent.Aiming.SetAimPointFromRotationObsolete(engine::Quat::Euler(0, yaw, 0), agent.CharacterInfo.EyePosition);
  if (!(phase > kEnd)) return;
  agent.Aiming.IsActiveFromNode = false;
  CompleteAreaInvestigation(agent);
}

void InvestigateBehaviorState::CompleteAreaInvestigation(AIAgent& agent) {
  // Areas whose centre lies within this radius count as searched too: with radius 5, one 4 away is
  // disabled and one 6 away stays. _suspectArea is released only afterwards, since the loop reads
  // it.
  for (const auto& area : agent.SuspectAreasList)
    if (engine::Distance(area->Position, _suspectArea->Position) <= _suspectArea->AreaRadius()) area->Disable();
  _suspectArea.reset();
  SetAction(agent, StateAction::None);
}

void InvestigateBehaviorState::SetAction(const AIAgent& agent, StateAction action) {
  _action = action;
  _actionTickStarted = agent.DataSource.Tick();
}

}  // namespace ai
