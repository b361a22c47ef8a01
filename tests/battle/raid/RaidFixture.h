/*
 * Builds the server side of a raid, on which the test classes are based. ProgramRepositories reads
 * the packaged design data, TestMetaServices keeps requests until a test answers them, and
 * RaidTest joins both with a simulation bench, a session, the managers for accounts, quests and
 * connections, and a scope that is injected into the server world. A player comes in through
 * Allow, which plays the exchange with the meta services, and then TryConnect. The parts are built
 * in the order in which they need each other, so a new one has to go after those that it uses.
 */
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "battle/raid/Register.h"
#include "battle/raid/loot/ItemSpawnPointData.h"
#include "battle/rules/accounts/SessionAccountEquipmentRepository.h"
#include "battle/rules/accounts/SessionAccountMetaManager.h"
#include "battle/rules/accounts/SessionAccountRepositories.h"
#include "battle/rules/character/CharacterAnimationSettingsData.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/items/DroppedItemSystems.h"
#include "battle/rules/items/SessionItemsConditionManager.h"
#include "battle/rules/modes/GameModeAccessPoint.h"
#include "battle/rules/scripting/IScriptingManager.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "battle/rules/session/SessionConnectionManager.h"
#include "battle/rules/statistics/IServerExperienceManager.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/InteractionData.h"
#include "core/Register.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/files/Files.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/Net.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/simtest/SimulationBench.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "items/attributes/AttributeData.h"
#include "items/attributes/AttributeModificationsData.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "items/spawn/RandomByCriteriaSettings.h"
#include "items/weapons/WeaponAnimationSettingsData.h"
#include "meta/Register.h"
#include "meta/account/AccountCountersResetNotification.h"
#include "meta/api/IAuthServiceSender.h"
#include "meta/crafting/CraftBench.h"
#include "meta/experience/LevelProgressSettingsData.h"
#include "meta/maps/MapSettingsData.h"
#include "meta/shops/ShopTemplateData.h"
#include "meta/skills/SkillData.h"
#include "net/Register.h"
#include "net/rpc/OperationChannel.h"
#include "net/world/InjectionExtensions.h"

// For tests of raids: a battle server whose players come over real connections, without scenes.
namespace battle {

// The program's own design data, as far as sessions ask for it.
class ProgramRepositories final : public core::ILoadableRepositoryManager {
 public:
  // The loading is done here, so lookups work as soon as the object exists. The types that the
  // data names have to be registered before that. A repository without a line here won't be found,
  // so a test that needs another kind has to add it.
  ProgramRepositories() {
    Add<items::ItemTemplatesRepository>();
    Add<items::EquipmentSettingsRepository>();
    Add<items::GameplayConstantsDataRepository>();
    Add<items::StartEquipmentDataRepository>();
    Add<meta::ShopTemplateDataRepository>();
    Add<meta::MapSettingsDataRepository>();
    Add<items::AttributeDataRepository>();
    Add<items::AttributeModificationsDataRepository>();
    Add<meta::SkillDataRepository>();
    Add<meta::LevelProgressSettingsDataRepository>();
    Add<meta::QuestDataRepository>();
    Add<InteractionDataRepository>();
    Add<items::WeaponAnimationSettingsDataRepository>();
    Add<items::ItemPresetDataRepository>();
    Add<items::RandomByCriteriaSettingsDataRepository>();
    Add<ItemSpawnPointDataRepository>();
    Add<ItemSpawnPointGroupDataRepository>();
    Add<DroppedItemSpawnPointDataRepository>();
    Add<DroppedItemSpawnPointGroupDataRepository>();
    Add<CharacterAnimationSettingsDataRepository>();
  }
  // There is nothing left to load after the constructor.
  engine::Task<> LoadRepositories(bool) override { co_return; }
  std::optional<core::Progress> GetProgress() const override { return {}; }

