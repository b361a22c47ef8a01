/*
 * Drives the global map screen through its buttons and reads the outcome from message boxes,
 * panels and `calls`, the text in which the fixture records requests to start or cancel a search.
 * The fixture is the screen's data provider too, so a test changes `locations` and then calls
 * UpdateAllLocationInformation. The tests also play the matchmaking side: they publish that a
 * search failed or was cancelled, and until then a tap starts no other search.
 */
#include "battle/client/home/MatchmakingEvents.h"
#include "core/events/GameEvents.h"
#include "core/time/DateTimeUtils.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Label.h"
#include "items/ItemsUiFixture.h"
#include "items/components/BodyComponents.h"
#include "items/filters/AccountFilters.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "net/account/AccountManager.h"
#include "tests/battle/client/QuietAnalytics.h"
#include "tests/net/ScriptedSender.h"
#include "ui/controllers/MessageBox.h"
#include "ui/controllers/progress/StopwatchController.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/globalmap/GlobalMapFakeController.h"
#include "ui/globalmap/GlobalMapLocationInformationController.h"
#include "ui/globalmap/UnitDescription.h"
#include "ui/globalmap/UnitInformationController.h"

namespace ui {

// Shows the screen for a map with an open location, and a location that opens at level 5.
class GlobalMapTest : public ItemsUiTest, public GlobalMapFakeController::IDataProvider {
 protected:
  GlobalMapTest() {
    auto open = std::make_shared<meta::MapSettingsData>();
    open->MapName = "Depot";
    open->MapId = 7;
    open->IconAtlasName = "UI/Widgets";
    open->IconSpriteName = "Circle";
    auto closed = std::make_shared<meta::MapSettingsData>();
    closed->UnlockRequirementsMessage = {"GlobalMap", 9301};
    closed->UnlockRequirements =
        std::make_shared<items::AccountLevelFilter>(5, std::nullopt, items::FilterPolicy::WithAll);
    locations = {{.Settings = open, .CurrentStatus = meta::GlobalMapLocation::Status::Available}, {.Settings = closed}};

    // The builder gets only a plain pointer to the parent scope, so the scope moves into a member
    // that keeps it alive, while `services` becomes the scope with the two additions.
    itemServices = std::move(services);
    engine::ScopeBuilder b(itemServices.get());
    b.Instance(analytics.Manager);
    b.Instance(localizationHelper);
    services = b.Build();
    screen = &ShowOnScreen<GlobalMapFakeController>("UI/Screens/GlobalMapView");
    screen->SetHealthDataProvider(context.DataProvider());
    // The screen reads from this object, so `locations` has to be filled by now. Calls that come
    // back while the constructor runs reach the overrides below, since they belong to this very
    // class.
    screen->InitializeFrom(*this);
    screen->SetVisible(true);
    // A search on the open location adds "Depot " and a cancellation "cancel ", so one comparison
    // checks both what was asked for and in which order.
    events.Subscribe<battle::ToBattleButtonClickedEventArgs>([this](const auto& e) { calls += e.MapName + " "; }, this);
    events.Subscribe<battle::CancelToBattleButtonClickedEventArgs>([this](const auto&) { calls += "cancel "; }, this);
    events.Subscribe<core::RequestUpdateAutoRepairEventArgs>(
        [this](const auto&) { events.Publish(core::ResponseUpdateAutoRepairEventArgs()); }, this);
  }

  int32_t CurrentUnitsCount() const override { return 0; }
  int32_t MaxUnitsCount() const override { return 0; }
  int32_t GetUnitsCount() const override { return 1; }
  engine::Vec3 GetUnitPosition(int32_t) const override { return {}; }
  const UnitDescription& GetUnitDescription(int32_t) const override { return unit; }
  const std::vector<meta::GlobalMapLocation>& GetLocations() const override { return locations; }
  engine::Transform& GetLocationsRoot() const override { return uiManager.GetTransform(); }
  float GetDeployEstimatedTime() const override { return 27; }

  // Tests use the position in this list as the index into `locations`. Inactive panels are left
  // out.
  std::vector<GlobalMapLocationInformationController*> Panels() const {
    return screen->Object().FindAllBelow<GlobalMapLocationInformationController>(engine::Search::Active);
  }
  void Tap(size_t location) {
    Panels().at(location)->Object().FindBelow<ButtonController>()->Click();
    Pass();
  }
  static MessageBox* Box() { return engine::FindInScenes<MessageBox>(); }
  static bool IsSearching() { return engine::FindInScenes<StopwatchController>(); }

  std::vector<meta::GlobalMapLocation> locations;
  const UnitDescription unit;
  std::string calls;
  GlobalMapFakeController* screen = nullptr;

 private:
  // Members are built in the order of declaration: the account manager needs both senders, and
  // `analytics` below needs the account manager.
  net::ScriptedSender<meta::IMetaServiceSender> _sender;
  net::ScriptedAuthSender _auth;
  net::AccountManager _accountManager{meta::TestDesignData::Get().Equipments, _sender, _auth, events, [] {}};

