/*
 * Checks that the movement a client predicts stays smooth and ends where the server has it,
 * despite delay and lost packets. The fixture lays the same ground in both worlds, places the
 * character on the server and lets the client catch up. The tests hand commands straight to the
 * client, run the raid frame by frame and measure how far the client's copy moves in each. A wrong
 * prediction shows up as a jump when the server's state arrives. Other checks read the server's
 * positions directly.
 */
#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/state/UserCommands.h"
#include "battletest/RunningRaid.h"
#include "engine/base/Random.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/replication/BitStream.h"
#include "engine/replication/Connection.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Vec3;

// A player far from the server, running, sprinting and jumping among boxes and on stairs.
class OwnMovementTest : public RunningRaidTest {
 protected:
  // The members below have initializers of their own, so player, client and items are ready when
  // this body runs.
  OwnMovementTest() : RunningRaidTest({.roundTripMs = 120, .spreadMs = 5, .loss = 0.02f}) {
    client.SetSingle(net::GlobalGameTime());
    client.SetSingle(net::LocalPlayerId{player.playerIds[0]});
    for (engine::World* world : {&World(), &client}) world->SetSingle(engine::LagCompensation{16, 16});
    Add({0, -0.5f, 0}, {60, 1, 60});
    items.EnterWorld(*scope);
    items.Equip(*raid->BattleSession().GetPlayerEquipment(player.playerIds[0]));
    Run(60);
    copy = player.client.CopyOf(CharacterOf(player));
    client.Add(player.client.Connection(), engine::CommandTarget{copy});
    // Only the server's character is moved. It drops from 1.5 to the floor, and the frames after
    // it bring the client's copy to the same place.
    World().Get<engine::Position>(CharacterOf(player))->value = {0, 1.5f, 0};
    player.client.Command(UserCommands());
    Run(60);
  }

  // Each call takes the next number of a generator with a fixed seed. The runs repeat exactly, but
  // one more call changes all that is picked after it.
  float Pick(float from, float to) { return from + (to - from) * static_cast<float>(random.NextDouble()); }
  void Add(Vec3 center, Vec3 size) {
    for (engine::World* world : {&World(), &client})
      world->Create(engine::Position{center}, engine::InPhysics(),
                    engine::Collider::Box({.size = size}, {.belongsTo = 1}));
  }
  void Build() {
    // The walls stand 10 from the middle and are 21 long, so they reach from -10.5 to 10.5 and
    // close the corners.
    for (const float side : {-10.0f, 10.0f}) {
      Add({side, 2, 0}, {1, 4, 21});
      Add({0, 2, side}, {21, 4, 1});
    }
    for (int i = 0; i < 25; ++i) {
      const float height = Pick(0.1f, 1.2f);
      Add({Pick(-9, 9), height / 2, Pick(-9, 9)}, {Pick(0.3f, 3), height, Pick(0.3f, 3)});
    }
    // Six steps of 0.3 in depth. The centre is at half the height, so each stands on the floor,
    // and the last is 1.2 high.
    for (float step = 1; step < 7; ++step) Add({-7 + 0.3f * step, 0.1f * step, 6}, {0.3f, 0.2f * step, 2});
  }
  UserCommands PickCommands(float yaw) {
    UserCommands commands{.Velocity = engine::Normalize(Vec3{Pick(-1, 1), 0, Pick(-0.5f, 1)}) * Pick(0.3f, 1),
                          .LookYaw = std::fmod(yaw + Pick(300, 420), 360.0f)};
    commands.Buttons.SetPressed(Buttons::Jump, Pick(0, 1) < 0.4f);
    commands.Buttons.SetPressed(Buttons::Sprint, Pick(0, 1) < 0.3f);
    engine::BitWriter writer;  // clients play their commands as they send them
    WriteUserCommands(writer, commands, {});
    engine::BitReader reader(writer.Data());
    // What is rounded on the way is rounded here too, so the next turn starts from the yaw that
    // was really sent.
    ReadUserCommands(reader, commands, {});
    return commands;
  }

  engine::Random random{1};
  Player& player = Join();
  engine::World& client = player.client.GetWorld();
  ClientItems items{player, *repositories, clientEvents};
  engine::Entity copy;
};

TEST_F(OwnMovementTest, PredictedMovementIsSmooth) {
  Build();
  UserCommands commands;
  Vec3 last = PoseOf(client, copy).position;
  float way = 0;
  for (int frame = 0; frame < 7200; ++frame) {
    if (frame % 20 == 0) player.client.Command(commands = PickCommands(commands.LookYaw));
    Run(1);
    const Vec3 now = PoseOf(client, copy).position;
    EXPECT_LT(Distance(now, last), 0.25f) << "the way in frame " << frame;
    way += Distance(now, std::exchange(last, now));
  }
  // A character stuck in a corner would also pass the check of each frame.
  EXPECT_GT(way, 100);
}

