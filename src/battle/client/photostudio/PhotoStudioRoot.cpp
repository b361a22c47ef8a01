/*
 * Gives the photo studio its camera, model place and lights as scene components. Describe
 * registers the fields by name, and OnFieldsSet then searches for a camera or pin only where the
 * reference is empty, so one that was set explicitly wins. A getter returns null if its reference
 * is still empty. PhotoStudioManager dereferences the camera in its constructor, so that one has
 * to exist by then.
 */
#include "battle/client/photostudio/PhotoStudioRoot.h"

#include "battle/client/photostudio/PhotoStudioLighting.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void PhotoStudioCamera::Describe(engine::TypeBuilder<PhotoStudioCamera>& t) {
  t.Base<Component>();
  t.Field("_camera", &PhotoStudioCamera::_camera);
}
engine::Camera* PhotoStudioCamera::Camera() const {
  return _camera.Get();
}
void PhotoStudioCamera::OnFieldsSet() {
  if (!_camera) _camera = Find<engine::Camera>();
}

void PhotoStudioModelPin::Describe(engine::TypeBuilder<PhotoStudioModelPin>& t) {
  t.Base<Component>();
}

void PhotoStudioRoot::Describe(engine::TypeBuilder<PhotoStudioRoot>& t) {
  t.Base<Component>();
  t.Field("_defaultCellSize", &PhotoStudioRoot::_defaultCellSize);
  t.Field("_defaultSpacing", &PhotoStudioRoot::_defaultSpacing);
  t.Field("_renderFeatureToDisable", &PhotoStudioRoot::_renderFeatureToDisable);
  t.Field("_camera", &PhotoStudioRoot::_camera);
  t.Field("_modelPin", &PhotoStudioRoot::_modelPin);
  t.Field("_lightingRoot", &PhotoStudioRoot::_lightingRoot);
  t.Field("_lighting", &PhotoStudioRoot::_lighting);
}

void PhotoStudioRoot::OnFieldsSet() {
  // The namespace is needed because PhotoStudioCamera alone names the getter inside this class.
  if (!_camera) _camera = Object().FindBelow<battle::PhotoStudioCamera>();
  if (!_modelPin) _modelPin = Object().FindBelow<PhotoStudioModelPin>();
}

PhotoStudioLighting* PhotoStudioRoot::Lighting() const {
  return _lighting.Get();
}

void PhotoStudioRoot::OnStart() {
  engine::KeepAcrossLoads(Object());
}

engine::Transform* PhotoStudioRoot::ModelPin() const {
  const PhotoStudioModelPin* pin = _modelPin.Get();
  return pin ? &pin->GetTransform() : nullptr;
}

void PhotoStudioEditorModelRoot::Describe(engine::TypeBuilder<PhotoStudioEditorModelRoot>& t) {
  t.Base<Component>().Mark(engine::Steps::kLateUpdate);
  t.Field("_lightingRoot", &PhotoStudioEditorModelRoot::_lightingRoot);
}
void PhotoStudioEditorModelRoot::OnLateUpdate() {
  // Follows the position only. The rotation is the same default in each call, so turning this
  // object doesn't turn the lights around the model.
  if (engine::Transform* lights = _lightingRoot.Get()) lights->SetPose(GetTransform().Position(), {});
}

}  // namespace battle
