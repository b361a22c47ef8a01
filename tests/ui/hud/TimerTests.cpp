/*
 * Sets the time left in a client world and checks what the player gets to see: announcements in a
 * banner, a blinking clock and a notice at the end. The fixture assigns a raid mode, then builds
 * one scope from which both the banner and the clock get their services. Tests write the time with
 * SetTimeLeft, which also steps the app so that the UI can catch up, and then read the scene
 * objects.
 */
#include "battle/rules/modes/BattleSessionTimer.h"
#include "battle/rules/modes/ClientGameModes.h"
#include "battle/rules/modes/GameModeEvents.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/Worlds.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "meta/npcs/NpcBioData.h"
#include "tests/ui/ScreenFixture.h"
#include "ui/SharedControllers.h"
#include "ui/hud/HudTimers.h"
#include "ui/screens/UiManager.h"
#include "ui/voices/NpcMessageController.h"
#include "ui/voices/PopupNotificationController.h"

namespace ui {

// Tests the timer of a raid of ten minutes.
class RaidTimerTest : public ScreenTest {
 protected:
  RaidTimerTest() {
    // The manager is started before the mode is published, and Update delivers the event, so the
    // raid mode is assigned before the clock is shown.
    gameMode.Start();
    events.Publish(battle::GameModeAssignedEventArgs(std::make_shared<battle::ClientRaidGameMode>()));
    events.Update();
    engine::SceneObject& shared =
        *engine::Instantiate(app.LoadTemplate("UI/Screens/SharedControllers"), &manager.BaseCanvas().Object());
    banner = shared.FindBelow<NpcMessageController>();
    // The shared controllers add themselves to the builder, so injecting into them has to wait
    // until Build has made the scope.
    engine::ScopeBuilder b(scope.get());
    b.Instance(manager);
    b.Instance(people).As<meta::INpcBioDataRepository>();
    b.Instance(gameMode);
    shared.FindBelow<SharedControllers>()->RegisterInstances(b, SharedControllers::RegistrationMode::Default);
    services = b.Build();
    services->Inject(*banner);
    services->Inject(*shared.FindBelow<PopupNotificationController>());
    banner->InitializeFrom();
    // The moments are out of order, 300, 600 and 60 seconds, so the clock can't rely on a sorted
    // list.
    app.Assets().AddFile("Timer", R"({"format": 1, "objects": [{"rect": {}, "components": [{"type": "Canvas"}],
      "children": [{"template": "UI/Hud/SessionTimer", "set": {"controller._notifications": [
        {"Time": 300}, {"Time": 600}, {"Time": 60}]}}]}]})");
    clock = &Show<SessionTimerController>("Timer");
    InjectScreen(*services, clock->Object());
  }
  ~RaidTimerTest() override {
    // The manager was built on the world, so it goes first.
    gameMode.Dispose();
    world.Dispose();
  }
  void SetTimeLeft(float seconds) {
    world.SetSingle(battle::BattleSessionTimer{.Duration = 600, .TimeLeft = seconds});
    // Twelve steps of 0.05 s give the UI 0.6 s to react.
    for (int i = 0; i < 12; ++i) app.Step(0.05);
  }
  // The visible announcement; empty without any.
  std::string Announcement() const {
    if (!banner->IsVisible()) return {};
    // The banner has other labels too, so the announcement is known by the word "left". Its first
    // five characters are the time, such as "05:00".
    for (const engine::Label* label : banner->Object().FindAllBelow<engine::Label>())
      if (label->Text().find("left") != std::string::npos) return label->Text().substr(0, 5);
    return {};
  }

  engine::World& world = engine::Worlds::Create("Client", engine::WorldKind::Client, engine::SystemRegistry());
  battle::NullInGameUiController nobody;
  // Members are built in the order of declaration, so this one has to stay below world and nobody.
  battle::GameModeManager gameMode{world, events, nobody};
  UiManager& manager = Show<UiManager>("UI/UIBaseSystems");
  meta::NpcBioDataRepository people;
  std::unique_ptr<engine::Scope> services;
  NpcMessageController* banner = nullptr;
  SessionTimerController* clock = nullptr;
};

TEST_F(RaidTimerTest, AnnouncesTheLastOfTheMomentsThatHavePassed) {
  EXPECT_FALSE(clock->StartCountdown()) << "the server hasn't sent the time yet";
  // Clears the banner after reading, so that an announcement isn't seen again in the next call and
  // an empty answer means that nothing new was said.
  const auto announcedAt = [&](float timeLeft) {
    SetTimeLeft(timeLeft);
    const std::string announcement = Announcement();
    banner->Clear();
    return announcement;
  };
  // At 400 s the moment at 600 has passed. None lies between 400 and 301, then 299 passes 300 and
  // 50 passes 60. At 40 no moment is left.
  EXPECT_EQ(announcedAt(400), "10:00");
  EXPECT_EQ(announcedAt(301), "");
  EXPECT_EQ(announcedAt(299), "05:00");
  EXPECT_EQ(announcedAt(50), "01:00");
  EXPECT_EQ(announcedAt(40), "");
}

TEST_F(RaidTimerTest, TheClockBlinksInTheLastQuarter) {
  const auto isBlinking = [&](float timeLeft) {
    SetTimeLeft(timeLeft);
    return clock->Object().FindChild("Hurry")->IsActiveSelf();
  };
  clock->StartCountdown();
  // A quarter of 600 s is 150 s, and the limit itself counts as the last quarter.
  EXPECT_FALSE(isBlinking(151));
  EXPECT_TRUE(isBlinking(150));
  EXPECT_EQ(clock->Object().FindChild("Time")->FindBelow<engine::Label>()->Text(), "02:30");
}

TEST_F(RaidTimerTest, TellsThatTheRaidGoesOnForAMomentWhenTheTimeIsUp) {
  const auto isToldToLeave = [&](float timeLeft) {
    SetTimeLeft(timeLeft);
    return clock->Object().FindChild("TimeIsUp")->IsActiveSelf();
  };
  clock->StartCountdown();
  EXPECT_FALSE(isToldToLeave(2));
  EXPECT_TRUE(isToldToLeave(0));
}

}  // namespace ui
