/*
 * Points a rig of virtual cameras at one character, turns on a separate camera at his death, and
 * reduces his figure to its shadow while his head would block the view. SetTarget comes first: it
 * stores the animator and the head that the work of each frame relies on, and enables the
 * component. OnUpdate disables it again once the animator is gone. OnLateUpdate compares the head
 * with the main camera and keeps the earlier shadow modes in _hidden, so that it can restore them
 * when the view is free.
 */
#include "battle/stage/camera/CharacterCameraController.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "battle/stage/camera/CameraComponents.h"
#include "battle/stage/sound/SoundSystem.h"
#include "core/utils/CheckUtils.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioListener.h"
#include "engine/bridge/Conversion.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/StateDrivenCamera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void CharacterCameraController::VirtualCameraSettings::Describe(engine::TypeBuilder<VirtualCameraSettings>& t) {
  t.Field("Camera", &VirtualCameraSettings::Camera);
  t.Field("LookAtName", &VirtualCameraSettings::LookAtName);
}

void CharacterCameraController::Describe(engine::TypeBuilder<CharacterCameraController>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate).Mark(engine::Steps::kLateUpdate);
  t.Field("_blenderSettings", &CharacterCameraController::_blenderSettings);
  t.Field("_cameras", &CharacterCameraController::_cameras);
  t.Field("_thirdPersonAimDownSightCamera", &CharacterCameraController::_thirdPersonAimDownSightCamera);
  t.Field("_thirdPersonCrouchAimDownSightCamera", &CharacterCameraController::_thirdPersonCrouchAimDownSightCamera);
  t.Field("_aimDownSightCamera", &CharacterCameraController::_aimDownSightCamera);
  t.Field("_firstPersonCamera", &CharacterCameraController::_firstPersonCamera);
  t.Field("_deathCameraDuration", &CharacterCameraController::_deathCameraDuration);
  t.Field("_deathCamera", &CharacterCameraController::_deathCamera);
  t.Field("_deathDollyCart", &CharacterCameraController::_deathDollyCart);
  t.Field("_audioListener", &CharacterCameraController::_audioListener);
}

void CharacterCameraController::OnCreate() {
  // Only these two references are required, because the code for the death camera uses them
  // without a test. The others may be empty and are tested where they are used.
  core::CheckUtils::ReferenceExistOrThrow(_deathCamera, "_deathCamera", Object().Name());
  core::CheckUtils::ReferenceExistOrThrow(_deathDollyCart, "_deathDollyCart", Object().Name());
}

void CharacterCameraController::Convert(engine::ConvertContext& context) {
  const auto entityOf = [&](const engine::Ref<engine::VirtualCamera>& camera) {
    // A camera that isn't assigned becomes a default Entity, so its place in the collection still
    // holds a defined value.
    return camera ? context.EntityOf(&camera->Object()) : engine::Entity();
  };
  context.Add(CharacterCameraTag{this});
  context.Add(CharacterCameraCollection{entityOf(_thirdPersonAimDownSightCamera),
                                        entityOf(_thirdPersonCrouchAimDownSightCamera), entityOf(_aimDownSightCamera),
                                        entityOf(_firstPersonCamera)});
  context.Add<CameraTarget>();
}

void CharacterCameraController::SetTarget(engine::Transform& target) {
  _targetAnimator = target.Find<engine::Animator>();
  _targetHead = target.Object().FindChild("Head");
  for (const VirtualCameraSettings& settings : _cameras) {
    engine::VirtualCameraBase* camera = settings.Camera.Get();
    if (!camera) continue;
    camera->SetFollow(&target);
    // A name that isn't found gives null, and the camera then looks at nothing rather than at the
    // previous character.
    const engine::SceneObject* lookAt =
        settings.LookAtName.empty() ? &target.Object() : target.Object().FindChild(settings.LookAtName);
    camera->SetLookAt(lookAt ? &lookAt->GetTransform() : nullptr);
    if (auto* stateDriven = camera->Find<engine::StateDrivenCamera>()) stateDriven->SetAnimator(_targetAnimator);
  }
  Object().SetActive(true);
  // OnUpdate disables the component when it loses its target, so a new target has to enable it
  // again.
  SetEnabled(true);
}

