/*
 * Runs a whole raid on the server of the fixture, with players that join through clients of the
 * bench. The constructor creates the raid, puts its session in place of the base fixture's one,
 * and adds the two systems that drive the battle state and the results. Run then moves server,
 * clients and events forward frame by frame, while tests answer for the meta services. Join shows
 * the full path of a player, from the token to a character on both sides, and EndWorldSystems
 * takes the raid out of the world again.
 */
#include "battletest/RunningRaid.h"

#include <string>
#include <utility>

#include "battle/raid/PlayerResultsSystem.h"
#include "battle/raid/RaidSession.h"
#include "battle/raid/ServerBattleStateSystem.h"
#include "battle/raid/experience/ServerExperienceManager.h"
#include "battle/rules/items/ItemServices.h"
#include "battle/rules/modes/GameModeAccessPoint.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/IScriptingManager.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "battletest/ProgramRepositories.h"
#include "core/serial/JwtPayload.h"
#include "engine/base/Error.h"
#include "engine/replication/RemoteCall.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/TestFrames.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/experience/LevelProgressSettingsData.h"
#include "meta/skills/SkillData.h"
#include "net/rpc/OperationChannel.h"
#include "net/session/AccountConnectedMessageServerSystem.h"
#include "net/world/InjectionExtensions.h"

