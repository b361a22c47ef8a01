/*
 * Switches between the level objects of one shelter module and runs its delayed previews.
 * UpdateModuleVisual and ShowModulePreview both end a waiting preview first, then show a level
 * through ShowVisualForLevel, at once or after the camera's blend. So the latest call decides what
 * is visible, and an older preview can't replace it later.
 */
#include "battle/rules/home/ShelterModuleVisual.h"

#include <algorithm>

#include "engine/anim/Animator.h"
#include "engine/render/VirtualCamera.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::SceneObject;

void ShelterModuleVisual::Describe(engine::TypeBuilder<ShelterModuleVisual>& t) {
  t.Base<Component>();
  t.Field("_moduleFoundationStringId", &ShelterModuleVisual::_moduleFoundationId);
  t.Field("_camera", &ShelterModuleVisual::_camera);
  t.Field("_additionalLight", &ShelterModuleVisual::_additionalLight);
  t.Field("_levelVisualGroups", &ShelterModuleVisual::_levelVisualGroups);
}

void ShelterModuleVisual::InitializeFrom(engine::CameraBrain* cameraBlender) {
  _cameraBlender = cameraBlender;
}

void ShelterModuleVisual::UpdateModuleVisual(int32_t currentLevel) {
  StopPreviewAnimationIfExist();
  ShowVisualForLevel(currentLevel, false);
}

SceneObject* ShelterModuleVisual::GetVisualForLevel(int32_t level) const {
  if (_levelVisualGroups.empty()) return nullptr;
  const auto last = static_cast<int32_t>(_levelVisualGroups.size()) - 1;
  // With three objects, level 5 gives the one at index 2, and level -1 the one at index 0.
  return _levelVisualGroups[static_cast<size_t>(std::clamp(level, 0, last))].Get();
}

void ShelterModuleVisual::ShowVisualForLevel(int32_t level, bool isPreview) const {
  SceneObject* shown = GetVisualForLevel(level);
  // The object to be shown is left out, so it isn't switched off and on again when it is visible
  // already.
  for (const auto& visual : _levelVisualGroups)
    if (SceneObject* object = visual.Get(); object && object != shown) object->SetActive(false);
  if (!shown) return;
  shown->SetActive(true);
  // Set for normal display too, because a preview may have left the flag on in the same object.
  if (auto* animator = shown->Find<engine::Animator>())
    animator->SetBool(engine::AnimHash("PreviewEnabled"), isPreview);
}

// --- Previews

void ShelterModuleVisual::ShowModulePreview(int32_t previewLevel) {
  StopPreviewAnimationIfExist();
  _previewAnimation = StartRoutine(RunPreviewAnimation(previewLevel));
}

engine::Task<> ShelterModuleVisual::RunPreviewAnimation(int32_t previewLevel) {
  if (_cameraBlender) {
    // Waits a frame before the first check, so that a blend to a camera switched on just now can
    // begin. The brain is checked again each time, as it can vanish during the wait.
    do {
      co_await engine::NextFrame();
    } while (_cameraBlender && _cameraBlender->IsBlending());
  }
  ShowVisualForLevel(previewLevel, true);
}

void ShelterModuleVisual::StopPreviewAnimationIfExist() {
  _previewAnimation.Stop();
}

void ShelterModuleVisual::SetModuleCameraEnabled(bool value) {
  if (_camera) _camera->SetActive(value);
  if (_additionalLight) _additionalLight->SetActive(value);
}

}  // namespace battle
