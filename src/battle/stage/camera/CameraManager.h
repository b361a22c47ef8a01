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

// The cameras of a scene: the main camera for the world, the user interface's camera, which can be drawn over it, and
// the global map's camera. Each may be missing.
class ICameraManager {
 public:
  virtual ~ICameraManager() = default;

  virtual engine::Camera* MainCamera() const = 0;
  // `characterCamera` is the rig of virtual cameras that follows the player's character.
  virtual void SetCharacterCamera(engine::SceneObject* characterCamera) = 0;
  // The distance up to which the main camera shows anything. Fog shortens it.
  virtual void SetMaxDrawDistance(float maxDrawDistance) = 0;

  virtual void RegisterUiCamera(engine::Camera& camera) = 0;
  virtual void CleanupUiCamera() = 0;
  // With true, the user interface is drawn over the world; else it covers the world. Throws without both cameras.
  virtual void EnableUiCameraStack(bool enable) = 0;
  virtual void SetUiCameraShowingFullScreenUi(bool uiCameraShowingFullscreenUi) = 0;

  virtual void SetGlobalMapCamera(engine::Camera& camera) = 0;
  virtual void SetGlobalMapActive(bool isActive) = 0;
};

class CameraManager final : public ICameraManager, public core::ISparseTickable {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Uses the current main camera of the scene.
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

// Does nothing: for clients that draw nothing.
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
