/*
 * Clears the shared fog flag just before the target camera draws and puts the saved value back
 * right after, so other cameras keep their fog. Both callbacks are registered while the component
 * is enabled.
 */
#include "battle/stage/effects/FogDisabler.h"

#include <utility>

#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void FogDisabler::Describe(engine::TypeBuilder<FogDisabler>& t) {
  t.Base<Component>();
  t.Field("_targetCamera", &FogDisabler::_targetCamera);
}

void FogDisabler::OnEnable() {
  engine::BeforeCamera().Add(this, [this](engine::Camera& camera) {
    // The exchange saves the old flag while clearing it, for the second callback to restore.
    if (&camera == _targetCamera.Get()) _hadFog = std::exchange(engine::Environment::Get().hasFog, false);
  });
  engine::AfterCamera().Add(this, [this](engine::Camera& camera) {
    if (&camera == _targetCamera.Get()) engine::Environment::Get().hasFog = _hadFog;
  });
}

void FogDisabler::OnDisable() {
  engine::BeforeCamera().Remove(this);
  engine::AfterCamera().Remove(this);
}

}  // namespace battle
