#pragma once

#include "engine/entity/System.h"

namespace core {
class ConfigVarManager;
}

// Small systems for ragdolls.
namespace battle {

// For clients: characters whose death was predicted, but never confirmed by the server, get up again.
class CharacterRagdollRollbackSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterRagdollRollbackSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Rollback(engine::Entity character);

  engine::EntityQuery _characters;
};

// Ends the death animation when a bone runs into something.
class CharacterRagdollCollisionSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterRagdollCollisionSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
};

// For clients: draws the bones with their velocities, and the joints, when the config variable is set.
class CharacterRagdollDebugSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterRagdollDebugSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _bones, _joints;
};

}  // namespace battle
