#pragma once

#include <string>
#include <vector>

#include "engine/render/VirtualCamera.h"

namespace engine {

class Animator;

// The virtual camera for a state of an animator.
struct StateCamera {
  ENGINE_RECORD(StateCamera)
  std::string state;
  Ref<VirtualCamera> camera;
};

// Shows one of the virtual cameras below it, selected by the state of an animator's first layer. For states that aren't
// in the list, shows the first camera.
class StateDrivenCamera final : public VirtualCameraBase {
 public:
  ENGINE_TYPE(StateDrivenCamera)

  void SetAnimator(Ref<Animator> animator) { _animator = animator; }
  const VirtualCamera* Live() const override;
  bool HasChildren() const override { return true; }

 private:
  Ref<Animator> _animator;
  std::vector<StateCamera> _states;
};

}  // namespace engine
