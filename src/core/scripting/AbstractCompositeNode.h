#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/scripting/AbstractNode.h"

namespace core {

// A node with several children.
class AbstractCompositeNode : public AbstractNode {
 public:
  ENGINE_TYPE(AbstractCompositeNode)

  int32_t ChildCount() const override { return static_cast<int32_t>(_children.size()); }
  AbstractNode* GetChildAt(int32_t index) const override;
  void AddChild(std::unique_ptr<AbstractNode> node) override { _children.push_back(std::move(node)); }

 protected:
  // Helps to implement Clone: `clone` is a new node of the same class with the same settings, which gets clones of the
  // children. Throws when a child is null.
  std::unique_ptr<AbstractNode> CloneInto(std::unique_ptr<AbstractCompositeNode> clone) const;
  void ResetChildren();

 private:
  std::vector<std::unique_ptr<AbstractNode>> _children;
  std::string _description;  // a note of the designers
};

}  // namespace core
