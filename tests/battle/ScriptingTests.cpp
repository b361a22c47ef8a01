/*
 * Runs server-side scripts against a hand-made battle session and checks their effects through
 * captured log lines, blackboard values and a record of calls. Constant design texts are expanded
 * to full ids and loaded into repositories; the fixture puts these, the session and an event
 * manager into a scope that provides the scripting services. A test starts scripts directly or
 * publishes events, then calls Frame() to deliver the events and step the scripts. Types have to
 * be registered before the texts are loaded, and the scope has to go before the objects it was
 * built from.
 */
#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "battle/Register.h"
#include "battle/modes/GameModeAccessPoint.h"
#include "battle/modes/MapSettingsData.h"
#include "battle/scripting/ScriptingServices.h"
#include "battle/scripting/ScriptingUtils.h"
#include "battle/scripting/SessionBlackboardManager.h"
#include "battle/scripting/SessionServerScriptingContext.h"
#include "battle/scripting/SessionServerScriptingManager.h"
#include "battle/scripting/WorldNodes.h"
#include "battle/session/BattleSession.h"
#include "battle/session/ServerSessionQuestManager.h"
#include "battle/session/SessionEvents.h"
#include "core/Register.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/scripting/GeneralNodes.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/DesignText.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "items/account/AccountComponent.h"
#include "items/model/MetaItemsManager.h"

namespace battle {

using core::NodeState;
using core::UniqueId;
using engine::LogLevel;

namespace {

// Ids are short in these texts: "#12" stands for a whole one.
UniqueId Id(int number) {
  // Pads the number with zeros to the twelve digits of the last group, so Id(12) ends in
  // 000000000012. A negative number would put its minus sign among the digits.
  std::string digits = std::to_string(number);
  return *UniqueId::Parse("00000000-0000-0000-0000-" + std::string(12 - digits.size(), '0') + digits);
}
std::string DesignText(std::string text) {
  // Each pass swaps one "#12" for the full id and leaves the quotes in place. The search resumes
  // at the same position, which is fine because a full id holds no '#'. A '#' without a number
  // makes std::stoi throw.
  for (size_t at = 0; (at = text.find('#', at)) != std::string::npos;) {
    const size_t end = text.find('"', at);
    text.replace(at, end - at, Id(std::stoi(text.substr(at + 1, end - at - 1))).ToString());
  }
  return engine::WithTypeIds(text);
}

// 1 to 4 are the blackboards of the session, players, quests and scripts; 5 is shared, 6 internal.
constexpr const char* kBlackboards = R"([
  {"$type": "@BlackboardData", "Id": "#1", "Properties": [
    {"$type": "@BlackboardPropertyData", "Id": "#10", "Value": {"$type": "@FloatProperty"}},
    {"$type": "@BlackboardPropertyData", "Id": "#11", "Value": {"$type": "@BooleanProperty"}},
    {"$type": "@BlackboardPropertyData", "Id": "#12", "Value": {"$type": "@BooleanProperty"}}]},
  {"$type": "@BlackboardData", "Id": "#2", "Properties": [
    {"$type": "@BlackboardPropertyData", "Id": "#20", "Value": {"$type": "@IntegerProperty"}}]},
  {"$type": "@BlackboardData", "Id": "#3", "Properties": [
    {"$type": "@BlackboardPropertyData", "Id": "#30", "Value": {"$type": "@UniqueIdProperty"}}]},
  {"$type": "@BlackboardData", "Id": "#4", "Properties": [
    {"$type": "@BlackboardPropertyData", "Id": "#40", "Value": {"$type": "@BooleanProperty"}}]},
  {"$type": "@BlackboardData", "Id": "#5", "Mode": 1, "Properties": [
    {"$type": "@BlackboardPropertyData", "Id": "#50", "Value": {"$type": "@IntegerProperty"}}]},
  {"$type": "@BlackboardData", "Id": "#6", "Mode": 2, "Properties": [
    {"$type": "@BlackboardPropertyData", "Id": "#60", "Value": {"$type": "@IntegerProperty"}}]}])";
