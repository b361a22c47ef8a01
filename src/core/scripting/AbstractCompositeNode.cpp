/*
 * Manages an ordered list of owned child nodes: bounds-checked access, deep copies and resetting.
 * Derived classes build their own new node and let CloneInto fill it.
 */
#include "core/scripting/AbstractCompositeNode.h"

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace core {

void AbstractCompositeNode::Describe(engine::TypeBuilder<AbstractCompositeNode>& t) {
  t.Base<AbstractNode>();
  t.Field("_children", &AbstractCompositeNode::_children);
  t.Field("_description", &AbstractCompositeNode::_description);
}

// A valid index can still give null, when the slot itself is empty.
AbstractNode* AbstractCompositeNode::GetChildAt(int32_t index) const {
  if (index < 0 || index >= ChildCount()) throw engine::OutOfRange("index");
  return _children[static_cast<size_t>(index)].get();
}

// Appends to the clone's list, so the clone must come without children. If a child throws, the
// unfinished clone is destroyed with its unique_ptr.
std::unique_ptr<AbstractNode> AbstractCompositeNode::CloneInto(std::unique_ptr<AbstractCompositeNode> clone) const {
  clone->_description = _description;
  clone->_children.reserve(_children.size());
  for (const std::unique_ptr<AbstractNode>& child : _children) {
    if (!child) throw engine::InvalidOperation("Child can not be null");
    clone->_children.push_back(child->Clone());
  }
  return clone;
}

// Resets whole subtrees but leaves this node's own state alone.
void AbstractCompositeNode::ResetChildren() {
  for (const std::unique_ptr<AbstractNode>& child : _children)
    if (child) child->ResetExecutionState();
}

}  // namespace core
