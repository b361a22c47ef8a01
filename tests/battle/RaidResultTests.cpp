/*
 * Plays raids from joining to the reported result, with the test in place of the meta services and
 * the game mode. A player names his account, the test answers the request this causes, and the
 * player may then go in. Who escapes gets a first message without result data at once, and a
 * second with it after the meta services have answered. Because answers come when the test gives
 * them, it can end the session or the world's systems in between and see that a result is reported
 * once.
 */
#include "RaidFixture.h"
#include "battle/character/CharacterRequests.h"
#include "battle/character/CharacterState.h"
#include "battle/damage/DamageState.h"
#include "battle/experience/ServerExperienceManager.h"
#include "battle/modes/GameModeEvents.h"
#include "battle/raid/PlayerResultsSystem.h"
#include "battle/raid/ServerBattleStateSystem.h"
#include "core/serial/JwtPayload.h"
#include "engine/replication/RemoteCall.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/session/AcceptConnectionSystem.h"
#include "net/session/AccountConnectedMessageServerSystem.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using meta::FinishedBattleResult;

namespace {

using Started = meta::AccountStartedSessionApi::Request;
using Connected = meta::AccountConnectedToSessionApi::Request;
using Finished = meta::AccountFinishedSessionApi::Request;
using CheckCanceled = meta::CheckAccountCanceledSessionApi::Request;
using SessionOver = meta::SessionFinishedApi::Request;

// Somebody with a client, who keeps what he is told.
struct Player final : core::GenericOperationHandler<GoInBattleResponse>,
                      core::GenericOperationHandler<BattleFinishedMessage> {
  // Registers itself as the handler for both answers, so a Player mustn't move while its channel
  // lives.
  explicit Player(engine::SimulationBench::Client& client) : client(client), channel(client.GetWorld()) {
    channel.Processor().RegisterOperationHandler<GoInBattleResponse>(*this);
    channel.Processor().RegisterOperationHandler<BattleFinishedMessage>(*this);
  }
  void HandleOperation(const GoInBattleResponse& response, const core::ConnectionIdPtr&) override {
    playerIds.push_back(response.PlayerId);
  }
  void HandleOperation(const BattleFinishedMessage& message, const core::ConnectionIdPtr&) override {
    messages.push_back(message);
  }
  void AskToGoIn(const UniqueId& accountId) {
    GoInBattleRequest request;
    request.AccountId = accountId;
    channel.Processor().Send(request, nullptr);
  }

  engine::SimulationBench::Client& client;
  net::OperationChannel channel;
  std::vector<int32_t> playerIds;
  std::vector<BattleFinishedMessage> messages;
};

// A raid as the battle server runs it, but for its game mode: the test says when it is over.
class RaidResultTest : public RaidTest {
 protected:
  // The order matters: the session comes first, its BattleSession goes into the scope, and the
  // scope is injected into the world before the two systems join it. The connection callback comes
  // last, as it uses system.
  RaidResultTest() {
    World().SetSingle(net::GlobalGameTime());
    net::ISessionServer::Configuration raidConfiguration;
    raidConfiguration.SessionId = "raid";
    raid = std::make_unique<RaidSession>(RaidSession::Services{.World = World(),
                                                               .OperationSender = channel->Processor(),
                                                               .EventManager = events,
                                                               .LoadableRepositoryManager = *repositories,
                                                               .TypeResolver = types,
                                                               .AuthServiceSender = metaServices},
                                         raidConfiguration);
    engine::ScopeBuilder builder(scope.get());
    builder.Instance(raid->BattleSession());
    raidScope = builder.Build();
    net::InjectInWorld(*raidScope, World());
    experience.emplace(raid->BattleSession(), events, questManager,
                       *repositories->GetRepository<meta::ILevelProgressSettingsDataRepository>(),
                       *repositories->GetRepository<meta::ISkillDataRepository>(),
                       *repositories->GetRepository<items::IItemTemplatesRepository>());
    const RaidServices services{.Session = *raid,
                                .OperationProcessor = channel->Processor(),
                                .EventManager = events,
                                .GameMode = gameMode,
                                .ExperienceManager = *experience,
                                .QuestManager = questManager,
                                .NotificationManager = notificationManager,
                                .ItemsConditionManager = itemsCondition,
                                .VerifiesTokens = false};
    system = &World().Add(std::make_unique<ServerBattleStateSystem>(services));
    results = &World().Add(std::make_unique<PlayerResultsSystem>(services));
    World().Initialization().Append(*system);
    World().Initialization().Append(*results);
    World().Find<net::AccountConnectedMessageServerSystem>()->SetHandleConnectionAction(
        [this](const std::string& token, Entity connection) {
          return system->HandleAccountConnected(token, connection);
        });
  }
  ~RaidResultTest() override {
    // A test may have ended the systems itself; system is null then.
    if (system) EndWorldSystems();
  }

