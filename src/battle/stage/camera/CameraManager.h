#pragma once

#include <optional>
#include <vector>

#include "core/time/SparseUpdateManager.h"
#include "engine/scene/Ref.h"

namespace core {
class ConfigVarManager;
}

namespace engine {
class Camera;
class SceneObject;
class VirtualCamera;
}  // namespace engine

namespace battle {

// The cameras of a scene: that of the world, that of the user interface, which can be drawn over it, and that of the
// global map. There may be none of them.
class ICameraManager {
 public:
  virtual ~ICameraManager() = default;

  virtual engine::Camera* MainCamera() const = 0;
  // The rig of virtual cameras that follows the player's character.
  virtual void SetCharacterCamera(engine::SceneObject* characterCamera) = 0;
  // How far the player sees at most. Fog shortens it.
  virtual void SetMaxDrawDistance(float maxDrawDistance) = 0;

  virtual void RegisterUiCamera(engine::Camera& camera) = 0;
  virtual void CleanupUiCamera() = 0;
  // Whether the user interface is drawn over the world; else it covers it. Throws without both cameras.
  virtual void EnableUiCameraStack(bool enable) = 0;
  virtual void SetUiCameraShowingFullScreenUi(bool uiCameraShowingFullscreenUi) = 0;

  virtual void SetGlobalMapCamera(engine::Camera& camera) = 0;
  virtual void SetGlobalMapActive(bool isActive) = 0;
};

class CameraManager final : public ICameraManager, public core::ISparseTickable {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Takes the main camera that the scene has now.
  CameraManager();

  engine::Camera* MainCamera() const override;
  void SetCharacterCamera(engine::SceneObject* characterCamera) override;
  void SetMaxDrawDistance(float maxDrawDistance) override;
  void RegisterUiCamera(engine::Camera& camera) override;
  void CleanupUiCamera() override;
  void EnableUiCameraStack(bool enable) override;
  void SetUiCameraShowingFullScreenUi(bool uiCameraShowingFullscreenUi) override;
  void SetGlobalMapCamera(engine::Camera& camera) override;
  void SetGlobalMapActive(bool isActive) override;

  int32_t GetUpdateFrequencyPerSecond() const override { return 10; }
  void SparseTick(float deltaTime) override;

 private:
  void SetCameraStackEnabled(bool enabled);
  void ApplyDrawDistance(float distance);

  engine::Ref<engine::Camera> _mainCamera;
  engine::Ref<engine::Camera> _uiCamera;
  engine::Ref<engine::Camera> _globalMapCamera;
  std::vector<engine::Ref<engine::VirtualCamera>> _characterCameras;
  std::optional<float> _maxDrawDistance;
  float _currentDrawDistance = 0;
  bool _uiCameraStackEnabled = false;
};

// Of clients that show nothing.
class NullCameraManager final : public ICameraManager {
 public:
  engine::Camera* MainCamera() const override { return nullptr; }
  void SetCharacterCamera(engine::SceneObject*) override {}
  void SetMaxDrawDistance(float) override {}
  void RegisterUiCamera(engine::Camera&) override {}
  void CleanupUiCamera() override {}
  void EnableUiCameraStack(bool) override {}
  void SetUiCameraShowingFullScreenUi(bool) override {}
  void SetGlobalMapCamera(engine::Camera&) override {}
  void SetGlobalMapActive(bool) override {}
};

}  // namespace battle