 protected:
  // The type information is ignored, since the cast itself tells whether a repository fits. The
  // first fit in the order of adding is returned, and null if there is none.
  void* Find(const std::type_info&, void* (*cast)(core::ILoadableRepository&)) const override {
    for (const auto& repository : _repositories)
      if (void* found = cast(*repository)) return found;
    return nullptr;
  }

 private:
  template <class Repository>
  void Add() {
    auto repository = std::make_unique<Repository>();
    // Has to come before Load, which needs the serializer to turn the text into objects.
    repository->InitializeFrom(
        core::JsonAbstractionSerializer(_types, core::JsonAbstractionSerializer::Form::DesignData));
    const std::string file = "Repositories/" + std::string(repository->FilePath());
    // A failed load is noted and the constructor goes on, so the repository is added all the same.
    // Later failures in a test may then stem from this one.
    EXPECT_TRUE(repository->Load(engine::ReadText(engine::PackagedFolder(), file).value()));
    _repositories.push_back(std::move(repository));
  }

  // Declared before the repositories, so that it is ready when the constructor adds them and is
  // destroyed after them.
  const core::TypeResolver _types;
  // Kept by pointer, so a repository stays at its address while the list grows.
  std::vector<std::unique_ptr<core::ILoadableRepository>> _repositories;
};

// Meta services that answer when the test says so.
class TestMetaServices final : public meta::IAuthServiceSender {
 public:
  // Counts the requests that are still waiting, as Answer takes a request out of the queue.
  size_t RequestCount() const { return _calls.size(); }
  // Gives false when nothing is waiting, so a test can ask this at a time when Request would
  // throw.
  template <class T>
  bool IsNext() const {
    return !_calls.empty() && dynamic_cast<const T*>(_calls.front().Request.get());
  }
  // The oldest request, which has to be a T.
  template <class T>
  const T& Request() const {
    // An empty queue throws std::out_of_range and a request of another type throws std::bad_cast,
    // so a test that expects the wrong order stops here.
    return dynamic_cast<const T&>(*_calls.at(0).Request);
  }
  // Answers it.
  template <class T>
  void Answer(typename T::Response response) {
    // Called for its checks alone: if the oldest request isn't a T, this throws before the queue
    // is changed.
    Request<T>();
    // Taken out before the callback runs, because the callback may send further requests or look
    // at the queue, and the answered one must not be in front any more.
    const meta::HttpCall call = std::move(_calls.front());
    _calls.pop_front();
    call.Callback(response);
  }

  // The sender counts as logged in from the start. Both logins complete at once and put nothing
  // into the queue, so tests don't have to answer them.
  bool IsLoggedIn() const override { return true; }
  void ResetLogin() override {}
  const std::string& GetLastToken() const override { return _token; }
  engine::UtcTime GetLastTokenUpdatedAtUtc() const override { return {}; }
  engine::Task<meta::LoginResponse> Login(meta::LoginRequest) override { co_return {}; }
  engine::Task<> LoginAsSessionServer(std::string) override { co_return; }

 protected:
  // A request ends up here with its callback instead of being sent, and waits until Answer is
  // called.
  void Enqueue(meta::HttpCall call) override { _calls.push_back(std::move(call)); }

