/*
 * Tests the missions screen of a shelter module against the real map and quest managers, with a
 * scripted sender in place of the server. The fixture loads the mission templates, builds a scope
 * for the screen and shows one module. A test then lists missions through the map manager, presses
 * buttons on the screen and answers the requests that result. Since nothing is answered by itself,
 * a test can also check the screen while a request is still waiting.
 */
#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/client/home/GlobalMapManager.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/localization/PriceLocalizationService.h"
#include "battle/client/modes/GameModesConfiguration.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "core/time/DateTimeUtils.h"
#include "engine/ui/Label.h"
#include "items/dto/ItemFactory.h"
#include "meta/api/GlobalMapApi.h"
#include "meta/maps/MapSettingsData.h"
#include "meta/missions/MissionEvents.h"
#include "meta/payments/PaymentServices.h"
#include "net/account/AccountManager.h"
#include "net/api/SequentialHttpRequestSender.h"
#include "tests/battle/client/QuietAnalytics.h"
#include "tests/net/ScriptedSender.h"
#include "tests/ui/items/ItemsUiFixture.h"
#include "ui/controllers/MessageBox.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/containers/ItemsProviderCache.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/missions/ShelterModuleMissionsController.h"

namespace ui {

namespace {

// Tests the screen of the first module. The first mission template belongs to this module, the second to another.
class MissionsTest : public ItemsUiTest {
 protected:
  MissionsTest() {
    battle::GameModesConfiguration::RegisterConfigVars(configVars);
    net::SequentialHttpRequestSender::RegisterConfigVars(configVars);
    maps.InitializeFrom(
        core::JsonAbstractionSerializer(design.TypeResolver, core::JsonAbstractionSerializer::Form::DesignData));
    // The repository is filled with an empty list, so no map has settings in these tests.
    EXPECT_TRUE(maps.Load("[]"));
    payments.Add<meta::ForFree>(std::make_shared<meta::FreePaymentService>());
    accountManager.InitializeFrom(account.Account, &account.Items);
    map.SetAccountContext(accountContext);
    map.InitializeFrom({});
    // Sends the request that is answered below. The task is kept in a local variable while the
    // answer is on its way.
    const engine::Task<> loading = map.InitializeData();
    meta::GetInitialInformationResponse response;
    // Both entries are copies of the first design template, so the changes below don't reach the
    // shared design data. The first is tied to the module on the screen, and the second gets its
    // own id to tell them apart.
    response.MissionTemplates = {*design.Missions.GetAllData()[0], *design.Missions.GetAllData()[0]};
    response.MissionTemplates[0].MainBuiltLeveledShelterModule.ShelterModuleFoundationId = meta::kTestFoundation;
    response.MissionTemplates[1].Id = otherTemplate;
    sender.Answer<meta::GetInitialInformationRequest>(response);
    Pass();

    // The scope adds to the services of the base fixture what the screen and its two item windows
    // need. The windows are created first because they are registered as instances themselves, and
    // they are injected after Build because that is when the scope exists.
    engine::ScopeBuilder b(services.get());
    b.Instance(uiItems).As<IUiItemsManager>();
    b.Instance(map);
    b.Instance(maps).As<meta::IMapSettingsDataRepository>();
    b.Instance(design.Missions).As<meta::IMissionTemplateDataRepository>();
    b.Instance(design.Foundations).As<meta::IShelterModuleFoundationDataRepository>();
    b.Instance(texts);
    b.Instance(analytics.Manager);
    auto& split = Make<SplitItemController>("UI/Items/SplitItem");
    split.SetVisible(false);
    b.Instance(split);
    auto& actions = Make<ItemActionListController>("UI/Items/ItemActionList");
    b.Instance(actions);
    own = b.Build();
    InjectScreen(*own, split.Object());
    InjectScreen(*own, actions.Object());
    InjectScreen(*own, screen.Object());
    // Injection must come before this call, and the list of modules comes last, when the screen is
    // ready and visible.
    screen.InitializeFrom(screenContext);
    screen.SetVisible(true);
    // A span of one element makes the test module the only one on display.
    screen.UpdateWithDisplayList(std::span(&meta::kTestFoundation, 1));
  }
  ~MissionsTest() override {
    // Both are shut down here, while the managers and services they refer to still exist. The
    // screen goes first because it shows data of the map manager.
    screen.Shutdown();
    map.Shutdown();
  }

