/*
 * Builds a battle server with its session and services, and lets tests reach them through the
 * fixture's references and pointers. Parts owns nearly everything: its constructor registers
 * types, loads the repositories, starts the bench and then creates each service after those it
 * depends on. RaidTest then makes a scope from these parts and injects it in the server's world.
 * Allow and TryConnect play the two steps by which an account gets in, and Serve rebuilds the
 * notification and quest managers for another session.
 */
#include "battletest/RaidFixture.h"

#include <optional>

#include "battle/raid/Register.h"
#include "battle/rules/accounts/SessionAccountEquipmentRepository.h"
#include "battle/rules/accounts/SessionAccountMetaManager.h"
#include "battle/rules/accounts/SessionAccountRepositories.h"
#include "battle/rules/character/CharacterAnimationSettingsData.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/items/DroppedItemSystems.h"
#include "battle/rules/items/SessionItemsConditionManager.h"
#include "battle/rules/modes/GameModeAccessPoint.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/session/IScriptingManager.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "battle/rules/session/SessionConnectionManager.h"
#include "battle/rules/statistics/IServerExperienceManager.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/InteractionData.h"
#include "battletest/ProgramRepositories.h"
#include "core/Register.h"
#include "core/config/ConfigVarManager.h"
#include "engine/anim/Register.h"
#include "engine/assets/AssetService.h"
#include "engine/bridge/Register.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/files/Files.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scene/Register.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/TestFrames.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "meta/Register.h"
#include "meta/account/AccountCountersResetNotification.h"
#include "meta/maps/MapSettingsData.h"
#include "meta/shops/ShopTemplateData.h"
#include "meta/state/CraftBench.h"
#include "net/Register.h"
#include "net/rpc/OperationChannel.h"
#include "net/world/InjectionExtensions.h"

namespace battle {
namespace {

// Tells the bench which systems its worlds can have and how to prepare a world: physics, bridge,
// net and battle systems, then the layouts of the net and battle components and the replica
// templates.
engine::BenchGame Game() {
  return {.addSystems =
              [](engine::SystemRegistry& r) {
                engine::RegisterPhysicsSystems(r);
                engine::RegisterBridgeSystems(r);
                net::RegisterSystems(r);
                battle::RegisterSystems(r);
              },
          .prepare =
              [](engine::World& world) {
                net::RegisterLayouts(world.Net().Layouts());
                battle::RegisterLayouts(world.Net().Layouts());
                AddReplicaTemplates(world);
              }};
}

}  // namespace

// Owns what the fixture exposes. The header only declares this type, so the many service headers
// are needed in this source file alone.
struct RaidTest::Parts {
  // The order matters, because each step uses results of earlier ones: the session needs the
  // world, the item templates and the channel's processor, and the connection manager at the end
  // needs nearly all the others.
  explicit Parts(const engine::BenchSettings& settings) {
    // Types come first, as the repositories are about to read typed JSON.
    RegisterAll();
    engine::AddSceneAssets(assets);
    repositories.emplace();
    bench.emplace(Game(), settings);
    engine::World& world = bench->Server().GetWorld();
    world.SetSingle(DamageSystemSettings());
    channel.emplace(world);
    session.emplace(true, world, *repositories->GetRepository<items::IItemTemplatesRepository>(), channel->Processor(),
                    events);
    const auto& constants = repositories->GetRepository<items::IGameplayConstantsDataRepository>()->GetData();
    session->InitializeFrom(*repositories, constants, sceneObjects, nullptr);
    scripting.emplace(*repositories->GetRepository<items::IGameplayConstantsDataRepository>());
    // The quest manager made here takes the scripting manager, so that one has to exist already.
    Serve(*session);
    equipments.emplace(session->ItemsManager(), *repositories->GetRepository<items::IEquipmentSettingsRepository>(),
                       idProvider);
    quests.emplace(*repositories->GetRepository<meta::IQuestDataRepository>());
    accounts.emplace(metaServices, *quests, notifications, *equipments, session->ItemsManager(), constants.ShopSettings,
                     pricelist, serializer);
    // These are pointers and references to members of Parts, not copies. They stay usable when
    // Serve replaces the two managers, since an optional builds its new value in the same place.
    connections.emplace(SessionConnectionManager::Services{.BattleSession = *session,
                                                           .Equipments = *equipments,
                                                           .OperationProcessor = channel->Processor(),
                                                           .NotificationManager = &*notificationManager,
                                                           .Quests = &*quests,
                                                           .QuestManager = &*questManager,
                                                           .Notifications = &notifications,
                                                           .AccountMetaManager = &*accounts});
  }

