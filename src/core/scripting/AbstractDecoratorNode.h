#pragma once

#include <memory>
#include <string>

#include "core/scripting/AbstractNode.h"

namespace core {

// A node that changes how its child runs, or the child's result.
class AbstractDecoratorNode : public AbstractNode {
 public:
  ENGINE_TYPE(AbstractDecoratorNode)

  int32_t ChildCount() const override { return _child ? 1 : 0; }
  AbstractNode* GetChildAt(int32_t index) const override;
  // Throws when the node already has a child.
  void AddChild(std::unique_ptr<AbstractNode> node) override;

 protected:
  // Helps to implement Clone: `clone` is a new node of the same class with the same settings, which gets a clone of the
  // child. Throws for a node with a condition but without child.
  std::unique_ptr<AbstractNode> CloneInto(std::unique_ptr<AbstractDecoratorNode> clone) const;
  // Returns Error without a child.
  NodeState UpdateChild() { return _child ? _child->Update() : NodeState::Error; }

 private:
  std::unique_ptr<AbstractNode> _child;
  std::string _description;  // a note of the designers
};

// A decorator with a second node as its condition, whose results control the child. The child always has index 0 and
// the condition index 1, even if one of them is missing.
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
