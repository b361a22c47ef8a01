#pragma once

#include <vector>

#include "battle/rules/character/CharacterMovement.h"
#include "engine/entity/SystemGroup.h"
#include "engine/physics/CharacterStep.h"
#include "net/time/GameTime.h"

// How characters get from one tick to the next: what control wants becomes a phase and a pose, these a velocity, and
// this a place. The systems run in the order in which they stand here.
namespace battle {

struct LadderLocomotionData;

class MovementSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(MovementSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Calls their members for each character that is played in this tick, while the world has a time and a past.
class MovementSystem : public engine::System {
 public:
  ENGINE_TYPE(MovementSystem)

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  virtual void Move(engine::Entity character, const net::GameTime& time) = 0;

  // As it stood when the tick began.
  const engine::CollisionWorld& Collisions(const net::GameTime& time) const;

 private:
  engine::EntityQuery _characters;
};

// Settles whether it stands, jumps, falls, lands or climbs, and its pose.
class LocomotionStateResolveSystem final : public MovementSystem {
 public:
  ENGINE_TYPE(LocomotionStateResolveSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void Move(engine::Entity character, const net::GameTime& time) override;
  bool CanStartClimbLadder(engine::Entity character, const engine::CollisionWorld& collisions) const;
};

// Works out the velocity that it wants.
class LocomotionUpdateSystem final : public MovementSystem {
 public:
  ENGINE_TYPE(LocomotionUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void Move(engine::Entity character, const net::GameTime& time) override;
  engine::Vec3 ClimbLadder(engine::Entity character, const net::GameTime& time, float climbSpeed);
};

// Takes it there, along what stands in its way.
class MovementCollisionsResolveSystem final : public MovementSystem {
 public:
  ENGINE_TYPE(MovementCollisionsResolveSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
  void Move(engine::Entity character, const net::GameTime& time) override;
  MoveResult Resolve(engine::Entity character, const net::GameTime& time);

  std::vector<engine::CharacterImpulse> _impulses;  // on what the characters have run into
};

// Sees whether it has lost the ground, or found it again.
class LocomotionLateStateResolveSystem final : public MovementSystem {
 public:
  ENGINE_TYPE(LocomotionLateStateResolveSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void Move(engine::Entity character, const net::GameTime& time) override;
};

// Fits the capsules of characters that aren't played here to their poses.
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
