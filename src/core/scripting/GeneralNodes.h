#pragma once

#include <memory>

#include "core/events/EventBus.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "core/scripting/ScriptNode.h"
#include "engine/base/Random.h"

// Nodes for all kinds of scripts.
namespace core {

class EventManager;

struct CheckBlackboardValueNodeData {
  ENGINE_RECORD(CheckBlackboardValueNodeData)
  UniqueId PropertyId;  // the variable to check
  std::shared_ptr<const IBlackboardProperty> Property;
  bool ValueFromBlackboardProperty = false;  // true: compares with a variable, false: with the constant above
  UniqueId SourcePropertyId;
  core::CompareResult CompareResult = core::CompareResult::Equal;
};

// Succeeds when the comparison has the expected result: Greater means that the variable is greater than the value.
class CheckBlackboardValueNode final : public ScriptNode<CheckBlackboardValueNode, CheckBlackboardValueNodeData> {
 public:
  ENGINE_TYPE(CheckBlackboardValueNode)

 protected:
  bool OnInitialize() override;
  NodeState OnUpdate() override;

 private:
  const IBlackboardProperty* _targetProperty = nullptr;
  const IBlackboardProperty* _sourceProperty = nullptr;
};

struct SetBlackboardValueNodeData {
  ENGINE_RECORD(SetBlackboardValueNodeData)

  enum class OperationType : int32_t { Set = 0, Add = 1 };
  friend void Describe(engine::TypeBuilder<OperationType>& t);

  UniqueId PropertyId;  // the variable to change
  std::shared_ptr<const IBlackboardProperty> Property;
  bool ValueFromBlackboardProperty = false;  // true: copies a variable, false: the constant above
  UniqueId SourcePropertyId;
  OperationType Operation = OperationType::Set;
};

class SetBlackboardValueNode final : public ScriptNode<SetBlackboardValueNode, SetBlackboardValueNodeData> {
 public:
  ENGINE_TYPE(SetBlackboardValueNode)

 protected:
  bool OnInitialize() override;
  NodeState OnUpdate() override;

 private:
  IBlackboardProperty* _targetProperty = nullptr;
  const IBlackboardProperty* _sourceProperty = nullptr;
};

struct GetRandomValueNodeData {
  ENGINE_RECORD(GetRandomValueNodeData)
  UniqueId ResultPropertyId;  // an integer, a float, or a vector with a random value for each component
  BlackboardPropertyParam<FloatProperty> MinValue;  // 0 by default
  BlackboardPropertyParam<FloatProperty> MaxValue;  // 1 by default; exclusive
};

class GetRandomValueNode final : public ScriptNode<GetRandomValueNode, GetRandomValueNodeData> {
 public:
  ENGINE_TYPE(GetRandomValueNode)
  GetRandomValueNode();

 protected:
  bool OnInitialize() override;
  NodeState OnUpdate() override;

 private:
  float Draw();

  engine::Random _random;
  IBlackboardProperty* _resultProperty = nullptr;
  const FloatProperty* _minValueProperty = nullptr;
  const FloatProperty* _maxValueProperty = nullptr;
};

struct WaitNodeData {
  ENGINE_RECORD(WaitNodeData)
  UniqueId PropertyId;
  std::shared_ptr<const FloatProperty> Property;  // seconds
  bool ValueFromBlackboardProperty = false;       // true: reads the duration from a variable
};

// Succeeds after the duration. The variable may change while the node waits.
class WaitNode final : public ScriptNode<WaitNode, WaitNodeData> {
 public:
  ENGINE_TYPE(WaitNode)

 protected:
  bool OnInitialize() override;
  void OnStart() override { _startTime = Context().GetTimeSinceStartup(); }
  NodeState OnUpdate() override;

 private:
  float _startTime = 0;
  const FloatProperty* _property = nullptr;
};

struct DummyNodeData {
  ENGINE_RECORD(DummyNodeData)
  NodeState Result = NodeState::Running;
};

// Always has the same result: a placeholder for unfinished branches, or a fixed end of a branch.
class DummyNode final : public ScriptNode<DummyNode, DummyNodeData> {
 public:
  ENGINE_TYPE(DummyNode)

 protected:
  NodeState OnUpdate() override { return Data().Result; }
};

// Publishes an event on the event bus of the context.
class ExecuteScriptingEventNode final : public AbstractNode {
 public:
  ENGINE_TYPE(ExecuteScriptingEventNode)
  explicit ExecuteScriptingEventNode(std::shared_ptr<const ScriptingGameEventArgs> scriptingEvent = nullptr)
      : _scriptingEvent(std::move(scriptingEvent)) {}
  std::unique_ptr<AbstractNode> Clone() const override {
    return std::make_unique<ExecuteScriptingEventNode>(_scriptingEvent);
  }

 protected:
  bool OnInitialize() override;
  NodeState OnUpdate() override;

 private:
  std::shared_ptr<const ScriptingGameEventArgs> _scriptingEvent;
  EventManager* _eventManager = nullptr;
};

}  // namespace core