  void EndWorldSystems() {
    // The callback goes first, because it would call through system. The exchange leaves both
    // pointers null, so the destructor doesn't do this twice, and a test can't use results
    // afterwards. The raid object stays and can still be asked for its state.
    World().Find<net::AccountConnectedMessageServerSystem>()->SetHandleConnectionAction({});
    World().Destroy(*std::exchange(results, nullptr));
    World().Destroy(*std::exchange(system, nullptr));
    raid->LeaveWorld();
  }
  // One pass is a sixtieth of a second for the events, so the default lasts a second and Run(300)
  // five. The players' channels come last in a pass, after the frame that moves the network.
  void Run(int count = 60) {
    for (int i = 0; i < count; ++i) {
      channel->Update();
      bench->Frame();
      frames.Step();
      events.ProcessEvents(1 / 60.0f);
      for (const auto& player : players) player->channel.Update();
    }
  }
  // The vector holds pointers, so a Player keeps its address, and the returned reference stays
  // good, when more are added.
  Player& AddPlayer() { return *players.emplace_back(std::make_unique<Player>(bench->AddClient())); }
  void SayWhoItIs(const Player& player, const UniqueId& accountId) {
    const std::string token = core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE", accountId, serializer);
    engine::Call(player.client.GetWorld(), net::AccountConnectedMessage::Create(token), engine::ToServer());
  }
  // Brings a new player into the raid. His character is there afterwards.
  Player& Join() {
    const UniqueId accountId = UniqueId::New();
    Player& player = AddPlayer();
    SayWhoItIs(player, accountId);
    // The token needs these frames to reach the server; before that there is no Started request to
    // answer.
    Run(10);
    metaServices.Answer<Started>(MakeAccount(accountId));
    player.AskToGoIn(accountId);
    Run();
    metaServices.Answer<Connected>({});
    engine::Call(player.client.GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
    Run(20);
    EXPECT_TRUE(CharacterOf(player)) << log.Text();
    return player;
  }
  Entity CharacterOf(const Player& player) {
    return player.playerIds.empty() ? Entity() : raid->BattleSession().GetPlayerEntity(player.playerIds[0]);
  }
  void AnswerFinished() {
    meta::AccountFinishedSessionApi::Response response;
    response.UpdateExperienceResult.emplace().IsLevelIncreased = true;
    metaServices.Answer<Finished>(response);
  }

  NullItemsConditionManager itemsCondition;
  // Declared ahead of the scope and the experience manager, which refer to it, and so destroyed
  // after them.
  std::unique_ptr<RaidSession> raid;
  std::unique_ptr<engine::Scope> raidScope;
  std::optional<ServerExperienceManager> experience;
  ServerBattleStateSystem* system = nullptr;
  PlayerResultsSystem* results = nullptr;
  std::vector<std::unique_ptr<Player>> players;
};

}  // namespace

TEST_F(RaidResultTest, NobodyPlaysWithTheAccountOfAnother) {
  const UniqueId accountId = UniqueId::New();
  Player& first = AddPlayer();
  Player& second = AddPlayer();  // the same account on another device
  Player& thief = AddPlayer();   // somebody else
  SayWhoItIs(first, accountId);
  SayWhoItIs(second, accountId);
  first.AskToGoIn(accountId);  // before it is decided who he is
  second.AskToGoIn(accountId);
  thief.AskToGoIn(accountId);
  // The thief has named no account and is refused with -1 at once, while first waits without an
  // answer until his account is decided.
  Run(20);
  EXPECT_TRUE(first.playerIds.empty());
  EXPECT_EQ(thief.playerIds, std::vector<int32_t>{-1});

  metaServices.Answer<Started>(MakeAccount(accountId));
  Run();
  ASSERT_EQ(first.playerIds.size(), 1u);
  ASSERT_EQ(second.playerIds.size(), 1u);
  // Either device may win, depending on whose message came first, so the test looks at the pair:
  // one has id 1, the other -1.
  EXPECT_EQ(std::max(first.playerIds[0], second.playerIds[0]), 1);
  EXPECT_EQ(std::min(first.playerIds[0], second.playerIds[0]), -1);
  EXPECT_EQ(raid->BattleSession().GetPlayerIdsByAccountId(accountId).size(), 1u);
}

TEST_F(RaidResultTest, WhoEscapesKeepsThatResult) {
  std::vector<int32_t> completed;
  const engine::Subscription listening =
      raid->PlayerCompletedSession.Subscribe([&](int32_t playerId, const UniqueId&) { completed.push_back(playerId); });
  Player& player = Join();
  Player& other = Join();
  World().Create(GotOutEvent{CharacterOf(player)});
  Run(20);
  EXPECT_FALSE(CharacterOf(player));
  ASSERT_EQ(player.messages.size(), 1u);
  EXPECT_FALSE(player.messages[0].ResultDataExists);
  // The meta services hear EscapedTooEarly, while the player's own message further down says
  // Escaped.
  EXPECT_EQ(metaServices.Request<Finished>().Parameter.BattleResult, meta::BattleResultType::EscapedTooEarly);

  // The session ends while the meta services still think about it.
  const engine::Task<> over = results->HandleSessionFinished();
  Run(20);
  EXPECT_EQ(metaServices.RequestCount(), 2u) << "one result for each";
  // Answers the older request, the one of the escaped player; the other's stays open, and with it
  // the task.
  AnswerFinished();
  Run(20);
  ASSERT_EQ(player.messages.size(), 2u);
  EXPECT_TRUE(player.messages[1].ResultDataExists);
  EXPECT_EQ(player.messages[1].Result, FinishedBattleResult::Escaped);
  EXPECT_TRUE(player.messages[1].UpdateExperienceResult->IsLevelIncreased);
  EXPECT_FALSE(raid->BattleSession().FindPlayer(player.playerIds[0]));
  EXPECT_FALSE(over.IsFinished());

  const auto& lost = metaServices.Request<Finished>().Parameter;
  EXPECT_EQ(lost.BattleResult, meta::BattleResultType::LostSignal);
  EXPECT_EQ(lost.SessionId, "raid");
  EXPECT_FALSE(lost.LastSeenItemsStates->empty());
  AnswerFinished();
  Run(20);
  ASSERT_EQ(other.messages.size(), 2u);
  EXPECT_EQ(other.messages[1].Result, FinishedBattleResult::LostSignal);
  EXPECT_EQ(completed, (std::vector<int32_t>{1, 2}));
  // With two players there are two of these to answer; the task is done after both.
  for (int i = 0; i < 2; ++i) metaServices.Answer<SessionOver>({});
  Run(5);
  EXPECT_EQ(over.State(), engine::TaskState::Done);
}

TEST_F(RaidResultTest, LeavingIsDyingForNothing) {
  Player& player = Join();
  player.channel.Processor().Send(ApplySelfKill(), nullptr);
  Run(30);
  ASSERT_EQ(player.messages.size(), 1u);
  EXPECT_TRUE(player.messages[0].KillerInfo->SelfDestruct);
  // Equal to a fresh record but for the result Died: the raid earned him nothing.
  const meta::PlayerExperienceEarned nothing{.BattleResult = meta::BattleResultType::Died};
  EXPECT_EQ(metaServices.Request<Finished>().Parameter.EarnedExperience, nothing);
  EXPECT_TRUE(CharacterOf(player)) << "the body stays";

  // The world ends before the answer comes.
  const engine::Task<> over = results->HandleSessionFinished();
  EndWorldSystems();
  EXPECT_FALSE(raid->IsReported());
  AnswerFinished();
  Run(10);
  metaServices.Answer<SessionOver>({});
  Run(10);
  EXPECT_TRUE(raid->IsReported());
  EXPECT_EQ(player.messages.size(), 1u);
}

TEST_F(RaidResultTest, KillersAreKnownForAWhile) {
  Player& killer = Join();
  for (const uint32_t trackedTicks : {100u, 0u}) {
    Player& victim = Join();
    const Entity character = CharacterOf(victim);
    // The hit is credited up to this tick. With 100 it is still in force when the victim dies;
    // with 0 it has run out after the two frames below, and the message names no killer.
    World().Add(character, DamageLastHit{.Assaulter = CharacterOf(killer),
                                         .Distance = 12,
                                         .TrackableDamageLastTick = World().Tick() + trackedTicks});
    Run(trackedTicks == 0 ? 2 : 1);
    World().Add(character, IsDeadState());
    Run(20);
    ASSERT_EQ(victim.messages.size(), 1u);
    EXPECT_EQ(victim.messages[0].Result, FinishedBattleResult::Died);
    EXPECT_EQ(victim.messages[0].KillerInfo.has_value(), trackedTicks > 0);
    EXPECT_EQ(victim.messages[0].KillerInfo.value_or(meta::BattleKillerInfo()).KillerNickname,
              trackedTicks > 0 ? "Rook" : "");
    AnswerFinished();
    Run(5);
  }
  // Both deaths count for the killer, also the one whose victim wasn't told.
  EXPECT_EQ(raid->BattleSession().GetPlayerStatistics(killer.playerIds[0])->GetRawData().KilledEntities, 2);
}

TEST_F(RaidResultTest, TheDisconnectedLoseWhatTheyGiveUpElsewhere) {
  Player& player = Join();
  const Entity character = CharacterOf(player);
  player.client.GetNet().Disconnect(player.client.Connection());
  Run(30);
  EXPECT_EQ(CharacterOf(player), character);
  EXPECT_TRUE(raid->BattleSession().GetPlayerDisconnectedAtUtc(1));
  Run(300);
  // 30 + 300 frames are five and a half seconds, enough for one question whether the account has
  // been given up elsewhere.
  ASSERT_EQ(metaServices.RequestCount(), 1u) << "asked once in five seconds";
  meta::CheckAccountCanceledSessionApi::Response canceled;
  canceled.IsCancelationRequested = true;
  metaServices.Answer<CheckCanceled>(canceled);
  Run(5);
  EXPECT_EQ(metaServices.Request<Finished>().Parameter.BattleResult, meta::BattleResultType::LostSignal);
  // The player already has his result on the way, so the end of the session adds no second one.
  const engine::Task<> over = results->HandleSessionFinished();
  Run(5);
  EXPECT_EQ(metaServices.RequestCount(), 1u);
}

}  // namespace battle
