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

}  // namespace

TEST_F(GameEntryTest, ServersEndARaidThatAllGuestsHaveLeft) {
  Start({"--server", "--map", "Depot"}, "Scenes/Logo.scene", {{"battle.game_mode.shutdown_phase_duration", "1"}});
  ASSERT_TRUE(StepUntil([&] { return HasLogged("The battle has begun"); })) << log.Text();
  const auto wait = [this](double seconds) {
    for (int i = 0; i < seconds * 20; ++i) host.Step(0.05);
  };
  Guest first("First");
  std::optional<Guest> second("Second");
  for (Guest* guest : {&first, &*second}) {
    ASSERT_TRUE(StepUntil([&] { return guest->connection->IsConnected(); })) << log.Text();
    guest->SayWhoItIs(entry->RootScope().Get<core::TypeResolver>());
  }
  wait(2);
  battle::GoInBattleRequest goIn;
  goIn.AccountId = first.accountId;
  first.channel->Processor().Send(goIn, nullptr);
  wait(2);
  engine::Call(first.world, net::ReadyForBattleRequest(), engine::ToServer());
  const battle::BattleSession& session = *battle::BattleSessionAccessPoint::Find(Server()->World());
  ASSERT_TRUE(StepUntil([&] { return session.GetPlayerEntity(1); })) << log.Text();
  Server()->World().Add(session.GetPlayerEntity(1), battle::IsDeadState());
  wait(5);
  EXPECT_FALSE(exitCode) << "the second guest still loads the map";
  second.reset();
  EXPECT_TRUE(StepUntil([&] { return exitCode.has_value(); })) << log.Text();
}

}  // namespace app
