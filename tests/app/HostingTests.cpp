#include <optional>

#include "GameEntryFixture.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "core/serial/JwtPayload.h"
#include "engine/replication/RemoteCall.h"
#include "net/NetworkConfigVars.h"
#include "net/rpc/OperationChannel.h"
#include "net/session/BattleServerConnection.h"
#include "net/session/HandshakeMessages.h"

namespace app {

namespace {

// A client that joins the server step by step.
struct Guest {
  explicit Guest(const std::string& name) : world(engine::Worlds::Create(name, engine::WorldKind::Client)) {
    RegisterReplication(world);
    channel.emplace(world);
    connection.emplace(world);
    connection->Connect({"127.0.0.1", net::NetworkConfigVars::SessionServerPort()});
  }
  ~Guest() {
    connection.reset();
    channel.reset();
    world.Dispose();
  }
  void SayWhoItIs(const core::TypeResolver& types) {
    const core::JsonAbstractionSerializer serializer(types);
    const std::string token = core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE_CLIENT", accountId, serializer);
    engine::Call(world, net::AccountConnectedMessage::Create(token), engine::ToServer());
  }

  const core::UniqueId accountId = core::UniqueId::New();
  engine::World& world;
  std::optional<net::OperationChannel> channel;
  std::optional<net::BattleServerConnection> connection;
};

// A battle server of its own.
class HostingTest : public GameEntryTest {
 protected:
  void StartServer(const char* playersCount = "-1") {
    Start({"--server", "--map", "Depot"}, "Scenes/Logo.scene",
          {{"battle.game_mode.shutdown_phase_duration", "1"},
           {"game.session_server.override_players_count", playersCount}});
    ASSERT_TRUE(StepUntil([&] { return HasLogged("The battle has begun"); })) << log.Text();
  }
  void Wait(double seconds) {
    for (int i = 0; i < seconds * 20; ++i) host.Step(0.05);
  }
  void Connect(Guest& guest) {
    ASSERT_TRUE(StepUntil([&] { return guest.connection->IsConnected(); })) << log.Text();
    guest.SayWhoItIs(entry->RootScope().Get<core::TypeResolver>());
    Wait(2);
  }
  // Gives a connected guest a character.
  void GoIn(Guest& guest) {
    battle::GoInBattleRequest goIn;
    goIn.AccountId = guest.accountId;
    guest.channel->Processor().Send(goIn, nullptr);
    Wait(2);
    engine::Call(guest.world, net::ReadyForBattleRequest(), engine::ToServer());
    ASSERT_TRUE(StepUntil([&] { return Session().GetPlayerEntity(1); })) << log.Text();
  }
  battle::BattleSession& Session() const { return *battle::BattleSessionAccessPoint::Find(Server()->World()); }
};

}  // namespace

TEST_F(HostingTest, RaidsEndWhenAllGuestsAreDead) {
  StartServer();
  Guest first("First");
  std::optional<Guest> second("Second");
  Connect(first);
  Connect(*second);
  GoIn(first);
  Server()->World().Add(Session().GetPlayerEntity(1), battle::IsDeadState());
  Wait(5);
  EXPECT_FALSE(exitCode) << "the second guest still loads the map";
  second.reset();
  EXPECT_TRUE(StepUntil([&] { return exitCode.has_value(); })) << log.Text();
}

TEST_F(HostingTest, RaidsForTwoWaitForTheSecondGuest) {
  StartServer("2");
  Guest first("First");
  Connect(first);
  GoIn(first);
  Wait(130);
  Server()->World().Add(Session().GetPlayerEntity(1), battle::IsDeadState());
  Wait(5);
  EXPECT_FALSE(exitCode) << log.Text();
}

TEST_F(HostingTest, RaidsEndWhenNoGuestComesBack) {
  StartServer();
  std::optional<Guest> guest("Guest");
  Connect(*guest);
  GoIn(*guest);
  guest.reset();
  Wait(100);
  EXPECT_FALSE(exitCode) << "the guest may still come back";
  EXPECT_TRUE(StepUntil([&] { return exitCode.has_value(); })) << log.Text();
}

}  // namespace app