 private:
  const std::string _token;
  std::deque<meta::HttpCall> _calls;
};

class RaidTest : public testing::Test {
 protected:
  // A derived test can pass its own settings for the bench; the rest of the setup stays the same.
  explicit RaidTest(const engine::BenchSettings& settings = {}) {
    // The types come first, because the repositories created below read typed data. The registry
    // is shared and this constructor runs for each test, so registering has to bear repetition.
    core::RegisterTypes(engine::TypeRegistry::Shared());
    items::RegisterTypes(engine::TypeRegistry::Shared());
    meta::RegisterTypes(engine::TypeRegistry::Shared());
    net::RegisterTypes(engine::TypeRegistry::Shared());
    RegisterTypes(engine::TypeRegistry::Shared());
    core::RegisterConfigVars(configVars);
    net::RegisterConfigVars(configVars);
    battle::RegisterConfigVars(configVars);
    items::RegisterConfigVars(configVars);
    // Comes after the variables of the four modules are registered, so that the reset reaches them
    // all.
    configVars.ResetAllToDefault();

    repositories = std::make_unique<ProgramRepositories>();
    bench.emplace(engine::BenchGame{.addSystems =
                                        [](engine::SystemRegistry& r) {
                                          engine::RegisterPhysicsSystems(r);
                                          net::RegisterSystems(r);
                                          battle::RegisterSystems(r);
                                        },
                                    .prepare =
                                        [](engine::World& world) {
                                          net::RegisterLayouts(world.Net().Layouts());
                                          battle::RegisterLayouts(world.Net().Layouts());
                                          AddReplicaTemplates(world);
                                        }},
                  settings);
    // World reads the server from the bench, so it can't be used earlier than this.
    World().SetSingle(DamageSystemSettings());
    // The session and the managers for notifications, quests and connections are given the
    // processor of this one channel, so they deal with the same operations.
    channel.emplace(World());
    session.emplace(true, World(), *repositories->GetRepository<items::IItemTemplatesRepository>(),
                    channel->Processor(), events);
    const auto& constants = repositories->GetRepository<items::IGameplayConstantsDataRepository>()->GetData();
    // Done before the managers are built, so that they get a session that already has its data.
    session->InitializeFrom(*repositories, constants, sceneObjects, nullptr);
    notificationManager.emplace(channel->Processor(), *session);
    scripting.emplace(*repositories->GetRepository<items::IGameplayConstantsDataRepository>());
    questManager.emplace(channel->Processor(), *session, events, *notificationManager, *scripting,
                         *repositories->GetRepository<items::IItemTemplatesRepository>());
    equipments.emplace(session->ItemsManager(), *repositories->GetRepository<items::IEquipmentSettingsRepository>(),
                       idProvider);
    quests.emplace(*repositories->GetRepository<meta::IQuestDataRepository>());
    accounts.emplace(metaServices, *quests, notifications, *equipments, session->ItemsManager(), constants.ShopSettings,
                     pricelist, serializer);
    // Hands over references and addresses of members, so the optionals among them have to be
    // filled by now, and the members have to outlive the connection manager.
    connections.emplace(SessionConnectionManager::Services{.BattleSession = *session,
                                                           .Equipments = *equipments,
                                                           .OperationProcessor = channel->Processor(),
                                                           .NotificationManager = &*notificationManager,
                                                           .Quests = &*quests,
                                                           .QuestManager = &*questManager,
                                                           .Notifications = &notifications,
                                                           .AccountMetaManager = &*accounts});
    engine::ScopeBuilder builder;
    builder.Instance(*session);
    builder.Instance(events);
    // Experience is not tracked by default. A test that wants to see the reports builds a child
    // scope with its own manager and injects again, as RaidStatisticsTest does.
    builder.Single<NullServerExperienceManager>().As<IServerExperienceManager>();
    builder.Single<BattleSessionConfiguration>().As<IBattleSessionConfiguration>();
    builder.Single<SessionItemsConditionManager, IBattleSessionConfiguration, BattleSession, core::EventManager>()
        .As<IItemsConditionManager>();
    builder.Instance(*repositories->GetRepository<IInteractionDataRepository>());
    builder.Instance(*repositories->GetRepository<meta::IMapSettingsDataRepository>());
    builder.Instance(*repositories->GetRepository<items::IItemTemplatesRepository>());
    builder.Instance(*repositories->GetRepository<ICharacterAnimationSettingsDataRepository>());
    builder.Instance(*repositories->GetRepository<items::IGameplayConstantsDataRepository>());
    scope = builder.Build();
    // Comes last, when the services that the systems get from the scope have been registered.
    net::InjectInWorld(*scope, World());
  }

