#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/physics/BodySet.h"

namespace engine {

// The result of a query. All zeros without a hit.
struct CollisionHit {
  float fraction = 0;  // of the way, 0 to 1; for distances in metres, negative inside
  Vec3 position;       // on the body that was hit
  Vec3 normal;         // of the body's surface, towards the start of the query
  int body = 0;
  uint32_t colliderKey = 0;  // the index of the triangle or part
  Entity entity;
  PhysicsMaterial material;
};

// Decides which hits of a query count. Hits are added in any order, and only while their fraction is below
// `maxFraction`. Refusing a hit changes nothing, so it never hides the hits behind it.
class HitCollector {
 public:
  float maxFraction = 1;
  int count = 0;
  bool stopAtFirst = false;  // ends the query at the first accepted hit
  CollisionHit closest;

  // Returns whether the hit counts.
  virtual bool AddHit(const CollisionHit& hit) = 0;

 protected:
  ~HitCollector() = default;

  // For collectors that search the closest hit: stores the hit, and accepts only nearer ones from now on.
  bool Accept(const CollisionHit& hit) {
    closest = hit;
    maxFraction = hit.fraction;
    count = 1;
    return true;
  }
};

enum class BodyChoice : uint8_t {
  All,
  Moving  // dynamic and kinematic bodies
};

// All bodies with their poses at one time, and the queries for them.
//
// Each query has three forms: it returns the closest hit (false and a zeroed hit for none), appends all hits in the
// order of body and part, or passes them to a collector. Of equally close hits, the one of the body with the lower
// index is returned. Rays and sweeps go from `from` to `to`; nothing is hit if both are equal. A query that starts
// inside a body hits it at 0, with the normal against the direction: exclude own bodies by filter or collector.
class CollisionWorld {
 public:
  bool CastRay(Vec3 from, Vec3 to, const CollisionFilter& filter, CollisionHit& closest) const;
  bool CastRay(Vec3 from, Vec3 to, const CollisionFilter& filter, std::vector<CollisionHit>& all) const;
  bool CastRay(Vec3 from, Vec3 to, const CollisionFilter& filter, HitCollector& collector) const;

  bool CastSphere(float radius, Vec3 from, Vec3 to, const CollisionFilter& filter, CollisionHit& closest) const;
  bool CastSphere(float radius, Vec3 from, Vec3 to, const CollisionFilter& filter,
                  std::vector<CollisionHit>& all) const;
  bool CastSphere(float radius, Vec3 from, Vec3 to, const CollisionFilter& filter, HitCollector& collector) const;

  // Uses the collider's own filter.
  bool CastCollider(const Collider& collider, const Quat& rotation, Vec3 from, Vec3 to, CollisionHit& closest) const;
  bool CastCollider(const Collider& collider, const Quat& rotation, Vec3 from, Vec3 to,
                    std::vector<CollisionHit>& all) const;
  bool CastCollider(const Collider& collider, const Quat& rotation, Vec3 from, Vec3 to, HitCollector& collector) const;

  // For characters, which keep a gap to other bodies: finds the first place where the collider would come nearer than
  // `gap`. Ignores bodies that the collider doesn't approach, however near. `way` is relative to the pose.
  bool GlideCollider(const Collider& collider, const Pose& pose, Vec3 way, float gap, HitCollector& collector) const;

  // Finds bodies nearer than `max`. The hit's fraction is the distance in metres; its `position` is the closest point.
  bool Distance(Vec3 point, float max, const CollisionFilter& filter, CollisionHit& closest) const;
  bool Distance(Vec3 point, float max, const CollisionFilter& filter, std::vector<CollisionHit>& all) const;
  bool Distance(Vec3 point, float max, const CollisionFilter& filter, HitCollector& collector) const;
  bool Distance(const Collider& collider, const Pose& pose, float max, CollisionHit& closest) const;
  bool Distance(const Collider& collider, const Pose& pose, float max, std::vector<CollisionHit>& all) const;
  bool Distance(const Collider& collider, const Pose& pose, float max, HitCollector& collector) const;

  // Replaces the content of `bodies` by the bodies whose bounds overlap the box, sorted by index.
  void Overlap(const Aabb& box, const CollisionFilter& filter, BodyChoice choice, std::vector<int>& bodies) const;

  // Moving bodies come first. Moving and static bodies are each in the order of creation.
  int BodyCount() const { return MovingCount() + _still->Count(); }
  int MovingCount() const { return _moving.Count(); }
  const CollisionBody& Body(int index) const;
  // The bounds of all bodies; all zeros when there are none.
  Aabb Bounds() const;

  // The physics step sets both; the static bodies are shared with the history.
  BodySet& Moving() { return _moving; }
  const BodySet& Moving() const { return _moving; }
  const BodySet& Still() const { return *_still; }
  void SetStill(std::shared_ptr<const BodySet> bodies) { _still = std::move(bodies); }

 private:
  BodySet _moving;
  std::shared_ptr<const BodySet> _still = BodySet::Empty();
};

// How far a gliding collider may come nearer than its gap, so that it isn't stopped by the seams of a floor.
float GlideSlack(float gap);

// The distance from a point in the collider's space to this single collider.
bool DistanceTo(const Collider& collider, Vec3 localPoint, float max, const CollisionFilter& filter,
                CollisionHit& closest);

}  // namespace engine
