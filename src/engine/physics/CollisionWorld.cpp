/*
 * Answers casts, distance and overlap queries against two sets of bodies, the moving and the still
 * ones. A query packs its input into a question and puts it to both sets through one Inquiry,
 * which passes hits to a HitCollector. The overloads for the closest hit or for a list wrap the
 * version with a collector. Colliders are first split into convex pieces, and the pieces share the
 * inquiry. Body numbers cover both sets: moving bodies start at 0 and still ones follow, an order
 * that queries and Body have to agree on.
 */
#include "engine/physics/CollisionWorld.h"

#include <algorithm>
#include <tuple>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/Inquiry.h"

namespace engine {
namespace {

class Closest final : public HitCollector {
 public:
  bool AddHit(const CollisionHit& hit) override { return Accept(hit); }
};

// Appends hits to the caller's list and remembers where they start, so that Sort leaves earlier
// entries alone. AddHit doesn't lower maxFraction, so that one hit doesn't hide others farther
// away.
class Every final : public HitCollector {
 public:
  explicit Every(std::vector<CollisionHit>& hits) : _hits(hits), _first(hits.size()) {}

  bool AddHit(const CollisionHit& hit) override {
    _hits.push_back(hit);
    ++count;
    return true;
  }
  void Sort() {
    std::sort(_hits.begin() + static_cast<std::ptrdiff_t>(_first), _hits.end(),
              [](const CollisionHit& a, const CollisionHit& b) {
                // Order by body, then piece, then fraction makes the list independent of the order
                // in which the trees were searched.
                return std::tie(a.body, a.colliderKey, a.fraction) < std::tie(b.body, b.colliderKey, b.fraction);
              });
  }

