#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/physics/Collider.h"

// The components that make an entity a body. A body has `Collider` and `InPhysics`. With `Velocity` it moves: it is
// dynamic if its `Mass` is finite, otherwise kinematic, which means that it follows its velocity through all obstacles.
// Without `Velocity` it is static, whatever its mass.
namespace engine {

// Makes a body or joint take part in physics. Removing it keeps all other components; adding it again continues.
struct InPhysics {};

struct Velocity {
  Vec3 linear;   // at the centre of mass
  Vec3 angular;  // in radians per second, about the world's axes
};

// All zeros for an immovable body.
struct Mass {
  float inverseMass = 0;
  Vec3 inverseInertia;  // about the centre of mass, along the body's axes
  Vec3 center;          // in the body's space

  static Mass Dynamic(const MassDistribution& distribution, float mass);
  static Mass Kinematic(const MassDistribution& distribution) { return {.center = distribution.center}; }

  friend constexpr bool operator==(const Mass&, const Mass&) = default;
};

// Missing: 1.
struct GravityFactor {
  float value = 1;
};

// The fraction of its speed that a body loses per second. Missing: the defaults below.
struct Damping {
  float linear = 0.01f;
  float angular = 0.05f;
};

enum class JointKind : uint8_t { Fixed, Ball, Hinge, ConeTwist };
void Describe(TypeBuilder<JointKind>& t);

// Connects two bodies while both are in physics and at least one is dynamic. The joint is an entity of its own with
// `InPhysics`; destroying it removes the connection.
struct Joint {
  ENGINE_RECORD(Joint)
  Entity bodyA, bodyB;
  Pose frameA, frameB;  // the same frame relative to each body; hinges rotate and cones twist about its x axis
  JointKind kind = JointKind::Fixed;
  bool bodiesCollide = false;
  // The allowed rotation of A about x relative to B, in degrees: for hinges and cones. A full circle means no limit.
  float minTwist = -180, maxTwist = 180;
  // How far the x axis of a cone-twist joint may lean to each side, about the y and the z axis, in degrees.
  float swingY = 45, swingZ = 45;

  friend constexpr bool operator==(const Joint&, const Joint&) = default;
};

// Changes a body's velocity by an impulse at a point in world space.
void ApplyImpulse(Velocity& velocity, const Mass& mass, const Pose& pose, Vec3 impulse, Vec3 point);
// The velocity that moves a body from one pose to another within 1 / rate seconds.
Velocity VelocityToTarget(const Mass& mass, const Pose& from, const Pose& to, float rate);
// The pose of a body after moving with its velocity.
Pose Advance(const Pose& pose, const Mass& mass, const Velocity& velocity, float seconds);
// The velocity of a body at a point in world space.
Vec3 VelocityAt(const Velocity& velocity, const Mass& mass, const Pose& pose, Vec3 point);

}  // namespace engine
