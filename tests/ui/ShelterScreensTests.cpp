#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/client/loading/SceneManager.h"
#include "battle/raid/hud/IHudDataProvider.h"
#include "battle/stage/effects/LightingManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/base/TextFormat.h"
#include "engine/scene/Scenes.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Label.h"
#include "engine/ui/PointerEvents.h"
#include "items/ItemsUiFixture.h"
#include "items/components/ShelterComponents.h"
#include "meta/events/TrustedEvents.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/payments/PaymentServices.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/shelter/ShelterNotifications.h"
#include "net/account/AccountManager.h"
#include "tests/battle/client/QuietAnalytics.h"
#include "tests/net/ScriptedSender.h"
#include "ui/controllers/MessageBox.h"
#include "ui/controllers/tabs/TabBarController.h"
#include "ui/fingers/FingerHintManager.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/guidance/QuestGuidelineProcessors.h"
#include "ui/screens/ShelterScreen.h"
#include "ui/screens/UiElements.h"
#include "ui/screens/UiEvents.h"
#include "ui/shelter/ModulesUiController.h"
#include "ui/shelter/ShelterEvents.h"
#include "ui/shelter/ShelterHudController.h"
#include "ui/shelter/ShelterScreenRequests.h"
#include "ui/shelter/ShelterUiController.h"
#include "ui/voices/NpcMessageController.h"

namespace ui {

using meta::ShelterTabId;

// A screen that logs its calls, and may refuse to close.
class TestShelterScreen final : public GenericController<BaseView>, public IShelterScreen {
 public:
  ENGINE_TYPE(TestShelterScreen)
  void InitializeFrom(const ShelterScreenContext& context) override { close = context.CloseShelterModule; }
  // Drops the callback, so nothing of the host is kept after the end.
  void Shutdown() override { close = {}; }
  // Each call replaces the former list. An empty optional means the screen was never told, which
  // differs from being told of no modules.
  void UpdateWithDisplayList(std::span<const core::UniqueId> ids) override { modules.emplace(ids.begin(), ids.end()); }
  // While this is false the host may neither close the screen nor change to another one.
  bool CanBecomeInvisible() const override { return !keepsPlayer; }
  TabBarChecker::Availability CheckAvailability() const override { return {.IsAvailable = !isLocked}; }

