/*
 * Decides which of the scene's cameras draw, over which of them the user interface is stacked, and
 * how far the world is visible. The interface camera is an overlay in the stack of the main or the
 * map camera, or a base camera on its own. _uiCameraStackEnabled remembers the wanted mode between
 * calls. The draw distance goes to the main camera and the character's virtual cameras together,
 * and a tick adapts it to the fog.
 */
#include "battle/stage/camera/CameraManager.h"

#include "battle/stage/camera/RenderPipelineHelper.h"
#include "core/config/ConfigVarManager.h"
#include "engine/base/Error.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/render/VirtualCamera.h"
#include "engine/scene/Project.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"

namespace battle {

namespace {

// SparseTick reads through both pointers without a check, so RegisterConfigVars has to run before
// the first tick.
core::ConfigVar* _distanceByFogClampEnableVar;
core::ConfigVar* _distanceByFogClampMaxDistanceOffsetVar;

}  // namespace

void CameraManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_distanceByFogClampEnableVar,
                         {"graphics.camera.distance_by_fog_clamp.enable", "true",
                          "Enable system to automatically adjust camera distance based on fog clamp range"});
  vars.RegisterConfigVar(_distanceByFogClampMaxDistanceOffsetVar,
                         {"graphics.camera.distance_by_fog_clamp.max_distance_offset", "20",
                          "How much we should add to max camera distance based on fog clamp range"});
}

CameraManager::CameraManager() {
  const engine::SceneObject* object = engine::FindObjectWithTag("MainCamera");
  engine::Camera* camera = object ? object->Find<engine::Camera>() : nullptr;
  if (!camera) return;
  _mainCamera = camera;
  // The magnified pictures in scopes are drawn in passes of their own.
  const int scopePictures = engine::FindLayer("AdsSniperScope");
  // Clears one bit of the mask: for layer 5, bit 5. A negative number means that there is no such
  // layer, and must not be used as a shift.
  if (scopePictures >= 0) camera->SetCullingMask({camera->CullingMask().bits & ~(1u << scopePictures)});
  // The camera's own far distance is the limit until SetMaxDrawDistance gives another.
  _maxDrawDistance = _currentDrawDistance = camera->Far();
}

engine::Camera* CameraManager::MainCamera() const {
  return _mainCamera.Get();
}

// --- Draw distance

void CameraManager::SetCharacterCamera(engine::SceneObject* characterCamera) {
  _characterCameras.clear();
  if (!characterCamera) return;
  for (engine::VirtualCamera* camera : characterCamera->FindAllBelow<engine::VirtualCamera>())
    _characterCameras.emplace_back(camera);
}

void CameraManager::SetMaxDrawDistance(float maxDrawDistance) {
  _maxDrawDistance = maxDrawDistance;
  // Applies the full distance at once; the next tick shortens it again if the fog ends nearer.
  ApplyDrawDistance(maxDrawDistance);
}

void CameraManager::ApplyDrawDistance(float distance) {
  _currentDrawDistance = distance;
  for (const auto& camera : _characterCameras)
    if (camera) camera->SetFar(distance);
  if (_mainCamera) _mainCamera->SetFar(distance);
}

void CameraManager::SparseTick(float) {
  const engine::Environment& environment = engine::Environment::Get();
  if (!_distanceByFogClampEnableVar->BoolValue() || !environment.hasFog || !_mainCamera) return;
  // With fog that ends at 150, an offset of 20 and a maximum of 500, the target is 170; with fog
  // up to 600 it stays at 500.
  const float target = std::min(environment.fogEnd + _distanceByFogClampMaxDistanceOffsetVar->FloatValue(),
                                _maxDrawDistance.value_or(_mainCamera->Far()));
  // The tolerance saves setting all cameras again when nothing has really changed.
  if (std::abs(target - _currentDrawDistance) > 0.01f) ApplyDrawDistance(target);
}

// --- UI camera

void CameraManager::RegisterUiCamera(engine::Camera& camera) {
  _uiCamera = &camera;
}

void CameraManager::CleanupUiCamera() {
  if (_mainCamera && _uiCamera) SetCameraStackEnabled(false);  // the scene with the cameras may be gone already
  _uiCamera = nullptr;
}

void CameraManager::EnableUiCameraStack(bool enable) {
  _uiCameraStackEnabled = enable;
  SetCameraStackEnabled(enable);
}

void CameraManager::SetCameraStackEnabled(bool enabled) {
  if (!_mainCamera || !_uiCamera) throw engine::InvalidOperation("You should initialize CameraManager first");
  // Clearing first keeps the interface camera from being in the stack twice after repeated calls.
  _mainCamera->Stack().clear();
  _uiCamera->SetKind(enabled ? engine::CameraKind::Overlay : engine::CameraKind::Base);
  if (enabled) _mainCamera->Stack().push_back(_uiCamera);
}

void CameraManager::SetUiCameraShowingFullScreenUi(bool uiCameraShowingFullscreenUi) {
  if (!_mainCamera || !_uiCamera) return;
  // With stacking, full-screen UI is drawn over the world and both cameras are on. Without it, the
  // interface camera draws alone as a base camera and the main camera is switched off below.
  SetCameraStackEnabled(uiCameraShowingFullscreenUi && _uiCameraStackEnabled);
  _uiCamera->SetEnabled(uiCameraShowingFullscreenUi);
  RenderPipelineHelper::ForceNativeRenderScale(uiCameraShowingFullscreenUi);
  _mainCamera->SetEnabled(!uiCameraShowingFullscreenUi || _uiCameraStackEnabled);
}

// --- Global map camera

void CameraManager::SetGlobalMapCamera(engine::Camera& camera) {
  _globalMapCamera = &camera;
}

void CameraManager::SetGlobalMapActive(bool isActive) {
  if (!_mainCamera || !_globalMapCamera) return;
  engine::Camera& map = *_globalMapCamera;
  if (_uiCamera && _uiCameraStackEnabled) {
    // When the map opens, this takes the interface off the main camera and makes it a base camera,
    // so its kind has to be set to Overlay again after it joins the map's stack. When the map
    // closes, this puts it back over the world.
    SetCameraStackEnabled(!isActive);
    map.Stack().clear();
    if (isActive) {
      map.Stack().push_back(_uiCamera);
      _uiCamera->SetKind(engine::CameraKind::Overlay);
    }
  }
  _mainCamera->SetEnabled(!isActive);
  map.SetEnabled(isActive);
}

}  // namespace battle
