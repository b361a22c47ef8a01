/*
 * Drives a state machine for one object: a step runs the machine, poses objects, bends limbs
 * towards goals and applies root motion, in that order. Frames enter through Advance, which
 * decides by culling mode and visibility how much of the step is needed, while Evaluate runs a
 * whole step on request. The machine is made at the first need, so its state is reached through
 * Machine, which gives null without a controller. Callbacks run in the middle of a step, so the
 * loops around them read their lists anew, and _isStepping bars a nested Evaluate.
 */
#include "engine/anim/Animator.h"

#include <algorithm>

#include "engine/anim/AnimatorMachine.h"
#include "engine/anim/Limb.h"
#include "engine/base/Error.h"
#include "engine/math/Rotation.h"
#include "engine/scene/ComponentLife.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

using Kind = AnimatorParameter::Kind;

constexpr std::array kLimbs = {"Foot_L", "Foot_R", "Hand_L", "Hand_R"};  // indexed by IkGoal

struct Sight {
  bool isThere = false;
  bool isSeen = false;
};
// Searches depth-first and stops at the first visible part. A part that answers for all below ends
// the search of its branch even when it is invisible; the caller then goes on with the next
// sibling. isThere tells "nothing is visible" from "there is nothing to see".
void Look(const SceneObject& object, Sight& sight) {
  for (const auto& component : object.Components()) {
    const auto* part = As<ISeen>(component.get());
    if (!part) continue;
    sight.isThere = true;
    sight.isSeen = part->IsVisible();
    if (sight.isSeen || part->IsForAllBelow()) return;
  }
  for (size_t i = 0; i < object.ChildCount() && !sight.isSeen; ++i) Look(object.Child(i), sight);
}

}  // namespace

void Describe(TypeBuilder<AnimatorCulling>& t) {
  t.Value("AlwaysAnimate", AnimatorCulling::AlwaysAnimate);
  t.Value("CullUpdateTransforms", AnimatorCulling::CullUpdateTransforms);
  t.Value("CullCompletely", AnimatorCulling::CullCompletely);
}
void Describe(TypeBuilder<IkGoal>& t) {
  t.Value("LeftFoot", IkGoal::LeftFoot).Value("RightFoot", IkGoal::RightFoot);
  t.Value("LeftHand", IkGoal::LeftHand).Value("RightHand", IkGoal::RightHand);
}
void Animator::Describe(TypeBuilder<Animator>& t) {
  t.Base<AnimatedComponent>();
  t.Field("controller", &Animator::_controller);
  t.Field("cullingMode", &Animator::_cullingMode);
}

Animator::Animator() = default;
Animator::~Animator() = default;

AnimatorMachine* Animator::Machine() const {
  // Const getters may be the first to need the machine, hence the mutable member and the
  // const_cast.
  if (!_machine && _controller) _machine = std::make_shared<AnimatorMachine>(const_cast<Animator&>(*this), _controller);
  return _machine.get();
}

void Animator::SetController(AssetRef<AnimatorController> controller) {
  if (controller == _controller) return;
  // Resetting comes before the machine is dropped, as the objects would otherwise stay in the old
  // controller's last pose. The next call of Machine makes the new one.
  if (_machine) _machine->Reset();
  _machine.reset();
  _controller = std::move(controller);
}

// --- Parameters

void Animator::Set(int32_t id, Kind kind, double value) {
  // One double carries all kinds: every float and int32_t fits exactly, and flags and triggers are
  // 0 or 1.
  AnimatorMachine* machine = Machine();
  if (AnimatorParameter* parameter = machine ? machine->Find(id, kind) : nullptr) parameter->value = value;
}
double Animator::Get(int32_t id, Kind kind) const {
  AnimatorMachine* machine = Machine();
  const AnimatorParameter* parameter = machine ? machine->Find(id, kind) : nullptr;
  return parameter ? parameter->value : 0;
}

void Animator::SetFloat(int32_t id, float value) {
  Set(id, Kind::Float, value);
}
void Animator::SetInt(int32_t id, int32_t value) {
  Set(id, Kind::Int, value);
}
void Animator::SetBool(int32_t id, bool value) {
  Set(id, Kind::Bool, value);
}
void Animator::SetTrigger(int32_t id) {
  Set(id, Kind::Trigger, 1);
}
void Animator::ResetTrigger(int32_t id) {
  Set(id, Kind::Trigger, 0);
}
float Animator::GetFloat(int32_t id) const {
  return static_cast<float>(Get(id, Kind::Float));
}
int32_t Animator::GetInt(int32_t id) const {
  return static_cast<int32_t>(Get(id, Kind::Int));
}
bool Animator::GetBool(int32_t id) const {
  return Get(id, Kind::Bool) != 0;
}

// --- Layers

int Animator::LayerCount() const {
  return _controller ? static_cast<int>(_controller->Layers().size()) : 0;
}

int Animator::LayerIndex(std::string_view name) const {
  for (int i = 0; i < LayerCount(); ++i)
    if (_controller->Layers()[static_cast<size_t>(i)].name == name) return i;
  return -1;
}

float Animator::LayerWeight(int layer) const {
  const AnimatorLayer* found = Machine() ? _machine->Layer(layer) : nullptr;
  return found ? found->weight : 0;
}

void Animator::SetLayerWeight(int layer, float weight) {
  if (AnimatorLayer* found = Machine() ? _machine->Layer(layer) : nullptr)
    found->weight = std::clamp(weight, 0.0f, 1.0f);
}

