/*
 * Implements nodes that read script variables, do one calculation and write the result to another
 * variable, all within a single update. OnInitialize turns the variable ids of the shared
 * parameter record into pointers, which belong to the one node; OnUpdate then uses the required
 * ones without a null check. So a node, including each new clone, has to be initialized
 * successfully before its first update. The Describe functions tie the parameters to their names
 * in design data.
 */
#include "core/scripting/SpatialNodes.h"

#include "engine/base/Random.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace core {

using engine::Quat;
using engine::Vec3;

void CalculateDirectionNodeData::Describe(engine::TypeBuilder<CalculateDirectionNodeData>& t) {
  t.Field("ResultPointPropertyId", &CalculateDirectionNodeData::ResultPointPropertyId);
  t.Field("SourcePointPropertyId", &CalculateDirectionNodeData::SourcePointPropertyId);
  t.Field("TargetPointPropertyId", &CalculateDirectionNodeData::TargetPointPropertyId);
  t.Field("IgnoreAxisX", &CalculateDirectionNodeData::IgnoreAxisX);
  t.Field("IgnoreAxisY", &CalculateDirectionNodeData::IgnoreAxisY);
  t.Field("IgnoreAxisZ", &CalculateDirectionNodeData::IgnoreAxisZ);
}

void CalculateDirectionNode::Describe(engine::TypeBuilder<CalculateDirectionNode>& t) {
  DescribeNode(t);
}

bool CalculateDirectionNode::OnInitialize() {
  // An ignored axis gets the factor 0 and the others 1: with only IgnoreAxisY set, this is (1, 0,
  // 1).
  _directionMultiplier = {Data().IgnoreAxisX ? 0.0f : 1.0f, Data().IgnoreAxisY ? 0.0f : 1.0f,
                          Data().IgnoreAxisZ ? 0.0f : 1.0f};
  // Stops at the first variable that can't be resolved and returns false; the pointers after it
  // then stay null.
  return Resolve(_result, Data().ResultPointPropertyId) && Resolve(_source, Data().SourcePointPropertyId) &&
         Resolve(_target, Data().TargetPointPropertyId);
}

NodeState CalculateDirectionNode::OnUpdate() {
  // The axes are removed before the length is normalized, so the result still has length 1. From
  // (0, 0, 0) to (3, 5, 4) without Y, the way is (3, 0, 4) and the result (0.6, 0, 0.8). If the
  // points differ only along ignored axes, the result is zero.
  const Vec3 way = (ToVector3(_target->Value) - ToVector3(_source->Value)) * _directionMultiplier;
  _result->Value = ToVector3Data(engine::NormalizeOrZero(way));
  return NodeState::Success;
}

void CalculateDistanceNodeData::Describe(engine::TypeBuilder<CalculateDistanceNodeData>& t) {
  t.Field("ResultPointPropertyId", &CalculateDistanceNodeData::ResultPointPropertyId);
  t.Field("SourcePointPropertyId", &CalculateDistanceNodeData::SourcePointPropertyId);
  t.Field("TargetPointPropertyId", &CalculateDistanceNodeData::TargetPointPropertyId);
}

void CalculateDistanceNode::Describe(engine::TypeBuilder<CalculateDistanceNode>& t) {
  DescribeNode(t);
}

bool CalculateDistanceNode::OnInitialize() {
  // Unlike in CalculateDirectionNode, the result has to be a FloatProperty, although its parameter
  // is named like a point.
  return Resolve(_result, Data().ResultPointPropertyId) && Resolve(_source, Data().SourcePointPropertyId) &&
         Resolve(_target, Data().TargetPointPropertyId);
}

NodeState CalculateDistanceNode::OnUpdate() {
  _result->Value = engine::Distance(ToVector3(_source->Value), ToVector3(_target->Value));
  return NodeState::Success;
}

void CalculateTimePassedNodeData::Describe(engine::TypeBuilder<CalculateTimePassedNodeData>& t) {
  t.Field("SourceTimePropertyId", &CalculateTimePassedNodeData::SourceTimePropertyId);
  t.Field("TimePassedPropertyId", &CalculateTimePassedNodeData::TimePassedPropertyId);
}

