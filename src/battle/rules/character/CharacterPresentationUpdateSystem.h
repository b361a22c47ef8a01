#pragma once

#include "engine/entity/System.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// Shows the player's own character from outside or from inside, as its control mode wants it. Tells the animators of
// other players' figures how much work to skip while the figure is out of sight.
class CharacterPresentationUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterPresentationUpdateSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateVisualRepresentation(engine::Entity character) const;
  void DressFirstPersonVisual(engine::Entity visual) const;

  engine::EntityQuery _ownCharacters;
  engine::EntityQuery _firstPersonVisuals;
  engine::EntityQuery _otherCharacters;
};

}  // namespace battle
