#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/anim/AnimatorController.h"
#include "engine/anim/Rig.h"
#include "engine/base/OrderedMap.h"

namespace engine {

// One layer of a running animator: its current state, and the transition to the next one.
class AnimatorLayer {
 public:
  AnimatorLayer(Animator& animator, const AnimatorController::Layer& plan, int index,
                std::vector<AnimatorParameter>& parameters);

  const AnimatorController::Layer& Plan() const { return _plan; }
  float weight;

  // The layer's clips. `overrides` replace clips by name.
  std::vector<AssetRef<Clip>> Clips(const OrderedMap<std::string, AssetRef<Clip>>& overrides) const;
  // Call it when the rig has all clips of the layer.
  void Bind(const Rig& rig, const OrderedMap<std::string, AssetRef<Clip>>& overrides);

  // Runs through all states in that time, with their callbacks and events. Adds the object's movement to `rootMotion`.
  void Step(float seconds, Pose& rootMotion);
  void PoseOn(Rig& rig) const;
  // Leaves all states; the next step enters the start state.
  void Reset();

  float TransitionDuration() const { return IsBlending() ? _blendDuration : 0; }
  AnimatorStateInfo Current() const { return InfoOf(_current); }
  StateBehaviour* FindBehaviour(const TypeInfo& type) const;

 private:
  struct State {
    const AnimatorController::State* plan;
    std::vector<const Rig::BoundClip*> clips;  // parallel to the clips of the plan
    std::vector<float> weights;                // their sum is 1
    std::vector<std::unique_ptr<StateBehaviour>> behaviours;
  };
  struct Visit {
    int state = -1;
    double time = 0;  // in rounds of the clip
  };

  bool IsBlending() const { return _next.state >= 0; }
  AnimatorStateInfo InfoOf(const Visit& visit) const;
  float Value(int parameter, float otherwise) const;
  template <class F>
  void Tell(const Visit& visit, const char* callback, F call);
  void Enter(const Visit& visit);
  void Exit(const Visit& visit);

  bool CanBegin(const AnimatorController::Transition& transition) const;
  void TryTransitions();
  void EndTransition();
  // Seconds until a transition ends, or until a clip reaches the time at which a transition can begin.
  float UntilNextChange();
  // Calculates the weights of the state's clips from the parameters.
  void Weigh(State& state) const;
  // The state's speed in rounds of its clips per second.
  double Speed(State& state) const;
  void Move(Visit& visit, float seconds, float share, Pose& rootMotion);

  Animator& _animator;
  const AnimatorController::Layer& _plan;
  int _index;
  std::vector<AnimatorParameter>& _parameters;
  std::vector<State> _states;
  Rig::Mask _mask;
  Visit _current;
  Visit _next;
  float _blendTime = 0;
  float _blendDuration = 0;
  uint32_t _resets = 0;  // detects callbacks that reset the layer
};

}  // namespace engine
