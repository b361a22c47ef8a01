#pragma once

#include "ai/agents/AIAgent.h"
#include "core/scripting/BlackboardData.h"
#include "core/scripting/ScriptNode.h"

namespace ai {

// The base of nodes that think for a bot. They run in its turns only, which may be several ticks apart: time is told by
// the agent's data source, never by counting updates.
//
//   class StopMovingNode final : public AgentNode<StopMovingNode> { ... };
class AbstractNodeWithAgent : public core::AbstractNode {
 public:
  ENGINE_TYPE(AbstractNodeWithAgent)

 protected:
  // Who overrides it calls it, too.
  bool OnInitialize() override;

  // From OnInitialize on.
  AIAgent& Agent() const { return *_agent; }
  const core::BlackboardRuntimePropertyIds& BlackboardPropertyId() const { return *_blackboardPropertyId; }

  // For OnInitialize, as Resolve, but a variable of another kind counts as none.
  template <class T>
  bool Find(T*& property, const core::UniqueId& id) const {
    property = engine::As<T>(Blackboard().Get(id));
    return property;
  }

 private:
  AIAgent* _agent = nullptr;
  const core::BlackboardRuntimePropertyIds* _blackboardPropertyId = nullptr;
};

// The answer of a condition.
inline core::NodeState SuccessIf(bool condition) {
  return condition ? core::NodeState::Success : core::NodeState::Failure;
}

template <class Derived, class Record = void>
using AgentNode = core::ScriptNode<Derived, Record, AbstractNodeWithAgent>;

}  // namespace ai