  // Creates the template below the base canvas and returns its first component of type T. The
  // template must contain one, since the result is dereferenced unchecked. The object belongs to
  // the scene, not to the caller.
  template <class T>
  T& Make(std::string_view address) {
    return *engine::Instantiate(app.LoadTemplate(address), &uiManager.BaseCanvas().Object())->template FindBelow<T>();
  }
  // Makes a mission with a new id that expires an hour after its creation. The template alone
  // decides to which module it belongs.
  meta::MissionDto MakeMission(bool isOfOtherModule = false) {
    meta::MissionDto mission;
    mission.Id = core::UniqueId::New();
    mission.TemplateId = isOfOtherModule ? otherTemplate : design.Missions.GetAllData()[0]->Id;
    mission.CreatedAtUtc = core::DateTimeUtils::UtcNow();
    mission.WillBeExpiredAtUtc = mission.CreatedAtUtc + engine::Duration::FromHours(1);
    return mission;
  }
  // Replaces the missions in the way a server would: the manager asks for them, and the scripted
  // answer delivers the given list. A second call puts a new list in place of the first.
  void List(std::vector<meta::MissionDto> missions) {
    map.InitializeMissions();
    meta::GetMissionsResponse response;
    response.Missions.Missions = std::move(missions);
    sender.Answer<meta::GetMissionsRequest>(response);
    // The test ticks the manager by hand, with a little time before each tick, so that the answer
    // is taken in. The last Pass lets the screen follow.
    for (int i = 0; i < 3; ++i) {
      Pass(0.02);
      map.Tick();
    }
    Pass();
  }
  // Whether the player can see the object.
  bool Sees(std::string_view object) const {
    for (const engine::RectTransform* each : screen.Object().FindAllBelow<engine::RectTransform>())
      if (each->Object().Name() == object && each->Object().IsActiveInHierarchy()) return true;
    return false;
  }
  // Clicks the button if it is visible, and confirms the message that may follow.
  void Press(std::string_view button, bool confirm = true) {
    // Every visible button of that name is clicked, so with several missions on the list the press
    // would act on all of them. The tests that use this list a single mission.
    for (const ButtonController* each : screen.Object().FindAllBelow<ButtonController>())
      if (each->Object().Name() == button && each->Object().IsActiveInHierarchy()) each->Click();
    Pass(0.6);
    auto* box = engine::FindInScenes<MessageBox>();
    // The box may not exist yet or may be left over and hidden, so both are checked. With confirm
    // set to false it stays open for the test to read.
    if (confirm && box && box->Object().IsActiveInHierarchy()) box->ConfirmButton().Click();
    Pass(0.6);
  }