 private:
  std::vector<CollisionHit>& _hits;
  size_t _first;
};

template <class Ask>
bool AskClosest(CollisionHit& closest, Ask&& ask) {
  Closest collector;
  const bool any = ask(collector);
  // Written even without a hit, so the caller's old value is lost; only the return value tells
  // whether there is a hit.
  closest = collector.closest;
  return any;
}

template <class Ask>
bool AskAll(std::vector<CollisionHit>& all, Ask&& ask) {
  // The list isn't cleared: with 3 entries in it, new hits start at index 3. The return value is
  // about this query alone.
  Every collector(all);
  const bool any = ask(collector);
  collector.Sort();
  return any;
}

// Calls `f` with each convex piece of a collider in its place.
template <class F>
void EachPiece(const ColliderShape& shape, const Pose& pose, F&& f) {
  if (shape.kind == ColliderKind::Mesh) {
    // Each triangle becomes a piece of its own, with corners moved to world space, so the cost of
    // a query grows with the number of triangles.
    for (uint32_t i = 0; i < shape.mesh->indices.size() / 3; ++i) {
      const Triangle t = TriangleOf(*shape.mesh, i);
      f(ConvexSolid({TransformPoint(pose, t.a), TransformPoint(pose, t.b), TransformPoint(pose, t.c)}));
    }
  } else if (shape.kind == ColliderKind::Compound) {
    // The part's pose applies first, then that of the whole; nested compounds repeat this. Filters
    // of parts play no role here, callers use the filter of the whole collider.
    for (const Collider::Part& part : shape.compound->parts) EachPiece(part.collider.Shape(), pose * part.pose, f);
  } else {
    f(ConvexSolid(shape, pose));
  }
}

}  // namespace

// A quarter of the gap, but at most 0.0005, so for a positive gap it stays below the gap. A gap of
// 0.02 gives 0.0005, a gap of 0.001 gives 0.00025; the limit takes over from 0.002 on.
float GlideSlack(float gap) {
  return std::min(gap / 4, 0.0005f);
}

// A ray is a sphere with radius 0, so rays and spheres follow the same rules, including the one
// for a way of length 0.
bool CollisionWorld::CastRay(Vec3 from, Vec3 to, const CollisionFilter& filter, HitCollector& collector) const {
  return CastSphere(0, from, to, filter, collector);
}
bool CollisionWorld::CastRay(Vec3 from, Vec3 to, const CollisionFilter& filter, CollisionHit& closest) const {
  return CastSphere(0, from, to, filter, closest);
}
bool CollisionWorld::CastRay(Vec3 from, Vec3 to, const CollisionFilter& filter, std::vector<CollisionHit>& all) const {
  return CastSphere(0, from, to, filter, all);
}

bool CollisionWorld::CastSphere(float radius, Vec3 from, Vec3 to, const CollisionFilter& filter,
                                HitCollector& collector) const {
  const BallOnWay question{from, to - from, radius};
  // Written as a negation so that NaN is turned away too. A way of length 0 finds nothing, even if
  // the sphere starts within a body.
  if (!(LengthSquared(question.way) > 0)) return false;
  Inquiry inquiry(filter, collector);
  // The count of moving bodies is the number of the first still body.
  inquiry.Ask(*_still, _moving.Count(), question);
  inquiry.Ask(_moving, 0, question);
  return inquiry.HasHit();
}
bool CollisionWorld::CastSphere(float radius, Vec3 from, Vec3 to, const CollisionFilter& filter,
                                CollisionHit& closest) const {
  return AskClosest(closest, [&](HitCollector& collector) { return CastSphere(radius, from, to, filter, collector); });
}
bool CollisionWorld::CastSphere(float radius, Vec3 from, Vec3 to, const CollisionFilter& filter,
                                std::vector<CollisionHit>& all) const {
  return AskAll(all, [&](HitCollector& collector) { return CastSphere(radius, from, to, filter, collector); });
}

bool CollisionWorld::CastCollider(const Collider& collider, const Quat& rotation, Vec3 from, Vec3 to,
                                  HitCollector& collector) const {
  const Vec3 way = to - from;
  // The test for an empty collider has to come first, because Filter() throws without one.
  if (!collider || !(LengthSquared(way) > 0)) return false;
  Inquiry inquiry(collider.Filter(), collector);
  EachPiece(collider.Shape(), {from, Normalize(rotation)}, [&](const ConvexSolid& piece) {
    // Generic, because the two kinds of question below have different types.
    const auto ask = [&](const auto& question) {
      inquiry.Ask(*_still, _moving.Count(), question);
      inquiry.Ask(_moving, 0, question);
    };
    // A core of a single point is a ball, so it asks the same question as CastSphere; its rotation
    // doesn't matter.
    if (piece.core == ConvexSolid::Core::Point)
      ask(BallOnWay{piece.corners[0], way, piece.radius});
    else
      ask(SolidOnWay{piece, way});
  });
  return inquiry.HasHit();
}
bool CollisionWorld::CastCollider(const Collider& collider, const Quat& rotation, Vec3 from, Vec3 to,
                                  CollisionHit& closest) const {
  return AskClosest(closest,
                    [&](HitCollector& collector) { return CastCollider(collider, rotation, from, to, collector); });
}
bool CollisionWorld::CastCollider(const Collider& collider, const Quat& rotation, Vec3 from, Vec3 to,
                                  std::vector<CollisionHit>& all) const {
  return AskAll(all, [&](HitCollector& collector) { return CastCollider(collider, rotation, from, to, collector); });
}

// Like CastCollider, but with a gap to keep, which goes along with SolidOnWay; that is why balls
// get no question of their own here. The rotation is used as given, so the caller has to pass a
// normalized one.
bool CollisionWorld::GlideCollider(const Collider& collider, const Pose& pose, Vec3 way, float gap,
                                   HitCollector& collector) const {
  if (!collider || !(LengthSquared(way) > 0)) return false;
  Inquiry inquiry(collider.Filter(), collector);
  EachPiece(collider.Shape(), pose, [&](const ConvexSolid& piece) {
    const SolidOnWay question{piece, way, gap};
    inquiry.Ask(*_still, _moving.Count(), question);
    inquiry.Ask(_moving, 0, question);
  });
  return inquiry.HasHit();
}

bool CollisionWorld::Distance(Vec3 point, float max, const CollisionFilter& filter, HitCollector& collector) const {
  // Here fractions are distances, not shares of a way, so the limit is `max` itself. This replaces
  // whatever the caller had set in the collector.
  collector.maxFraction = max;
  const NearPoint question{point, max};
  Inquiry inquiry(filter, collector);
  inquiry.Ask(*_still, _moving.Count(), question);
  inquiry.Ask(_moving, 0, question);
  return inquiry.HasHit();
}
bool CollisionWorld::Distance(Vec3 point, float max, const CollisionFilter& filter, CollisionHit& closest) const {
  return AskClosest(closest, [&](HitCollector& collector) { return Distance(point, max, filter, collector); });
}
bool CollisionWorld::Distance(Vec3 point, float max, const CollisionFilter& filter,
                              std::vector<CollisionHit>& all) const {
  return AskAll(all, [&](HitCollector& collector) { return Distance(point, max, filter, collector); });
}

bool CollisionWorld::Distance(const Collider& collider, const Pose& pose, float max, HitCollector& collector) const {
  // Returns before the collector is touched, so its maxFraction stays as it was.
  if (!collider) return false;
  collector.maxFraction = max;
  Inquiry inquiry(collider.Filter(), collector);
  EachPiece(collider.Shape(), {pose.position, Normalize(pose.rotation)}, [&](const ConvexSolid& piece) {
    const NearSolid question{piece, max};
    inquiry.Ask(*_still, _moving.Count(), question);
    inquiry.Ask(_moving, 0, question);
  });
  return inquiry.HasHit();
}
bool CollisionWorld::Distance(const Collider& collider, const Pose& pose, float max, CollisionHit& closest) const {
  return AskClosest(closest, [&](HitCollector& collector) { return Distance(collider, pose, max, collector); });
}
bool CollisionWorld::Distance(const Collider& collider, const Pose& pose, float max,
                              std::vector<CollisionHit>& all) const {
  return AskAll(all, [&](HitCollector& collector) { return Distance(collider, pose, max, collector); });
}

// Compares bounds, not shapes, so a body in the result may still not touch the box. Unlike the
// other queries with a list, this one clears it first.
void CollisionWorld::Overlap(const Aabb& box, const CollisionFilter& filter, BodyChoice choice,
                             std::vector<int>& bodies) const {
  bodies.clear();
  const auto add = [&](const BodySet& set, int first) {
    EachNear(set.Tree(), box, [&](uint32_t item) {
      const CollisionBody& body = set.Bodies()[item];
      if (filter.Meets(body.filter) && box.Overlaps(body.bounds)) bodies.push_back(first + static_cast<int>(item));
    });
  };
  add(_moving, 0);
  if (choice == BodyChoice::All) add(*_still, _moving.Count());
  // Ascending numbers put moving bodies before still ones and hide the order of the trees.
  std::sort(bodies.begin(), bodies.end());
}

// Undoes the numbering of the queries: with 3 moving bodies, index 4 is the still body 1. The
// index isn't checked, and it fits only as long as the count of moving bodies stays the same.
const CollisionBody& CollisionWorld::Body(int index) const {
  return index < _moving.Count() ? _moving.Bodies()[static_cast<size_t>(index)]
                                 : _still->Bodies()[static_cast<size_t>(index - _moving.Count())];
}

Aabb CollisionWorld::Bounds() const {
  const BoundsTree& moving = _moving.Tree();
  const BoundsTree& still = _still->Tree();
  if (moving.IsEmpty() && still.IsEmpty()) return {};
  // If one tree is empty, the other one stands in for both, so that Root() isn't called on an
  // empty tree.
  const BoundsTree::Node& a = (moving.IsEmpty() ? still : moving).Root();
  const BoundsTree::Node& b = (still.IsEmpty() ? moving : still).Root();
  return {Min(a.min, b.min), Max(a.max, b.max)};
}

// Asks a single collider without a world. The collider has the default pose, so point and hit are
// in its own space.
bool DistanceTo(const Collider& collider, Vec3 localPoint, float max, const CollisionFilter& filter,
                CollisionHit& closest) {
  return AskClosest(closest, [&](HitCollector& collector) {
    // Tested within the question, so that `closest` is reset even if the collider is empty or
    // filtered out.
    if (!collider || !filter.Meets(collider.Filter())) return false;
    collector.maxFraction = max;
    Inquiry inquiry(filter, collector);
    inquiry.AskShape(collider.Shape(), collider.Material(), {}, NearPoint{localPoint, max}, std::nullopt);
    return inquiry.HasHit();
  });
}

}  // namespace engine
