/*
 * Implements the fight nodes of a bot: conditions on its target and movement, and actions that set
 * aim, look points and the blocked state of its fire. Nearly all state is shared through the
 * agent, so what one node writes there is seen by the nodes that run after it. Conditions turn a
 * boolean into a node result with SuccessIf, and a missing target counts as a failure. Nodes with
 * variables resolve them in OnInitialize, which has to succeed before OnUpdate may use the
 * pointers.
 */
#include "ai/nodes/CombatNodes.h"

#include <cmath>

#include "core/random/RandomUtils.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;
using engine::Vec3;

// --- CalculateProjectileAccuracyNode

void CalculateProjectileAccuracyNode::Describe(engine::TypeBuilder<CalculateProjectileAccuracyNode>& t) {
  DescribeNode(t);
}

NodeState CalculateProjectileAccuracyNode::OnUpdate() {
  AIAgent& agent = Agent();
  // Without a target, or with a blocked, reloading or disarmed weapon, there is no shot to aim.
  // Leaving here also means that the missing state isn't updated for shots that can't happen.
  if (!agent.EnemyInfo || agent.Controller.IsFireBlocked || agent.CharacterInfo.IsWeaponReloading ||
      agent.CharacterInfo.IsDisarmed)
    return NodeState::Failure;
  UpdateMissingState::Execute(agent);
  // A new random number is drawn for each update, so the same situation can give different
  // directions. The node's result is whatever the direction step reports.
  return SuccessIf(_direction.Execute(agent, static_cast<float>(core::RandomUtils::NextDouble())));
}

// --- CastALookAtPointNode

void Describe(engine::TypeBuilder<CastALookAtPointNodeData::LookPointType>& t) {
  using Type = CastALookAtPointNodeData::LookPointType;
  t.Value("LookPoint", Type::LookPoint).Value("AimPoint", Type::AimPoint);
}

void CastALookAtPointNodeData::Describe(engine::TypeBuilder<CastALookAtPointNodeData>& t) {
  t.Field("PointPropertyId", &CastALookAtPointNodeData::PointPropertyId);
  t.Field("PointType", &CastALookAtPointNodeData::PointType);
}

void CastALookAtPointNode::Describe(engine::TypeBuilder<CastALookAtPointNode>& t) {
  DescribeNode(t);
}

bool CastALookAtPointNode::OnInitialize() {
  // The variable is looked up before the base class initializes. If it isn't found, the base's
  // initialization is skipped and the node fails.
  return Find(_point, Data().PointPropertyId) && AbstractNodeWithAgent::OnInitialize();
}

NodeState CastALookAtPointNode::OnUpdate() {
  const Vec3 point = core::ToVector3(_point->Value);
  // One variable can feed either of two points, chosen by the node's data. The other point in the
  // aiming info keeps its value.
  switch (Data().PointType) {
    case ReadonlyData::LookPointType::LookPoint:
      Agent().Aiming.LookPoint = point;
      return NodeState::Success;
    case ReadonlyData::LookPointType::AimPoint:
      Agent().Aiming.AimPoint = point;
      return NodeState::Success;
  }
  // Reached only when the data holds a number that is none of the enumerators.
  return NodeState::Error;
}

// --- Conditions

void CheckEnemyTargetExistsNodeData::Describe(engine::TypeBuilder<CheckEnemyTargetExistsNodeData>& t) {
  t.Field("InFieldOfView", &CheckEnemyTargetExistsNodeData::InFieldOfView);
  t.Field("NoObstacles", &CheckEnemyTargetExistsNodeData::NoObstacles);
  t.Field("AtGunpoint", &CheckEnemyTargetExistsNodeData::AtGunpoint);
  t.Field("AtFireDistance", &CheckEnemyTargetExistsNodeData::AtFireDistance);
  t.Field("OnLineOfSight", &CheckEnemyTargetExistsNodeData::OnLineOfSight);
}

void CheckEnemyTargetExistsNode::Describe(engine::TypeBuilder<CheckEnemyTargetExistsNode>& t) {
  DescribeNode(t);
}

