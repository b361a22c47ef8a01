/*
 * Sets up a raid with its session, managers and the two systems that let players in and report
 * their results, and gives tests the steps of a player's visit. A Player sends requests from his
 * client's world and collects the replies. Run carries everything on by frames, and requests to
 * the meta services stay open until a test answers them. Join shows the whole order: token,
 * account, request to go in, connection, readiness. The systems use the raid and its managers, so
 * they have to be destroyed before them.
 */
#pragma once

#include "RaidFixture.h"
#include "battle/raid/PlayerResultsSystem.h"
#include "battle/raid/ServerBattleStateSystem.h"
#include "battle/raid/experience/ServerExperienceManager.h"
#include "battle/rules/items/ItemServices.h"
#include "core/serial/JwtPayload.h"
#include "engine/base/Error.h"
#include "engine/replication/RemoteCall.h"
#include "net/session/AccountConnectedMessageServerSystem.h"

namespace battle {

using Started = meta::AccountStartedSessionApi::Request;
using Connected = meta::AccountConnectedToSessionApi::Request;
using Finished = meta::AccountFinishedSessionApi::Request;
using CheckCanceled = meta::CheckAccountCanceledSessionApi::Request;
using SessionOver = meta::SessionFinishedApi::Request;

// Somebody with a client, who keeps what he is told.
struct Player final : core::GenericOperationHandler<GoInBattleResponse>,
                      core::GenericOperationHandler<BattleFinishedMessage> {
  // The channel keeps this object as its handler, so a Player must stay at one address. Replies
  // arrive only when the channel is updated, which Run does.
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
  // Only names an account. The server compares it with the one which the connection proved by
  // SayWhoItIs, so this alone gets nobody in.
  void AskToGoIn(const core::UniqueId& accountId) {
    GoInBattleRequest request;
    request.AccountId = accountId;
    channel.Processor().Send(request, nullptr);
  }

  engine::SimulationBench::Client& client;
  net::OperationChannel channel;
  std::vector<int32_t> playerIds;
  std::vector<BattleFinishedMessage> messages;
};

// Breaks down at the end of a raid, as often as the test says.
struct FragileItemsConditionManager final : IItemsConditionManager {
  int failures = 0;
  void DecreaseCondition(const core::UniqueId&, items::ConditionDecreaseType, float) override {}
  void DecreaseCondition(const core::UniqueId&, float) override {}
  void IncreaseCondition(const core::UniqueId&, float) override {}
  void ApplyFinalConditionForEquipment(items::Equipment&) override {
    // The count goes down with each throw and stops at 0: with failures = 1 the first call throws
    // and later ones pass.
    if (failures > 0 && failures--) throw engine::Error("broken");
  }
};

// A raid as the battle server runs it, but for its game mode: the test says when it is over.
class RunningRaidTest : public RaidTest {
 protected:
  explicit RunningRaidTest(const engine::BenchSettings& settings = {}) : RaidTest(settings) {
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
    // These instances come from the raid, so whatever the world gets injected works on the raid's
    // own session and not on the session of RaidTest.
    builder.Instance(raid->BattleSession());
    builder.Instance(channel->Processor());
    AddRaidItemServices(builder);
    raidScope = builder.Build();
    net::InjectInWorld(*raidScope, World());
    // Both managers are inherited from RaidTest and are made anew for the raid's session. The
    // notification manager goes first, as the quest manager is given a reference to it, and the
    // experience manager in turn needs the quest manager.
    notificationManager.emplace(channel->Processor(), raid->BattleSession());
    questManager.reset();
    questManager.emplace(channel->Processor(), raid->BattleSession(), events, *notificationManager, *scripting,
                         *repositories->GetRepository<items::IItemTemplatesRepository>());
    experience.emplace(raid->BattleSession(), events, *questManager,
                       *repositories->GetRepository<meta::ILevelProgressSettingsDataRepository>(),
                       *repositories->GetRepository<meta::ISkillDataRepository>(),
                       *repositories->GetRepository<items::IItemTemplatesRepository>());
    const RaidServices services{.Session = *raid,
                                .OperationProcessor = channel->Processor(),
                                .EventManager = events,
                                .GameMode = gameMode,
                                .ExperienceManager = *experience,
                                .QuestManager = *questManager,
                                .NotificationManager = *notificationManager,
                                .ItemsConditionManager = itemsCondition,
                                .VerifiesTokens = false};
    system = &World().Add(std::make_unique<ServerBattleStateSystem>(services));
    results = &World().Add(std::make_unique<PlayerResultsSystem>(services));
    World().Initialization().Append(*system);
    World().Initialization().Append(*results);
    // The handler reads the system member when a token arrives, so it must be removed before that
    // pointer is cleared.
    World().Find<net::AccountConnectedMessageServerSystem>()->SetHandleConnectionAction(
        [this](const std::string& token, engine::Entity connection) {
          return system->HandleAccountConnected(token, connection);
        });
  }
  // The world belongs to the base class and outlives the members below. Its systems have to go
  // here, while raid, experience and itemsCondition still exist. A test that has ended them itself
  // left system null, and nothing is done twice.
  ~RunningRaidTest() override {
    if (system) EndWorldSystems();
  }

