/*
 * Moves bots to cover or to a good shooting distance. Both actions take places from
 * BehaviorStateUtils::FindPlace, which may need several turns, and walk with MoveToClosePosition,
 * while MovementInfo tells whether the last walk is still going on. TakeCoverAction passes through
 * three stages, search, way and stay, and follows its path point by point.
 * KeepShootingDistanceAction falls back on the plain distance to the target when it has no place
 * to go to.
 */
#include "ai/actions/MovementActions.h"

#include <algorithm>
#include <cmath>

#include "ai/actions/BehaviorStateUtils.h"
#include "ai/navigation/NavmeshManager.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using engine::Vec3;

// --- TakeCoverAction

void TakeCoverAction::Describe(engine::TypeBuilder<TakeCoverAction>& t) {
  DescribeNode(t);
}

bool TakeCoverAction::OnInitialize() {
  Resolve(_navmeshManager);
  return AbstractAction::OnInitialize();
}

void TakeCoverAction::Start(AIAgent& agent) {
  const AIBlackboard& wanted = agent.Blackboard;
  BehaviorStateUtils::ForgetPlaces(agent);
  agent.MovementInfo.Finish();
  agent.Aiming.IsAimDownSightFromNode = false;
  agent.Aiming.IsActiveFromNode = !wanted.CoverInHaste;  // a bot in haste looks where it runs
  agent.Inputs.DoCrouch = false;
  agent.Controller.State = AIState::Cover;
  _coverLookPoint = wanted.CoverThreatPosition;
  if (wanted.CoverBackFromTarget) {
    const Vec3 away = agent.Controller.Position - wanted.CoverThreatPosition;
    // Dropping the height keeps the gaze level. With the bot at (10, 0, 0) and the threat at (4,
    // 2, 0), away is (6, 2, 0), its level direction (1, 0, 0), and the bot looks at a point 1 unit
    // from its eyes in that direction.
    _coverLookPoint = agent.CharacterInfo.EyePosition + engine::Normalize(Vec3{away.x, 0, away.z});
  }
  SetAction(agent, StateAction::None);
}

void TakeCoverAction::Finish(AIAgent& agent) {
  agent.MovementInfo.Finish();
  agent.Inputs.DoCrouch = false;
  agent.Controller.State = AIState::None;
}

bool TakeCoverAction::Update(AIAgent& agent) {
  if (!_navmeshManager) return false;
  agent.AnxietyInfoObsolete.SetMaxPowerLevel(agent.DataSource.Tick());
  switch (_action) {
    case StateAction::None:
      return FindCoverPosition(agent);
    case StateAction::MoveToPosition:
      return UpdateMoveToPosition(agent);
    case StateAction::Cover:
      return UpdateCoverPosition(agent);
  }
  return false;
}

// Returns true while the search runs, and false when it has found no path. Otherwise it picks the
// first point to walk to: index 1 of a path with 4 points, index 0 of a path with only one.
bool TakeCoverAction::FindCoverPosition(AIAgent& agent) {
  if (!BehaviorStateUtils::FindPlace(agent, InfluenceMapPointType::CoverForFleePosition, agent.CharacterInfo.Position,
                                     agent.Blackboard.CoverThreatPosition))
    return true;
  if (!agent.InfluenceMapPath.IsValid()) return false;
  // The path begins where the bot stands, and there is no way to that point.
  _currentInfluenceMapPoint = std::min(agent.InfluenceMapPath.PointsCount() - 1, 1);
  SetAction(agent, StateAction::MoveToPosition);
  return true;
}

bool TakeCoverAction::UpdateMoveToPosition(AIAgent& agent) {
  const int32_t pointsCount = agent.InfluenceMapPath.PointsCount();
  // The index moves on as soon as a walk starts, so this is reached while the bot may still be on
  // the last stretch. The Cover stage, and with it the count for CoverDuration, can thus begin
  // before the bot arrives.
  if (_currentInfluenceMapPoint >= pointsCount) {
    SetAction(agent, StateAction::Cover);
    return true;
  }
  if (agent.MovementInfo.IsMoving()) return true;
  const Vec3 point = agent.InfluenceMapPath.GetPointAt(_currentInfluenceMapPoint);
  if (BehaviorStateUtils::MoveToClosePosition(*_navmeshManager, agent, point, agent.Blackboard.CoverInHaste, 1)) {
    ++_currentInfluenceMapPoint;
    return true;
  }
  agent.MovementInfo.Finish();
  _currentInfluenceMapPoint = pointsCount;
  return false;
}

bool TakeCoverAction::UpdateCoverPosition(AIAgent& agent) const {
  if (agent.EnemyInfo && agent.EnemyInfo->IsVisible()) return false;
  const bool isMoving = agent.MovementInfo.IsMoving();
  agent.Inputs.DoCrouch = !isMoving && agent.Blackboard.CoverInCrouch;
  // The duration isn't tested on the way, so it can't cut a long last stretch short.
  if (isMoving) return true;
  agent.Aiming.LookPoint = _coverLookPoint;
  return agent.DataSource.DurationSinceTick(_actionStartedTick) < agent.Blackboard.CoverDuration;
}

