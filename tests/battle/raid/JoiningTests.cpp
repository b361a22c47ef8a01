/*
 * Checks who is let into a raid, how often the backend services are asked and what remains of
 * players who leave early. A client first says which account it is, then asks to go in, and
 * finally declares itself ready for a character. The first two steps each wait for an answer that
 * the tests give by hand through the fake services, so ticks must run between a message and its
 * answer. Large joins run over a slow and lossy network, while the other tests stop at a chosen
 * step and look at the server's state.
 */
#include <algorithm>
#include <ctime>

#include "battle/raid/RaidSession.h"
#include "battle/rules/input/SprintSettings.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battletest/RunningRaid.h"
#include "core/events/EventManager.h"
#include "engine/replication/Connection.h"
#include "engine/replication/Net.h"
#include "engine/replication/RemoteCall.h"
#include "meta/session/SessionEvents.h"
#include "net/rpc/OperationChannel.h"
#include "net/session/AcceptConnectionSystem.h"
#include "net/session/HandshakeMessages.h"

namespace battle {

using core::UniqueId;

namespace {

class JoiningTest : public RunningRaidTest {
 protected:
  // Delay, jitter and two percent loss make messages arrive late and unevenly, so joining can't
  // rely on a perfect network.
  JoiningTest() : RunningRaidTest({.roundTripMs = 80, .spreadMs = 20, .loss = 0.02f, .overUdp = true}) {}
};

class AdmissionTest : public RunningRaidTest {
 protected:
  // Connects a player, up to the moment when the client could ask for a character.
  Player& LetIn() {
    // The steps can't be reordered: the ten ticks bring the account to the server, which then asks
    // for the session to be started, and only after going in does it ask the second question. No
    // ready request is sent, so the player has no character yet.
    const UniqueId accountId = UniqueId::New();
    Player& player = AddPlayer();
    SayWhoItIs(player, accountId);
    Run(10);
    metaServices.Answer<Started>(MakeAccount(accountId));
    player.AskToGoIn(accountId);
    Run();
    metaServices.Answer<Connected>({});
    return player;
  }
  bool IsConnected(const Player& player) { return World().Has<engine::ConnectionStream>(ConnectionOf(player)); }
  engine::Entity ConnectionOf(const Player& player) { return bench->ConnectionOf(player.client); }
};

// Seconds that this thread has worked, however busy the machine is.
double WorkTime() {
  // Counts the processor time of this thread only, so waiting for other programs doesn't enter.
  // For example, 2 seconds and 500000000 nanoseconds become 2.5.
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

}  // namespace

TEST_F(JoiningTest, TwentyPlayersJoinWhileTwentyAreRefused) {
  constexpr size_t kPlayers = 20;
  std::vector<UniqueId> accountIds;
  for (size_t i = 0; i < 2 * kPlayers; ++i) {
    players.push_back(std::make_unique<Player>(bench->AddClient(engine::WorldKind::ThinClient)));
    accountIds.push_back(UniqueId::New());
  }
  for (size_t i = 0; i < players.size(); ++i) {  // every second player has a bad token
    if (i % 2)
      engine::Call(players[i]->client.GetWorld(), net::AccountConnectedMessage::Create("bad"), engine::ToServer());
    else
      SayWhoItIs(*players[i], accountIds[i]);
    // Sent before anyone is admitted, so the server also has to cope with a request that comes too
    // early; it is repeated at frame 100.
    engine::Call(players[i]->client.GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
  }

  std::vector<double> ticks;
  for (int frame = 0; frame < 240; ++frame) {
    if (frame == 60)
      for (size_t i = 0; i < players.size(); ++i)
        // Players with a bad token also try the account of the player before.
        players[i]->AskToGoIn(accountIds[i % 2 ? i - 1 : i]);
    if (frame == 100)
      for (const auto& player : players)
        engine::Call(player->client.GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
    // The clock covers the answers, the channel and the server's frame. The clients' frames come
    // after it stops, since forty of them would hide the server's cost.
    const double start = WorkTime();
    // Several players can be waiting in the same frame, so all open questions are answered before
    // the server moves on.
    while (metaServices.IsNext<Started>())
      metaServices.Answer<Started>(MakeAccount(metaServices.Request<Started>().AccountId));
    while (metaServices.IsNext<Connected>()) metaServices.Answer<Connected>({});
    channel->Update();
    bench->ServerFrame(1 / 60.0);
    ticks.push_back(WorkTime() - start);
    bench->ClientFrames(1 / 60.0);
  }

  const BattleSession& session = raid->BattleSession();
  for (size_t i = 0; i < players.size(); ++i) {
    // A refused connection has the player id -1, for which there must be no entity either. Even
    // indexes were given good tokens, so exactly those must have both.
    const int32_t playerId = session.FindPlayerIdByConnection(bench->ConnectionOf(players[i]->client));
    EXPECT_EQ(playerId != -1, i % 2 == 0) << i;
    EXPECT_EQ(static_cast<bool>(session.GetPlayerEntity(playerId)), i % 2 == 0) << i;
  }
  std::ranges::sort(ticks);
  RecordProperty("slowest tick in microseconds", static_cast<int>(ticks.back() * 1e6));
  // With 240 ticks the index is 228, so the 11 slowest may exceed a sixtieth of a second without
  // failing the test.
  EXPECT_LT(ticks[ticks.size() * 95 / 100], 1 / 60.0);
}

TEST_F(AdmissionTest, RepeatedReadyRequestsMakeOneCharacter) {
  const Player& player = LetIn();
  // All three requests leave before the server runs, so they can arrive together, before the first
  // has produced a character.
  for (int i = 0; i < 3; ++i) engine::Call(player.client.GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
  Run(20);
  const engine::EntityQuery characters = World().NewQuery().All<CharacterBase>();
  EXPECT_EQ(characters.Count(), 1);
}

TEST_F(AdmissionTest, TheServicesAreAskedOnceForEachPlayerWhoComesIn) {
  Player& player = LetIn();
  engine::Call(player.client.GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
  Run(20);
  // Repeats the request to go in with the account that the server itself has recorded, so a new
  // question could only come from the repetition.
  player.AskToGoIn(World().Get<net::AcceptedConnection>(ConnectionOf(player))->AccountId);
  Run(10);
  EXPECT_FALSE(metaServices.IsNext<Connected>());
}

TEST_F(AdmissionTest, WhoLeavesBeforeComingInBringsNextTimeWhatHeHasThen) {
  meta::AccountStartedSessionApi::Response account = MakeAccount(UniqueId::New());
  const UniqueId accountId = account.AccountDto.AccountId;
  SayWhoItIs(AddPlayer(), accountId);  // the server may notice only after some seconds that the player has left
  Run(10);
  metaServices.Answer<Started>(account);
  Run(10);

  // Refers into the account, so the changes below also change the second answer.
  items::EquipmentDto& equipment = account.EquipmentDto;
  // The slot must be cleared before the item is removed, because afterwards the last item is a
  // different one and the slot would still name the missing item.
  std::erase_if(*equipment.SlotsInfo, [&](const auto& slot) { return slot.ItemId == equipment.Items->back().Id; });
  equipment.Items->pop_back();  // stays at home
  Player& player = AddPlayer();
  SayWhoItIs(player, accountId);
  Run(10);
  // The server must ask again for the same account and not reuse the first answer.
  ASSERT_TRUE(metaServices.IsNext<Started>());
  metaServices.Answer<Started>(account);
  player.AskToGoIn(accountId);
  Run();
  ASSERT_EQ(player.playerIds.size(), 1u);
  std::vector<items::Item*> things;
  raid->BattleSession().GetPlayerEquipment(player.playerIds[0])->GatherItems(things, true);
  EXPECT_EQ(things.size(), equipment.Items->size());
  // The removed item would be found zero times here, so nothing of the first visit may remain.
  for (const items::Item* item : things)
    EXPECT_EQ(std::ranges::count(*equipment.Items, item->Id(), &items::ItemDto::Id), 1);
}

TEST_F(AdmissionTest, PlayersWhoReturnBeforeTheyHadACharacterBeginOnce) {
  int starts = 0;
  events.Subscribe<meta::StartedSessionEventArgs>([&](const auto&) { ++starts; }, this);
  const auto countNotifications = [&] { return notificationManager->GetNotifications(1).Notifications.size(); };
  size_t notifications = 0;
  constexpr int32_t kLever = 5;
  // The server's lever is available to player 1, the id that the account is expected to get both
  // times.
  World().Create(ActiveObjectOnScene{.Id = kLever}, engine::DynamicList<AvailableFor>{{1}});
  const UniqueId accountId = UniqueId::New();
  // The first pass goes in and disconnects without a character; the second comes back with the
  // same account.
  for (const bool isBack : {false, true}) {
    Player& player = AddPlayer();
    SayWhoItIs(player, accountId);
    Run(10);
    // Answered in the first pass only, so the return must work with the session that was already
    // started.
    if (!isBack) metaServices.Answer<Started>(MakeAccount(accountId));
    // The client makes its own lever with the same id, which lets the test see whether the
    // server's state of it arrives. It must do so for the returning player and not at the first
    // entry.
    const engine::Entity lever = player.client.GetWorld().Create(ActiveObjectOnScene{.Id = kLever});
    player.AskToGoIn(accountId);
    Run();
    metaServices.Answer<Connected>({});
    EXPECT_EQ(player.playerIds, std::vector<int32_t>{1});
    EXPECT_EQ(player.client.GetWorld().Has<InteractiveObject>(lever), isBack);
    if (!isBack) {
      player.client.GetNet().Disconnect(player.client.Connection());
      notificationManager->AddNotifications(1, {{meta::Notification()}});
      // Counted after the extra notification was added while the player was away; his return may
      // neither add nor remove any.
      notifications = countNotifications();
    }
    Run(30);
  }
  EXPECT_EQ(starts, 1);
  EXPECT_EQ(countNotifications(), notifications);
  // The handler refers to a local counter, so it must be removed before the test returns.
  events.UnsubscribeByKey(this);
}

TEST_F(AdmissionTest, TheServersOwnMessagesAreNotReadFromClients) {
  Player& player = AddPlayer();
  // Sends from the client a message that belongs to the other direction; the server must report it
  // once as an error.
  player.channel.Processor().Send(GoInBattleResponse(), nullptr);
  Run(10);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Clients don't send GoInBattleResponse"), 1) << log.Text();
}

TEST_F(AdmissionTest, AConnectionIsOneAccountOrEnds) {
  const Player& player = LetIn();
  const Player& stranger = AddPlayer();
  const Player& imposter = LetIn();
  // This connection already has an account, and naming a second one must end it without another
  // question to the services.
  SayWhoItIs(imposter, UniqueId::New());
  Run(10);
  EXPECT_FALSE(metaServices.IsNext<Started>()) << "the server doesn't ask for the second account";
  EXPECT_FALSE(IsConnected(imposter));
  EXPECT_TRUE(IsConnected(stranger));
  // At sixty ticks a second this is sixteen seconds. The stranger was still connected just before,
  // so silence is tolerated for a while and then ends the connection, while an admitted player
  // stays.
  Run(16 * 60);
  EXPECT_FALSE(IsConnected(stranger)) << "connections without an account are closed";
  EXPECT_TRUE(IsConnected(player)) << log.Text();
}

TEST_F(AdmissionTest, NewestWaitingSettingsAreKept) {
  Player& player = LetIn();
  // The query is counted several times and gives the matches of that moment.
  const engine::EntityQuery requests = World().NewQuery().All<SettingRequest<SprintSettings>>();
  // The values alternate and the last, with i = 4, is true; this is what the single remaining
  // request must hold.
  for (int i = 0; i < 5; ++i) player.channel.Processor().Send(SprintSettingsChangeOperation(i % 2 == 0), nullptr);
  Run(10);
  ASSERT_EQ(requests.Count(), 1);
  EXPECT_TRUE(World().Get<SettingRequest<SprintSettings>>(requests.First())->Value.SprintStopsAiming);
  player.client.GetWorld().Net().Disconnect(player.client.Connection());
  Run(10);
  // A waiting setting goes with its connection and isn't left for anyone else.
  EXPECT_EQ(requests.Count(), 0);
}

}  // namespace battle
