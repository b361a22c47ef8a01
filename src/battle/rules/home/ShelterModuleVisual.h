#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"
#include "engine/tasks/Task.h"

namespace engine {
class CameraBrain;
}

namespace battle {

// A module of the shelter as the player sees it: one object for each level, of which one is visible.
class ShelterModuleVisual final : public engine::Component {
 public:
  ENGINE_TYPE(ShelterModuleVisual)

  const core::UniqueId& ModuleFoundationId() const { return _moduleFoundationId; }

  // Without a camera brain, previews don't wait for the camera.
  void InitializeFrom(engine::CameraBrain* cameraBlender);
  void Shutdown() { StopPreviewAnimationIfExist(); }

  // Ends the preview.
  void UpdateModuleVisual(int32_t currentLevel);
  // Shows that level as soon as the camera stands still, and plays its animation.
  void ShowModulePreview(int32_t previewLevel);
  // Null when there is none; levels without an object of their own have that of the nearest one.
  engine::SceneObject* GetVisualForLevel(int32_t level) const;

  // Switches the module's own camera and light, if it has them.
  void SetModuleCameraEnabled(bool value);

 private:
  void ShowVisualForLevel(int32_t level, bool isPreview) const;
  engine::Task<> RunPreviewAnimation(int32_t previewLevel);
  void StopPreviewAnimationIfExist();

  core::UniqueId _moduleFoundationId;
  engine::Ref<engine::SceneObject> _camera;
  engine::Ref<engine::SceneObject> _additionalLight;
  std::vector<engine::Ref<engine::SceneObject>> _levelVisualGroups;  // by level

  engine::Ref<engine::CameraBrain> _cameraBlender;
  engine::Task<> _previewAnimation;
};

}  // namespace battle
