/*
 * Connects the layers of a controller with one set of parameter values and one rig. Step advances
 * the layers and sums up their root motion; PoseObjects then writes their blended pose, lowest
 * layer first. The layers refer to `_parameters` and to the plans in `_controller`, so neither may
 * be replaced while they exist.
 */
#include "engine/anim/AnimatorMachine.h"

#include <algorithm>

#include "engine/anim/Animator.h"

namespace engine {

AnimatorMachine::AnimatorMachine(Animator& animator, AssetRef<AnimatorController> controller)
    : _controller(std::move(controller)), _parameters(_controller->Parameters()), _rig(animator.Object(), true) {
  for (const AnimatorController::Layer& layer : _controller->Layers())
    _layers.push_back(std::make_unique<AnimatorLayer>(animator, layer, static_cast<int>(_layers.size()), _parameters));
}

AnimatorParameter* AnimatorMachine::Find(int32_t id, AnimatorParameter::Kind kind) {
  const auto found = std::ranges::find(_parameters, id, &AnimatorParameter::id);
  return found == _parameters.end() || found->kind != kind ? nullptr : &*found;
}

AnimatorLayer* AnimatorMachine::Layer(int index) {
  return index >= 0 && static_cast<size_t>(index) < _layers.size() ? _layers[static_cast<size_t>(index)].get()
                                                                   : nullptr;
}

void AnimatorMachine::SetClipOverrides(OrderedMap<std::string, AssetRef<Clip>> clips) {
  _overrides = std::move(clips);
  // The next Step binds again, so several changes in between cost only one binding.
  _isBound = false;
}

Pose AnimatorMachine::Step(float seconds) {
  if (!std::exchange(_isBound, true)) {
    // Hands over the clips of all layers before any layer looks up its own in the rig.
    for (const auto& layer : _layers) _rig.Bind(layer->Clips(_overrides));
    for (const auto& layer : _layers) layer->Bind(_rig, _overrides);
  }
  Pose rootMotion;
  for (const auto& layer : _layers) layer->Step(seconds, rootMotion);
  return rootMotion;
}

void AnimatorMachine::PoseObjects() {
  _rig.Begin(true);
  for (const auto& layer : _layers) layer->PoseOn(_rig);
  _rig.Write();
}

void AnimatorMachine::Reset() {
  for (const auto& layer : _layers) layer->Reset();
  // With no layer between Begin and Write, the initial pose is written.
  _rig.Begin(true);
  _rig.Write();
}

}  // namespace engine
