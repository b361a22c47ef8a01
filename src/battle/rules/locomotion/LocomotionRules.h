#pragma once

#include "battle/rules/state/LocomotionState.h"
#include "net/time/GameTime.h"

namespace engine {
class CollisionWorld;
}

// The rules of movement, for one character in one tick.
namespace battle::LocomotionRules {

// --- The character's actions

void UpdateImpact(LocomotionInput& input, LocomotionImpactState& impact, const net::GameTime& time);
// Of the desired actions, returns the one that the character's phase and pose allow.
LocomotionAction GetPreferredAction(LocomotionAction desired, const LocomotionState& state);
// The phases that need neither a ladder nor obstacles.
void EnterPhase(LocomotionState& state, LocomotionPhase phase, const net::GameTime& time);
void UpdateTimedPhase(LocomotionState& state, const LocomotionSettings& settings, const net::GameTime& time);
bool CanExitCrouch(const engine::CollisionWorld& collisions, engine::Vec3 position,
                   const LocomotionPoseSettings& poses);

// --- Speed

// In the air, the character keeps the speed that it had on the ground.
void UpdateSpeed(LocomotionState& state, const LocomotionSettings& settings, const LocomotionInput& input,
                 const engine::Quat& lookDirection, const net::GameTime& time);
struct Drive {
  engine::Vec3 Directional;  // length 1 at most
  engine::Vec3 Impact;
  float MoveSpeed = 0;
  float Friction = 0;
  float Acceleration = 0;
};
engine::Vec3 CalculateVelocity(float seconds, engine::Vec3 current, const Drive& drive);
engine::Vec3 CalculateGravity(const LocomotionState& state, engine::Vec3 velocity, engine::Vec3 gravity,
                              const net::GameTime& time);
// Turns the desired velocity along the ground, and adds the ground's own velocity.
engine::Vec3 AlongGround(engine::Vec3 desired, engine::Vec3 groundNormal, engine::Vec3 groundVelocity);

// --- The ground

// The distance from the foot of the capsule, 100 m at most.
float CalculateDistanceToTheGround(const engine::CollisionWorld& collisions, engine::Vec3 position,
                                   const LocomotionPoseSettings::Settings& pose);

}  // namespace battle::LocomotionRules

namespace battle::LocomotionExtensions {

// Adds a push to the pushes that still move the character.
void AddImpact(LocomotionImpactState& impact, engine::Vec2 localDirection, float speedModifier, float deceleration,
               uint32_t tickStarted, uint32_t tickEnded);
// False when the push is over.
bool Decelerate(LocomotionImpactState& impact, float seconds);

}  // namespace battle::LocomotionExtensions
