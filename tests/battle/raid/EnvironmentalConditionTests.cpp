/*
 * Checks conditions such as a storm, which weaken the players' attributes over time and change fog
 * and light. A condition begins with a start event; the manager takes it up when the events are
 * processed and applies its growth in Tick, measured from the start tick in the event. The tests
 * therefore publish, process, tick and let the world run before they read an attribute. They cover
 * the server alone, server and client compared tick by tick, the visuals in a scene, and a script
 * node whose storm reaches the client as a notification.
 */
#include <map>

#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/raid/scripting/SessionServerScriptingContext.h"
#include "battle/rules/environment/EnvironmentalConditionsManager.h"
#include "battle/rules/environment/InitiateEnvironmentalConditionsNode.h"
#include "battle/rules/services/PlayerPositionProviderSetup.h"
#include "battle/rules/session/ClientSessionNotificationManager.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "battle/rules/session/SessionEvents.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/stage/culling/AreaVisibility.h"
#include "battle/stage/culling/AreaVisibilityManager.h"
#include "battle/stage/culling/ScriptableCullingManager.h"
#include "battle/stage/effects/EnvironmentLightingAnimator.h"
#include "battle/stage/effects/LightingManager.h"
#include "battle/stage/effects/VisualFxManager.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battletest/ProgramRepositories.h"
#include "battletest/RunningRaid.h"
#include "core/scripting/BlackboardData.h"
#include "engine/entity/Transforms.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/Register.h"
#include "engine/scene/Scenes.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/TestFrames.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/session/SessionEvents.h"
#include "net/rpc/OperationChannel.h"
#include "net/time/GameTime.h"

