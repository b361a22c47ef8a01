/*
 * Sets up a server session with its scripting services and no clients, from small design data
 * texts. DesignText expands the short ids, Load turns the texts into repositories, and TestSession
 * builds a world and a battle session from them while it also acts as the game mode.
 * SessionScriptingTest joins these with the scripting services in one scope and adds the
 * notification and quest managers. Tests then call Frame to move time on, and read the captured
 * log or the words that Witness nodes leave behind.
 */
#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "battle/raid/Register.h"
#include "battle/raid/scripting/ScriptingServices.h"
#include "battle/raid/scripting/SessionBlackboardManager.h"
#include "battle/raid/scripting/SessionServerScriptingContext.h"
#include "battle/raid/scripting/SessionServerScriptingManager.h"
#include "battle/rules/modes/GameModeAccessPoint.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "core/Register.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "core/scripting/ScriptNode.h"
#include "core/serial/Serializer.h"
#include "core/wire/IOperationSender.h"
#include "core/wire/ITransport.h"
#include "core/wire/OperationProcessor.h"
#include "engine/entity/Worlds.h"
#include "engine/files/Files.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "items/account/AccountComponent.h"
#include "meta/Register.h"
#include "meta/account/AccountDto.h"
#include "meta/maps/MapSettingsData.h"
#include "meta/quests/Quest.h"

// A session without players, its scripts, and what they need.
namespace battle {

using core::NodeState;
using core::UniqueId;
using engine::LogLevel;

// Ids are short in these texts: "#12" stands for a whole one.
inline UniqueId Id(int number) {
  // Pads the number with zeros to the twelve digits of the last group: 12 becomes ten zeros and
  // "12". An int has at most ten digits, so the padding can't run out, but the number must not be
  // negative, since its minus sign would get into the id.
  std::string digits = std::to_string(number);
  return *UniqueId::Parse("00000000-0000-0000-0000-" + std::string(12 - digits.size(), '0') + digits);
}
// Expects digits and a closing quote after each '#'. For "#12" the text between '#' and the quote
// is 12, and the id's full text takes the place of "#12" while the quotes stay.
inline std::string DesignText(std::string text) {
  // The position is not moved after a replacement: an id's text holds no '#', so the next search
  // passes over it.
  for (size_t at = 0; (at = text.find('#', at)) != std::string::npos;) {
    const size_t end = text.find('"', at);
    text.replace(at, end - at, Id(std::stoi(text.substr(at + 1, end - at - 1))).ToString());
  }
  return engine::WithTypeIds(text);
}

// 1 to 4 are the blackboards of the session, players, quests and scripts; 5 is shared, 6 internal.
inline constexpr const char* kBlackboards = R"([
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
// The ids here must match the other texts: #1 to #4 name blackboards of kBlackboards, #10 to #12
// are properties of #1, while #20, #30 and #40 belong to #2, #3 and #4. The account item #100 is
// defined in kTemplates.
inline constexpr const char* kConstants = R"({
  "ItemSettings": {"AccountItemTemplateId": "#100"},
  "BlackboardSettings": {
    "PredefinedBlackboardIds": {"SessionBlackboardId": "#1", "PlayerBlackboardId": "#2", "QuestBlackboardId": "#3",
                                "ScriptBlackboardId": "#4"},
    "RuntimePropertyIds": {"TimeSinceStartup": "#10", "DemonstrationModeEnabled": "#11",
                           "PerformanceTestModeEnabled": "#12", "OwnerPlayerId": "#20", "QuestId": "#30",
                           "PersonalPlayerScript": "#40"}}})";
// The account component is what LevelFilter looks for in an item.
inline constexpr const char* kTemplates = R"([{"$type": "@Item", "_id": "#100", "_components": [
  {"$type": "@BaseComponent"}, {"$type": "@AccountComponent"}]}])";
