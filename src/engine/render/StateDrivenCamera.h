#pragma once

#include <string>
#include <vector>

#include "engine/render/VirtualCamera.h"

namespace engine {

class Animator;

// Which virtual camera belongs to a state of an animator.
struct StateCamera {
  ENGINE_RECORD(StateCamera)
  std::string state;
  Ref<VirtualCamera> camera;
};

// Shows one of the virtual cameras below it, by the state of an animator's first layer; the first one for states that
// the list doesn't have.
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