  // Members are built in the order of their declaration, and many take references to earlier ones:
  // the account manager needs the senders, the quests need the account manager, and the map needs
  // the quests. Keep this order when adding a member. The constructor body fills the maps and the
  // payments later, after the managers have received their references.
  meta::TestDesignData& design = meta::TestDesignData::Get();
  const core::UniqueId otherTemplate = core::UniqueId::New();
  const std::shared_ptr<meta::AccountContext> accountContext = account.MakeContext(false);
  net::ScriptedSender<meta::IMetaServiceSender> sender;
  net::ScriptedAuthSender auth;
  net::AccountManager accountManager{design.Equipments, sender, auth, events, [] {}};
  battle::QuietAnalytics analytics{accountManager};
  meta::PaymentManager payments;
  meta::MapSettingsDataRepository maps;
  const battle::MessageBoxConfiguration followGuideline;
  battle::ClientMetaQuestManager quests{{.QuestDataRepository = design.Quests,
                                         .EventManager = events,
                                         .AlertNotificationManager = alerts,
                                         .UiManager = uiManager,
                                         .FollowingGuidelineRequired = followGuideline,
                                         .MetaServiceSender = sender,
                                         .AuthServiceSender = auth,
                                         .ItemsManager = account.Items,
                                         .ItemsOperationProcessor = processor,
                                         .AccountManager = accountManager,
                                         .AnalyticManager = analytics.Manager,
                                         .PaymentService = payments}};
  battle::GlobalMapManager map{{.EventManager = events,
                                .GameplayConstants = design.Constants,
                                .EquipmentSettings = design.Equipments,
                                .MapSettings = maps,
                                .ItemsManager = account.Items,
                                .AccountManager = accountManager,
                                .UiManager = uiManager,
                                .AlertNotificationManager = alerts,
                                .MetaServiceSender = sender,
                                .QuestManager = quests,
                                .PaymentService = payments}};
  battle::PriceLocalizationService texts{*battle::LocalizationConstantsAsset::Instance()};
  items::ItemPresetDataRepository presets;
  UiItemsManager uiItems{design.Templates, presets};
  // Declared after the services that it refers to, so it is destroyed before them.
  std::unique_ptr<engine::Scope> own;
  meta::ItemsOperationContextDataProvider dataProvider{*accountContext, design};
  ItemsProviderCache cache{account.Account.GetItemsProvider(), false, account.Items};
  // Holds references to the provider and the cache above, and so has to follow them.
  const ShelterScreenContext screenContext{.DataProvider = dataProvider,
                                           .AccountContext = *accountContext,
                                           .Equipment = account.Loadout,
                                           .Inventory = *account.StashItem->Container(),
                                           .ItemsCache = cache};
  ShelterModuleMissionsController& screen = Make<ShelterModuleMissionsController>("UI/Screens/MissionsView");
};

}  // namespace

TEST_F(MissionsTest, ListsMissionsOfTheModuleOnly) {
  EXPECT_TRUE(Sees("NoMissions"));
  const meta::MissionDto first = MakeMission();
  // Two of the four missions use the template of the displayed module, so two are shown.
  List({MakeMission(true), first, MakeMission(true), MakeMission()});
  EXPECT_EQ(screen.View().GetMissionCount(), 2);
  EXPECT_FALSE(Sees("NoMissions"));
  // The new list has one mission of this module, which was also in the old list. The other is gone
  // from the screen.
  List({MakeMission(true), first});
  EXPECT_EQ(screen.View().GetMissionCount(), 1);
  // Without a module on display no mission is shown, although the manager still has them.
  screen.UpdateWithDisplayList({});
  EXPECT_EQ(screen.View().GetMissionCount(), 0);
}

TEST_F(MissionsTest, ShowsThePriceOfAReturn) {
  meta::MissionDto mission = MakeMission();
  mission.InsuredItemsPrice = {{{meta::IdOf(meta::Coins), 75}}};
  List({mission});
  // Reads the price from the variable of the button's text. It stays empty if there is no such
  // button or variable, and the next check then fails.
  std::string price;
  for (const ButtonController* button : screen.Object().FindAllBelow<ButtonController>())
    if (button->Object().Name() == "Start")
      if (const auto amount =
              button->Object().FindBelow<engine::LocalizedText>()->GetString().Variables().Find<engine::StringVariable>(
                  "var"))
        price = amount->Get();
  // The currency stands before the amount. The space in " 75" keeps an amount such as 175 from
  // matching.
  EXPECT_TRUE(price.ends_with(" 75")) << price;
  // The question is left unanswered so that its text can be read, and no mission is started.
  Press("Start", /*confirm=*/false);
  const std::string question = engine::FindInScenes<MessageBox>()->Object().FindBelow<engine::Label>()->Text();
  EXPECT_NE(question.find(price), std::string::npos) << question;
  // The space before the 3 rules out a text such as "13 minutes".
  EXPECT_NE(question.find(" 3 minutes"), std::string::npos) << question;
}

TEST_F(MissionsTest, AStartedMissionShowsWhenItIsDoneAndKeepsItsItems) {
  meta::MissionDto mission = MakeMission();
  mission.InsuredItems = {
      {items::ItemFactory::CreateDtoWithContainerFrom(*account.Items.Create(meta::IdOf(meta::Board)))}};
  List({mission});
  EXPECT_TRUE(Sees("Available"));
  EXPECT_TRUE(Sees("InsuredItem"));
  EXPECT_FALSE(Sees("Expand")) << "the items fit into a row";
  Press("Start");
  // The requests that the constructor and List have answered are no longer counted, so this one is
  // the start of the mission.
  ASSERT_EQ(sender.Count(), 1u);
  Press("Start");
  EXPECT_EQ(sender.Count(), 1u) << "a second request waits for the first answer";

  meta::StartMissionResponse response;
  // The answer carries the id of the listed mission but no insured items. That the item is still
  // visible at the end shows that the items of the known mission are kept.
  response.StartedMission = MakeMission();
  response.StartedMission->Id = mission.Id;
  response.StartedMission->StartedAtUtc = core::DateTimeUtils::UtcNow();
  // The end lies 90 seconds ahead, far more than the test lets pass, so the mission is still in
  // progress when it is checked.
  response.StartedMission->WillBeDoneAtUtc = core::DateTimeUtils::UtcNow() + engine::Duration::FromSeconds(90);
  sender.Answer<meta::StartMissionRequest>(response);
  Pass();
  EXPECT_TRUE(Sees("InProgress"));
  EXPECT_FALSE(Sees("Available"));
  EXPECT_FALSE(Sees("Start"));
  EXPECT_TRUE(Sees("InsuredItem"));
}

// After a refusal the mission stays on the list and can be removed again, so the failed request
// must not leave its button blocked.
TEST_F(MissionsTest, ARefusedRemovalLeavesTheMissionAsItWas) {
  List({MakeMission()});
  Press("Remove");
  sender.Fail<meta::DeleteMissionRequest>(meta::ErrorInfo::Code::ErrorAlreadyProcessed);
  Pass();
  EXPECT_EQ(screen.View().GetMissionCount(), 1);
  Press("Remove");
  sender.Answer<meta::DeleteMissionRequest>();
  Pass();
  EXPECT_EQ(screen.View().GetMissionCount(), 0);
}

}  // namespace ui
