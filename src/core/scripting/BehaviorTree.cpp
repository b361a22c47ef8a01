/*
 * Owns a tree of nodes and forwards initialization, updates and shutdown to it. Operations on all
 * nodes share one depth-first traversal, parents first.
 */
#include "core/scripting/BehaviorTree.h"

#include <utility>

#include "engine/base/Error.h"

namespace core {

BehaviorTree::BehaviorTree(std::unique_ptr<AbstractNode> rootNode, std::string name)
    : _rootNode(std::move(rootNode)), _name(std::move(name)) {}

void BehaviorTree::InitializeFrom(IBehaviorTreeContext& context, std::shared_ptr<IBlackboard> blackboard) {
  // Keeps the blackboard alive, since the nodes store just a plain pointer to it.
  _blackboard = std::move(blackboard);
  // Acts when an exception leaves the function; a node whose OnInitialize returns false doesn't
  // trigger it.
  engine::ScopeGuard onFailure([this] { Shutdown(); });  // some nodes may listen to events already
  InitializeSubTreeFrom(_rootNode.get(), context, *_blackboard);
  onFailure.Dismiss();
}

void BehaviorTree::InitializeSubTreeFrom(AbstractNode* subTreeNode, IBehaviorTreeContext& context,
                                         IBlackboard& blackboard) {
  Traverse(subTreeNode, [&](AbstractNode& node) { node.InitializeFrom(context, blackboard); });
}

NodeState BehaviorTree::Update() {
  // A new root counts as Running, so the first call gets through. After any other result the root
  // isn't updated again and the last result stays.
  if (_rootNode->State() == NodeState::Running) _treeState = _rootNode->Update();
  return _treeState;
}

void BehaviorTree::Stop() {
  _rootNode->Stop();
}

void BehaviorTree::Shutdown() {
  Traverse(_rootNode.get(), [](AbstractNode& node) { node.Shutdown(); });
}

// For a root with children A and B, where A has child C, the order is root, A, C, B. Null children
// are skipped.
void BehaviorTree::Traverse(AbstractNode* node, engine::FunctionRef<void(AbstractNode&)> visitor) {
  if (!node) return;
  visitor(*node);
  // Asks for the count in each step, because the visitor may add children.
  for (int32_t i = 0; i < node->ChildCount(); ++i) Traverse(node->GetChildAt(i), visitor);
}

}  // namespace core