// Script #205 declares its property #70 itself, whereas #206 refers to #20, the integer in the
// players' blackboard. Scripts #204 and #206 use Witness, so that type has to be registered before
// this text is loaded.
inline constexpr const char* kScripts = R"([
  {"$type": "@BehaviorTreeScriptData", "Id": "#201", "Name": "Fails",
   "RootNode": {"$type": "@DummyNode", "_data": {"Result": -1}}},
  {"$type": "@BehaviorTreeScriptData", "Id": "#202", "Name": "Errs", "RootNode": {"$type": "@WaitNode"}},
  {"$type": "@BehaviorTreeScriptData", "Id": "#203", "Name": "Stays", "RootNode": {"$type": "@DummyNode"}},
  {"$type": "@BehaviorTreeScriptData", "Id": "#204", "Name": "Witness", "RootNode": {"$type": "@Witness"}},
  {"$type": "@BehaviorTreeScriptData", "Id": "#205", "Name": "Throws",
   "Properties": [{"$type": "@BlackboardPropertyData", "Id": "#70", "Value": {"$type": "@ExitZoneIdProperty"}}],
   "RootNode": {"$type": "@SetBlackboardValueNode", "_data": {
      "PropertyId": "#70", "Property": {"$type": "@ExitZoneIdProperty"}, "Operation": 1}}},
  {"$type": "@BehaviorTreeScriptData", "Id": "#206", "Name": "Misreads",
   "RootNode": {"$type": "@Sequencer", "_children": [{"$type": "@Witness"}, {"$type": "@WaitNode", "_data": {
      "PropertyId": "#20", "ValueFromBlackboardProperty": true}}]}}])";

