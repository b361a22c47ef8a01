/*
 * Makes the library's constraint for a joint, with frames relative to the centers of mass and
 * limits converted from degrees to radians; it refers to both rigid bodies, which have to outlive
 * it.
 */
#include "engine/math/Rotation.h"
#include "engine/physics/BulletBody.h"
#include "engine/physics/BulletMath.h"

namespace engine {

std::unique_ptr<btTypedConstraint> MakeConstraint(const Joint& joint, BulletBody& a, BulletBody& b) {
  constexpr float kRadians = 0.017453292f;
  // A frame at height 1 in a body with its center of mass at 0.4 gets height 0.6.
  Pose frameA{joint.frameA.position - a.mass.center, Normalize(joint.frameA.rotation)};
  Pose frameB{joint.frameB.position - b.mass.center, Normalize(joint.frameB.rotation)};
  const bool isFree = joint.maxTwist - joint.minTwist >= 360;
  switch (joint.kind) {
    case JointKind::Fixed:
      return std::make_unique<btFixedConstraint>(a.rigid, b.rigid, ToBullet(frameA), ToBullet(frameB));
    case JointKind::Ball:
      return std::make_unique<btPoint2PointConstraint>(a.rigid, b.rigid, ToBullet(frameA.position),
                                                       ToBullet(frameB.position));
    case JointKind::Hinge: {
      // The library's hinges turn about z, ours about x.
      const Quat zToX = Quat::Euler(0, 90, 0);
      // Multiplied from the right, the turn acts within the joint's own frame.
      frameA.rotation = frameA.rotation * zToX;
      frameB.rotation = frameB.rotation * zToX;
      auto hinge = std::make_unique<btHingeConstraint>(a.rigid, b.rigid, ToBullet(frameA), ToBullet(frameB));
      // Without this call the hinge turns freely.
      if (!isFree) hinge->setLimit(joint.minTwist * kRadians, joint.maxTwist * kRadians);
      return hinge;
    }
    case JointKind::ConeTwist:
      break;
  }
  // The library's twist reaches equally far to both sides, so the frame is turned to the middle of our limits.
  const float middle = isFree ? 0 : (joint.minTwist + joint.maxTwist) / 2;
  // Limits of -20 and 60 give a middle of 20 and a reach of 40 to both sides.
  frameB.rotation = frameB.rotation * Quat::Euler(middle, 0, 0);
  auto cone = std::make_unique<btConeTwistConstraint>(a.rigid, b.rigid, ToBullet(frameA), ToBullet(frameB));
  // The library expects the swing about z first, then the one about y, then the twist.
  cone->setLimit(joint.swingZ * kRadians, joint.swingY * kRadians,
                 isFree ? BT_LARGE_FLOAT : (joint.maxTwist - joint.minTwist) / 2 * kRadians);
  return cone;
}

}  // namespace engine
