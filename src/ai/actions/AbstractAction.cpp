/*
 * Maps the start, update and stop of a script node onto an action's CanStart, Start, Update and
 * Finish. Two flags carry the outcome from one call to the next.
 */
#include "ai/actions/AbstractAction.h"

#include "battle/rules/session/BattleSession.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

void AbstractAction::Describe(engine::TypeBuilder<AbstractAction>& t) {
  t.Base<AbstractNodeWithAgent>();
}

bool AbstractAction::OnInitialize() {
  // The base goes first, and if it fails the session isn't resolved.
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_battleSession);
}

void AbstractAction::OnStart() {
  _canStart = CanStart(Agent());
  if (!_canStart) return;
  Start(Agent());
  _started = true;
}

NodeState AbstractAction::OnUpdate() {
  // A refused start fails here without calling Update, and so does an action that has ended.
  // Success is never returned.
  return _canStart && Update(Agent()) ? NodeState::Running : NodeState::Failure;
}

void AbstractAction::OnStop() {
  // Finish runs only after a Start, and once: a refused action has nothing to finish, and the
  // cleared flag stops a second call.
  if (_started) Finish(Agent());
  _started = false;
}

}  // namespace ai
