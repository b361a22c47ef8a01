#pragma once

#include <vector>

#include "battle/rules/locomotion/CharacterMovement.h"
#include "engine/entity/SystemGroup.h"
#include "engine/physics/CharacterStep.h"
#include "net/time/GameTime.h"

// Move characters in each tick: the control's input decides phase and pose, these the velocity, and the velocity the
// new position. The systems run in the order of this file.
namespace battle {

struct LadderLocomotionData;

class MovementSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(MovementSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Calls its virtual functions for each character that this tick simulates, while the world has a time and a history.
class MovementSystem : public engine::System {
 public:
  ENGINE_TYPE(MovementSystem)

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  virtual void Move(engine::Entity character, const net::GameTime& time) = 0;

  // The collision world as it was at the beginning of the tick.
  const engine::CollisionWorld& Collisions(const net::GameTime& time) const;

 private:
  engine::EntityQuery _characters;
};

// Decides whether the character stands, jumps, falls, lands or climbs, and its pose.
class LocomotionStateResolveSystem final : public MovementSystem {
 public:
  ENGINE_TYPE(LocomotionStateResolveSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void Move(engine::Entity character, const net::GameTime& time) override;
};

// Calculates the velocity that the character wants.
class LocomotionUpdateSystem final : public MovementSystem {
 public:
  ENGINE_TYPE(LocomotionUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void Move(engine::Entity character, const net::GameTime& time) override;
  engine::Vec3 ClimbLadder(engine::Entity character, const net::GameTime& time, float climbSpeed);
};

// Moves the character, along the obstacles in its way.
class MovementCollisionsResolveSystem final : public MovementSystem {
 public:
  ENGINE_TYPE(MovementCollisionsResolveSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
  void Move(engine::Entity character, const net::GameTime& time) override;
  MoveResult Resolve(engine::Entity character, const net::GameTime& time);

  std::vector<engine::CharacterImpulse> _impulses;  // on the bodies that characters have run into
};

// Checks whether the character has left the ground, or landed on it.
class LocomotionLateStateResolveSystem final : public MovementSystem {
 public:
  ENGINE_TYPE(LocomotionLateStateResolveSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void Move(engine::Entity character, const net::GameTime& time) override;
};

// Adjusts the capsules of characters that this world doesn't simulate to their poses.
class LocomotionInterpolatedColliderUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(LocomotionInterpolatedColliderUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
};

}  // namespace battle
