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

TEST_F(GameEntryTest, ServersEndARaidThatAllGuestsHaveLeft) {
  Start({"--server", "--map", "Depot"}, "Scenes/Logo.scene", {{"battle.game_mode.shutdown_phase_duration", "1"}});
  ASSERT_TRUE(StepUntil([&] { return HasLogged("The battle has begun"); })) << log.Text();
  engine::World& guest = engine::Worlds::Create("Guest", engine::WorldKind::Client);
  RegisterReplication(guest);
  net::OperationChannel channel(guest);
  net::BattleServerConnection connection(guest);
  connection.Connect({"127.0.0.1", net::NetworkConfigVars::SessionServerPort()});
  ASSERT_TRUE(StepUntil([&] { return connection.IsConnected(); })) << log.Text();
  battle::GoInBattleRequest goIn;
  goIn.AccountId = core::UniqueId::New();
  const core::JsonAbstractionSerializer serializer(entry->RootScope().Get<core::TypeResolver>());
  const std::string token = core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE_CLIENT", goIn.AccountId, serializer);
  engine::Call(guest, net::AccountConnectedMessage::Create(token), engine::ToServer());
  for (int i = 0; i < 40; ++i) host.Step(0.05);
  channel.Processor().Send(goIn, nullptr);
  for (int i = 0; i < 40; ++i) host.Step(0.05);
  engine::Call(guest, net::ReadyForBattleRequest(), engine::ToServer());
  const battle::BattleSession& session = *battle::BattleSessionAccessPoint::Find(Server()->World());
  ASSERT_TRUE(StepUntil([&] { return session.GetPlayerEntity(1); })) << log.Text();
  Server()->World().Add(session.GetPlayerEntity(1), battle::IsDeadState());
  EXPECT_TRUE(StepUntil([&] { return exitCode.has_value(); })) << log.Text();
  guest.Dispose();
}

}  // namespace app