// These ids have to agree with kBlackboards: TimeSinceStartup is #10, a float in the session's
// blackboard #1, and OwnerPlayerId is #20, an integer in the players' #2. AccountItemTemplateId
// must name an entry of kTemplates.
constexpr const char* kConstants = R"({
  "ItemSettings": {"AccountItemTemplateId": "#100"},
  "BlackboardSettings": {
    "PredefinedBlackboardIds": {"SessionBlackboardId": "#1", "PlayerBlackboardId": "#2", "QuestBlackboardId": "#3",
                                "ScriptBlackboardId": "#4"},
    "RuntimePropertyIds": {"TimeSinceStartup": "#10", "DemonstrationModeEnabled": "#11",
                           "PerformanceTestModeEnabled": "#12", "OwnerPlayerId": "#20", "QuestId": "#30",
                           "PersonalPlayerScript": "#40"}}})";
constexpr const char* kTemplates = R"([{"$type": "@Item", "_id": "#100", "_components": [
  {"$type": "@BaseComponent"}, {"$type": "@AccountComponent"}]}])";
// #201 fails at its first update, #202 ends in an error, #203 serves to count starts, and #204
// records the calls it gets. Id 404, which the tests ask for, must stay absent.
constexpr const char* kScripts = R"([
  {"$type": "@BehaviorTreeScriptData", "Id": "#201", "Name": "Fails",
   "RootNode": {"$type": "@DummyNode", "_data": {"Result": -1}}},
  {"$type": "@BehaviorTreeScriptData", "Id": "#202", "Name": "Errs", "RootNode": {"$type": "@WaitNode"}},
  {"$type": "@BehaviorTreeScriptData", "Id": "#203", "Name": "Stays", "RootNode": {"$type": "@DummyNode"}},
  {"$type": "@BehaviorTreeScriptData", "Id": "#204", "Name": "Witness", "RootNode": {"$type": "@Witness"}}])";

