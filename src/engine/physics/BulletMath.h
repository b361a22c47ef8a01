#pragma once

#include <LinearMath/btTransform.h>

#include "engine/math/Types.h"

// Conversions between the types of this program and those of Bullet. Only for source files.
namespace engine {

inline btVector3 ToBullet(Vec3 v) {
  return {v.x, v.y, v.z};
}
inline btTransform ToBullet(const Pose& pose) {
  const Quat& q = pose.rotation;
  return btTransform(btQuaternion(q.x, q.y, q.z, q.w), ToBullet(pose.position));
}
inline Vec3 FromBullet(const btVector3& v) {
  return {v.x(), v.y(), v.z()};
}
inline Pose FromBullet(const btTransform& transform) {
  const btQuaternion q = transform.getRotation();
  return {FromBullet(transform.getOrigin()), {q.x(), q.y(), q.z(), q.w()}};
}

}  // namespace engine
