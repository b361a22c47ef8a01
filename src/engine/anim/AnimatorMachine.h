#pragma once

#include <memory>
#include <vector>

#include "engine/anim/AnimatorLayer.h"

namespace engine {

// The inner part of an animator: the parameters and layers of its controller, and the rig that they pose.
class AnimatorMachine {
 public:
  AnimatorMachine(Animator& animator, AssetRef<AnimatorController> controller);

  // Null when the controller has no parameter with that id and type.
  AnimatorParameter* Find(int32_t id, AnimatorParameter::Kind kind);
  std::vector<std::unique_ptr<AnimatorLayer>>& Layers() { return _layers; }
  AnimatorLayer* Layer(int index);
  void SetClipOverrides(OrderedMap<std::string, AssetRef<Clip>> clips);

  // Returns the movement of the animator's object.
  Pose Step(float seconds);
  void PoseObjects();
  void TellAnimated() { _rig.TellAnimated(); }
  // Resets all layers, and the objects to their initial pose.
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
