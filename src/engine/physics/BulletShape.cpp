/*
 * Translates a collider into shapes of the library. Add() walks through the collider, including
 * nested compounds, and collects a flat list of pieces with their poses relative to the center of
 * mass. The constructor then uses a single piece directly if it needs no offset, or joins all
 * pieces in a compound. The pieces are owned here, since the library's compound only points to
 * them.
 */
#include "engine/physics/BulletShape.h"

#include <algorithm>

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btCompoundShape.h>
#include <BulletCollision/CollisionShapes/btConcaveShape.h>
#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/BoundsWalk.h"
#include "engine/physics/BulletMath.h"

namespace engine {
namespace {

// In metres. The library rounds its shapes by this much; only triangles and hulls grow by it.
constexpr float kMargin = 0.005f;

// A mesh that finds its triangles in the tree that rays use as well.
class MeshShape final : public btConcaveShape {
 public:
  explicit MeshShape(const ColliderShape& shape) : _mesh(*shape.mesh), _bounds(shape.LocalBounds()) {
    m_shapeType = FAST_CONCAVE_MESH_PROXYTYPE;  // the custom type would be taken for a distance field
    setMargin(kMargin);
  }

  // The tree may also deliver triangles that are merely near; the callback gets them all. Triangle
  // 5 has the indices 15 to 17, and size_t keeps that product from overflowing.
  void processAllTriangles(btTriangleCallback* callback, const btVector3& min, const btVector3& max) const override {
    EachNear(_mesh.tree, {FromBullet(min), FromBullet(max)}, [&](uint32_t triangle) {
      btVector3 corners[3];
      for (uint32_t i = 0; i < 3; ++i) corners[i] = ToBullet(_mesh.vertices[_mesh.indices[3 * size_t{triangle} + i]]);
      callback->processTriangle(corners, 0, static_cast<int>(triangle));
    });
  }
  void getAabb(const btTransform& transform, btVector3& min, btVector3& max) const override {
    btTransformAabb(ToBullet(_bounds.min), ToBullet(_bounds.max), getMargin(), transform, min, max);
  }
  // Scaling is ignored: the tree and the vertices are used as they are.
  void setLocalScaling(const btVector3&) override {}
  const btVector3& getLocalScaling() const override {
    static const btVector3 one(1, 1, 1);
    return one;
  }
  // Zero is enough, as dynamic bodies get a hull instead of this shape.
  void calculateLocalInertia(btScalar, btVector3& inertia) const override { inertia.setZero(); }
  const char* getName() const override { return "Mesh"; }

 private:
  const MeshData& _mesh;
  Aabb _bounds;
};

// Returns the rotation that turns the y axis, along which the library's capsules lie, into a direction.
Quat FromUp(Vec3 direction) {
  // The cross product and 1 + cosine form a quaternion of half the angle once normalized. For the
  // x direction that is (0, 0, -1, 1) before normalizing, a turn by -90 degrees about z.
  const Vec3 axis = Cross(Vec3::Up(), direction);
  const float cosine = direction.y;
  // Straight down, axis and 1 + cosine both vanish, so a half turn about x is used.
  if (cosine < -0.9999f) return {1, 0, 0, 0};
  return Normalize(Quat{axis.x, axis.y, axis.z, 1 + cosine});
}

}  // namespace

struct BulletShape::Placed {
  btCollisionShape* piece;
  Pose pose;
};

// Defined here because the header only declares btCollisionShape, and deleting one needs its full
// type.
BulletShape::~BulletShape() = default;

BulletShape::BulletShape(const ColliderShape& shape, Vec3 massCenter, bool isDynamic) {
  std::vector<Placed> placed;
  Add(shape, {-massCenter, {}}, isDynamic, placed);
  // The only piece is also the last, so Root() returns it without the cost of a compound. A
  // collider without pieces gets an empty compound, so Root() is valid for it too.
  if (placed.size() == 1 && Length(placed[0].pose.position) < 1e-5f && placed[0].pose.rotation == Quat()) return;
  auto whole = std::make_unique<btCompoundShape>();
  for (const Placed& piece : placed) whole->addChildShape(ToBullet(piece.pose), piece.piece);
  _pieces.push_back(std::move(whole));
}

// `pose` is that of the collider relative to the center of mass. Pieces go to `placed` and, for
// ownership, to `_pieces`.
void BulletShape::Add(const ColliderShape& shape, const Pose& pose, bool isDynamic, std::vector<Placed>& placed) {
  const auto add = [&](std::unique_ptr<btCollisionShape> piece, Vec3 position, const Quat& rotation) {
    placed.push_back({piece.get(), pose * Pose{position, rotation}});
    _pieces.push_back(std::move(piece));
  };
  switch (shape.kind) {
    case ColliderKind::None:
      break;
    case ColliderKind::Sphere:
      add(std::make_unique<btSphereShape>(shape.radius), shape.center, {});
      break;
    case ColliderKind::Capsule: {
      // For a capsule, `center` and `halfSize` hold the two ends of its axis. Ends at heights 0.3
      // and 1.5 give a length of 1.2, without the round caps, and a middle at 0.9.
      const Vec3 axis = shape.halfSize - shape.center;
      add(std::make_unique<btCapsuleShape>(shape.radius, Length(axis)), (shape.center + shape.halfSize) * 0.5f,
          FromUp(Normalize(axis)));
      break;
    }
    case ColliderKind::Box: {
      // The rounding radius is added to the box, whose corners stay sharp here.
      const Vec3 half = shape.halfSize + Vec3::One() * shape.radius;
      auto box = std::make_unique<btBoxShape>(ToBullet(half));
      // The margin lies inside the box, so it must not exceed the smallest half size.
      box->setMargin(std::min({kMargin, half.x, half.y, half.z}));
      add(std::move(box), shape.center, shape.rotation);
      break;
    }
    case ColliderKind::Mesh:
      if (isDynamic) {
        auto hull = std::make_unique<btConvexHullShape>();
        // `false` puts off the bounds, which are computed once after the last point.
        for (const Vec3 vertex : shape.mesh->vertices) hull->addPoint(ToBullet(vertex), false);
        hull->recalcLocalAabb();
        hull->setMargin(kMargin);
        add(std::move(hull), {}, {});
      } else {
        add(std::make_unique<MeshShape>(shape), {}, {});
      }
      break;
    case ColliderKind::Compound:
      // Poses multiply from the outside in, so parts of nested compounds end up in the same list.
      for (const Collider::Part& part : shape.compound->parts)
        Add(part.collider.Shape(), pose * part.pose, isDynamic, placed);
      break;
  }
}

}  // namespace engine