namespace battle {

// Listens on the client's channel and stores what arrives in its player: ids from the answers to
// AskToGoIn, and the messages about finished battles. Handlers run when Run updates the channel.
struct Player::Link final : core::GenericOperationHandler<GoInBattleResponse>,
                            core::GenericOperationHandler<BattleFinishedMessage> {
  Link(Player& player, engine::World& world) : player(player), channel(world) {
    // The player is still under construction here and its lists do not exist yet, so this
    // constructor may keep the reference but must not use the lists.
    channel.Processor().RegisterOperationHandler<GoInBattleResponse>(*this);
    channel.Processor().RegisterOperationHandler<BattleFinishedMessage>(*this);
  }
  void HandleOperation(const GoInBattleResponse& response, const core::ConnectionIdPtr&) override {
    player.playerIds.push_back(response.PlayerId);
  }
  void HandleOperation(const BattleFinishedMessage& message, const core::ConnectionIdPtr&) override {
    player.messages.push_back(message);
  }

  Player& player;
  net::OperationChannel channel;
};

// The link has to be the first member, since channel refers into it. As the link also refers back
// to the player, a player must stay at its address, which is why the fixture keeps players behind
// unique pointers.
Player::Player(engine::SimulationBench::Client& client)
    : _link(std::make_unique<Link>(*this, client.GetWorld())), client(client), channel(_link->channel) {}
Player::~Player() = default;

void Player::AskToGoIn(const core::UniqueId& accountId) {
  GoInBattleRequest request;
  request.AccountId = accountId;
  channel.Processor().Send(request, nullptr);
}

void FragileItemsConditionManager::ApplyFinalConditionForEquipment(items::Equipment&) {
  // With failures at 2, the first two calls throw and leave 1 and then 0, and the third passes.
  // The first test keeps the counter from going below zero.
  if (failures > 0 && failures--) throw engine::Error("broken");
}

RunningRaidTest::RunningRaidTest() : RunningRaidTest(engine::BenchSettings()) {}

// The base class has already built a session and managers of its own. From here on the raid's
// session replaces that one for the scope, the managers and the systems.
RunningRaidTest::RunningRaidTest(const engine::BenchSettings& settings) : RaidTest(settings) {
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
  // A child of the base scope: it adds the raid's session, the sender and the item services, and
  // leaves the rest to its parent. The world is then injected a second time, with this scope.
  engine::ScopeBuilder builder(scope.get());
  builder.Instance(raid->BattleSession());
  builder.Instance(channel->Processor());
  AddRaidItemServices(builder);
  raidScope = builder.Build();
  net::InjectInWorld(*raidScope, World());
  // Has to come before the experience manager and the services below, which take the notification
  // and quest managers that are rebuilt here.
  Serve(raid->BattleSession());
  experience = std::make_unique<ServerExperienceManager>(
      raid->BattleSession(), events, *questManager,
      *repositories->GetRepository<meta::ILevelProgressSettingsDataRepository>(),
      *repositories->GetRepository<meta::ISkillDataRepository>(),
      *repositories->GetRepository<items::IItemTemplatesRepository>());
  // Tokens are not verified, because SayWhoItIs makes them itself without a key.
  const RaidServices services{.Session = *raid,
                              .OperationProcessor = channel->Processor(),
                              .EventManager = events,
                              .GameMode = gameMode,
                              .ExperienceManager = *experience,
                              .QuestManager = *questManager,
                              .NotificationManager = *notificationManager,
                              .ItemsConditionManager = itemsCondition,
                              .VerifiesTokens = false};
  // The world owns both systems; the fixture keeps plain pointers, which EndWorldSystems sets to
  // null.
  system = &World().Add(std::make_unique<ServerBattleStateSystem>(services));
  results = &World().Add(std::make_unique<PlayerResultsSystem>(services));
  World().Initialization().Append(*system);
  World().Initialization().Append(*results);
  // The handler reads the system pointer at the time of the call, so it must be removed before
  // that pointer becomes null.
  World().Find<net::AccountConnectedMessageServerSystem>()->SetHandleConnectionAction(
      [this](const std::string& token, engine::Entity connection) {
        return system->HandleAccountConnected(token, connection);
      });
}

RunningRaidTest::~RunningRaidTest() {
  // A null pointer means that the test has already ended the systems itself. Otherwise they must
  // go now, while the raid, the experience manager and the base class's services that they refer
  // to still exist.
  if (system) EndWorldSystems();
}

// Undoes the end of the constructor in reverse: first no new connection can reach the system, then
// the results and the battle state system are destroyed, and the raid leaves the world last. It
// may run once only, as it dereferences both pointers.
void RunningRaidTest::EndWorldSystems() {
  World().Find<net::AccountConnectedMessageServerSystem>()->SetHandleConnectionAction({});
  World().Destroy(*std::exchange(results, nullptr));
  World().Destroy(*std::exchange(system, nullptr));
  raid->LeaveWorld();
}

// Each round is one frame of 1/60 second for the events, so the default of 60 rounds gives them
// one second.
void RunningRaidTest::Run(int count) {
  for (int i = 0; i < count; ++i) {
    channel->Update();
    bench->Frame();
    frames.Step();
    events.ProcessEvents(1 / 60.0f);
    // Clients' channels come after the bench's frame, so what it delivered to them is handled in
    // the same round.
    for (const auto& player : players) player->channel.Update();
  }
}

Player& RunningRaidTest::AddPlayer() {
  // The player lives on the heap, so this reference stays valid when the list grows.
  return *players.emplace_back(std::make_unique<Player>(bench->AddClient()));
}

void RunningRaidTest::SayWhoItIs(const Player& player, const core::UniqueId& accountId) {
  const std::string token = core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE", accountId, serializer);
  engine::Call(player.client.GetWorld(), net::AccountConnectedMessage::Create(token), engine::ToServer());
}

// Plays both sides of the talk: the client asks, and the test answers for the meta services. Each
// answer has to wait until its request is the next one there.
Player& RunningRaidTest::Join() {
  const core::UniqueId accountId = core::UniqueId::New();
  Player& player = AddPlayer();
  SayWhoItIs(player, accountId);
  const auto runUntil = [this](auto isDone) {  // with a bad connection that takes longer
    // The condition is tested before each frame, so nothing runs if it already holds. After 200
    // frames the wait ends without an error, and a later check has to notice.
    for (int i = 0; i < 200 && !isDone(); ++i) Run(1);
  };
  Run(10);
  runUntil([&] { return metaServices.IsNext<Started>(); });
  metaServices.Answer<Started>(MakeAccount(accountId));
  player.AskToGoIn(accountId);
  Run();
  runUntil([&] { return metaServices.IsNext<Connected>(); });
  metaServices.Answer<Connected>({});
  engine::Call(player.client.GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
  Run(20);
  // The server's character alone is not enough: the client must have its copy too, so that tests
  // can use both at once.
  runUntil([&] { return CharacterOf(player) && player.client.CopyOf(CharacterOf(player)); });
  EXPECT_TRUE(CharacterOf(player)) << log.Text();
  return player;
}

engine::Entity RunningRaidTest::CharacterOf(const Player& player) {
  // Before the server's response there is no id, and the result is an empty entity. If a player
  // has several ids, the first one counts.
  return player.playerIds.empty() ? engine::Entity() : raid->BattleSession().GetPlayerEntity(player.playerIds[0]);
}

void RunningRaidTest::AnswerFinished() {
  meta::AccountFinishedSessionApi::Response response;
  // Emplace creates the optional result, so the raid sees a player whose level went up.
  response.UpdateExperienceResult.emplace().IsLevelIncreased = true;
  metaServices.Answer<Finished>(response);
}

}  // namespace battle
