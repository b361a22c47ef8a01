#pragma once

#include <memory>
#include <vector>

#include "engine/anim/AnimatorLayer.h"

namespace engine {

// What runs inside an animator: the parameters and layers of one controller, and the rig that they pose.
class AnimatorMachine {
 public:
  AnimatorMachine(Animator& animator, AssetRef<AnimatorController> controller);

  // Null when the controller has none of that id and kind.
  AnimatorParameter* Find(int32_t id, AnimatorParameter::Kind kind);
  std::vector<std::unique_ptr<AnimatorLayer>>& Layers() { return _layers; }
  AnimatorLayer* Layer(int index);
  void SetClipOverrides(OrderedMap<std::string, AssetRef<Clip>> clips);

  // Gives where the object goes.
  Pose Step(float seconds);
  void PoseObjects();
  void TellAnimated() { _rig.TellAnimated(); }
  // Back to the start, in the pose that the objects had then.
  void Reset();

 private:
  AssetRef<AnimatorController> _controller;
  std::vector<AnimatorParameter> _parameters;
  std::vector<std::unique_ptr<AnimatorLayer>> _layers;
  OrderedMap<std::string, AssetRef<Clip>> _overrides;
  Rig _rig;
  bool _isBound = false;
};

}  // namespace engine