  // The type registry is shared by the whole program, so each test registers the same types again;
  // the config variables belong to this fixture alone.
  void RegisterAll() {
    engine::TypeRegistry& registry = engine::TypeRegistry::Shared();
    engine::RegisterSceneTypes(registry);
    engine::RegisterAnimationTypes(registry);
    engine::RegisterBridgeTypes(registry);
    core::RegisterTypes(registry);
    items::RegisterTypes(registry);
    meta::RegisterTypes(registry);
    net::RegisterTypes(registry);
    battle::RegisterTypes(registry);
    core::RegisterConfigVars(configVars);
    net::RegisterConfigVars(configVars);
    battle::RegisterConfigVars(configVars);
    items::RegisterConfigVars(configVars);
    // Runs after the last registration, so that each variable of the four modules starts from its
    // default, whatever tests do with it afterwards.
    configVars.ResetAllToDefault();
  }
  // Replaces the notification and quest managers with new ones for the given session. Their
  // addresses do not change, so the fixture's pointers lead to the new managers, but what the old
  // ones had stored is lost.
  void Serve(BattleSession& served) {
    // The quest manager refers to the notification manager, so it has to go before the emplace
    // below destroys that one.
    questManager.reset();
    notificationManager.emplace(channel->Processor(), served);
    questManager.emplace(channel->Processor(), served, events, *notificationManager, *scripting,
                         *repositories->GetRepository<items::IItemTemplatesRepository>());
  }
  // Instances are objects that Parts owns and the scope just refers to; singles are created by the
  // scope itself. The caller owns the scope and must drop it before Parts.
  std::unique_ptr<engine::Scope> MakeScope() {
    engine::ScopeBuilder builder;
    builder.Instance(*session);
    builder.Instance(events);
    builder.Single<NullServerExperienceManager>().As<IServerExperienceManager>();
    builder.Single<BattleSessionConfiguration>().As<IBattleSessionConfiguration>();
    // The types after the first are what the condition manager takes from the scope, and all three
    // are registered above.
    builder.Single<SessionItemsConditionManager, IBattleSessionConfiguration, BattleSession, core::EventManager>()
        .As<IItemsConditionManager>();
    builder.Instance(*repositories->GetRepository<IInteractionDataRepository>());
    builder.Instance(*repositories->GetRepository<meta::IMapSettingsDataRepository>());
    builder.Instance(*repositories->GetRepository<items::IItemTemplatesRepository>());
    builder.Instance(*repositories->GetRepository<ICharacterAnimationSettingsDataRepository>());
    builder.Instance(*repositories->GetRepository<items::IGameplayConstantsDataRepository>());
    return builder.Build();
  }