// The server has the other character where the player will see it only 0.2 s later.
TEST_F(OwnMovementTest, RunningIntoSomebodyWhoMovesIsSmooth) {
  Player& other = Join();
  const engine::Entity character = CharacterOf(other), seen = player.client.CopyOf(character);
  World().Get<engine::Position>(character)->value = {0, 0.1f, 5};
  other.client.GetWorld().Add(other.client.Connection(), engine::CommandTarget{other.client.CopyOf(character)});
  Run(60);
  Vec3 last = PoseOf(client, copy).position, lastWay;
  int meetings = 0;
  for (int frame = 0; frame < 3600; ++frame) {
    const Vec3 place = PoseOf(client, seen).position;
    if (frame % 20 == 0) {
      // Out of 200 frames the player runs at the other for 120 and away for 80.
      const Vec3 way = frame % 200 < 120 ? place - last : last - place;
      player.client.Command(UserCommands{.Velocity = engine::Normalize(Vec3{way.x, 0, way.z})});
      // The pull towards the middle grows with the distance, to 0.5 at 5 m, and keeps the other
      // from wandering off.
      other.client.Command(
          UserCommands{.Velocity = engine::Normalize(Vec3{Pick(-1, 1), 0, Pick(-1, 1)} - place * 0.1f)});
    }
    Run(1);
    const Vec3 now = PoseOf(client, copy).position, way = now - std::exchange(last, now);
    // This compares the way of two frames in a row, so steady running passes at any speed and only
    // a sudden change fails.
    EXPECT_LT(Distance(way, std::exchange(lastWay, way)), 0.2f) << "a jerk in frame " << frame;
    const float distance = Distance(now, PoseOf(client, seen).position);
    EXPECT_GT(distance, 0.25f) << "one inside the other in frame " << frame;
    meetings += distance < 0.9f;
  }
  EXPECT_GT(meetings, 100);
}

// Each of them sees the other where he was a moment ago: behind himself, as long as both move the same way.
TEST_F(OwnMovementTest, TwoInOnePlacePartAndStand) {
  Player& other = Join();
  const engine::Entity first = CharacterOf(player), second = CharacterOf(other);
  other.client.GetWorld().Add(other.client.Connection(), engine::CommandTarget{other.client.CopyOf(second)});
  const auto walk = [&](Vec3 velocity) {
    for (Player* each : {&player, &other}) each->client.Command(UserCommands{.Velocity = velocity});
    Run(60);
  };
  const auto place = [&](engine::Entity character) -> Vec3& { return World().Get<engine::Position>(character)->value; };
  walk({0, 0, 1});
  // Both are put in one place on the server while they still run, so neither client has predicted
  // it.
  place(second) = place(first);
  for (int i = 0; i < 4; ++i) walk({});
  const Vec3 before = place(first);
  walk({});
  EXPECT_LT(Distance(place(first), before), 0.01f);
  EXPECT_GT(Distance(place(first), place(second)), 0.7f);
}

// Firing refuses the sprint, which begins again after 0.25 s.
TEST_F(OwnMovementTest, SprintBeginsAgainAtTheSameTimeWhenTicksArePlayedAgain) {
  UserCommands commands{.Velocity = {0, 0, 1}};
  commands.Buttons.SetPressed(Buttons::Sprint, true);
  Vec3 last = PoseOf(client, copy).position;
  for (int frame = 0; frame < 200; ++frame) {
    // Fire is down in one frame of 20, while sprint stays pressed throughout.
    commands.Buttons.SetPressed(Buttons::Fire, frame % 20 == 0);
    player.client.Command(commands);
    Run(1);
    const Vec3 now = PoseOf(client, copy).position;
    EXPECT_LT(Distance(now, std::exchange(last, now)), 0.13f) << "the way in frame " << frame;
  }
  EXPECT_GT(last.z, 10);
}

TEST_F(OwnMovementTest, WhoLosesTheConnectionSoonStandsStill) {
  player.client.Command(UserCommands{.Velocity = {0, 0, 1}});
  Run(60);
  const auto way = [&] { return World().Get<engine::Position>(CharacterOf(player))->value.z; };
  const float before = way();
  EXPECT_GT(before, 1);
  // Only the server goes on, for 7 s, so no new command can reach it.
  for (int i = 0; i < 420; ++i) bench->ServerFrame(1 / 60.0);
  EXPECT_LT(way(), before + 5) << "it would be 20 m";
}

}  // namespace battle
