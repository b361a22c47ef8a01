/*
 * Tests the scripts of a battle session in two ways. The first tests start scripts through the
 * manager, publish events, step frames and then count log lines or read what the Witness recorded,
 * so the order of these steps matters. The later tests skip the manager: they build single nodes
 * or parameters over a hand-made blackboard, set up players, timer, phase or physics in the
 * session, and compare the results.
 */
#include "battle/raid/scripting/QuestNodes.h"
#include "battle/raid/scripting/SessionNodes.h"
#include "battle/raid/scripting/WorldNodes.h"
#include "battle/rules/modes/BattleSessionTimer.h"
#include "battle/rules/scripting/ScriptingUtils.h"
#include "battle/rules/session/SessionEvents.h"
#include "battletest/SessionScripting.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "meta/quests/objectives/RaidObjectives.h"
#include "meta/session/SessionEvents.h"
#include "net/time/GameTime.h"

namespace battle {

using meta::ReadyForBattleEventArgs;

TEST_F(SessionScriptingTest, ScriptsWaitForTheCharacter) {
  const UniqueId quest = Id(900);
  EXPECT_EQ(Manager().GetQuestBlackboard(quest), nullptr);
  Manager().RunScriptForQuest({.ScriptId = Id(201)}, quest, Id(901), 7, 2);
  // The blackboard is filled at the start, before any frame: Id(30) holds the quest and Id(20) the
  // player, so the script's nodes can rely on both.
  EXPECT_EQ(Manager().GetQuestBlackboard(quest)->Get<core::UniqueIdProperty>(Id(30))->Value, quest);
  EXPECT_EQ(Manager().GetQuestBlackboard(quest)->Get<core::IntegerProperty>(Id(20))->Value, 7);
  Frame();
  EXPECT_EQ(Logged("finished"), 0);
  events.Publish(CharacterSpawnedEventArgs(8));
  Frame();
  EXPECT_EQ(Logged("finished"), 0);
  events.Publish(CharacterSpawnedEventArgs(7));
  Frame();
  // A script that fails has finished successfully, too.
  const std::string name = "(scriptName=Fails [player:7;quest:" + Id(901).ToString() + ";index:2])";
  EXPECT_EQ(Logged("Script finished successfully " + name), 1);
  Frame();
  EXPECT_EQ(Logged("finished"), 1);
}

TEST_F(SessionScriptingTest, MapScriptsRunOnceOrForEachPlayer) {
  session.AddPlayer(7);
  session.AddPlayer(8, 5);
  session.map.Scripts = {{.Script = Id(203)},
                         {.ActivateForEachPlayer = true, .Script = Id(203)},
                         {.Script = Id(203), .Requirement = std::make_shared<LevelFilter>(5)},
                         {.Script = Id(404)}};
  const auto started = [&](const char* of) {
    return Logged(std::string("added successfully (scriptName=Stays ") + of);
  };
  // Player 7 reports twice, yet gets scripts only once. Entry 0 runs for the first player alone,
  // entry 1 for 7 and 8, and entry 2 only for player 8, who has the level 5 its filter asks for: 1
  // + 2 + 1 = 4 starts.
  for (const int32_t player : {7, 7, 8}) {
    events.Publish(ReadyForBattleEventArgs(player));
    Frame();
  }
  EXPECT_EQ(started("[mapScript:0; player:7]"), 1);
  EXPECT_EQ(started("[mapScript:1; player:7]"), 1);
  EXPECT_EQ(started("[mapScript:1; player:8]"), 1);
  EXPECT_EQ(started("[mapScript:2; player:8]"), 1);
  EXPECT_EQ(started(""), 4);
  // A failed start doesn't count as done: the entry is tried again at each of the three events,
  // even the second one of player 7.
  EXPECT_EQ(Failed("Can't run map script"), 3);  // the last script of the map is unknown

  events.Publish(ReadyForBattleEventArgs(9));
  Frame();
  EXPECT_EQ(Failed("No account for player (playerId=9)"), 1);
}

TEST_F(SessionScriptingTest, SettingsChangeTheVariablesOfAScript) {
  const auto set = [](int id) {
    return std::make_shared<core::BlackboardPropertySettings>(Id(id), std::make_shared<core::BooleanProperty>(true));
  };
  const std::shared_ptr<const core::IBlackboardPropertySettings> settings[] = {set(404), set(405)};
  events.Publish(CharacterSpawnedEventArgs(7));
  Manager().RunMapScriptForPlayer(0, Id(202), 7, true, settings);
  EXPECT_EQ(Failed("Can't configure blackboard property (Property=" + Id(404).ToString()), 1);
  // The settings after the first wrong setting aren't tried.
  EXPECT_EQ(Failed("Can't configure blackboard property"), 1);
  // The one wrong property is reported twice, by itself and as a failed setup of the whole script.
  EXPECT_EQ(Failed("Can't initialize script properties"), 1);
  // The script runs without the settings, and ends with an error of its own.
  Frame();
  EXPECT_EQ(Failed("Script finished incorrectly (scriptName=Errs [mapScript:0; player:7];state=Error)"), 1);
}

TEST_F(SessionScriptingTest, ABrokenScriptEndsAlone) {
  events.Publish(CharacterSpawnedEventArgs(7));
  Frame();
  // The throwing script 205 is started first, so an exception that escaped its update would keep
  // 201 from running. The second frame shows that it isn't updated again: both errors stay at one.
  for (const int script : {205, 201}) Manager().RunMapScriptForPlayer(0, Id(script), 7, false, {});
  Frame();
  Frame();
  EXPECT_EQ(Failed("Script failed (scriptName=Throws"), 1);
  EXPECT_EQ(Failed("Script finished incorrectly (scriptName=Throws"), 1);
  EXPECT_EQ(Logged("Script finished successfully (scriptName=Fails"), 1);
}

TEST_F(SessionScriptingTest, AScriptThatCantBeginShutsDown) {
  Witness::log.clear();
  // An error at the start goes on to the caller, unlike one thrown during a frame. The script must
  // still be shut down, but without a stop, as it has never run.
  EXPECT_THROW(Manager().RunMapScriptForPlayer(0, Id(206), 7, false, {}), engine::Error);
  EXPECT_EQ(Witness::log, "shutdown ");
}

TEST_F(SessionScriptingTest, ReferencedBlackboardsAreSharedOrNot) {
  core::Blackboard first, second;
  // Id(5) is a shared blackboard, Id(6) is made anew for each user, Id(2) may not be referenced
  // and Id(404) doesn't exist.
  const core::BlackboardReferenceData references[] = {{Id(5)}, {Id(6)}, {Id(2)}, {Id(404)}};
  for (core::Blackboard* blackboard : {&first, &second})
    Blackboards().LinkReferencedBlackboards(*blackboard, references);
  EXPECT_EQ(first.Get(Id(50)), second.Get(Id(50)));
  EXPECT_NE(first.Get(Id(60)), second.Get(Id(60)));
  EXPECT_EQ(first.TryGet(Id(20)), nullptr);
  // A wrong reference doesn't end the linking: 404 comes after 2 and is still reported. Each error
  // counts 2 because two blackboards are linked.
  EXPECT_EQ(Failed("Blackboard is not able to be referenced (blackboardId=" + Id(2).ToString() + ";mode=0)"), 2);
  EXPECT_EQ(Failed("Can't find blackboard data!"), 2);

  // Moves the startup time off zero, so that the property below can't match by holding a plain 0.
  Frame();
  const auto script = Blackboards().CreateBlackboard(Id(4));
  EXPECT_EQ(script->Get<core::FloatProperty>(Id(10))->Value, Context().GetTimeSinceStartup());
  EXPECT_GT(Context().GetTimeSinceStartup(), 0);
}

TEST_F(SessionScriptingTest, ScriptsEndWithTheScope) {
  Witness::log.clear();
  events.Publish(CharacterSpawnedEventArgs(7));
  Frame();
  for (const int32_t playerId : {7, 8}) Manager().RunMapScriptForPlayer(playerId, Id(204), playerId, false, {});
  Frame();
  EXPECT_EQ(Witness::log, "tick ");
  scope.reset();
  EXPECT_EQ(Witness::log, "tick stop shutdown stop shutdown ");  // player 8's script ends, too, though it has never run
  // With the scope gone, an event must find no listener that belonged to it. Nothing is compared
  // here: the two calls have to run through.
  events.Publish(ReadyForBattleEventArgs(7));
  events.ProcessEvents(0);
}

TEST_F(SessionScriptingTest, ParametersSelectPlayers) {
  using Type = core::PlayerSelectionType;
  // Players 1 and 2 are human, 3 and 4 are bots, and 2 is dead.
  for (const int32_t id : {1, 2, 3, 4}) session.battle->SetPlayerIsBot(id, id > 2);
  session.battle->SetPlayerIsDead(2, true);
  core::Blackboard blackboard;
  blackboard.Add(Id(1), std::make_shared<core::IntegerProperty>(2));
  const core::IntegerProperty second(2);

  // The two functions don't follow one rule. Collecting leaves out the dead player 2 unless
  // SpecificPlayer names him; the compatibility check accepts him under Anyone and accepts nobody
  // under SpecificPlayer. One can't stand in for the other.
  struct Case {
    Type type;
    std::vector<int32_t> collected;
    std::vector<int32_t> compatible;
  };
  for (const Case& c :
       {Case{Type::Nobody, {}, {}}, Case{Type::SpecificPlayer, {2}, {}}, Case{Type::AnyHumanPlayer, {1}, {1}},
        Case{Type::AnyAiPlayer, {3, 4}, {3, 4}}, Case{Type::Anyone, {1, 3, 4}, {1, 2, 3, 4}}}) {
    const core::PlayerPropertyParam param{{c.type, Id(1)}};
    std::vector<int32_t> collected, compatible;
    ScriptingUtils::CollectAllCompatiblePlayer(param, blackboard, session.battle.get(), collected);
    session.battle->TraversePlayerIds([&](int32_t id) {
      if (ScriptingUtils::IsPlayerCompatible(param, session.battle.get(), &second, id)) compatible.push_back(id);
    });
    EXPECT_EQ(collected, c.collected) << static_cast<int>(c.type);
    EXPECT_EQ(compatible, c.compatible) << static_cast<int>(c.type);
  }
}

TEST_F(SessionScriptingTest, NodesFindEntitiesAndTheGround) {
  engine::World& world = session.battle->EntityManager();
  const engine::CollisionFilter floor{.belongsTo = 0x1, .collidesWith = 0x80};
  // The box is centred at -1 and 2 high, so its top, the ground, lies at 0.
  world.Create(engine::InPhysics{}, engine::Collider::Box({{0, -1, 0}, {50, 2, 50}}, floor));
  const engine::Entity stone = world.Create(engine::Position{{3, 50, 4}});
  world.Update(0.1);

  auto blackboard = std::make_shared<core::Blackboard>();
  const auto point = std::make_shared<core::Vector3Property>();
  // Index and version together name the stone, so a destroyed entity is noticed even if its index
  // is used again.
  const auto entity = std::make_shared<core::EntityProperty>(
      core::EntityData{static_cast<int32_t>(stone.index), static_cast<int32_t>(stone.version)});
  blackboard->Add(Id(1), point);
  blackboard->Add(Id(2), entity);
  // Each node gets a fresh tree over the same blackboard, so the point that one run writes is the
  // input of the next.
  const auto run = [&](std::unique_ptr<core::AbstractNode> node) {
    core::BehaviorTree tree(std::move(node), "");
    tree.InitializeFrom(Context(), blackboard);
    return tree.Update();
  };
  EXPECT_EQ(run(GetPointFromEntityNode::Make({Id(1), Id(2)})), NodeState::Success);
  EXPECT_EQ(point->Value, (core::Vector3Data{3, 50, 4}));
  EXPECT_EQ(run(GetPointOnGroundNode::Make({Id(1), Id(1)})), NodeState::Success);
  EXPECT_NEAR(point->Value.Y, 0, 1e-3f);
  // The ground was found from a height of 50 but not from 150, so the search has a limited reach.
  // The node reads and writes the same property here, and a failure must leave it as it was.
  point->Value.Y = 150;
  EXPECT_EQ(run(GetPointOnGroundNode::Make({Id(1), Id(1)})), NodeState::Failure);
  EXPECT_EQ(point->Value.Y, 150);
  world.Destroy(stone);
  EXPECT_EQ(run(GetPointFromEntityNode::Make({Id(1), Id(2)})), NodeState::Error);
}

TEST_F(SessionScriptingTest, NodesAskHowTheRaidIsGoing) {
  engine::World& world = session.battle->EntityManager();
  const auto run = [&](std::unique_ptr<core::AbstractNode> node) {
    core::BehaviorTree tree(std::move(node), "");
    tree.InitializeFrom(Context(), std::make_shared<core::Blackboard>());
    return tree.Update();
  };
  const auto isTimeLeft = [&](bool usePercentage, float threshold) {
    CheckBattleSessionTimeLeftNodeData data{.UsePercentage = usePercentage};
    (usePercentage ? data.TimePercentLeftParam : data.TimeLeftParam)._data.PropertyValue =
        std::make_shared<core::FloatProperty>(threshold);
    return run(CheckBattleSessionTimeLeftNode::Make(std::move(data)));
  };
  EXPECT_EQ(isTimeLeft(false, 60), NodeState::Error);
  // The limit itself still passes: 60 seconds left succeed for 60 and fail for 59. As a share this
  // is 60 / 600 = 0.1, so percentages are given from 0 to 1, not to 100.
  world.SetSingle(BattleSessionTimer{.Duration = 600, .TimeLeft = 60});
  EXPECT_EQ(isTimeLeft(false, 60), NodeState::Success);
  EXPECT_EQ(isTimeLeft(false, 59), NodeState::Failure);
  EXPECT_EQ(isTimeLeft(true, 0.1f), NodeState::Success);
  EXPECT_EQ(isTimeLeft(true, 0.09f), NodeState::Failure);
  session.phase = GameModePhase::Countdown;
  EXPECT_EQ(isTimeLeft(false, 60), NodeState::Failure) << "the raid's time hasn't begun";

  session.phase = GameModePhase::ExtraTime;
  // Only the current phase counts: MainTime fails although the raid has gone on to ExtraTime.
  EXPECT_EQ(run(std::make_unique<CheckGameModePhaseStartedNode>(GameModePhase::MainTime)), NodeState::Failure);
  EXPECT_EQ(run(std::make_unique<CheckGameModePhaseStartedNode>(GameModePhase::ExtraTime)), NodeState::Success);
}

TEST_F(SessionScriptingTest, NodesCountPlayers) {
  // Knows the alert state of bot 3 only; the others, humans included, have none.
  struct Bots final : IAIAgentsManager {
    void RecordPerformanceValues(core::PerformanceCounter&, float) override {}
    std::optional<AiAlertStateId> TryGetAlertState(int32_t playerId) const override {
      return playerId == 3 ? std::optional(AiAlertStateId::Fight) : std::nullopt;
    }
  } bots;
  Context().RegisterInstance<IAIAgentsManager>(&bots);
  for (const int32_t id : {1, 2, 3, 4}) session.battle->SetPlayerIsBot(id, id > 2);
  session.battle->SetPlayerIsDead(2, true);
  session.battle->FindPlayer(4)->Tags = {7, 8};
  // Empty settings count all four players, the dead one included. One common tag is enough, as
  // player 4 has 8 but not 9. The alert state is asked of bots only: both humans count for Fight
  // although they have no state.
  const struct {
    CheckPlayersCountNodeData data;
    int32_t count;
  } cases[] = {
      {{}, 4},
      {{.PlayerType = PlayerType::Human, .PlayerState = PlayerState::Alive}, 1},
      {{.PlayerState = PlayerState::Dead}, 1},
      {{.PlayerTags = {8, 9}}, 1},
      {{.PlayerType = PlayerType::Bot, .CheckAlertState = true, .AlertState = AiAlertStateId::Fight}, 1},
      {{.PlayerType = PlayerType::Human, .CheckAlertState = true, .AlertState = AiAlertStateId::Fight}, 2},
      {{.PlayerTags = {9}}, 0},
  };
  for (const auto& c : cases)
    for (const int32_t count : {c.count, c.count + 1}) {
      // Every case is tried with its exact count and with one more, which must fail; a count below
      // the number found isn't tried. The pointer difference prints the index of the failing case.
      CheckPlayersCountNodeData data = c.data;
      data.Count = count;
      core::BehaviorTree tree(CheckPlayersCountNode::Make(data), "");
      tree.InitializeFrom(Context(), std::make_shared<core::Blackboard>());
      EXPECT_EQ(tree.Update(), count == c.count ? NodeState::Success : NodeState::Failure) << &c - cases;
    }
}

TEST_F(SessionScriptingTest, NodesCheckPlayersInALocation) {
  using enum meta::LocationInteractionType;
  CheckPlayerLocationStateNodeData data{.PlayerParam = {{core::PlayerSelectionType::AnyHumanPlayer}},
                                        .State = PlayerLocationState::Inside};
  data.LocationParam._data.PropertyValue = std::make_shared<core::LocationIdProperty>(5);
  core::Blackboard blackboard;
  const auto node = CheckPlayerLocationStateNode::Make(data);
  // The node runs without a tree, so the test initialises and shuts it down itself. It has to be
  // initialised before the events, since it learns from them who has entered.
  node->InitializeFrom(Context(), blackboard);
  session.battle->SetPlayerIsBot(2, true);
  session.battle->SetPlayerIsBot(1, false);
  const auto after = [&](int32_t playerId, int32_t locationId, meta::LocationInteractionType type) {
    events.Publish(meta::LocationInteractionEventArgs(playerId, locationId, type));
    Frame();
    return node->Update();
  };
  EXPECT_EQ(after(2, 5, Enter), NodeState::Failure) << "player 2 is a bot";
  EXPECT_EQ(after(1, 6, Enter), NodeState::Failure);
  EXPECT_EQ(after(1, 5, Enter), NodeState::Success);
  EXPECT_EQ(after(1, 6, Leave), NodeState::Success);
  EXPECT_EQ(after(1, 5, Leave), NodeState::Failure);
  after(1, 5, Enter);
  // No Leave event comes for the removed player, so the node must also notice who is still in the
  // raid.
  session.battle->RemovePlayer(1);
  EXPECT_EQ(node->Update(), NodeState::Failure) << "the player has left the raid";
  node->Shutdown();
}

TEST_F(SessionScriptingTest, NodesWatchTheObjectivesOfTheirQuest) {
  const auto objective = std::make_shared<meta::EnterSessionObjective>();
  const auto data = std::make_shared<meta::QuestData>();
  data->Stages.resize(1);
  std::vector<std::unique_ptr<meta::AbstractQuestStage>> stages;
  stages.push_back(std::make_unique<meta::QuestStage>(Id(900), Id(901), 0, data->Stages[0], meta::QuestModifiers(),
                                                      std::vector<std::shared_ptr<meta::QuestObjective>>{objective}));
  quests->SetPlayerQuests(1, {.ActiveQuests = {std::make_shared<meta::Quest>(Id(900), data, std::move(stages))}});

  core::Blackboard blackboard;
  const auto questId = std::make_shared<core::UniqueIdProperty>(Id(901));
  blackboard.Add(Id(1), std::make_shared<core::IntegerProperty>(0));
  const auto node = CheckQuestObjectiveCompleteNode::Make({Id(1), Id(1)});
  node->InitializeFrom(Context(), blackboard);
  EXPECT_EQ(node->Update(), NodeState::Error) << "the script doesn't belong to a quest";
  // Id(30) is where the manager puts the quest of a script; without it the node reports an error.
  // The node is initialised again once the property is there.
  blackboard.Add(Id(30), questId);
  node->InitializeFrom(Context(), blackboard);
  EXPECT_EQ(node->Update(), NodeState::Error) << "the player doesn't have the quest";
  // The id is read again after an error, so the corrected one is found without a new
  // initialisation.
  questId->Value = Id(900);
  EXPECT_EQ(node->Update(), NodeState::Failure);
  objective->SetProgressManually(1);
  // The id is wrong again, yet the node succeeds: once found, the quest is kept and its id no
  // longer read.
  questId->Value = Id(901);
  EXPECT_EQ(node->Update(), NodeState::Success);
}

}  // namespace battle
