#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/data/GameplayConstantsData.h"

namespace battle {

// Tells the cameras where their character looks, and chooses the camera for the character's situation.
class CharacterCameraSyncSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterCameraSyncSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void SwitchAimingCamera(engine::Entity camera, bool isOn) const;

  engine::EntityQuery _cameras;
  engine::EntityQuery _rigs;
  const items::CameraSettingsData* _settings = nullptr;
};

}  // namespace battle