NodeState CheckEnemyTargetExistsNode::OnUpdate() {
  const AIEnemyInfo* target = Agent().EnemyInfo.get();
  const ReadonlyData& wanted = Data();
  // Each "!wanted || actual" means that a flag left false asks for nothing. With no flags set, any
  // target is enough; with only NoObstacles set, a target behind an obstacle fails even if it is
  // in the field of view. The null test has to stay first, because the later terms dereference the
  // target.
  return SuccessIf(
      target && (!wanted.InFieldOfView || target->InFieldOfView) && (!wanted.NoObstacles || !target->BehindObstacle) &&
      (!wanted.AtGunpoint || (target->AtGunpoint && !Agent().Controller.IsFireBlocked)) &&
      (!wanted.AtFireDistance || target->AtFireDistance) && (!wanted.OnLineOfSight || target->OnLineOfSight));
}

void CheckEnemyTargetIsMovingNode::Describe(engine::TypeBuilder<CheckEnemyTargetIsMovingNode>& t) {
  DescribeNode(t);
}

NodeState CheckEnemyTargetIsMovingNode::OnUpdate() {
  // The null test comes first, so a bot without a target gets a failure instead of a null access.
  return SuccessIf(Agent().EnemyInfo && Agent().EnemyInfo->CharacterInfo.IsMoving);
}

void CheckFightModeNodeData::Describe(engine::TypeBuilder<CheckFightModeNodeData>& t) {
  t.Field("FightMode", &CheckFightModeNodeData::FightMode);
}

void CheckFightModeNode::Describe(engine::TypeBuilder<CheckFightModeNode>& t) {
  DescribeNode(t);
}

NodeState CheckFightModeNode::OnUpdate() {
  return SuccessIf(Agent().FightMode == Data().FightMode);
}

void CheckMeleeTargetReachableNodeData::Describe(engine::TypeBuilder<CheckMeleeTargetReachableNodeData>& t) {
  t.Field("TargetPositionPropertyId", &CheckMeleeTargetReachableNodeData::TargetPositionPropertyId);
  t.Field("AttackPositionPropertyId", &CheckMeleeTargetReachableNodeData::AttackPositionPropertyId);
  t.Field("MaxAttackDistance", &CheckMeleeTargetReachableNodeData::MaxAttackDistance);
  t.Field("MaxHeightDifference", &CheckMeleeTargetReachableNodeData::MaxHeightDifference);
}

void CheckMeleeTargetReachableNode::Describe(engine::TypeBuilder<CheckMeleeTargetReachableNode>& t) {
  DescribeNode(t);
}

bool CheckMeleeTargetReachableNode::OnInitialize() {
  return Find(_targetPosition, Data().TargetPositionPropertyId) &&
         Find(_attackPosition, Data().AttackPositionPropertyId) && AbstractNodeWithAgent::OnInitialize();
}

NodeState CheckMeleeTargetReachableNode::OnUpdate() {
  const Vec3 way = core::ToVector3(_targetPosition->Value) - core::ToVector3(_attackPosition->Value);
  // The length includes the height, and the height is also limited on its own. With limits of 2
  // and 1, an offset of (1, 1.5, 0) has a length of about 1.8 and passes the first test, but its
  // height of 1.5 fails the second. Both comparisons are strict, so with the default limits of 0
  // the check can't succeed.
  return SuccessIf(engine::Length(way) < Data().MaxAttackDistance && std::abs(way.y) < Data().MaxHeightDifference);
}

void Describe(engine::TypeBuilder<AIMovementInfo::MovementState>& t) {
  using State = AIMovementInfo::MovementState;
  t.Value("InProgress", State::InProgress).Value("Finished", State::Finished).Value("Stuck", State::Stuck);
}

void CheckMovingStateNodeData::Describe(engine::TypeBuilder<CheckMovingStateNodeData>& t) {
  t.Field("State", &CheckMovingStateNodeData::State);
}

void CheckMovingStateNode::Describe(engine::TypeBuilder<CheckMovingStateNode>& t) {
  DescribeNode(t);
}

NodeState CheckMovingStateNode::OnUpdate() {
  // Compares for equality with the one state in the data, which is InProgress unless it is set
  // otherwise.
  return SuccessIf(Agent().MovementInfo.State == Data().State);
}

// --- ClearEnemiesListNode, UpdateFireBlockedNode

void ClearEnemiesListNode::Describe(engine::TypeBuilder<ClearEnemiesListNode>& t) {
  DescribeNode(t);
}

