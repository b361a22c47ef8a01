/*
 * Runs several children under one node: in order, all at once, or one drawn at random. OnStart
 * resets the children and the node's own progress, and OnUpdate goes on from that progress, so a
 * child that is still running is continued in the next update. A null child gives Error.
 */
#include "core/scripting/Composites.h"

#include <utility>

#include "engine/types/TypeBuilder.h"

namespace core {

void Selector::Describe(engine::TypeBuilder<Selector>& t) {
  t.TypeId("Selector").Base<AbstractCompositeNode>();
}

void Selector::OnStart() {
  ResetChildren();
  _current = 0;
}

// `_current` stays at a running child, so earlier children aren't run again. If the children
// return Failure and Running, the first update ends at index 1 and the next one begins there.
// Without children, the node fails.
NodeState Selector::OnUpdate() {
  for (; _current < ChildCount(); ++_current) {
    AbstractNode* child = GetChildAt(_current);
    if (!child) return NodeState::Error;
    if (const NodeState result = child->Update(); result != NodeState::Failure) return result;
  }
  return NodeState::Failure;
}

void Sequencer::Describe(engine::TypeBuilder<Sequencer>& t) {
  t.TypeId("Sequencer").Base<AbstractCompositeNode>();
}

void Sequencer::OnStart() {
  ResetChildren();
  _current = 0;
}

// The counterpart of Selector: here Success moves on to the next child, and a node without
// children succeeds.
NodeState Sequencer::OnUpdate() {
  for (; _current < ChildCount(); ++_current) {
    AbstractNode* child = GetChildAt(_current);
    if (!child) return NodeState::Error;
    if (const NodeState result = child->Update(); result != NodeState::Success) return result;
  }
  return NodeState::Success;
}

void Parallel::Describe(engine::TypeBuilder<Parallel>& t) {
  t.TypeId("Parallel").Base<AbstractCompositeNode>();
  t.Field("_abortOnSuccess", &Parallel::_abortOnSuccess);
  t.Field("_abortOnFailure", &Parallel::_abortOnFailure);
}

void Parallel::OnStart() {
  ResetChildren();
  // Marks every child as unfinished. The size also fixes which children take part until the next
  // start.
  _childrenLeftToExecute.assign(static_cast<size_t>(ChildCount()), NodeState::Running);
}

// Without the abort flags, the results Success, Running and Failure give Running. The next update
// runs just the second child, and when that ends, the node succeeds despite the failure of the
// third.
NodeState Parallel::OnUpdate() {
  bool isSomeChildRunning = false;
  for (size_t i = 0; i < _childrenLeftToExecute.size(); ++i) {
    NodeState& left = _childrenLeftToExecute[i];
    if (left != NodeState::Running) continue;
    AbstractNode* child = GetChildAt(static_cast<int32_t>(i));
    const NodeState result = child ? child->Update() : NodeState::Error;
    // This check comes before the result is stored: `left` must still be Running, or
    // StopRunningChildren would pass over this child.
    if ((result == NodeState::Success && _abortOnSuccess) || (result == NodeState::Failure && _abortOnFailure)) {
      StopRunningChildren();
      return result;
    }
    left = result;
    if (result == NodeState::Error) return result;
    isSomeChildRunning |= result == NodeState::Running;
  }
  return isSomeChildRunning ? NodeState::Running : NodeState::Success;
}

// Also stops the child whose result has ended the node, so that it becomes Inactive, too.
void Parallel::StopRunningChildren() {
  for (size_t i = 0; i < _childrenLeftToExecute.size(); ++i)
    if (_childrenLeftToExecute[i] == NodeState::Running)
      if (AbstractNode* child = GetChildAt(static_cast<int32_t>(i))) child->Stop();
}

void RandomSelectorData::Describe(engine::TypeBuilder<RandomSelectorData>& t) {
  t.Field("CustomizeProbability", &RandomSelectorData::CustomizeProbability);
  t.Field("Probabilities", &RandomSelectorData::Probabilities);
}

void RandomSelector::Describe(engine::TypeBuilder<RandomSelector>& t) {
  t.TypeId("RandomSelector").Base<AbstractCompositeNode>();
  t.Field("_data", &RandomSelector::_data);
}

// The data is const and may be shared with clones, so the new weight goes into a copy and the
// clones keep theirs.
void RandomSelector::AddChild(std::unique_ptr<AbstractNode> node) {
  AbstractCompositeNode::AddChild(std::move(node));
  auto data = std::make_shared<ReadonlyData>(*_data);
  data->Probabilities.push_back(0);
  _data = std::move(data);
}

// Hands over just the shared data. The clone gets its random generator and index selector in its
// own OnInitialize.
std::unique_ptr<AbstractNode> RandomSelector::Clone() const {
  return CloneInto(std::make_unique<RandomSelector>(_data));
}

bool RandomSelector::OnInitialize() {
  _random = RandomUtils::CreateRandom();
  if (!CustomizeProbability()) return true;
  // Each child needs its weight: three children with two weights can't be initialized.
  if (Probabilities().size() != static_cast<size_t>(ChildCount())) return false;
  // Without this, initializing the node again would append the weights to the old ones.
  _indexSelector.Clear();
  _indexSelector.AddRange(Probabilities());
  return true;
}

void RandomSelector::OnStart() {
  ResetChildren();
  // Drawn here and not in OnUpdate, so that the node stays with one child while that child is
  // running.
  _current = DrawIndex();
}

// Needs the generator that OnInitialize creates. The -1 for a node without children becomes Error
// in OnUpdate.
int32_t RandomSelector::DrawIndex() {
  if (CustomizeProbability()) return _indexSelector.GetIndex(static_cast<float>(_random->NextDouble()));
  return ChildCount() > 0 ? _random->Next(ChildCount()) : -1;
}

NodeState RandomSelector::OnUpdate() {
  AbstractNode* child = _current < 0 ? nullptr : GetChildAt(_current);
  return child ? child->Update() : NodeState::Error;
}

}  // namespace core
