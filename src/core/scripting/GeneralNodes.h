#pragma once

#include <memory>

#include "core/events/EventBus.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "core/scripting/ScriptNode.h"
#include "engine/base/Random.h"

// What every kind of script needs.
namespace core {

class EventManager;

struct CheckBlackboardValueNodeData {
  ENGINE_RECORD(CheckBlackboardValueNodeData)
  UniqueId PropertyId;  // the variable under test
  std::shared_ptr<const IBlackboardProperty> Property;
  bool ValueFromBlackboardProperty = false;  // compares with this variable, else with the constant above
  UniqueId SourcePropertyId;
  core::CompareResult CompareResult = core::CompareResult::Equal;
};

// Succeeds when the variable relates to the value as wanted: Greater when the variable is greater.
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
  bool ValueFromBlackboardProperty = false;  // takes the value of this variable, else the constant above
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
  UniqueId ResultPropertyId;  // an integer, a float, or a vector whose components are drawn one by one
  BlackboardPropertyParam<FloatProperty> MinValue;  // 0 when absent
  BlackboardPropertyParam<FloatProperty> MaxValue;  // 1 when absent; never drawn itself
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
  bool ValueFromBlackboardProperty = false;       // takes them from the variable
};

// The variable may change while the node waits.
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

// Stands for something that is still to be made, or for a branch that always ends the same.
class DummyNode final : public ScriptNode<DummyNode, DummyNodeData> {
 public:
  ENGINE_TYPE(DummyNode)

 protected:
  NodeState OnUpdate() override { return Data().Result; }
};

// Raises an event on the event bus that the context offers.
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
