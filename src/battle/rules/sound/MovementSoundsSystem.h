#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

class ISoundSystem;

// Lets the figures of characters make sounds when they move: for players, and on servers for bots, which hear them.
class MovementSoundsSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(MovementSoundsSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  struct HasSoundPlayerTag {};

  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newFigures;
  ISoundSystem* _soundSystem = nullptr;
};

}  // namespace battle
