/*
 * Implements nodes that wrap one child, and a variant that also owns a condition node. The variant
 * reports both as children, so traversals of the tree reach the condition as well.
 */
#include "core/scripting/AbstractDecoratorNode.h"

#include <utility>

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace core {

void AbstractDecoratorNode::Describe(engine::TypeBuilder<AbstractDecoratorNode>& t) {
  t.Base<AbstractNode>();
  t.Field("_child", &AbstractDecoratorNode::_child);
  t.Field("_description", &AbstractDecoratorNode::_description);
}

// Index 0 is accepted even without a child and then gives null; condition nodes rely on this, as
// their count is fixed.
AbstractNode* AbstractDecoratorNode::GetChildAt(int32_t index) const {
  if (index != 0) throw engine::OutOfRange("index", "Value " + std::to_string(index) + " is not allowed");
  return _child.get();
}

void AbstractDecoratorNode::AddChild(std::unique_ptr<AbstractNode> node) {
  if (_child) throw engine::Argument("Can't add the child: child already assigned");
  _child = std::move(node);
}

std::unique_ptr<AbstractNode> AbstractDecoratorNode::CloneInto(std::unique_ptr<AbstractDecoratorNode> clone) const {
  clone->_description = _description;
  // The count is virtual: a plain decorator without a child is copied as it is, while a condition
  // node reports 2 and reaches the throw below.
  if (ChildCount() == 0) return clone;
  if (!_child) throw engine::InvalidOperation("Child can not be null");
  clone->_child = _child->Clone();
  return clone;
}

void AbstractConditionNode::Describe(engine::TypeBuilder<AbstractConditionNode>& t) {
  t.Base<AbstractDecoratorNode>();
  t.Field("_condition", &AbstractConditionNode::_condition);
}

// Readies the condition before this node's own OnInitialize runs. A traversal reaches the
// condition again later, which does nothing once it is initialized.
void AbstractConditionNode::InitializeFrom(IBehaviorTreeContext& context, IBlackboard& blackboard) {
  if (_condition) _condition->InitializeFrom(context, blackboard);
  AbstractDecoratorNode::InitializeFrom(context, blackboard);
}

AbstractNode* AbstractConditionNode::GetChildAt(int32_t index) const {
  return index == 1 ? _condition.get() : AbstractDecoratorNode::GetChildAt(index);
}

}  // namespace core
