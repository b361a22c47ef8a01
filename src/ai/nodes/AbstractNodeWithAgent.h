#pragma once

#include "ai/agents/AIAgent.h"
#include "core/scripting/BlackboardData.h"
#include "core/scripting/ScriptNode.h"

namespace ai {

// The base of script nodes for bots. They only run in the bot's turns, which may be several ticks apart: get the time
// from the agent's data source, never by counting updates.
//
//   class StopMovingNode final : public AgentNode<StopMovingNode> { ... };
class AbstractNodeWithAgent : public core::AbstractNode {
 public:
  ENGINE_TYPE(AbstractNodeWithAgent)

 protected:
  // Overrides have to call this function, too.
  bool OnInitialize() override;

  // Both are available from OnInitialize on.
  AIAgent& Agent() const { return *_agent; }
  const core::BlackboardRuntimePropertyIds& BlackboardPropertyId() const { return *_blackboardPropertyId; }

  // Finds a variable in OnInitialize, like Resolve, but returns false for a variable of another type.
  template <class T>
  bool Find(T*& property, const core::UniqueId& id) const {
    property = engine::As<T>(Blackboard().Get(id));
    return property;
  }

 private:
  AIAgent* _agent = nullptr;
  const core::BlackboardRuntimePropertyIds* _blackboardPropertyId = nullptr;
};

// The result of a node that checks a condition.
inline core::NodeState SuccessIf(bool condition) {
  return condition ? core::NodeState::Success : core::NodeState::Failure;
}

template <class Derived, class Record = void>
using AgentNode = core::ScriptNode<Derived, Record, AbstractNodeWithAgent>;

}  // namespace ai
