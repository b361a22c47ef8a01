/*
 * Tests how players join a raid, come back to it and leave it, and which variables a client may
 * change. Much of it runs over a simulated bad network: clients send requests, and frames must
 * pass before either side has the other's message. TryConnect binds a player id to an account and
 * a connection; the request for battle then gives that connection a new character or the one the
 * player already has. Refusals are checked through the log.
 */
#include "battle/rules/accounts/SessionAccountEquipmentRepository.h"
#include "battle/rules/accounts/SessionAccountRepositories.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/session/BattleOperationHandlers.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/SessionConnectionManager.h"
#include "battle/rules/session/SessionEvents.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battletest/RaidFixture.h"
#include "core/config/ConfigVar.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/NotificationData.h"
#include "core/serial/Serializer.h"
#include "engine/replication/Connection.h"
#include "engine/replication/RemoteCall.h"
#include "engine/replication/Replicas.h"
#include "items/data/GameplayConstantsData.h"
#include "meta/account/AccountCountersResetNotification.h"
#include "net/rpc/OperationChannel.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/session/HandshakeMessages.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using engine::LogLevel;

namespace {

// Keeps the responses that a client gets.
struct Listener final : core::GenericOperationHandler<GoInBattleResponse> {
  std::vector<GoInBattleResponse> responses;
  void HandleOperation(const GoInBattleResponse& response, const core::ConnectionIdPtr&) override {
    responses.push_back(response);
  }
};

// Copies the messages that have arrived and then destroys their entities, so a second call gives
// only newer ones. Asking for ReceivedFrom leaves out messages that the world itself is sending.
template <class Message>
std::vector<Message> TakeAll(engine::World& world) {
  std::vector<Message> messages;
  const engine::EntityQuery query = world.NewQuery().All<Message, engine::ReceivedFrom>();
  Each(query, [&](Entity entity) { messages.push_back(*world.Get<Message>(entity)); });
  world.DestroyAll(query);
  return messages;
}

class SessionConnectionTest : public RaidTest {
 protected:
  // The tests have to bear a round trip of 60 ms, a spread of 10 ms and a loss of 5 in 100, so a
  // message takes several frames and may need repeating. The frame counts below must leave room
  // for that.
  SessionConnectionTest() : RaidTest({.roundTripMs = 60, .spreadMs = 10, .loss = 0.05f, .overUdp = true}) {}
};

}  // namespace

