/*
 * Checks which entity a ray reports when some colliders in its way must be skipped, using a real
 * physics world and plates that stand across the x axis. AddPlate creates the colliders, an Update
 * of the world lets the physics systems take them in, and Cast then runs one collector along the
 * ray from the origin to x = 10. Plates must therefore be added before the Update that precedes
 * the cast. The last two tests use the same world for bodies that follow animated objects and for
 * a ray timing system.
 */
#include <gtest/gtest.h>

#include "battle/raid/debug/RayCastPerformanceTestSystem.h"
#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/rules/world/HitCollectors.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/rules/world/PhysicsBodyAnimation.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/testing/LogCapture.h"

namespace battle {
namespace {

using engine::Entity;
using engine::Vec3;
using HitColliderQuery::HitResult;

// Thin plates stand in the way of a ray along the x axis.
class HitCollectorTest : public testing::Test {
 protected:
  HitCollectorTest() {
    engine::SystemRegistry systems;
    systems.Add<engine::FixedStepGroup, PhysicsBodyAnimationInitializationSystem>();
    engine::RegisterPhysicsSystems(systems);
    world = &engine::Worlds::Create("Rays", engine::WorldKind::Client, systems);
  }
  // The fixture holds a plain pointer, so the world has to be ended here.
  ~HitCollectorTest() override { world->Dispose(); }

  Entity AddPlate(float x) {
    // The box is centred on x and 0.02 thick, so the ray enters it at x - 0.01.
    return world->Create(engine::Position{{x, 0, 0}}, engine::InPhysics(),
                         engine::Collider::Box({.size = {0.02f, 1, 1}}));
  }
  const engine::CollisionWorld& Collisions() const { return world->Physics().Collisions(); }
  // The first entity that is hit, or null.
  Entity Cast(engine::HitCollector&& collector) const {
    HitResult hit;
    HitColliderQuery::Query(*world, Collisions(), {}, {10, 0, 0}, {}, collector, hit);
    // The collider's own entity is preferred, because Entity may name the owner of the collider.
    return hit.HitColliderEntity ? hit.HitColliderEntity : hit.Entity;
  }

