#pragma once

#include <cstdint>
#include <optional>
#include <tuple>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/BoundsWalk.h"
#include "engine/physics/CollisionWorld.h"
#include "engine/physics/ConvexPair.h"
#include "engine/physics/ShapeContact.h"

// Implements the queries of CollisionWorld.h. Only for its source file.
namespace engine {

inline Triangle TriangleOf(const MeshData& mesh, uint32_t index) {
  const uint32_t* corners = &mesh.indices[3 * size_t{index}];
  return {mesh.vertices[corners[0]], mesh.vertices[corners[1]], mesh.vertices[corners[2]]};
}

// The kinds of queries. Each can be converted to a body's local space, searches a tree for possible hits, and tests
// solids and triangles. Also reports contacts exactly at `max`, because the body with the lower index wins.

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

// Runs a query on bodies and passes the hits to a collector.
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

  // Tests one shape with that pose; the question is in the shape's space. Hits of a compound's part are reported with
  // the index of the part.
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
    // Trees are searched in any order. To make the result independent of it, the hit with the lowest body and part is
    // passed to the collector even when an equally close one was accepted before.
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

}  // namespace engine