  // Stops new connections first, then destroys the systems in the reverse order of their making,
  // and takes the raid out of the world last. The raid itself stays, so a test can go on answering
  // its requests.
  void EndWorldSystems() {
    World().Find<net::AccountConnectedMessageServerSystem>()->SetHandleConnectionAction({});
    World().Destroy(*std::exchange(results, nullptr));
    World().Destroy(*std::exchange(system, nullptr));
    raid->LeaveWorld();
  }
  // One step is 1/60 s, so the default is a second. The players' channels come last and read what
  // the frame has brought to their clients.
  void Run(int count = 60) {
    for (int i = 0; i < count; ++i) {
      channel->Update();
      bench->Frame();
      frames.Step();
      events.ProcessEvents(1 / 60.0f);
      for (const auto& player : players) player->channel.Update();
    }
  }
  // The list holds pointers, so the returned reference stays valid when more players are added.
  Player& AddPlayer() { return *players.emplace_back(std::make_unique<Player>(bench->AddClient())); }
  void SayWhoItIs(const Player& player, const core::UniqueId& accountId) {
    const std::string token = core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE", accountId, serializer);
    engine::Call(player.client.GetWorld(), net::AccountConnectedMessage::Create(token), engine::ToServer());
  }
  // Brings a new player into the raid. His character is there afterwards.
  Player& Join() {
    const core::UniqueId accountId = core::UniqueId::New();
    Player& player = AddPlayer();
    SayWhoItIs(player, accountId);
    Run(10);
    metaServices.Answer<Started>(MakeAccount(accountId));
    player.AskToGoIn(accountId);
    Run();
    metaServices.Answer<Connected>({});
    engine::Call(player.client.GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
    Run(20);
    // ASSERT_TRUE can't be used in a function that returns a value, so a failed join is noted and
    // the test goes on. The log tells the reason.
    EXPECT_TRUE(CharacterOf(player)) << log.Text();
    return player;
  }
  // Goes by the first reply the player got. Before any reply there is no id to ask for, and the
  // entity is empty.
  engine::Entity CharacterOf(const Player& player) {
    return player.playerIds.empty() ? engine::Entity() : raid->BattleSession().GetPlayerEntity(player.playerIds[0]);
  }
  void AnswerFinished() {
    // The raised level is a mark which tests can find again in the player's second message.
    meta::AccountFinishedSessionApi::Response response;
    response.UpdateExperienceResult.emplace().IsLevelIncreased = true;
    metaServices.Answer<Finished>(response);
  }

  FragileItemsConditionManager itemsCondition;
  std::unique_ptr<RaidSession> raid;
  std::unique_ptr<engine::Scope> raidScope;
  std::optional<ServerExperienceManager> experience;
  ServerBattleStateSystem* system = nullptr;
  PlayerResultsSystem* results = nullptr;
  std::vector<std::unique_ptr<Player>> players;
};

}  // namespace battle
