/*
 * Plays the whole program inside the test process and checks what players would see: loops and
 * worlds, the shelter, raids, the HUD, reconnects and the tutorial. A test starts the program with
 * arguments, a scene and settings, then steps frames with host.Step or StepUntil and looks at the
 * log, the entity worlds and the objects on screen. With --client_server both sides live in one
 * process, so tests change the server's world directly and wait until the client's world or its
 * screens follow. The log collects text until log.Clear, which has to come before a wait for a
 * text that was already written.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "GameEntryFixture.h"
#include "app/client/ClientShelterState.h"
#include "app/client/LoginManager.h"
#include "app/server/ServerStates.h"
#include "battle/client/home/MatchmakingEvents.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/damage/Repairs.h"
#include "battle/rules/items/DroppedItemPickup.h"
#include "battle/rules/modes/GameModeEvents.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/SpawnPoints.h"
#include "battle/rules/zones/Highlights.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/SoundSystem.h"
#include "core/events/EventManager.h"
#include "core/events/NetworkProblems.h"
#include "core/time/Scheduler.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/render/IRenderer.h"
#include "engine/render/RenderFeature.h"
#include "engine/scene/Project.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "items/components/MagazineComponent.h"
#include "items/components/RepairComponents.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/moving/AddItemOperation.h"
#include "meta/account/AccountContext.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/session/SessionEvents.h"
#include "meta/state/AccountQuests.h"
#include "net/account/AccountManager.h"
#include "net/offline/OfflineAccount.h"
#include "net/offline/OfflineMetaServer.h"
#include "net/session/BattleServerConnection.h"
#include "net/world/PlayerComponents.h"
#include "ui/calendars/BattlePassController.h"
#include "ui/construction/ModuleBuildHubController.h"
#include "ui/construction/UpgradeButtonWidgetController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/globalmap/GlobalMapFakeController.h"
#include "ui/globalmap/GlobalMapLocationInformationController.h"
#include "ui/guidance/HighlightWaypointUpdateSystem.h"
#include "ui/guidance/WaypointDirectionHintsController.h"
#include "ui/hud/CharacterLootingController.h"
#include "ui/hud/CharacterTabsController.h"
#include "ui/hud/CoreTutorialHudController.h"
#include "ui/hud/DamageOverlay.h"
#include "ui/hud/HitRegistration.h"
#include "ui/hud/InGameHudController.h"
#include "ui/hud/InGameMenuController.h"
#include "ui/hud/InGameUiController.h"
#include "ui/hud/NoiseIndicator.h"
#include "ui/items/screens/character/CharacterEquipmentController.h"
#include "ui/items/screens/character/CharacterLootingItemsContainerController.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/ItemReceiverView.h"
#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/items/screens/dragging/SellItemController.h"
#include "ui/items/views/containers/ListItemsContainerController.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/quests/QuestHubController.h"
#include "ui/repair/StatusEffectViews.h"
#include "ui/rewards/ClaimLetterItemsController.h"
#include "ui/rewards/LevelUpAndQuestCompletedController.h"
#include "ui/screens/UiEvents.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/DebugOverlay.h"
#include "ui/shelter/ModulesUiController.h"
#include "ui/shelter/ShelterEvents.h"
#include "ui/shelter/ShelterHudController.h"
#include "ui/shelter/ShelterHudView.h"
#include "ui/shelter/ShelterUiController.h"
#include "ui/voices/NpcMessageController.h"

namespace app {

// The player's character; no entity before it has spawned.
static engine::Entity CharacterIn(engine::World& world, int32_t playerId = 1) {
  // The session is looked up at each call, because a world can be without one while it loads. The
  // empty entity converts to false, so waits can use the result as their condition.
  const battle::BattleSession* session = battle::BattleSessionAccessPoint::Find(world);
  return session ? session->GetPlayerEntity(playerId) : engine::Entity();
}

// Whether the sound is playing now.
static bool IsPlaying(std::string_view soundName) {
  // The sound system calls the visitor for each event that is playing. Names are kept in a set,
  // since one sound can play several times at once.
  struct Ears final : battle::ISoundSystemVisitor {
    std::set<std::string> Heard;
    void VisitPlayingEvent(core::Handle, const battle::SoundEvent& soundEvent, const battle::SoundOverrideParameters&,
                           const battle::TrackableSoundEventsPlayer*, engine::Vec3, float, float) override {
      Heard.insert(soundEvent.Object().Name());
    }
  } ears;
  battle::SoundSystem::Instance().Visit(ears);
  // The set compares plain strings, so the view has to be turned into a string for the lookup.
  return ears.Heard.contains(std::string(soundName));
}

TEST_F(GameEntryTest, TheCommandLineDecidesOnTheLoops) {
  struct Case {
    std::vector<std::string> arguments;
    const char* worlds;
  };
  // Thin clients are numbered on after the full ones: two and three give ClientWorld_1 to
  // ClientWorld_5. The client wins when both sides are asked for, a server alone ignores the
  // number of clients, and zero clients leave no loop at all.
  for (const Case& c : {Case{{"--client_server", "--num_clients", "2", "--num_thin_clients", "3"},
                             "ClientWorld_1 ClientWorld_2 ClientWorld_3 ClientWorld_4 ClientWorld_5 ServerWorld_1 "},
                        {{"--client", "--server"}, "ClientWorld_1 "},
                        {{"--server", "--num_clients", "2"}, "ServerWorld_1 "},
                        {{"--client", "--num_clients", "0"}, ""}}) {
    Start(c.arguments);
    EXPECT_EQ(WorldNames(), c.worlds);
    host.Step();
    // The process may end after the first frame only if there is no loop left to run, which here
    // is the last case.
    EXPECT_EQ(exitCode.has_value(), entry->GameLoops().empty());
    // The worlds belong to the running entry, so they have to be gone as soon as it is destroyed,
    // without another frame.
    entry.reset();
    EXPECT_EQ(WorldNames(), "");
  }
  // The log isn't cleared between the cases, so this one check covers the systems of all four
  // starts.
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "there is no"), 0) << "a system's place has a misspelt name\n"
                                                                  << log.Text();
}

TEST_F(GameEntryTest, LoopsEndAndBeginAtTheEndOfAFrame) {
  Start({"--client_server"});
  // The reference doesn't keep the world alive, so it can still be asked after the world has been
  // destroyed.
  const engine::WorldRef oldWorld = Server()->World();
  // A request only marks the loop. The old world lives until the frame ends, because code of the
  // same frame may still use it, and the new loop takes its place in the same step.
  entry->RequestRecreateServerGameLoop();
  EXPECT_THROW(entry->RequestLoopShutdown(*Server()), engine::Error) << "a loop can't be ended twice in a frame";
  EXPECT_TRUE(oldWorld.IsAlive());
  host.Step();
  EXPECT_FALSE(oldWorld.IsAlive());
  EXPECT_EQ(WorldNames(), "ClientWorld_1 ServerWorld_1 ");

  ASSERT_TRUE(StepUntil([&] { return Server()->IsIdleState(); }));
  // An empty state ends the loop. The second call in the same frame must change nothing, although
  // the loop is already on its way out.
  Server()->SetState(nullptr);
  Server()->SetState(nullptr);
  host.Step();
  EXPECT_EQ(WorldNames(), "ClientWorld_1 ");
  // The client's loop is still there, and the process ends only without loops.
  EXPECT_FALSE(exitCode);
}

TEST_F(GameEntryTest, MeaninglessOptionsAreNamed) {
  // The ports 0 and 65536 lie just outside the range, and 65535 below is its upper end. The others
  // lack a value, have text in place of a number, or name an unknown map.
  const std::vector<std::string> refused[] = {{"--port"},          {"--port", "abc"},    {"--port", "0"},
                                              {"--port", "65536"}, {"--map", "Nowhere"}, {"--num_clients", "many"},
                                              {"--raid_time", "x"}};
  for (const auto& arguments : refused)
    EXPECT_THROW(Configuration{arguments}, engine::Error) << testing::PrintToString(arguments);
  // An unknown option such as --sever is only warned about, unlike a known option with a value
  // that makes no sense.
  EXPECT_NO_THROW(Configuration({"--port", "65535", "--map", "Depot", "--raid_time", "0.5", "--sever"}));
  EXPECT_EQ(log.Count(engine::LogLevel::Warn, "There is no option --sever"), 1) << log.Text();
}

TEST_F(GameEntryTest, ServersWithoutTheirDataEndTheProcess) {
  // Holding the file keeps its load open, neither finished nor failed, so that waiting and failing
  // can be checked one after the other.
  host.Assets().Hold("Repositories/quests.json");
  Start({"--server"});
  // While the file is still on its way the server has to wait, and must not take the delay for a
  // failure.
  for (int i = 0; i < 20; ++i) host.Step();
  EXPECT_FALSE(exitCode);
  host.FailLoad("Repositories/quests.json");
  // An empty optional is unequal to 1, so the wait goes on until the process has really set an
  // exit code.
  EXPECT_TRUE(StepUntil([&] { return exitCode == 1; }));
  EXPECT_TRUE(HasLogged("Failed to load Repositories/quests.json")) << log.Text();
}

TEST_F(GameEntryTest, ThinClientsFollowIntoBattlesAndBack) {
  // One full client and two thin ones make ClientWorld_1 to ClientWorld_3. The server's loop comes
  // last in the list, which the fixture's Server relies on.
  Start({"--client_server", "--num_thin_clients", "2"}, "Scenes/Depot.scene",
        {{"ai.spawn_enabled", "false"}, {"server.performance_report_timeout", "1"}});
  // The server hosts the map that the process has started on, and the player enters it.
  ASSERT_TRUE(StepUntil([&] {
    return Server()->IsBattleState() && HasLogged("ClientWorld_2 has entered") &&
           HasLogged("ClientWorld_3 has entered");
  })) << log.Text();
  ClientGameLoop& client = Client();
  std::vector<engine::WorldRef> battle = {client.World(), Server()->World()};
  // The server is in its battle already, so the task has to be finished when it is returned
  // instead of waiting for a change of state.
  const engine::Task<> isReady = Server()->WaitServerReadyForConnection();
  EXPECT_TRUE(isReady.IsFinished());

  engine::World& serverWorld = Server()->World();
  std::vector<engine::Entity> characters;
  // Loop 0 is the full client, and loops 1 and 2 are the thin ones.
  for (const size_t loop : {1, 2}) {
    auto& thinClient = dynamic_cast<ClientGameLoop&>(*entry->GameLoops()[loop]);
    EXPECT_NE(client.AccountId(), thinClient.AccountId());
    battle.emplace_back(thinClient.World());
    engine::Entity character;
    ASSERT_TRUE(StepUntil([&] {
      const net::LocalPlayerId* player = thinClient.World().Single<net::LocalPlayerId>();
      // The thin client's world knows only which player it is; the character is then taken from
      // the server's world, where its deeds are measured below. The weapon link is awaited too,
      // since shooting is judged by the weapon.
      if (player) character = CharacterIn(serverWorld, player->Value);
      return character && serverWorld.Has<battle::WeaponLink>(character);
    })) << log.Text();
    for (battle::BodyPart& part : *serverWorld.Get<battle::BodyPartsList>(character))
      part.IsImmortal = true;  // the thin clients hit each other
    characters.push_back(character);
  }
  for (const engine::Entity character : characters) {
    const engine::Vec3 start = PoseOf(serverWorld, character).position;
    float ground = start.y;  // the jump may begin before the loop
    bool walks = false, turns = false, jumps = false, shoots = false;
    // At most 6000 frames of 1/60 second, or 100 seconds, are given for all four actions. The
    // flags only ever turn on, so the actions may come in any order.
    for (int i = 0; i < 6000 && !(walks && turns && jumps && shoots); ++i) {
      host.Step(1.0 / 60);
      const battle::UserCommands& commands = serverWorld.Get<battle::CharacterCommands>(character)->CurrentCommands;
      const engine::Vec3 place = PoseOf(serverWorld, character).position;
      const engine::Entity weapon = serverWorld.Get<battle::WeaponLink>(character)->Value;
      // Only the distance on the ground counts, so a jump on the spot isn't taken for walking.
      walks |= std::hypot(place.x - start.x, place.z - start.z) > 1;
      turns |= commands.LookYaw == 180;
      // The lowest height seen so far serves as the ground. If the watch begins in the air at 1.0
      // and the character lands at 0, the ground becomes 0, and a later height above 0.3 counts as
      // a jump.
      ground = std::min(ground, place.y);
      jumps |= place.y > ground + 0.3f;
      shoots |= weapon && serverWorld.Get<battle::WeaponPredictedState>(weapon)->AmmoInClip < 30;
    }
    EXPECT_TRUE(walks && turns && jumps && shoots) << walks << turns << jumps << shoots;
  }
  EXPECT_TRUE(HasLogged("Server performance NavmeshQuerySystemBase ms")) << log.Text();

  // The same call comes when another client enters the battle.
  dynamic_cast<ClientGameLoop&>(*entry->GameLoops()[1]).EnterThinClientBattleState();
  // The repeated call must not throw anybody out of the running battle: after one second all four
  // worlds are still the same.
  for (int i = 0; i < 60; ++i) host.Step(1.0 / 60);
  for (const engine::WorldRef& world : battle) EXPECT_TRUE(world.IsAlive());

  client.SetState(std::make_unique<ClientShelterState>(client));
  // No frame is stepped in between: leaving the raid has to take the worlds of the thin clients
  // and the server down at once, together with the client's own.
  for (const engine::WorldRef& world : battle) EXPECT_FALSE(world.IsAlive());
  EXPECT_TRUE(Server()->IsIdleState());
  EXPECT_TRUE(StepUntilHome()) << log.Text();
  // At home a player has the id 0, while ids in raids begin with 1.
  EXPECT_TRUE(StepUntil([&] { return HasLogged("Received GoInBattleResponse (PlayerId=0;"); })) << log.Text();

  // Without this, StepUntilHome or the waits for log texts could be satisfied by the first visit.
  log.Clear();
  client.EventManager().Publish(battle::ToBattleButtonClickedEventArgs("Depot"));
  EXPECT_TRUE(StepUntil([&] {
    const auto* session =
        Server()->IsBattleState() ? battle::BattleSessionAccessPoint::Find(Server()->World()) : nullptr;
    // All three ids are needed: the thin clients have to follow into the second raid as well, not
    // only the player who pressed the button.
    return session && session->GetPlayerEntity(1) && session->GetPlayerEntity(2) && session->GetPlayerEntity(3);
  })) << log.Text();
}

TEST_F(GameEntryTest, AccountsOfGuestsLastUntilTheLastReportsOfTheRaid) {
  Start({"--client_server"}, "Scenes/Depot.scene");
  ASSERT_TRUE(StepUntil([&] { return HasLogged("Player appear on screen"); })) << log.Text();
  auto& metaServer = entry->RootScope().Get<net::OfflineMetaServer>();
  const core::UniqueId guest = core::UniqueId::New();
  // The guest joins and leaves at once, so from here on nothing but the raid keeps the account.
  metaServer.CreateContextAndGetAccountId(core::ExternalLoginProvider::None, guest);
  metaServer.AccountLeft(guest);
  // 400 frames of 0.1 seconds are 40 seconds, which must not be enough to remove the account while
  // the raid goes on.
  for (int i = 0; i < 400; ++i) host.Step(0.1);
  Client().SetState(std::make_unique<ClientShelterState>(Client()));
  ASSERT_TRUE(StepUntil([&] { return Server()->IsIdleState(); })) << log.Text();
  // Five seconds after the raid the account still has to exist, since late reports may need it.
  // Another 40 seconds later it must be gone, so the time counts from the end of the raid and not
  // from the guest's leaving.
  for (int i = 0; i < 50; ++i) host.Step(0.1);
  EXPECT_TRUE(metaServer.HasContext(guest));
  for (int i = 0; i < 400; ++i) host.Step(0.1);
  EXPECT_FALSE(metaServer.HasContext(guest));
}

TEST_F(GameEntryTest, OutlinesOutliveTheSceneOfTheStart) {
  Start({"--client"});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  // The scene of the start has been replaced by now, so the feature must not depend on anything
  // that scene owned.
  EXPECT_NE(engine::FindFeature("OutlineXray"), nullptr);
}

TEST_F(GameEntryTest, NewContentComesBeforeTheGame) {
  Start({"--client_server"}, "Scenes/Logo.scene",
        {{"game.check_and_download_update_enabled", "true"}, {"offline.update_catalog_task_delay", "0.5"}});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  // The positions in the log give the order of the two events. If the first text is absent, find
  // returns npos, the largest value, and the check fails.
  EXPECT_LT(log.Text().find("Downloading dependencies finished"), log.Text().find("Start loading current scene Lobby"));
  // Counts on the server's world, which keeps running while the client downloads and loads again.
  // The query is made anew each time, because that world may have been replaced.
  const auto countPlaces = [this] {
    const engine::EntityQuery places = Server()->World().NewQuery().All<battle::SpawnPoint>();
    return places.Count();
  };
  const int places = countPlaces();
  Client().EventManager().Publish(meta::ContentUpdateRequiredNotification::Event());
  Answer("New content is being downloaded.");
  // The first start has logged the same text about the download, so only a cleared log can prove
  // the second one.
  log.Clear();
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  EXPECT_TRUE(HasLogged("Downloading dependencies finished")) << log.Text();
  // Both visits load the same places, so points left over from the first visit would raise the
  // count.
  EXPECT_EQ(countPlaces(), places) << "the spawn points of the first visit are still there";
}

TEST_F(GameEntryTest, LoggedOutPlayersLogInAgain) {
  Start({"--client"});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  ClientGameLoop& client = Client();
  const core::UniqueId accountId = client.AccountId();
  EXPECT_EQ(client.Account().GetLevel(), 1);
  const meta::AccountContext* context = client.CurrentScope().Get<net::AccountManager>().GetAccountContext();
  ASSERT_TRUE(context);
  // A new account has to hold the beginners' quest exactly once; a second entry would show that it
  // was handed out again.
  const core::UniqueId beginnersQuest = *core::UniqueId::Parse("9de50000-0000-4000-8000-000000000007");
  EXPECT_EQ(
      std::ranges::count(context->GetAccountQuests().ActiveQuests, beginnersQuest, &meta::QuestStateCompressed::DataId),
      1);
  EXPECT_EQ(engine::IRenderer::Current().Quality().detailBias, 2) << "the shelter's level of detail";
  log.Clear();
  // The second event arrives while the first is being dealt with, as when two requests fail
  // together. The player still has to get home under the same account and without an error in the
  // log.
  for (int i = 0; i < 2; ++i)
    client.EventManager().Publish(
        core::CommonNetworkProblemEventArgs(core::CommonNetworkProblemEventArgs::Types::NeedRelogin));
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  EXPECT_EQ(client.AccountId(), accountId);
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 0) << log.Text();
}

TEST_F(GameEntryTest, PlayersAreToldBeforeTheirAccountBeginsAnew) {
  Start({"--client"});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  ClientGameLoop& client = Client();
  for (const bool comesFromRaid : {true, false}) {
    // Asked for in each pass, because the first wipe may leave the account with another context
    // than before.
    const auto context = entry->RootScope().Get<net::OfflineMetaServer>().GetAccountContext(client.AccountId());
    // Calling emplace creates the request and returns it, so the message can be filled in with the
    // same statement.
    context->PartialWipeRequested.emplace().MessageBeforeWipe = {"Quests", 5020};
    log.Clear();
    // A player back from a raid is already logged in, while the other pass logs in again. Both
    // have to stop at the message.
    if (comesFromRaid) {
      client.SetState(std::make_unique<ClientShelterState>(client));
    } else {
      client.CurrentScope().Get<LoginManager>().Relogin();
    }
    ASSERT_TRUE(StepUntil([] { return engine::FindInScenes<ui::MessageBox>(); })) << log.Text();
    // For one second the message stays unanswered, to show that the game doesn't go on behind it.
    for (int i = 0; i < 20; ++i) host.Step(0.05);
    // Coming from a raid there is no login before the answer and one after it. With a relogin the
    // counts are one and two, because the wipe itself needs another login after the player has
    // confirmed.
    EXPECT_EQ(log.Count(engine::LogLevel::Info, "is logged in"), comesFromRaid ? 0 : 1);
    EXPECT_TRUE(StepUntilHome()) << log.Text();
    EXPECT_EQ(log.Count(engine::LogLevel::Info, "is logged in"), comesFromRaid ? 1 : 2);
  }
}

// Needs both the character in the client's world and a visible HUD. The character can be there
// while a loading screen still covers the raid.
static bool IsInRaid(engine::World& clientWorld) {
  const auto* hud = engine::FindInScenes<ui::InGameHudController>();
  return CharacterIn(clientWorld) && hud && hud->IsVisible();
}

TEST_F(GameEntryTest, RaidsEndWhenTheirTimeIsUp) {
  // The main phase is cut to five seconds, so that the raid runs out by itself within the wait.
  Start({"--client_server"}, "Scenes/Depot.scene", {{"battle.game_mode.main_time_phase_duration", "5"}});
  ASSERT_TRUE(StepUntil([&] { return HasLogged("Received GoInBattleResponse (PlayerId=1;"); })) << log.Text();
  // The waits follow the order in which the events have to happen: entry, siren, result, end of
  // the session. The siren must be caught while it plays, since IsPlaying knows no past sounds.
  ASSERT_TRUE(StepUntil([&] { return IsPlaying("Siren"); })) << log.Text();
  ASSERT_TRUE(StepUntil([&] { return HasLogged("(Result=LostSignal;ResultDataExists=True)"); })) << log.Text();
  ASSERT_TRUE(StepUntil([&] { return HasLogged("The session is over"); })) << log.Text();
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  EXPECT_TRUE(Server()->IsIdleState());
  // The end may be announced only once, even though time running out and the player's leaving both
  // lead to it.
  EXPECT_EQ(log.Count(engine::LogLevel::Info, "The session is over"), 1);
}

TEST_F(GameEntryTest, ScheduledCallsComeAtHomeAndInRaids) {
  for (const bool isHome : {true, false}) {
    log.Clear();
    // The first scene leads by way of the lobby to the shelter; the second puts the player into a
    // raid directly.
    Start({"--client_server"}, isHome ? "Scenes/Logo.scene" : "Scenes/Yard.scene");
    const auto isInRaid = [this] { return HasLogged("Received GoInBattleResponse (PlayerId=1;"); };
    ASSERT_TRUE(isHome ? StepUntilHome() : StepUntil(isInRaid)) << log.Text();
    ClientGameLoop& client = Client();
    // The callback shares ownership of the flag, so it can still write to it if it is called after
    // this pass has ended.
    const auto isCalled = std::make_shared<bool>(false);
    // The scheduler comes from the client's current scope, which is another one at home than in a
    // raid. The empty duration makes the call due at once, so one second of frames is plenty.
    client.CurrentScope().Get<core::IScheduler>().Schedule([isCalled] { *isCalled = true; }, engine::Duration());
    for (int i = 0; i < 20; ++i) host.Step(0.05);
    EXPECT_TRUE(*isCalled) << (isHome ? "at home" : "in a raid");
  }
}

TEST_F(GameEntryTest, PlayersGoFromTheirShelterIntoARaidAndBack) {
  Start({"--client_server"}, "Scenes/Logo.scene",
        {{"battle.game_mode.main_time_phase_duration", "5"}, {"game.enable_disconnect_on_statistics_screen", "true"}});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  ClientGameLoop& client = Client();
  log.Clear();
  bool isPressed = false;
  // The test serves as the key of the subscription. The lambda refers to a local flag, so
  // UnsubscribeByKey has to come before the test returns.
  client.EventManager().Subscribe<meta::UiControlInteractEventArgs>([&](const auto&) { isPressed = true; }, this);
  ASSERT_TRUE(StepUntil([] { return engine::FindInScenes<ui::ShelterHudView>(); }));
  const auto buttons = engine::FindInScenes<ui::ShelterHudView>()->Object().FindAllBelow<ui::ButtonController>();
  for (const ui::ButtonController* button : buttons)
    if (button->Object().Name() == "Play") button->Click();
  const ui::GlobalMapFakeController* map = nullptr;
  ASSERT_TRUE(StepUntil([&] { return (map = engine::FindInScenes<ui::GlobalMapFakeController>()); })) << log.Text();
  for (const auto* location : map->Object().FindAllBelow<ui::GlobalMapLocationInformationController>())
    if (location->GetMapName() == "Depot") location->Object().FindBelow<ui::ButtonController>()->Click();
  // Steps until the new map begins to load and looks at the active scene at that very moment. It
  // must be the loading scene, which proves that the old map was unloaded first.
  const auto expectOldMapIsGone = [this](const std::string& newMap) {
    EXPECT_TRUE(StepUntil([&] {
      // After a raid the results cover the screen and hold up the way home until their button is
      // pressed.
      if (const auto* results = engine::FindInScenes<ui::EndGameEarnedExperienceView>())
        results->Object().FindBelow<ui::ButtonController>()->Click();
      return HasLogged("Loading built in scene Scenes/" + newMap);
    })) << log.Text();
    EXPECT_EQ(engine::ActiveScene().Name(), "Loading") << "a phone has no memory for two maps";
  };
  expectOldMapIsGone("Depot");
  ASSERT_TRUE(StepUntil([&] { return HasLogged("ResultDataExists=True)"); })) << log.Text();
  EXPECT_TRUE(isPressed) << "quests can wait for the button";
  client.EventManager().UnsubscribeByKey(this);
  expectOldMapIsGone("Shelter");
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  EXPECT_FALSE(HasLogged("Client lost network connection")) << "the connection ends with the raid";
  // The whole trip counts as one raid, although the player changed worlds twice.
  EXPECT_EQ(client.Account().GetCounters().GetValue(items::CounterType::SessionNumber), 1);
  EXPECT_TRUE(Server()->IsIdleState());
}

TEST_F(GameEntryTest, SwitchesBetweenHomeAndRaidsLeakNothing) {
  Start({"--client_server"}, "Scenes/Logo.scene",
        {{"battle.game_mode.main_time_phase_duration", "1"}, {"shelter.manual_control_character", "true"}});
  // Describes the state of the program as one text: the worlds, the number of systems in each, and
  // the names of the root objects. A difference between two such texts then shows in the failure
  // message what was left behind.
  const auto count = [] {
    std::string found = WorldNames();
    for (engine::World* world : engine::Worlds::All()) {
      int systems = 0;
      world->EachSystem([&](engine::System&) { ++systems; });
      found += std::to_string(systems) + " ";
    }
    std::vector<std::string> roots;
    for (const engine::SceneObject* root : engine::AllRoots())
      if (root->Name() != "SoundSources") roots.push_back(root->Name());  // appears with the first sound, at any time
    // The order of the roots can differ between visits without meaning anything, so the names are
    // sorted before they are compared.
    std::ranges::sort(roots);
    for (const std::string& root : roots) found += "\n" + root;
    return found;
  };
  std::string afterOneRaid;
  // Three visits at home with two raids between them. The first visit isn't measured, because a
  // first raid may create things that rightly stay. The state after one raid is compared with that
  // after two, so only what grows with each raid fails.
  for (int visit = 0; visit < 3; ++visit) {
    log.Clear();
    ASSERT_TRUE(StepUntilHome()) << log.Text();
    // One second lets the shelter settle, so that objects still being created or removed don't
    // blur the comparison.
    for (int i = 0; i < 20; ++i) host.Step(0.05);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0) << log.Text();
    if (visit == 1) afterOneRaid = count();
    if (visit == 2) {
      EXPECT_EQ(count(), afterOneRaid);
      break;
    }
    log.Clear();
    Client().EventManager().Publish(battle::ToBattleButtonClickedEventArgs("Depot"));
    ASSERT_TRUE(StepUntil([&] { return HasLogged("ResultDataExists=True)"); })) << log.Text();
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "UnsubscribeKeysCount mismatch"), 0) << log.Text();
  }
}

TEST_F(GameEntryTest, PlayersWalkThroughTheirShelter) {
  for (const bool isAllowed : {true, false}) {
    log.Clear();
    Start({"--client"}, "Scenes/Logo.scene", {{"shelter.manual_control_character", isAllowed ? "true" : "false"}});
    ASSERT_TRUE(StepUntilHome()) << log.Text();
    engine::World& world = Client().World();
    // In the shelter the player's character has the id 0, unlike in raids, where it is 1.
    const engine::Entity character = battle::BattleSessionAccessPoint::Find(world)->GetPlayerEntity(0);
    const auto place = [&] { return PoseOf(world, character).position; };
    // Holds the key for the given frames, then waits 20 more, about 0.7 seconds, so that the
    // character has come to rest before the way is measured.
    const auto walk = [&](int frames) {
      host.Key("<Keyboard>/w", true);
      const engine::Vec3 start = place();
      for (int i = 0; i < frames; ++i) host.Step(1 / 30.0);
      host.Key("<Keyboard>/w", false);
      for (int i = 0; i < 20; ++i) host.Step(1 / 30.0);
      return Distance(start, place());
    };
    EXPECT_FALSE(world.Get<battle::CharacterState>(character)->ActiveEquipmentId.IsEmpty())
        << "the character has a weapon in hand";
    if (!isAllowed) {
      // Two seconds of walking must lead nowhere. The small tolerance allows for movement by
      // animation or settling.
      EXPECT_LT(walk(60), 0.1f);
      EXPECT_EQ(world.Get<battle::CharacterState>(character)->InteractionAnimationType, 5)
          << "a character that can't walk stands at ease";
      continue;
    }
    EXPECT_GT(walk(30), 0.5f);
    Client().EventManager().Publish(
        ui::EnterShelterModuleEventArgs(meta::TabData{.TabName = meta::ShelterTabId::Inventory}));
    for (int i = 0; i < 20; ++i) host.Step(0.05);
    EXPECT_LT(walk(30), 0.1f) << "an open screen stops the character";
    engine::FindInScenes<ui::ModulesUiController>()->CloseShelterModule();
    for (int i = 0; i < 20; ++i) host.Step(0.05);
    // 600 frames are 20 seconds, long enough to reach a wall from anywhere in the room. Only the
    // walk after it is measured, so the result doesn't depend on how far away the wall was.
    walk(600);
    EXPECT_LT(walk(30), 0.1f) << "a wall stops the character";
    EXPECT_LT(std::abs(place().y), 0.3f) << "the character stays on the floor";
    EXPECT_LT(Length(place()), 15) << "the character can't leave the shelter";
  }
}

TEST_F(GameEntryTest, PlayersSeeTheirStashInTheShelter) {
  Start({"--client"});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  // Searches at each call, because the screen exists only while it is open, and a kept pointer
  // would outlive it.
  const auto stash = [] { return engine::FindInScenes<ui::PageItemsContainerController>(); };
  const auto* hud = engine::FindInScenes<ui::ShelterHudController>();
  ASSERT_TRUE(hud && hud->IsPanelVisible());
  EXPECT_FALSE(stash());
  Client().EventManager().Publish(
      ui::EnterShelterModuleEventArgs(meta::TabData{.TabName = meta::ShelterTabId::Inventory}));
  ASSERT_TRUE(StepUntil(stash)) << log.Text();
  EXPECT_TRUE(stash()->IsPageContainer());
  // The page belongs to an item that lies in the account's inventory, so its owner's parent is the
  // inventory's owner. This tells the stash from other containers shown with the same controller.
  EXPECT_EQ(stash()->ItemsContainer()->Owner()->Parent(), Client().Account().GetInventory()->Owner());
  EXPECT_FALSE(hud->IsPanelVisible());
  auto* root = engine::FindInScenes<ui::ShelterUiController>();
  // The screen has to claim the player's input, or the character would walk about behind it.
  EXPECT_TRUE(root->HandleUserInput());
  EXPECT_FALSE(engine::Camera::Main()) << "the world behind the screen isn't drawn";
  engine::FindInScenes<ui::ModulesUiController>()->CloseShelterModule();
  EXPECT_TRUE(StepUntil([&] { return hud->IsPanelVisible(); }));
  // A message about a task can come up over the shelter, and as long as it is open the screens
  // keep claiming the input that the next wait wants to see released.
  if (const auto* task = engine::FindInScenes<ui::MessageBox>()) task->ConfirmButton().Click();
  EXPECT_TRUE(StepUntil([&] { return !stash() && !root->HandleUserInput(); }));
  EXPECT_TRUE(engine::Camera::Main());
}

TEST_F(GameEntryTest, UpgradeButtonsLeadToTheNextLevelAndBack) {
  Start({"--client"});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  Client().EventManager().Publish(
      ui::EnterShelterModuleEventArgs(meta::TabData{.TabName = meta::ShelterTabId::Inventory}));
  const auto inventory = [] { return engine::FindInScenes<ui::CharacterLootingItemsContainerController>(); };
  ASSERT_TRUE(StepUntil(inventory)) << log.Text();
  const core::UniqueId storeroom = *core::UniqueId::Parse("f0da0000-0000-4000-8000-000000000003");
  // The event names the screen to return to as well as the module to upgrade, which is why closing
  // the page leads back to the inventory.
  Client().EventManager().Publish(ui::UpgradeButtonClickedEventArgs(meta::ShelterTabId::Inventory, storeroom));
  const ui::ModuleBuildHubController* page = nullptr;
  ASSERT_TRUE(StepUntil([&] { return (page = engine::FindInScenes<ui::ModuleBuildHubController>()); }));
  EXPECT_FALSE(inventory());
  // 40 frames are two seconds; a click during the fade could be ignored.
  for (int i = 0; i < 40; ++i) host.Step(0.05);  // the page fades in
  // Only active objects are searched, since hidden parts of the page can hold buttons with the
  // same name.
  for (const ui::ButtonController* button : page->Object().FindAllBelow<ui::ButtonController>(engine::Search::Active))
    if (button->Object().Name() == "Close") button->Click();
  EXPECT_TRUE(StepUntil(inventory)) << "the page closes to the screen before it";
}

// Adds a Press for buttons that are found by the part of the screen and their name. It hides the
// fixture's Press for keys, as a name declared in a derived class does.
struct QuestEntryTest : GameEntryTest {
  // Waits until the player can press the first button with this name in a part of the screen, and presses it.
  template <class Part>
  bool Press(std::string_view name) {
    const auto find = [&]() -> const ui::ButtonController* {
      const Part* part = engine::FindInScenes<Part>();
      if (!part) return nullptr;
      // The first active button with the name decides. If it can't be pressed yet, the search
      // gives null and StepUntil goes on waiting, instead of taking a later button with the same
      // name.
      for (const ui::ButtonController* button : part->Object().template FindAllBelow<ui::ButtonController>())
        if (button->Object().Name() == name && button->Object().IsActiveInHierarchy())
          return button->IsInteractable() ? button : nullptr;
      return nullptr;
    };
    if (!StepUntil(find)) return false;
    for (int i = 0; i < 20; ++i) host.Step(0.05);  // the part fades in
    // Looked up again, because the part may have been rebuilt during the second of waiting and the
    // earlier pointer would be stale. If the button has gone by then, the function returns false.
    const ui::ButtonController* button = find();
    if (button) button->Click();
    return button;
  }
};

TEST_F(QuestEntryTest, AQuestLeadsFromItsAcceptanceToItsReward) {
  Start({"--client"});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  const core::UniqueId twoRepairKits = *core::UniqueId::Parse("9de50000-0000-4000-8000-000000000020");
  // The search includes inactive objects, since these controllers exist before their screens are
  // opened.
  auto& shelter = *engine::FindInScenes<ui::ModulesUiController>(engine::Search::All);
  shelter.EnterShelterModule({.TabName = meta::ShelterTabId::Contracts});
  auto& hub = *engine::FindInScenes<ui::QuestHubController>(engine::Search::All);
  hub.SetSelectedQuest(twoRepairKits);
  ASSERT_TRUE(Press<ui::QuestFullController>("Confirm")) << log.Text();
  // A reference to the account's own lists, so the waits below see each change without fetching
  // them again.
  const meta::AccountQuests& quests =
      Client().CurrentScope().Get<net::AccountManager>().GetAccountContext()->GetAccountQuests();
  const auto isRunning = [&] {
    return std::ranges::count(quests.ActiveQuests, twoRepairKits, &meta::QuestStateCompressed::DataId) > 0;
  };
  ASSERT_TRUE(StepUntil(isRunning)) << log.Text();
  // The quest is selected again after each step, so that the panel shows the button that belongs
  // to the new state: accept, hand in, then take the reward.
  hub.SetSelectedQuest(twoRepairKits);
  ASSERT_TRUE(Press<ui::QuestFullController>("HandIn")) << log.Text();
  // Handing in opens a choice of items, and only its own button delivers them.
  ASSERT_TRUE(Press<ui::MultipleItemsSelectionController>("Confirm")) << log.Text();
  // The reward can be taken only after the account has moved the quest to this list, which happens
  // some frames after the items were delivered.
  ASSERT_TRUE(StepUntil([&] { return !quests.ReadyToGiveRewardQuests.empty(); })) << log.Text();
  hub.SetSelectedQuest(twoRepairKits);
  ASSERT_TRUE(Press<ui::QuestFullController>("Confirm")) << log.Text();
  ASSERT_TRUE(Press<ui::LevelUpAndQuestCompletedController>("Button")) << log.Text();
  EXPECT_TRUE(StepUntil([] { return engine::FindInScenes<ui::ClaimLetterItemsController>(); })) << log.Text();
}

TEST_F(GameEntryTest, PlayersAtHomeSeeEachNewDayOfACalendar) {
  Start({"--client"});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  engine::FindInScenes<ui::ModulesUiController>(engine::Search::All)
      ->EnterShelterModule({.TabName = meta::ShelterTabId::BattlePass});
  // The view data is bound to the screen and changes in place, so one reference is enough for all
  // days.
  const auto& calendar = engine::FindInScenes<ui::BattlePassController>(engine::Search::All)->ViewData();
  for (int day = 0; day < 3; ++day) {
    const auto isShown = [&] {
      // The position is the share of the calendar that has passed. With three days it is 0 on the
      // first, about 0.333 on the second and 0.667 on the third; the tolerance covers rounding.
      return std::abs(calendar.CurrentEventRelativePosition.Value() - static_cast<float>(day) / 3) < 0.01f;
    };
    ASSERT_TRUE(StepUntil(isShown)) << day << log.Text();
    // 24 steps of 3600 seconds move the clock on by one day while the screen stays open.
    for (int hour = 0; hour < 24; ++hour) host.Step(3600);
  }
  EXPECT_TRUE(StepUntil([&] { return calendar.CurrentEventRelativePosition.Value() == 0; }))
      << "no calendar follows the first" << log.Text();
}

TEST_F(GameEntryTest, QuestsAndTheMetaSideSpeakToPlayersAtHome) {
  Start({"--client"});
  ASSERT_TRUE(StepUntilHome());
  const core::LocalizedReference text{"Constants", 1092};
  // The same text is sent by two ways, first as a question from a quest and then as a notification
  // from the account's side. Both have to end in a message box that the player can answer.
  meta::ShowQuestMessageBoxEventArgs question;
  question.Message = text;
  Client().EventManager().Publish(std::move(question));
  Answer("This can't be taken out yet.");
  // The notification is shared, because the event that carries it can be handled after this
  // statement.
  auto notification = std::make_shared<meta::ShowMessageBoxNotification>();
  notification->Message = text;
  Client().EventManager().Publish(meta::NewNotificationsEventArgs({meta::Notification::Create(notification, false)}));
  Answer("This can't be taken out yet.");
}

TEST_F(GameEntryTest, QuestGiversSpeakToPlayersInRaids) {
  Start({"--client_server"}, "Scenes/Yard.scene");
  ASSERT_TRUE(StepUntil([this] { return HasLogged("Received GoInBattleResponse (PlayerId=1;"); })) << log.Text();
  bool isThere = false;
  // Messages can be shown only once the client has reported that the battle is ready, so the test
  // waits for that event before it sends its own.
  Client().EventManager().Subscribe<meta::ReadyForBattleEventArgs>([&](const auto&) { isThere = true; }, this);
  ASSERT_TRUE(StepUntil([&] { return isThere; })) << log.Text();
  Client().EventManager().UnsubscribeByKey(this);
  const auto& people = Client().CurrentScope().Get<meta::INpcBioDataRepository>();
  meta::MessageFromNpcEventArgs words;
  words.SenderId = people.GetAllData().front()->Id;
  words.Message = {"Constants", 1092};
  words.ShowOkButton = true;
  Client().EventManager().Publish(std::move(words));
  const auto banner = [] { return engine::FindInScenes<ui::NpcMessageController>(); };
  // The banner exists for other announcements as well, so the speaker's name has to match before
  // it counts.
  const auto isSpeaking = [&] {  // the announcement of the time left comes first
    return banner() && banner()->Object().FindBelow<engine::Label>()->Text() == "Jonas Reck";
  };
  ASSERT_TRUE(StepUntil(isSpeaking)) << log.Text();
  // The player may tap several times before the banner has gone. The extra calls must neither fail
  // nor bring it back.
  for (int i = 0; i < 3; ++i) banner()->View().Close();
  EXPECT_TRUE(StepUntil([&] { return !banner(); }));
}

TEST_F(GameEntryTest, ShelterCanBeLeftDuringAnyAction) {
  using enum engine::PointerKind;
  // The cases: before leaving, the player does nothing to an item of the stash, taps it, or drags it. Icons are still
  // being made.
  for (const auto action : std::initializer_list<std::optional<engine::PointerKind>>{{}, Click, Press})
    for (const bool isEndOfProgram : {false, true}) {
      // Each of the six combinations starts a program of its own, so nothing from the previous way
      // of leaving can help or disturb.
      log.Clear();
      Start({"--client"});
      ASSERT_TRUE(StepUntilHome()) << log.Text();
      Client().EventManager().Publish(
          ui::EnterShelterModuleEventArgs(meta::TabData{.TabName = meta::ShelterTabId::Inventory}));
      const ui::PageItemsContainerController* stash = nullptr;
      ASSERT_TRUE(StepUntil([&] { return (stash = engine::FindInScenes<ui::PageItemsContainerController>()); }));
      const core::UniqueId itemId = stash->ItemsContainer()->GetItemAtIndex(0)->Id();
      const auto cells = stash->Object().FindAllBelow<ui::ItemView>();
      // Views are matched by the id of the item, because their order below the screen need not be
      // the order in the container.
      const auto cell = std::ranges::find(cells, itemId, &ui::ItemView::ItemId);
      ASSERT_NE(cell, cells.end());
      engine::PointerEvent e;
      if (action) (*cell)->OnPointer(*action, e);
      // Without an action no frame passes, so the icons are still in the making when the shelter
      // is left. Otherwise 0.3 seconds let a press become a drag.
      for (int i = 0; i < 6 && action; ++i) host.Step(0.05);
      const auto* drag = engine::FindInScenes<ui::DraggableItemController>();
      // A dragged item is shown by an active view below the drag controller, and only the press
      // leads to one. The enum's Press is meant here: the using declaration hides the fixture's
      // function of that name.
      EXPECT_EQ(drag->Object().FindBelow<ui::ItemView>(engine::Search::Active) != nullptr, action == Press);
      // Ending the program and ending only the client's loop destroy the scenes along different
      // paths, and both have to survive an unfinished drag.
      if (isEndOfProgram) {
        entry.reset();
      } else {
        Client().SetState(nullptr);
      }
      for (int i = 0; i < 20; ++i) host.Step(0.05);
      // The search includes inactive objects, because pooled views are switched off rather than
      // destroyed and would go unnoticed otherwise.
      EXPECT_FALSE(engine::FindInScenes<ui::ItemView>(engine::Search::All)) << "pools destroy their items, too";
    }
}

TEST_F(GameEntryTest, PlayersPickUpItemsOnTheMap) {
  Start({"--client_server"}, "Scenes/Depot.scene");
  ASSERT_TRUE(StepUntil([&] { return HasLogged("Received GoInBattleResponse (PlayerId=1;"); })) << log.Text();
  engine::World& serverWorld = Server()->World();
  engine::World& clientWorld = Client().World();
  const battle::BattleSession& session = *battle::BattleSessionAccessPoint::Find(serverWorld);
  const battle::BattleSession& clientSession = *battle::BattleSessionAccessPoint::Find(clientWorld);
  ASSERT_TRUE(StepUntil([&] { return CharacterIn(clientWorld); })) << log.Text();

  // A small thing always fits. Some raids begin with nothing but backpacks in view, which may find no room.
  const core::UniqueId careKit = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000025");
  const core::UniqueId itemId = session.ItemsManager().Create(careKit)->Id();
  // The item exists so far only in the server's items. The request puts it on the ground at the
  // player's feet, within reach.
  serverWorld.Create(battle::DroppedItemSpawnRequest{
      .ItemId = itemId, .Position = PoseOf(serverWorld, CharacterIn(serverWorld)).position});
  // Entities differ between the two worlds, so the item's id is what finds the same thing on
  // either side.
  const auto find = [&](const battle::BattleSession& side) { return side.SceneObjectManager().FindItemEntity(itemId); };
  ASSERT_TRUE(StepUntil([&] { return clientWorld.Has<battle::Pickable>(find(clientSession)); })) << log.Text();
  const engine::Entity seen = find(clientSession);
  const auto pickUp = [&](engine::World& world, engine::Entity item) {
    world.Add(item, battle::Interaction{.CharacterEntity = CharacterIn(world),
                                        .PlayerId = 1,
                                        .Action = battle::InteractionAction::kPickUp,
                                        .Tick = serverWorld.Tick()});
  };
  // Only the client is told first. One frame later it must show the pickup as a prediction, before
  // the server knows of it.
  pickUp(clientWorld, seen);
  host.Step(0.05);
  EXPECT_TRUE(clientWorld.Has<battle::PickupPredictionState>(seen)) << log.Text();
  // Now the server carries out the pickup. The client's entity disappears, and the item has to be
  // in somebody's equipment on the server, not just gone from the map.
  pickUp(serverWorld, find(session));
  ASSERT_TRUE(StepUntil([&] { return !clientWorld.Exists(seen); })) << log.Text();
  EXPECT_TRUE(session.FindEquipmentContainingItem(itemId));
}

TEST_F(GameEntryTest, PlayersTakeItemsOutOfACrate) {
  Start({"--client_server"}, "Scenes/Depot.scene");
  ASSERT_TRUE(StepUntil([&] { return HasLogged("Received GoInBattleResponse (PlayerId=1;"); })) << log.Text();
  engine::World& serverWorld = Server()->World();
  engine::World& clientWorld = Client().World();
  const battle::BattleSession& serverSession = *battle::BattleSessionAccessPoint::Find(serverWorld);
  engine::Entity crate;  // the client's entity; empty crates are skipped
  ASSERT_TRUE(StepUntil([&] {
    Each(clientWorld.NewQuery().All<battle::DroppedItem, battle::Inspectable, battle::ItemLink>(), [&](auto entity) {
      // Whether a crate holds anything is asked of the server's items, so the choice doesn't
      // depend on what the client has been told before a search. The last suitable crate is kept.
      const items::Item* item = serverSession.ItemsManager().Find(clientWorld.Get<battle::DroppedItem>(entity)->Id);
      if (item && item->Container()->ItemsCount() > 0) crate = entity;
    });
    return crate && CharacterIn(clientWorld);
  })) << log.Text();

  // The player is moved on the server, which has the final say about positions. One second lets
  // the client follow before it starts to search.
  serverWorld.Get<engine::Position>(CharacterIn(serverWorld))->value = PoseOf(clientWorld, crate).position;
  for (int i = 0; i < 20; ++i) host.Step(0.05);
  const auto search = [&](engine::Entity found) {
    clientWorld.Add(found, battle::Interaction{.CharacterEntity = CharacterIn(clientWorld),
                                               .PlayerId = 1,
                                               .Action = battle::InteractionAction::kInspect});
  };
  search(crate);
  const auto screen = [] { return engine::FindInScenes<ui::CharacterLootingItemsContainerController>(); };
  const items::IItemsContainer& contents = *clientWorld.Get<battle::ItemLink>(crate)->Item->Container();
  ASSERT_TRUE(StepUntil([&] { return screen() && screen()->IsVisible(); })) << log.Text();
  // The screen opens before the search has finished; the contents count as known only after it.
  ASSERT_TRUE(StepUntil([&] { return contents.IsInspected(); })) << log.Text();
  ASSERT_GT(contents.ItemsCount(), 0);
  const core::UniqueId itemId = contents.GetItemAtIndex(0)->Id();
  EXPECT_FALSE(engine::FindInScenes<ui::SellItemController>()) << "crates don't buy items";
  const ui::ButtonController* take = nullptr;
  ASSERT_TRUE(StepUntil([&] {
    const auto* list = engine::FindInScenes<ui::ListItemsContainerController>();
    for (const ui::ButtonController* button : list->Object().FindAllBelow<ui::ButtonController>())
      if (!take && button->Object().Name() == "Take" && button->Object().IsActiveInHierarchy()) take = button;
    return take;
  })) << log.Text();
  take->Click();
  EXPECT_TRUE(StepUntil([&] { return serverSession.FindEquipmentContainingItem(itemId) != nullptr; })) << log.Text();

  // Counts how often the screen reports the end of the action. Adding the comparison adds 1 for a
  // match and 0 otherwise.
  int finished = 0;
  const engine::Subscription closing =
      engine::FindInScenes<ui::InGameUiController>()->UiEvents.Subscribe([&](const ui::InGameUiEventArgs& eventArgs) {
        finished += eventArgs.Type == ui::InGameUiEventArgs::EventType::ActionFinished;
      });
  Press("<Keyboard>/escape");
  // Two seconds, in which a late answer of the server could open the screen once more.
  for (int i = 0; i < 40; ++i) host.Step(0.05);
  EXPECT_FALSE(screen() && screen()->IsVisible()) << "the closed screen has opened again";
  EXPECT_EQ(finished, 1);
  // The client may have ended the search only for itself, so both worlds are asked whether the
  // character is free again.
  for (engine::World* world : {&clientWorld, &serverWorld})
    EXPECT_EQ(world->Get<battle::CharacterState>(CharacterIn(*world))->Action, battle::CharacterBase::Action::None);
  // One search must lead to one operation; a second would mean that closing the screen or taking
  // the item has started it again.
  EXPECT_EQ(log.Count(engine::LogLevel::Info, "Execute (playerId=1): InspectItemsContainerContinuousOperation"), 1);
  Press("<Keyboard>/i");
  const auto* equipment = engine::FindInScenes<ui::CharacterEquipmentController>();
  ASSERT_TRUE(equipment);
  EXPECT_TRUE(equipment->IsVisible());
  Press("<Keyboard>/i");
  EXPECT_FALSE(equipment->IsVisible());

  // The player taps a notification about a quest.
  Client().EventManager().Publish(ui::QuestNotificationClickedEvent(core::UniqueId::Empty));
  EXPECT_TRUE(StepUntil([] { return engine::FindInScenes<ui::QuestHubController>(); })) << log.Text();
  Press("<Keyboard>/escape");

  // A player who returns after a lost connection gets new equipment. The crate's items have to be offered for it.
  const core::UniqueId crateId = contents.OwnerId();
  log.Clear();
  net::BattleServerConnection(clientWorld).Disconnect();
  ASSERT_TRUE(StepUntil([&] { return HasLogged("Received GoInBattleResponse (PlayerId=1;"); })) << log.Text();
  // Fetched again for the same reason as the entities: the session in use before belongs to the
  // lost connection.
  const battle::BattleSession& session = *battle::BattleSessionAccessPoint::Find(clientWorld);
  ASSERT_TRUE(StepUntil([&] {
    return CharacterIn(clientWorld) &&
           clientWorld.Has<battle::Inspectable>(session.SceneObjectManager().FindItemEntity(crateId));
  })) << log.Text();
  for (int i = 0; i < 20; ++i) host.Step(0.05);
  search(session.SceneObjectManager().FindItemEntity(crateId));
  EXPECT_TRUE(StepUntil([&] { return screen() && screen()->IsVisible(); })) << log.Text();
}

// Sets the status of the player's left leg on the server.
static void HurtLeftLeg(engine::World& serverWorld, items::BodyPartStatus status) {
  constexpr int32_t kLeftLeg = 3;
  battle::CharacterHealthDataProvider health(*battle::BattleSessionAccessPoint::Find(serverWorld), 1);
  // The state is read, changed and written back, so that everything but the status stays as it
  // was. If the character has no such part, value() throws and the test fails.
  items::BodyPartState state = health.TryGetBodyPartState(kLeftLeg).value();
  state.Status = status;
  health.SetBodyPartState(kLeftLeg, state);
}

TEST_F(GameEntryTest, HudMarksHurtBodyParts) {
  // Without guards nobody else can hurt the player, so the marks come from this test alone.
  Start({"--client_server"}, "Scenes/Depot.scene", {{"ai.spawn_enabled", "false"}});
  ASSERT_TRUE(StepUntil([&] { return CharacterIn(Client().World()); })) << log.Text();
  for (int i = 0; i < 20; ++i) host.Step(0.05);
  // The visible marks, with the objects that they are on.
  const auto marks = [] {
    // Names each mark by its parent and itself, such as LeftLegMarks/Leaking, so that a comparison
    // of texts shows both which marks are there and where.
    std::string shown;
    const auto* screens = engine::FindInScenes<ui::UiManager>();
    for (const auto* mark : screens->Object().FindAllBelow<ui::BodyPartStatusEffectElementView>(engine::Search::Active))
      shown += mark->Object().Parent()->Name() + "/" + mark->Object().Name() + " ";
    return shown;
  };
  EXPECT_EQ(marks(), "");
  HurtLeftLeg(Server()->World(), items::BodyPartStatus::Leaking);
  const char* text = "Left leg: it leaks.";
  const auto isTold = [&] {
    const auto* banner = engine::FindInScenes<ui::NpcMessageController>();
    const auto labels = banner ? banner->Object().FindAllBelow<engine::Label>() : std::vector<engine::Label*>();
    return std::ranges::any_of(labels, [&](const auto* label) { return label->Text() == text; });
  };
  EXPECT_TRUE(StepUntil(isTold)) << log.Text();
  // The leak shows twice: at the leg itself and as a summary for the whole body.
  EXPECT_EQ(marks(), "LeftLegMarks/Leaking Body/Leaking ");
  EXPECT_TRUE(StepUntil([&] { return !isTold(); }));
  // Watches for five more seconds, in which the leak goes on, for the banner to come back.
  for (int i = 0; i < 100; ++i) {
    host.Step(0.05);
    ASSERT_FALSE(isTold()) << "the leak is announced once";
  }

  const engine::SceneObject& button = *engine::FindInScenes<ui::InGameHudController>()->Object().FindChild("Leak");
  EXPECT_TRUE(button.IsActiveSelf());
  // The button shows an item, and that must be a real repair kit of the client's session, not just
  // an icon.
  const items::Item* kit = battle::BattleSessionAccessPoint::Find(Client().World())
                               ->ItemsManager()
                               .Find(button.FindBelow<ui::ItemView>()->ItemId());
  EXPECT_TRUE(kit && kit->HasComponent<items::RepairKitComponent>());
  const auto isRunning = [&] { return button.FindChild("Ring")->IsActiveInHierarchy(); };
  EXPECT_FALSE(isRunning());
  // The key is held until the repair has begun, since a short press might fall between two frames
  // that read the input.
  host.Key("<Keyboard>/j", true);
  EXPECT_TRUE(StepUntil(isRunning)) << log.Text();
  host.Key("<Keyboard>/j", false);
  EXPECT_TRUE(StepUntil([&] { return marks().empty(); })) << log.Text();
  for (int i = 0; i < 10; ++i) host.Step(0.05);
  // When the marks have gone, both the running ring and the offer to repair have to go with them.
  EXPECT_FALSE(isRunning() || button.IsActiveSelf());

  // The flags are combined, so the leg leaks and is out of order at the same time. The leak has to
  // be repaired first.
  HurtLeftLeg(Server()->World(), items::BodyPartStatus::Leaking | items::BodyPartStatus::Disabled);
  EXPECT_TRUE(StepUntil([&] { return button.IsActiveSelf(); })) << log.Text();
  host.Key("<Keyboard>/j", true);
  EXPECT_TRUE(StepUntil([&] { return marks().find("Leaking") == std::string::npos; }))
      << "a leak that goes on would put the part out of order again right after its restart: " << marks();
}

TEST_F(GameEntryTest, PlayersOpenBodiesWithoutASearch) {
  Start({"--client_server"}, "Scenes/Depot.scene");
  engine::World& serverWorld = Server()->World();
  engine::World& clientWorld = Client().World();
  // The first guard to appear gets the player id 2, after the player's 1. The same id finds it in
  // either world.
  const auto guardIn = [](engine::World& world) {
    const auto* session = battle::BattleSessionAccessPoint::Find(world);
    return session ? session->GetPlayerEntity(2) : engine::Entity();
  };
  ASSERT_TRUE(StepUntil([&] { return guardIn(serverWorld) && IsInRaid(clientWorld); })) << log.Text();
  // Kills the guard with one hit on the server. The player is named as the assaulter, so the hit
  // marks and the experience checked below are the player's.
  serverWorld.Create(battle::DamageEvent{.Target = guardIn(serverWorld),
                                         .Assaulter = CharacterIn(serverWorld),
                                         .Tick = serverWorld.Tick(),
                                         .DamageData = {.InstantKill = true, .Damage = 500}});
  ASSERT_TRUE(StepUntil([&] { return clientWorld.Has<battle::Inspectable>(guardIn(clientWorld)); })) << log.Text();
  // The player is put 0.8 units beside the body, near enough to reach it without standing inside
  // it.
  serverWorld.Get<engine::Position>(CharacterIn(serverWorld))->value =
      PoseOf(serverWorld, guardIn(serverWorld)).position + engine::Vec3{0.8f, 0, 0};
  EXPECT_TRUE(StepUntil([&] {
    return battle::FindCompanion(clientWorld, guardIn(clientWorld))->Layer() == engine::FindLayer("OutlineDefault");
  })) << "the body is highlighted";
  clientWorld.Add(guardIn(clientWorld), battle::Interaction{.CharacterEntity = CharacterIn(clientWorld),
                                                            .PlayerId = 1,
                                                            .Action = battle::InteractionAction::kInspect});
  const auto screen = [] { return engine::FindInScenes<ui::CharacterLootingController>(); };
  ASSERT_TRUE(StepUntil([&] { return screen() && screen()->IsVisible(); })) << log.Text();
  // A crate has to be searched first, but a body must open at once, so that operation may not
  // appear in the log.
  EXPECT_FALSE(HasLogged("InspectItemsContainerContinuousOperation"));

  const engine::SceneObject& mark = engine::FindInScenes<ui::HitRegistrationController>(engine::Search::All)->Object();
  // The marks add up the damage, so a hit that was counted twice would read 1000.
  EXPECT_EQ(mark.FindChild("Damage")->FindBelow<engine::Label>()->Text(), "500") << "a hit counts once";
  EXPECT_EQ(mark.FindChild("Experience")->FindBelow<engine::Label>()->Text(), "+50 XP");

  // Asks the server, so that the swap counts only when it has really happened there and isn't just
  // shown by the client.
  const auto vestOf = [&](int32_t playerId) {
    const items::Equipment* equipment =
        battle::BattleSessionAccessPoint::Find(serverWorld)->GetPlayerEquipment(playerId);
    const items::Item* vest = equipment->GetItemFromSlot(items::EquipmentSlotType::AssaultVest);
    return vest ? vest->Id() : core::UniqueId();
  };
  const core::UniqueId own = vestOf(1), looted = vestOf(2);
  ASSERT_FALSE(own.IsEmpty() || looted.IsEmpty());
  // The type_identity argument carries the kind of view, because a template argument of a lambda
  // can't be given in the usual way when it is called.
  const auto tap = [&]<class View>(std::type_identity<View>, const auto& isMeant) {
    for (View* view : screen()->Object().FindAllBelow<View>(engine::Search::Active))
      if (isMeant(*view)) {
        engine::PointerEvent e;
        // Returns after the first match. The tap may rebuild the views, and the rest of the list
        // could then be stale.
        return view->OnPointer(engine::PointerKind::Click, e);
      }
    ADD_FAILURE() << "no such view is shown";
  };
  // The first tap selects the player's own vest; only then is there something that the button can
  // swap.
  tap(std::type_identity<ui::ItemView>(), [&](const ui::ItemView& view) { return view.ItemId() == own; });
  host.Step(0.05);
  tap(std::type_identity<ui::ItemReceiverView>(),
      [](const ui::ItemReceiverView& button) { return button.Object().Name() == "Swap"; });
  EXPECT_TRUE(StepUntil([&] { return vestOf(1) == looted && vestOf(2) == own; })) << log.Text();

  // A weak blow without an assaulter, whose stun lasts between 3 and 3 seconds, so exactly 3. It
  // is the stun and not the damage of 1 that has to close the screen.
  serverWorld.Create(battle::DamageEvent{
      .Target = CharacterIn(serverWorld),
      .Tick = serverWorld.Tick(),
      .DamageData = {.IsMeleeDamage = true, .Damage = 1},
      .DamageEffectData = {.EnableStunEffect = true, .StunEffectSettings = {.DurationRange = {3, 3}}}});
  EXPECT_TRUE(StepUntil([&] { return !screen() || !screen()->IsVisible(); }))
      << "a stun closes the screen" << log.Text();
}

TEST_F(GameEntryTest, PlayersEmptyTheirRifleAndReloadIt) {
  Start({"--client_server"}, "Scenes/Depot.scene",  // or guards may come and kill the shooter
        {{"ai.detecting_from_sight_disable", "true"}, {"ai.detecting_from_sound_disable", "true"}});
  ASSERT_TRUE(StepUntil([&] { return HasLogged("Received GoInBattleResponse (PlayerId=1;"); })) << log.Text();
  engine::World& serverWorld = Server()->World();
  engine::World& clientWorld = Client().World();
  const auto weaponIn = [](engine::World& world) -> const battle::WeaponPredictedState* {
    const auto* link = world.Get<battle::WeaponLink>(CharacterIn(world));
    return link ? world.Get<battle::WeaponPredictedState>(link->Value) : nullptr;
  };
  // The client predicts its shots, so its count can run ahead of the server's. Only when both
  // agree is the magazine in the expected state.
  const auto hasAmmo = [&](int32_t count) {
    const auto *seen = weaponIn(clientWorld), *real = weaponIn(serverWorld);
    return seen && real && seen->AmmoInClip == count && real->AmmoInClip == count;
  };
  ASSERT_TRUE(StepUntil([&] { return hasAmmo(30); })) << log.Text();
  // Kept from before the shooting, to find the emptied magazine again after the reload has
  // replaced it.
  const core::UniqueId magazineId = weaponIn(clientWorld)->MagazineId;
  const auto isLoud = [] {  // whether the last bar of the noise indicator is lit
    const auto* noise = engine::FindInScenes<ui::NoiseIndicatorController>();
    return noise && noise->Object().FindChild("Track4")->FindChild("Bar")->Find<engine::Image>()->Alpha() == 1;
  };
  EXPECT_FALSE(isLoud());
  host.Key("<Mouse>/leftButton", true);
  ASSERT_TRUE(StepUntil([&] { return hasAmmo(0); })) << log.Text();
  host.Key("<Mouse>/leftButton", false);
  EXPECT_TRUE(isLoud());
  // Three seconds without a shot, in which the noise has to die down.
  for (int i = 0; i < 60; ++i) host.Step(0.05);
  EXPECT_FALSE(isLoud());
  host.Key("<Keyboard>/r", true);
  ASSERT_TRUE(StepUntil([&] { return hasAmmo(30); })) << log.Text();
  host.Key("<Keyboard>/r", false);
  // Four more seconds show that the count stays at 30 after the reload, and that a late correction
  // from the server doesn't change it.
  for (int i = 0; i < 80; ++i) host.Step(0.05);
  EXPECT_TRUE(hasAmmo(30)) << log.Text();
  for (engine::World* world : {&clientWorld, &serverWorld}) {
    // The old magazine has to exist on both sides, be empty there and lie somewhere other than in
    // the weapon.
    const items::Item* old = battle::BattleSessionAccessPoint::Find(*world)->ItemsManager().Find(magazineId);
    ASSERT_TRUE(old);
    EXPECT_EQ(old->GetComponent<items::MagazineComponent>()->CartridgesLeft(), 0);
    EXPECT_FALSE(old->Parent()->HasComponent<items::FirearmComponent>()) << "the empty magazine goes into the rig";
  }

  // From now on there are only loose cartridges. Each takes nearly a second to load.
  const auto hold = [&](const char* key, int frames) {
    host.Key(key, true);
    for (int i = 0; i < frames; ++i) host.Step(0.05);
    host.Key(key, false);
    for (int i = 0; i < 5; ++i) host.Step(0.05);
  };
  hold("<Mouse>/leftButton", 30);
  const int32_t left = weaponIn(clientWorld)->AmmoInClip;
  // Enough room must be left in the magazine. With 24 cartridges six more have to be loaded,
  // nearly six seconds, so the reload is still running when the next steps interrupt it.
  ASSERT_LT(left, 25);
  hold("<Keyboard>/r", 2);
  // One cartridge more on both sides shows that they are loaded one by one and that the first has
  // arrived.
  ASSERT_TRUE(StepUntil([&] { return hasAmmo(left + 1); })) << log.Text();

  const auto* screens = engine::FindInScenes<ui::CharacterTabsController>();
  hold("<Mouse>/leftButton", 1);  // ends the reload
  for (int i = 0; i < 30; ++i) host.Step(0.05);
  // The screen is asked for one to four frames after the key for the reload goes down, since it
  // must open at whatever stage the reload has reached.
  for (int wait = 0; wait < 4; ++wait) {
    host.Key("<Keyboard>/r", true);
    host.Step(0.05);
    host.Key("<Keyboard>/r", false);
    for (int i = 0; i < wait; ++i) host.Step(0.05);
    hold("<Keyboard>/i", 1);
    EXPECT_TRUE(StepUntil([&] { return screens->IsVisible(); })) << "I, " << wait << " frames after R";
    hold("<Keyboard>/i", 1);
    EXPECT_FALSE(screens->IsVisible());
  }
  // Starts loading again and then asks for the pistol. After 2.5 seconds both worlds must agree on
  // the weapon in hand, so neither side may have finished the loading first.
  hold("<Keyboard>/r", 2);
  hold("<Keyboard>/1", 2);
  for (int i = 0; i < 50; ++i) host.Step(0.05);
  const core::UniqueId pistol =
      Client().Account().GetEquipment()->GetItemFromSlot(items::EquipmentSlotType::Handgun)->Id();
  for (engine::World* world : {&clientWorld, &serverWorld})
    EXPECT_EQ(world->Get<battle::CharacterState>(CharacterIn(*world))->ActiveEquipmentId, pistol)
        << "changing the weapon interrupts the loading";
}

TEST_F(GameEntryTest, GuardsGoTheirRounds) {
  Start({"--client_server"}, "Scenes/Depot.scene");
  engine::World& world = Server()->World();
  const engine::EntityQuery places = world.NewQuery().All<battle::AIPlayerSpawnPoint>();
  const engine::EntityQuery guards = world.NewQuery().All<battle::CharacterBotOwner>();
  // Pairs of a spawn place and the number of a waypoint on its round. The set counts each waypoint
  // once, however often guards pass it.
  std::set<std::pair<uint32_t, int32_t>> visited;
  const auto visit = [&](engine::Entity place) {
    const battle::AIPlayerSpawnPoint& point = *world.Get<battle::AIPlayerSpawnPoint>(place);
    const auto* waypoints = world.Get<battle::SpawnPointWaypointsList>(point.PatrolWaypointsEntity);
    if (!waypoints || !point.LastSpawnTick) return;  // new players don't meet all bots
    Each(guards, [&](engine::Entity guard) {
      // A guard within 1 unit of a waypoint has visited it. This is checked in each round of the
      // wait, since guards are seen there only in passing.
      for (int32_t i = 0; i < waypoints->Count(); ++i)
        if (Distance(PoseOf(world, guard).position, (*waypoints)[i].Position) < 1) visited.emplace(place.index, i);
    });
  };
  EXPECT_TRUE(StepUntil([&] {
    Each(places, visit);
    // The wait ends when 17 different waypoints have been reached; otherwise the number reached is
    // printed with the failure.
    return visited.size() == 17;
  })) << visited.size();
}

TEST_F(GameEntryTest, GuardsShootAndCountAsKills) {
  Start({"--client_server"}, "Scenes/Depot.scene");
  ASSERT_TRUE(StepUntil([&] { return HasLogged("Received GoInBattleResponse (PlayerId=1;"); })) << log.Text();
  engine::World& world = Server()->World();
  const battle::BattleSession& session = *battle::BattleSessionAccessPoint::Find(world);
  std::vector<engine::Entity> guards;
  // The link to a weapon is required as well, because a guard that is still being equipped
  // couldn't shoot.
  ASSERT_TRUE(StepUntil([&] {
    guards = engine::EntityQuery(world.NewQuery().All<battle::CharacterBotOwner, battle::WeaponLink>()).ToList();
    return guards.size() == 3 && session.GetPlayerEntity(1);
  })) << log.Text();

  const engine::Entity player = session.GetPlayerEntity(1), guard = guards[0];
  const float health = world.Get<battle::HealthState>(player)->Health;
  const engine::Pose post = PoseOf(world, guard);
  // Places the player 4 units in front of the guard, in the direction it looks. A guard at (10, 0,
  // 5) without rotation would have the player at (10, 0, 9).
  world.Get<engine::Position>(player)->value = post.position + Rotate(post.rotation, {0, 0, 4});
  bool haveHeardWhistle = false;
  EXPECT_TRUE(StepUntil([&] {
    // The whistle is short and may be over before the first hit, so it is noted in each round
    // instead of being asked for at the end.
    haveHeardWhistle |= IsPlaying("Whistle");
    return world.Get<battle::HealthState>(player)->Health < health;
  })) << log.Text();
  EXPECT_TRUE(haveHeardWhistle);
  world.Create(battle::DamageEvent{
      .Target = guard, .Assaulter = player, .Tick = world.Tick(), .DamageData = {.InstantKill = true, .Damage = 500}});
  ASSERT_TRUE(StepUntil([&] { return world.Has<battle::IsDeadState>(guard); })) << log.Text();
  const meta::BattlePlayerStatistics* statistics = session.GetPlayerStatistics(1);
  ASSERT_TRUE(statistics);
  // The statistics are updated after the death, so they get a wait of their own.
  EXPECT_TRUE(StepUntil([&] { return statistics->GetRawData().KilledEntities == 1; })) << log.Text();
  EXPECT_TRUE(HasLogged(", Experience for kill 50")) << log.Text();
}

TEST_F(GameEntryTest, KnifeHitShowsSparks) {
  Start({"--client_server"}, "Scenes/Depot.scene");
  ASSERT_TRUE(StepUntil([&] { return HasLogged("Received GoInBattleResponse (PlayerId=1;"); })) << log.Text();
  engine::World& serverWorld = Server()->World();
  engine::World& clientWorld = Client().World();
  // The key is held until the client has the knife in hand; only then can the attack below be one
  // with the knife.
  host.Key("<Keyboard>/4", true);
  ASSERT_TRUE(StepUntil([&] {
    const auto* link = clientWorld.Get<battle::WeaponLink>(CharacterIn(clientWorld));
    return link && clientWorld.Has<battle::MeleeWeaponTag>(link->Value);
  })) << log.Text();
  host.Key("<Keyboard>/4", false);
  engine::Entity bot;
  const battle::BattleSession& session = *battle::BattleSessionAccessPoint::Find(serverWorld);
  ASSERT_TRUE(StepUntil([&] {
    // Bots get ids after the player's, but not always the same ones, so the first that exists is
    // taken.
    for (int32_t id = 2; id < 20 && !bot; ++id) bot = session.GetPlayerEntity(id);
    return bot != engine::Entity();
  })) << log.Text();
  // Sparks that were there already would make the wait below succeed without a hit.
  ASSERT_FALSE(engine::FindObject("Sparks"));
  host.Key("<Mouse>/leftButton", true);
  EXPECT_TRUE(StepUntil([&] {
    const engine::Entity player = CharacterIn(serverWorld);
    // The bot is put one unit ahead along the line of aim in each round, because it would
    // otherwise walk out of the knife's reach. The button stays down meanwhile.
    const engine::Vec3 ahead = engine::ForwardOf(serverWorld.Get<battle::AimingState>(player)->AimRotation());
    serverWorld.Get<engine::Position>(bot)->value = serverWorld.Get<engine::Position>(player)->value + ahead;
    return engine::FindObject("Sparks");
  })) << log.Text();
}

TEST_F(GameEntryTest, PlayersSeeThatTheyAreHit) {
  Start({"--client_server"}, "Scenes/Depot.scene");
  engine::World& serverWorld = Server()->World();
  ASSERT_TRUE(StepUntil([&] { return CharacterIn(serverWorld) && IsInRaid(Client().World()); })) << log.Text();
  const engine::RenderFeature& effect = *engine::FindFeature("OnScreenDamage");
  // One second for the effects of the arrival to end, so that the check for no effect means
  // something.
  for (int i = 0; i < 20; ++i) host.Step(0.05);
  EXPECT_FALSE(effect.IsEnabled());
  serverWorld.Create(battle::DamageEvent{.Target = CharacterIn(serverWorld),
                                         .Tick = serverWorld.Tick(),
                                         .DamageData = {.IsMeleeDamage = true, .Damage = 5}});
  // Both edges are needed: the effect has to come with the hit and also fade by itself.
  EXPECT_TRUE(StepUntil([&] { return effect.IsEnabled(); })) << log.Text();
  EXPECT_TRUE(StepUntil([&] { return !effect.IsEnabled(); }));
}

TEST_F(GameEntryTest, PlayersSeeTheirWeaponsAndWhereShotsComeFrom) {
  Start({"--client_server"}, "Scenes/Depot.scene");
  ASSERT_TRUE(StepUntil([&] { return IsInRaid(Client().World()); })) << log.Text();
  const ui::InGameHudView& view = engine::FindInScenes<ui::InGameHudController>()->View();
  const items::Equipment& equipment = *Client().Account().GetEquipment();
  using enum items::EquipmentSlotType;
  // The slots of the HUD are numbered 0 for the primary weapon, 2 for the handgun and 3 for the
  // knife. Each must show the very item that the equipment holds.
  for (const auto& [slot, index] : {std::pair(PrimaryWeapon, 0), {Handgun, 2}, {MeleeWeapon, 3}}) {
    ASSERT_TRUE(equipment.GetItemFromSlot(slot)) << index;
    EXPECT_EQ(view.GetEquipmentSlotItemView(index).ItemId(), equipment.GetItemFromSlot(slot)->Id()) << index;
  }
  EXPECT_FALSE(view.GetEquipmentSlotItemView(4).IsVisible());

  engine::World& serverWorld = Server()->World();
  const battle::BattleSession& session = *battle::BattleSessionAccessPoint::Find(serverWorld);
  engine::Entity bot;
  ASSERT_TRUE(StepUntil([&] {
    for (int32_t id = 2; id < 20 && !bot; ++id) bot = session.GetPlayerEntity(id);
    return bot != engine::Entity();
  })) << log.Text();
  // Puts the bot five units behind the player as the camera looks. The height is left out of the
  // direction, so a camera that looks down doesn't move the bot off the ground.
  const auto placeBotBehind = [&] {
    const engine::Vec3 ahead = engine::Camera::Main()->GetTransform().Forward();
    serverWorld.Get<engine::Position>(bot)->value =
        serverWorld.Get<engine::Position>(CharacterIn(serverWorld))->value - engine::Vec3{ahead.x, 0, ahead.z} * 5;
  };
  // The bot walks on by itself, so it is put back before each frame. One second lets the client
  // learn its place before the hit comes.
  for (int i = 0; i < 20; ++i) {
    placeBotBehind();
    host.Step(0.05);
  }
  serverWorld.Create(battle::DamageEvent{.Target = CharacterIn(serverWorld),
                                         .Assaulter = bot,
                                         .Tick = serverWorld.Tick(),
                                         .Direction = {0, 0, 1},
                                         .DamageData = {.IsMeleeDamage = true, .Damage = 5}});
  const ui::DamageDirectionView* arrow = nullptr;
  ASSERT_TRUE(StepUntil([&] {
    placeBotBehind();
    return arrow = engine::FindInScenes<ui::DamageDirectionView>();
  })) << log.Text();
  // An arrow that points straight down turns the up vector to y = -1. A limit of -0.8 allows about
  // 37 degrees to either side.
  EXPECT_LT(engine::Rotate(arrow->GetTransform().LocalRotation(), engine::Vec3::Up()).y, -0.8f)
      << "a hit from behind is shown by an arrow that points down";
}

TEST_F(GameEntryTest, PlayersComeBackAfterALostConnection) {
  Start({"--client_server"}, "Scenes/Yard.scene");
  ClientGameLoop& client = Client();
  ASSERT_TRUE(StepUntil([&] { return CharacterIn(client.World()); })) << log.Text();
  // A weak pointer doesn't keep the item alive, so it can show later whether everything else has
  // let go of it.
  const std::weak_ptr<items::Item> former = client.World().Get<battle::ItemLink>(CharacterIn(client.World()))->Item;
  for (int i = 0; i < 100; ++i) host.Step(0.05);  // the loading screen fades out
  // Opens and closes the screen once, so that it exists and has seen the old equipment before the
  // connection is lost.
  Press("<Keyboard>/i");
  ASSERT_TRUE(engine::FindInScenes<ui::CharacterEquipmentController>());
  Press("<Keyboard>/i");
  log.Clear();
  net::BattleServerConnection(client.World()).Disconnect();
  ASSERT_TRUE(StepUntil([&] { return HasLogged("Network connection restored"); })) << log.Text();
  ASSERT_TRUE(StepUntil([&] { return HasLogged("Received GoInBattleResponse (PlayerId=1;"); })) << log.Text();
  EXPECT_TRUE(client.Account().GetEquipment());
  EXPECT_EQ(client.Account().GetCounters().GetValue(items::CounterType::SessionNumber), 1)
      << "a reconnect doesn't count as another raid";
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Item already exist"), 0) << log.Text();
  EXPECT_TRUE(former.expired()) << "the item of the lost connection is gone";
  // The server sends the character's item again.
  ASSERT_TRUE(StepUntil([&] { return CharacterIn(client.World()); })) << log.Text();
  for (int i = 0; i < 20; ++i) host.Step(0.05);
  const items::Item& character = *client.World().Get<battle::ItemLink>(CharacterIn(client.World()))->Item;
  // The character's item must lie in the container that stands for worn equipment, which also
  // leads back to the equipment itself.
  const auto* worn = dynamic_cast<const items::EquipmentContainerAdapter*>(character.Container());
  ASSERT_TRUE(worn);
  items::Equipment& equipment = *client.Account().GetEquipment();
  // The addresses are compared, since an equal copy wouldn't do: changes made through the account
  // have to reach the character.
  EXPECT_EQ(&worn->Equipment(), &equipment);

  // The screens have forgotten the old equipment: the panel of a quest's reward asks them whether the player wears it.
  Press("<Keyboard>/o");
  const auto rewards = engine::FindInScenes<ui::QuestFullController>()->Object().FindAllBelow<ui::ItemView>();
  // Views without an item are empty places in the panel and are skipped.
  const auto reward = std::ranges::find_if(rewards, [](const auto* view) { return !view->ItemId().IsEmpty(); });
  ASSERT_NE(reward, rewards.end());
  engine::PointerEvent tap;
  (*reward)->OnPointer(engine::PointerKind::Click, tap);
  Press("<Keyboard>/o");

  // All screens show the new equipment.
  const items::Item& pistol = *equipment.GetItemFromSlot(items::EquipmentSlotType::Handgun);
  // Takes the id by value, because the pistol is removed from the equipment below. Only active
  // views count, so an item left on a hidden view isn't taken for one on screen.
  const auto isShownIn = [id = pistol.Id()](const engine::Component& screen) {
    const auto views = screen.Object().FindAllBelow<ui::ItemView>(engine::Search::Active);
    return std::ranges::any_of(views, [&](const auto* view) { return view->ItemId() == id; });
  };
  const auto& hud = *engine::FindInScenes<ui::InGameHudController>();
  EXPECT_TRUE(isShownIn(hud));
  Press("<Keyboard>/i");
  const ui::CharacterEquipmentController* screen = nullptr;
  ASSERT_TRUE(StepUntil([&] { return (screen = engine::FindInScenes<ui::CharacterEquipmentController>()); }));
  EXPECT_TRUE(StepUntil([&] { return isShownIn(*screen); }));
  // Taking the pistol out of the new equipment must change the screens. If one of them still
  // listened to the old equipment, it would go on showing the pistol.
  equipment.RemoveItem(pistol);
  for (int i = 0; i < 20; ++i) host.Step(0.05);
  EXPECT_FALSE(isShownIn(*screen));
  Press("<Keyboard>/i");
  for (int i = 0; i < 20; ++i) host.Step(0.05);
  EXPECT_FALSE(isShownIn(hud));
}

TEST_F(GameEntryTest, PlayersAreAskedBeforeTheyGiveUp) {
  Start({"--client_server"}, "Scenes/Depot.scene");
  engine::World& world = Client().World();
  const auto toggleMenu = [&] {
    host.Key("<Keyboard>/escape", true);
    host.Step(0.05);
    host.Key("<Keyboard>/escape", false);
  };
  const auto clickLeave = [&] {
    toggleMenu();
    engine::FindObject("Leave")->Find<ui::ButtonController>()->Click();
  };
  // Waits half a second, so that the input of the step before has taken effect, and then reads the
  // velocity that the client commands. The key for walking is held all the time, so only an open
  // menu or question can make it zero.
  const auto isWalking = [&] {
    for (int i = 0; i < 10; ++i) host.Step(0.05);
    return world.Get<battle::CharacterCommands>(CharacterIn(world))->CurrentCommands.Velocity != engine::Vec3();
  };
  ASSERT_TRUE(StepUntil([&] { return IsInRaid(world); })) << log.Text();
  host.Key("<Keyboard>/w", true);
  EXPECT_TRUE(isWalking());
  clickLeave();
  EXPECT_FALSE(isWalking()) << "the question takes the keys";
  // Declining closes only the question. The menu under it stays open and goes on taking the keys.
  Answer("Give up?", false);
  EXPECT_FALSE(isWalking()) << "the menu is still open";
  engine::FindInScenes<ui::InGameMenuController>()
      ->Object()
      .FindChild("Settings")
      ->Find<ui::ButtonController>()
      ->Click();
  EXPECT_FALSE(isWalking()) << "the settings are open";
  // The first press closes the settings and the second the menu; only then do the keys reach the
  // character again.
  toggleMenu();
  EXPECT_FALSE(isWalking()) << "the menu behind the settings is still open";
  toggleMenu();
  EXPECT_TRUE(isWalking());
  host.Key("<Keyboard>/w", false);

  // The wish to leave is lost with the connection. After the reconnect the player can leave again.
  net::BattleServerConnection(world).Disconnect();
  // Published right after the disconnect and before any frame, so the wish can't reach the server
  // any more.
  Client().EventManager().Publish(battle::LeaveSessionClickedEventArgs());
  ASSERT_TRUE(StepUntil([&] { return HasLogged("Network connection restored") && IsInRaid(world); })) << log.Text();
  // The player is back in the raid without a result, so the lost wish has neither ended the raid
  // nor been sent later.
  EXPECT_FALSE(HasLogged("(Result="));
  clickLeave();
  Answer("Give up?");
  EXPECT_TRUE(StepUntil([&] { return HasLogged("(Result=Died"); })) << log.Text();
  EXPECT_FALSE(HasLogged("Double leave session")) << "a guard may have killed the player before";
}

TEST_F(GameEntryTest, TestersHideTheScreenWithoutRepairingAnything) {
  Start({"--client_server"}, "Scenes/Depot.scene", {{"cheating.enabled", "true"}});
  engine::World& world = Client().World();
  ASSERT_TRUE(StepUntil([&] { return CharacterIn(world); })) << log.Text();
  for (int i = 0; i < 20; ++i) host.Step(0.05);
  const auto* hud = engine::FindInScenes<ui::InGameHudController>();
  const auto* overlay = ui::DebugOverlay::Instance()->Object().FindBelow<engine::Canvas>();
  // The HUD and the overlay for testers are read together, because the shortcut has to switch both
  // at the same time.
  const auto isSeen = [&] { return std::pair(hud->IsVisible(), overlay->Object().IsActiveInHierarchy()); };
  int shortcuts = 0;
  // Twice with the shift key and once without: the first hides the screen, the second shows it,
  // and the last must be the plain key for the repair.
  for (const bool isShortcut : {true, true, false}) {
    host.Key("<Keyboard>/rightShift", isShortcut);
    host.Step(0.05);
    host.Key("<Keyboard>/u", true);
    bool repairs = false;
    for (int i = 0; i < 5; ++i) {
      host.Step(0.05);
      // The button may be pressed for a single frame of commands, so each of the five frames is
      // looked at.
      repairs |= world.Get<battle::CharacterCommands>(CharacterIn(world))
                     ->CurrentCommands.Buttons.IsPressed(battle::Buttons::FastRepair);
    }
    host.Key("<Keyboard>/u", false);
    host.Step(0.05);
    EXPECT_NE(repairs, isShortcut);
    shortcuts += isShortcut;
    // After one shortcut both parts are hidden and after two both are visible. The plain key
    // leaves the count at 2, so nothing may change in the third pass.
    EXPECT_EQ(isSeen(), std::pair(shortcuts == 2, shortcuts == 2)) << "the second shortcut shows the screen again";
  }
}

TEST_F(GameEntryTest, TheWayOnTheGroundLeadsToTheNewTargetAtOnce) {
  Start({"--client_server"}, "Scenes/Depot.scene");
  engine::World& world = Client().World();
  ASSERT_TRUE(StepUntil([&] { return CharacterIn(world); })) << log.Text();
  const engine::Vec3 places[] = {{-20, 0, -20}, {20, 0, 20}};
  const engine::Entity targets[] = {world.Create(engine::Position{places[0]}, battle::HighlightWaypoint()),
                                    world.Create(engine::Position{places[1]}, battle::HighlightWaypoint())};
  const auto& guidance = *world.Find<ui::HighlightWaypointUpdateSystem>();
  for (int i = 0; i < 12; ++i) {
    // Exactly one of the two targets is enabled: the first in even passes, the second in odd ones.
    for (const int target : {0, 1}) world.Get<battle::HighlightWaypoint>(targets[target])->Enabled = target == i % 2;
    host.Step(0.05);
    const auto* way = guidance.GetActiveWaypointHighlight();
    ASSERT_TRUE(StepUntil([&] {
      way = guidance.GetActiveWaypointHighlight();
      // The way must already lead to the new target and have been computed at least once; before
      // that its corners would say nothing about it.
      return way && way->DestinationEntity == targets[i % 2] && way->RebuildLastTick != 0;
    })) << log.Text();
    // The last corner may lie up to 5 units from the target, since a way ends on walkable ground
    // near it.
    EXPECT_LT(engine::Distance(way->Corners.back(), places[i % 2]), 5) << i;
    // Waits from 0 to 11 frames, one more in each pass, so that the change falls on different
    // stages of the computation.
    for (int frame = 0; frame < i; ++frame) host.Step(0.05);  // the target may change while the way is being computed
  }
}

TEST_F(GameEntryTest, ServersDoNotWaitForEver) {
  // Nobody ever connects to this server. It has to give up after the five seconds and end the
  // process.
  Start({"--server", "--map", "Depot"}, "Scenes/Logo.scene",
        {{"battle.connection_max_wait_time", "5"}, {"battle.game_mode.shutdown_phase_duration", "1"}});
  ASSERT_TRUE(StepUntil([&] { return exitCode.has_value(); })) << log.Text();
  // An unused server isn't a failure, so the code is 0, unlike the 1 of a server that can't start.
  EXPECT_EQ(exitCode, 0);
  EXPECT_TRUE(HasLogged("Exiting from battle state as nobody connected to the game"));
}

TEST_F(GameEntryTest, PlayersWithoutABattleServerGoHome) {
  Start({"--client"}, "Scenes/Depot.scene");
  // Refers to the world that the client starts with, so that its end can be checked after the way
  // home has replaced it.
  const engine::WorldRef world = *engine::Worlds::All()[0];
  EXPECT_TRUE(StepUntilHome()) << log.Text();
  // The client tries five times to reach the server before it gives up and goes home.
  EXPECT_EQ(log.Count(engine::LogLevel::Info, "Initiate reconnect"), 5);
  EXPECT_FALSE(world.IsAlive()) << "the connected world is gone";
}

TEST_F(GameEntryTest, PlayerWithoutALoginEntersNoBattle) {
  // No server is configured for online play.
  Start({"--client"}, "Scenes/Yard.scene", {{"network.meta_server_api_mode", "online"}});
  ASSERT_TRUE(StepUntil([&] { return HasLogged("Login failed"); })) << log.Text();
  // Ten more seconds, in which the client must not begin to connect, because it has no account to
  // enter a battle with.
  for (int i = 0; i < 100; ++i) host.Step(0.1);
  EXPECT_TRUE(Client().AccountId().IsEmpty());
  EXPECT_FALSE(HasLogged("Initiate reconnect")) << log.Text();
}

TEST_F(GameEntryTest, TheTutorialHasAServerOfItsOwnUntilItEnds) {
  Start({"--client_server"}, "Scenes/FirstRaid.scene");
  ASSERT_TRUE(StepUntil([&] { return HasLogged("ClientWorld_1 has entered"); })) << log.Text();
  ClientGameLoop& client = Client();
  EXPECT_TRUE(entry->IsTutorial());
  EXPECT_TRUE(client.GetAccountToken().starts_with("TUTORIAL."));

  // Taken before the tutorial ends, because Server() soon stands for a loop with another world.
  const engine::WorldRef battle = Server()->World();
  entry->RootScope().Get<GameTutorialManager>().ShutdownTutorialState();
  EXPECT_FALSE(entry->IsTutorial());
  // The old world has to be gone as well as the server idle, so that the state of the tutorial's
  // own server isn't mistaken for that of its successor.
  ASSERT_TRUE(StepUntil([&] { return !battle.IsAlive() && Server()->IsIdleState(); }));
  for (int i = 0; i < 10; ++i) host.Step(0.1);
  EXPECT_TRUE(Server()->IsIdleState()) << "the server doesn't begin another tutorial";
  EXPECT_FALSE(entry->IsTutorial());
}

}  // namespace app
