#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

// Nodes that tell a bot where its threats can't reach it.
namespace ai {

struct CheckPositionIsCoverNodeData {
  ENGINE_RECORD(CheckPositionIsCoverNodeData)
  core::BlackboardPropertyParam<core::Vector3Property> PositionParam;
  core::BlackboardPropertyParam<core::FloatProperty> CoverHeightParam;  // of the eyes that look for it there
};

// Whether something near the point hides it from all threats that the bot remembers. Without any it is no cover.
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
  core::BlackboardPropertyParam<core::FloatProperty> AngleParam;  // has to be there, but isn't used
  core::BlackboardPropertyParam<core::FloatProperty> DistanceParam;
  core::BlackboardPropertyParam<core::FloatProperty> DeadEndCheckDistanceParam;  // a wall that near is in the way
};

// A point straight away from the target, or along the wall behind the bot. Fails where that leads nowhere.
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
  float _lastSide = 1;  // along the last wall; it keeps to that side
};

}  // namespace ai
