/*
 * Casts the same 1,024 rays through a CollisionWorld, a plain list of bounds and a Bullet copy of
 * the scene, then times storing the world in a PhysicsHistory against a memcpy of similar data.
 * All take their scene from TheMap, which is built once and only read afterwards. BulletMap is
 * derived from it body by body, so a change to the map reaches both engines, save for the
 * capsule's length.
 */
#include <cstring>
#include <memory>
#include <random>

#include <benchmark/benchmark.h>
#include <btBulletCollisionCommon.h>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsHistory.h"

// A raid's map: 180,000 triangles of hilly ground, 2,000 still boxes and 1,200 hit boxes that move.
namespace engine {
namespace {

// 300 * 300 squares of two triangles each, with a side of 600 / 300 = 2.
constexpr int kSide = 300;
constexpr float kWidth = 600;

struct Ray {
  Vec3 from, to;
};

struct Map {
  CollisionWorld world;
  std::vector<Ray> rays;

  Map() {
    // One generator with a fixed seed feeds ground, bodies and rays in turn, so runs can be
    // compared. An extra draw anywhere shifts all that follow.
    std::mt19937 random(1);
    std::uniform_real_distribution<float> unit(0, 1);
    // Braces fix the order of the three draws from left to right; the arguments of a plain call
    // could be evaluated in any order.
    const auto place = [&] { return Vec3{unit(random) * kWidth, 3 * unit(random), unit(random) * kWidth}; };
    std::vector<Vec3> vertices;
    std::vector<uint32_t> indices;
    for (uint32_t z = 0; z <= kSide; ++z)
      for (uint32_t x = 0; x <= kSide; ++x)
        vertices.push_back(
            {static_cast<float>(x) * kWidth / kSide, unit(random), static_cast<float>(z) * kWidth / kSide});
    for (uint32_t z = 0; z < kSide; ++z) {
      for (uint32_t x = 0; x < kSide; ++x) {
        // A row has kSide + 1 = 301 vertices. The first square has the corners 0, 1, 301 and 302
        // and becomes the triangles 0, 301, 1 and 1, 301, 302, which share a diagonal.
        const uint32_t a = z * (kSide + 1) + x;
        for (const uint32_t corner : {a, a + kSide + 1, a + 1, a + 1, a + kSide + 1, a + kSide + 2})
          indices.push_back(corner);
      }
    }
    auto still = std::make_shared<BodySet>();
    still->Begin();
    still->Add({}, Collider::Mesh(vertices, indices), {});
    for (int i = 0; i < 2000; ++i)
      still->Add({}, Collider::Box({.size = {1, 2, 3}}), {place(), Quat::Euler(0, 360 * unit(random), 0)});
    still->Finish();
    world.SetStill(still);
    world.Moving().Begin();
    for (int i = 0; i < 1200; ++i)
      world.Moving().Add({}, Collider::Capsule({{}, {0, 0.4f, 0}, 0.1f}),
                         {place(), Quat::Euler(0, 0, 90 * unit(random))});
    world.Moving().Finish();

    for (int i = 0; i < 1024; ++i) {
      const Vec3 from = place();
      const Vec3 way = Rotate(Quat::Euler(0, 360 * unit(random), 0), {0, 0, 60});
      // Goes 60 along the ground in any direction and sinks by a random part of its starting
      // height: from 2 with a draw of 0.25 it ends at 1.5, never below 0.
      rays.push_back({from, from + way + Vec3{0, -from.y * unit(random), 0}});
    }
  }
};

const Map& TheMap() {
  static const Map map;
  return map;
}

void RayThroughTheTrees(benchmark::State& state) {
  const Map& map = TheMap();
  size_t i = 0;
  for (auto _ : state) {
    const Ray& ray = map.rays[i++ % map.rays.size()];
    CollisionHit hit;
    benchmark::DoNotOptimize(map.world.CastRay(ray.from, ray.to, {}, hit));
  }
}
BENCHMARK(RayThroughTheTrees);

// For comparison: a ray that only looks at each body's bounds, in a plain list.
void RayAgainstAListOfBounds(benchmark::State& state) {
  const Map& map = TheMap();
  std::vector<Aabb> boxes;
  for (int i = 0; i < map.world.BodyCount(); ++i) boxes.push_back(map.world.Body(i).bounds);
  size_t next = 0;
  for (auto _ : state) {
    const Ray& ray = map.rays[next++ % map.rays.size()];
    const Vec3 way = ray.to - ray.from;
    // Divided once for each ray, so that each box needs only multiplications.
    const Vec3 inverse{1 / way.x, 1 / way.y, 1 / way.z};
    int hits = 0;
    for (const Aabb& box : boxes) {
      const Vec3 a = (box.min - ray.from) * inverse;
      const Vec3 b = (box.max - ray.from) * inverse;
      const Vec3 in = Min(a, b);
      const Vec3 out = Max(a, b);
      // The ray meets the box if it has entered on all three axes before it leaves on any, within
      // the fractions 0 to 1. Entries of 0.2, 0.1, 0.3 and exits of 0.6, 0.9, 0.5 count, as 0.3 <=
      // 0.5; an entry at 1.2 lies past the end and doesn't.
      hits += std::max({in.x, in.y, in.z, 0.0f}) <= std::min({out.x, out.y, out.z, 1.0f});
    }
    benchmark::DoNotOptimize(hits);
  }
}
BENCHMARK(RayAgainstAListOfBounds);

// The same scene in Bullet, with its own shapes and trees.
struct BulletMap {
  // The order of the members matters. The world keeps pointers to the three above it, and the mesh
  // shape one to the mesh, so these must be made first and destroyed last.
  btDefaultCollisionConfiguration configuration;
  btCollisionDispatcher dispatcher{&configuration};
  btDbvtBroadphase broadphase;
  btCollisionWorld world{&dispatcher, &broadphase, &configuration};
  btTriangleMesh mesh;
  std::vector<std::unique_ptr<btCollisionShape>> shapes;
  std::vector<std::unique_ptr<btCollisionObject>> objects;