void TakeCoverAction::SetAction(const AIAgent& agent, StateAction action) {
  _action = action;
  _actionStartedTick = agent.DataSource.Tick();
}

// --- KeepShootingDistanceAction

void KeepShootingDistanceAction::Describe(engine::TypeBuilder<KeepShootingDistanceAction>& t) {
  DescribeNode(t);
}

bool KeepShootingDistanceAction::OnInitialize() {
  Resolve(_navmeshManager);
  return AbstractAction::OnInitialize();
}

void KeepShootingDistanceAction::Start(AIAgent& agent) {
  BehaviorStateUtils::ForgetPlaces(agent);
  // ForgetPlaces has emptied the path, so the first UpdateInfluenceMap starts a search whatever
  // the old index is.
  _influenceMapChangedTick = 0;
}

bool KeepShootingDistanceAction::Update(AIAgent& agent) {
  if (!_navmeshManager || !agent.Settings.AllowMovement || !agent.EnemyInfo) return false;
  if (agent.Settings.AllowLineOfFireControl) UpdateInfluenceMap(agent);
  return UpdateMovement(agent);
}

void KeepShootingDistanceAction::UpdateInfluenceMap(AIAgent& agent) {
  // A point not yet used is kept until the timeout has passed; once it is used, the index has
  // reached the end and a new search follows at once.
  if (_influenceMapPosition < agent.InfluenceMapPath.PointsCount() &&
      agent.DataSource.DurationSinceTick(_influenceMapChangedTick) < agent.Blackboard.ShootingChangePositionTimeout)
    return;
  const AIEnemyInfo& target = *agent.EnemyInfo;
  agent.Controller.PreferredShootingDistance = agent.WeaponInfo.PreferredAttackDistance();
  if (!BehaviorStateUtils::FindPlace(agent, InfluenceMapPointType::ShootingPosition,
                                     target.IsVisible() ? agent.CharacterInfo.Position : target.LastVisiblePosition,
                                     {}))
    return;
  // Only the end of the path is used: the bot finds its own way there.
  _influenceMapPosition = std::max(agent.InfluenceMapPath.PointsCount() - 1, 0);
  _influenceMapChangedTick = agent.DataSource.Tick();
}

bool KeepShootingDistanceAction::UpdateMovement(AIAgent& agent) {
  if (agent.MovementInfo.IsMoving())
    return agent.Settings.AllowLineOfFireControl || agent.Settings.AllowRangeOfFireControl;
  // With both settings on, the plain distance is used whenever the place from the map can't be,
  // for example when its point has been used and the next search still runs.
  return (agent.Settings.AllowLineOfFireControl && UpdateShootingRangeAdvanced(agent)) ||
         (agent.Settings.AllowRangeOfFireControl && UpdateShootingRangeBasic(agent));
}

// Moves the bot to the next place on its influence map path, but no farther from the target than the preferred
// distance.
bool KeepShootingDistanceAction::UpdateShootingRangeAdvanced(AIAgent& agent) {
  if (_influenceMapPosition >= agent.InfluenceMapPath.PointsCount()) return false;
  const float preferred = agent.WeaponInfo.PreferredAttackDistance();
  const Vec3 targetPosition = agent.EnemyInfo->Position();
  Vec3 point = agent.InfluenceMapPath.GetPointAt(_influenceMapPosition);
  // With a preferred distance of 15, a place 20 from the target is pulled in to 15 on the line
  // between them; one at 10 stays as it is.
  if (engine::Distance(point, targetPosition) > preferred)
    point = targetPosition + engine::NormalizeOrZero(point - targetPosition) * preferred;
  if (!BehaviorStateUtils::MoveToClosePosition(*_navmeshManager, agent, point, false, 1)) return false;
  ++_influenceMapPosition;
  return true;
}

bool KeepShootingDistanceAction::UpdateShootingRangeBasic(AIAgent& agent) const {
  const float preferred = agent.WeaponInfo.PreferredAttackDistance();
  const AIEnemyInfo& target = *agent.EnemyInfo;
  Vec3 goal = agent.Controller.Position;
  // With a preferred distance of 15 and a threshold of 2, a bot 16 away keeps its own position as
  // the goal, and one 20 away gets a goal 15 from the target.
  if (std::abs(target.Distance - preferred) > agent.Blackboard.ShootingDistanceThreshold)
    goal = target.Position() + engine::NormalizeOrZero(goal - target.Position()) * preferred;
  return BehaviorStateUtils::MoveToClosePosition(*_navmeshManager, agent, goal, !target.IsVisible(), 1);
}

}  // namespace ai
