/*
 * Checks what players see and hear of projectile hits, bounces and trails. The tests create the
 * components of a hit by hand, so no projectile has to fly and no server has to run. Frame() then
 * lets the effect systems read them, plays the queued commands, steps the app and returns the
 * names of the sounds heard. Drawn effects are counted through HitEffects or looked up as scene
 * objects by name. The base fixture uses a client world, and the derived one repeats the checks in
 * a server world, where sounds play but nothing is drawn.
 */
#include <gtest/gtest.h>

#include "HitEffects.h"
#include "battle/raid/Register.h"
#include "battle/rules/projectiles/GhostProjectile.h"
#include "battle/rules/projectiles/ProjectileFxSystem.h"
#include "battle/rules/projectiles/ProjectileTrails.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battle/stage/sound/SoundEvent.h"
#include "core/Register.h"
#include "core/config/ConfigVarManager.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scene/Scenes.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "items/components/WeaponComponents.h"
#include "items/model/BaseComponent.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/Register.h"

namespace battle {
namespace {

using Sounds = std::vector<std::string>;

// The first three go into DataId or EffectDataId, while kConcrete is a surface material. That is
// why kGrenade and kConcrete can both be 2.
constexpr int32_t kBullet = 1, kGrenade = 2, kBlade = 3, kConcrete = 2;

class ProjectileFxTest : public testing::Test, ISoundSystemVisitor {
 protected:
  // The order matters: the repositories come before the effects that are built from them, and
  // injection comes last, when both systems and the effects' scope exist. A system that a test
  // creates later has to be injected by that test.
  explicit ProjectileFxTest(engine::WorldKind kind = engine::WorldKind::Client)
      : world(engine::Worlds::Create("Raid", kind, Systems())) {
    engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
    for (const auto registerTypes :
         {core::RegisterTypes, items::RegisterTypes, meta::RegisterTypes, battle::RegisterTypes})
      registerTypes(engine::TypeRegistry::Shared());
    ProjectileFxSystem::RegisterConfigVars(vars);
    repositories.emplace();
    effects.emplace(app, *repositories);
    systems = {&world.GetOrCreate<ProjectileFxSystem>(), &world.GetOrCreate<HitFxSystem>()};
    world.Inject(*effects->scope);
  }
  // The body runs before the members are destroyed, so the world and its systems are gone before
  // the effects and repositories injected into them.
  ~ProjectileFxTest() override { world.Dispose(); }

  static engine::SystemRegistry Systems() {
    engine::SystemRegistry systems;
    systems.Add<engine::FixedStepGroup>();
    engine::RegisterPhysicsSystems(systems);
    return systems;
  }

  // Plays the next frame, and returns its sounds.
  Sounds Frame() {
    // The world isn't stepped as a whole here, so the systems are updated one by one and the
    // commands queued for the start of the simulation are played by hand.
    for (engine::System* system : systems) system->Update();
    world.Commands(engine::Point::BeginSimulation).Play();
    app.Step();
    // The list was moved from at the end of the last frame, which leaves its content unspecified,
    // so it is cleared before it is filled.
    _heard.clear();
    effects->sounds.Visit(*this);
    // Stopping the sounds after the visit lets each one count for a single frame. Otherwise a long
    // sound would turn up again in the next frame's list.
    effects->sounds.StopAll();
    return std::move(_heard);
  }

  engine::HeadlessApp app;
  core::ConfigVarManager vars;
  std::optional<ProgramRepositories> repositories;
  engine::World& world;
  std::optional<HitEffects> effects;
  std::vector<engine::System*> systems;

