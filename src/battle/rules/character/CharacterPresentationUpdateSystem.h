#pragma once

#include "engine/entity/System.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// Tells the animators of other players' figures how much work to skip while the figure is out of sight.
class CharacterPresentationUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterPresentationUpdateSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _otherCharacters;
};

}  // namespace battle