// The resolver is created on the first call and kept until the program ends, so it outlives the
// repositories. A text that doesn't load is recorded as a test failure, but the test goes on with
// the repository.
template <class Repository>
std::unique_ptr<Repository> Load(const char* text) {
  static const core::TypeResolver types;
  auto repository = std::make_unique<Repository>();
  repository->InitializeFrom(core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
  EXPECT_TRUE(repository->Load(DesignText(text)));
  return repository;
}

// Accepts accounts from a level on.
class LevelFilter final : public items::IItemsFilter {
 public:
  explicit LevelFilter(int32_t level) : _level(level) {}
  const engine::TypeInfo& GetType() const override { return IItemsFilter::StaticType(); }
  bool IsCompatible(const items::Item& item) const override {
    const auto* account = item.GetComponent<items::AccountComponent>();
    return account && account->AccountLevel >= _level;
  }
  // One fitting item is enough, so an empty list is refused. The policy has no influence.
  bool IsCompatible(std::span<items::Item* const> list, items::FilterPolicy) const override {
    return std::ranges::any_of(list, [&](const items::Item* item) { return IsCompatible(*item); });
  }

 private:
  int32_t _level;
};

// Gets a service of the scope, and tells what is done to it.
class Witness final : public core::ScriptNode<Witness>, public engine::IInjectable {
 public:
  ENGINE_TYPE(Witness)
  static inline std::string log;
  void InjectFrom(engine::Scope& scope) override { _session = scope.TryGet<BattleSession>(); }

 protected:
  // Fails unless the scope held a BattleSession, so a "tick" in the log also shows that
  // InjectFrom() came first.
  bool OnInitialize() override { return _session; }
  // Stays Running for good, so the script ends only when something outside stops it. The log is
  // shared by all witnesses and outlives a test, so clear it before use.
  NodeState OnUpdate() override {
    log += "tick ";
    return NodeState::Running;
  }
  void OnStop() override { log += "stop "; }
  void OnShutdown() override { log += "shutdown "; }

 private:
  BattleSession* _session = nullptr;
};
void Witness::Describe(engine::TypeBuilder<Witness>& t) {
  DescribeNode(t);
}

// One object takes three roles: the scope hands it out as the BattleSession, the scripting context
// gets it as the quest manager, and the world's GameModeAccessPoint points to it as the game mode.
// It must keep its address while the world exists.
class TestSession final : public BattleSession, public ServerSessionQuestManager, public IServerGameMode {
 public:
  struct Player final : ISessionAccount {
    int32_t level = 1;
    bool isBot = false;
    bool isDead = false;
    items::AccountCounters counters;

    int32_t AccountLevel() const override { return level; }
    const items::AccountCounters& Counters() const override { return counters; }
    const items::IEquipment* Equipment() const override { return nullptr; }
  };
  std::map<int32_t, Player> players;
  MapSettingsData map;

  TestSession() : _world(engine::Worlds::Create("Session", engine::WorldKind::Server, Systems())) {
    _world.SetSingle(GameModeAccessPoint{this});
  }
  ~TestSession() override { _world.Dispose(); }

  bool IsPlayerIsDead(int32_t playerId) const override { return players.at(playerId).isDead; }
  bool IsBotPlayer(int32_t playerId) const override { return players.at(playerId).isBot; }
  // The map yields ids in ascending order, which the expected lists of ParametersSelectPlayers
  // count on.
  void TraversePlayerIds(engine::FunctionRef<void(int32_t)> visitor) const override {
    for (const auto& [id, player] : players) visitor(id);
  }
  // Null stands for an unknown player; the event for player 9 in the map script test takes this
  // path.
  const ISessionAccount* GetPlayerAccount(int32_t playerId) const override {
    const auto player = players.find(playerId);
    return player == players.end() ? nullptr : &player->second;
  }
  engine::World& EntityManager() const override { return _world; }
  items::IItemsManager& ItemsManager() const override { return _items; }
  const items::GameplayConstantsData& GameplayConstants() const override { return constants->GetData(); }

  std::vector<UniqueId> GetPlayerActiveQuests(int32_t) const override { return {}; }
  std::vector<UniqueId> GetPlayerCompletedQuestDataIds(int32_t) const override { return {}; }
  std::vector<UniqueId> GetPlayerReadyToGiveRewardQuestDataIds(int32_t) const override { return {}; }

  const MapSettingsData* MapSettings() const override { return &map; }

  const std::unique_ptr<items::GameplayConstantsDataRepository> constants =
      Load<items::GameplayConstantsDataRepository>(kConstants);

 private:
  static const engine::SystemRegistry& Systems() {
    static const engine::SystemRegistry systems = [] {
      engine::SystemRegistry r;
      engine::RegisterPhysicsSystems(r);
      return r;
    }();
    return systems;
  }

  engine::World& _world;
  // _items is built from *_templates, so the templates must stay declared before it; they are then
  // also destroyed after it.
  const std::unique_ptr<items::ItemTemplatesRepository> _templates = Load<items::ItemTemplatesRepository>(kTemplates);
  mutable items::MetaItemsManager _items{*_templates};
};

// A base class rather than a member, so that it is constructed before the members of
// SessionScriptingTest, whose initializers load texts that name these types. Each test registers
// again on the same shared registry, so repetition has to be harmless.
struct Types {
  Types() {
    core::RegisterTypes(engine::TypeRegistry::Shared());
    items::RegisterTypes(engine::TypeRegistry::Shared());
    RegisterTypes(engine::TypeRegistry::Shared());
    engine::TypeRegistry::Shared().Add<Witness>();
    battle::RegisterConfigVars(configVars);
    configVars.ResetAllToDefault();
  }
  core::ConfigVarManager configVars;
};

class SessionScriptingTest : public testing::Test, private Types {
 protected:
  SessionScriptingTest() {
    engine::ScopeBuilder builder;
    builder.Instance(session).As<BattleSession>();
    builder.Instance(events);
    builder.Instance(*session.constants).As<items::IGameplayConstantsDataRepository>();
    builder.Instance(*_blackboardData).As<core::IBlackboardDataRepository>();
    builder.Instance(*_scriptData).As<core::IGameBehaviorScriptDataRepository>();
    AddServerScripting(builder);
    scope = builder.Build();
    // The manager comes from the finished scope, so this must follow Build().
    Manager().AddInstanceIntoContext<ServerSessionQuestManager>(&session);
  }

  // What a frame of the server's loop does.
  void Frame() {
    // Delivering events first lets a script that they release run in the step right after, so one
    // Frame() is enough from a spawn to the script's end.
    events.ProcessEvents(0);
    _frames.Step();
  }
  // Counts cover the whole test, so an unchanged number after another Frame() means that nothing
  // of the kind was logged again.
  int Logged(const std::string& text) const { return _log.Count(LogLevel::Info, text); }
  int Failed(const std::string& text) const { return _log.Count(LogLevel::Error, text); }
  SessionServerScriptingManager& Manager() { return scope->Get<SessionServerScriptingManager>(); }
  SessionServerScriptingContext& Context() { return scope->Get<SessionServerScriptingContext>(); }
  SessionBlackboardManager& Blackboards() { return scope->Get<SessionBlackboardManager>(); }

 private:
  engine::LogCapture _log;
  engine::TestFrames _frames;
  const std::unique_ptr<core::BlackboardDataRepository> _blackboardData =
      Load<core::BlackboardDataRepository>(kBlackboards);
  const std::unique_ptr<core::GameBehaviorScriptDataRepository> _scriptData =
      Load<core::GameBehaviorScriptDataRepository>(kScripts);

 protected:
  TestSession session;
  core::EventManager events;
  // Declared last and so destroyed first: the services in it were given the session, the events
  // and the repositories above.
  std::unique_ptr<engine::Scope> scope;
};

}  // namespace

