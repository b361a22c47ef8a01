/*
 * Loads another behavior script as the only child of a node, and passes updates on to it. A fixed
 * script id is loaded in OnInitialize, one from a variable in OnStart. The child is a clone with
 * its own blackboard, so nodes that use the same script don't share nodes.
 */
#include "ai/nodes/AiSubTreeNode.h"

#include "ai/settings/AiBehaviorScripts.h"
#include "core/scripting/BehaviorTree.h"
#include "core/scripting/Properties.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

static const engine::Logger kLog = engine::Logger::Get("AiSubTreeNode");

void AiSubTreeNodeData::Describe(engine::TypeBuilder<AiSubTreeNodeData>& t) {
  t.Field("ScriptId", &AiSubTreeNodeData::ScriptId);
  t.Field("FromBlackboardProperty", &AiSubTreeNodeData::FromBlackboardProperty);
  t.Field("PropertyId", &AiSubTreeNodeData::PropertyId);
}

void AiSubTreeNode::Describe(engine::TypeBuilder<AiSubTreeNode>& t) {
  DescribeNode(t);
}

// Defined here because the header only declares Blackboard, and unique_ptr needs the complete type
// to destroy it.
AiSubTreeNode::AiSubTreeNode() = default;
AiSubTreeNode::~AiSubTreeNode() = default;

core::AbstractNode* AiSubTreeNode::GetChildAt(int32_t index) const {
  if (index != 0) throw engine::OutOfRange("index", "Value " + std::to_string(index) + " is not allowed");
  return _child.get();
}

bool AiSubTreeNode::OnInitialize() {
  return Data().FromBlackboardProperty || TryInitializeFrom(Data().ScriptId);
}

void AiSubTreeNode::OnStart() {
  // An existing child is kept on a restart; after a failed load, the next start tries again.
  if (!Data().FromBlackboardProperty || _child) return;
  if (const auto* id = engine::As<const core::UniqueIdProperty>(Blackboard().Get(Data().PropertyId)))
    TryInitializeFrom(id->Value);
}

NodeState AiSubTreeNode::OnUpdate() {
  return _child ? _child->Update() : NodeState::Error;
}

bool AiSubTreeNode::TryInitializeFrom(const core::UniqueId& scriptId) {
  const IAiBehaviorScriptDataRepository* scripts = nullptr;
  if (!Resolve(scripts)) return false;
  const core::BehaviorTreeScriptData* script = scripts->TryGetData(scriptId);
  if (!script || !script->ForSubtree || !script->RootNode) return false;
  // Follows the nodes outward. If script A contains B and B contains A, the innermost node finds
  // A's id two steps out and stops, where loading would go on without end.
  for (const AiSubTreeNode* node = this; node; node = node->_outer) {
    if (node->_scriptId != scriptId) continue;
    kLog.Error("Script contains itself (scriptName={ScriptName})", script->Name);
    return true;  // without a child, the node fails when it runs
  }
  _scriptId = scriptId;
  _scriptBlackboard = core::BlackboardFactory::Create(script->Properties, &Blackboard());
  _child = script->RootNode->Clone();
  // Has to happen before the initialization below, in which inner nodes may load their own scripts
  // and need this link for the check above.
  core::BehaviorTree::Traverse(_child.get(), [this](core::AbstractNode& node) {
    if (auto* inner = engine::As<AiSubTreeNode>(&node)) inner->_outer = this;
  });
  core::BehaviorTree::InitializeSubTreeFrom(_child.get(), Context(), *_scriptBlackboard);
  return true;
}

}  // namespace ai
