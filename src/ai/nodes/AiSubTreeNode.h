#pragma once

#include "core/scripting/ScriptNode.h"
#include "core/values/UniqueId.h"

namespace core {
class Blackboard;
}

namespace ai {

struct AiSubTreeNodeData {
  ENGINE_RECORD(AiSubTreeNodeData)
  core::UniqueId ScriptId;
  bool FromBlackboardProperty = false;  // reads the script's id from the variable PropertyId
  core::UniqueId PropertyId;
};

// Runs another script for bots, and returns its result. A script id in a variable is read when the node first starts;
// later changes of the variable have no effect.
class AiSubTreeNode final : public core::ScriptNode<AiSubTreeNode, AiSubTreeNodeData> {
 public:
  ENGINE_TYPE(AiSubTreeNode)
  AiSubTreeNode();
  ~AiSubTreeNode() override;

  int32_t ChildCount() const override { return _child ? 1 : 0; }
  core::AbstractNode* GetChildAt(int32_t index) const override;

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  core::NodeState OnUpdate() override;

 private:
  bool TryInitializeFrom(const core::UniqueId& scriptId);

  const AiSubTreeNode* _outer = nullptr;  // the node in whose script this one is
  core::UniqueId _scriptId;
  std::unique_ptr<core::Blackboard> _scriptBlackboard;  // destroyed after the nodes that use it
  std::unique_ptr<core::AbstractNode> _child;
};

}  // namespace ai
