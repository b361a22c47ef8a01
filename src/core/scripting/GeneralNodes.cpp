/*
 * Implements script nodes that compare, change and randomize blackboard variables, wait, or
 * publish an event, and describes their data fields to the type system. OnInitialize looks up
 * variables or services and keeps raw pointers to them, returning false when a required one is
 * absent. OnUpdate works through these pointers, so it relies on a successful OnInitialize.
 */
#include "core/scripting/GeneralNodes.h"

#include "core/events/EventManager.h"
#include "core/random/RandomUtils.h"
#include "engine/base/Numeric.h"
#include "engine/types/TypeBuilder.h"

namespace core {

void CheckBlackboardValueNodeData::Describe(engine::TypeBuilder<CheckBlackboardValueNodeData>& t) {
  using Data = CheckBlackboardValueNodeData;
  t.Field("PropertyId", &Data::PropertyId);
  t.Field("Property", &Data::Property);
  t.Field("ValueFromBlackboardProperty", &Data::ValueFromBlackboardProperty);
  t.Field("SourcePropertyId", &Data::SourcePropertyId);
  t.Field("CompareResult", &Data::CompareResult);
}

void CheckBlackboardValueNode::Describe(engine::TypeBuilder<CheckBlackboardValueNode>& t) {
  DescribeNode(t);
}

// The constant is the source unless the data asks for a variable. OnUpdate dereferences both
// target and source unchecked, so neither may be null.
bool CheckBlackboardValueNode::OnInitialize() {
  _sourceProperty = Data().Property.get();
  if (Data().ValueFromBlackboardProperty) Resolve(_sourceProperty, Data().SourcePropertyId);
  return Resolve(_targetProperty, Data().PropertyId) && _sourceProperty;
}

NodeState CheckBlackboardValueNode::OnUpdate() {
  // Compare tells how its argument relates to the object it is called on. A variable of 5 against
  // a constant of 3 gives Greater together with NotEqual.
  const CompareResult result = _sourceProperty->Compare(_targetProperty);
  const CompareResult wanted = Data().CompareResult;
  // Equal needs an exact match; other wanted results need only their own bits. So 5 against 3
  // satisfies both Greater and NotEqual.
  const bool isAsWanted = wanted == CompareResult::Equal ? result == wanted : (result & wanted) == wanted;
  return isAsWanted ? NodeState::Success : NodeState::Failure;
}

void Describe(engine::TypeBuilder<SetBlackboardValueNodeData::OperationType>& t) {
  using Type = SetBlackboardValueNodeData::OperationType;
  t.Value("Set", Type::Set).Value("Add", Type::Add);
}

void SetBlackboardValueNodeData::Describe(engine::TypeBuilder<SetBlackboardValueNodeData>& t) {
  using Data = SetBlackboardValueNodeData;
  t.Field("PropertyId", &Data::PropertyId);
  t.Field("Property", &Data::Property);
  t.Field("ValueFromBlackboardProperty", &Data::ValueFromBlackboardProperty);
  t.Field("SourcePropertyId", &Data::SourcePropertyId);
  t.Field("Operation", &Data::Operation);
}

void SetBlackboardValueNode::Describe(engine::TypeBuilder<SetBlackboardValueNode>& t) {
  DescribeNode(t);
}

bool SetBlackboardValueNode::OnInitialize() {
  _sourceProperty = Data().Property.get();
  if (Data().ValueFromBlackboardProperty) Resolve(_sourceProperty, Data().SourcePropertyId);
  return Resolve(_targetProperty, Data().PropertyId) && _sourceProperty;
}

NodeState SetBlackboardValueNode::OnUpdate() {
  switch (Data().Operation) {
    case ReadonlyData::OperationType::Set:
      _targetProperty->Set(_sourceProperty);
      return NodeState::Success;
    case ReadonlyData::OperationType::Add:
      // The target's type decides what adding does: integers and floats are summed, booleans are
      // or-ed, and scene object, exit zone and location ids throw.
      _targetProperty->Add(_sourceProperty);
      return NodeState::Success;
  }
  return NodeState::Error;
}

void GetRandomValueNodeData::Describe(engine::TypeBuilder<GetRandomValueNodeData>& t) {
  t.Field("ResultPropertyId", &GetRandomValueNodeData::ResultPropertyId);
  t.Field("MinValue", &GetRandomValueNodeData::MinValue);
  t.Field("MaxValue", &GetRandomValueNodeData::MaxValue);
}

void GetRandomValueNode::Describe(engine::TypeBuilder<GetRandomValueNode>& t) {
  DescribeNode(t);
}

GetRandomValueNode::GetRandomValueNode() : _random(RandomUtils::CreateRandom()) {}

bool GetRandomValueNode::OnInitialize() {
  // The bounds are optional, so these two results are ignored: Draw replaces a null bound with 0
  // or 1.
  Resolve(_minValueProperty, Data().MinValue);
  Resolve(_maxValueProperty, Data().MaxValue);
  return Resolve(_resultProperty, Data().ResultPropertyId);
}

float GetRandomValueNode::Draw() {
  const float min = BlackboardPropertyExtensions::GetFloatValueOrDefault(_minValueProperty, 0);
  const float max = BlackboardPropertyExtensions::GetFloatValueOrDefault(_maxValueProperty, 1);
  // With bounds 2 and 6, a random 0.25 becomes 4 * 0.25 + 2 = 3.
  return (max - min) * static_cast<float>(_random.NextDouble()) + min;
}

NodeState GetRandomValueNode::OnUpdate() {
  using BlackboardPropertyExtensions::TrySetPropertyValue;
  const float value = Draw();
  if (TrySetPropertyValue(_resultProperty, value)) return NodeState::Success;
  // Integers drop the fraction: with bounds 1 and 4, a draw of 3.7 is stored as 3.
  if (TrySetPropertyValue(_resultProperty, engine::TruncToInt32(value))) return NodeState::Success;
  auto* vector = engine::As<Vector3Property>(_resultProperty);
  if (!vector) return NodeState::Error;
  vector->Value.X = value;
  // X takes the value drawn above; without draws of their own, Y and Z would equal it.
  vector->Value.Y = Draw();
  vector->Value.Z = Draw();
  return NodeState::Success;
}

void WaitNodeData::Describe(engine::TypeBuilder<WaitNodeData>& t) {
  t.Field("PropertyId", &WaitNodeData::PropertyId);
  t.Field("Property", &WaitNodeData::Property);
  t.Field("ValueFromBlackboardProperty", &WaitNodeData::ValueFromBlackboardProperty);
}

void WaitNode::Describe(engine::TypeBuilder<WaitNode>& t) {
  DescribeNode(t);
}

bool WaitNode::OnInitialize() {
  _property =
      Data().ValueFromBlackboardProperty ? Blackboard().Get<FloatProperty>(Data().PropertyId) : Data().Property.get();
  return _property;
}

NodeState WaitNode::OnUpdate() {
  // Reads the duration anew in each update. With a start at 10 and a duration of 2, the node is
  // Running at 11.5 and succeeds at 12; a duration of 0 ends at the first update.
  return _property->Value > Context().GetTimeSinceStartup() - _startTime ? NodeState::Running : NodeState::Success;
}

void DummyNodeData::Describe(engine::TypeBuilder<DummyNodeData>& t) {
  t.Field("Result", &DummyNodeData::Result);
}

void DummyNode::Describe(engine::TypeBuilder<DummyNode>& t) {
  DescribeNode(t);
}

void ExecuteScriptingEventNode::Describe(engine::TypeBuilder<ExecuteScriptingEventNode>& t) {
  t.TypeId("ExecuteScriptingEventNode").Base<AbstractNode>();
  t.Field("_scriptingEvent", &ExecuteScriptingEventNode::_scriptingEvent);
}

bool ExecuteScriptingEventNode::OnInitialize() {
  return Resolve(_eventManager);
}

NodeState ExecuteScriptingEventNode::OnUpdate() {
  if (!_scriptingEvent) return NodeState::Error;
  // The node keeps its own reference, so a later update publishes the same event object again.
  _eventManager->Publish(SharedEvent(_scriptingEvent));
  return NodeState::Success;
}

}  // namespace core
