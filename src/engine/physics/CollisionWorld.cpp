#include "engine/physics/CollisionWorld.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <tuple>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/BoundsWalk.h"
#include "engine/physics/ConvexPair.h"
#include "engine/physics/ShapeContact.h"

namespace engine {
namespace {

Triangle TriangleOf(const MeshData& mesh, uint32_t index) {
  const uint32_t* corners = &mesh.indices[3 * size_t{index}];
  return {mesh.vertices[corners[0]], mesh.vertices[corners[1]], mesh.vertices[corners[2]]};
}

// The kinds of questions. Each can be put into a body's own space, looks up what is worth a test in a tree, and tests
// solids and triangles. Contacts at `max` itself are reported, too: the lower body may win.

struct BallOnWay {
  Vec3 from, way;
  float radius;

  BallOnWay In(const Pose& pose) const {
    const Quat turn = Inverse(pose.rotation);
    return {Rotate(turn, from - pose.position), Rotate(turn, way), radius};
  }
  template <class F>
  void Search(const BoundsTree& tree, const float& max, F&& visit) const {
    EachOnWay(tree, MovingBox(from, Vec3::One() * radius, way), max, visit);
  }
  template <class Solid>
  bool Test(const Solid& solid, float max, ShapeContact& contact) const {
    return CastBall(solid, from, way, radius, max, contact);
  }
};

struct SolidOnWay {
  ConvexSolid asker;
  Vec3 way;
  float gap = 0;

  SolidOnWay In(const Pose& pose) const { return {asker.In(pose), Rotate(Inverse(pose.rotation), way), gap}; }
  template <class F>
  void Search(const BoundsTree& tree, const float& max, F&& visit) const {
    const Aabb bounds = asker.Bounds();
    EachOnWay(tree, MovingBox(bounds.Center(), bounds.Size() * 0.5f + Vec3::One() * gap, way), max, visit);
  }
  template <class Solid>
  bool Test(const Solid& solid, float max, ShapeContact& contact) const {
    return CastConvex(ConvexSolid(solid), asker, way, gap, GlideSlack(gap), max, contact);
  }
};

struct NearPoint {
  Vec3 point;
  float reach;

  NearPoint In(const Pose& pose) const { return {InverseTransformPoint(pose, point), reach}; }
  template <class F>
  void Search(const BoundsTree& tree, const float&, F&& visit) const {
    EachNear(tree, {point - Vec3::One() * reach, point + Vec3::One() * reach}, visit);
  }
  template <class Solid>
  bool Test(const Solid& solid, float max, ShapeContact& contact) const {
    contact = Nearest(solid, point);
    return contact.fraction <= max;
  }
};

struct NearSolid {
  ConvexSolid asker;
  float reach;

  NearSolid In(const Pose& pose) const { return {asker.In(pose), reach}; }
  template <class F>
  void Search(const BoundsTree& tree, const float&, F&& visit) const {
    const Aabb bounds = asker.Bounds();
    EachNear(tree, {bounds.min - Vec3::One() * reach, bounds.max + Vec3::One() * reach}, visit);
  }
  template <class Solid>
  bool Test(const Solid& solid, float max, ShapeContact& contact) const {
    contact = Nearest(ConvexSolid(solid), asker);
    return contact.fraction <= max;
  }
};

// Puts a question to bodies and hands what is met to a collector.
class Inquiry {
 public:
  Inquiry(const CollisionFilter& filter, HitCollector& collector) : _filter(filter), _collector(collector) {}

  bool HasHit() const { return _accepted; }

  template <class Question>
  void Ask(const BodySet& bodies, int firstIndex, const Question& question) {
    question.Search(bodies.Tree(), _collector.maxFraction, [&](uint32_t item) {
      const CollisionBody& body = bodies.Bodies()[item];
      if (IsDone() || !_filter.Meets(body.filter)) return;
      _body = &body;
      _index = firstIndex + static_cast<int>(item);
      AskShape(body.shape, body.material, body.pose, question.In(body.pose), std::nullopt);
    });
  }

  // One shape, placed in the world by `pose`; the question is in its space. What a part of a compound answers is filed
  // under the part.
  template <class Question>
  void AskShape(const ColliderShape& shape, const PhysicsMaterial& material, const Pose& pose, const Question& question,
                std::optional<uint32_t> part) {
    ShapeContact contact;
    if (shape.kind == ColliderKind::Mesh) {
      question.Search(shape.mesh->tree, _collector.maxFraction, [&](uint32_t triangle) {
        if (!IsDone() && question.Test(TriangleOf(*shape.mesh, triangle), _collector.maxFraction, contact))
          Offer(contact, pose, material, part.value_or(triangle));
      });
    } else if (shape.kind == ColliderKind::Compound) {
      uint32_t key = 0;
      for (const Collider::Part& inner : shape.compound->parts) {
        AskShape(inner.collider.Shape(), inner.collider.Material(), pose * inner.pose, question.In(inner.pose),
                 part.value_or(key));
        ++key;
      }
    } else if (!IsDone() && question.Test(shape, _collector.maxFraction, contact)) {
      Offer(contact, pose, material, part.value_or(0));
    }
  }

