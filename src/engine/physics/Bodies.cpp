/*
 * Does the arithmetic of moving bodies: masses, impulses, velocities towards a target and the pose
 * after a step. Everything turns about the centre of mass, which Mass keeps in the body's space,
 * so the functions first bring it into the world with the pose. VelocityToTarget and Advance are
 * counterparts: advancing by 1 / rate seconds with the velocity from the first reaches its target,
 * apart from rounding.
 */
#include "engine/physics/Bodies.h"

#include <cmath>

#include "engine/base/DetMath.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace engine {
namespace {

// Zero means immovable in Mass, so zero, negative and NaN input all give 0 instead of an infinite
// or negative inverse.
float Inverted(float x) {
  return x > 0 ? 1 / x : 0;
}

// Returns the turn from one rotation to another: its axis, as long as the angle in radians.
Vec3 TurnBetween(const Quat& from, const Quat& to) {
  Quat turn = to * Inverse(from);
  if (turn.w < 0) turn = {-turn.x, -turn.y, -turn.z, -turn.w};  // the shorter way
  const Vec3 axis{turn.x, turn.y, turn.z};
  const float sine = Length(axis);
  // The vector part is the axis times the sine of half the angle. For a quarter turn, sine and w
  // are both 0.707, so Atan2 gives 0.785 and the result is 1.571 long.
  return sine > 0 ? axis * (2 * det::Atan2(sine, turn.w) / sine) : Vec3();
}

Quat Turn(Vec3 radians) {
  const float angle = Length(radians);
  // Without a turn there is no axis, and the next line would divide by zero.
  if (!(angle > 0)) return {};
  const Vec3 axis = radians * (det::Sin(angle / 2) / angle);
  return {axis.x, axis.y, axis.z, det::Cos(angle / 2)};
}

}  // namespace

Mass Mass::Dynamic(const MassDistribution& distribution, float mass) {
  // The distribution's inertia is for a mass of 1: 0.4 with a mass of 5 gives 2, stored as 0.5.
  const Vec3 inertia = distribution.inertia * mass;
  return {Inverted(mass), {Inverted(inertia.x), Inverted(inertia.y), Inverted(inertia.z)}, distribution.center};
}

void Joint::Describe(TypeBuilder<Joint>& t) {
  t.Field("bodyA", &Joint::bodyA);
  t.Field("bodyB", &Joint::bodyB);
  t.Field("frameA", &Joint::frameA);
  t.Field("frameB", &Joint::frameB);
  t.Field("kind", &Joint::kind);
  t.Field("bodiesCollide", &Joint::bodiesCollide);
  t.Field("minTwist", &Joint::minTwist);
  t.Field("maxTwist", &Joint::maxTwist);
  t.Field("swingY", &Joint::swingY);
  t.Field("swingZ", &Joint::swingZ);
}

void Describe(TypeBuilder<JointKind>& t) {
  t.Value("Fixed", JointKind::Fixed)
      .Value("Ball", JointKind::Ball)
      .Value("Hinge", JointKind::Hinge)
      .Value("ConeTwist", JointKind::ConeTwist);
}

void ApplyImpulse(Velocity& velocity, const Mass& mass, const Pose& pose, Vec3 impulse, Vec3 point) {
  velocity.linear += impulse * mass.inverseMass;
  const Vec3 twist = Cross(point - TransformPoint(pose, mass.center), impulse);
  // The inverse inertia is along the body's axes, so the twist is turned into the body's space,
  // scaled there and turned back.
  velocity.angular += Rotate(pose.rotation, Rotate(Inverse(pose.rotation), twist) * mass.inverseInertia);
}

Velocity VelocityToTarget(const Mass& mass, const Pose& from, const Pose& to, float rate) {
  // At a rate of 60, a centre that is 0.1 m away needs 6 m/s.
  return {(TransformPoint(to, mass.center) - TransformPoint(from, mass.center)) * rate,
          TurnBetween(Normalize(from.rotation), Normalize(to.rotation)) * rate};
}

Pose Advance(const Pose& pose, const Mass& mass, const Velocity& velocity, float seconds) {
  const Vec3 center = TransformPoint(pose, mass.center) + velocity.linear * seconds;
  // Without spin the rotation stays exactly the same, free of rounding from Normalize.
  if (velocity.angular == Vec3()) return {pose.position + velocity.linear * seconds, pose.rotation};
  const Quat rotation = Normalize(Turn(velocity.angular * seconds) * pose.rotation);
  // The origin is found from the moved centre. With the centre at (1, 0, 0), half a turn about y
  // takes a resting body's origin from 0 to (2, 0, 0).
  return {center - Rotate(rotation, mass.center), rotation};
}

Vec3 VelocityAt(const Velocity& velocity, const Mass& mass, const Pose& pose, Vec3 point) {
  return velocity.linear + Cross(velocity.angular, point - TransformPoint(pose, mass.center));
}

}  // namespace engine
