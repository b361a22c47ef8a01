/*
 * Plays raids in which the host and its guests live in separate worlds, and checks what each side
 * ends up with. Some tests start the program as a server and join it with Guest objects; the
 * others start it as a client and answer it from a FriendsServer. A guest connects, names its
 * account, asks to go in and reports that it is ready, in that order, with simulated time in
 * between. The log and exitCode show how far the program has come.
 */
#include <optional>

#include "GameEntryFixture.h"
#include "battle/client/home/MatchmakingEvents.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/zones/ExitZones.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "core/serial/JwtPayload.h"
#include "engine/entity/CommandPoint.h"
#include "engine/replication/RemoteCall.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "meta/account/Account.h"
#include "meta/equipment/EquipmentManagerUtils.h"
#include "net/NetworkConfigVars.h"
#include "net/rpc/OperationChannel.h"
#include "net/session/AccountConnectedMessageServerSystem.h"
#include "net/session/BattleServerConnection.h"
#include "net/session/BattleServerConnectionListener.h"
#include "net/session/HandshakeMessages.h"

namespace app {

namespace {

// A client that joins the server step by step.
struct Guest {
  // Only starts connecting; HostingTest::Connect waits until the connection stands. Replication is
  // registered first, since the channel and the connection are built on the world.
  explicit Guest(const std::string& name) : world(engine::Worlds::Create(name, engine::WorldKind::Client)) {
    RegisterReplication(world);
    channel.emplace(world);
    connection.emplace(world);
    connection->Connect({"127.0.0.1", net::NetworkConfigVars::SessionServerPort()});
  }
  // Members outlive the destructor's body, so without the resets the connection and the channel
  // would be destroyed after the world they were built on.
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

  // The token and the battle request both carry this id, and each guest has its own.
  const core::UniqueId accountId = core::UniqueId::New();
  engine::World& world;
  std::optional<net::OperationChannel> channel;
  std::optional<net::BattleServerConnection> connection;
};

// A battle server of its own.
class HostingTest : public GameEntryTest {
 protected:
  // A failed ASSERT leaves only this helper, not the test that calls it. The shutdown phase is set
  // to 1 so that tests which wait for the exit don't wait long.
  void StartServer(const char* playersCount = "-1") {
    Start({"--server", "--map", "Depot"}, "Scenes/Logo.scene",
          {{"battle.game_mode.shutdown_phase_duration", "1"},
           {"game.session_server.override_players_count", playersCount}});
    ASSERT_TRUE(StepUntil([&] { return HasLogged("The battle has begun"); })) << log.Text();
  }
  // Simulated time, not real time: Wait(2) makes 40 steps of 0.05 seconds. A fraction of a step
  // counts as a whole one.
  void Wait(double seconds) {
    for (int i = 0; i < seconds * 20; ++i) host.Step(0.05);
  }
  void Connect(Guest& guest) {
    ASSERT_TRUE(StepUntil([&] { return guest.connection->IsConnected(); })) << log.Text();
    // A guest has no scope of its own, so it borrows the program's type resolver to write its
    // token.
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
    // Looks for player 1 whoever the guest is, so this helper suits the first guest to go in. With
    // that character present, the wait would be over at once for a second guest.
    ASSERT_TRUE(StepUntil([&] { return Session().GetPlayerEntity(1); })) << log.Text();
  }
  // Needs a running session, so call it after StartServer has seen the battle begin.
  battle::BattleSession& Session() const { return *battle::BattleSessionAccessPoint::Find(Server()->World()); }
};

// The battle server of a friend, which plays the refinery yard and lets everybody in with a beginner's equipment.
class FriendsServer final : core::GenericOperationHandler<battle::GoInBattleRequest> {
 public:
  explicit FriendsServer(const core::ILoadableRepositoryManager& repositories)
      : _repositories(repositories), _world(engine::Worlds::Create("Friend", engine::WorldKind::Server)) {
    RegisterReplication(_world);
    _channel.emplace(_world);
    _channel->Processor().RegisterOperationHandler<battle::GoInBattleRequest>(*this);
    net::BattleServerConnectionListener(_world).Listen();
    // Lets every connection in without looking at its account, and queues the map's name for it.
    // The action keeps a pointer to this server, which therefore disposes of the world in its own
    // destructor.
    _world.Find<net::AccountConnectedMessageServerSystem>()->SetHandleConnectionAction(
        [this](const std::string&, engine::Entity connection) {
          net::MapInfoResponse map;
          map.MapName.AssignCut("Yard");
          engine::Call(_world.Commands(engine::Point::EndSimulation), map, engine::To(connection));
          return net::AccountConnectedStatus::Allowed;
        });
  }
  ~FriendsServer() override {
    _channel.reset();
    _world.Dispose();
  }
  // Battle requests are handled only when a test calls this. The map's name doesn't need it, as it
  // is sent by the connection action.
  void Update() { _channel->Update(); }