namespace battle {

using core::UniqueId;
using Conditions = EnvironmentalConditionsManager;

namespace {

const UniqueId kStorm = *UniqueId::Parse("e8180000-0000-4000-8000-000000000001");
// The id of a template that is no condition, used to provoke the failures.
const UniqueId kCoins = *UniqueId::Parse("17e00000-0000-4000-8000-000000000001");

class EnvironmentalConditionTest : public RunningRaidTest {
 protected:
  // Both arguments come in by reference, so the tests declare them ahead of the manager and they
  // are destroyed after it.
  Conditions::Services With(IVisualFxManager& effects, const ILightingManager& lighting) {
    return {events, raid->BattleSession(), *repositories->GetRepository<items::IItemTemplatesRepository>(), effects,
            lighting};
  }
  // Each call makes a new id, so two storms are two conditions even with the same template. The
  // start is the server's present tick, and a duration of 0 means full strength from the
  // beginning.
  EnvironmentalConditionStartEventArgs Storm(float duration) {
    EnvironmentalConditionStartEventArgs storm;
    storm.Id = UniqueId::New();
    storm.ConditionTemplateId = kStorm;
    storm.StartTick = World().Single<net::GlobalGameTime>()->Time.Tick;
    storm.DegradationDuration = duration;
    return storm;
  }
};

}  // namespace

TEST_F(EnvironmentalConditionTest, ConditionGrowsAlikeForAllPlayers) {
  NullVisualFxManager effects;
  const NullLightingManager lighting;
  std::optional<Conditions> conditions;
  // The manager sits in an optional so that the test can destroy it early and look at what
  // remains.
  conditions.emplace(Conditions::Mode::WithoutVisualEffects, With(effects, lighting));
  // The storm scales this rate down to half at full strength, so the value tells how far it has
  // grown.
  const auto breathOf = [&](const Player& player) {
    return World().Get<CharacterAttributesState>(CharacterOf(player))->LegsStaminaStandRestoreRate;
  };
  const Player& early = Join();
  const float usual = breathOf(early);
  ASSERT_GT(usual, 0);
  const EnvironmentalConditionStartEventArgs storm = Storm(60);
  // Seconds count from the start of the storm, not from the last call: pass(90) after pass(31)
  // means 90 seconds in all. With a tick interval of 0.5, 31 seconds would be 62 ticks past the
  // start. The two ticks at the end let the character take over what the manager has set.
  const auto pass = [&](float seconds) {
    net::GameTime& time = World().Single<net::GlobalGameTime>()->Time;
    time.PredictedTick = storm.StartTick + static_cast<uint32_t>(seconds / time.TickInterval);
    conditions->Tick();
    Run(2);
  };
  // The same storm arrives twice but has one id, so it may count only once; counted twice, it
  // would push the rate below the half expected later.
  for (int i = 0; i < 2; ++i) events.Publish(storm);
  events.ProcessEvents(0);
  EXPECT_TRUE(conditions->IsEnvironmentalConditionExist(storm.Id));
  pass(0);
  EXPECT_FLOAT_EQ(breathOf(early), usual);
  // About half of the 60 seconds have passed, so about half of the loss is there: 1 - 0.5 * 0.5 =
  // 0.75.
  pass(31);
  EXPECT_NEAR(breathOf(early), usual * 0.75f, 0.01f) << "the storm alone changes the player's breath";
  // Someone who joins in the middle of the storm has to get its present strength, not start from
  // the usual rate.
  const Player& late = Join();
  EXPECT_NEAR(breathOf(late), usual * 0.75f, 0.01f);
  // Well past the 60 seconds, the rate stays at half and doesn't fall further.
  pass(90);
  for (const Player* player : {&early, &late}) EXPECT_NEAR(breathOf(*player), usual * 0.5f, 0.01f);

  EnvironmentalConditionStartEventArgs thing = Storm(0);
  // This event is refused with a single error and leaves the attributes alone, so the change
  // measured below comes from the storm published next.
  thing.ConditionTemplateId = kCoins;
  events.Publish(thing);
  events.Publish(Storm(0));
  events.ProcessEvents(0);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Could not find template or missing component"), 1);
  pass(90);
  // Storms multiply: the grown one leaves 0.5, the new one halves that again to 0.25.
  EXPECT_NEAR(breathOf(early), usual * 0.25f, 0.01f) << "a storm that doesn't grow counts at once";
  conditions.reset();
  Run(2);
  EXPECT_NEAR(breathOf(early), usual * 0.25f, 0.01f) << "a character may outlive the manager of conditions";
}

TEST_F(EnvironmentalConditionTest, ClientPredictsTheConditionLikeTheServer) {
  Player& player = Join();
  ClientItems client(player, *repositories, clientEvents);
  client.session.EntityManager().SetSingle(net::GlobalGameTime());
  client.EnterWorld(*scope);
  client.Equip(*raid->BattleSession().GetPlayerEquipment(player.playerIds[0]));
  NullVisualFxManager effects;
  const NullLightingManager lighting;
  // Each manager listens to its own side's events and works on its own side's session, so nothing
  // but the simulation itself can keep the two in agreement.
  Conditions onServer(Conditions::Mode::WithoutVisualEffects, With(effects, lighting));
  Conditions onClient(Conditions::Mode::WithVisualEffects,
                      {clientEvents, client.session, *repositories->GetRepository<items::IItemTemplatesRepository>(),
                       effects, lighting});
  // Both managers tick once per frame, after the client has handled its events, so that neither
  // gets ahead of the other.
  const auto run = [&](int count) {
    for (int i = 0; i < count; ++i) {
      Run(1);
      clientEvents.ProcessEvents(0);
      onServer.Tick();
      onClient.Tick();
    }
  };
  run(30);
  engine::World& own = player.client.GetWorld();
  // The character spawned before the managers were made.
  events.Publish(CharacterSpawnedEventArgs(player.playerIds[0]));
  const EnvironmentalConditionStartEventArgs storm = Storm(1);
  // Both sides get the very same event, with one id and one start tick, without a trip over the
  // network.
  events.Publish(storm);
  clientEvents.Publish(storm);
  // Keyed by predicted tick because the client may be at another tick than the server in the same
  // frame; comparing frame by frame would show differences that are only a shift in time.
  std::map<uint32_t, float> breath[2];  // after each tick
  for (int i = 0; i < 90; ++i) {
    run(1);
    int side = 0;
    // Side 0 is the server's character, side 1 the client's copy of it. If a tick is sampled more
    // than once, the last value stays.
    for (const auto& [world, character] :
         {std::pair(&World(), CharacterOf(player)), {&own, player.client.CopyOf(CharacterOf(player))}})
      breath[side++][world->Single<net::GlobalGameTime>()->Time.PredictedTick] =
          world->Get<CharacterAttributesState>(character)->LegsStaminaStandRestoreRate;
  }
  // Only ticks seen on both sides can be compared. Their number is checked as well, since two
  // series without a common tick would agree trivially.
  int common = 0, different = 0;
  for (const auto& [tick, onServerThen] : breath[0])
    if (const auto there = breath[1].find(tick); there != breath[1].end()) {
      ++common;
      if (there->second != onServerThen) ++different;
    }
  EXPECT_GT(common, 60);
  EXPECT_LE(different, 1) << log.Text();
  // The map is sorted by tick, so this compares the client's last value with its first: the storm
  // of one second has to be fully grown within the 90 frames.
  EXPECT_FLOAT_EQ(breath[1].rbegin()->second, breath[1].begin()->second * 0.5f);
}

TEST_F(EnvironmentalConditionTest, ConditionChangesFogAndLight) {
  engine::RegisterRenderTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  // The effect is half blended from the start, with a fog distance of 30 and a light intensity of
  // 0 as its goal.
  app.Assets().AddFile("Gameplay/DustStorm", R"({"format": 1, "objects": [{"name": "DustStorm", "components": [
      {"type": "PoolableObjectConfiguration"}, {"type": "CopyTransformFromPositionProvider"},
      {"type": "EnvironmentLightingAnimator", "_animateSettings": {"AnimateFog": true,
       "AnimateMainDirectionalLightIntensity": true}, "_animatedLerp": 0.5,
       "_settings": {"FogStartDistance": 30, "MainDirectionalLightIntensity": 0}}]}]})");
  // The environment is shared state; this is the value that has to come back once the condition is
  // gone.
  engine::Environment::Get().fogStart = 10;
  engine::SceneObject& root = engine::CreateObject("Lights");
  root.AddComponent<LightingRootTag>();
  const auto& sun = engine::CreateObject("Sun", &root).AddComponent<engine::Light>();
  ObjectsPool pool;
  VisualFxManager effects(pool);
  const LightingManager lighting;
  std::optional<Conditions> conditions;
  conditions.emplace(Conditions::Mode::WithVisualEffects, With(effects, lighting));
  events.Publish(Storm(10));
  events.ProcessEvents(0);
  // The effect's object doesn't exist right after the event, so a few scene steps pass before it
  // is looked up.
  for (int i = 0; i < 3; ++i) app.Step();
  auto* animator = engine::FindInScenes<EnvironmentLightingAnimator>();
  ASSERT_TRUE(animator);

  // A bare entity is enough, as only its matrix is read here; the last row holds the position 4,
  // 5, 6.
  const engine::Entity character =
      World().Create(engine::WorldMatrix{{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {4, 5, 6, 1}}}});
  engine::SceneObject& camera = engine::CreateObject("Camera");
  camera.SetTag("MainCamera");
  camera.AddComponent<engine::Camera>();
  const auto& farArea = engine::CreateObject("Far").AddComponent<Area>();
  engine::CreateObject("Volume").AddComponent<VisibilityVolumeAuthoring>();
  AreaVisibilityManager areas;
  areas.Start();
  const ScriptableCullingGroupDataRepository noCullingGroups;
  ScriptableCullingManager culling(noCullingGroups);
  // Connects the character to areas, culling, effects and conditions in one go, and takes the
  // connection away again on despawn.
  PlayerPositionProviderSetup setup(areas, culling, effects, *conditions);
  setup.OnPlayerSpawned(character, World());
  areas.LateTick();
  EXPECT_FALSE(farArea.Object().IsActiveSelf()) << "the camera decides which areas are shown";
  // Called by hand since no animation plays in this test. Halfway from 10 to 30 is a fog start of
  // 20, and halfway from 1 to 0 is an intensity of 0.5.
  animator->OnAnimated();
  app.Step();
  EXPECT_EQ(animator->Object().Position(), (engine::Vec3{4, 5, 6}));
  EXPECT_FLOAT_EQ(engine::Environment::Get().fogStart, 20);
  EXPECT_FLOAT_EQ(sun.Intensity(), 0.5f);
  setup.OnPlayerDespawned();
  // After the despawn the character's matrix must no longer matter, so it is cleared and the
  // effect has to stay where it was.
  World().Get<engine::WorldMatrix>(character)->value = {};
  app.Step();
  EXPECT_EQ(animator->Object().Position(), (engine::Vec3{4, 5, 6}));
  // Destroying the manager has to remove the effect and, a step later, give back the former fog
  // and light.
  conditions.reset();
  app.Step();
  EXPECT_FALSE(engine::FindInScenes<EnvironmentLightingAnimator>());
  EXPECT_FLOAT_EQ(engine::Environment::Get().fogStart, 10);
  EXPECT_FLOAT_EQ(sun.Intensity(), 1);
}

