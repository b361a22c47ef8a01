#pragma once

#include "core/scripting/Properties.h"
#include "core/scripting/ScriptNode.h"

// Nodes that calculate points, directions and times. Distances are in metres, angles in degrees.
namespace core {

struct CalculateDirectionNodeData {
  ENGINE_RECORD(CalculateDirectionNodeData)
  UniqueId ResultPointPropertyId;
  UniqueId SourcePointPropertyId;
  UniqueId TargetPointPropertyId;
  bool IgnoreAxisX = false;
  bool IgnoreAxisY = false;
  bool IgnoreAxisZ = false;
};

// The direction from the source to the target, with length 1; zero when both are at the same place.
class CalculateDirectionNode final : public ScriptNode<CalculateDirectionNode, CalculateDirectionNodeData> {
 public:
  ENGINE_TYPE(CalculateDirectionNode)

 protected:
  bool OnInitialize() override;
  NodeState OnUpdate() override;

 private:
  Vector3Property* _result = nullptr;
  const Vector3Property* _source = nullptr;
  const Vector3Property* _target = nullptr;
  engine::Vec3 _directionMultiplier;
};

struct CalculateDistanceNodeData {
  ENGINE_RECORD(CalculateDistanceNodeData)
  UniqueId ResultPointPropertyId;  // a FloatProperty
  UniqueId SourcePointPropertyId;
  UniqueId TargetPointPropertyId;
};

class CalculateDistanceNode final : public ScriptNode<CalculateDistanceNode, CalculateDistanceNodeData> {
 public:
  ENGINE_TYPE(CalculateDistanceNode)

 protected:
  bool OnInitialize() override;
  NodeState OnUpdate() override;

 private:
  FloatProperty* _result = nullptr;
  const Vector3Property* _source = nullptr;
  const Vector3Property* _target = nullptr;
};

struct CalculateTimePassedNodeData {
  ENGINE_RECORD(CalculateTimePassedNodeData)
  UniqueId SourceTimePropertyId;
  UniqueId TimePassedPropertyId;
};

// The seconds since a time that was read from the session's TimeSinceStartup.
class CalculateTimePassedNode final : public ScriptNode<CalculateTimePassedNode, CalculateTimePassedNodeData> {
 public:
  ENGINE_TYPE(CalculateTimePassedNode)

 protected:
  bool OnInitialize() override;
  NodeState OnUpdate() override;

 private:
  const FloatProperty* _sourceTime = nullptr;
  FloatProperty* _timePassed = nullptr;
};

struct GetPointFromDirectionNodeData {
  ENGINE_RECORD(GetPointFromDirectionNodeData)
  UniqueId PointPropertyId;
  UniqueId OriginPositionPropertyId;
  UniqueId OriginDirectionPropertyId;
  MinMaxRange DistanceRange;
  MinMaxRange AngleRange;                // clockwise from the origin's direction
  bool DirectionFromBlackboard = false;  // replaces the angle
  bool IsRelativeDirection = false;      // relative to the origin's direction, otherwise to the world
  UniqueId DirectionPropertyId;          // a vector, whose length scales the distance, or an angle around the up axis
};

// A random point within these ranges.
class GetPointFromDirectionNode final : public ScriptNode<GetPointFromDirectionNode, GetPointFromDirectionNodeData> {
 public:
  ENGINE_TYPE(GetPointFromDirectionNode)

 protected:
  bool OnInitialize() override;
  NodeState OnUpdate() override;

 private:
  // False when the variable has no direction.
  bool TryGetDirection(engine::Vec3& direction) const;

  Vector3Property* _point = nullptr;
  const Vector3Property* _originPosition = nullptr;
  const Vector3Property* _originDirection = nullptr;
  const IBlackboardProperty* _directionProperty = nullptr;
};

}  // namespace core