  // Tests change these two while the screen exists, and the host asks for them at each attempt.
  bool keepsPlayer = false;
  bool isLocked = false;
  // Given by the host. Calling it closes the shelter's screens from within, as a screen's own
  // button would.
  std::function<void()> close;
  std::optional<std::vector<core::UniqueId>> modules;
};

// Makes the class usable in a template: the interface lets the host's fields refer to it, and the
// field's name is the one used in the JSON.
void TestShelterScreen::Describe(engine::TypeBuilder<TestShelterScreen>& t) {
  t.Base<AbstractController>().Implements<IShelterScreen>();
  t.Field("_view", &TestShelterScreen::_view);
}

// Tests the shelter's HUD with a few full screens. A tab has the id 100 plus its ShelterTabId, a window 200 plus the
// same.
class ShelterScreensTest : public ItemsUiTest {
 protected:
  // The order matters: the screen's type, the tab bar's configuration and the template must be
  // known before the host is instantiated, and the scope must be complete before that as well.
  ShelterScreensTest() {
    engine::TypeRegistry::Shared().Add<TestShelterScreen>();
    tabs.InitializeFrom(core::JsonAbstractionSerializer(meta::TestDesignData::Get().TypeResolver,
                                                        core::JsonAbstractionSerializer::Form::DesignData));
    // The groups decide which tabs are shown together: the inventory, the workbench and the locked
    // friends; the calendar and the orders; the letters alone. Tabs 100 and 113 also name windows.
    EXPECT_TRUE(tabs.Load(R"([{"TabBarId": 30, "Groups": [
        {"Tabs": [{"TabUiElementId": 100, "WindowUiElementId": 200}, {"TabUiElementId": 113, "WindowUiElementId": 213},
                  {"TabUiElementId": 117, "IsLock": true,
                   "UnlockMessage": {"TableReference": "ShelterHud", "TableEntryReference": 8009}}]},
        {"Tabs": [{"TabUiElementId": 121}, {"TabUiElementId": 105}]}, {"Tabs": [{"TabUiElementId": 107}]}]}])"));
    AddTemplate();
    // The scope made by the base fixture becomes the parent of a larger one, which takes its place
    // under the same name. Code of the base fixture thus finds the added services too.
    itemServices = std::move(services);
    engine::ScopeBuilder b(itemServices.get());
    b.Instance(alerts).As<meta::IAlertNotificationManager>();
    b.Instance(meta::TestDesignData::Get().Blocks).As<meta::IShelterBlockDataRepository>();
    b.Instance(tabs).As<ITabBarConfigurationDataRepository>();
    b.Instance(texts);
    b.Instance(guidelines);
    b.Instance(quests);
    b.Instance(modules);
    b.Instance(accountManager);
    services = b.Build();
    InjectScreen(*services, uiManager.Object());
    host = &ShowOnScreen<ModulesUiController>("Shelter");
    host->InitializeFrom(context.DataProvider());
    // Searches all objects, and the HUD is made visible only afterwards.
    hud = engine::FindInScenes<ShelterHudController>(engine::Search::All);
    hud->Initialize(account.Account);
    hud->SetVisible(true);
    // Logs the number of each opened tab, followed by the first tab it was opened from, if there
    // was one. Going from 0 to 13 gives "13 from 0 ".
    events.Subscribe<meta::ShelterModuleOpenedEventArgs>(
        [this](const auto& e) {
          told += std::to_string(static_cast<int>(e.ShelterTabName)) + " ";
          if (e.OriginShelterTabNames)
            told += "from " + std::to_string(static_cast<int>((*e.OriginShelterTabNames)[0])) + " ";
        },
        this);
    events.Subscribe<ExitShelterModuleEventArgs>([this](const auto&) { told += "closed "; }, this);
  }
  ~ShelterScreensTest() override {
    // The HUD and the host use the managers below, so they are shut down here, before any member
    // is destroyed.
    hud->Shutdown();
    host->Shutdown();
  }

  // Each pair links a field of the host with a tab's element id. From it come an inactive screen
  // named by the id, a reference to it, and an entry that maps the tab to the element: 113 belongs
  // to tab 13.
  void AddTemplate() {
    std::string screens, references, ids;
    for (const auto& [field, id] : {std::pair{"_inventoryController", "100"},
                                    {"_weaponTuningController", "113"},
                                    {"_friendsController", "117"},
                                    {"_lobbyQuestHubController", "105"},
                                    {"_battlePassController", "121"},
                                    {"_mailboxController", "107"}}) {
      // Doubled braces stand for single ones in the result, while {0} and {1} are replaced.
      screens += engine::Format(R"({{"name": "{0}", "active": false, "rect": {{}}, "components": [
          {{"type": "BaseView", "id": "view{0}"}},
          {{"type": "TestShelterScreen", "id": "{0}", "_view": {{"ref": "view{0}"}}}}]}},)",
                                id);
      references += engine::Format(R"("{0}": {{"ref": "{1}"}},)", field, id);
      ids += engine::Format(R"({{"ShelterTabId": {0}, "TabUiElementId": {1}}},)", std::stoi(id) - 100, id);
    }
    // The list of ids is closed right after its last entry, so the last comma has to go. The
    // screens and references are followed by more entries and keep theirs.
    ids.pop_back();
    app.Assets().AddFile("Shelter", R"({"format": 1, "objects": [{"name": "Modules",
        "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]}, "components": [
        {"type": "BaseView", "id": "view"}, {"type": "CanvasGroup", "id": "group"},
        {"type": "ModulesUiController", "id": "modules", "_view": {"ref": "view"}, "_tabBarUiElementId": 30,
         "_tabBarController": {"ref": "bar/controller"}, "_tabBarBackButton": {"ref": "back/controller"}, )" +
                                        references + R"("_retrievingInformationView": {"ref": "group"},
         "_shelterTabIdMap": [)" + ids + R"(]}], "children": [)" +
                                        screens +
                                        R"({"id": "bar", "template": "UI/TabBar"},
         {"id": "back", "template": "UI/NamedButton"},
         {"template": "UI/Screens/ShelterHudView", "set": {"controller._modulesUiController": {"ref": "modules"}}}]}]})");
  }

  // Entering may be refused, so callers check which tab is visible afterwards.
  void Enter(ShelterTabId tab) {
    host->EnterShelterModule({.TabName = tab});
    Pass();
  }
  // Screens are named by their tab's element id. The tab must be one of those in AddTemplate, as
  // the result of the search isn't checked.
  TestShelterScreen& Screen(ShelterTabId tab) const {
    const auto screens = host->Object().FindAllBelow<TestShelterScreen>();
    const std::string name = std::to_string(host->GetTabUiElementId(tab));
    return **std::ranges::find_if(screens, [&](const auto* screen) { return screen->Object().Name() == name; });
  }
  // Works on the group that the tab bar holds at the moment, so a screen should have been entered
  // before.
  TabSelectorController& Tab(ShelterTabId tab) const {
    const auto& bar = *host->Object().FindBelow<TabBarController>();
    return *bar.View().TryGetTab(*bar.TryGetIndex(host->GetTabUiElementId(tab)));
  }

  // There are no stored notifications, so the alerts seen by a test are those it activates itself.
  struct Notifications final : meta::IClientNotificationManager {
    const meta::AccountNotifications* GetNotifications() const override { return nullptr; }
    void MarkNotificationsAsRead(std::span<const core::UniqueId>) override {}
  } notifications;
  // From here on, members take earlier ones in their constructors, so their order is also the
  // order in which they must be built.
  meta::AlertNotificationManager alerts{events, notifications};
  const UiElementsManager elements{events, uiManager};
  const QuestGuidelineProcessorFactory processors{events, alerts};
  // Takes the elements, alerts and processors declared above, through which a quest can point to a
  // tab or button.
  QuestGuidelineManager guidelines{events, elements, context, alerts, processors};
  TabBarConfigurationDataRepository tabs;
  LocalizationHelper texts{meta::TestDesignData::Get().Templates, meta::TestDesignData::Get().Foundations};
  net::ScriptedSender<meta::IMetaServiceSender> sender;
  net::ScriptedAuthSender auth;
  net::AccountManager accountManager{meta::TestDesignData::Get().Equipments, sender, auth, events, [] {}};
  battle::QuietAnalytics analytics{accountManager};
  meta::PaymentManager payments;
  const battle::MessageBoxConfiguration followGuideline;
  // The quests and the modules below share the account's items, the events and the sender with the
  // rest of the fixture, so a change made in one is seen by the others.
  battle::ClientMetaQuestManager quests{{.QuestDataRepository = meta::TestDesignData::Get().Quests,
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
  meta::ShelterModulesManager modules{{.MetaServiceSender = sender,
                                       .ShelterModuleFoundationDataRepository = meta::TestDesignData::Get().Foundations,
                                       .ShelterBlockDataRepository = meta::TestDesignData::Get().Blocks,
                                       .ItemsManager = account.Items,
                                       .ItemsOperationProcessor = processor,
                                       .EventManager = events,
                                       .QuestChecker = quests}};
  // The base fixture's scope, kept because the current one has it as its parent.
  std::unique_ptr<engine::Scope> itemServices;
  ModulesUiController* host = nullptr;
  ShelterHudController* hud = nullptr;
  // The log of opened and closed screens, each entry with a blank at its end.
  std::string told;
};

// Changes by a tab, by a direct call and by the screen's own callback all end in the same log.
TEST_F(ShelterScreensTest, ScreensOpenOneAfterTheOtherBelowTheTabBar) {
  EXPECT_FALSE(host->IsTabBarVisible());
  Enter(ShelterTabId::Inventory);
  EXPECT_TRUE(Screen(ShelterTabId::Inventory).IsVisible());
  EXPECT_EQ(Screen(ShelterTabId::Inventory).modules->size(), 0u) << "the inventory has no modules";
  Tab(ShelterTabId::Workbench).Object().FindBelow<ButtonController>()->Click();
  Pass();
  EXPECT_FALSE(Screen(ShelterTabId::Inventory).IsVisible());
  // The workbench is told of the one foundation that belongs to it.
  EXPECT_EQ(Screen(ShelterTabId::Workbench).modules, std::vector{meta::kTestFoundation});

  // Neither going elsewhere nor closing gets past the refusal, and neither leaves a trace in the
  // log below.
  Screen(ShelterTabId::Workbench).keepsPlayer = true;
  Enter(ShelterTabId::Inventory);
  host->CloseShelterModule();
  EXPECT_TRUE(host->IsTabVisible(113)) << "the screen stays open while it refuses to close";
  Screen(ShelterTabId::Workbench).keepsPlayer = false;
  Screen(ShelterTabId::Workbench).close();
  Pass();
  EXPECT_FALSE(host->IsTabBarVisible());
  // Tab 0 is opened from the closed shelter and so has no origin. Tab 13 comes from 0, and then
  // all is closed once.
  EXPECT_EQ(told, "0 13 from 0 closed ");
}

// There are two kinds of lock: one from the configuration, which has a message for the player, and
// one reported by the screen itself.
TEST_F(ShelterScreensTest, LockedTabsTellWhyAndStayClosed) {
  Enter(ShelterTabId::Inventory);
  EXPECT_EQ(Tab(ShelterTabId::Friends).GetState(), TabSelectorController::State::Locked);
  EXPECT_FALSE(Tab(ShelterTabId::Orders).IsVisible()) << "the tab belongs to another group";
  Tab(ShelterTabId::Friends).Object().FindBelow<ButtonController>()->Click();
  Pass();
  const auto* box = engine::FindInScenes<MessageBox>();
  ASSERT_TRUE(box);
  // The number is the entry given as UnlockMessage in the configuration, so the test doesn't
  // depend on the text.
  EXPECT_EQ(box->Object().FindBelow<engine::LocalizedText>()->GetString().Entry().id, 8009);
  EXPECT_TRUE(host->IsTabVisible(100));
  EXPECT_FALSE(host->CanEnterModule({.TabName = ShelterTabId::Market}, true)) << "the market has no screen here";

  // Here the tab isn't locked by its configuration, so the host has to ask the screen.
  Screen(ShelterTabId::Workbench).isLocked = true;
  Enter(ShelterTabId::Workbench);
  EXPECT_TRUE(host->IsTabVisible(100)) << "the locked screen doesn't open";
}

// From the closed shelter, a wish for the orders opens tab 21 of the same group. A second wish,
// made within the group, opens the orders themselves, tab 5.
TEST_F(ShelterScreensTest, OrdersLeadFromTheClosedShelterToTheCalendar) {
  Enter(ShelterTabId::Orders);
  Enter(ShelterTabId::Orders);
  EXPECT_EQ(told, "21 5 from 21 ");
  host->CloseShelterModule();
  // With true as the second argument the detour is left out, though the shelter has just been
  // closed.
  host->EnterShelterModule({.TabName = ShelterTabId::Orders}, true);
  Pass();
  EXPECT_TRUE(Screen(ShelterTabId::Orders).IsVisible())
      << "a certain quest is found among the orders, not in the calendar";
}

// A window that no tab has gives the null tab instead of an error.
TEST_F(ShelterScreensTest, TabsAreFoundByTheirWindows) {
  EXPECT_EQ(host->GetShelterTabIdByWindowId(213), ShelterTabId::Workbench);
  EXPECT_EQ(host->GetShelterTabIdByWindowId(1), ShelterTabId::NullTab);
}

// Opens the inventory first, so that its group is in the tab bar and the workbench's tab can show
// the alert.
TEST_F(ShelterScreensTest, AlertsMarkTheirTabs) {
  Enter(ShelterTabId::Inventory);
  auto news = std::make_shared<meta::ShelterTabNotification>();
  news->TabId = ShelterTabId::Workbench;
  alerts.ActivateAlert(news);
  Pass();
  EXPECT_EQ(Tab(ShelterTabId::Workbench).GetState(), TabSelectorController::State::Alert);
  // The alert marks its own tab and leaves the selected one as it is.
  EXPECT_EQ(Tab(ShelterTabId::Inventory).GetState(), TabSelectorController::State::Selected);

  // The alert names a foundation, not a tab. The workbench shows that foundation, so entering it
  // counts as having seen the news.
  auto built = std::make_shared<meta::BuildShelterModuleNotification>();
  built->ShelterModuleFoundationId = meta::kTestFoundation;
  built->ShelterModuleLevel = 2;
  alerts.ActivateAlert(built);
  Enter(ShelterTabId::Workbench);
  EXPECT_FALSE(alerts.HasAlert<meta::BuildShelterModuleNotification>()) << "opening the screen removes its alert";
}

// Compares all four buttons at once, so a change to a wrong button is noticed as well.
TEST_F(ShelterScreensTest, HudButtonsLeadToScreensWithNews) {
  // The look of a button: "-" hidden, "o" plain, "x" locked, "!" with news.
  const auto looks = [this] {
    std::string all;
    for (const char* name : {"Inventory", "Mailbox", "Friends", "Shop"}) {
      const engine::SceneObject& button = *hud->Object().FindChild("Panel")->FindChild("Tabs")->FindChild(name);
      const bool isNew = button.FindChild("Alert")->IsActiveSelf();
      const bool isLocked = button.FindChild("Lock")->IsActiveSelf();
      // The signs have an order: a hidden button counts as hidden whatever else it shows, and a
      // lock goes before news.
      all += !button.IsActiveSelf() ? '-' : isLocked ? 'x' : isNew ? '!' : 'o';
    }
    return all;
  };
  // At the start the friends are locked by the configuration and the shop, which has no screen in
  // this template, is hidden.
  EXPECT_EQ(looks(), "oox-");
  auto letter = std::make_shared<meta::MailboxNotification>();
  alerts.ActivateAlert(letter);
  Pass();
  EXPECT_EQ(looks(), "o!x-");
  auto tuned = std::make_shared<meta::ShelterTabNotification>();
  tuned->TabId = ShelterTabId::Workbench;
  alerts.ActivateAlert(tuned);
  // The letter's alert ends together with the start of the other, so the mailbox has to lose its
  // mark while the inventory gets one.
  alerts.DeactivateAlert(letter);
  Pass();
  EXPECT_EQ(looks(), "!ox-") << "the inventory's button leads to the workbench, which has news";
}

// The HUD offers a module while the character looks at it. Pressing the button publishes a request
// to enter instead of opening a screen itself.
TEST_F(ShelterScreensTest, ModuleInViewCanBeEntered) {
  struct Character final : battle::IShelterHudDataProvider {
    bool IsInteractiveObjectInView() const override { return sees; }
    core::UniqueId GetShelterModuleUniqueId() const override { return {}; }
    bool sees = true;
  } character;
  // A reference into the component, so the test can later turn the same module into a ruin by
  // setting its level to 0.
  int32_t& level = account.Build(meta::Storeroom).GetComponent<items::ShelterModuleComponent>()->CurrentLevel;
  level = 1;
  modules.SetAccountContext(account.MakeContext(false));
  std::string entered;
  events.Subscribe<EnterShelterModuleEventArgs>(
      [&](const auto& e) { entered += std::to_string(static_cast<int>(e.TabData.TabName)) + " "; }, this);
  const engine::SceneObject& panel = *hud->Object().FindChild("BlockPanel");
  const auto press = [&] {
    panel.FindChild("Select")->FindBelow<ButtonController>()->Click();
    Pass();
  };
  // A character alone doesn't open the panel. It appears once the HUD is told which foundation is
  // in view.
  hud->SetDataProvider(&character);
  EXPECT_FALSE(panel.IsActiveSelf());
  hud->SetInteractionPanel(meta::kTestFoundation);
  EXPECT_TRUE(panel.IsActiveSelf());
  press();
  EXPECT_EQ(entered, "13 ");
  // The panel is still shown, so the HUD must ask again at the press whether anything is in view.
  character.sees = false;
  press();
  EXPECT_EQ(entered, "13 ") << "the character has just turned away";
  character.sees = true;
  // Level 0 leads to tab 9 instead of the module's own tab 13. The panel wasn't set again, so the
  // level is read at the press.
  level = 0;
  press();
  EXPECT_EQ(entered, "13 9 ") << "a ruin can only be built";
  // An empty id means that no module is in view, which closes the panel.
  hud->SetInteractionPanel({});
  EXPECT_FALSE(panel.IsActiveSelf());
}

// Publishes the event of a clicked notification and watches which screen the requests object opens
// from it.
TEST_F(ShelterScreensTest, NotificationsOpenTheirScreenUnlessARaidIsSearched) {
  ShelterScreenRequests requests(*host, *hud, events, meta::TestDesignData::Get().Blocks);
  const auto tap = [&](const auto& notification) {
    events.Publish(NotificationClickedEvent(notification));
    Pass();
  };
  // A click during the search is dropped, not put off: the tab bar is still hidden after the
  // search has ended.
  requests.SetSearchingRaid(true);
  tap(std::make_shared<meta::MailboxNotification>());
  EXPECT_FALSE(host->IsTabBarVisible());
  requests.SetSearchingRaid(false);
  // This notification has no tab set, so there is nowhere to go and nothing may open.
  tap(std::make_shared<meta::ShelterTabNotification>());
  EXPECT_FALSE(host->IsTabBarVisible()) << "the notification has no screen";
  tap(std::make_shared<meta::MailboxNotification>());
  EXPECT_TRUE(host->IsTabVisible(107));
  EXPECT_FALSE(hud->IsPanelVisible());
  // The notification knows its foundation only. Its tab is found from the foundation, and the open
  // letters are left for it.
  auto built = std::make_shared<meta::BuildShelterModuleNotification>();
  built->ShelterModuleFoundationId = meta::kTestFoundation;
  tap(built);
  EXPECT_TRUE(host->IsTabVisible(113));
}

// A guideline that must be followed leaves one way open: ways to other screens are refused until
// its alert ends.
TEST_F(ShelterScreensTest, QuestsLeadThePlayerToAScreen) {
  const auto leadTo = [this](int32_t uiElementId) {
    meta::QuestUiElementGuidelineData guideline;
    guideline.UiElementId = uiElementId;
    // The alert is returned so that a test can end the guideline. It takes effect after some
    // frames.
    const auto alert = guideline.CreateNotificationData({.IsFollowGuidelineRequired = true});
    alerts.ActivateAlert(alert);
    Pass();
    return alert;
  };
  const auto toLetters = leadTo(307);  // the HUD's button for letters
  EXPECT_TRUE(hud->Object()
                  .FindChild("Panel")
                  ->FindChild("Tabs")
                  ->FindChild("Mailbox")
                  ->Find<ButtonController>()
                  ->GetGuidelineVisible());
  // The question is asked for the tab the player wants. It is true for a tab the guideline doesn't
  // lead to, which is then refused, and false for the right one.
  EXPECT_TRUE(hud->IsFollowGuidelineRequired({.TabName = ShelterTabId::Inventory}));
  EXPECT_FALSE(hud->IsFollowGuidelineRequired({.TabName = ShelterTabId::Mailbox}));
  alerts.DeactivateAlert(toLetters);
  Pass();
  EXPECT_FALSE(hud->IsFollowGuidelineRequired({.TabName = ShelterTabId::Inventory}));

  Enter(ShelterTabId::Inventory);
  // Points to the workbench's tab while the inventory is open. The orders are refused, so 100
  // stays visible, and the workbench opens.
  leadTo(113);
  Enter(ShelterTabId::Orders);
  EXPECT_TRUE(host->IsTabVisible(100));
  Enter(ShelterTabId::Workbench);
  EXPECT_TRUE(host->IsTabVisible(113));
}

// The image starts with an alpha of 0 and fades between 0 and 0.8 in 0.2 seconds, so the half
// seconds waited below are enough for a whole fade.
TEST_F(ShelterScreensTest, TheHintHowToMoveGoesWithTheFirstStep) {
  app.Assets().AddFile("Root", R"({"format": 1, "objects": [{"name": "Root", "rect": {}, "components": [
      {"type": "BaseView", "id": "view"}, {"type": "Image", "id": "arrows", "color": "#FFFFFF00"},
      {"type": "ShelterUiController", "_view": {"ref": "view"}, "_imagesToFadeOut": [{"ref": "arrows"}],
       "_imagesToFadeAlphaRange": [0, 0.8], "_fadeDuration": 0.2}]}]})");
  const meta::NpcBioDataRepository people;
  meta::LobbyShopManager shops(sender, people, alerts, events);
  // The shelter's controller needs more services than the other tests. They are added in a further
  // scope on top of the fixture's, before the controller is shown.
  const std::unique_ptr<engine::Scope> screenServices = std::move(services);
  engine::ScopeBuilder b(screenServices.get());
  b.Instance(shops);
  b.Instance(analytics.Manager);
  b.Single<battle::NullLightingManager>().As<battle::ILightingManager>();
  b.Instance(Show<NpcMessageController>("UI/NpcMessage"));
  b.Single<battle::SceneManager>();
  b.Single<FingerHintManager, UiManager, battle::SceneManager, core::EventManager, items::IItemsManager>();
  services = b.Build();
  auto& root = ShowOnScreen<ShelterUiController>("Root");
  const auto& arrows = *root.Find<engine::Image>();

  root.ShowMovementHint();
  Pass(0.5);
  EXPECT_EQ(arrows.Alpha(), 0.8f);
  // Waits a second before it fades. After 0.5 seconds the image is unchanged, and after 1.5
  // seconds both the wait and the fade of 0.2 are over.
  root.HideMovementHint(1);
  Pass(0.5);
  EXPECT_EQ(arrows.Alpha(), 0.8f);
  Pass(1);
  EXPECT_EQ(arrows.Alpha(), 0);
  root.ShowMovementHint();
  Pass(0.5);
  // The first movement hides the hint without a call and without the wait: half a second later it
  // is gone.
  app.Key("<Keyboard>/w", true);
  Pass(0.5);
  EXPECT_EQ(arrows.Alpha(), 0);

  // No finger is down yet, so nothing can be pointed at.
  EXPECT_FALSE(ShelterUiController::IsPointerOverUiObject());
  for (const float x : {100, 1000}) {  // on the inventory's button, and beside all buttons
    app.Touch(0).Down(x, 910);
    // One frame makes the touch known. The check must come before the finger is lifted.
    app.Step();
    EXPECT_EQ(ShelterUiController::IsPointerOverUiObject(), x == 100);
    app.Touch(0).Up();
    Pass();
  }
}

}  // namespace ui
