#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/entity/Entity.h"
#include "engine/render/VirtualCamera.h"

namespace engine {
class Animator;
class AudioListener;
class Camera;
class Renderer;
}  // namespace engine

namespace battle {

class CharacterCameraController;

// On the entity of the rig: it is found by this.
struct CharacterCameraTag {
  engine::Ref<CharacterCameraController> Controller;
};

// Beside it: the entities of the cameras that only some situations call for.
struct CharacterCameraCollection {
  engine::Entity ThirdPersonAimDownSightCamera;
  engine::Entity ThirdPersonCrouchAimDownSightCamera;
};

// The rig of virtual cameras that shows the player's own character. Who has it follow one also sets the CameraTarget of
// all cameras. Until then the rig is inactive, and the scene's camera stays where it is.
class CharacterCameraController final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterCameraController)
  using DataProvider = std::function<bool()>;

  void SetTarget(engine::Transform& target);
  // Asked in every frame. From the player's death on, the camera goes around his body.
  void SetIsPlayerDeadDataProvider(DataProvider isPlayerDead) { _isPlayerDeadDataProvider = std::move(isPlayerDead); }
  // Has the scene's camera go from one to the other as the rig wants it.
  void InjectBlends() const;
  // The player hears with his character's ears, or with the main camera's.
  void EnableAudioListenerOnCharacterCamera(const engine::Camera& mainCamera, bool enable) const;
  void SetDeathCameraEnabled(bool value);
  float DeathCameraDuration() const { return _deathCameraDuration; }  // seconds

  void OnCreate() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void Convert(engine::ConvertContext& context) override;

 private:
  struct VirtualCameraSettings {
    ENGINE_RECORD(VirtualCameraSettings)
    engine::Ref<engine::VirtualCameraBase> Camera;
    std::string LookAtName;  // of an object of the character; empty: the character
  };

  engine::AssetRef<engine::CameraBlends> _blenderSettings;
  std::vector<VirtualCameraSettings> _cameras;  // that the scene moves
  engine::Ref<engine::VirtualCamera> _thirdPersonAimDownSightCamera;
  engine::Ref<engine::VirtualCamera> _thirdPersonCrouchAimDownSightCamera;
  float _deathCameraDuration = 4;
  engine::Ref<engine::VirtualCamera> _deathCamera;
  engine::Ref<engine::DollyCart> _deathDollyCart;
  engine::Ref<engine::AudioListener> _audioListener;

  // Walls push the camera so near that the character would be before all that the player aims at.
  bool IsCameraAtHead() const;

  DataProvider _isPlayerDeadDataProvider;
  engine::Ref<engine::Animator> _targetAnimator;
  engine::Ref<engine::SceneObject> _targetHead;
  std::vector<engine::Ref<engine::Renderer>> _hidden;  // of the character: only their shadows are seen
};

}  // namespace battle