void CharacterCameraController::InjectBlends() const {
  engine::CameraBrain* brain = engine::CameraBrain::Main();
  if (_blenderSettings && brain) brain->SetCustomBlends(_blenderSettings);
}

void CharacterCameraController::EnableAudioListenerOnCharacterCamera(const engine::Camera& mainCamera,
                                                                     bool enable) const {
  engine::AudioListener* listener = _audioListener.Get();
  if (!listener) return;
  auto* other = mainCamera.Find<engine::AudioListener>();
  // The two listeners always get opposite states. The main camera may have none: with enable
  // false, the sound system then receives null.
  if (other) other->SetEnabled(!enable);
  listener->SetEnabled(enable);
  SoundSystem::Instance().SetAudioListener(enable ? listener : other);
}

void CharacterCameraController::SetDeathCameraEnabled(bool value) {
  _deathDollyCart->SetPosition(0);
  _deathCamera->SetFollow(nullptr);  // its entity follows the cart, and keeps out of walls
  _deathCamera->SetEnabled(value);
}

void CharacterCameraController::OnUpdate() {
  if (!_targetAnimator) return SetEnabled(false);
  // The test of the camera comes first: while it is on, the provider isn't asked, and the cart
  // isn't put back to its start in every frame.
  if (!_deathCamera->IsEnabled() && _isPlayerDeadDataProvider && _isPlayerDeadDataProvider())
    SetDeathCameraEnabled(true);
}

bool CharacterCameraController::IsHeadInTheWay() const {
  const engine::Camera* camera = engine::Camera::Main();
  if (!_targetAnimator || !_targetHead || !camera) return false;
  const bool isAiming =
      std::ranges::any_of(std::array{_thirdPersonAimDownSightCamera, _thirdPersonCrouchAimDownSightCamera},
                          [](const auto& aim) { return aim && aim->IsEnabled(); });
  // A hidden figure stays hidden a little longer, or it would flicker.
  const float margin = _hidden.empty() ? 0 : 0.05f;
  const engine::Vec3 head = camera->Object().GetTransform().ToLocal(_targetHead->GetTransform().Position());
  // The limit is 0.7 while not aiming and 1 while aiming, each 0.05 more once something is hidden.
  // A head at 0.72 therefore doesn't hide a visible figure, but keeps a hidden one hidden.
  if (Length(head) < (isAiming ? 1 : 0.7f) + margin) return true;  // metres
  // Measures how far the head is from the camera's axis, whatever its depth. While aiming, a head
  // at (0.2, 0.1, 1.5) is farther than 1 metre away, but only about 0.22 beside the axis, so it
  // still counts as in the way.
  return isAiming && std::hypot(head.x, head.y) < 0.25f + margin;
}

void CharacterCameraController::OnLateUpdate() {
  const bool isHiding = IsHeadInTheWay();
  // Null only without an animator. IsHeadInTheWay is false in that case, so the uses of figure
  // below, which all depend on isHiding, never meet null.
  const engine::SceneObject* figure = _targetAnimator ? &_targetAnimator->Object() : nullptr;
  // Entries stay only while the figure is hidden and the renderer is still part of it. An object
  // that was detached, such as a dropped one, gets its shadow mode back here, and destroyed
  // renderers just drop out.
  std::erase_if(_hidden, [&](const HiddenRenderer& hidden) {
    if (isHiding && hidden.Renderer && hidden.Renderer->Object().IsBelow(*figure)) return false;
    if (hidden.Renderer) hidden.Renderer->SetShadows(hidden.Shadows);
    return true;
  });
  if (!isHiding) return;
  for (engine::Renderer* renderer : figure->FindAllBelow<engine::Renderer>()) {
    // Skips renderers that are hidden already and those that only cast shadows anyway. Without
    // this, a second pass would save Only as the earlier mode, and the renderer would never
    // reappear. New parts of the figure are still picked up in each frame.
    if (renderer->Shadows() == engine::ShadowMode::Only) continue;
    _hidden.push_back({renderer, renderer->Shadows()});
    renderer->SetShadows(engine::ShadowMode::Only);
  }
}

}  // namespace battle