// The quest's blackboard exists as soon as RunScriptForQuest() returns, but the script itself
// waits until the character of player 7 has spawned; the spawn of player 8 releases nothing.
TEST_F(SessionScriptingTest, ScriptsWaitForTheCharacter) {
  const UniqueId quest = Id(900);
  EXPECT_EQ(Manager().GetQuestBlackboard(quest), nullptr);
  Manager().RunScriptForQuest({.ScriptId = Id(201)}, quest, Id(901), 7, 2);
  EXPECT_EQ(Manager().GetQuestBlackboard(quest)->Get<core::UniqueIdProperty>(Id(30))->Value, quest);
  // Property 20 is declared in the players' blackboard #2, yet it is found through the quest's, so
  // the lookup reaches beyond the quest's own data.
  EXPECT_EQ(Manager().GetQuestBlackboard(quest)->Get<core::IntegerProperty>(Id(20))->Value, 7);
  Frame();
  EXPECT_EQ(Logged("finished"), 0);
  events.Publish(CharacterSpawnedEventArgs(8));
  Frame();
  EXPECT_EQ(Logged("finished"), 0);
  events.Publish(CharacterSpawnedEventArgs(7));
  Frame();
  // A failure, too, is a script's regular end.
  const std::string name = "(scriptName=Fails [player:7;quest:" + Id(901).ToString() + ";index:2])";
  EXPECT_EQ(Logged("Script finished successfully " + name), 1);
  Frame();
  EXPECT_EQ(Logged("finished"), 1);
}

TEST_F(SessionScriptingTest, MapScriptsRunOnceOrForEachPlayer) {
  session.players[7].level = 1;
  session.players[8].level = 5;
  session.map.Scripts = {{.Script = Id(203)},
                         {.ActivateForEachPlayer = true, .Script = Id(203)},
                         {.Script = Id(203), .Requirement = std::make_shared<LevelFilter>(5)},
                         {.Script = Id(404)}};
  const auto started = [&](const char* of) {
    return Logged(std::string("added successfully (scriptName=Stays ") + of);
  };
  // In the first round script 0 runs, script 1 runs for player 7, script 2 refuses level 1 and id
  // 404 fails. The second round adds just another failure. In the third, script 0 has had its run,
  // script 1 runs for player 8, and level 5 satisfies script 2. That makes 4 starts and 3
  // failures, as a script that failed is tried again.
  for (const int32_t player : {7, 7, 8}) {
    events.Publish(ReadyForBattleEventArgs(player));
    Frame();
  }
  EXPECT_EQ(started("[mapScript:0; player:7]"), 1);
  EXPECT_EQ(started("[mapScript:1; player:7]"), 1);
  EXPECT_EQ(started("[mapScript:1; player:8]"), 1);
  EXPECT_EQ(started("[mapScript:2; player:8]"), 1);
  EXPECT_EQ(started(""), 4);
  EXPECT_EQ(Failed("Can't run map script"), 3);  // nobody knows the last one

  events.Publish(ReadyForBattleEventArgs(9));
  Frame();
  EXPECT_EQ(Failed("No account for player (playerId=9)"), 1);
}

