#pragma once

#include "ai/actions/UpdateProjectileDirection.h"
#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"

// Nodes that check the state of a bot's fight, and that aim its shots.
namespace ai {

// Aims the next shot at the target's body, or beside it: more often with a worse aim. Fails when the bot can't shoot,
// or no part of the target is visible.
class CalculateProjectileAccuracyNode final : public AgentNode<CalculateProjectileAccuracyNode> {
 public:
  ENGINE_TYPE(CalculateProjectileAccuracyNode)

 protected:
  core::NodeState OnUpdate() override;

 private:
  UpdateProjectileDirection _direction;
};

struct CastALookAtPointNodeData {
  ENGINE_RECORD(CastALookAtPointNodeData)

  enum class LookPointType : int32_t { LookPoint = 0, AimPoint = 1 };
  friend void Describe(engine::TypeBuilder<LookPointType>& t);

  core::UniqueId PointPropertyId;
  LookPointType PointType = LookPointType::LookPoint;
};

class CastALookAtPointNode final : public AgentNode<CastALookAtPointNode, CastALookAtPointNodeData> {
 public:
  ENGINE_TYPE(CastALookAtPointNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::Vector3Property* _point = nullptr;
};

// Conditions for the bot's target. All that are set have to be true.
struct CheckEnemyTargetExistsNodeData {
  ENGINE_RECORD(CheckEnemyTargetExistsNodeData)
  bool InFieldOfView = false;
  bool NoObstacles = false;
  bool AtGunpoint = false;  // also requires a free line of fire
  bool AtFireDistance = false;
  bool OnLineOfSight = false;
};

class CheckEnemyTargetExistsNode final : public AgentNode<CheckEnemyTargetExistsNode, CheckEnemyTargetExistsNodeData> {
 public:
  ENGINE_TYPE(CheckEnemyTargetExistsNode)

 protected:
  core::NodeState OnUpdate() override;
};

class CheckEnemyTargetIsMovingNode final : public AgentNode<CheckEnemyTargetIsMovingNode> {
 public:
  ENGINE_TYPE(CheckEnemyTargetIsMovingNode)

 protected:
  core::NodeState OnUpdate() override;
};

struct CheckFightModeNodeData {
  ENGINE_RECORD(CheckFightModeNodeData)
  AiFightMode FightMode = AiFightMode::Range;
};

class CheckFightModeNode final : public AgentNode<CheckFightModeNode, CheckFightModeNodeData> {
 public:
  ENGINE_TYPE(CheckFightModeNode)

 protected:
  core::NodeState OnUpdate() override;
};

struct CheckMeleeTargetReachableNodeData {
  ENGINE_RECORD(CheckMeleeTargetReachableNodeData)
  core::UniqueId TargetPositionPropertyId;
  core::UniqueId AttackPositionPropertyId;
  float MaxAttackDistance = 0;
  float MaxHeightDifference = 0;
};

class CheckMeleeTargetReachableNode final
    : public AgentNode<CheckMeleeTargetReachableNode, CheckMeleeTargetReachableNodeData> {
 public:
  ENGINE_TYPE(CheckMeleeTargetReachableNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::Vector3Property* _targetPosition = nullptr;
  const core::Vector3Property* _attackPosition = nullptr;
};

void Describe(engine::TypeBuilder<AIMovementInfo::MovementState>& t);

struct CheckMovingStateNodeData {
  ENGINE_RECORD(CheckMovingStateNodeData)
  AIMovementInfo::MovementState State = AIMovementInfo::MovementState::InProgress;
};

class CheckMovingStateNode final : public AgentNode<CheckMovingStateNode, CheckMovingStateNodeData> {
 public:
  ENGINE_TYPE(CheckMovingStateNode)

 protected:
  core::NodeState OnUpdate() override;
};

class ClearEnemiesListNode final : public AgentNode<ClearEnemiesListNode> {
 public:
  ENGINE_TYPE(ClearEnemiesListNode)

 protected:
  core::NodeState OnUpdate() override;
};

// Tells AIWeaponInfo when the line of fire has been blocked for too long.
class UpdateFireBlockedNode final : public AgentNode<UpdateFireBlockedNode> {
 public:
  ENGINE_TYPE(UpdateFireBlockedNode)

 protected:
  void OnStart() override { _fireBlockedTickStarted = 0; }
  core::NodeState OnUpdate() override;

 private:
  uint32_t _fireBlockedTickStarted = 0;  // 0: not blocked
};

struct GetPointFromEnemyPlayerNodeData {
  ENGINE_RECORD(GetPointFromEnemyPlayerNodeData)

  enum class EnemyPositionType : int32_t {
    EnemyCurrentPosition = 0,
    EnemyCurrentEyePosition = 1,
    EnemyLastVisiblePosition = 2,
    EnemyLastVisibleEyePosition = 3,  // at the height of the bot's own eyes
    EnemyCurrentDirection = 4         // horizontal
  };
  friend void Describe(engine::TypeBuilder<EnemyPositionType>& t);

  EnemyPositionType PositionType = EnemyPositionType::EnemyCurrentPosition;
  core::UniqueId PointPropertyId;
};

// Returns a point of the bot's target.
class GetPointFromEnemyPlayerNode final
    : public AgentNode<GetPointFromEnemyPlayerNode, GetPointFromEnemyPlayerNodeData> {
 public:
  ENGINE_TYPE(GetPointFromEnemyPlayerNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  core::Vector3Property* _point = nullptr;
};

}  // namespace ai
