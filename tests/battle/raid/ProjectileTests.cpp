/*
 * Fires bullets and throws grenades in a running raid, and compares the outcome on the server with
 * that on its clients. A shot is usually made twice from the same request: first in the shooter's
 * world at its predicted tick, then in the server's world once that has reached the same tick.
 * Shoot() only queues a request, so the tests must run frames before they look at bullets or
 * health. The derived fixtures repeat such shots with a slow connection, uneven frames or moving
 * figures, and ShootAt() passes time through Wait(), which they override to set the pace.
 */
#include "ClientItems.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/damage/DamageMessages.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/projectiles/GhostProjectileSystems.h"
#include "battle/rules/projectiles/ProjectileSpawnSystem.h"
#include "battle/rules/projectiles/ProjectileState.h"
#include "battle/rules/state/UserCommands.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "battletest/RunningRaid.h"
#include "engine/base/Random.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/replication/Connection.h"
#include "engine/replication/RemoteCall.h"
#include "engine/replication/Replicas.h"
#include "engine/scenetest/HeadlessApp.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {
namespace {

using engine::Entity;
using engine::Vec3;

// Gives the server's world, and each client's world as it joins, the clock, lag compensation,
// damage settings and floor that these tests need.
class ProjectileTest : public RunningRaidTest {
 protected:
  // Bit 0 is set, so shots collide with what AddBody() creates, which belongs to category 1.
  static constexpr uint32_t kShotsMask = 0xFFFFFD95;