 protected:
  battle::QuietAnalytics analytics{_accountManager};
  LocalizationHelper localizationHelper{meta::TestDesignData::Get().Templates, meta::TestDesignData::Get().Foundations};
  std::unique_ptr<engine::Scope> itemServices;
};

TEST_F(GlobalMapTest, SearchBlocksOtherSearchesAndNewPanels) {
  Tap(0);
  EXPECT_TRUE(IsSearching());
  Tap(0);
  EXPECT_EQ(calls, "Depot ");
  // The list shrinks to one location during the search, but both panels stay until the search is
  // over; the check further down finds one.
  locations.pop_back();
  screen->UpdateAllLocationInformation();
  Pass();
  EXPECT_EQ(Panels().size(), 2u);

  const auto cancel = [] {
    engine::FindInScenes<StopwatchController>()->Parent()->FindBelow<ButtonController>()->Click();
  };
  cancel();
  Pass();
  EXPECT_EQ(calls, "Depot cancel ");
  uiManager.SetInputEnabled(false);  // a lock by another screen
  events.Publish(battle::MatchmakingCancellationFailedEventArgs());
  events.Publish(battle::MatchmakingFailedEventArgs(true));
  Pass();
  EXPECT_FALSE(IsSearching());
  EXPECT_EQ(ShownMessage(), "no-raid-found");
  EXPECT_EQ(Panels().size(), 1u);
  Box()->ConfirmButton().Click();
  Pass(1);
  EXPECT_FALSE(uiManager.BaseCanvas().ReceivesInput()) << "the map releases only its own lock";
}

TEST_F(GlobalMapTest, ASearchCanBeCancelledAfterOneThatFailedMeanwhile) {
  // The second round shows that the late failure of the first cancellation leaves nothing behind
  // that would block a new search or its cancellation. Unlike in the test above, the search fails
  // first and its cancellation afterwards.
  for (int i = 0; i < 2; ++i) {
    calls.clear();
    Tap(0);
    Pass(1);
    engine::FindInScenes<StopwatchController>()->Parent()->FindBelow<ButtonController>()->Click();
    Pass();
    EXPECT_EQ(calls, "Depot cancel ");
    events.Publish(battle::MatchmakingFailedEventArgs(false));
    events.Publish(battle::MatchmakingCancellationFailedEventArgs());
    Pass(1);
  }
}

TEST_F(GlobalMapTest, IconsStayWhileTheLocationsAreListedAnew) {
  const engine::SceneObject* icon = engine::FindObject("Icon");
  ASSERT_TRUE(icon);
  const auto& image = *icon->Find<engine::Image>();
  EXPECT_FALSE(image.IsEnabled()) << "the icon is still being loaded";
  Pass();
  EXPECT_TRUE(image.IsEnabled());
  // No time passes between the update and the checks, so even a brief exchange or reload of the
  // icon would be noticed.
  screen->UpdateAllLocationInformation();
  EXPECT_EQ(engine::FindObject("Icon"), icon);
  EXPECT_TRUE(image.IsEnabled());
  locations.erase(locations.begin());
  screen->UpdateAllLocationInformation();
  EXPECT_FALSE(engine::FindObject("Icon")) << "the remaining location has no icon";
}

TEST_F(GlobalMapTest, HurtPlayersAreOfferedARepair) {
  const core::UniqueId torso = Equip(meta::Torso, items::EquipmentSlotType::BodyPartTorso).Id();
  // The damage is set in the client's account and in `metaSide`, so that both agree on 50 of 100
  // before the repair.
  for (const meta::TestAccount* side : {&account, &metaSide})
    side->Items.Find(torso)->GetComponent<items::BodyPartComponent>()->Set({.Health = 50, .MaxHealth = 100});
  // An hour ahead, so the automatic repair doesn't fall due during the test.
  account.AutoRepairData.AutoRepairWillBeDoneAtUtc = core::DateTimeUtils::UtcNow() + engine::Duration::FromHours(1);
  // Taps the open location, presses the given button of the offer and lets a second pass in 50
  // steps of 0.02. The responses published meanwhile must not start a search by themselves, which
  // shows when the box is just closed.
  const auto choose = [this](ButtonController& (MessageBox::*button)() const) {
    calls.clear();
    Tap(0);
    EXPECT_EQ(ShownMessage(), "low-health");
    (Box()->*button)().Click();
    for (int i = 0; i < 50; ++i) {
      events.Publish(core::ResponseUpdateAutoRepairEventArgs());  // the response to another screen's request
      Pass(0.02);
    }
  };
  const items::IHealthDataProvider& health = *context.DataProvider().GetPlayerHealthDataProvider({});

  choose(&MessageBox::CloseButton);
  EXPECT_EQ(calls, "");
  // Without coins the repair is refused. Joining both texts checks at the same time that no search
  // was asked for.
  choose(&MessageBox::ConfirmButton);
  EXPECT_EQ(calls + ShownMessage(), "error-not-enough-zazoru-in-player");
  Box()->ConfirmButton().Click();
  Pass(1);
  // Declining the repair starts the search with the health still at 50, while closing the box
  // starts none.
  choose(&MessageBox::CancelButton);
  EXPECT_EQ(calls, "Depot ");
  EXPECT_EQ(health.GetHealth(), 50);
  events.Publish(battle::MatchmakingCanceledEventArgs());
  Pass(1);
  PutInStash(meta::Coins, {0, 0}, 100);

  Tap(0);
  Box()->ConfirmButton().Click();
  // Moves the app and the events on for a second without Pass, so the request is still unanswered
  // when Abort drops it.
  for (int i = 0; i < 50; ++i) {
    app.Step(0.02);
    events.Update();
  }
  processor.Abort({});  // drops the request without an answer
  Pass();
  EXPECT_EQ(ShownMessage(), "repair-failed");
  Box()->ConfirmButton().Click();
  Pass(1);

  // The failed attempt doesn't use up the offer: the next one repairs to 100 and the search
  // begins.
  choose(&MessageBox::ConfirmButton);
  EXPECT_EQ(calls, "Depot ");
  EXPECT_EQ(health.GetHealth(), 100);
  events.Publish(battle::MatchmakingCanceledEventArgs());
  Pass(1);
  EXPECT_EQ(ShownMessage(), "") << "the repair is offered once";
}

TEST_F(GlobalMapTest, QuestsChooseTheRaid) {
  int messages = 0;
  events.Subscribe<meta::ShowGuidelineFollowMessageEventArgs>([&](const auto&) { ++messages; }, this);
  // The target 7 is the MapId of the first location, so only that one is marked.
  const auto guideline = std::make_shared<meta::QuestGlobalMapMissionGuidelineNotificationData>(
      meta::QuestGuidelineInfo{.IsFollowGuidelineRequired = true}, meta::QuestGlobalMapMissionGuidelineData(),
      meta::GlobalMapMissionTarget{7});
  const auto isMarked = [this](size_t location) {
    return Panels().at(location)->Object().FindBelow<ButtonController>()->GetGuidelineVisible();
  };
  alerts.ActivateAlert(guideline);
  Pass();
  EXPECT_TRUE(isMarked(0));
  EXPECT_FALSE(isMarked(1));
  EXPECT_FALSE(screen->CanBecomeInvisible());
  Tap(1);
  screen->Object().FindBelow<UnitInformationController>()->ShowMessage();
  Pass();
  // Without the guideline a tap on the closed location opens a box, as the last lines prove; here
  // follow messages are sent instead.
  EXPECT_FALSE(Box());
  EXPECT_EQ(messages, 3);
  Tap(0);
  EXPECT_EQ(calls, "Depot ");
  events.Publish(battle::MatchmakingCanceledEventArgs());

  alerts.DeactivateAlert(guideline);
  Pass(1);
  EXPECT_FALSE(isMarked(0));
  EXPECT_TRUE(screen->CanBecomeInvisible());
  Tap(1);
  EXPECT_TRUE(Box());
}

TEST_F(GlobalMapTest, SomeItemsHaveToStayAtHome) {
  // The item lies inside the equipped backpack, not in a slot of its own. No "Depot " in the
  // result means that no search began.
  Put(meta::Charter, Equip(meta::Backpack, items::EquipmentSlotType::Backpack), {0, 0});
  Tap(0);
  EXPECT_EQ(calls + ShownMessage(), "forbidden-item");
}

TEST_F(GlobalMapTest, ClosedLocationsTellWhenTheyOpen) {
  // Looks up the box on each call, as the pointer belongs to the text of the box then shown. There
  // must be one.
  const auto variables = [] { return &Box()->Object().FindBelow<engine::LocalizedText>()->GetString().Variables(); };
  // 59 minutes and 59.5 seconds: the text begins with "00:59" for the next 59.5 seconds, so the
  // time the test takes doesn't matter.
  locations[1].UnlockTime = core::DateTimeUtils::UtcNow() + engine::Duration::FromSeconds(3599.5);
  screen->UpdateAllLocationInformation();
  Tap(1);
  ASSERT_TRUE(Box());
  EXPECT_EQ(variables()->Find<engine::IntVariable>("account-level")->Get(), 5);
  EXPECT_EQ(variables()->Find<engine::StringVariable>("time")->Get().substr(0, 5), "00:59");
  Box()->ConfirmButton().Click();
  Pass(1);

  locations[1].UnlockTime = core::DateTimeUtils::UtcNow();
  screen->UpdateAllLocationInformation();
  Tap(1);
  Pass(1);
  EXPECT_FALSE(Box()) << "an open location shows no message";
  EXPECT_EQ(calls, "");
}

}  // namespace ui
