#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/scene/Scenes.h"
#include "engine/testing/DesignText.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "items/ItemsUiFixture.h"
#include "meta/events/TrustedEvents.h"
#include "meta/notifications/AlertNotificationManager.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/shelter/ShelterNotifications.h"
#include "ui/controllers/MessageBox.h"
#include "ui/controllers/TabBarController.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/guidance/QuestGuidelineProcessors.h"
#include "ui/screens/ShelterScreen.h"
#include "ui/screens/UiElements.h"
#include "ui/shelter/ModulesUiController.h"
#include "ui/shelter/ShelterEvents.h"

namespace ui {

using meta::ShelterTabId;

// A screen that tells what it hears, and may keep the player.
class TestShelterScreen final : public GenericController<BaseView>, public IShelterScreen {
 public:
  ENGINE_TYPE(TestShelterScreen)
  void InitializeFrom(const ShelterScreenContext& context) override { close = context.CloseShelterModule; }
  void Shutdown() override { close = {}; }
  void UpdateWithDisplayList(std::span<const core::UniqueId> ids) override { modules.emplace(ids.begin(), ids.end()); }
  bool CanBecomeInvisible() const override { return !keepsPlayer; }

  bool keepsPlayer = false;
  std::function<void()> close;
  std::optional<std::vector<core::UniqueId>> modules;
};

void TestShelterScreen::Describe(engine::TypeBuilder<TestShelterScreen>& t) {
  t.Base<AbstractController>().Implements<IShelterScreen>();
  t.Field("_view", &TestShelterScreen::_view);
}

// The host with a few screens. Tab and window have the ids 100 and 200 plus that of the tab.
class ModulesTest : public ItemsUiTest {
 protected:
  ModulesTest() {
    engine::TypeRegistry::Shared().Add<TestShelterScreen>();
    tabs.InitializeFrom(core::JsonAbstractionSerializer(meta::TestDesignData::Get().TypeResolver,
                                                        core::JsonAbstractionSerializer::Form::DesignData));
    EXPECT_TRUE(tabs.Load(R"([{"TabBarId": 30, "Groups": [
        {"Tabs": [{"TabUiElementId": 100, "WindowUiElementId": 200},
                  {"TabUiElementId": 113, "WindowUiElementId": 213},
                  {"TabUiElementId": 117, "WindowUiElementId": 217, "IsLock": true,
                   "UnlockMessage": {"TableReference": "ShelterHud", "TableEntryReference": 8009}}]},
        {"Tabs": [{"TabUiElementId": 121}, {"TabUiElementId": 105}]}]}])"));
    std::string screens, references, ids;
    for (const auto& [field, tab] : {std::pair{"_inventoryController", 0},
                                     {"_weaponTuningController", 13},
                                     {"_friendsController", 17},
                                     {"_lobbyQuestHubController", 5},
                                     {"_battlePassController", 21}}) {
      const std::string id = std::to_string(100 + tab);
      screens += R"({"name": ")" + id + R"(", "active": false, "rect": {}, "components": [
          {"type": "BaseView", "id": "view)" +
                 id + R"("}, {"type": "TestShelterScreen", "id": ")" + id + R"(", "_view": {"ref": "view)" + id +
                 R"("}}]},)";
      references += std::string("\"") + field + R"(": {"ref": ")" + id + "\"},";
      ids += R"({"ShelterTabId": )" + std::to_string(tab) + R"(, "TabUiElementId": )" + id + "},";
    }
    ids.pop_back();
    app.Assets().AddFile("Modules", R"({"format": 1, "objects": [{"name": "Modules", "rect": {}, "components": [
        {"type": "BaseView", "id": "view"}, {"type": "CanvasGroup", "id": "group"},
        {"type": "ModulesUiController", "_view": {"ref": "view"}, "_tabBarUiElementId": 30, )" +
                                        references +
                                        R"("_retrievingInformationView": {"ref": "group"},
         "_tabBarController": {"ref": "bar/controller"}, "_tabBarBackButton": {"ref": "back/controller"},
         "_shelterTabIdMap": [)" + ids + R"(]}], "children": [)" +
                                        screens +
                                        R"({"id": "bar", "template": "UI/TabBar"},
         {"id": "back", "template": "UI/NamedButton"}]}]})");
    itemServices = std::move(services);
    engine::ScopeBuilder b(itemServices.get());
    b.Instance(alerts).As<meta::IAlertNotificationManager>();
    b.Instance(meta::TestDesignData::Get().Blocks).As<meta::IShelterBlockDataRepository>();
    b.Instance(tabs).As<ITabBarConfigurationDataRepository>();
    b.Instance(texts);
    b.Instance(guidelines);
    services = b.Build();
    host = &ShowOnScreen<ModulesUiController>("Modules");
    host->InitializeFrom(context.DataProvider());
    events.Subscribe<meta::ShelterModuleOpenedEventArgs>(
        [this](const auto& e) {
          told += std::to_string(static_cast<int>(e.ShelterTabName)) + " ";
          if (e.OriginShelterTabNames)
            told += "from " + std::to_string(static_cast<int>((*e.OriginShelterTabNames)[0])) + " ";
        },
        this);
    events.Subscribe<ExitShelterModuleEventArgs>([this](const auto&) { told += "closed "; }, this);
  }
  ~ModulesTest() override { host->Shutdown(); }

  void Enter(ShelterTabId tab) {
    host->EnterShelterModule({.TabName = tab});
    Pass();
  }
  TestShelterScreen& Screen(ShelterTabId tab) const {
    const auto screens = host->Object().FindAllBelow<TestShelterScreen>();
    const std::string name = std::to_string(host->GetTabUiElementId(tab));
    return **std::ranges::find_if(screens, [&](const auto* screen) { return screen->Object().Name() == name; });
  }
  TabSelectorController& Tab(ShelterTabId tab) const {
    const auto& bar = *host->Object().FindBelow<TabBarController>();
    return *bar.View().TryGetTab(*bar.TryGetIndex(host->GetTabUiElementId(tab)));
  }

  struct Notifications final : meta::IClientNotificationManager {
    const meta::AccountNotifications* GetNotifications() const override { return nullptr; }
    void MarkNotificationsAsRead(std::span<const core::UniqueId>) override {}
  } notifications;
  meta::AlertNotificationManager alerts{events, notifications};
  const UiElementsManager elements{events, uiManager};
  const QuestGuidelineProcessorFactory processors{events, alerts};
  QuestGuidelineManager guidelines{events, elements, context, alerts, processors};
  TabBarConfigurationDataRepository tabs;
  LocalizationHelper texts{meta::TestDesignData::Get().Templates, meta::TestDesignData::Get().Foundations};
  std::unique_ptr<engine::Scope> itemServices;
  ModulesUiController* host = nullptr;
  std::string told;
};

