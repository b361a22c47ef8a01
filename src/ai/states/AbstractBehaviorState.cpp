/*
 * Runs a behaviour state as a script node: entry is gated by CanEnter, and the node's start,
 * update and stop are passed on to the agent hooks. Beside this, it keeps a list of interrupt
 * actions of which at most one is active.
 */
#include "ai/states/AbstractBehaviorState.h"

#include <utility>

#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

void AbstractBehaviorState::Describe(engine::TypeBuilder<AbstractBehaviorState>& t) {
  t.Base<AbstractNodeWithAgent>();
  t.Field("_interruptActions", &AbstractBehaviorState::_interruptActions);
}

std::unique_ptr<core::AbstractNode> AbstractBehaviorState::CloneInto(
    std::unique_ptr<AbstractBehaviorState> clone) const {
  // Copies each action, so that the clone owns its own; null entries are left out.
  for (const auto& action : _interruptActions)
    if (action) clone->_interruptActions.emplace_back(static_cast<AbstractAction*>(action->Clone().release()));
  return clone;
}

bool AbstractBehaviorState::OnInitialize() {
  for (const auto& action : _interruptActions) action->InitializeFrom(Context(), Blackboard());
  return AbstractNodeWithAgent::OnInitialize();
}

void AbstractBehaviorState::OnStart() {
  _entered = CanEnter(Agent());
  if (_entered) OnEnter(Agent());
}

NodeState AbstractBehaviorState::OnUpdate() {
  if (!_entered) return NodeState::Failure;
  const NodeState result = OnUpdate(Agent());
  // CanLeave outranks the hook's result, so even a Failure becomes Success.
  return CanLeave(Agent()) ? NodeState::Success : result;
}

void AbstractBehaviorState::OnStop() {
  // OnLeave runs only after a successful entry, and once per entry.
  if (std::exchange(_entered, false)) OnLeave(Agent());
}

bool AbstractBehaviorState::UpdateInterruptActions(AIAgent& agent) {
  // A running action keeps its turn until its Update returns false. It is then finished, and the
  // first action in list order that can start takes over, possibly the same one.
  if (_activeAction && _activeAction->Update(agent)) return true;
  AbortInterruptActiveAction(agent);
  for (const auto& action : _interruptActions) {
    if (!action->CanStart(agent)) continue;
    action->Start(agent);
    _activeAction = action.get();
    return true;
  }
  return false;
}

void AbstractBehaviorState::AbortInterruptActiveAction(AIAgent& agent) {
  if (_activeAction) std::exchange(_activeAction, nullptr)->Finish(agent);
}

}  // namespace ai
