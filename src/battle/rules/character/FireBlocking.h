#pragma once

#include "engine/entity/System.h"

namespace core {
class ConfigVarManager;
}

// What stands in the way of a character's weapon.
namespace battle {

// Nobody fires or reloads with the muzzle in a wall: sets CharacterState::FireBlocked.
class FireBlockedUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(FireBlockedUpdateSystem)

  struct Cache {
    bool IsFireBlockingActive = false;
  };

  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  bool IsBlocked(engine::Entity character) const;

  engine::EntityQuery _characters;
};

// The muzzle is only where it seems to be while the figure holds the weapon ready: the states of its animator in which
// fire may be blocked have the tag "EnableFireBlocking". Begins once all transitions are over, and ends at once.
class FireBlockedActivationSystem final : public engine::System {
 public:
  ENGINE_TYPE(FireBlockedActivationSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newCharacters;
  engine::EntityQuery _characters;
};

// The player sees past the shoulder of his character. Moves the aim to the first thing that he sees there, so that
// shots go to it, and warns him when something close to the weapon, and beside what he aims at, will catch them.
class AimCollisionControlSystem final : public engine::System {
 public:
  ENGINE_TYPE(AimCollisionControlSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  // True when there is such an obstacle.
  bool CheckForClosestCollision(engine::Entity character, uint32_t tick) const;

  engine::EntityQuery _characters;
};

}  // namespace battle
