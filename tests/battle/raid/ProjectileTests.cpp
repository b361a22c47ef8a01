#include "battle/rules/character/HitColliders.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/input/UserCommands.h"
#include "battle/rules/projectiles/GhostProjectileSystems.h"
#include "battle/rules/projectiles/ProjectileSpawnSystem.h"
#include "battle/rules/projectiles/ProjectileState.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "battletest/RunningRaid.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/replication/Connection.h"
#include "engine/replication/Replicas.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {
namespace {

using engine::Entity;
using engine::Vec3;

class ProjectileTest : public RunningRaidTest {
 protected:
  static constexpr uint32_t kShotsMask = 0xFFFFFD95;

  ProjectileTest() { Prepare(World()); }
  static void Prepare(engine::World& world) {
    world.SetSingle(net::GlobalGameTime());
    world.SetSingle(engine::LagCompensation());
    AddBody(world, {0, -0.5f, 0}, {80, 1, 80}, 0);
  }
  Player& JoinRaid() {
    Player& player = Join();
    Prepare(player.client.GetWorld());
    player.client.GetWorld().SetSingle(net::LocalPlayerId{player.playerIds[0]});
    return player;
  }
  static void AddBody(engine::World& world, Vec3 center, Vec3 size, int32_t piercingResistance) {
    world.Create(engine::Position{center}, engine::InPhysics(), engine::Collider::Box({.size = size}, {.belongsTo = 1}),
                 SurfaceMaterial{.Type = 3, .PiercingResistance = piercingResistance});
  }
  static void AddArm(engine::World& world, Entity character) {
    const Entity arm = AddHitCollider(world, character,
                                      engine::Collider::Box({.center = {0, 1.2f, 0}, .size = Vec3::One()}, kHitBoxes));
    world.Add(arm, BodyPartLink{.Id = 2});
  }
  static void Shoot(engine::World& world, const ProjectileSpawnRequest& request) {
    engine::CommandBuffer& commands = world.Find<BeginProjectileProcessEntityCommandBufferSystem>()->Commands();
    commands.Add(commands.Create(), request);
  }
  static float ArmHealth(const engine::World& world, Entity character) {
    for (const BodyPart& part : *world.Get<BodyPartsList>(character))
      if (part.Id == 2) return part.State.Health;
    return -1;
  }
};

TEST_F(ProjectileTest, ShotHurtsAnArmBehindGlassAndEverybodySeesIt) {
  Player& shooter = JoinRaid();
  Player& target = JoinRaid();
  const Entity owner = CharacterOf(shooter), victim = CharacterOf(target);
  engine::World& own = shooter.client.GetWorld();
  engine::World& other = target.client.GetWorld();
  AddArm(World(), victim);
  AddArm(own, shooter.client.CopyOf(victim));
  const Vec3 at = World().Get<engine::Position>(victim)->value;
  for (engine::World* world : {&World(), &own}) AddBody(*world, at + Vec3{0, 1, -0.7f}, {2, 2, 0.01f}, 30);
  Run(10);

  const float health = ArmHealth(World(), victim);
  ASSERT_GT(health, 20);
  const auto timeOf = [](engine::World& world) { return world.Single<net::GlobalGameTime>()->Time; };
  ProjectileSpawnRequest request{.DataId = 1,
                                 .Owner = shooter.client.CopyOf(owner),
                                 .OwnerId = shooter.playerIds[0],
                                 .Position = at + Vec3{0, 1.2f, -30},
                                 .Direction = {0, 0, 2},
                                 .Speed = 600,
                                 .Gravity = 9.81f,
                                 .Zeroing = 50,
                                 .MaterialPiercingPower = 50,
                                 .CollidesWith = kShotsMask,
                                 .Tick = timeOf(own).PredictedTick,
                                 .DamageData = {.Damage = 20, .MinDamage = 20},
                                 .Predicted = true};
  Shoot(own, request);
  while (timeOf(World()).Tick < request.Tick) Run(1);
  request.Owner = owner;
  Shoot(World(), request);

  const auto flying = [](engine::World& world) {
    return engine::EntityQuery(world.NewQuery().All<ProjectileStaticState>());
  };
  Vec3 seenEnd;
  for (int i = 0; i < 60; ++i) {
    Run(1);
    Each(flying(other), [&](Entity bullet) {
      if (const auto* hit = other.Get<ProjectileHit>(bullet)) seenEnd = hit->Position;
    });
  }
  EXPECT_EQ(ArmHealth(World(), victim), health - 20) << log.Text();
  EXPECT_EQ(ArmHealth(other, target.client.CopyOf(victim)), health - 20);
  EXPECT_LT(Distance(seenEnd, at + Vec3{0, 1.2f, -0.5f}), 0.01f) << seenEnd.ToString();
  for (engine::World* world : {&World(), &own, &other}) {
    EXPECT_EQ(flying(*world).Count(), 0) << world->Name();
    EXPECT_TRUE(world->Find<ProjectileSpawnSystem>()->Projectiles().empty()) << world->Name();
  }
}

TEST_F(ProjectileTest, BulletsOfOneTickEndEverywhere) {
  Player& shooter = JoinRaid();
  Player& other = JoinRaid();
  engine::World& own = shooter.client.GetWorld();
  for (engine::World* world : {&World(), &own}) AddBody(*world, {0, 2, 40}, {80, 20, 1}, 0);
  Run(10);
  ProjectileSpawnRequest request{.DataId = 1,
                                 .OwnerId = shooter.playerIds[0],
                                 .Position = {0, 2, 0},
                                 .Speed = 600,
                                 .CollidesWith = kShotsMask,
                                 .Tick = own.Single<net::GlobalGameTime>()->Time.PredictedTick,
                                 .Predicted = true};
  const auto shootThrice = [&](engine::World& world) {
    for (const float side : {-0.1f, 0.0f, 0.1f}) {
      request.Direction = {side, 0, 1};
      Shoot(world, request);
    }
  };
  const auto countIn = [](engine::World& world) {
    return engine::EntityQuery(world.NewQuery().All<ProjectileStaticState>()).Count();
  };
  for (int i = 0; i < 2; ++i) {
    shootThrice(own);
    Run(1);
    EXPECT_EQ(countIn(own), 3) << "also when the tick is played again";
  }
  while (World().Single<net::GlobalGameTime>()->Time.Tick < request.Tick) Run(1);
  shootThrice(World());
  int most = 0;
  for (int i = 0; i < 60; ++i) {
    Run(1);
    most = std::max(most, countIn(other.client.GetWorld()));
  }
  EXPECT_EQ(most, 3);
  for (engine::World* world : {&World(), &own, &other.client.GetWorld()}) {
    EXPECT_EQ(countIn(*world), 0) << world->Name();
    EXPECT_TRUE(world->Find<ProjectileSpawnSystem>()->Projectiles().empty()) << world->Name();
  }
}

TEST_F(ProjectileTest, BulletsThatGetNowhereEnd) {
  JoinRaid();
  Run(10);
  Shoot(World(), {.DataId = 1,
                  .Position = {0, 2, 0},
                  .Direction = {0, 0, 1},
                  .CollidesWith = kShotsMask,
                  .Tick = World().Single<net::GlobalGameTime>()->Time.Tick,
                  .Predicted = true});
  const auto count = [this] { return engine::EntityQuery(World().NewQuery().All<ProjectileStaticState>()).Count(); };
  Run(29 * 60);
  EXPECT_EQ(count(), 1);
  Run(3 * 60);
  EXPECT_EQ(count(), 0);
}

TEST_F(ProjectileTest, ARifleHurtsWhoStandsBeforeIt) {
  Player& shooter = JoinRaid();
  Player& target = JoinRaid();
  engine::World& own = shooter.client.GetWorld();
  const Entity victim = CharacterOf(target);
  for (const auto& [world, character] : {std::pair(&World(), victim), {&own, shooter.client.CopyOf(victim)}}) {
    const Entity arm = AddHitCollider(*world, character,
                                      engine::Collider::Box({.center = {0, 1.5f, 12}, .size = {4, 3, 1}}, kHitBoxes));
    world->Add(arm, BodyPartLink{.Id = 2});
  }
  own.Add(shooter.client.Connection(), engine::CommandTarget{shooter.client.CopyOf(CharacterOf(shooter))});
  shooter.client.Command(UserCommands());
  Run(60);
  const float health = ArmHealth(World(), victim);
  UserCommands fire;
  fire.Buttons.SetAll(Buttons::Fire);
  shooter.client.Command(fire);
  Run(20);
  shooter.client.Command(UserCommands());
  Run(60);
  EXPECT_LT(ArmHealth(World(), victim), health) << log.Text();
  EXPECT_EQ(ArmHealth(target.client.GetWorld(), target.client.CopyOf(victim)), ArmHealth(World(), victim));
}

TEST_F(ProjectileTest, GrenadeBouncesGoesOffOnceAndHurtsThroughThinWalls) {
  Player& thrower = JoinRaid();
  engine::World& own = thrower.client.GetWorld();
  const Entity owner = CharacterOf(thrower);
  AddArm(World(), owner);
  const Vec3 at = World().Get<engine::Position>(owner)->value;
  const float health = ArmHealth(World(), owner);
  AddBody(World(), at + Vec3{0, 1, 1.5f}, {4, 2, 0.01f}, 30);
  Run(10);

  const auto timeOf = [](engine::World& world) { return world.Single<net::GlobalGameTime>()->Time; };
  const ProjectileId id(2, 0, thrower.playerIds[0], timeOf(own).PredictedTick + 1);
  const auto throwIt = [&](engine::World& world, Entity character) {
    engine::CommandBuffer& commands = world.Commands(engine::Point::EndSimulation);
    auto& registry = *world.Find<GhostProjectileRegistrySystem>();
    const Entity grenade = registry.SpawnProjectileWithId(id, commands);
    EXPECT_FALSE(registry.SpawnProjectileWithId(id, commands)) << "one throw, one grenade";
    GhostBouncingProjectile bouncing{};
    bouncing.VelocityDecreaseFactor = 0.3f;
    bouncing.SetMaxCount(20);
    commands.Add(grenade, bouncing);
    commands.Add(grenade, engine::Position{at + Vec3{0, 1, 4}});
    commands.Add(
        grenade,
        GhostProjectile{.Id = id, .Owner = character, .DataId = 2, .CollidesWith = kShotsMask, .SpawnTick = id.Tick});
    commands.Add(grenade, GhostProjectileVelocity{{0, 0, -2}});
    commands.Add(grenade, GhostProjectileEffectState{.TriggerOn = items::ProjectileTriggerCondition::Timer});
    commands.Add(grenade, ProjectileTimer{60});
    commands.Add(grenade, ProjectileAreaOfEffect{items::ProjectileAreaOfEffectType::Sphere, 5});
    commands.Add(grenade,
                 ProjectileDamageEffect{.DamageData = {.Damage = 15, .MinDamage = 15}, .MaterialPiercingPower = 50});
    if (world.IsServer()) commands.Add(grenade, engine::ReplicaOwner{thrower.client.NetworkId()});
    return grenade;
  };
  const Entity predicted = throwIt(own, thrower.client.CopyOf(owner));
  while (timeOf(World()).Tick < id.Tick) Run(1);
  const Entity grenade = throwIt(World(), owner);
  Run(30);
  EXPECT_EQ(thrower.client.CopyOf(grenade), predicted) << "the client goes on with its own";
  ASSERT_TRUE(own.Exists(predicted));
  EXPECT_GT(World().Get<GhostBouncingProjectile>(grenade)->Count, 0);
  EXPECT_LT(Distance(own.Get<engine::Position>(predicted)->value, World().Get<engine::Position>(grenade)->value), 0.5f);
  EXPECT_EQ(ArmHealth(World(), owner), health);
  Run(60);
  EXPECT_EQ(ArmHealth(World(), owner), health - 15);
  EXPECT_FALSE(World().Exists(grenade) || own.Exists(predicted));
  EXPECT_FALSE(World().Find<GhostProjectileRegistrySystem>()->IsProjectileWithIdExist(id));
}

}  // namespace
}  // namespace battle