 private:
  // Ignores what the request says and makes whoever sent it player 1, so this server suits a
  // single client.
  void HandleOperation(const battle::GoInBattleRequest&, const core::ConnectionIdPtr& sender) override {
    battle::GoInBattleResponse response;
    response.PlayerId = 1;
    response.GameModeType = battle::GameMode::Raid;
    response.EquipmentDto = meta::EquipmentManagerUtils::GenerateStartEquipmentDto(
        _repositories.GetRepository<items::IStartEquipmentDataRepository>()->GetData());
    _channel->Processor().Send(response, sender);
  }

  const core::ILoadableRepositoryManager& _repositories;
  engine::World& _world;
  std::optional<net::OperationChannel> _channel;
};

}  // namespace

// The client starts in Depot or asks for it from home, but the server names Yard, which has to win
// both times. Each round builds its own server, which is gone before the next Start.
TEST_F(HostingTest, GuestsHaveTheServersMapOnly) {
  for (const bool isFromHome : {false, true}) {
    // Otherwise the second round would find the first round's "Loading finished Yard" and go on
    // too early.
    log.Clear();
    Start({"--client"}, isFromHome ? "Scenes/Logo.scene" : "Scenes/Depot.scene");
    FriendsServer server(entry->RootScope().Get<core::ILoadableRepositoryManager>());
    if (isFromHome) {
      ASSERT_TRUE(StepUntilHome()) << log.Text();
      Client().EventManager().Publish(battle::ToBattleButtonClickedEventArgs("Depot"));
    }
    ASSERT_TRUE(StepUntil([&] { return HasLogged("Loading finished Yard"); })) << log.Text();
    Wait(2);
    const auto exitsOnMap = engine::FindAllInScenes<battle::ExitZoneAuthoring>(engine::Search::All);
    const engine::EntityQuery exits = Client().World().NewQuery().All<battle::ExitZone>();
    // Exit entities left over from Depot after its scene has gone would make the first number
    // larger.
    EXPECT_EQ(exits.Count(), std::ssize(exitsOnMap)) << log.Text();
  }
}

TEST_F(HostingTest, GuestsAreBeginnersOnBothSides) {
  Start({"--client"}, "Scenes/Depot.scene");
  FriendsServer server(entry->RootScope().Get<core::ILoadableRepositoryManager>());
  ASSERT_TRUE(StepUntil([&] { return HasLogged("Loading finished Yard"); })) << log.Text();
  // The levels are raised before the first server.Update(), so the client is already trained when
  // the server's answer arrives.
  meta::SkillsDto trained = Client().Account().GetSkills();
  for (meta::SkillExperienceDto& skill : trained.Skills) skill.Level = 6;
  Client().Account().MetaForceUpdateSkills(trained);
  const battle::BattleSession* session = nullptr;
  ASSERT_TRUE(StepUntil([&] {
    server.Update();
    session = battle::BattleSessionAccessPoint::Find(Client().World());
    return session && session->GetPlayerEquipment(1);
  })) << log.Text();
  // In the battle the player counts as untrained, while the account at home has to keep its level
  // 6.
  for (const meta::SkillExperienceDto& skill : session->GetPlayerAccount(1)->GetSkills().Skills)
    EXPECT_EQ(skill.Level, 0) << skill.Id;
  EXPECT_EQ(Client().Account().GetSkills().Skills[0].Level, 6);
}

// The second guest connects but never goes in. That alone has to keep the raid open after the only
// character has died, until this guest leaves too.
TEST_F(HostingTest, RaidsEndWhenAllGuestsAreDead) {
  StartServer();
  Guest first("First");
  std::optional<Guest> second("Second");
  Connect(first);
  Connect(*second);
  GoIn(first);
  Server()->World().Add(Session().GetPlayerEntity(1), battle::IsDeadState());
  // Longer than the shutdown phase of 1, so a raid that had wrongly begun to end would show here.
  Wait(5);
  EXPECT_FALSE(exitCode) << "the second guest still loads the map";
  second.reset();
  EXPECT_TRUE(StepUntil([&] { return exitCode.has_value(); })) << log.Text();
}

// Unlike in the test before, no second guest ever connects; the count of 2 alone keeps the server
// up, even after 130 seconds and the first guest's death.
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

// Destroying the guest cuts its connection while its character lives. The server has to hold out
// for 100 seconds, and still end by itself later.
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