TEST_F(SessionScriptingTest, SettingsChangeTheVariablesOfAScript) {
  const auto set = [](int id) {
    return std::make_shared<core::BlackboardPropertySettings>(Id(id), std::make_shared<core::BooleanProperty>(true));
  };
  // Neither id exists in the script's blackboard. Configuration stops at the first failure, so 404
  // is reported and 405 is not.
  const std::shared_ptr<const core::IBlackboardPropertySettings> settings[] = {set(404), set(405)};
  events.Publish(CharacterSpawnedEventArgs(7));
  Manager().RunMapScriptForPlayer(0, Id(202), 7, true, settings);
  EXPECT_EQ(Failed("Can't configure blackboard property (Property=" + Id(404).ToString()), 1);
  EXPECT_EQ(Failed("Can't configure blackboard property"), 1);  // the rest isn't tried
  EXPECT_EQ(Failed("Can't initialize script properties"), 1);
  // It runs all the same; this one has an error of its own.
  Frame();
  EXPECT_EQ(Failed("Script finished incorrectly (scriptName=Errs [mapScript:0; player:7];state=Error)"), 1);
}

TEST_F(SessionScriptingTest, ReferencedBlackboardsAreSharedOrNot) {
  core::Blackboard first, second;
  // Blackboard #5 has mode 1, so both sides get the same property object; #6 has mode 2 and gives
  // each its own. #2 states no mode, counts as 0 and is refused, and 404 has no data. Both errors
  // appear twice, once for each blackboard, so the first doesn't end the linking.
  const core::BlackboardReferenceData references[] = {{Id(5)}, {Id(6)}, {Id(2)}, {Id(404)}};
  for (core::Blackboard* blackboard : {&first, &second})
    Blackboards().LinkReferencedBlackboards(*blackboard, references);
  EXPECT_EQ(first.Get(Id(50)), second.Get(Id(50)));
  EXPECT_NE(first.Get(Id(60)), second.Get(Id(60)));
  EXPECT_EQ(first.TryGet(Id(20)), nullptr);
  EXPECT_EQ(Failed("Blackboard is not able to be referenced (blackboardId=" + Id(2).ToString() + ";mode=0)"), 2);
  EXPECT_EQ(Failed("Can't find blackboard data!"), 2);

  Frame();
  // Property 10 comes from the session's blackboard #1 although #4 is created here. The frame
  // before makes the time greater than zero, so the equality isn't one of two untouched defaults.
  const auto script = Blackboards().CreateBlackboard(Id(4));
  EXPECT_EQ(script->Get<core::FloatProperty>(Id(10))->Value, Context().GetTimeSinceStartup());
  EXPECT_GT(Context().GetTimeSinceStartup(), 0);
}

TEST_F(SessionScriptingTest, ScriptsEndWithTheScope) {
  Witness::log.clear();
  // Player 7 has spawned before the scripts are added and player 8 never does, so one of the two
  // witnesses ticks and the other keeps waiting.
  events.Publish(CharacterSpawnedEventArgs(7));
  Frame();
  for (const int32_t playerId : {7, 8}) Manager().RunMapScriptForPlayer(playerId, Id(204), playerId, false, {});
  Frame();
  EXPECT_EQ(Witness::log, "tick ");
  scope.reset();
  EXPECT_EQ(Witness::log, "tick stop shutdown stop shutdown ");  // also the one that has never run
  // The event manager outlives the scope. Delivering an event now would reach destroyed listeners
  // if the services hadn't unsubscribed.
  events.Publish(ReadyForBattleEventArgs(7));
  events.ProcessEvents(0);
}

