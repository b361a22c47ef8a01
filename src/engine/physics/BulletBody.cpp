/*
 * Keeps a body of the collision world as a rigid body of the library. The constructor sets what
 * stays the same for as long as Matches() holds, and Place() writes the pose and velocities of
 * each step. The library's origin of a body is its center of mass, so poses are shifted on the
 * way.
 */
#include "engine/physics/BulletBody.h"

#include <algorithm>

#include "engine/math/Rotation.h"
#include "engine/physics/BulletMath.h"

namespace engine {
namespace {

// An inverse mass of 0.25 becomes 4. An inverse inertia of 0 stays 0, which the library takes as
// no rotation about that axis. A mass of 0 makes the body static.
btRigidBody::btRigidBodyConstructionInfo Construction(const CollisionBody& body, btCollisionShape& shape) {
  const auto inverted = [](float x) { return x > 0 ? 1 / x : 0; };
  const Vec3 inertia = body.mass.inverseInertia;
  if (!body.IsDynamic()) return {0, nullptr, &shape};
  return {inverted(body.mass.inverseMass), nullptr, &shape,
          btVector3(inverted(inertia.x), inverted(inertia.y), inverted(inertia.z))};
}

}  // namespace

BulletBody::BulletBody(const CollisionBody& body, int bodyIndex)
    : entity(body.entity),
      filter(body.filter),
      material(body.material),
      mass(body.mass),
      shape(body.shape),
      index(bodyIndex),
      bulletShape(body.shape, body.mass.center, body.IsDynamic()),
      rigid(Construction(body, bulletShape.Root())) {
  // Of() finds the way back through this pointer, so the object must stay at its address.
  rigid.setUserPointer(this);
  rigid.setFlags(rigid.getFlags() | BT_DISABLE_WORLD_GRAVITY);
  rigid.setActivationState(DISABLE_DEACTIVATION);  // the game itself lets bodies rest, by their velocities
  // The library still finds the contacts of a trigger, but doesn't push bodies apart.
  if (material.response == CollisionResponse::Trigger)
    rigid.setCollisionFlags(rigid.getCollisionFlags() | btCollisionObject::CF_NO_CONTACT_RESPONSE);
  if (!body.IsDynamic()) return;
  const Vec3 size = body.shape.LocalBounds().Size();
  const float thickness = std::min({size.x, size.y, size.z});
  // A box of 1 x 0.2 x 2 is swept when it moves more than 0.1 in a step, with a sphere of radius
  // 0.04.
  rigid.setCcdMotionThreshold(thickness / 2);  // a body that moves farther in a step is swept, to stop at thin floors
  rigid.setCcdSweptSphereRadius(thickness / 5);
}

void BulletBody::Place(const CollisionBody& body, float seconds) {
  const bool isMoving = !body.IsDynamic() && (body.velocity.linear != Vec3() || body.velocity.angular != Vec3());
  const btTransform start = ToBullet(Pose{TransformPoint(body.pose, body.mass.center), body.pose.rotation});
  const Pose end = isMoving ? Advance(body.pose, body.mass, body.velocity, seconds) : body.pose;
  rigid.setWorldTransform(ToBullet(Pose{TransformPoint(end, body.mass.center), end.rotation}));
  rigid.setInterpolationWorldTransform(start);  // the library takes a kinematic body's speed from both transforms
  rigid.setLinearVelocity(ToBullet(body.velocity.linear));
  rigid.setAngularVelocity(ToBullet(body.velocity.angular));
  rigid.setInterpolationLinearVelocity(rigid.getLinearVelocity());
  rigid.setInterpolationAngularVelocity(rigid.getAngularVelocity());
  // The inertia in world space depends on the rotation, which has just been set.
  rigid.updateInertiaTensor();
  // Cleared first, because a reused body may have been kinematic in an earlier step.
  const int flags = rigid.getCollisionFlags() & ~btCollisionObject::CF_KINEMATIC_OBJECT;
  rigid.setCollisionFlags(flags | (isMoving ? btCollisionObject::CF_KINEMATIC_OBJECT : 0));
}

// Pose and velocity aren't compared, as Place() sets them anew.
bool BulletBody::Matches(const CollisionBody& body) const {
  return entity == body.entity && shape == body.shape && mass == body.mass && filter == body.filter &&
         material == body.material;
}

}  // namespace engine