TEST_F(EnvironmentalConditionTest, ScriptsStartConditions) {
  Player& player = Join();
  const core::BlackboardRuntimePropertyIds ids{.OwnerPlayerId = UniqueId::New(), .AiPlayerId = UniqueId::New()};
  const UniqueId idProperty = UniqueId::New();
  SessionServerScriptingContext context{*raidScope, raid->BattleSession(), events};
  // The context gets pointers, so the manager and the ids have to outlive the nodes that look them
  // up.
  context.RegisterInstance(&*notificationManager);
  context.RegisterInstance(&ids);
  core::Blackboard blackboard;
  blackboard.Add(ids.OwnerPlayerId, std::make_shared<core::IntegerProperty>(player.playerIds[0]));
  // Starts out empty; the node writes the new condition's id here, where later steps of a script
  // can read it.
  blackboard.Add(idProperty, std::make_shared<core::UniqueIdProperty>());
  std::vector<EnvironmentalConditionStartEventArgs> onServer, onClient;
  events.Subscribe<EnvironmentalConditionStartEventArgs>([&](const auto& args) { onServer.push_back(args); }, this);
  clientEvents.Subscribe<EnvironmentalConditionStartEventArgs>([&](const auto& args) { onClient.push_back(args); },
                                                               this);
  ClientSessionNotificationManager client{player.channel.Processor(), clientEvents};
  // The client goes through the start of a session before any node runs, so that later
  // notifications find it ready for battle.
  clientEvents.Publish(meta::InitialSessionNotificationsEventArgs({}));
  clientEvents.Publish(meta::ReadyForBattleEventArgs(player.playerIds[0]));
  clientEvents.ProcessEvents(0);

  // The id is tied to the blackboard, while template and position are constants in the node's
  // data.
  const auto makeNode = [&](const UniqueId& templateId) {
    InitiateEnvironmentalConditionsNodeData data;
    data.IdParam._data = {.UseValueFromBlackboard = true, .PropertyId = idProperty};
    data.ConditionTemplateParam._data.PropertyValue = std::make_shared<core::ItemTemplateIdProperty>(templateId);
    data.PositionParam._data.PropertyValue = std::make_shared<core::Vector3Property>(core::Vector3Data{1, 2, 3});
    auto node = InitiateEnvironmentalConditionsNode::Make(data);
    node->InitializeFrom(context, blackboard);
    return node;
  };
  // A template that is no condition ends in an error and must not send anything; the single event
  // counted below confirms that.
  EXPECT_EQ(makeNode(kCoins)->Update(), core::NodeState::Error);
  const auto storm = makeNode(kStorm);
  EXPECT_EQ(storm->Update(), core::NodeState::Success);
  // Leaves time for the notification to cross the channel; only then does the client have an event
  // to process.
  Run(20);
  clientEvents.ProcessEvents(0);
  ASSERT_EQ(onServer.size(), 1u);
  ASSERT_EQ(onClient.size(), 1u);
  // The id agrees in the blackboard and on the client, and the equal start ticks let both sides
  // compute the same growth.
  EXPECT_EQ(onClient[0].Id, blackboard.Get<core::UniqueIdProperty>(idProperty)->Value);
  EXPECT_EQ(onClient[0].StartTick, onServer[0].StartTick);
  EXPECT_EQ(onClient[0].Position, (core::Vector3Data{1, 2, 3}));

  EXPECT_EQ(storm->Update(), core::NodeState::Success);
  Run(20);
  clientEvents.ProcessEvents(0);
  ASSERT_EQ(onClient.size(), 2u) << "the same node starts a second storm";
  EXPECT_EQ(onClient[1].Id, onServer[1].Id);
  int known = 0;
  const int32_t late = Join().playerIds[0];
  for (const meta::Notification& notification : notificationManager->GetNotifications(late).Notifications)
    known += engine::As<core::ScriptingGameEventNotification>(notification.Data.get()) != nullptr;
  EXPECT_EQ(known, 2) << "players joining later hear of both storms";
}

}  // namespace battle
