#pragma once

#include "engine/entity/System.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// Lets characters flinch when they are hit. The server chooses the reaction; clients start it when they hear of it, or
// when they have seen the hit themselves.
class CharacterImpactAnimationUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterImpactAnimationUpdateSystem)
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
};

}  // namespace battle
