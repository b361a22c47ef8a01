#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/data/GameplayConstantsData.h"

namespace battle {

// Tells the cameras where their character looks, and chooses the camera for the character's situation. Must run after
// CharacterFirstPersonAnimationUpdateSystem, which places the character's eyes.
class CharacterCameraSyncSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterCameraSyncSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void SwitchCameras(engine::Entity rig) const;
  void SetFieldOfView(engine::Entity camera, float fov) const;
  void UpdateSight(engine::Entity camera) const;

  engine::EntityQuery _cameras;
  engine::EntityQuery _rigs;
  engine::EntityQuery _sightCameras;
  engine::EntityQuery _firstPersonCameras;
  const items::CameraSettingsData* _settings = nullptr;
};

}  // namespace battle