  // Declared first, so it exists before the other parts are built and is destroyed after them.
  engine::LogCapture log;
  engine::TestFrames frames;
  engine::AssetService assets{engine::Catalog::OfFolder(engine::PackagedFolder())};
  core::ConfigVarManager configVars;
  const core::TypeResolver types;
  const core::JsonAbstractionSerializer serializer{types};
  // The services are optionals because they can't be built with the other members: the
  // constructor's body has to register the types first. Destruction goes from the last member to
  // the first, so each service goes before those it refers to, for example the accounts before the
  // equipments and the session before the bench.
  std::optional<ProgramRepositories> repositories;
  core::EventManager events;
  core::EventManager clientEvents;
  NullSceneObjectManager sceneObjects;
  items::IdProvider idProvider;
  TestMetaServices metaServices;
  meta::PricelistTemplateData pricelist;
  net::ISessionServer::Configuration configuration;
  ServerEmptyGameMode gameMode;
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
};

RaidTest::RaidTest() : RaidTest(engine::BenchSettings()) {}

// All members but the scope are views into Parts. Its constructor has filled every optional by the
// time they are dereferenced here, and the header declares _parts first, so it is initialized
// first and destroyed last.
RaidTest::RaidTest(const engine::BenchSettings& settings)
    : _parts(std::make_unique<Parts>(settings)),
      log(_parts->log),
      frames(_parts->frames),
      configVars(_parts->configVars),
      types(_parts->types),
      serializer(_parts->serializer),
      repositories(&*_parts->repositories),
      events(_parts->events),
      clientEvents(_parts->clientEvents),
      sceneObjects(_parts->sceneObjects),
      metaServices(_parts->metaServices),
      configuration(_parts->configuration),
      gameMode(_parts->gameMode),
      quests(&*_parts->quests),
      notifications(_parts->notifications),
      bench(&*_parts->bench),
      channel(&*_parts->channel),
      session(&*_parts->session),
      notificationManager(&*_parts->notificationManager),
      scripting(&*_parts->scripting),
      questManager(&*_parts->questManager),
      equipments(&*_parts->equipments),
      accounts(&*_parts->accounts),
      scope(_parts->MakeScope()) {
  // Injection waits for the constructor's body, when both the scope and the bench pointer behind
  // World() are set.
  net::InjectInWorld(*scope, World());
}

RaidTest::~RaidTest() = default;

// Gives a level 3 account with two notifications and the start equipment of the design data.
// Nothing is sent or stored: the caller passes the result to the meta services as an answer.
meta::AccountStartedSessionApi::Response RaidTest::MakeAccount(const core::UniqueId& accountId) const {
  meta::AccountStartedSessionApi::Response account;
  account.AccountDto.AccountId = accountId;
  account.AccountDto.Nickname = "Rook";
  account.AccountDto.ExperienceDto.Level = 3;
  // Takes the id that a default account has, so the test does not depend on a certain template.
  account.AccountDto.AuthChipTemplateId = meta::Account().GetAuthChipTemplateId();
  account.AccountNotifications.Notifications = {
      meta::Notification::Create(std::make_shared<meta::AccountCountersResetNotification>(), false),
      meta::Notification::Create(std::make_shared<meta::CraftNotification>(), false)};
  account.EquipmentDto = repositories->GetRepository<items::IStartEquipmentDataRepository>()->GetData().CreateDto();
  return account;
}

// Asks twice with the same arguments. The first result is ignored, because the meta services have
// not answered yet; after their answer the second call has to report Allowed.
void RaidTest::Allow(const core::UniqueId& accountId) {
  accounts->AccountStartedSession(accountId, "", configuration, 600);
  metaServices.Answer<Started>(MakeAccount(accountId));
  EXPECT_EQ(accounts->AccountStartedSession(accountId, "", configuration, 600), net::AccountConnectedStatus::Allowed);
}

bool RaidTest::TryConnect(const PlayerConnectionInfo& info) {
  // The connection manager records its changes to the world in this buffer, and they take effect
  // in Play. They are played even if the connection is refused, before the result goes back to the
  // test.
  engine::CommandBuffer commands(World());
  const bool isConnected = _parts->connections->TryPlayerConnection(info, commands, gameMode, World());
  commands.Play();
  return isConnected;
}

void RaidTest::Serve(BattleSession& otherSession) {
  _parts->Serve(otherSession);
}

}  // namespace battle
