#pragma once

#include <memory>
#include <string>

#include "core/scripting/AbstractNode.h"

namespace core {

// A running script. Its owner clones the template, initializes the tree, and calls Update once a tick until the result
// isn't Running. Then it calls Shutdown; to end the script earlier, it calls Stop first.
//
//   auto tree = std::make_unique<BehaviorTree>(script.RootNode->Clone(), script.Name);
//   tree->InitializeFrom(context, BlackboardFactory::Create(script.Properties, &playerBlackboard));
class BehaviorTree {
 public:
  BehaviorTree(std::unique_ptr<AbstractNode> rootNode, std::string name);

  // A node that can't be initialized returns Error when it is updated. The tree owns the blackboard; the context and
  // the parents of the blackboard have to outlive the tree.
  void InitializeFrom(IBehaviorTreeContext& context, std::shared_ptr<IBlackboard> blackboard);
  // For nodes that run the nodes of another script.
  static void InitializeSubTreeFrom(AbstractNode* subTreeNode, IBehaviorTreeContext& context, IBlackboard& blackboard);

  // Updates the root node until its result isn't Running. Later calls return the same result: a tree runs only once.
  NodeState Update();
  void Stop();
  void Shutdown();

  // Calls the visitor for a node, and then for each child with all nodes below it. `node` may be null.
  static void Traverse(AbstractNode* node, engine::FunctionRef<void(AbstractNode&)> visitor);

  AbstractNode* RootNode() const { return _rootNode.get(); }
  const std::string& Name() const { return _name; }
  IBlackboard* Blackboard() const { return _blackboard.get(); }

 private:
  std::shared_ptr<IBlackboard> _blackboard;  // destroyed last, because the nodes refer to it
  const std::unique_ptr<AbstractNode> _rootNode;
  const std::string _name;
  NodeState _treeState = NodeState::Running;
};

}  // namespace core