  BulletMap() {
    const CollisionWorld& source = TheMap().world;
    for (int i = 0; i < source.BodyCount(); ++i) {
      const CollisionBody& body = source.Body(i);
      const auto toBullet = [](Vec3 v) { return btVector3(v.x, v.y, v.z); };
      btTransform local = btTransform::getIdentity();
      if (body.shape.kind == ColliderKind::Mesh) {
        const auto& indices = body.shape.mesh->indices;
        const auto corner = [&](size_t at) { return toBullet(body.shape.mesh->vertices[indices[at]]); };
        // All triangles must be in before the shape is made, since its constructor builds the tree
        // from them. The one mesh member serves a single mesh body, as in the map.
        for (size_t t = 0; t < indices.size(); t += 3) mesh.addTriangle(corner(t), corner(t + 1), corner(t + 2));
        shapes.push_back(std::make_unique<btBvhTriangleMeshShape>(&mesh, true));
      } else if (body.shape.kind == ColliderKind::Box) {
        shapes.push_back(std::make_unique<btBoxShape>(toBullet(body.shape.halfSize)));
      } else {
        shapes.push_back(std::make_unique<btCapsuleShape>(body.shape.radius, 0.4f));
        // Bullet centres a capsule on its origin, while the map's runs from 0 to 0.4 along y,
        // hence the shift by half. Both numbers repeat the capsule in Map and must change with it.
        local.setOrigin({0, 0.2f, 0});
      }
      const Quat& q = body.pose.rotation;
      objects.push_back(std::make_unique<btCollisionObject>());
      objects.back()->setCollisionShape(shapes.back().get());
      // The shift applies first, in the body's own frame, so it turns with the body.
      objects.back()->setWorldTransform(btTransform({q.x, q.y, q.z, q.w}, toBullet(body.pose.position)) * local);
      world.addCollisionObject(objects.back().get());
    }
  }
  ~BulletMap() {
    // The objects are destroyed before the world, which would otherwise be left with pointers to
    // them.
    for (const auto& object : objects) world.removeCollisionObject(object.get());
  }
};

void RayThroughBullet(benchmark::State& state) {
  static const BulletMap bullet;
  const Map& map = TheMap();
  size_t i = 0;
  for (auto _ : state) {
    const Ray& ray = map.rays[i++ % map.rays.size()];
    const btVector3 from(ray.from.x, ray.from.y, ray.from.z);
    const btVector3 to(ray.to.x, ray.to.y, ray.to.z);
    // New for each ray: it keeps the closest fraction so far, so a reused one would cut the next
    // ray short.
    btCollisionWorld::ClosestRayResultCallback closest(from, to);
    bullet.world.rayTest(from, to, closest);
    benchmark::DoNotOptimize(closest.m_closestHitFraction);
  }
}
BENCHMARK(RayThroughBullet);

void StoreATick(benchmark::State& state) {
  PhysicsHistory history(16);
  uint32_t tick = 0;
  for (auto _ : state) history.Store(++tick, TheMap().world);
}
BENCHMARK(StoreATick);

void CopyAsManyBytes(benchmark::State& state) {
  const BodySet& bodies = TheMap().world.Moving();
  // Counts the moving bodies and their tree only; the still ones are left out.
  const size_t size =
      bodies.Bodies().size_bytes() + bodies.Tree().Pairs().size_bytes() + bodies.Tree().Items().size_bytes();
  const std::vector<uint8_t> source(size, 1);
  std::vector<std::vector<uint8_t>> slots(16, source);
  size_t slot = 0;
  for (auto _ : state) {
    // Goes round 16 buffers, the number given to the history in StoreATick, so a copy doesn't land
    // where the last one did.
    std::memcpy(slots[slot++ % 16].data(), source.data(), size);
    benchmark::ClobberMemory();
  }
}
BENCHMARK(CopyAsManyBytes);

}  // namespace
}  // namespace engine
