#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

// Nodes that find places where threats can't reach the bot.
namespace ai {

struct CheckPositionIsCoverNodeData {
  ENGINE_RECORD(CheckPositionIsCoverNodeData)
  core::BlackboardPropertyParam<core::Vector3Property> PositionParam;
  core::BlackboardPropertyParam<core::FloatProperty> CoverHeightParam;  // the height of the hidden bot's eyes
};

// Whether an object near the point hides it from all known threats. Fails without any threats.
class CheckPositionIsCoverNode final : public AgentNode<CheckPositionIsCoverNode, CheckPositionIsCoverNodeData> {
 public:
  ENGINE_TYPE(CheckPositionIsCoverNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::Vector3Property* _position = nullptr;
  const core::FloatProperty* _coverHeight = nullptr;
};

struct GetPointForRetreatNodeData {
  ENGINE_RECORD(GetPointForRetreatNodeData)
  core::UniqueId PointPropertyId;
  core::BlackboardPropertyParam<core::FloatProperty> AngleParam;  // required but unused
  core::BlackboardPropertyParam<core::FloatProperty> DistanceParam;
  core::BlackboardPropertyParam<core::FloatProperty> DeadEndCheckDistanceParam;  // a wall this near blocks the way
};

// Finds a point away from the target, or along the wall behind the bot. Fails when there is no way out.
class GetPointForRetreatNode final : public AgentNode<GetPointForRetreatNode, GetPointForRetreatNodeData> {
 public:
  ENGINE_TYPE(GetPointForRetreatNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  core::Vector3Property* _point = nullptr;
  const core::FloatProperty* _angle = nullptr;
  const core::FloatProperty* _distance = nullptr;
  const core::FloatProperty* _deadEndCheckDistance = nullptr;
  float _lastSide = 1;  // the side along the last wall, which the bot keeps
};

}  // namespace ai
