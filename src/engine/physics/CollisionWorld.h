#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/physics/BodySet.h"

namespace engine {

// No hit is all zeros.
struct CollisionHit {
  float fraction = 0;  // of the way, 0 to 1; of distances: metres, negative inside
  Vec3 position;       // on the body that was hit
  Vec3 normal;         // of its surface, towards the asker
  int body = 0;
  uint32_t colliderKey = 0;  // the triangle or part
  Entity entity;
  PhysicsMaterial material;
};

// Decides which hits count. They come in any order, and only while their fraction is below `maxFraction`; a refused one
// changes nothing, so it never hides one behind it.
class HitCollector {
 public:
  float maxFraction = 1;
  int count = 0;
  bool stopAtFirst = false;  // any accepted hit will do
  CollisionHit closest;

  // True when the hit counts.
  virtual bool AddHit(const CollisionHit& hit) = 0;

 protected:
  ~HitCollector() = default;

  // For those who look for the closest hit: keeps it and asks for nearer ones only.
  bool Accept(const CollisionHit& hit) {
    closest = hit;
    maxFraction = hit.fraction;
    count = 1;
    return true;
  }
};

enum class BodyChoice : uint8_t {
  All,
  Moving  // dynamic and kinematic
};

// All bodies as they stood at one moment, and the questions that can be asked of them.
//
// Each question takes the closest hit (false and a zeroed hit for none), appends all hits in the order of body and
// part, or hands them to a collector. Of equally close ones the body with the lower index wins. Directions of rays and
// sweeps run from `from` to `to`; without any way between them nothing is hit. Who starts inside something solid hits
// it at 0, with the normal against the direction: leave the asker's own bodies out by filter or collector.
class CollisionWorld {
 public:
  bool CastRay(Vec3 from, Vec3 to, const CollisionFilter& filter, CollisionHit& closest) const;
  bool CastRay(Vec3 from, Vec3 to, const CollisionFilter& filter, std::vector<CollisionHit>& all) const;
  bool CastRay(Vec3 from, Vec3 to, const CollisionFilter& filter, HitCollector& collector) const;

  bool CastSphere(float radius, Vec3 from, Vec3 to, const CollisionFilter& filter, CollisionHit& closest) const;
  bool CastSphere(float radius, Vec3 from, Vec3 to, const CollisionFilter& filter,
                  std::vector<CollisionHit>& all) const;
  bool CastSphere(float radius, Vec3 from, Vec3 to, const CollisionFilter& filter, HitCollector& collector) const;

  // With the collider's own filter.
  bool CastCollider(const Collider& collider, const Quat& rotation, Vec3 from, Vec3 to, CollisionHit& closest) const;
  bool CastCollider(const Collider& collider, const Quat& rotation, Vec3 from, Vec3 to,
                    std::vector<CollisionHit>& all) const;
  bool CastCollider(const Collider& collider, const Quat& rotation, Vec3 from, Vec3 to, HitCollector& collector) const;

  // For characters, who keep a gap to everything: the first place where the collider would come nearer than that. What
  // it doesn't approach lets it pass, however near it is. `way` is relative to the pose.
  bool GlideCollider(const Collider& collider, const Pose& pose, Vec3 way, float gap, HitCollector& collector) const;

  // What is nearer than `max`. The hit's fraction is the distance in metres; its `position` the closest point.
  bool Distance(Vec3 point, float max, const CollisionFilter& filter, CollisionHit& closest) const;
  bool Distance(Vec3 point, float max, const CollisionFilter& filter, std::vector<CollisionHit>& all) const;
  bool Distance(Vec3 point, float max, const CollisionFilter& filter, HitCollector& collector) const;
  bool Distance(const Collider& collider, const Pose& pose, float max, CollisionHit& closest) const;
  bool Distance(const Collider& collider, const Pose& pose, float max, std::vector<CollisionHit>& all) const;
  bool Distance(const Collider& collider, const Pose& pose, float max, HitCollector& collector) const;

  // Replaces the list by the bodies whose bounds overlap the box, lowest first.
  void Overlap(const Aabb& box, const CollisionFilter& filter, BodyChoice choice, std::vector<int>& bodies) const;

  // Moving bodies come first, each kind in order of creation.
  int BodyCount() const { return MovingCount() + _still->Count(); }
  int MovingCount() const { return _moving.Count(); }
  const CollisionBody& Body(int index) const;
  // Around everything; all zeros when there is nothing.
  Aabb Bounds() const;

  // The physics step fills both; the static ones are shared with the past.
  BodySet& Moving() { return _moving; }
  const BodySet& Moving() const { return _moving; }
  const BodySet& Still() const { return *_still; }
  void SetStill(std::shared_ptr<const BodySet> bodies) { _still = std::move(bodies); }

 private:
  BodySet _moving;
  std::shared_ptr<const BodySet> _still = BodySet::Empty();
};

// By how much a gliding collider may come nearer than its gap, so that the seams of a floor don't stop it.
float GlideSlack(float gap);

// The distance from a point in its own space to one collider alone.
bool DistanceTo(const Collider& collider, Vec3 localPoint, float max, const CollisionFilter& filter,
                CollisionHit& closest);

}  // namespace engine
