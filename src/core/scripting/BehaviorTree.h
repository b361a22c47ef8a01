#pragma once

#include <memory>
#include <string>

#include "core/scripting/AbstractNode.h"

namespace core {

// A running script. Its owner clones the template, initializes the tree, and updates it once a tick until the answer is
// something other than Running; then, or when it wants the script to end sooner, it calls Shutdown, in the latter case
// after Stop.
//
//   auto tree = std::make_unique<BehaviorTree>(script.RootNode->Clone(), script.Name);
//   tree->InitializeFrom(context, BlackboardFactory::Create(script.Properties, &playerBlackboard));
class BehaviorTree {
 public:
  BehaviorTree(std::unique_ptr<AbstractNode> rootNode, std::string name);

  // A node that can't be initialized answers Error when its turn comes. The tree keeps the blackboard alive; the
  // context and the blackboard's parents have to live longer than the tree.
  void InitializeFrom(IBehaviorTreeContext& context, std::shared_ptr<IBlackboard> blackboard);
  // For nodes that run another script's nodes below them.
  static void InitializeSubTreeFrom(AbstractNode* subTreeNode, IBehaviorTreeContext& context, IBlackboard& blackboard);

  // Ticks the nodes as long as the root is running, then goes on answering its result: a tree runs once.
  NodeState Update();
  void Stop();
  void Shutdown();

  // Visits a node, then each of its children with all below it, in order. Null is passed over.
  static void Traverse(AbstractNode* node, engine::FunctionRef<void(AbstractNode&)> visitor);

  AbstractNode* RootNode() const { return _rootNode.get(); }
  const std::string& Name() const { return _name; }
  IBlackboard* Blackboard() const { return _blackboard.get(); }

 private:
  std::shared_ptr<IBlackboard> _blackboard;  // goes last: nodes point into it
  const std::unique_ptr<AbstractNode> _rootNode;
  const std::string _name;
  NodeState _treeState = NodeState::Running;
};

}  // namespace core