TEST_F(SessionConnectionTest, PlayersGetACharacterAndFindItAgain) {
  const UniqueId accountId = UniqueId::New();
  Allow(accountId);
  // Allow has stored two notifications already; the one added here is the third that the client is
  // told of below.
  meta::AccountNotifications news = *notifications.TryGetNotifications(accountId);
  news.Notifications.push_back(
      meta::Notification::Create(std::make_shared<core::ScriptingGameEventNotification>(), false));
  notifications.ForgetNotificationsFor(accountId);
  notifications.SetNotificationsFor(accountId, news);
  const UniqueId platformId = session->GameplayConstantsData().DroidVisualSettings.HumanCharacterDefaultTemplateId;
  auto& client = bench->AddClient();
  const Entity connection = bench->ConnectionOf(client);
  ASSERT_TRUE(TryConnect({accountId, platformId, connection, 1}));
  EXPECT_EQ(session->GetPlayerAccount(1)->GetLevel(), 3);
  EXPECT_EQ(session->FindEquipmentByPlayerId(1), equipments->GetEquipment(accountId));

  // A player asking for a character before there is a place for it has to wait.
  engine::Call(client.GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
  bench->Frames(60);
  const Entity character = session->GetPlayerEntity(1);
  ASSERT_TRUE(character);
  EXPECT_EQ(TakeAll<net::ReadyForBattleResponse>(client.GetWorld()).size(), 1u);
  EXPECT_TRUE(World().Has<engine::InGame>(connection));

  // Objects of the map: 5 is for this player, 6 for another player, 7 for all players.
  World().Create(ActiveObjectOnScene{.Id = 5}, engine::DynamicList<AvailableFor>{{2}, {1}});
  World().Create(ActiveObjectOnScene{.Id = 6}, engine::DynamicList<AvailableFor>{{2}});
  World().Create(ActiveObjectOnScene{.Id = 7}, engine::DynamicList<AvailableFor>{{1}},
                 ActiveOnStartAndForEveryoneTag());
  // Two players have a destination on object 8; player 1's carries stage 4, and it alone may reach
  // him.
  World().Create(ActiveObjectOnScene{.Id = 8}, engine::DynamicList<PlaceItemDestination>{{2, {}}, {1, {{}, 4, 0}}});
  const Entity weapon = World().Create();
  // One weapon slot is filled and one left empty, so the change of owner has to cope with a slot
  // without an entity.
  World().Add(character, WeaponsList{{.Entity = weapon}, {}});
  World().Add(character, CharacterCommands{.CurrentCommands = {.LookYaw = 200, .LookPitch = -10}});

  // The player comes back over a new connection, wearing a bag that isn't searched.
  std::vector<items::Item*> worn;
  session->FindEquipmentByPlayerId(1)->GatherItems(worn, true);
  const auto bag = std::ranges::find_if(worn, [](const items::Item* item) { return item->IsInspectable(); });
  ASSERT_NE(bag, worn.end());
  session->GetItemStatusProvider(1)->SetIsInspected((*bag)->Id(), false);
  auto& again = bench->AddClient();
  net::OperationChannel againChannel(again.GetWorld());
  Listener listener;
  againChannel.Processor().RegisterOperationHandler(listener);
  // The client's map has its own copies of 5 and 6. Only 5 is available to player 1, so only it
  // may become interactive.
  const Entity own = again.GetWorld().Create(ActiveObjectOnScene{.Id = 5});
  const Entity notHis = again.GetWorld().Create(ActiveObjectOnScene{.Id = 6});
  const Entity newConnection = bench->ConnectionOf(again);
  // The same account and player id over another connection mean a return, not a new player. The
  // new template id must not lead to a second character.
  ASSERT_TRUE(TryConnect({accountId, UniqueId::New(), newConnection, 1}));
  EXPECT_EQ(log.Count(LogLevel::Error, "Abort operations due of player renew his connection"), 1);
  engine::Call(again.GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
  for (int i = 0; i < 200; ++i) {
    bench->Frame();
    // The channel has to be updated along with the frames for the responses to reach the listener.
    againChannel.Update();
  }
  ASSERT_EQ(listener.responses.size(), 1u);
  EXPECT_EQ(listener.responses[0].PlayerId, 1);
  const auto& things = *listener.responses[0].EquipmentDto.Items;
  const auto toldBag = std::ranges::find(things, (*bag)->Id(), &items::ItemDto::Id);
  ASSERT_NE(toldBag, things.end());
  EXPECT_TRUE(toldBag->IsInspected) << "a player knows the content of a worn bag";
  const auto& told = listener.responses[0].Notifications->Notifications;
  // Notifications that are left out stay in the list with empty data, so three entries arrive and
  // a reader has to check each for null.
  ASSERT_EQ(told.size(), 3u);
  EXPECT_TRUE(engine::As<meta::AccountCountersResetNotification>(told[0].Data.get()));
  EXPECT_FALSE(told[1].Data) << "notifications for the shelter are left out";
  EXPECT_FALSE(told[2].Data) << "a notification without its event is left out";
  const auto ready = TakeAll<net::ReadyForBattleResponse>(again.GetWorld());
  ASSERT_EQ(ready.size(), 1u);
  EXPECT_EQ(ready[0].SpawnYaw, 200) << "the player goes on looking where he did";
  EXPECT_EQ(ready[0].SpawnPitch, -10);
  EXPECT_TRUE(again.GetWorld().Has<InteractiveObject>(own));
  EXPECT_FALSE(again.GetWorld().Has<InteractiveObject>(notHis));
  const auto destinations = TakeAll<PlaceItemDestinationActivationCommand>(again.GetWorld());
  ASSERT_EQ(destinations.size(), 1u);
  EXPECT_EQ(destinations[0].StageIndex, 4);

  EXPECT_EQ(session->GetPlayerEntity(1), character);
  // Character and connection point to each other, and both ends must move. If the old connection
  // kept its target, two clients would steer one character. The weapon is an entity of its own and
  // needs its owner changed too.
  EXPECT_EQ(World().Get<net::PlayerConnection>(character)->Value, newConnection);
  EXPECT_EQ(World().Get<engine::CommandTarget>(newConnection)->entity, character);
  EXPECT_TRUE(World().Has<engine::ConnectionPosition>(newConnection));
  EXPECT_FALSE(World().Has<engine::CommandTarget>(connection)) << "the old connection no longer steers the character";
  for (const Entity owned : {character, weapon})
    EXPECT_EQ(World().Get<engine::ReplicaOwner>(owned)->networkId, again.NetworkId());
  EXPECT_TRUE(World().Has<ResendExitAssignmentTag>(character));
}

TEST_F(SessionConnectionTest, PlayersWithGapsAreRefused) {
  const UniqueId accountId = UniqueId::New();
  // Each attempt gets one check further than the one before, as the missing part is added in
  // between: equipment, quests, then notifications. The account info is still missing at the end.
  // Each reason is therefore logged once. Empty quests or notifications are enough to pass, and a
  // refused player must not stay in the session.
  const auto refused = [&](int32_t playerId, const char* why) {
    EXPECT_FALSE(TryConnect({accountId, {}, {}, playerId}));
    EXPECT_EQ(log.Count(LogLevel::Error, why), 1) << log.Text();
    EXPECT_FALSE(session->FindPlayer(playerId));
  };
  refused(-1, "Invalid player id");
  refused(1, "No equipment for player");
  equipments->SetEquipmentFor(accountId, MakeAccount(accountId).EquipmentDto, false);
  refused(1, "No quests for player");
  quests->SetQuestsFor(accountId, {});
  refused(1, "No notifications for player");
  notifications.SetNotificationsFor(accountId, {});
  refused(1, "No account info for player");
}

TEST_F(SessionConnectionTest, LeavingIsDying) {
  World().SetSingle(net::GlobalGameTime());
  ApplySelfKillHandler handler(*session, World());
  channel->Processor().RegisterOperationHandler<ApplySelfKill>(handler);
  auto& client = bench->AddClient();
  net::OperationChannel clientChannel(client.GetWorld());
  // The server's channel is updated in every frame, or the request would never reach the handler;
  // 30 frames are enough for it to arrive.
  const auto send = [&] {
    clientChannel.Processor().Send(ApplySelfKill(), nullptr);
    for (int i = 0; i < 30; ++i) {
      bench->Frame();
      channel->Update();
    }
  };
  send();
  EXPECT_EQ(log.Count(LogLevel::Error, "Operation sender is not recognized"), 1);
  // The sender is recognised by the connection, so the same request now counts as coming from
  // player 4.
  session->SetPlayerConnection(4, bench->ConnectionOf(client));
  send();
  EXPECT_FALSE(session->IsPlayerLeaveSession(4)) << "a player without a character can't die";
  // Only with a character does the request take effect: the player dies as his own assaulter and
  // counts as having left.
  const Entity character = World().Create(net::PlayerId{4}, HealthState(), DamageLastHit());
  session->SetPlayerEntity(4, character);
  send();
  EXPECT_TRUE(session->IsPlayerLeaveSession(4));
  EXPECT_TRUE(World().Has<IsDeadState>(character));
  ASSERT_TRUE(World().Has<DamageLastHit>(character));
  EXPECT_EQ(World().Get<DamageLastHit>(character)->Assaulter, character);

  // Both ends have to agree on these bytes, so a change to them breaks clients built before it.
  EXPECT_EQ(core::MessagePackSerializer().Serialize(ApplySelfKill()), (std::vector<uint8_t>{0xcd, 0x43, 0x99, 0x90}));
}

TEST_F(SessionConnectionTest, ClientsSetOnlyTheVariablesThatTheyMay) {
  core::ConfigVar* open = nullptr;
  core::ConfigVar* closed = nullptr;
  core::ConfigVarManager vars;
  vars.RegisterConfigVar(open, {"game.open", "1", "", core::ConfigVar::Flag::SendToServer});
  vars.RegisterConfigVar(closed, {"game.closed", "1", ""});
  vars.ResetAllToDefault();
  const core::ConnectionIdPtr allowed = net::RpcConnectionId::Of({7, 1});
  // The handler leaves the choice of senders to this function, which compares connection ids with
  // Equals and not by pointer.
  UpdateConfigVarsMessageHandler handler(vars,
                                         [&](const core::ConnectionIdPtr& sender) { return sender->Equals(*allowed); });
  const auto message = std::make_shared<UpdateConfigVarsMessage>();
  // One entry may be set, one lacks the flag and one isn't registered. From a refused sender
  // nothing is taken; from an allowed one only game.open changes, and the other two don't keep it
  // from doing so.
  message->ConfigVars = {{"game.open", "2"}, {"game.closed", "2"}, {"game.unknown", "2"}};
  core::IOperationHandler& untyped = handler;
  untyped.Handle(message, net::RpcConnectionId::Of({8, 1}));
  EXPECT_EQ(open->Value(), "1");
  untyped.Handle(message, allowed);
  EXPECT_EQ(open->Value(), "2");
  EXPECT_EQ(closed->Value(), "1");
}

}  // namespace battle