float Animator::TransitionDuration(int layer) const {
  const AnimatorLayer* found = Machine() ? _machine->Layer(layer) : nullptr;
  return found ? found->TransitionDuration() : 0;
}

AnimatorStateInfo Animator::CurrentState(int layer) const {
  const AnimatorLayer* found = Machine() ? _machine->Layer(layer) : nullptr;
  return found ? found->Current() : AnimatorStateInfo();
}

void* Animator::FindBehaviour(const TypeInfo& type) const {
  if (!Machine()) return nullptr;
  // GetBehaviour casts the returned void pointer straight to T, so it must already point at the T
  // part of the behaviour. Cast gets there from the start of the complete object.
  for (const auto& layer : _machine->Layers())
    if (StateBehaviour* found = layer->FindBehaviour(type))
      return found->GetType().Cast(dynamic_cast<void*>(found), type);
  return nullptr;
}

void Animator::SetClipOverrides(OrderedMap<std::string, AssetRef<Clip>> clips) {
  if (Machine()) _machine->SetClipOverrides(std::move(clips));
}

// --- Steps

void Animator::OnDisable() {
  AnimatedComponent::OnDisable();
  // Disabling just the component keeps the states and the pose, so it can continue from there;
  // only an inactive object starts over.
  if (!Object().IsActiveInHierarchy()) Rebind();
}

void Animator::Rebind() {
  if (_machine) _machine->Reset();
}

void Animator::Evaluate(float seconds) {
  if (_isStepping) throw InvalidOperation("an animator can't be evaluated by its own callbacks");
  Step(seconds, true, true);
}

void Animator::Advance(float seconds) {
  const bool isAlways = _cullingMode == AnimatorCulling::AlwaysAnimate;
  // An AlwaysAnimate animator without an "ik" layer counts as seen, which saves the search through
  // its objects.
  const bool isSeen = (isAlways && !HasIk()) || IsSeen();
  // While invisible, AlwaysAnimate with "ik" poses but leaves goals out, CullUpdateTransforms
  // steps without posing, and CullCompletely doesn't step, so its states stand still.
  if (isAlways || isSeen || _cullingMode != AnimatorCulling::CullCompletely) Step(seconds, isAlways || isSeen, isSeen);
}

bool Animator::HasIk() const {
  return _controller && std::ranges::any_of(_controller->Layers(), &AnimatorController::Layer::hasIk);
}

bool Animator::IsSeen() const {
  if (Object().IsHeadless()) return true;
  Sight sight;
  Look(Object(), sight);
  // An object with no part that could be seen counts as seen; otherwise culling would stop it for
  // good.
  return sight.isSeen || !sight.isThere;
}

void Animator::Step(float seconds, bool poses, bool reaches) {
  if (!Machine()) return;
  // Keeps the machine alive: callbacks may exchange the controller.
  const std::shared_ptr<AnimatorMachine> machine = _machine;
  _isStepping = true;
  const ScopeGuard end([this] { _isStepping = false; });
  _rootMotion = machine->Step(seconds);
  // A callback has exchanged the controller and the old machine has been reset; posing it now
  // would move its objects again.
  if (machine != _machine) return;
  if (poses) {
    machine->PoseObjects();
    if (reaches) ReachGoals();
  }
  // Runs even when posing was left out, so root motion still carries an unseen object along.
  MoveObject();
  if (poses) machine->TellAnimated();
}

void Animator::ReachGoals() {
  for (int i = 0; i < LayerCount(); ++i) {
    if (!_controller->Layers()[static_cast<size_t>(i)].hasIk) continue;
    for (size_t k = 0; k < Object().Components().size(); ++k) {
      Component& component = *Object().Components()[k];
      ComponentLife::Call(component, "OnIkPass", [&] { component.OnIkPass(i); });
    }
  }
  // Goals are applied once, after the callbacks of all layers, so the last value set for a limb
  // wins.
  for (size_t i = 0; i < _goals.size(); ++i) {
    const LimbGoal& goal = _goals[i];
    if (goal.positionWeight <= 0 && goal.rotationWeight <= 0) continue;
    const SceneObject* tip = Object().FindChild(kLimbs[i]);
    if (!tip) continue;
    Transform& transform = tip->GetTransform();
    // The position comes first: bending the limb also turns its tip, which would spoil a rotation
    // set earlier.
    ReachWith(transform, goal.position, goal.positionWeight);
    if (goal.rotationWeight > 0)
      transform.SetRotation(Slerp(transform.Rotation(), goal.rotation, std::min(goal.rotationWeight, 1.0f)));
  }
}

void Animator::MoveObject() {
  bool isTaken = false;
  for (size_t i = 0; i < Object().Components().size(); ++i) {
    Component& component = *Object().Components()[i];
    // The |= asks every component, even after one has taken the motion.
    ComponentLife::Call(component, "OnRootMotion", [&] { isTaken |= component.OnRootMotion(); });
  }
  if (isTaken || _rootMotion == Pose()) return;
  Transform& transform = GetTransform();
  // The motion is multiplied on the right because it is in the object's own space: at (5, 0, 0),
  // turned 180 degrees about Y, a step of (0, 0, 1) leads to (5, 0, -1).
  const Pose moved = Pose{transform.LocalPosition(), transform.LocalRotation()} * _rootMotion;
  transform.SetLocalPose(moved.position, moved.rotation);
}

}  // namespace engine
