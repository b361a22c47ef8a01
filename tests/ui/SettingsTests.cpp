#include "ScreenFixture.h"
#include "battle/rules/control/AimAssist.h"
#include "battle/rules/control/FiringAids.h"
#include "battle/rules/weapons/AutoShoot.h"
#include "engine/base/Error.h"
#include "engine/testing/TemporaryFolder.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/ButtonController.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/GamePreferencesController.h"

namespace ui {

TEST_F(ScreenTest, SettingsAreKeptWhenTheirScreenIsClosed) {
  const engine::TemporaryFolder folder;
  auto& settings = Show<GamePreferencesController>("UI/UIBaseSystems");
  InjectScreen(*scope, settings.Object().FindAbove<UiManager>()->Object());
  const auto load = [] {
    core::GamePreferences loaded;
    core::GamePreferences::Load({}, loaded);
    return loaded.GameplaySettings.AutoShoot.Value;
  };
  bool isHeard = false;
  events.Subscribe<battle::AutoShootToggleEventArgs>([&](const auto& e) { isHeard = e.AutoShootActivated; }, this);
  bool aimsOnFire = false;
  events.Subscribe<battle::AimOnFireButtonToggleEventArgs>([&](const auto& e) { aimsOnFire = e.AimOnFireButton; },
                                                           this);
  battle::AimAssistController::RegisterConfigVars(configVars);
  configVars.Get("character.aim_assist_enabled")->SetValue("false");
  settings.Open();
  ASSERT_TRUE(settings.IsVisible());
  settings.Object().FindBelow<engine::Toggle>()->SetOn(true);
  settings.Object().FindChild("aim-on-fire-toggle")->FindBelow<engine::Toggle>()->SetOn(true);
  events.Update();
  EXPECT_TRUE(isHeard) << "at once";
  EXPECT_TRUE(aimsOnFire);
  EXPECT_FALSE(settings.Object().FindChild("aim-assist")->IsActiveSelf()) << "nobody has it";
  EXPECT_FALSE(load());
  settings.Object().FindBelow<ButtonController>()->Click();
  EXPECT_FALSE(settings.IsVisible());
  EXPECT_TRUE(load());
}

}  // namespace ui
