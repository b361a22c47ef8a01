/*
 * Checks how the global map manager keeps missions, units and locations up to date. It builds on
 * the quest fixture, so the map and the quest manager share events, sender, account and cashier.
 * The fixture loads settings and map data and answers the request for initial information; tests
 * that need missions then supply the list through Answer. Pass moves the time and ticks the map,
 * which is how finished missions and due refreshes lead to new requests.
 */
#include "ClientMetaFixture.h"
#include "battle/client/Register.h"
#include "battle/client/home/GlobalMapManager.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/modes/GameModesConfiguration.h"
#include "core/config/ConfigVarManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "core/time/DateTimeUtils.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/serial/TypeNames.h"
#include "meta/api/GlobalMapApi.h"
#include "meta/missions/GlobalMapMissionManagerUtils.h"
#include "meta/missions/MissionEvents.h"
#include "net/api/SequentialHttpRequestSender.h"

namespace battle {

using core::UniqueId;
using meta::GlobalMapLocation;

namespace {

class GlobalMapManagerTest : public ClientMetaQuestTest {
 protected:
  // Runs once for all tests of the suite. The texts load as a task that needs frames, so a
  // temporary app is stepped until the task is finished.
  static void SetUpTestSuite() {
    RegisterClientTypes(engine::TypeRegistry::Shared());
    engine::HeadlessApp app;
    const engine::Task<> texts = LocalizationConstantsAsset::Initialize();
    while (!texts.IsFinished()) app.Step();
  }
  GlobalMapManagerTest() {
    vars.RegisterConfigVarsFromAssembly("battle", GameModesConfiguration::RegisterConfigVars);
    vars.RegisterConfigVarsFromAssembly("net", net::SequentialHttpRequestSender::RegisterConfigVars);
    // The locations are open with this address; the last test loads another one and finds all of
    // them locked.
    vars.Load("network.auth_service_api_base_url=http://dev.game.example");
    // The resolver is needed for the $type entry in the data below. WithTypeIds has to replace the
    // @ name there first, since the text isn't valid JSON before that.
    maps.InitializeFrom(core::JsonAbstractionSerializer(meta::TestDesignData::Get().TypeResolver,
                                                        core::JsonAbstractionSerializer::Form::DesignData));
    // Map 1 is always open, map 2 opens with a quest, map 3 is closed in demonstrations, map 4 isn't shown.
    EXPECT_TRUE(maps.Load(engine::WithTypeIds(R"([
      {"MapId": 1, "ShowOnGlobalMap": true, "GlobalMapSettings": {"IsAvailableInDemonstrationMode": true}},
      {"MapId": 2, "ShowOnGlobalMap": true, "UnlockRequirements": {"$type": @CompletedQuestFilter,
        "_completedQuestIds": ["00000000-0000-0000-0006-000000000006"]}},
      {"MapId": 3, "ShowOnGlobalMap": true},
      {"MapId": 4}])")));
    // Each callback adds a word, so a test can compare which ones ran and in what order.
    map.InitializeFrom({.ShowNotEnoughUnitsMessage = [this] { told += "units "; },
                        .UpdateUnitsCount = [this] { told += "count "; },
                        .UpdateAllLocationInformation = [this] { told += "locations "; }});
    accountManager.InitializeFrom(Account, &Items);
    map.SetAccountContext(context);
    // The request is still unanswered when the locations are counted: they come from the map
    // settings, and the map without ShowOnGlobalMap is left out.
    const auto loading = map.InitializeData();
    EXPECT_EQ(map.GetLocations().size(), 3u) << "players can go to raids even if the services refuse the missions";
    meta::GetInitialInformationResponse response;
    for (const auto& missionTemplate : meta::TestDesignData::Get().Missions.GetAllData())
      response.MissionTemplates.push_back(*missionTemplate);
    // Changes the copy in the response, not the shared design data. MakeMission uses this
    // template, so a mission here takes 2 units.
    response.MissionTemplates[0].RequiredUnitsCount = 2;
    sender.Answer<meta::GetInitialInformationRequest>(response);
    Step();
    map.InitializeMissions();
  }
  // Shuts the map down while the events and the sender of the base class still exist.
  ~GlobalMapManagerTest() override { map.Shutdown(); }

  // Without doneIn the mission waits to be started; with it, the mission is running and ends that
  // many seconds from now.
  static meta::MissionDto MakeMission(std::optional<double> doneIn = {}) {
    meta::MissionDto mission;
    mission.Id = UniqueId::New();
    mission.TemplateId = meta::TestDesignData::Get().Missions.GetAllData()[0]->Id;
    if (doneIn) {
      mission.StartedAtUtc = core::DateTimeUtils::UtcNow();
      mission.WillBeDoneAtUtc = core::DateTimeUtils::UtcNow() + *doneIn;
    }
    return mission;
  }
  void Answer(std::vector<meta::MissionDto> missions) {
    meta::GetMissionsResponse response;
    // Gives the player 3 units, enough for one mission of 2 but not for a second.
    response.Missions = {std::move(missions), 3, 5};
    sender.Answer<meta::GetMissionsRequest>(response);
    Pass(0);
  }
  // Spends the time in one frame, then gives the map two rounds, so that what a Tick sets off can
  // be handled by the next Step. The rounds add 2 * 0.04 seconds: after Answer and Pass(19), 19.16
  // seconds have gone by.
  void Pass(double seconds) {
    frames.Step(seconds);
    for (int i = 0; i < 2; ++i) {
      Step();
      map.Tick();
    }
  }

  core::ConfigVarManager vars;
  meta::MapSettingsDataRepository maps;
  std::string told;
  GlobalMapManager map{{.EventManager = events,
                        .GameplayConstants = meta::TestDesignData::Get().Constants,
                        .EquipmentSettings = meta::TestDesignData::Get().Equipments,
                        .MapSettings = maps,
                        .ItemsManager = Items,
                        .AccountManager = accountManager,
                        .UiManager = screen,
                        .AlertNotificationManager = alerts,
                        .MetaServiceSender = sender,
                        .QuestManager = manager,
                        .PaymentService = cashier}};
};

}  // namespace

TEST_F(GlobalMapManagerTest, RefreshesTheMissionsAfterPossibleChanges) {
  // The alert belongs to a mission that isn't in the list below, so the first answer has to remove
  // it.
  alerts.ActivateAlert(std::make_shared<meta::MissionNotification>(UniqueId::New()));
  Answer({MakeMission(), MakeMission(20)});
  EXPECT_EQ(told, "locations ");
  EXPECT_FALSE(alerts.HasAlert<meta::MissionNotification>()) << "the alert goes with its mission";
  Pass(19);
  EXPECT_EQ(sender.Count(), 0u);
  Pass(2);
  ASSERT_EQ(sender.Count(), 1u) << "the client asks for missions again when a mission is done";

  // This failure is neither logged nor followed by a quick retry. No request goes out within 59
  // seconds, and one is there after 2 more.
  sender.Fail<meta::GetMissionsRequest>(meta::ErrorInfo::Code::ErrorAlreadyProcessed);
  Pass(0);
  Pass(59);
  EXPECT_EQ(sender.Count(), 0u);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't update missions"), 0);
  Pass(2);
  ASSERT_EQ(sender.Count(), 1u);

  Answer({});
  // An explicit request for an update doesn't wait for the regular interval.
  events.Publish(meta::RequestGlobalMapMissionsUpdateEventArgs());
  Pass(0);
  EXPECT_EQ(sender.Count(), 1u);
}

TEST_F(GlobalMapManagerTest, StartsMissionsAsLongAsThereAreUnits) {
  const std::vector<meta::MissionDto> missions = {MakeMission(), MakeMission()};
  Answer(missions);
  // Drops the word that the first mission list has left.
  told.clear();
  auto starting = map.StartMission(missions[0].Id, false);
  meta::StartMissionResponse response;
  response.StartedMission = missions[0];
  response.StartedMission->StartedAtUtc = core::DateTimeUtils::UtcNow();
  EXPECT_EQ(sender.Answer<meta::StartMissionRequest>(response).MissionId, missions[0].Id);
  Step();
  EXPECT_TRUE(starting.Result());
  EXPECT_TRUE(map.GetMissions()[0].StartedAtUtc);
  // Starting the mission took 2 of the 3 units.
  EXPECT_EQ(map.CurrentUnitsCount(), 1);

  starting = map.StartMission(missions[1].Id, false);
  // The refusal is there without a Step and without a request, because the single unit left can't
  // cover the 2 that the mission needs.
  EXPECT_FALSE(starting.Result());
  EXPECT_EQ(told, "count units ");
  EXPECT_EQ(sender.Count(), 0u);

  // By now the next list is due, and its answer sets the units back to 3. Otherwise the start
  // below would fail for lack of units before any request was sent.
  Pass(61);
  Answer(missions);
  starting = map.StartMission(missions[1].Id, false);
  // An answer without a started mission counts as a failure, which the player learns from a
  // message box.
  sender.Answer<meta::StartMissionRequest>();
  Step();
  EXPECT_FALSE(starting.Result());
  EXPECT_EQ(screen.boxes, 1);
}

TEST_F(GlobalMapManagerTest, OffersAnAlternativePriceWhileAvailable) {
  meta::MissionDto mission = MakeMission();
  EXPECT_TRUE(engine::As<meta::ForFree>(map.GetPrice(mission).Main.get())) << "a mission without insured items is free";
  mission.InsuredItemsPrice.emplace();
  items::ErrorCodes error = {};
  EXPECT_TRUE(map.CanStartMission(mission, true, error));
  // The same error removes the alternative price and blocks the start, and CanStartMission passes
  // the code on through its last argument.
  cashier.error = items::ErrorCodes::ServiceUnavailable;
  EXPECT_FALSE(map.GetPrice(mission).Alternative);
  EXPECT_FALSE(map.CanStartMission(mission, false, error));
  EXPECT_EQ(error, items::ErrorCodes::ServiceUnavailable);
}

TEST_F(GlobalMapManagerTest, DeletesOnlyMissionsThatWait) {
  const std::vector<meta::MissionDto> missions = {MakeMission(), MakeMission(30), MakeMission()};
  Answer(missions);
  int updates = 0;
  events.Subscribe<meta::GlobalMapMissionsUpdatedEventArgs>([&](const auto&) { ++updates; }, this);
  // A running mission is refused at once, so no request has to be answered here.
  EXPECT_FALSE(map.DeleteMission(missions[1].Id).Result());
  const auto deleting = map.DeleteMission(missions[0].Id);
  sender.Answer<meta::DeleteMissionRequest>();
  Step();
  EXPECT_TRUE(deleting.Result());
  EXPECT_EQ(map.GetMissions().size(), 2u);
  EXPECT_EQ(updates, 0) << "a deletion is announced only with the next list";

  // The mission of 30 seconds is done by now, so the client has asked for the list that is
  // answered next.
  Pass(31);
  Answer({missions[2]});
  // Leaves out the events of the new list. The deletion below empties the list, and it is
  // announced although no further list follows.
  updates = 0;
  map.DeleteMission(missions[2].Id);
  sender.Answer<meta::DeleteMissionRequest>();
  Step();
  EXPECT_EQ(updates, 1);
}

TEST_F(GlobalMapManagerTest, KnowsWhichLocationsAreOpen) {
  Answer({});
  using enum GlobalMapLocation::Status;
  const auto statuses = [this] {
    std::vector<GlobalMapLocation::Status> found;
    for (const GlobalMapLocation& location : map.GetLocations()) found.push_back(location.CurrentStatus);
    return found;
  };
  EXPECT_EQ(statuses(), (std::vector{Available, Locked, Available}));
  // The quest that opens map 2 isn't running yet, so there is no time to show.
  EXPECT_FALSE(map.GetLocations()[1].UnlockTime);

  meta::AccountQuests quests;
  meta::QuestStateCompressed& state = quests.ActiveQuests.emplace_back(
      meta::QuestFactory::CreateQuestCompressedInInitialState(*meta::TestDesignData::Get().Quests.FindData(Data(5))));
  const engine::UtcTime opens = core::DateTimeUtils::UtcNow() + 3600.0;
  // The timed quest stores its end as ticks in the target progress, and the map shows that moment
  // as the unlock time of map 2.
  state.Stages[0].Objectives[0].SetAdditional(meta::QuestObjective::kTargetProgressKey, opens.Ticks());
  manager.InitializeFrom(Account, shelter, shelter, quests);
  // The quests were replaced directly, so the map is told to look at them again.
  map.UpdateLocationsStatus(true);
  EXPECT_EQ(map.GetLocations()[1].UnlockTime, opens);

  vars.Load("battle.game_mode.demonstration=true");
  map.UpdateLocationsStatus(true);
  // Map 3 closes because its settings don't allow demonstrations, while map 1 stays open.
  EXPECT_EQ(statuses(), (std::vector{Available, Locked, Locked}));
  // Demonstration mode is switched off again, so that the address alone accounts for the locked
  // locations.
  vars.Load("battle.game_mode.demonstration=false\nnetwork.auth_service_api_base_url=http://game.example");
  map.UpdateLocationsStatus(true);
  EXPECT_EQ(statuses(), (std::vector{Locked, Locked, Locked})) << "no location is ready for players";
}

}  // namespace battle