NodeState ClearEnemiesListNode::OnUpdate() {
  // The target is dropped while the list is still filled, so SetEnemyTarget doesn't have to work
  // with an emptied list.
  Agent().SetEnemyTarget(nullptr);
  Agent().EnemiesList.Clear();
  return NodeState::Success;
}

void UpdateFireBlockedNode::Describe(engine::TypeBuilder<UpdateFireBlockedNode>& t) {
  DescribeNode(t);
}

NodeState UpdateFireBlockedNode::OnUpdate() {
  AIAgent& agent = Agent();
  // Keeps the tick at which the current blockage began. A free line of fire resets it to 0, so
  // short blockages don't add up; while the blockage lasts, the first tick is kept and not
  // overwritten.
  if (!agent.Controller.IsFireBlocked) {
    _fireBlockedTickStarted = 0;
  } else if (_fireBlockedTickStarted == 0) {
    _fireBlockedTickStarted = agent.DataSource.Tick();
  }
  // Reported on each update, so the flag is also taken back as soon as the line is free. The test
  // for 0 comes first, so no duration is computed without a start. The comparison is strict: with
  // a maximum of 2, a duration of exactly 2 isn't reported yet.
  agent.WeaponInfo.SetFireBlocked(_fireBlockedTickStarted != 0 &&
                                  agent.DataSource.DurationSinceTick(_fireBlockedTickStarted) >
                                      agent.GlobalSettings.FireBlockedMaxDuration);
  return NodeState::Running;
}

// --- GetPointFromEnemyPlayerNode

void Describe(engine::TypeBuilder<GetPointFromEnemyPlayerNodeData::EnemyPositionType>& t) {
  using Type = GetPointFromEnemyPlayerNodeData::EnemyPositionType;
  t.Value("EnemyCurrentPosition", Type::EnemyCurrentPosition);
  t.Value("EnemyCurrentEyePosition", Type::EnemyCurrentEyePosition);
  t.Value("EnemyLastVisiblePosition", Type::EnemyLastVisiblePosition);
  t.Value("EnemyLastVisibleEyePosition", Type::EnemyLastVisibleEyePosition);
  t.Value("EnemyCurrentDirection", Type::EnemyCurrentDirection);
}

void GetPointFromEnemyPlayerNodeData::Describe(engine::TypeBuilder<GetPointFromEnemyPlayerNodeData>& t) {
  t.Field("PositionType", &GetPointFromEnemyPlayerNodeData::PositionType);
  t.Field("PointPropertyId", &GetPointFromEnemyPlayerNodeData::PointPropertyId);
}

void GetPointFromEnemyPlayerNode::Describe(engine::TypeBuilder<GetPointFromEnemyPlayerNode>& t) {
  DescribeNode(t);
}

bool GetPointFromEnemyPlayerNode::OnInitialize() {
  return Find(_point, Data().PointPropertyId) && AbstractNodeWithAgent::OnInitialize();
}

NodeState GetPointFromEnemyPlayerNode::OnUpdate() {
  using Type = ReadonlyData::EnemyPositionType;
  const AIEnemyInfo* enemy = Agent().EnemyInfo.get();
  // Without a target the variable keeps its last value, so a script should look at the node's
  // result before it uses the point.
  if (!enemy) return NodeState::Failure;
  Vec3 point;
  switch (Data().PositionType) {
    case Type::EnemyCurrentPosition:
      point = enemy->Position();
      break;
    case Type::EnemyCurrentEyePosition:
      point = enemy->EyePosition();
      break;
    case Type::EnemyLastVisiblePosition:
      point = enemy->LastVisiblePosition;
      break;
    case Type::EnemyLastVisibleEyePosition:
      // Takes x and z from where the enemy was last seen and replaces only the height. A last
      // position of (10, 0, 5) and own eyes at 1.7 give (10, 1.7, 5).
      point = enemy->LastVisiblePosition;
      point.y = Agent().CharacterInfo.EyePosition.y;
      break;
    case Type::EnemyCurrentDirection:
      // The result is a direction and not a place. Height is dropped before normalizing, so the
      // length is 1 again: (0.6, 0.8, 0) becomes (1, 0, 0). A purely vertical direction gives the
      // zero vector.
      point = engine::NormalizeOrZero(Vec3{enemy->Direction().x, 0, enemy->Direction().z});
      break;
    default:
      return NodeState::Error;
  }
  _point->Value = core::ToVector3Data(point);
  return NodeState::Success;
}

}  // namespace ai
