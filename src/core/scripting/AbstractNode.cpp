/*
 * Runs the life cycle of a single node: initialize once, start, update until a result other than
 * Running, stop. Stop and ResetExecutionState apply to the whole subtree through
 * BehaviorTree::Traverse.
 */
#include "core/scripting/AbstractNode.h"

#include "core/scripting/BehaviorTree.h"
#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace core {

void Describe(engine::TypeBuilder<NodeState>& t) {
  t.Value("Failure", NodeState::Failure).Value("Running", NodeState::Running).Value("Success", NodeState::Success);
  t.Value("Error", NodeState::Error).Value("Inactive", NodeState::Inactive);
}

void AbstractNode::Describe(engine::TypeBuilder<AbstractNode>&) {}

void AbstractNode::InitializeFrom(IBehaviorTreeContext& context, IBlackboard& blackboard) {
  if (_initialized) return;
  // Context and blackboard must be set before OnInitialize, because the Resolve functions read
  // them.
  _context = &context;
  _blackboard = &blackboard;
  context.InitializeDependencies(*this);
  _initialized = OnInitialize();
}

AbstractNode* AbstractNode::GetChildAt(int32_t) const {
  throw engine::NotSupported("Can't get the child: is not supported");
}

void AbstractNode::AddChild(std::unique_ptr<AbstractNode>) {
  throw engine::NotSupported("Can't add the child: is not supported");
}

// For results Running, Running, Success, OnStart runs once, OnUpdate three times and OnStop once;
// a fourth call begins with OnStart again.
NodeState AbstractNode::Update() {
  if (!_initialized) return _state = NodeState::Error;
  if (!_started) {
    _state = NodeState::Running;
    OnStart();
    // Set after OnStart, so if that throws, the next update tries the start again.
    _started = true;
  }
  _state = OnUpdate();
  if (_state == NodeState::Running) return _state;
  OnStop();
  _started = false;
  return _state;
}

void AbstractNode::Stop() {
  BehaviorTree::Traverse(this, [](AbstractNode& node) {
    node._started = false;
    node._state = NodeState::Inactive;
    // An uninitialized node may lack the context and objects that OnStop would use.
    if (node._initialized) node.OnStop();
  });
}

void AbstractNode::ResetExecutionState() {
  BehaviorTree::Traverse(this, [](AbstractNode& node) {
    node._started = false;
    node._state = NodeState::Inactive;
  });
}

}  // namespace core
