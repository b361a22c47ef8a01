#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/physics/Collider.h"

// The components that make entities bodies. A body has `Collider` and `InPhysics`. With `Velocity` it moves: dynamic
// when its `Mass` is finite, else kinematic, carried by its velocity through whatever is there. Without `Velocity` it
// is static, whatever its mass.
namespace engine {

// Takes part in collisions. Removing it takes the body or joint out and keeps its state; adding it puts it back.
struct InPhysics {};

struct Velocity {
  Vec3 linear;   // of the centre of mass
  Vec3 angular;  // radians a second, about the world's axes
};

// All zero: immovable.
struct Mass {
  float inverseMass = 0;
  Vec3 inverseInertia;  // about the centre, along the body's axes
  Vec3 center;          // in the body's space

  static Mass Dynamic(const MassDistribution& distribution, float mass);
  static Mass Kinematic(const MassDistribution& distribution) { return {.center = distribution.center}; }

  friend constexpr bool operator==(const Mass&, const Mass&) = default;
};

// Absent: 1.
struct GravityFactor {
  float value = 1;
};

// The share of its speed that a body loses in a second. Absent: these.
struct Damping {
  float linear = 0.01f;
  float angular = 0.05f;
};

enum class JointKind : uint8_t { Fixed, Ball, Hinge, ConeTwist };
void Describe(TypeBuilder<JointKind>& t);

// Ties two bodies together while both are in physics and at least one is dynamic. The joint is an entity of its own
// with `InPhysics`; destroying it cuts the link.
struct Joint {
  ENGINE_RECORD(Joint)
  Entity bodyA, bodyB;
  Pose frameA, frameB;  // the same frame, seen from each body; hinges turn and cones twist about its x axis
  JointKind kind = JointKind::Fixed;
  bool bodiesCollide = false;
  // Degrees by which A may be turned about x, seen from B: hinges and cones. The full circle doesn't limit.
  float minTwist = -180, maxTwist = 180;
  // Degrees that the x axis of a cone-twist joint may lean to either side, about the y and the z axis.
  float swingY = 45, swingZ = 45;

  friend constexpr bool operator==(const Joint&, const Joint&) = default;
};

// What a blow at a point of the world does to a body's velocity.
void ApplyImpulse(Velocity& velocity, const Mass& mass, const Pose& pose, Vec3 impulse, Vec3 point);
// The velocity that carries a body from one pose to another within 1 / rate seconds.
Velocity VelocityToTarget(const Mass& mass, const Pose& from, const Pose& to, float rate);
// Where a body's velocity carries it.
Pose Advance(const Pose& pose, const Mass& mass, const Velocity& velocity, float seconds);
// How fast the body's matter moves at a point of the world.
Vec3 VelocityAt(const Velocity& velocity, const Mass& mass, const Pose& pose, Vec3 point);

}  // namespace engine
