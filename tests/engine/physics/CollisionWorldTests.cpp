/*
 * Checks rays, distances, overlaps and sweeps against worlds of a few simple bodies whose answers
 * can be worked out by hand. Fill puts a list of placed colliders into a body set, and WorldOf
 * joins a still and a moving set into a world. Queries answer with the closest hit, through a
 * collector or by appending to a list. The last test has no fixed answers and checks sweeps and
 * distances against each other at random places.
 */
#include <random>

#include <gtest/gtest.h>

#include "engine/math/Vector.h"
#include "engine/physics/CollisionWorld.h"

namespace engine {
namespace {

struct Placed {
  Collider collider;
  Pose pose;
};

Entity Numbered(size_t index) {
  Entity entity;
  entity.index = static_cast<uint32_t>(index + 1);
  entity.version = 1;
  return entity;
}

// Entities are numbered from the place in the list, so the first still and the first moving body
// of a world share an entity. Tests that mix both sorts compare the body number instead.
void Fill(BodySet& set, std::span<const Placed> bodies) {
  set.Begin();
  for (size_t i = 0; i < bodies.size(); ++i) set.Add(Numbered(i), bodies[i].collider, bodies[i].pose);
  set.Finish();
}

CollisionWorld WorldOf(std::initializer_list<Placed> still, std::initializer_list<Placed> moving = {}) {
  CollisionWorld world;
  auto set = std::make_shared<BodySet>();
  Fill(*set, still);
  world.SetStill(set);
  Fill(world.Moving(), moving);
  return world;
}

void ExpectNear(Vec3 a, Vec3 b, float tolerance = 1e-4f) {
  EXPECT_LT(Distance(a, b), tolerance) << a.ToString() << " " << b.ToString();
}

Collider Ball(float radius = 0.5f, CollisionFilter filter = {}) {
  return Collider::Sphere({.radius = radius}, filter);
}
Collider Cube(float size = 1, CollisionFilter filter = {}) {
  return Collider::Box({.size = Vec3::One() * size}, filter);
}
// A square of two triangles at z = 0, 2 m wide.
Collider Pane() {
  return Collider::Mesh({{-1, -1, 0}, {1, -1, 0}, {1, 1, 0}, {-1, 1, 0}}, {0, 1, 2, 0, 2, 3});
}

}  // namespace

// The first number says what a collider is and the second what it wants to meet, and both sides
// must agree. A shared group above zero overrules this with yes, a shared one below zero with no.
// Groups 3 and -3 differ, so the bits decide again.
TEST(CollisionFilter, MeetsWhenBothSidesWant) {
  EXPECT_TRUE((CollisionFilter{4, 128}.Meets({128, 4})));
  EXPECT_FALSE((CollisionFilter{4, 128}.Meets({128, 1})));
  EXPECT_FALSE((CollisionFilter{4, 128}.Meets({1, 4})));
  EXPECT_TRUE((CollisionFilter{1, 1, 3}.Meets({2, 2, 3})));
  EXPECT_FALSE((CollisionFilter{1, 1, -3}.Meets({1, 1, -3})));
  EXPECT_TRUE((CollisionFilter{1, 1, -3}.Meets({1, 1, 3})));
}

TEST(CollisionWorld, RaysHitFromOutsideAndInside) {
  const CollisionWorld world = WorldOf({{Ball(1), {}}});
  CollisionHit hit;
  ASSERT_TRUE(world.CastRay({-3, 0, 0}, {5, 0, 0}, {}, hit));
  // The ray is 8 m long and meets the ball at x = -1 after 2 m, which gives 2 / 8.
  EXPECT_FLOAT_EQ(hit.fraction, 0.25f);
  EXPECT_EQ(hit.normal, Vec3(-1, 0, 0));
  ExpectNear(hit.position, {-1, 0, 0});
  ASSERT_TRUE(world.CastRay({}, {5, 0, 0}, {}, hit));
  // A ray that starts inside a body hits at once. There is no surface point to take a normal from,
  // so the normal points against the ray.
  EXPECT_EQ(hit.fraction, 0);
  EXPECT_EQ(hit.normal, Vec3(-1, 0, 0));

  EXPECT_FALSE(world.CastRay({2, 0, 0}, {2, 0, 0}, {}, hit)) << "a ray without length hits no body";
  // A miss also resets the hit, which held the ball from the casts above.
  EXPECT_EQ(hit.entity, Entity());
  EXPECT_FALSE(world.CastRay({-3, 0, 0}, {-2, 0, 0}, {}, hit)) << "the ray ends before the body";
  EXPECT_FALSE(world.CastRay({2, 0, 0}, {5, 0, 0}, {}, hit)) << "the ray points away from the body";
}

TEST(CollisionWorld, TrianglesAreHitFromBothSidesAndHaveNoSeams) {
  const CollisionWorld world = WorldOf({{Pane(), {{0, 0, 5}, Quat::Euler(0, 180, 0)}}});
  for (const float side : {-1.0f, 1.0f}) {
    CollisionHit hit;
    ASSERT_TRUE(world.CastRay({0.5f, 0.2f, 5 + side}, {0.5f, 0.2f, 5 - side}, {}, hit));
    // The normal faces the side from which the ray comes, whichever way the triangles wind.
    ExpectNear(hit.normal, {0, 0, side});
    EXPECT_NEAR(hit.fraction, 0.5f, 1e-6f);
  }
  std::mt19937 random(5);
  std::uniform_real_distribution<float> any(-0.9f, 0.9f);
  for (int i = 0; i < 1000; ++i) {  // rays from random places through the common edge of both triangles
    const float along = any(random);
    // The common edge runs along y = x. The half turn about y mirrors x, so in the world it runs
    // along y = -x.
    const Vec3 target{-along, along, 5};
    const Vec3 from{any(random) * 50, any(random) * 50, -40};
    CollisionHit hit;
    // The ray goes on half as far again past the edge, so it can't end short of it. Rounding that
    // leaves a gap between the triangles would show as a miss.
    ASSERT_TRUE(world.CastRay(from, target + (target - from) * 0.5f, {}, hit)) << along;
  }
}

TEST(CollisionWorld, RefusedHitsDontHideHitsBehindThem) {
  const CollisionWorld world =
      WorldOf({{Cube(), {{1, 0, 0}, {}}}, {Cube(), {{3, 0, 0}, {}}}, {Cube(), {{5, 0, 0}, {}}}});
  struct NotTheFirst final : HitCollector {
    // For the first cube, Accept isn't reached, so the ray keeps its full length. Accepting the
    // second cuts maxFraction to (2.5 + 1) / 10 = 0.35, which leaves the third out.
    bool AddHit(const CollisionHit& hit) override { return hit.entity != Numbered(0) && Accept(hit); }
  } collector;
  ASSERT_TRUE(world.CastRay({-1, 0, 0}, {9, 0, 0}, {}, collector));
  EXPECT_EQ(collector.closest.entity, Numbered(1));
  EXPECT_FLOAT_EQ(collector.maxFraction, 0.35f);
}

TEST(CollisionWorld, AllHitsComeInOrderOfBodyAndAreAppended) {
  const CollisionWorld world =
      WorldOf({{Cube(), {{5, 0, 0}, {}}}, {Pane(), {{1, 0, 0}, Quat::Euler(0, 90, 0)}}}, {{Cube(), {{3, 0, 0}, {}}}});
  // The list starts with one entry, so a size of four shows that three hits were added behind it.
  std::vector<CollisionHit> hits(1);
  ASSERT_TRUE(world.CastRay({-1, 0.5f, 0}, {9, 0.5f, 0}, {}, hits));
  ASSERT_EQ(hits.size(), 4u);
  // The moving cube comes first, then the still bodies in the order in which they were added. The
  // pane is the closest at 0.2 and still comes last.
  EXPECT_FLOAT_EQ(hits[1].fraction, 0.35f);
  EXPECT_FLOAT_EQ(hits[2].fraction, 0.55f);
  EXPECT_FLOAT_EQ(hits[3].fraction, 0.2f);
}

TEST(CollisionWorld, OfEquallyCloseHitsTheLowerBodyWins) {
  // Of 20 bodies in one place, the first must answer, in whatever order the tree visits them.
  std::vector<Placed> bodies(40, {Cube(), {{2, 0, 0}, {}}});
  // The first 20 cubes move up out of the way, the lowest with its bottom at 4.5 m, beyond the ray
  // and the search distance of 4. Body 20 is then the lowest one at the shared place.
  for (size_t i = 0; i < 20; ++i) bodies[i].pose.position = {0, 5.0f + static_cast<float>(i), 0};
  CollisionWorld world;
  Fill(world.Moving(), bodies);
  CollisionHit hit;
  ASSERT_TRUE(world.CastRay({}, {4, 0, 0}, {}, hit));
  EXPECT_EQ(hit.body, 20);
  ASSERT_TRUE(world.Distance(Vec3(), 4, {}, hit));
  EXPECT_EQ(hit.body, 20);
  EXPECT_FLOAT_EQ(hit.fraction, 1.5f);
}

TEST(CollisionWorld, ABrokenBodyHidesNoOther) {
  std::vector<Placed> bodies(9, {Cube(), {{2, 0, 0}, {}}});
  bodies[4].pose.position.x = NAN;
  CollisionWorld world;
  Fill(world.Moving(), bodies);
  std::vector<CollisionHit> hits;
  EXPECT_TRUE(world.CastRay({}, {4, 0, 0}, {}, hits));
  // Nine cubes less the one at NAN. Its bounds must not spoil those of the tree around it.
  EXPECT_EQ(hits.size(), 8u);
  EXPECT_FALSE(world.CastRay({NAN, 0, 0}, {4, 0, 0}, {}, hits));
}

TEST(CollisionWorld, MeasuresDistances) {
  const CollisionWorld world = WorldOf({{Cube(2), {{10, 0, 0}, {}}}});
  CollisionHit hit;
  ASSERT_TRUE(world.Distance({9.2f, 0, 0}, 1, {}, hit));
  // The cube's near face is at x = 9, so a point at 9.2 is 0.2 m deep and its distance is below
  // zero. The normal and the position belong to the closest face.
  EXPECT_NEAR(hit.fraction, -0.2f, 1e-5f);
  ExpectNear(hit.normal, {-1, 0, 0});
  ExpectNear(hit.position, {9, 0, 0});
  ASSERT_TRUE(world.Distance(Ball(), {{7, 0, 0}, {}}, 2, hit));
  EXPECT_NEAR(hit.fraction, 1.5f, 1e-5f);
  EXPECT_FALSE(world.Distance({7, 0, 0}, 1.9f, {}, hit));

  ASSERT_TRUE(DistanceTo(Cube(2), {0, 3, 0}, 5, {}, hit));
  EXPECT_NEAR(hit.fraction, 2, 1e-5f);
  EXPECT_FALSE(DistanceTo(Cube(2, {1, 1}), {0, 3, 0}, 5, {2, 2}, hit));
}

TEST(CollisionWorld, OverlapTellsMovingFromStatic) {
  const CollisionWorld world =
      WorldOf({{Cube(), {}}, {Cube(), {{9, 0, 0}, {}}}}, {{Cube(), {{9, 0, 0}, {}}}, {Cube(), {}}});
  std::vector<int> bodies;
  world.Overlap({{-1, -1, -1}, {1, 1, 1}}, {}, BodyChoice::All, bodies);
  // Moving bodies are numbered first, here 0 and 1, and still ones follow as 2 and 3. The cubes at
  // the origin are therefore the second moving and the first still one.
  EXPECT_EQ(bodies, (std::vector{1, 2}));
  world.Overlap({{-1, -1, -1}, {1, 1, 1}}, {}, BodyChoice::Moving, bodies);
  // Overlap replaces the contents of the list, while a ray cast with a list appends to it.
  EXPECT_EQ(bodies, std::vector{1});
  EXPECT_EQ(world.MovingCount(), 2);
  EXPECT_EQ(world.BodyCount(), 4);
}

TEST(CollisionWorld, PartsOfACompoundAnswerForThemselves) {
  PhysicsMaterial glass;
  glass.tags = 7;
  Collider pane = Pane();
  pane.SetMaterial(glass);
  const Collider::Part parts[] = {{Cube(), {{0, 3, 0}, {}}}, {pane, {{0, 0, 1}, {}}}};
  const CollisionWorld world = WorldOf({{Collider::Compound(parts), {{0, 0, 0}, Quat::Euler(0, 90, 0)}}});
  CollisionHit hit;
  ASSERT_TRUE(world.CastRay({5, 0.3f, 0.2f}, {-5, 0.3f, 0.2f}, {}, hit));
  // The key is the place in the list of parts. The quarter turn brings the pane from z = 1 to x =
  // 1, and the cube is too high for the ray.
  EXPECT_EQ(hit.colliderKey, 1u);
  EXPECT_EQ(hit.material.tags, 7);
  ExpectNear(hit.position, {1, 0.3f, 0.2f});
  ExpectNear(hit.normal, {1, 0, 0});
}

TEST(Collider, ChangesReachEveryCopyButNoClone) {
  Collider capsule = Collider::Capsule({{0, 0.3f, 0}, {0, 1.5f, 0}, 0.3f});
  const Collider copy = capsule;
  const Collider clone = capsule.Clone();
  const CollisionWorld built = WorldOf({}, {{capsule, {}}});
  // Copies share one shape, so the copy's top drops to 0.7 + 0.3 = 1 m. The clone has its own
  // shape and stays at 1.8 m.
  capsule.SetCapsule({{0, 0.3f, 0}, {0, 0.7f, 0}, 0.3f});
  EXPECT_FLOAT_EQ(copy.LocalBounds().max.y, 1);
  EXPECT_FLOAT_EQ(clone.LocalBounds().max.y, 1.8f);
  CollisionHit hit;
  EXPECT_TRUE(built.CastRay({-1, 1.5f, 0}, {1, 1.5f, 0}, {}, hit)) << "a world keeps the shape that it was built with";
  EXPECT_ANY_THROW(Cube().SetCapsule({}));
  // Index 2 points past the two vertices.
  EXPECT_ANY_THROW(Collider::Mesh({{}, {}}, {0, 1, 2}));
}

// Distances must agree with each sweep: above zero on the way, zero at the hit.
TEST(CollisionWorld, SweepsEndWhereDistancesDo) {
  const Collider shapes[] = {
      Collider::Sphere({{0.2f, 0, 0}, 0.6f}),
      Collider::Capsule({{0, -0.5f, 0.1f}, {0, 0.7f, 0}, 0.4f}),
      Collider::Box({{0, 0.1f, 0}, {1, 1.5f, 0.7f}, Quat::Euler(10, 20, 30)}),
      Collider::Box({{0, 0.1f, 0}, {1, 1.5f, 0.7f}, Quat::Euler(40, 20, 30), 0.2f}),
      Collider::Mesh({{-1, 0, 0.2f}, {1, 0, 0}, {0, 1.2f, 0}, {0, -1, 0.4f}}, {0, 1, 2, 1, 3, 0}),
  };
  std::mt19937 random(7);
  std::uniform_real_distribution<float> unit(-1, 1);
  const auto any = [&](float size) { return Vec3{unit(random), unit(random), unit(random)} * size; };
  int hits = 0;
  for (const Collider& target : shapes) {
    for (const Collider& asker : shapes) {
      SCOPED_TRACE(testing::Message() << "from " << &asker - shapes << " to " << &target - shapes);
      for (int i = 0; i < 150; ++i) {
        const Quat rotation = Quat::Euler(any(180));
        const Vec3 place = any(3);
        const CollisionWorld world = WorldOf({}, {{target, {place, Quat::Euler(any(180))}}});
        const Vec3 from = any(6);
        // The sweep aims at a point near the target and goes half as far beyond it, so that most
        // sweeps come close and can also pass by.
        const Vec3 to = from + (place + any(1.5f) - from) * 1.5f;
        CollisionHit near;
        // A start that already touches the target has no free way to measure.
        if (world.Distance(asker, {from, rotation}, 0, near)) continue;
        CollisionHit hit;
        const bool isHit = world.CastCollider(asker, rotation, from, to, hit);
        hits += isHit;
        // Without a hit, the whole way must be free.
        const float end = isHit ? hit.fraction : 1;
        for (int step = 0; step <= 20; ++step) {
          // The last step lies at the end of the sweep and leaves its distance in near, which the
          // check after the loop uses.
          const float fraction = end * static_cast<float>(step) / 20;
          if (!world.Distance(asker, {Lerp(from, to, fraction), rotation}, 50, near)) FAIL();
          ASSERT_GT(near.fraction, -2e-3f) << "the sweep passes through the target at " << fraction << " of " << end;
        }
        if (isHit) {
          ASSERT_NEAR(near.fraction, 0, 2e-3f);
          ASSERT_TRUE(world.Distance(hit.position, 1, {}, near));
          ASSERT_NEAR(near.fraction, 0, 2e-3f) << "the hit position lies on the body";
        }
      }
    }
  }
  // There are 25 pairs with 150 tries each. The count makes sure that the checks at the hit have
  // really run.
  EXPECT_GT(hits, 1000);
}

}  // namespace engine