  engine::World& World() { return bench->Server().GetWorld(); }

  // What the meta services say about an account that may come.
  meta::AccountStartedSessionApi::Response MakeAccount(const core::UniqueId& accountId) const {
    meta::AccountStartedSessionApi::Response account;
    account.AccountDto.AccountId = accountId;
    account.AccountDto.Nickname = "Rook";
    account.AccountDto.ExperienceDto.Level = 3;
    // Taken from a newly made account, so that no id has to be repeated here.
    account.AccountDto.AuthChipTemplateId = meta::Account().GetAuthChipTemplateId();
    account.AccountNotifications.Notifications = {
        meta::Notification::Create(std::make_shared<meta::AccountCountersResetNotification>(), false),
        meta::Notification::Create(std::make_shared<meta::CraftNotification>(), false)};
    // The player starts with the equipment that the design data gives to beginners, so changes to
    // that data also reach the tests.
    account.EquipmentDto = repositories->GetRepository<items::IStartEquipmentDataRepository>()->GetData().CreateDto();
    return account;
  }
  // Has the account let in by the meta services.
  void Allow(const core::UniqueId& accountId) {
    // The first call can't know the account yet and sends a request, so its result is ignored.
    // Answer then delivers the account, and the same call made again finds it allowed. An older
    // request that is still waiting would be in front and make Answer throw, so it has to be
    // answered first.
    accounts->AccountStartedSession(accountId, "", configuration, 600);
    metaServices.Answer<meta::AccountStartedSessionApi::Request>(MakeAccount(accountId));
    EXPECT_EQ(accounts->AccountStartedSession(accountId, "", configuration, 600), net::AccountConnectedStatus::Allowed);
  }
  bool TryConnect(const PlayerConnectionInfo& info) {
    // The connection manager records its changes to entities here, and they reach the world in
    // Play. Play also runs after a refusal, so what was recorded up to then is applied too. The
    // account has to be let in with Allow before a player can connect.
    engine::CommandBuffer commands(World());
    const bool isConnected = connections->TryPlayerConnection(info, commands, gameMode, World());
    commands.Play();
    return isConnected;
  }

  // The first member is made before the others and destroyed after them, so the log also covers
  // messages from setting up and tearing down.
  engine::LogCapture log;
  engine::TestFrames frames;
  core::ConfigVarManager configVars;
  const core::TypeResolver types;
  // Built from the types above, so the two must keep this order.
  const core::JsonAbstractionSerializer serializer{types};
  std::unique_ptr<ProgramRepositories> repositories;
  // Declared before the session and the managers that are given it, so that it outlives them.
  core::EventManager events;
  core::EventManager clientEvents;
  NullSceneObjectManager sceneObjects;
  items::IdProvider idProvider;
  TestMetaServices metaServices;
  meta::PricelistTemplateData pricelist;
  net::ISessionServer::Configuration configuration;
  ServerEmptyGameMode gameMode;
  // These are optionals because their arguments exist only after earlier steps of the constructor.
  // Members are destroyed in reverse order, so the connections go before the accounts, the
  // accounts before the session, and the session before the bench with its world. A new member
  // belongs below those that it refers to.
  std::optional<SessionAccountQuestRepository> quests;
  SessionAccountNotificationRepository notifications;
  std::optional<engine::SimulationBench> bench;
  std::optional<net::OperationChannel> channel;
  std::optional<BattleSession> session;
  std::optional<ServerSessionNotificationManager> notificationManager;
  std::optional<NullScriptingManger> scripting;
  std::optional<ServerSessionQuestManager> questManager;
  std::optional<SessionAccountEquipmentRepository> equipments;
  std::optional<SessionAccountMetaManager> accounts;
  std::optional<SessionConnectionManager> connections;
  // Declared last and so destroyed first, while the session, the events and the repositories
  // registered in it still exist.
  std::unique_ptr<engine::Scope> scope;
};

}  // namespace battle