  engine::World* world;
  // Made from plain numbers and not created in the world: they serve as casters and owners to
  // compare with.
  const Entity shooter{1000, 1}, target{1001, 1}, other{1002, 1};
};

TEST_F(HitCollectorTest, ShotsPassTransparentAndPiercedSurfaces) {
  const Entity pane = AddPlate(1), wall = AddPlate(2);
  world->Update(0.1);
  struct {
    SurfaceMaterial surface;
    float power;
    bool isPassed;
  } const cases[] = {
      {{.PiercingResistance = 3, .IsTransparent = true}, 3, true},
      {{.PiercingResistance = 3, .IsTransparent = true}, 2.9f, false},
      {{.PiercingResistance = 0, .IsTransparent = true}, 100, false},
      {{.PiercingResistance = 3, .IsTransparent = false}, 100, false},
  };
  for (const auto& [surface, power, isPassed] : cases) {
    world->Add(pane, surface);
    // Only the first case reaches the wall. The pane must be transparent, and its resistance must
    // be above 0 and not above the power: 3 against 3 passes, 3 against 2.9 stops the ray, and 0
    // stops it even at a power of 100.
    EXPECT_EQ(Cast(ClosestHitCollectorIgnoreCasterAndTransparentSurfaces(*world, shooter, power)) == wall, isPassed)
        << surface.PiercingResistance << ' ' << power;
  }
}

TEST_F(HitCollectorTest, ShooterIsIgnored) {
  const Entity hitBox = AddPlate(1), wall = AddPlate(2);
  world->Add(hitBox, HitColliderOwner{shooter});
  world->Update(0.1);
  EXPECT_EQ(Cast(ClosestHitCollectorIgnoreCaster(hitBox)), wall);
  // This collector compares the caster with the hit entity alone, so a hit box that merely belongs
  // to the shooter still stops the ray. The variants with an owner check go on to the wall.
  EXPECT_EQ(Cast(ClosestHitCollectorIgnoreCaster(shooter)), hitBox);
  EXPECT_EQ(Cast(ClosestHitCollectorIgnoreCasterWithOwnerCheck(*world, shooter)), wall);
  EXPECT_EQ(Cast(ClosestHitCollectorIgnoreCasterAndTransparentSurfaces(*world, shooter, 0)), hitBox);
  EXPECT_EQ(Cast(ClosestHitCollectorIgnoreCasterAndTransparentSurfacesWithOwnerChecks(*world, shooter, 0)), wall);

  engine::CollisionHit hit;
  EXPECT_TRUE(
      CollisionCasts::CollisionCastWithRadiusIgnoreCaster(Collisions(), hitBox, 0.3f, {}, {10, 0, 0}, hit, 1, 1));
  EXPECT_EQ(hit.entity, wall);
}

TEST_F(HitCollectorTest, BodyPartsAreHiddenByOtherObjectsOnly) {
  const Entity own = AddPlate(1), wall = AddPlate(2), arm = AddPlate(3), head = AddPlate(4), stranger = AddPlate(5);
  world->Add(own, HitColliderOwner{shooter});
  for (const Entity part : {arm, head}) world->Add(part, HitColliderOwner{target});
  world->Add(arm, BodyPartLink{1});
  world->Add(head, BodyPartLink{5});
  world->Add(stranger, HitColliderOwner{other});
  world->Update(0.1);
  // Without a wanted part the nearest plate that isn't the shooter's own wins. With part 5 the
  // head at 4 is found behind the wall and the arm; no plate is part 2, so the ray passes both
  // parts and ends at the stranger.
  EXPECT_EQ(Cast(BodyPartHitCollector(*world, shooter, target, -1)), wall);
  EXPECT_EQ(Cast(BodyPartHitCollector(*world, shooter, target, 5)), head);
  EXPECT_EQ(Cast(BodyPartHitCollector(*world, shooter, target, 2)), stranger);
}

TEST_F(HitCollectorTest, AllHitsComeNearestFirst) {
  const Entity far = AddPlate(2), near = AddPlate(0.5f), middle = AddPlate(1), own = AddPlate(1.5f);
  world->Add(own, HitColliderOwner{shooter});
  world->Update(0.1);
  std::vector<HitResult> results(5);
  HitColliderQuery::QueryAll(*world, Collisions(), shooter, {}, {10, 0, 0}, {}, results);
  // The five entries from before are dropped, and so is the shooter's own plate at 1.5.
  ASSERT_EQ(results.size(), 3u);
  EXPECT_EQ(results[0].Entity, near);
  EXPECT_EQ(results[1].Entity, middle);
  EXPECT_EQ(results[2].Entity, far);

  // New hits are sorted together with the hits that the list held before.
  std::vector<engine::CollisionHit> hits(1);
  hits[0].position = {0.7f, 0, 0};
  // The ray ends at 1.2, so it adds the plates at 0.5 and 1, and the old hit at 0.7 must land
  // between them.
  EXPECT_TRUE(CollisionCasts::RayCastAll(Collisions(), {}, {1.2f, 0, 0}, hits, 1, 1));
  ASSERT_EQ(hits.size(), 3u);
  EXPECT_EQ(hits[1].position.x, 0.7f);
  // This ray runs along y and meets no plate, yet the answer is true while the list still holds
  // earlier hits.
  EXPECT_TRUE(CollisionCasts::RayCastAll(Collisions(), {}, {0, 1, 0}, hits, 1, 1));
}

TEST_F(HitCollectorTest, BodiesFollowAnimatedObjectsOnceTheseAreThere) {
  const core::UniqueId id = core::UniqueId::New();
  const Entity body = world->Create(engine::Position(), engine::Rotation(), engine::WorldMatrix(),
                                    PhysicsBodyAnimation{.AnimatedObjectId = id, .AnchorId = 2});
  world->Update(0.1);
  EXPECT_FALSE(world->Has<PhysicsBodyAnimationSource>(body));
  const Entity gate = world->Create(SceneObject{id}, engine::DynamicList<SceneObjectAnchorState>{
                                                         {.AnchorId = 1}, {.AnchorId = 2, .PrevPosition = {1, 2, 3}}});
  // Now the object with the wanted id exists, so the body is tied to it and takes the position of
  // anchor 2, not of anchor 1.
  world->Update(0.1);
  ASSERT_TRUE(world->Has<PhysicsBodyAnimationSource>(body));
  EXPECT_EQ(world->Get<PhysicsBodyAnimationSource>(body)->SceneObjectEntity, gate);
  EXPECT_EQ(world->Get<engine::Position>(body)->value, Vec3(1, 2, 3));
}

TEST_F(HitCollectorTest, ThePerformanceTestEndsByItself) {
  auto& test = world->GetOrCreate<RayCastPerformanceTestSystem>();
  const engine::LogCapture log;
  const auto update = [&](int times) {
    for (int i = 0; i < times; ++i) test.Update();
  };
  // 5009 updates give 500 rounds of 12 messages. The next 100 give just one more round, together
  // with the 12 averages, and then the system stays quiet.
  update(5009);
  EXPECT_EQ(log.Count(engine::LogLevel::Info, "Rays cast"), 500 * 12);
  EXPECT_EQ(log.Count(engine::LogLevel::Info, "Average of rays"), 0);
  update(100);
  EXPECT_EQ(log.Count(engine::LogLevel::Info, "Rays cast"), 501 * 12);
  EXPECT_EQ(log.Count(engine::LogLevel::Info, "Average of rays"), 12);
}

}  // namespace
}  // namespace battle