  explicit ProjectileTest(const engine::BenchSettings& settings = {}) : RunningRaidTest(settings) { Prepare(World()); }
  static void Prepare(engine::World& world) {
    world.SetSingle(net::GlobalGameTime());
    world.SetSingle(engine::LagCompensation());
    world.SetSingle(DamageSystemSettings());
    // The floor is 1 m thick and centred at y = -0.5, so its top is at y = 0.
    AddBody(world, {0, -0.5f, 0}, {80, 1, 80}, 0);
  }
  // Prepares only the new client's world. Settings that a test has changed in the server's world
  // before are therefore kept.
  Player& JoinRaid() {
    Player& player = Join();
    Prepare(player.client.GetWorld());
    player.client.GetWorld().SetSingle(net::LocalPlayerId{player.playerIds[0]});
    return player;
  }
  // The aim of a player who stands still and looks north.
  const AimingState& AimOfNewPlayer() {
    // Returns a reference to the component in the server's world, not a copy. The tests run more
    // frames and read the new aim through it, so the component has to stay where it is.
    Player& player = JoinRaid();
    engine::World& own = player.client.GetWorld();
    // Names the character that the client's commands are for. The empty commands that follow let
    // it stand still while the aim settles.
    own.Add(player.client.Connection(), engine::CommandTarget{player.client.CopyOf(CharacterOf(player))});
    player.client.Command(UserCommands());
    Run(60);
    return *World().Get<AimingState>(CharacterOf(player));
  }
  // The body exists only in the given world. A wall that both the server and a client should know
  // has to be added to each.
  static void AddBody(engine::World& world, Vec3 center, Vec3 size, int32_t piercingResistance) {
    world.Create(engine::Position{center}, engine::InPhysics(), engine::Collider::Box({.size = size}, {.belongsTo = 1}),
                 SurfaceMaterial{.Type = 3, .PiercingResistance = piercingResistance});
  }
  // Adds a box of 1 m as body part 2, the part that ArmHealth() reads. It reaches from 0.7 m to
  // 1.7 m above the character's position, and 0.5 m to each side.
  static void AddArm(engine::World& world, Entity character) {
    const Entity arm = AddHitCollider(world, character,
                                      engine::Collider::Box({.center = {0, 1.2f, 0}, .size = Vec3::One()}, kHitBoxes));
    world.Add(arm, BodyPartLink{.Id = 2});
  }
  // The request becomes an entity when the buffer is played, so nothing flies before the next
  // frame.
  static void Shoot(engine::World& world, const ProjectileSpawnRequest& request) {
    engine::CommandBuffer& commands = world.Find<BeginProjectileProcessEntityCommandBufferSystem>()->Commands();
    commands.Add(commands.Create(), request);
  }
  static float ArmHealth(const engine::World& world, Entity character) {
    for (const BodyPart& part : *world.Get<BodyPartsList>(character))
      if (part.Id == 2) return part.State.Health;
    // There is no such part. Tests that need an arm compare with a health above 0 first, or look
    // for a loss.
    return -1;
  }
};

TEST_F(ProjectileTest, ShotHurtsAnArmBehindGlassOnAllClients) {
  Player& shooter = JoinRaid();
  Player& target = JoinRaid();
  const Entity owner = CharacterOf(shooter), victim = CharacterOf(target);
  engine::World& own = shooter.client.GetWorld();
  engine::World& other = target.client.GetWorld();
  AddArm(World(), victim);
  AddArm(own, shooter.client.CopyOf(victim));
  const Vec3 at = World().Get<engine::Position>(victim)->value;
  // Only the server and the shooter's client get the arm and the glass. The target's client must
  // learn from the server where the bullet ended. The glass resists with 30 and the bullet pierces
  // with 50, so it goes through.
  for (engine::World* world : {&World(), &own}) AddBody(*world, at + Vec3{0, 1, -0.7f}, {2, 2, 0.01f}, 30);
  Run(10);

  const float health = ArmHealth(World(), victim);
  // Makes sure that the arm exists and can lose the full 20 points.
  ASSERT_GT(health, 20);
  const auto timeOf = [](engine::World& world) { return world.Single<net::GlobalGameTime>()->Time; };
  // The direction has length 2 on purpose of nothing but itself: speed is given separately. Damage
  // and MinDamage are equal, so the distance doesn't change the loss.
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
  // Entities belong to one world, so the server's request needs the server's entity for the same
  // character.
  request.Owner = owner;
  Shoot(World(), request);

  const auto flying = [](engine::World& world) {
    return engine::EntityQuery(world.NewQuery().All<ProjectileStaticState>());
  };
  Vec3 seenEnd;
  // The bullet's entity soon disappears, so each frame is searched for its hit, and the last
  // position found is kept.
  for (int i = 0; i < 60; ++i) {
    Run(1);
    Each(flying(other), [&](Entity bullet) {
      if (const auto* hit = other.Get<ProjectileHit>(bullet)) seenEnd = hit->Position;
    });
  }
  // The loss is exactly 20, so the shot counts once, although both the client and the server have
  // played it.
  EXPECT_EQ(ArmHealth(World(), victim), health - 20) << log.Text();
  EXPECT_EQ(ArmHealth(other, target.client.CopyOf(victim)), health - 20);
  // The arm's box is 1 m deep, so its front face is 0.5 m before the victim's position.
  EXPECT_LT(Distance(seenEnd, at + Vec3{0, 1.2f, -0.5f}), 0.01f) << seenEnd.ToString();
  for (engine::World* world : {&World(), &own, &other}) {
    EXPECT_EQ(flying(*world).Count(), 0) << world->Name();
    EXPECT_TRUE(world->Find<ProjectileSpawnSystem>()->Projectiles().empty()) << world->Name();
  }
}

TEST_F(ProjectileTest, BulletsThatLiveOneTickEndOnAllClients) {
  Player& shooter = JoinRaid();
  Player& other = JoinRaid();
  engine::World& own = shooter.client.GetWorld();
  for (engine::World* world : {&World(), &own}) AddBody(*world, {0, 2, 40}, {80, 20, 1}, 0);
  Run(10);
  // The three bullets share this request's tick and index, and differ only in their direction.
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
  // The second round repeats the same three requests with the same tick, so the count has to stay
  // at 3 instead of rising to 6.
  for (int i = 0; i < 2; ++i) {
    shootThrice(own);
    Run(1);
    EXPECT_EQ(countIn(own), 3) << "a tick that is played again makes no more bullets";
  }
  while (World().Single<net::GlobalGameTime>()->Time.Tick < request.Tick) Run(1);
  shootThrice(World());
  // Keeps the largest number of bullets that the other client has had at once, since they may come
  // and go between the first frame and the last.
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
  // No speed is given, so the bullet stays in the air and hits nothing. Only its age can end it:
  // it is still there after 1740 frames, and gone after 1920.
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

TEST_F(ProjectileTest, ServersCanJudgeAllHitsThemselves) {
  // Set before the players join, and only on the server. The shooter's client keeps its own
  // settings.
  World().Single<DamageSystemSettings>()->DamageHitsFromClientEnabled = false;
  Player& shooter = JoinRaid();
  Player& target = JoinRaid();
  engine::World& own = shooter.client.GetWorld();
  const Entity victim = CharacterOf(target);
  for (const auto& [world, character] : {std::pair(&World(), victim), {&own, shooter.client.CopyOf(victim)}}) {
    // The target's arm is a box 4 m wide and 3 m high, 12 m north of the target. A player who
    // looks north and simply fires can hit it, without any aiming by the test.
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
  // Releases the trigger and waits, so that no bullet is still under way when the healths of the
  // server and the client are compared.
  shooter.client.Command(UserCommands());
  Run(60);
  EXPECT_LT(ArmHealth(World(), victim), health) << log.Text();
  EXPECT_EQ(ArmHealth(target.client.GetWorld(), target.client.CopyOf(victim)), ArmHealth(World(), victim));
}

TEST_F(ProjectileTest, AWallAtTheShoulderDoesntCatchTheAim) {
  const AimingState& aiming = AimOfNewPlayer();
  // The camera looks over the right shoulder, more than 0.3 m beside the eye. The wall begins 0.25
  // m beside the eye, so the camera's place is inside it.
  ASSERT_GT(aiming.CameraPoint.x, aiming.EyePosition.x + 0.3f);
  World().Create(engine::Position{aiming.EyePosition + Vec3{1.25f, 0, 5}}, engine::InPhysics(),
                 engine::Collider::Box({.size = {2, 4, 20}}, {.belongsTo = 1}));
  Run(10);
  EXPECT_GT(aiming.AimPoint.z, 30);
}

TEST_F(ProjectileTest, ShotsStartAtTheWeaponBehindTheEdgeOfAWall) {
  const AimingState& aiming = AimOfNewPlayer();
  const float edge = aiming.CameraPoint.x - 0.05f;  // right beside the line of sight
  ASSERT_LT(aiming.ProjectileSpawnPoint.x, edge);
  // At 1.5 m the wall is close enough for a warning, at 4 m it isn't. The aim and the start of the
  // shot have to be right in both cases.
  const struct {
    float distance;
    bool isWarned;
  } cases[] = {{1.5f, true}, {4, false}};
  for (const auto& [distance, isWarned] : cases) {
    // The wall is 2 m wide and centred 1 m left of the edge, so its right side is exactly at the
    // edge. It covers the weapon, while the camera looks past it with 5 cm to spare.
    const Entity wall =
        World().Create(engine::Position{aiming.EyePosition + Vec3{edge - aiming.EyePosition.x - 1, 0, distance}},
                       engine::InPhysics(), engine::Collider::Box({.size = {2, 4, 0.1f}}, {.belongsTo = 1}));
    Run(10);
    EXPECT_EQ(aiming.ObstacleWarning, isWarned) << distance;
    EXPECT_LT(aiming.ProjectileSpawnPoint.x, edge) << "players would hit others from complete cover";
    EXPECT_GT(aiming.AimPoint.z, 30) << "the crosshair is free";
    // Otherwise the near wall would still stand there in the second case.
    World().Destroy(wall);
  }
}

// Players see each other where they were a moment ago.
class DelayedHitTest : public ProjectileTest {
 protected:
  // The players join in the initializer list because both members are references. The default
  // settings give a round trip of 150 ms and lose 5% of the packets.
  explicit DelayedHitTest(const engine::BenchSettings& settings = {.roundTripMs = 150, .spreadMs = 5, .loss = 0.05f})
      : ProjectileTest(settings), shooter(JoinRaid()), target(JoinRaid()) {
    for (Player* player : {&shooter, &target}) {
      player->client.GetWorld().Add(player->client.Connection(),
                                    engine::CommandTarget{player->client.CopyOf(CharacterOf(*player))});
      player->client.Command(UserCommands());
    }
    victim = CharacterOf(target);
    seenVictim = shooter.client.CopyOf(victim);
    for (const auto& [world, character] : {std::pair(&World(), victim), {&Own(), seenVictim}}) {
      // The arm is added for the server and the shooter's client only, the two worlds in which the
      // bullets of these tests are fired.
      const Entity arm =
          AddHitCollider(*world, character, engine::Collider::Box({.center = {0, 1, 0}, .size = Size()}, kHitBoxes));
      world->Add(arm, BodyPartLink{.Id = 2});
    }
    Run(30);
  }
  static Vec3 Size() { return {0.3f, 1, 0.3f}; }
  // Lets time pass, also within ShootAt(). A base constructor wouldn't reach an override, which is
  // why the one above calls Run().
  virtual void Wait(int frames) { Run(frames); }
  engine::World& Own() { return shooter.client.GetWorld(); }
  // Shoots at the middle of the arm as the shooter sees it.
  ProjectileSpawnRequest ShootAtVictim(int frames = 40) {
    return ShootAt(Own().Get<engine::Position>(seenVictim)->value + Vec3{0, 1, 0}, frames);
  }
  // Shoots from 10 m away, with several bullets side by side.
  ProjectileSpawnRequest ShootAt(Vec3 place, int frames, int bullets = 1) {
    // Fires in the shooter's world, waits until the server reaches the request's tick, and fires
    // there. The returned request holds the server's owner and the middle of the row, and reports
    // of a hit can be made from it.
    ProjectileSpawnRequest request{.DataId = 1,
                                   .Owner = shooter.client.CopyOf(CharacterOf(shooter)),
                                   .OwnerId = shooter.playerIds[0],
                                   .Position = place + Vec3{0, 0, -10},
                                   .Direction = {0, 0, 1},
                                   .Speed = 600,
                                   .Zeroing = 50,
                                   .CollidesWith = kShotsMask,
                                   .RandomSeed = 7,
                                   .Tick = Own().Single<net::GlobalGameTime>()->Time.PredictedTick,
                                   .DamageData = {.Damage = 0.5f, .MinDamage = 0.5f},
                                   .Predicted = true};
    const auto shoot = [&](engine::World& world) {
      for (int i = 0; i < bullets; ++i) {
        ProjectileSpawnRequest bullet = request;
        bullet.RequestIndex = static_cast<uint8_t>(i);
        // Spreads the row evenly around the place, 0.25 m apart. With 9 bullets the offsets go
        // from -1 m to 1 m, and a single bullet isn't moved. RequestIndex tells the bullets of a
        // row apart.
        bullet.Position.x += 0.25f * (static_cast<float>(i) - static_cast<float>(bullets - 1) / 2);
        Shoot(world, bullet);
      }
    };
    shoot(Own());
    while (World().Single<net::GlobalGameTime>()->Time.Tick < request.Tick) Wait(1);
    request.Owner = CharacterOf(shooter);
    shoot(World());
    Wait(frames);
    return request;
  }

  Player& shooter;
  Player& target;
  Entity victim, seenVictim;
};

TEST_F(DelayedHitTest, ShotsCountWhereTheShooterSawTheTarget) {
  float health = ArmHealth(World(), victim);
  for (int shot = 0; shot < 20; ++shot) {
    target.client.Command(UserCommands{.Velocity = {shot % 2 ? 1.0f : -1.0f, 0, 0}});
    Run(20);
    ShootAtVictim(0);
    // These hits go to body part 3, so the arm may lose only what the shot takes.
    for (int i = 0; i < 40; ++i) {  // another attacker hits the target, too
      World().Create(DamageEvent{.Target = victim,
                                 .Tick = World().Tick(),
                                 .BodyPartId = 3,
                                 .DamageData = {.IsMeleeDamage = true, .Damage = 0.02f}});
      Run(1);
    }
    // The value 0.5 is exact in binary, so the healths can be compared without a tolerance.
    EXPECT_EQ(ArmHealth(World(), victim), health - 0.5f) << shot;
    health = ArmHealth(World(), victim);
  }
}

// Clients and server share a machine that has too much to do.
class BusyMachineTest : public DelayedHitTest {
 protected:
  BusyMachineTest() : DelayedHitTest(engine::BenchSettings()) {}
  void Wait(int frames) override {
    // Each frame lasts between 0.03 and 0.13 seconds. The fixed seed gives the same frames in each
    // run.
    for (; frames > 0; --frames) bench->Frame(0.03 + 0.1 * _random.NextDouble());
  }

 private:
  engine::Random _random{1};
};

TEST_F(BusyMachineTest, ShotsCountWhereTheShooterSawTheTarget) {
  // Counts shots, not bullets: a row adds at most 1. Its bullets are 0.25 m apart and the arm is
  // 0.3 m wide, so the arm can't slip between two of them.
  int hits = 0;
  for (int shot = 0; shot < 50; ++shot) {
    target.client.Command(UserCommands{.Velocity = {shot % 2 ? 1.0f : -1.0f, 0, 0}});
    Wait(10);
    const float health = ArmHealth(World(), victim);
    // The victim goes on for a frame before the bullets fly.
    ShootAt(Own().Get<engine::Position>(seenVictim)->value + Vec3{0, 1, 0}, 10, 9);
    hits += ArmHealth(World(), victim) < health;
  }
  EXPECT_EQ(hits, 50);
}

// Adds figures, which move their hit boxes with each step.
class FigureHitTest : public DelayedHitTest {
 protected:
  // The figures' system is added to both the server and the shooter's client, so that hit boxes
  // move in both worlds. The wait at the end gives the figures time to appear before the first
  // shot.
  FigureHitTest() {
    client.emplace(shooter, *repositories, clientEvents);
    client->EnterWorld(*scope);
    for (engine::World* world : {&World(), &Own()})
      world->Initialization().Append(world->GetOrCreate<HybridCompanionSystem>());
    Wait(60);
  }
  // The client refers to the player, repositories and events of the base fixtures, so it goes
  // while they still exist.
  ~FigureHitTest() override { client.reset(); }
  // Each frame runs the raid first, then handles the client's events, and then steps the scene by
  // a 60th of a second.
  void Wait(int frames) override {
    for (int i = 0; i < frames; ++i) {
      Run(1);
      clientEvents.ProcessEvents(0);
      app.Step(1 / 60.0);
    }
  }

  engine::HeadlessApp app;
  std::optional<ClientItems> client;
};

TEST_F(FigureHitTest, ShotsCountWhereTheShooterSawTheHitBoxes) {
  const float health = World().Get<HealthState>(victim)->Health;
  for (int shot = 0; shot < 40; ++shot) {
    // The target changes its direction after every 4 shots, so it walks some way instead of
    // trembling on the spot.
    target.client.Command(UserCommands{.Velocity = {(shot / 4) % 2 ? 1.0f : -1.0f, 0, 0}});
    Wait(7);
    const engine::EntityQuery parts = Own().NewQuery().All<HitColliderOwner, BodyPartLink>();
    std::vector<Entity> boxes;
    for (const Entity part : parts.ToList())
      if (Own().Get<HitColliderOwner>(part)->Value == seenVictim) boxes.push_back(part);
    // Takes the boxes in turn, so shots go to different parts of the figure. The list can't be
    // empty here, as the base fixture has added an arm to the seen victim.
    const Entity box = boxes[static_cast<size_t>(shot) % boxes.size()];
    ShootAt(engine::PoseOf(Own(), box).position, 0);
    Wait(20);
  }
  EXPECT_EQ(log.Count(engine::LogLevel::Debug, "Refused a hit"), 0);
  // A loss of 10 is what 20 of the 40 shots take at 0.5 each.
  EXPECT_LE(World().Get<HealthState>(victim)->Health, health - 10) << "most shots have hit";
}

TEST_F(DelayedHitTest, FalseReportsDoNothing) {
  Own().Single<DamageSystemSettings>()->DamageHitsFromClientEnabled = false;  // the test writes the reports
  // Describes the hit as an honest client would. The shot starts 10 m before the arm's middle, and
  // the arm is 0.3 m deep, so the bullet meets its front after 9.85 m.
  const auto report = [&](const ProjectileSpawnRequest& shot) {
    return DamageHitFromClientMessage{.ProjectileId = ProjectileId(shot.DataId, 0, shot.OwnerId, shot.Tick).AsValue(),
                                      .HitPosition = shot.Position + Vec3{0, 0, 10 - Size().z / 2},
                                      .HitPlayerId = static_cast<int16_t>(target.playerIds[0]),
                                      .HitBodyPartId = 2,
                                      .Tick = shot.Tick + 1,
                                      .ImpactPowerPercentage = 100};
  };
  // Sends the report from the given player's client, and tells whether the arm has lost health 15
  // frames later.
  const auto hurts = [&](const DamageHitFromClientMessage& message, Player& sender) {
    const float health = ArmHealth(World(), victim);
    engine::Call(sender.client.GetWorld(), message, engine::ToServer());
    Run(15);
    return ArmHealth(World(), victim) < health;
  };
  // This report is kept back while the false ones are tried. By the time it is sent, it is too
  // old, though nothing else is wrong with it.
  const DamageHitFromClientMessage honest = report(ShootAtVictim(1));
  struct Case {
    const char* what;
    std::function<void(DamageHitFromClientMessage&)> change;
  };
  // Each case fires a new shot and changes a single field, so a refusal can have only that one
  // cause.
  for (const Case& lie : {Case{"too strong", [](auto& message) { message.ImpactPowerPercentage = 255; }},
                          {"before the shot", [](auto& message) { message.Tick -= 10; }},
                          {"ahead of all commands", [](auto& message) { message.Tick += 30; }},
                          {"off the way", [](auto& message) { message.HitPosition.x += 1; }},
                          {"another part", [](auto& message) { message.HitBodyPartId = 3; }},
                          {"far behind the target", [](auto& message) { message.HitPosition.z += 5; }}}) {
    DamageHitFromClientMessage message = report(ShootAtVictim(1));
    lie.change(message);
    EXPECT_FALSE(hurts(message, shooter)) << lie.what;
  }
  const DamageHitFromClientMessage late = honest;
  EXPECT_FALSE(hurts(late, shooter)) << "the report comes too late";
  EXPECT_FALSE(hurts(report(ShootAtVictim(1)), target)) << "the report comes from another player";

  DamageHitFromClientMessage again = report(ShootAtVictim(1));
  // An unchanged report does hurt, which shows that the cases above fail because of their changes.
  // The next one names the same bullet and arm again with another index and tick.
  EXPECT_TRUE(hurts(again, shooter)) << log.Text();
  again.HitIndex = 1;
  again.Tick += 1;
  EXPECT_FALSE(hurts(again, shooter)) << "a bullet hurts an arm only once";

  // The arm's half width is 0.15 m. With (0.8, 0.8) the bullet flies 0.95 m beside the middle, and
  // the report puts the hit at 0.15 m, on the edge. With (1, 0.8) it flies 1.15 m beside it, and
  // the reported hit is 0.35 m from the middle, outside the arm.
  const auto hurtsFrom = [&](float beside, float reported) {  // metres between the bullet and the arm's edge
    DamageHitFromClientMessage message =
        report(ShootAt(Own().Get<engine::Position>(seenVictim)->value + Vec3{0.15f + beside, 1, 0}, 1));
    message.HitPosition.x -= reported;
    return hurts(message, shooter);
  };
  EXPECT_TRUE(hurtsFrom(0.8f, 0.8f)) << "the server sees the wall behind the arm at the crosshair, and aims there";
  EXPECT_FALSE(hurtsFrom(1, 0.8f)) << "the bullet passes 1 m beside the arm";

  const Entity chest =
      AddHitCollider(World(), victim, engine::Collider::Box({.center = {0, 1, 0}, .size = Size()}, kHitBoxes));
  World().Add(chest, BodyPartLink{.Id = 3});
  Run(40);
  const DamageHitFromClientMessage behindChest = report(ShootAtVictim(1));
  // Both reports are about the same bullet. The one for the chest has to be sent first, so that
  // the bullet is already used up when the arm's report arrives.
  DamageHitFromClientMessage stopped = behindChest;
  stopped.HitBodyPartId = 3;
  engine::Call(Own(), stopped, engine::ToServer());
  EXPECT_FALSE(hurts(behindChest, shooter)) << "the chest has already stopped the bullet";

  // Finds the exact limit: a report is accepted 16 ticks after its own tick, and refused after 17.
  for (const uint32_t late : {16u, 17u}) {
    const DamageHitFromClientMessage message = report(ShootAtVictim(1));
    const auto nextTick = [this] { return World().Single<net::GlobalGameTime>()->Time.Tick + 1; };
    while (nextTick() < message.Tick + late) Run(1);
    const float health = ArmHealth(World(), victim);
    // Puts the report straight into the server's world as if the shooter had sent it. Over the
    // connection, the delay would vary and the tick of arrival couldn't be chosen.
    World().Create(message, engine::ReceivedFrom{bench->ConnectionOf(shooter.client)});
    Run(5);
    EXPECT_EQ(ArmHealth(World(), victim) < health, late == 16) << late << " ticks late";
  }

  // The wall stands 5 m before the victim, halfway along the bullet's 10 m. Only the server has
  // it, so the shooter's client still sees a free way.
  AddBody(World(), World().Get<engine::Position>(victim)->value + Vec3{0, 1, -5}, {4, 4, 0.1f}, 0);
  Run(40);
  EXPECT_FALSE(hurts(report(ShootAtVictim(1)), shooter)) << "a wall has stopped the bullet";
}

TEST_F(ProjectileTest, GrenadeBouncesGoesOffOnceAndHurtsThroughThinWalls) {
  Player& thrower = JoinRaid();
  engine::World& own = thrower.client.GetWorld();
  const Entity owner = CharacterOf(thrower);
  AddArm(World(), owner);
  const Vec3 at = World().Get<engine::Position>(owner)->value;
  const float health = ArmHealth(World(), owner);
  // The wall stands between the thrower and the grenade, which starts 4 m away and moves towards
  // them. It resists with 30 and the explosion pierces with 50.
  AddBody(World(), at + Vec3{0, 1, 1.5f}, {4, 2, 0.01f}, 30);
  Run(10);

  const auto timeOf = [](engine::World& world) { return world.Single<net::GlobalGameTime>()->Time; };
  // The client and the server use the same id, which lets the client recognize its predicted
  // grenade in the one that the server sends.
  const ProjectileId id(2, 0, thrower.playerIds[0], timeOf(own).PredictedTick + 1);
  const auto throwIt = [&](engine::World& world, Entity character) {
    engine::CommandBuffer& commands = world.Commands(engine::Point::EndSimulation);
    auto& registry = *world.Find<GhostProjectileRegistrySystem>();
    const Entity grenade = registry.SpawnProjectileWithId(id, commands);
    // The first grenade is still only queued in the command buffer at this point, yet the registry
    // already refuses the id.
    EXPECT_FALSE(registry.SpawnProjectileWithId(id, commands)) << "a throw makes a single grenade";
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
    // Only the server names the client that owns the grenade.
    if (world.IsServer()) commands.Add(grenade, engine::ReplicaOwner{thrower.client.NetworkId()});
    return grenade;
  };
  // The client throws first, ahead of the server, which follows when it reaches the id's tick.
  const Entity predicted = throwIt(own, thrower.client.CopyOf(owner));
  while (timeOf(World()).Tick < id.Tick) Run(1);
  const Entity grenade = throwIt(World(), owner);
  Run(30);
  // After 30 frames the timer of 60 hasn't run out, so the grenade still exists, has bounced and
  // has done no harm.
  EXPECT_EQ(thrower.client.CopyOf(grenade), predicted) << "the client goes on with the grenade that it has predicted";
  ASSERT_TRUE(own.Exists(predicted));
  EXPECT_GT(World().Get<GhostBouncingProjectile>(grenade)->Count, 0);
  EXPECT_LT(Distance(own.Get<engine::Position>(predicted)->value, World().Get<engine::Position>(grenade)->value), 0.5f);
  EXPECT_EQ(ArmHealth(World(), owner), health);
  Run(60);
  // Damage and MinDamage are both 15, so the distance doesn't matter, and a second explosion would
  // show as a greater loss.
  EXPECT_EQ(ArmHealth(World(), owner), health - 15);
  EXPECT_FALSE(World().Exists(grenade) || own.Exists(predicted));
  // The registry must forget the id as well, not just lose the entity.
  EXPECT_FALSE(World().Find<GhostProjectileRegistrySystem>()->IsProjectileWithIdExist(id));
}

}  // namespace
}  // namespace battle
