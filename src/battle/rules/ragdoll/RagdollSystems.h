#pragma once

#include "engine/entity/System.h"

namespace core {
class ConfigVarManager;
}

// Small systems around the ragdolls.
namespace battle {

// Clients: characters whose death was foreseen, but never confirmed, get up again.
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

// A bone that runs into something ends the death animation.
class CharacterRagdollCollisionSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterRagdollCollisionSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
};

// Clients: draws the bones with their velocities, and the joints, when the config variable says so.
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