void CalculateTimePassedNode::Describe(engine::TypeBuilder<CalculateTimePassedNode>& t) {
  DescribeNode(t);
}

bool CalculateTimePassedNode::OnInitialize() {
  return Resolve(_sourceTime, Data().SourceTimePropertyId) && Resolve(_timePassed, Data().TimePassedPropertyId);
}

NodeState CalculateTimePassedNode::OnUpdate() {
  // Both times have to come from the same clock. With a source time of 12 and a current time of
  // 15.5 this stores 3.5; a source time in the future gives a negative number.
  _timePassed->Value = Context().GetTimeSinceStartup() - _sourceTime->Value;
  return NodeState::Success;
}

void GetPointFromDirectionNodeData::Describe(engine::TypeBuilder<GetPointFromDirectionNodeData>& t) {
  using Data = GetPointFromDirectionNodeData;
  t.Field("PointPropertyId", &Data::PointPropertyId);
  t.Field("OriginPositionPropertyId", &Data::OriginPositionPropertyId);
  t.Field("OriginDirectionPropertyId", &Data::OriginDirectionPropertyId);
  t.Field("DistanceRange", &Data::DistanceRange);
  t.Field("AngleRange", &Data::AngleRange);
  t.Field("DirectionFromBlackboard", &Data::DirectionFromBlackboard);
  t.Field("IsRelativeDirection", &Data::IsRelativeDirection);
  t.Field("DirectionPropertyId", &Data::DirectionPropertyId);
}

void GetPointFromDirectionNode::Describe(engine::TypeBuilder<GetPointFromDirectionNode>& t) {
  DescribeNode(t);
}

bool GetPointFromDirectionNode::OnInitialize() {
  // The result is ignored on purpose of the optional parameter: the node initializes without this
  // variable, which is used only when DirectionFromBlackboard is set.
  if (!Data().DirectionPropertyId.IsEmpty()) Resolve(_directionProperty, Data().DirectionPropertyId);
  return Resolve(_point, Data().PointPropertyId) && Resolve(_originPosition, Data().OriginPositionPropertyId) &&
         Resolve(_originDirection, Data().OriginDirectionPropertyId);
}

NodeState GetPointFromDirectionNode::OnUpdate() {
  Vec3 direction;
  // On an error the point variable keeps its previous value.
  if (!TryGetDirection(direction)) return NodeState::Error;
  // Draws a new distance in each update, independently of the angle, so repeated runs give
  // different points.
  const float distance = Data().DistanceRange.Lerp01(engine::PresentationRandom::Float(0, 1));
  // The direction isn't normalized here: a blackboard vector of length 2 and a distance of 3 put
  // the point 6 metres away.
  _point->Value = ToVector3Data(ToVector3(_originPosition->Value) + direction * distance);
  return NodeState::Success;
}

// Chooses one of three sources: a random angle, a vector variable or an angle variable. The type
// of the variable, not a setting, decides between the last two.
bool GetPointFromDirectionNode::TryGetDirection(Vec3& direction) const {
  const Quat origin = Quat::LookRotation(ToVector3(_originDirection->Value));
  if (!Data().DirectionFromBlackboard) {
    // Turns around the up axis of the origin, which leans with its direction.
    const float angle = Data().AngleRange.Lerp01(engine::PresentationRandom::Float(0, 1));
    direction = engine::ForwardOf(origin * Quat::FromAxis(Vec3::Up(), angle));
    return true;
  }
  // The identity rotation leaves a vector as it is and makes an angle count from the world's
  // forward direction.
  const Quat reference = Data().IsRelativeDirection ? origin : Quat();
  if (const auto* vector = engine::As<Vector3Property>(_directionProperty)) {
    direction = engine::Rotate(reference, ToVector3(vector->Value));
    return true;
  }
  if (const auto* angle = engine::As<FloatProperty>(_directionProperty)) {
    // Here the turn is the left factor, so it goes around the world's up axis, after the reference
    // rotation. An origin that points upwards keeps its slope, whereas the random angle above
    // turns around the origin's own up axis.
    direction = engine::ForwardOf(Quat::FromAxis(Vec3::Up(), angle->Value) * reference);
    return true;
  }
  // A variable of another type has no direction, which OnUpdate reports as NodeState::Error.
  return false;
}

}  // namespace core