 private:
  void VisitPlayingEvent(core::Handle, const SoundEvent& soundEvent, const SoundOverrideParameters&,
                         const TrackableSoundEventsPlayer*, engine::Vec3, float, float) override {
    _heard.push_back(soundEvent.Object().Name());
  }
  Sounds _heard;
};

struct ServerProjectileFxTest : ProjectileFxTest {
  ServerProjectileFxTest() : ProjectileFxTest(engine::WorldKind::Server) {}
};

}  // namespace

TEST_F(ProjectileFxTest, HitsAreShownOnceUnlessTheyHaveNoEffect) {
  // The box reaches from z = 0 to z = 1, so its front face lies exactly where the bullet hits.
  world.Create(engine::Position{{0, 0, 0.5f}}, engine::Rotation(), engine::InPhysics(),
               engine::Collider::Box({.size = {1, 1, 1}}));
  world.Physics().Build();
  ProjectileStaticState bullet{.Velocity = {0, 0, 300}};
  bullet.Id.DataId = kBullet;
  const engine::Entity entity = world.Create(bullet, ProjectileCollisionInfo{{}, {0, 0, -1}, kConcrete, 5});
  EXPECT_EQ(Frame(), Sounds{"BulletImpact"});
  // The collision info is unchanged, with tick 5 as before, so it isn't a new hit.
  EXPECT_EQ(Frame(), Sounds());
  EXPECT_EQ(effects->CountShown("Effects/ConcreteDust"), 1u);
  EXPECT_EQ(effects->CountShown("Effects/BulletHole"), 1u);
  *world.Get<ProjectileCollisionInfo>(entity) = {{}, {0, 0, -1}, -1, 6};
  // Tick 6 makes this a new collision, but on material -1, which has no effect.
  EXPECT_EQ(Frame(), Sounds());

  // Of these two hits only the one on concrete sounds. The hole counted below is still the
  // bullet's.
  for (const int32_t material : {-1, kConcrete})
    world.Create(HitEvent{.SurfaceNormal = {0, 1, 0}, .SurfaceMaterial = material, .EffectDataId = kBlade});
  EXPECT_EQ(Frame(), Sounds{"BulletImpact"});
  EXPECT_EQ(effects->CountShown("Effects/BulletHole"), 1u) << "blades leave no holes";
  EXPECT_TRUE(engine::EntityQuery(world.NewQuery().All<HitEvent>()).IsEmpty());
}

TEST_F(ProjectileFxTest, BulletHolesTurnWithTheDoor) {
  // The collider's centre is half a metre beside the entity's position, so the door turns about
  // its edge at x = 1, like on a hinge.
  const engine::Entity door = world.Create(engine::Position{{1, 0, 5}}, engine::Rotation(), engine::InPhysics(),
                                           engine::Collider::Box({.center = {0.5f, 1, 0}, .size = {1, 2, 0.1f}}));
  world.Physics().Build();
  world.Create(ProjectileStaticState{.Id = {kBullet, 0, 1, 5}, .Velocity = {0, 0, 300}},
               ProjectileCollisionInfo{{1.8f, 1, 4.95f}, {0, 0, -1}, kConcrete, 5});
  Frame();
  const engine::SceneObject* hole = engine::FindObject("BulletHole");
  ASSERT_TRUE(hole);
  *world.Get<engine::Rotation>(door) = {engine::Quat::Euler(0, 90, 0)};
  Frame();
  // In the door's own space the hit is at (0.8, 1, -0.05). A quarter turn makes that (-0.05, 1,
  // -0.8), and added to the door's position (1, 0, 5) it gives (0.95, 1, 4.2).
  EXPECT_LT(engine::Distance(hole->Position(), {0.95f, 1, 4.2f}), 0.01f);
  EXPECT_GT(engine::Dot(engine::ForwardOf(hole->Rotation()), engine::Vec3::Right()), 0.99f);
}

TEST_F(ProjectileFxTest, FallingBodiesAndRailingsLeaveNoBulletHolesInTheAir) {
  world.Create(engine::Position(), engine::Rotation(), engine::InPhysics(),
               engine::Collider::Box({.size = {1, 1, 1}}, {.belongsTo = CollisionCategory::kRagdolls}));
  // This is the railing: 4 m long, but only 8 cm high and 6 cm deep.
  world.Create(engine::Position{{0, 5, 0}}, engine::Rotation(), engine::InPhysics(),
               engine::Collider::Box({.size = {4, 0.08f, 0.06f}}));
  world.Physics().Build();
  for (const engine::Vec3 hit : {engine::Vec3{0, 0, -0.5f}, engine::Vec3{0, 5, -0.03f}})
    world.Create(ProjectileStaticState{.Id = {kBullet, 0, 1, 5}, .Velocity = {0, 0, 300}},
                 ProjectileCollisionInfo{hit, {0, 0, -1}, 0, 5});
  EXPECT_EQ(Frame(), (Sounds{"BulletImpact", "BulletImpact"}));
  EXPECT_EQ(effects->CountShown("Effects/BulletHole"), 0u);
}

TEST_F(ProjectileFxTest, TrailsBeginAtTheirDistanceFromTheWeapon) {
  auto& trails = world.GetOrCreate<ProjectileTrailSpawnSystem>();
  // The constructor injected before this system existed, so it has to be done again.
  world.Inject(*effects->scope);
  const engine::Entity bullet =
      world.Create(ProjectileStaticState{.Id = {kBullet, 0, 1, 5}, .Velocity = {0, 0, 300}, .TrailStartDistance = 3},
                   engine::Position{{0, 0, 2.9f}}, engine::Rotation());
  trails.Update();
  EXPECT_FALSE(engine::FindObject("Tracer"));
  world.Get<engine::Position>(bullet)->value.z = 9;
  trails.Update();
  const engine::SceneObject* trail = engine::FindObject("Tracer");
  ASSERT_TRUE(trail);
  // The bullet is already at z = 9 when the trail appears, yet the trail begins at 3.
  EXPECT_NEAR(trail->Position().z, 3, 0.01f);
}

TEST_F(ProjectileFxTest, GrenadesHaveTheirOwnModelAndBounceSound) {
  world.Create(GhostProjectile{.DataId = kGrenade}, ProjectileCollisionInfo{{0, 0, 1}, {0, 1, 0}, kConcrete, 20});
  EXPECT_EQ(Frame(), Sounds{"GrenadeBounce"}) << "grenades sound though only the thrower is told their velocity";
  const auto& projectiles = *repositories->GetRepository<IProjectileDataRepository>();
  for (const auto& item : repositories->GetRepository<items::IItemTemplatesRepository>()->GetAllData()) {
    const auto* thrown = item->GetComponent<items::ProjectileComponent>();
    if (!thrown) continue;
    EXPECT_EQ(projectiles.GetData(thrown->GetData().DataId).VisualName,
              item->GetComponent<items::BaseComponent>()->VisualName());
  }
}

TEST_F(ServerProjectileFxTest, ServersPlayBouncesAndExplosionsUnseen) {
  const engine::Entity grenade =
      world.Create(GhostProjectile{.DataId = kGrenade}, GhostProjectileVelocity{}, GhostProjectileEffectState(),
                   engine::Position{{0, 0, 4}}, ProjectileCollisionInfo());
  // Bounces are compared with the last one that sounded, at z = 1 and tick 20. Tick 25 is too
  // soon, and z = 1.05 is too near even at tick 32. Both stay silent and don't count as the last
  // bounce, so z = 2 at tick 32 sounds.
  const auto bounce = [&](float z, uint32_t tick) {
    *world.Get<ProjectileCollisionInfo>(grenade) = {{0, 0, z}, {0, 1, 0}, kConcrete, tick};
    return Frame().size();
  };
  EXPECT_EQ(bounce(1, 20), 1u);
  EXPECT_EQ(bounce(2, 25), 0u) << "a bounce too soon after the last makes no sound";
  EXPECT_EQ(bounce(1.05f, 32), 0u) << "a bounce at the same place makes no sound";
  EXPECT_EQ(bounce(2, 32), 1u);
  world.Get<GhostProjectileEffectState>(grenade)->Triggered = true;
  EXPECT_EQ(Frame(), Sounds{"Explosion"});
  // Triggered is still true, but the explosion sounds only once.
  EXPECT_EQ(Frame(), Sounds());
  for (const char* drawn : {"Effects/ConcreteDust", "Effects/BulletHole"}) EXPECT_EQ(effects->CountShown(drawn), 0u);
}

}  // namespace battle
