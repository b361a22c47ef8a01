#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/entity/Entity.h"
#include "engine/render/Renderer.h"
#include "engine/render/VirtualCamera.h"

namespace engine {
class Animator;
class AudioListener;
class Camera;
}  // namespace engine

namespace battle {

class CharacterCameraController;

// On the entity of the rig of cameras: leads to its controller.
struct CharacterCameraTag {
  engine::Ref<CharacterCameraController> Controller;
};

// On the entity of the rig of cameras: its cameras that are only used in some situations.
struct CharacterCameraCollection {
  engine::Entity ThirdPersonAimDownSightCamera;
  engine::Entity ThirdPersonCrouchAimDownSightCamera;
  engine::Entity AimDownSightCamera;
  engine::Entity FirstPersonCamera;
};

// The rig of virtual cameras that shows the player's own character. After SetTarget, also set the CameraTarget of its
// cameras. Before that the rig is inactive, and the scene's camera doesn't move.
class CharacterCameraController final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterCameraController)
  using DataProvider = std::function<bool()>;

  void SetTarget(engine::Transform& target);
  // Called in every frame. From the player's death on, the camera circles around the dead body.
  void SetIsPlayerDeadDataProvider(DataProvider isPlayerDead) { _isPlayerDeadDataProvider = std::move(isPlayerDead); }
  // Sets how the scene's camera blends between the virtual cameras.
  void InjectBlends() const;
  // Places the audio listener: at the character with `enable`, else at the main camera.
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
    std::string LookAtName;  // the name of an object of the character; empty: the character itself
  };

  // A renderer of the character, such as a muzzle flash, that at most casts its shadow now.
  struct HiddenRenderer {
    engine::Ref<engine::Renderer> Renderer;
    engine::ShadowMode Shadows;  // before
  };

  engine::AssetRef<engine::CameraBlends> _blenderSettings;
  std::vector<VirtualCameraSettings> _cameras;  // cameras that the scene moves
  engine::Ref<engine::VirtualCamera> _thirdPersonAimDownSightCamera;
  engine::Ref<engine::VirtualCamera> _thirdPersonCrouchAimDownSightCamera;
  engine::Ref<engine::VirtualCamera> _aimDownSightCamera;
  engine::Ref<engine::VirtualCamera> _firstPersonCamera;
  float _deathCameraDuration = 4;
  engine::Ref<engine::VirtualCamera> _deathCamera;
  engine::Ref<engine::DollyCart> _deathDollyCart;
  engine::Ref<engine::AudioListener> _audioListener;

  // Whether the player looks with the character's eyes, or walls push the camera so close to the head, or behind it
  // while the player aims, that the head would hide his target.
  bool IsHeadInTheWay() const;

  DataProvider _isPlayerDeadDataProvider;
  engine::Ref<engine::Animator> _targetAnimator;
  engine::Ref<engine::SceneObject> _targetHead;
  std::vector<HiddenRenderer> _hidden;
};

}  // namespace battle
