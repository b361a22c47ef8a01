/*
 * Runs one layer of an animator through its states and hands the resulting clips to a rig. Step
 * cuts the given time into pieces at the moments where a transition can begin or end. Move
 * advances a visited state by such a piece, collects root motion, fires clip events and tells the
 * behaviours. PoseOn blends from the times and weights that Step has left behind, so it comes
 * after Step. Callbacks may reset the layer in the middle of a step, which Step notices by the
 * counter `_resets`.
 */
#include "engine/anim/AnimatorLayer.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Animator.h"
#include "engine/anim/CallByName.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/scene/ComponentLife.h"
#include "engine/types/ValueKind.h"

namespace engine {

namespace {

constexpr int kMostChanges = 64;     // per step: states that lead into each other at once would never end
constexpr double kSmallTime = 1e-5;  // fraction of a clip: rounding must not make a step miss an exit time

using Test = AnimatorController::Condition::Test;

// On and Off ignore the limit. Flags and whole numbers fit into a double without rounding, so
// Equal can compare them exactly.
bool Passes(Test test, double value, double limit) {
  switch (test) {
    case Test::On:
      return value != 0;
    case Test::Off:
      return value == 0;
    case Test::Less:
      return value < limit;
    case Test::Greater:
      return value > limit;
    case Test::AtMost:
      return value <= limit;
    case Test::AtLeast:
      return value >= limit;
    case Test::Equal:
      return value == limit;
    case Test::NotEqual:
      return value != limit;
  }
  return false;
}

// Looks up the planned clip's own name, and only once: an override isn't overridden again. The
// result refers to `clip` or into `overrides`, so it is valid only as long as they are.
const AssetRef<Clip>& Replaced(const AssetRef<Clip>& clip, const OrderedMap<std::string, AssetRef<Clip>>& overrides) {
  const AssetRef<Clip>* found = clip ? overrides.Find(clip->Name()) : nullptr;
  return found ? *found : clip;
}

}  // namespace

// Keeps references to the plan and the parameters, and pointers to the planned states, so all of
// these must outlive the layer. The clips of the states stay empty until Bind.
AnimatorLayer::AnimatorLayer(Animator& animator, const AnimatorController::Layer& plan, int index,
                             std::vector<AnimatorParameter>& parameters)
    : weight(plan.weight), _animator(animator), _plan(plan), _index(index), _parameters(parameters) {
  for (const AnimatorController::State& state : plan.states) {
    State& own = _states.emplace_back();
    own.plan = &state;
    own.weights.resize(state.clips.size());
    for (const auto& behaviour : state.behaviours) own.behaviours.push_back(DeepCopy(*behaviour));
  }
}

std::vector<AssetRef<Clip>> AnimatorLayer::Clips(const OrderedMap<std::string, AssetRef<Clip>>& overrides) const {
  std::vector<AssetRef<Clip>> clips;
  for (const AnimatorController::State& state : _plan.states)
    for (const auto& part : state.clips) clips.push_back(Replaced(part.clip, overrides));
  return clips;
}

void AnimatorLayer::Bind(const Rig& rig, const OrderedMap<std::string, AssetRef<Clip>>& overrides) {
  for (State& state : _states) {
    state.clips.clear();
    // Each part gets an entry, because the clips share their indices with the weights.
    for (const auto& part : state.plan->clips) state.clips.push_back(rig.Find(Replaced(part.clip, overrides).Get()));
  }
  _mask = rig.MaskOf(_plan.mask);
}

// --- States

AnimatorStateInfo AnimatorLayer::InfoOf(const Visit& visit) const {
  if (visit.state < 0) return {};
  const AnimatorController::State& state = _plan.states[static_cast<size_t>(visit.state)];
  return {state.path, state.tag, visit.time};
}

float AnimatorLayer::Value(int parameter, float otherwise) const {
  return parameter < 0 ? otherwise : static_cast<float>(_parameters[static_cast<size_t>(parameter)].value);
}

StateBehaviour* AnimatorLayer::FindBehaviour(const TypeInfo& type) const {
  for (const State& state : _states)
    for (const auto& behaviour : state.behaviours)
      if (behaviour->GetType().IsA(type)) return behaviour.get();
  return nullptr;
}

template <class F>
void AnimatorLayer::Tell(const Visit& visit, const char* callback, F call) {
  if (visit.state < 0) return;  // an earlier callback has reset the layer
  // Taken once, so that all behaviours hear the same state and time even if one of them changes
  // the visit.
  const AnimatorStateInfo info = InfoOf(visit);
  for (const auto& behaviour : _states[static_cast<size_t>(visit.state)].behaviours)
    ComponentLife::Call(_animator, callback, [&] { call(*behaviour, info); });
}

void AnimatorLayer::Enter(const Visit& visit) {
  Tell(visit, "OnStateEnter", [&](auto& each, const auto& info) { each.OnStateEnter(_animator, info, _index); });
}
void AnimatorLayer::Exit(const Visit& visit) {
  Tell(visit, "OnStateExit", [&](auto& each, const auto& info) { each.OnStateExit(_animator, info, _index); });
}

void AnimatorLayer::Reset() {
  ++_resets;
  // Clears both visits before the callbacks run, so a callback that resets the layer again finds
  // nothing left to exit.
  const Visit current = std::exchange(_current, {}), next = std::exchange(_next, {});
  // In a transition from a state to itself, the first visit was already left when the transition
  // began.
  if (current.state >= 0 && current.state != next.state) Exit(current);
  if (next.state >= 0) Exit(next);
}

// --- Transitions

bool AnimatorLayer::CanBegin(const AnimatorController::Transition& transition) const {
  // A transition from any state doesn't lead into the current one, or it would restart that state
  // for as long as its conditions hold. A transition that names the same state on both sides may
  // restart it.
  if (transition.from < 0 ? transition.to == _current.state : transition.from != _current.state) return false;
  return std::ranges::all_of(transition.conditions, [&](const AnimatorController::Condition& condition) {
    return Passes(condition.test, _parameters[static_cast<size_t>(condition.parameter)].value, condition.value);
  });
}

// The first transition in the plan's order that passes wins. Step calls this only while nothing
// blends, so a running transition isn't interrupted. Times keep counting past 1: a looping state
// whose conditions become true at 1.3 rounds still leaves through an exit time of 1.
void AnimatorLayer::TryTransitions() {
  for (const AnimatorController::Transition& transition : _plan.transitions) {
    if (!CanBegin(transition)) continue;
    if (transition.exitTime && _current.time < *transition.exitTime - kSmallTime) continue;
    for (const AnimatorController::Condition& condition : transition.conditions) {
      AnimatorParameter& used = _parameters[static_cast<size_t>(condition.parameter)];
      // Uses up only the triggers of the transition that begins. This happens before the
      // callbacks, so a trigger that OnStateEnter sets stays set for a later transition.
      if (used.kind == AnimatorParameter::Kind::Trigger) used.value = 0;
    }
    _blendTime = 0;
    _blendDuration = transition.duration;
    _next = {transition.to};
    // Leaves a state before entering it again, or its behaviours would undo what they have just set up.
    if (transition.to == _current.state) Exit(_current);
    return Enter(_next);
  }
}

void AnimatorLayer::EndTransition() {
  // The next visit becomes the current one and keeps the time it has already played. This comes
  // before Exit, so the callbacks already see the new state as current.
  const Visit left = std::exchange(_current, std::exchange(_next, {}));
  if (left.state != _current.state) Exit(left);
}

// Needs a current state. Ignores transitions without an exit time, as TryTransitions has already
// begun them if their conditions hold. Example: at 0.5 rounds, with an exit time of 1 and a clip
// of 2 seconds at speed 1, the state makes 0.5 rounds per second, so the change is 1 second away.
// Infinite if nothing is to come.
float AnimatorLayer::UntilNextChange() {
  if (IsBlending()) return _blendDuration - _blendTime;
  const double speed = Speed(_states[static_cast<size_t>(_current.state)]);
  float nearest = INFINITY;
  for (const AnimatorController::Transition& transition : _plan.transitions)
    if (transition.exitTime && speed > 0 && CanBegin(transition))
      nearest = std::min(nearest, static_cast<float>((*transition.exitTime - _current.time) / speed));
  return std::max(nearest, 0.0f);
}

// --- Time

void AnimatorLayer::Step(float seconds, Pose& rootMotion) {
  if (_plan.states.empty()) return;
  const uint32_t resets = _resets;
  if (_current.state < 0) {
    _current = {_plan.start};
    Enter(_current);
  }
  for (int changes = 0; resets == _resets; ++changes) {
    if (!IsBlending() && changes < kMostChanges) TryTransitions();
    // After a reset no state is current, and UntilNextChange would use -1 as an index.
    if (resets != _resets) return;
    // Beyond the limit, one piece takes all the remaining time, which ends the loop.
    const float part = changes < kMostChanges ? std::min(seconds, UntilNextChange()) : seconds;
    seconds -= part;
    _blendTime += part;
    const float nextShare = !IsBlending() ? 0 : _blendDuration > 0 ? _blendTime / _blendDuration : 1;
    Move(_current, part, 1 - nextShare, rootMotion);
    if (IsBlending() && resets == _resets) Move(_next, part, nextShare, rootMotion);
    if (IsBlending() && resets == _resets && _blendTime >= _blendDuration) EndTransition();
    if (seconds <= 0) return;
  }
}

// Computes each clip's share in a blend: the less, the farther the parameters are on the way from its position to
// another clip's. With one parameter, the two neighbours share linearly.
void AnimatorLayer::Weigh(State& state) const {
  const auto& clips = state.plan->clips;
  if (clips.size() == 1) {
    state.weights[0] = 1;
    return;
  }
  const Vec2 at = {Value(state.plan->blendX, 0), Value(state.plan->blendY, 0)};
  float sum = 0;
  for (size_t i = 0; i < clips.size(); ++i) {
    // Example: clips at 0 and 1, the parameter at 0.25. The first gets 1 - 0.25 = 0.75, the second
    // 1 - 0.75 = 0.25. With the parameter at 2, the first falls to -1 and is cut to 0, while the
    // second stays at 1.
    float weight = 1;
    for (size_t k = 0; k < clips.size(); ++k) {
      const Vec2 way = clips[k].position - clips[i].position;
      const float squared = LengthSquared(way);
      // Clips at the same position don't limit each other; their distance of 0 can't be a divisor.
      if (squared > 0) weight = std::min(weight, 1 - Dot(at - clips[i].position, way) / squared);
    }
    state.weights[i] = std::max(weight, 0.0f);
    sum += state.weights[i];
  }
  for (float& weight : state.weights) weight = sum > 0 ? weight / sum : 1 / static_cast<float>(clips.size());
}

// Refreshes the weights first; Move and PoseOn read them afterwards. Example: 0.25 of a 2 second
// clip and 0.75 of a 1 second clip last 1.25 seconds, which makes 0.8 rounds per second at speed
// 1. Blended clips share this time in rounds, so they stay in step despite different lengths.
double AnimatorLayer::Speed(State& state) const {
  Weigh(state);
  double length = 0;
  for (size_t i = 0; i < state.clips.size(); ++i)
    if (state.clips[i]) length += double{state.weights[i]} * state.clips[i]->clip->Length();
  // A state without clip lasts a second.
  return double{state.plan->speed} * Value(state.plan->speedBy, 1) / (length > 0 ? length : 1);
}

void AnimatorLayer::Move(Visit& visit, float seconds, float share, Pose& rootMotion) {
  State& state = _states[static_cast<size_t>(visit.state)];
  const double from = visit.time;
  visit.time = from + seconds * Speed(state);
  const double to = visit.time;

  const Visit now = visit;  // callbacks may change the visit
  const Rig::BoundClip* heaviest = nullptr;
  float most = 0;
  for (size_t i = 0; i < state.clips.size(); ++i) {
    const Rig::BoundClip* bound = state.clips[i];
    if (!bound || state.weights[i] <= 0) continue;
    if (state.weights[i] > most) heaviest = bound;
    most = std::max(most, state.weights[i]);
    if (!bound->root || _plan.isAdditive) continue;
    const double length = bound->clip->Length();
    const Pose moved = RootMotion(*bound->clip, *bound->root, from * length, to * length);
    // Example: a clip that moves by 2 units, with weight 0.5 in a state with share 0.5, adds 0.5
    // units if the layer's weight is 1.
    const float part = share * state.weights[i] * weight;
    rootMotion = rootMotion * Pose{moved.position * part, Slerp(Quat(), moved.rotation, part)};
  }
  // Fires the events of the heaviest clip only: two blended runs would sound each footstep twice.
  if (heaviest && to > from) {
    const Clip& clip = *heaviest->clip;
    // ForEvents leaves out its start time, so -1 lets events at time 0 fire. Without the check for
    // `to > from`, a piece of 0 seconds at the start would fire them, and the next piece would
    // fire them again.
    clip.ForEvents(from <= 0 ? -1 : from * clip.Length(), to * clip.Length(),
                   [&](const ClipEvent& event) { FireEvent(_animator.Object(), clip, event); });
  }
  Tell(now, "OnStateUpdate",
       [&](auto& each, const auto& info) { each.OnStateUpdate(_animator, info, _index, seconds); });
}

// --- Posing

void AnimatorLayer::PoseOn(Rig& rig) const {
  // A layer without weight only stops posing: Step still runs its states, callbacks and events.
  if (weight <= 0 || _current.state < 0) return;
  const float nextShare = !IsBlending() ? 0 : _blendDuration > 0 ? _blendTime / _blendDuration : 1;
  const auto add = [&](const Visit& visit, float share) {
    const State& state = _states[static_cast<size_t>(visit.state)];
    for (size_t i = 0; i < state.clips.size(); ++i) {
      const Rig::BoundClip* bound = state.clips[i];
      if (!bound) continue;
      // The visit's time isn't wrapped: 2.25 rounds of a looping 2 second clip are 4.5 seconds,
      // which is 0.5 seconds into the clip.
      const float time = bound->clip->TimeWithin(visit.time * bound->clip->Length());
      rig.Add(*bound, time, state.weights[i] * share, _plan.isAdditive);
    }
  };
  add(_current, 1 - nextShare);
  if (IsBlending()) add(_next, nextShare);
  rig.EndLayer(weight, _mask, _plan.isAdditive);
}

}  // namespace engine
