/*
 * Selects a virtual camera by comparing the hash of each listed state name with the animator's
 * current state.
 */
#include "engine/render/StateDrivenCamera.h"

#include "engine/anim/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void StateCamera::Describe(TypeBuilder<StateCamera>& t) {
  t.Field("state", &StateCamera::state);
  t.Field("camera", &StateCamera::camera);
}

void StateDrivenCamera::Describe(TypeBuilder<StateDrivenCamera>& t) {
  t.Base<VirtualCameraBase>();
  t.Field("animator", &StateDrivenCamera::_animator);
  t.Field("states", &StateDrivenCamera::_states);
}

const VirtualCamera* StateDrivenCamera::Live() const {
  const Animator* animator = _animator.Get();
  // Without an animator or a layer, 0 stands for the state, which normally leads to the fallback
  // below.
  const int32_t state = animator && animator->LayerCount() > 0 ? animator->CurrentState(0).path : 0;
  for (const StateCamera& each : _states)
    if (each.camera && AnimHash(each.state) == state) return each.camera.Get();
  // The search below this object happens only for an empty list. Otherwise the result is the first
  // entry's camera, which can be null.
  return _states.empty() ? Object().FindBelow<VirtualCamera>(Search::Active) : _states[0].camera.Get();
}

}  // namespace engine
