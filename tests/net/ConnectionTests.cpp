/*
 * Runs clients and a server in a SimulationBench to check connecting, the account handshake and
 * the hiding of objects from single connections, and applies tick rates to a plain world. The
 * bench tests change one side, let frames pass so that messages and copies can travel, and then
 * look at the other side or at the server's components. Game supplies the systems, layouts and the
 * Box template they share.
 */
#include <gtest/gtest.h>

#include "core/config/ConfigVarManager.h"
#include "engine/entity/TickRate.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/replication/Connection.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Relevancy.h"
#include "engine/replication/RemoteCall.h"
#include "engine/replication/Replicas.h"
#include "engine/simtest/SimulationBench.h"
#include "engine/testing/LogCapture.h"
#include "net/NetworkConfigurator.h"
#include "net/Register.h"
#include "net/session/AcceptConnectionSystem.h"
#include "net/session/AccountConnectedMessageServerSystem.h"
#include "net/session/BattleServerConnection.h"
#include "net/world/GhostRelevancy.h"

namespace net {

using engine::Entity;
using engine::LogLevel;

namespace {

// Layouts and the template are set up in prepare. Tests spawn the template by its name, so "Box"
// here and in Spawn must match.
engine::BenchGame Game() {
  return {.addSystems = RegisterSystems, .prepare = [](engine::World& world) {
            RegisterLayouts(world.Net().Layouts());
            engine::ReplicaSettings settings{.name = "Box"};
            world.Net().GetReplicas().AddTemplate(
                world.Create(engine::IsTemplate(), engine::Position(), std::move(settings)));
          }};
}

std::vector<bool> TakeConfirmations(engine::World& world) {
  std::vector<bool> confirmations;
  const engine::EntityQuery query = world.NewQuery().All<AccountConnectedConfirmationMessage, engine::ReceivedFrom>();
  Each(query, [&](Entity entity) {
    confirmations.push_back(world.Get<AccountConnectedConfirmationMessage>(entity)->IsSessionAllowed);
  });
  // Removes what was read, so the next call returns just the confirmations that have arrived
  // since. This waits until the loop is done, so that no entity is destroyed while the query is
  // walked.
  world.DestroyAll(query);
  return confirmations;
}

}  // namespace

TEST(BattleServerConnection, ConnectsAndReconnects) {
  engine::LogCapture log;
  engine::SimulationBench bench(Game(), {.roundTripMs = 50, .overUdp = true});
  auto& client = bench.AddClient();
  BattleServerConnection connection(client.GetWorld());
  EXPECT_TRUE(connection.IsConnected());
  const ServerAddress server{"no address", bench.Port()};  // an address that can't be parsed stands for this machine
  // The bench has already connected this client, so a further Connect is refused with an error.
  // Reconnect below takes no address, and this call is the one place where the test names one.
  connection.Connect(server);
  EXPECT_EQ(log.Count(LogLevel::Error, "You have already tried to connect"), 1);

  const Entity first = connection.GetConnection();
  // Reconnecting replaces the connection entity at once, while the new connection is still being
  // made. Code that keeps the old entity would hold one that soon no longer exists.
  connection.Reconnect();
  EXPECT_TRUE(connection.IsConnecting());
  EXPECT_NE(connection.GetConnection(), first);
  // The limit of 100 frames turns a connection that never comes into a failed check instead of an
  // endless loop.
  for (int i = 0; i < 100 && !connection.IsConnected(); ++i) bench.Frame();
  EXPECT_TRUE(connection.IsConnected());
  EXPECT_FALSE(client.GetWorld().Exists(first));

  connection.Disconnect();
  EXPECT_TRUE(connection.IsDisconnected() && connection.HasNetworkStreamDisconnected());
  // Reconnect also has to work from the disconnected state, not just from a live connection.
  connection.Reconnect();
  for (int i = 0; i < 100 && !connection.IsConnected(); ++i) bench.Frame();
  EXPECT_TRUE(connection.IsConnected());
}

TEST(Handshake, AccountsAreAnsweredOnceDecided) {
  engine::LogCapture log;
  engine::SimulationBench bench(Game());
  engine::World& client = bench.AddClient().GetWorld();
  engine::World& server = bench.Server().GetWorld();
  // 701 characters in two different letters, so that a lost or swapped part of a long token would
  // show in the comparison.
  const std::string token = std::string(400, 'a') + std::string(301, 'b');
  int asked = 0;
  AccountConnectedStatus status = AccountConnectedStatus::Processing;
  // The action reads status by reference, so the test can change the decision between frames.
  // Processing means undecided: the server asks again later and sends no confirmation yet.
  server.Find<AccountConnectedMessageServerSystem>()->SetHandleConnectionAction(
      [&](const std::string& accountToken, Entity connection) {
        EXPECT_EQ(accountToken, token);
        EXPECT_EQ(server.Get<AcceptedConnection>(connection)->PlayerId, -1);
        ++asked;
        return status;
      });

  engine::Call(client, AccountConnectedMessage::Create(token), engine::ToServer());
  // A blank token is logged once and never reaches the action, where the comparison with the token
  // would fail.
  engine::Call(client, AccountConnectedMessage::Create("  "), engine::ToServer());
  bench.Frames(10);
  EXPECT_GT(asked, 5);
  EXPECT_TRUE(TakeConfirmations(client).empty());
  EXPECT_EQ(log.Count(LogLevel::Error, "Incoming connection with empty AccountId detected!"), 1);
  // Once the answer is a decision, the server asks one last time and sends a single confirmation,
  // although ten frames pass.
  status = AccountConnectedStatus::Denied;
  asked = 0;
  bench.Frames(10);
  EXPECT_EQ(TakeConfirmations(client), std::vector<bool>{false});
  EXPECT_EQ(asked, 1);
  // 701 characters were accepted above, 1100 are too many and make Create throw.
  EXPECT_THROW(AccountConnectedMessage::Create(std::string(1100, 'x')), std::exception);
}

TEST(GhostRelevancy, HidesListedObjectsWhileTheyExist) {
  engine::SimulationBench bench(Game());
  auto& seeing = bench.AddClient();
  auto& blind = bench.AddClient();
  engine::World& server = bench.Server().GetWorld();
  const Entity box = bench.Spawn("Box");
  const Entity other = bench.Spawn("Box");
  const Entity connection = bench.ConnectionOf(blind);
  // The box is listed twice on purpose: duplicates are allowed and stay in the list.
  server.Add(connection, engine::DynamicList<GhostIrrelevantCollection>{{box}, {box}, {other}});
  bench.Frames(20);
  EXPECT_TRUE(seeing.CopyOf(box));
  EXPECT_FALSE(blind.CopyOf(box));

  server.Destroy(other);
  bench.Frames(2);
  auto& hidden = *server.Get<engine::DynamicList<GhostIrrelevantCollection>>(connection);
  // The entry of the destroyed object is dropped, and both entries of the living box remain, so 3
  // becomes 2.
  EXPECT_EQ(hidden.Count(), 2);
  // With the list empty, the client that couldn't see the box gets its copy after all.
  hidden.Clear();
  bench.Frames(20);
  EXPECT_TRUE(blind.CopyOf(box));

  // The connection's position follows the entity it commands. When that entity is destroyed, the
  // last position stays instead of falling back to zero.
  server.Add(connection, engine::CommandTarget{box});
  server.Add(connection, engine::ConnectionPosition());
  server.Get<engine::Position>(box)->value = {1, 2, 3};
  bench.Frames(2);
  EXPECT_EQ(server.Get<engine::ConnectionPosition>(connection)->position, (engine::Vec3{1, 2, 3}));
  server.Destroy(box);
  bench.Frames(2);
  EXPECT_EQ(server.Get<engine::ConnectionPosition>(connection)->position, (engine::Vec3{1, 2, 3}));
}

TEST(NetworkConfigurator, AppliesConfiguredTickRates) {
  core::ConfigVarManager vars;
  RegisterConfigVars(vars);
  vars.ResetAllToDefault();
  engine::World& world = engine::Worlds::Create("Test", engine::WorldKind::Plain);
  NetworkConfigurator configurator(world);
  configurator.DistanceImportanceEnabled = false;
  configurator.ApplyConfiguration();
  EXPECT_FALSE(world.Single<engine::DistanceImportance>());
  configurator.DistanceImportanceEnabled = true;
  // Applying twice shows that a second call copes with the settings already being there.
  for (int i = 0; i < 2; ++i) configurator.ApplyConfiguration();
  EXPECT_EQ(world.Single<engine::DistanceImportance>()->tile, (engine::Vec3{32, 32, 32}));

  struct Case {
    const char* simulationTickRate;
    const char* isLow;
    bool isTutorial;
    int32_t expected;
  };
  // -1 leads to 60 steps, and 20 is taken as it is. The low tick option brings 60 down to 30, and
  // the tutorial uses 30 although 20 is configured.
  for (const Case& c : {Case{"-1", "false", false, 60},
                        {"20", "false", false, 20},
                        {"60", "true", false, 30},
                        {"20", "false", true, 30}}) {
    vars.Get("network.simulation_tick_rate")->SetValue(c.simulationTickRate);
    vars.Get("network.enable_low_server_tick_simulation")->SetValue(c.isLow);
    // Starts from a fresh TickRate, so that no value from the previous case can satisfy the
    // checks.
    world.SetSingle(engine::TickRate());
    NetworkConfigurator::ApplyTickRates(world, c.isTutorial);
    const engine::TickRate rate = *world.Single<engine::TickRate>();
    EXPECT_EQ(rate.simulation, c.expected);
    EXPECT_EQ(rate.maxStepsPerFrame, 4);
  }
  world.Dispose();
}

}  // namespace net