// Makes a repository from a text in the form of design data. A text that can't be loaded fails the
// test, but the repository is returned all the same.
template <class Repository>
std::unique_ptr<Repository> Load(const std::string& text) {
  // There is one resolver for each repository type, and it lives until the program ends, so it
  // outlives the test that asked for the repository.
  static const core::TypeResolver types;
  auto repository = std::make_unique<Repository>();
  repository->InitializeFrom(core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
  EXPECT_TRUE(repository->Load(text));
  return repository;
}

// The four texts that a test session is built from. By default they are the small ones above; a
// test can replace one of them or take the program's own with OfProgram.
struct DesignTexts {
  std::string blackboards = DesignText(kBlackboards), constants = DesignText(kConstants),
              templates = DesignText(kTemplates), scripts = DesignText(kScripts);

  static DesignTexts OfProgram() {
    const auto read = [](const char* name) {
      return engine::ReadText(engine::PackagedFolder(), std::string("Repositories/") + name).value();
    };
    // The values go to the members in the order of their declaration. All four are strings, so the
    // compiler would not notice a swap. The files do not go through DesignText, as they hold whole
    // ids.
    return {read("blackboard_properties.json"), read("gameplay_constants.json"), read("item_templates.json"),
            read("game_behavior_scripts.json")};
  }
};

// Accepts accounts from a level on.
class LevelFilter final : public items::IItemsFilter {
 public:
  explicit LevelFilter(int32_t level) : _level(level) {}
  // Answers with the interface's type, since this class describes no type of its own.
  const engine::TypeInfo& GetType() const override { return IItemsFilter::StaticType(); }
  bool IsCompatible(const items::Item& item) const override {
    const auto* account = item.GetComponent<items::AccountComponent>();
    // The level itself is enough: a filter for 5 accepts an account of level 5 and refuses one of
    // level 4. An item without an account component is refused.
    return account && account->AccountLevel >= _level;
  }
  bool IsCompatible(std::span<items::Item* const> list, items::FilterPolicy) const override {
    // One fitting item is enough, whatever the policy says, and an empty list is refused.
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
  // TryGet gives null if the scope has no session, and OnInitialize then reports failure. That is
  // how a test sees whether nodes really get their services.
  void InjectFrom(engine::Scope& scope) override { _session = scope.TryGet<BattleSession>(); }

 protected:
  bool OnInitialize() override { return _session; }
  NodeState OnUpdate() override {
    log += "tick ";
    // A witness never finishes by itself, so it goes on until something else ends it. After two
    // updates the log has "tick tick ".
    return NodeState::Running;
  }
  void OnStop() override { log += "stop "; }
  void OnShutdown() override { log += "shutdown "; }

 private:
  BattleSession* _session = nullptr;
};
inline void Witness::Describe(engine::TypeBuilder<Witness>& t) {
  DescribeNode(t);
}

// Holds a world, its battle session and the data they need, and is the game mode of that world.
// The battle session is built last and destroyed first, because it uses the world, the templates
// and the sender.
class TestSession final : public IServerGameMode {
 public:
  explicit TestSession(const DesignTexts& texts, core::EventManager& events)
      : constants(Load<items::GameplayConstantsDataRepository>(texts.constants)),
        _world(engine::Worlds::Create("Session", engine::WorldKind::Server, Systems())),
        _templates(Load<items::ItemTemplatesRepository>(texts.templates)),
        battle(std::make_unique<BattleSession>(true, _world, *_templates, _sender, events)) {
    battle->InitializeFrom(_repositories, constants->GetData(), _sceneObjects, nullptr);
    // The world keeps a pointer to this object, so the object must not be moved or copied while
    // the world exists.
    _world.SetSingle(GameModeAccessPoint{this});
  }
  ~TestSession() override {
    // The session works on the world, so it has to go before the world is disposed of. The world
    // needs this explicit call, as the class has just a reference to it.
    battle.reset();
    _world.Dispose();
  }

  // Puts the data straight into the session, with no client and no connection. Just the level is
  // set in the account; the rest keeps its defaults.
  void AddPlayer(int32_t playerId, int32_t level = 1) {
    meta::AccountDto account;
    account.ExperienceDto.Level = level;
    battle->SetNewPlayerData(playerId, account, {});
  }

  const items::IItemTemplatesRepository& Templates() const { return *_templates; }
  const meta::MapSettingsData* MapSettings() const override { return &map; }
  GameMode GameModeType() const override { return GameMode::Raid; }
  // The type needs its namespace here, because inside the class the plain name means this method.
  battle::GameModePhase GameModePhase() const override { return phase; }

  // Tests may change the map and the phase at any time: the methods above read them at each call.
  meta::MapSettingsData map;
  battle::GameModePhase phase = battle::GameModePhase::None;
  const std::unique_ptr<items::GameplayConstantsDataRepository> constants;

 private:
  // Has only the item templates: scripts ask for no other repository.
  struct Repositories final : core::ILoadableRepositoryManager {
    explicit Repositories(items::ItemTemplatesRepository& templates) : templates(templates) {}
    engine::Task<> LoadRepositories(bool) override { co_return; }
    std::optional<core::Progress> GetProgress() const override { return {}; }
    void* Find(const std::type_info&, void* (*cast)(core::ILoadableRepository&)) const override {
      // For any other type the cast gives null, which tells the caller that there is no such
      // repository.
      return cast(templates);
    }

    items::ItemTemplatesRepository& templates;
  };

  static const engine::SystemRegistry& Systems() {
    // Built on the first call and then shared by all test sessions. It has the physics systems
    // alone, so no battle system runs in these worlds.
    static const engine::SystemRegistry systems = [] {
      engine::SystemRegistry r;
      engine::RegisterPhysicsSystems(r);
      return r;
    }();
    return systems;
  }

  engine::World& _world;
  const std::unique_ptr<items::ItemTemplatesRepository> _templates;
  core::NullOperationSender _sender;
  // Initialized from the templates, so it must stay below them.
  Repositories _repositories{*_templates};
  NullSceneObjectManager _sceneObjects;

 public:
  // Declared after the private members on purpose: the constructor passes it the sender, which has
  // to exist by then.
  std::unique_ptr<BattleSession> battle;
};

// The fixture has this as a base class, because bases are built before members: the types are then
// known when the fixture's first repositories are loaded.
struct Types {
  Types() {
    core::RegisterTypes(engine::TypeRegistry::Shared());
    items::RegisterTypes(engine::TypeRegistry::Shared());
    meta::RegisterTypes(engine::TypeRegistry::Shared());
    RegisterTypes(engine::TypeRegistry::Shared());
    // Witness belongs to these tests, so none of the modules above registers it.
    engine::TypeRegistry::Shared().Add<Witness>();
    battle::RegisterConfigVars(configVars);
    configVars.ResetAllToDefault();
  }
  core::ConfigVarManager configVars;
};

// Counts messages instead of sending them.
struct NoTransport final : core::ITransport {
  int sentCount = 0;
  void Send(std::span<const uint8_t>, const core::ConnectionIdPtr&) override { ++sentCount; }
  // Nothing ever arrives, so the processor has no incoming messages to handle.
  bool Receive(std::vector<uint8_t>&, core::ConnectionIdPtr&) override { return false; }
};

class SessionScriptingTest : public testing::Test, private Types {
 protected:
  // The members already hold the data and the session when the body starts. The body builds the
  // scope from them, and then what needs services of the scope.
  explicit SessionScriptingTest(const DesignTexts& texts = {})
      : _blackboardData(Load<core::BlackboardDataRepository>(texts.blackboards)),
        _scriptData(Load<core::GameBehaviorScriptDataRepository>(texts.scripts)),
        session(texts, events) {
    engine::ScopeBuilder builder;
    builder.Instance(*session.battle);
    builder.Instance(events);
    builder.Instance(*session.constants).As<items::IGameplayConstantsDataRepository>();
    builder.Instance(*_blackboardData).As<core::IBlackboardDataRepository>();
    builder.Instance(*_scriptData).As<core::IGameBehaviorScriptDataRepository>();
    // Comes after the instances that the scripting services are made from, and before Build, which
    // closes the list.
    AddServerScripting(builder);
    scope = builder.Build();
    // The notification manager is not in the scope, so scripts can reach it just through the
    // context. The context comes out of the scope, so this has to follow Build.
    Context().RegisterInstance(&notifications);
    // Needs the scripting manager of the scope, which is why it is an optional and not built with
    // the other members.
    quests.emplace(processor, *session.battle, events, notifications, Manager(), session.Templates());
  }

  // What a frame of the server's loop does.
  void Frame() {
    // Events are handled with no time passed, and then the waiting tasks get their step, so a task
    // can see in the same frame what an event has changed.
    events.ProcessEvents(0);
    _frames.Step();
  }
  // Counts the captured info messages with this text; Failed does the same for errors.
  int Logged(const std::string& text) const { return _log.Count(LogLevel::Info, text); }
  int Failed(const std::string& text) const { return _log.Count(LogLevel::Error, text); }
  SessionServerScriptingManager& Manager() { return scope->Get<SessionServerScriptingManager>(); }
  SessionServerScriptingContext& Context() { return scope->Get<SessionServerScriptingContext>(); }
  SessionBlackboardManager& Blackboards() { return scope->Get<SessionBlackboardManager>(); }

 private:
  engine::LogCapture _log;
  engine::TestFrames _frames;
  const std::unique_ptr<core::BlackboardDataRepository> _blackboardData;
  const std::unique_ptr<core::GameBehaviorScriptDataRepository> _scriptData;

 protected:
  // Has to stand above the session, which gets a reference to it in its constructor.
  core::EventManager events;
  TestSession session;
  std::unique_ptr<engine::Scope> scope;
  NoTransport transport;
  const core::MessagePackSerializer serializer;
  // Takes the counting transport, so what the notification and quest managers send shows up in
  // sentCount.
  core::OperationProcessor processor{transport, serializer};
  ServerSessionNotificationManager notifications{processor, *session.battle};
  std::optional<ServerSessionQuestManager> quests;
};

}  // namespace battle