 private:
  bool IsDone() const { return _accepted && _collector.stopAtFirst; }

  void Offer(const ShapeContact& contact, const Pose& pose, const PhysicsMaterial& material, uint32_t key) {
    // Trees are walked in any order. So that it doesn't show, of equally close hits the lowest body and part is offered
    // even when another one was accepted first.
    const std::tuple place(contact.fraction, _index, key);
    if (!(contact.fraction < _collector.maxFraction) &&
        !(_accepted && contact.fraction == _collector.maxFraction && place < _last))
      return;
    if (_collector.AddHit({contact.fraction, TransformPoint(pose, contact.position),
                           Rotate(pose.rotation, contact.normal), _index, key, _body ? _body->entity : Entity(),
                           material})) {
      _accepted = true;
      _last = place;
    }
  }

  const CollisionFilter& _filter;
  HitCollector& _collector;
  const CollisionBody* _body = nullptr;
  int _index = 0;
  bool _accepted = false;
  std::tuple<float, int, uint32_t> _last;
};

class Closest final : public HitCollector {
 public:
  bool AddHit(const CollisionHit& hit) override { return Accept(hit); }
};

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
  closest = collector.closest;
  return any;
}

template <class Ask>
bool AskAll(std::vector<CollisionHit>& all, Ask&& ask) {
  Every collector(all);
  const bool any = ask(collector);
  collector.Sort();
  return any;
}

// Calls `f` with each convex piece of a collider in its place.
template <class F>
void EachPiece(const ColliderShape& shape, const Pose& pose, F&& f) {
  if (shape.kind == ColliderKind::Mesh) {
    for (uint32_t i = 0; i < shape.mesh->indices.size() / 3; ++i) {
      const Triangle t = TriangleOf(*shape.mesh, i);
      f(ConvexSolid({TransformPoint(pose, t.a), TransformPoint(pose, t.b), TransformPoint(pose, t.c)}));
    }
  } else if (shape.kind == ColliderKind::Compound) {
    for (const Collider::Part& part : shape.compound->parts) EachPiece(part.collider.Shape(), pose * part.pose, f);
  } else {
    f(ConvexSolid(shape, pose));
  }
}

}  // namespace

float GlideSlack(float gap) {
  return std::min(gap / 4, 0.0005f);
}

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
  if (!(LengthSquared(question.way) > 0)) return false;
  Inquiry inquiry(filter, collector);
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
  if (!collider || !(LengthSquared(way) > 0)) return false;
  Inquiry inquiry(collider.Filter(), collector);
  EachPiece(collider.Shape(), {from, Normalize(rotation)}, [&](const ConvexSolid& piece) {
    const auto ask = [&](const auto& question) {
      inquiry.Ask(*_still, _moving.Count(), question);
      inquiry.Ask(_moving, 0, question);
    };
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
  std::sort(bodies.begin(), bodies.end());
}

const CollisionBody& CollisionWorld::Body(int index) const {
  return index < _moving.Count() ? _moving.Bodies()[static_cast<size_t>(index)]
                                 : _still->Bodies()[static_cast<size_t>(index - _moving.Count())];
}

Aabb CollisionWorld::Bounds() const {
  const BoundsTree& moving = _moving.Tree();
  const BoundsTree& still = _still->Tree();
  if (moving.IsEmpty() && still.IsEmpty()) return {};
  const BoundsTree::Node& a = (moving.IsEmpty() ? still : moving).Root();
  const BoundsTree::Node& b = (still.IsEmpty() ? moving : still).Root();
  return {Min(a.min, b.min), Max(a.max, b.max)};
}

bool DistanceTo(const Collider& collider, Vec3 localPoint, float max, const CollisionFilter& filter,
                CollisionHit& closest) {
  return AskClosest(closest, [&](HitCollector& collector) {
    if (!collider || !filter.Meets(collider.Filter())) return false;
    collector.maxFraction = max;
    Inquiry inquiry(filter, collector);
    inquiry.AskShape(collider.Shape(), collider.Material(), {}, NearPoint{localPoint, max}, std::nullopt);
    return inquiry.HasHit();
  });
}

}  // namespace engine
