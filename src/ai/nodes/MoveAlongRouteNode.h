#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

namespace ai {

struct MoveAlongRouteNodeData {
  ENGINE_RECORD(MoveAlongRouteNodeData)
  core::BlackboardPropertyParam<core::FloatProperty> CliffHeightThresholdParam;  // metres
  float MaxSlopeAngle = 0;                                                       // degrees
  // The bot is stuck after so many turns in a row in which it moved less than this fraction of the expected distance.
  float StuckFactorThreshold = 0;
  float JumpOnStuckDestinationDistance = 0;  // the bot doesn't jump at this distance from the end of its path
  int32_t StuckFactorRepeats = 0;
};

// Moves the bot along the path in AIMovementInfo, one step per turn. Ends at the last point, before a cliff, or when
// the bot is stuck and a jump hasn't helped.
class MoveAlongRouteNode final : public AgentNode<MoveAlongRouteNode, MoveAlongRouteNodeData> {
 public:
  ENGINE_TYPE(MoveAlongRouteNode)

  float StuckFactorThreshold() const { return Data().StuckFactorThreshold; }
  float JumpOnStuckDestinationDistance() const { return Data().JumpOnStuckDestinationDistance; }
  int32_t StuckFactorRepeats() const { return Data().StuckFactorRepeats; }

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  void UpdateMoveToPosition();
  void UpdateMovementState();
  bool IsJumpRequired() const;
  void UpdateInputs(bool doJump);
  bool IsCliff(engine::Vec3 position, engine::Vec3 forward, float minHeight) const;
  float GetMaxMoveSpeed() const;
  engine::Vec3 CurrentPoint() const;
  // The level direction in which the bot has to go. While the bot turns there, it faces another one.
  engine::Vec3 Way() const;
  // Leads back to the line between the last point and the current one: a running bot turns in an arc and leaves the
  // line at each corner, and what lies beside the line may be a wall.
  engine::Vec3 SteeringPoint() const;

  const core::FloatProperty* _cliffHeightThreshold = nullptr;
  float _slopeAngleMaxHeight = 0;  // the height that the steepest allowed slope rises per metre
};

}  // namespace ai