TEST_F(ModulesTest, ScreensOpenOneAfterTheOtherBelowTheTabBar) {
  EXPECT_FALSE(host->IsTabBarVisible());
  Enter(ShelterTabId::Inventory);
  EXPECT_TRUE(Screen(ShelterTabId::Inventory).IsVisible());
  EXPECT_EQ(Screen(ShelterTabId::Inventory).modules->size(), 0u) << "it has no block";
  Tab(ShelterTabId::Workbench).Object().FindBelow<ButtonController>()->Click();
  Pass();
  EXPECT_FALSE(Screen(ShelterTabId::Inventory).IsVisible());
  EXPECT_EQ(Screen(ShelterTabId::Workbench).modules, std::vector{meta::kTestFoundation});

  Screen(ShelterTabId::Workbench).keepsPlayer = true;
  Enter(ShelterTabId::Inventory);
  host->CloseShelterModule();
  EXPECT_TRUE(host->IsTabVisible(113)) << "until the screen lets the player go";
  Screen(ShelterTabId::Workbench).keepsPlayer = false;
  Screen(ShelterTabId::Workbench).close();
  Pass();
  EXPECT_FALSE(host->IsTabBarVisible());
  EXPECT_EQ(told, "0 13 from 0 closed ");
}

TEST_F(ModulesTest, LockedTabsTellWhyAndStayClosed) {
  Enter(ShelterTabId::Inventory);
  EXPECT_EQ(Tab(ShelterTabId::Friends).GetState(), TabSelectorController::State::Locked);
  EXPECT_FALSE(Tab(ShelterTabId::Orders).IsVisible()) << "of another group";
  Tab(ShelterTabId::Friends).Object().FindBelow<ButtonController>()->Click();
  Pass();
  const auto* box = engine::FindInScenes<MessageBox>();
  ASSERT_TRUE(box);
  EXPECT_EQ(box->Object().FindBelow<engine::LocalizedText>()->GetString().Entry().id, 8009);
  EXPECT_TRUE(host->IsTabVisible(100));
  EXPECT_FALSE(host->CanEnterModule({.TabName = ShelterTabId::Mailbox}, true)) << "there is no such screen";
}

TEST_F(ModulesTest, OrdersLeadFromTheClosedShelterToTheCalendar) {
  Enter(ShelterTabId::Orders);
  Enter(ShelterTabId::Orders);
  EXPECT_EQ(told, "21 5 from 21 ");
}

TEST_F(ModulesTest, TabsAreFoundByTheirWindows) {
  EXPECT_EQ(host->GetShelterTabIdByWindowId(213), ShelterTabId::Workbench);
  EXPECT_EQ(host->GetShelterTabIdByWindowId(1), ShelterTabId::NullTab);
}

TEST_F(ModulesTest, AlertsMarkTheirTabs) {
  Enter(ShelterTabId::Inventory);
  auto news = std::make_shared<meta::ShelterTabNotification>();
  news->TabId = ShelterTabId::Workbench;
  alerts.ActivateAlert(news);
  Pass();
  EXPECT_EQ(Tab(ShelterTabId::Workbench).GetState(), TabSelectorController::State::Alert);
  EXPECT_EQ(Tab(ShelterTabId::Inventory).GetState(), TabSelectorController::State::Selected);

  auto built = std::make_shared<meta::BuildShelterModuleNotification>();
  built->ShelterModuleFoundationId = meta::kTestFoundation;
  alerts.ActivateAlert(built);
  Enter(ShelterTabId::Workbench);
  EXPECT_FALSE(alerts.HasAlert<meta::BuildShelterModuleNotification>()) << "the player sees it now";
}

}  // namespace ui
