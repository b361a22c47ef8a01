#pragma once

#include "battle/stage/animation/AnimatorParameterIds.h"
#include "engine/entity/System.h"

namespace core {
class ConfigVarManager;
}

// Obstacles in front of a character's weapon.
namespace battle {

// Sets CharacterState::FireBlocked while the muzzle is in a wall: the character then neither fires nor reloads.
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

// Enables the check for obstacles only while the figure holds the weapon ready: in states of its animator with the tag
// "EnableFireBlocking". The check begins after all transitions are over, and ends as soon as the tag is gone.
class FireBlockedActivationSystem final : public engine::System {
 public:
  ENGINE_TYPE(FireBlockedActivationSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newCharacters;
  engine::EntityQuery _characters;
  AnimatorTags _tags;
};

// The camera looks past the character's shoulder. Moves the aim to the first thing that the camera sees, so that shots
// go there, and warns the player when an obstacle close to the weapon, beside the aim, will stop the shots.
class AimCollisionControlSystem final : public engine::System {
 public:
  ENGINE_TYPE(AimCollisionControlSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  // True when there is an obstacle between the weapon and the aim.
  bool CheckForClosestCollision(engine::Entity character, uint32_t tick) const;

  engine::EntityQuery _characters;
};

}  // namespace battle