TEST_F(SessionScriptingTest, ParametersSelectPlayers) {
  using Type = core::PlayerSelectionType;
  for (const int32_t id : {1, 2, 3, 4}) session.players[id].isBot = id > 2;
  session.players[2].isDead = true;
  core::Blackboard blackboard;
  blackboard.Add(Id(1), std::make_shared<core::IntegerProperty>(2));
  const core::IntegerProperty second(2);

  struct Case {
    Type type;
    std::vector<int32_t> collected;
    std::vector<int32_t> compatible;
  };
  // Collecting leaves out the dead player 2 for Anyone but returns it for SpecificPlayer, who is
  // read from property Id(1). Asking about one player at a time differs: Anyone accepts all four,
  // and SpecificPlayer accepts nobody, not even player 2.
  for (const Case& c :
       {Case{Type::Nobody, {}, {}}, Case{Type::SpecificPlayer, {2}, {}}, Case{Type::AnyHumanPlayer, {1}, {1}},
        Case{Type::AnyAiPlayer, {3, 4}, {3, 4}}, Case{Type::Anyone, {1, 3, 4}, {1, 2, 3, 4}}}) {
    const core::PlayerPropertyParam param{{c.type, Id(1)}};
    std::vector<int32_t> collected, compatible;
    ScriptingUtils::CollectAllCompatiblePlayer(param, blackboard, &session, collected);
    session.TraversePlayerIds([&](int32_t id) {
      if (ScriptingUtils::IsPlayerCompatible(param, &session, &second, id)) compatible.push_back(id);
    });
    EXPECT_EQ(collected, c.collected) << static_cast<int>(c.type);
    EXPECT_EQ(compatible, c.compatible) << static_cast<int>(c.type);
  }
}

TEST_F(SessionScriptingTest, NodesFindEntitiesAndTheGround) {
  engine::World& world = session.EntityManager();
  const engine::CollisionFilter floor{.belongsTo = 0x1, .collidesWith = 0x80};
  // The box is centred at y = -1 and 2 high, so its top lies at -1 + 2/2 = 0, the height expected
  // below. The stone has no collider and can't be taken for ground.
  world.Create(engine::InPhysics{}, engine::Collider::Box({{0, -1, 0}, {50, 2, 50}}, floor));
  const engine::Entity stone = world.Create(engine::Position{{3, 50, 4}});
  world.Update(0.1);

  auto blackboard = std::make_shared<core::Blackboard>();
  const auto point = std::make_shared<core::Vector3Property>();
  // The property stores index and version, not the entity itself, so after Destroy() it no longer
  // names a living entity and the node ends in Error.
  const auto entity = std::make_shared<core::EntityProperty>(
      core::EntityData{static_cast<int32_t>(stone.index), static_cast<int32_t>(stone.version)});
  blackboard->Add(Id(1), point);
  blackboard->Add(Id(2), entity);
  // Wraps one node in a fresh tree and updates it once. The blackboard is the same in each run, so
  // the point written by one node is the input of the next.
  const auto run = [&](std::unique_ptr<core::AbstractNode> node) {
    core::BehaviorTree tree(std::move(node), "");
    tree.InitializeFrom(Context(), blackboard);
    return tree.Update();
  };
  EXPECT_EQ(run(GetPointFromEntityNode::Make({Id(1), Id(2)})), NodeState::Success);
  EXPECT_EQ(point->Value, (core::Vector3Data{3, 50, 4}));
  EXPECT_EQ(run(GetPointOnGroundNode::Make({Id(1), Id(1)})), NodeState::Success);
  EXPECT_NEAR(point->Value.Y, 0, 1e-3f);
  // From y = 50 the ground is found, from 150 it isn't. The node then fails and leaves its target
  // as it was.
  point->Value.Y = 150;
  EXPECT_EQ(run(GetPointOnGroundNode::Make({Id(1), Id(1)})), NodeState::Failure);
  EXPECT_EQ(point->Value.Y, 150);
  world.Destroy(stone);
  EXPECT_EQ(run(GetPointFromEntityNode::Make({Id(1), Id(2)})), NodeState::Error);
}

}  // namespace battle
