#include "engine/anim/Limb.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {

// Returns the shortest turn from one direction to another.
Quat Turn(Vec3 from, Vec3 to) {
  from = Normalize(from);
  to = Normalize(to);
  const float cosine = Dot(from, to);
  if (cosine < -0.99999f) {  // opposite directions: any half turn will do
    const Vec3 side = Cross(from, std::abs(from.x) < 0.5f ? Vec3::Right() : Vec3::Up());
    return Quat::FromAxis(side, 180);
  }
  const Vec3 axis = Cross(from, to);
  return Normalize(Quat{axis.x, axis.y, axis.z, 1 + cosine});
}

void TurnBy(Transform& transform, const Quat& turn) {
  transform.SetRotation(turn * transform.Rotation());
}

}  // namespace

void ReachWith(Transform& tip, Vec3 goal, float weight) {
  const SceneObject* middle = tip.Object().Parent();
  const SceneObject* start = middle ? middle->Parent() : nullptr;
  if (!start || weight <= 0) return;
  Transform& upper = start->GetTransform();
  Transform& lower = middle->GetTransform();
  const Quat tipRotation = tip.Rotation();
  const Vec3 from = upper.Position();
  const float upperLength = Distance(from, lower.Position()), lowerLength = Distance(lower.Position(), tip.Position());
  if (upperLength <= 0 || lowerLength <= 0) return;

  const Vec3 target = Lerp(tip.Position(), goal, std::min(weight, 1.0f));
  const Vec3 way = Normalize(target - from);
  if (way == Vec3()) return;
  // Points the whole limb at the target.
  TurnBy(upper, Turn(tip.Position() - from, way));
  // Bends the joint off that line as far as the limb's lengths ask for, to the side where it is already.
  const float reach =
      std::clamp(Distance(from, target), std::abs(upperLength - lowerLength), upperLength + lowerLength);
  Vec3 side = lower.Position() - from;
  side = Normalize(side - way * Dot(side, way));
  if (side == Vec3()) side = Normalize(Cross(upper.Right(), way));  // the limb was straight
  const float along =
      reach > 0 ? (upperLength * upperLength - lowerLength * lowerLength + reach * reach) / (2 * reach) : 0;
  const float off = std::sqrt(std::max(upperLength * upperLength - along * along, 0.0f));
  TurnBy(upper, Turn(lower.Position() - from, way * along + side * off));
  TurnBy(lower, Turn(tip.Position() - lower.Position(), from + way * reach - lower.Position()));
  tip.SetRotation(tipRotation);
}

}  // namespace engine
