#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/anim/AnimatorController.h"
#include "engine/anim/Rig.h"
#include "engine/base/OrderedMap.h"

namespace engine {

// One layer of a running animator: which state it is in, and the way to the next.
class AnimatorLayer {
 public:
  AnimatorLayer(Animator& animator, const AnimatorController::Layer& plan, int index,
                std::vector<AnimatorParameter>& parameters);

  const AnimatorController::Layer& Plan() const { return _plan; }
  float weight;

  // With the clips that replace others of the plan, by name.
  std::vector<AssetRef<Clip>> Clips(const OrderedMap<std::string, AssetRef<Clip>>& overrides) const;
  // Once the rig has all of these.
  void Bind(const Rig& rig, const OrderedMap<std::string, AssetRef<Clip>>& overrides);

  // Runs through all states that fit into that time, with their callbacks and events. Adds up where the object goes.
  void Step(float seconds, Pose& rootMotion);
  void PoseOn(Rig& rig) const;
  // Leaves all states; the next step enters the first one.
  void Reset();

  float TransitionDuration() const { return IsBlending() ? _blendDuration : 0; }
  AnimatorStateInfo Current() const { return InfoOf(_current); }
  StateBehaviour* FindBehaviour(const TypeInfo& type) const;

 private:
  struct State {
    const AnimatorController::State* plan;
    std::vector<const Rig::BoundClip*> clips;  // beside those of the plan
    std::vector<float> weights;                // sum 1
    std::vector<std::unique_ptr<StateBehaviour>> behaviours;
  };
  struct Visit {
    int state = -1;
    double time = 0;  // rounds of its clip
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
  // Seconds until a transition ends or a clip comes so far that one can begin.
  float UntilNextChange();
  // How the parameters mix its clips.
  void Weigh(State& state) const;
  // Rounds of these a second.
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
  uint32_t _resets = 0;  // callbacks may reset the layer that calls them
};

}  // namespace engine
