#pragma once

#include <memory>
#include <string>

#include "core/scripting/AbstractNode.h"

namespace core {

// A node that changes how another one runs, or what it answers.
class AbstractDecoratorNode : public AbstractNode {
 public:
  ENGINE_TYPE(AbstractDecoratorNode)

  int32_t ChildCount() const override { return _child ? 1 : 0; }
  AbstractNode* GetChildAt(int32_t index) const override;
  // Throws when there is one.
  void AddChild(std::unique_ptr<AbstractNode> node) override;

 protected:
  // What Clone gives: a new node of the same class and settings, to which the child's clone is added. Throws when a
  // condition has nothing to steer.
  std::unique_ptr<AbstractNode> CloneInto(std::unique_ptr<AbstractDecoratorNode> clone) const;
  // Error without a child.
  NodeState UpdateChild() { return _child ? _child->Update() : NodeState::Error; }

 private:
  std::unique_ptr<AbstractNode> _child;
  std::string _description;  // for designers
};

// A decorator with a second node, whose answers steer the first. The child is at index 0, the condition at 1, whether
// they are there or not.
class AbstractConditionNode : public AbstractDecoratorNode {
 public:
  ENGINE_TYPE(AbstractConditionNode)
  explicit AbstractConditionNode(std::unique_ptr<AbstractNode> condition = nullptr)
      : _condition(std::move(condition)) {}

  int32_t ChildCount() const final { return 2; }
  void InitializeFrom(IBehaviorTreeContext& context, IBlackboard& blackboard) override;
  AbstractNode* GetChildAt(int32_t index) const final;

 protected:
  std::unique_ptr<AbstractNode> CloneCondition() const { return _condition ? _condition->Clone() : nullptr; }
  NodeState UpdateCondition() { return _condition ? _condition->Update() : NodeState::Error; }

 private:
  std::unique_ptr<AbstractNode> _condition;
};

}  // namespace core
