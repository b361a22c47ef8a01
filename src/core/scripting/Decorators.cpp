/*
 * Nodes that wrap one child and change its result, repeat it, or tie it to a time limit or a
 * condition. Each OnUpdate maps the results of the child and the condition to a result of its own.
 * To repeat a child that has ended, a node returns Running, so that its next update reaches
 * UpdateChild again. An Error from the child or the condition is always passed on.
 */
#include "core/scripting/Decorators.h"

#include "engine/types/TypeBuilder.h"

namespace core {

void AlwaysFailed::Describe(engine::TypeBuilder<AlwaysFailed>& t) {
  t.TypeId("AlwaysFailed").Base<AbstractDecoratorNode>();
}

// Running is passed on, too, so the node doesn't fail before its child has ended.
NodeState AlwaysFailed::OnUpdate() {
  const NodeState result = UpdateChild();
  return result == NodeState::Success ? NodeState::Failure : result;
}

void AlwaysSucceed::Describe(engine::TypeBuilder<AlwaysSucceed>& t) {
  t.TypeId("AlwaysSucceed").Base<AbstractDecoratorNode>();
}

NodeState AlwaysSucceed::OnUpdate() {
  const NodeState result = UpdateChild();
  return result == NodeState::Failure ? NodeState::Success : result;
}

void Inverse::Describe(engine::TypeBuilder<Inverse>& t) {
  t.TypeId("Inverse").Base<AbstractDecoratorNode>();
}

// Swaps just the two final results; Running and Error stay as they are.
NodeState Inverse::OnUpdate() {
  const NodeState result = UpdateChild();
  if (result == NodeState::Success) return NodeState::Failure;
  return result == NodeState::Failure ? NodeState::Success : result;
}

void AlwaysRunning::Describe(engine::TypeBuilder<AlwaysRunning>& t) {
  t.TypeId("AlwaysRunning").Base<AbstractDecoratorNode>();
  t.Field("_restartOnSuccess", &AlwaysRunning::_restartOnSuccess);
  t.Field("_restartOnFailure", &AlwaysRunning::_restartOnFailure);
}

// A flag turns the result it stands for into Running. With just `_restartOnSuccess` set, a Success
// of the child keeps the node running, but a Failure ends it. With both flags set, only an Error
// does.
NodeState AlwaysRunning::OnUpdate() {
  const NodeState result = UpdateChild();
  if (result == NodeState::Error || (result == NodeState::Success && !_restartOnSuccess) ||
      (result == NodeState::Failure && !_restartOnFailure))
    return result;
  return NodeState::Running;
}

void Repeat::Describe(engine::TypeBuilder<Repeat>& t) {
  t.TypeId("Repeat").Base<AbstractDecoratorNode>();
  t.Field("_repeatsCount", &Repeat::_repeatsCount);
}

// Counts successes only: a Failure ends the node at once, whatever number of repeats is left.
NodeState Repeat::OnUpdate() {
  const NodeState result = UpdateChild();
  if (result != NodeState::Success) return result;
  // With 3 repeats left, the first two successes leave 2 and 1 and return Running, and the third
  // leaves 0 and returns Success. A count of 0 or less still runs the child once, because the
  // check follows the child.
  return --_repeatsLeft < 1 ? NodeState::Success : NodeState::Running;
}

// Registers `_duration` for both timeout nodes, which name this class as their base.
void AbstractTimeoutNode::Describe(engine::TypeBuilder<AbstractTimeoutNode>& t) {
  t.Base<AbstractDecoratorNode>();
  t.Field("_duration", &AbstractTimeoutNode::_duration);
}

void RepeatTimeout::Describe(engine::TypeBuilder<RepeatTimeout>& t) {
  t.TypeId("RepeatTimeout").Base<AbstractTimeoutNode>();
}

// The time is checked first, so once it is over the node succeeds without another update of the
// child, even if that is still running. A Failure of the child ends the node earlier.
NodeState RepeatTimeout::OnUpdate() {
  if (IsTimeOver()) return NodeState::Success;
  const NodeState result = UpdateChild();
  return result == NodeState::Success ? NodeState::Running : result;
}

void Timeout::Describe(engine::TypeBuilder<Timeout>& t) {
  t.TypeId("Timeout").Base<AbstractTimeoutNode>();
}

// Unlike in RepeatTimeout, a Success of the child ends the node. The parent can't tell it from the
// end of the time, which also gives Success.
NodeState Timeout::OnUpdate() {
  return IsTimeOver() ? NodeState::Success : UpdateChild();
}

void RepeatUntil::Describe(engine::TypeBuilder<RepeatUntil>& t) {
  t.TypeId("RepeatUntil").Base<AbstractConditionNode>();
}

// The child comes before the condition, so it is updated at least once. Its Success or Failure
// doesn't matter here.
NodeState RepeatUntil::OnUpdate() {
  if (UpdateChild() == NodeState::Error) return NodeState::Error;
  const NodeState condition = UpdateCondition();
  if (condition == NodeState::Error) return condition;
  return condition == NodeState::Success ? NodeState::Failure : NodeState::Running;
}

void RepeatWhile::Describe(engine::TypeBuilder<RepeatWhile>& t) {
  t.TypeId("RepeatWhile").Base<AbstractConditionNode>();
}

// As in RepeatUntil, the child is updated before the first check. A condition that fails is the
// regular end and gives Success; one that is still Running counts as fulfilled.
NodeState RepeatWhile::OnUpdate() {
  if (UpdateChild() == NodeState::Error) return NodeState::Error;
  const NodeState condition = UpdateCondition();
  if (condition == NodeState::Error) return condition;
  return condition == NodeState::Failure ? NodeState::Success : NodeState::Running;
}

void StartWhen::Describe(engine::TypeBuilder<StartWhen>& t) {
  t.TypeId("StartWhen").Base<AbstractConditionNode>();
}

// The condition is asked in every update, also while the child is running. Unless it succeeds, its
// own result is returned and the child isn't updated: Running makes the node wait, and Failure
// ends it.
NodeState StartWhen::OnUpdate() {
  const NodeState condition = UpdateCondition();
  return condition == NodeState::Success ? UpdateChild() : condition;
}

void StopWhen::Describe(engine::TypeBuilder<StopWhen>& t) {
  t.TypeId("StopWhen").Base<AbstractConditionNode>();
}

// Asks the condition first, so the child isn't updated in the tick in which the condition
// succeeds. While the condition is Failure or Running, the node returns the child's result.
NodeState StopWhen::OnUpdate() {
  const NodeState condition = UpdateCondition();
  return condition == NodeState::Success || condition == NodeState::Error ? condition : UpdateChild();
}

}  // namespace core
