/*
 * Drives the input code with simulated devices in a headless app and checks what the game sees of
 * them. The scheme and cursor tests send device values or key states, step the app, and read the
 * actions or the cursor afterwards. The control scheme comes from a config variable, the tutorial
 * flag from a callback, and the cursor's state from a scene component.
 */
#include <gtest/gtest.h>

#include "battle/Register.h"
#include "battle/input/CursorStateController.h"
#include "battle/input/InputManager.h"
#include "core/config/ConfigVarManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

class InputManagerTest : public testing::Test {
 protected:
  // Registration comes first, because the tests dereference what vars.Get returns.
  InputManagerTest() { vars.RegisterConfigVarsFromAssembly("battle", InputManager::RegisterConfigVars); }

  engine::HeadlessApp app;
  core::ConfigVarManager vars;
  bool isTutorial = false;
};

TEST_F(InputManagerTest, TheSchemeDecidesOnWhatCounts) {
  for (const bool isTouched : {false, true}) {
    vars.Get("input.force_touch_scheme")->SetValue(isTouched ? "true" : "false");
    // Built anew in each pass, after the variable has been set for it.
    InputManager input([this] { return isTutorial; });
    GameplayActions gameplay = input.InputActions().Gameplay;
    EXPECT_EQ(input.IsRequireCursorLock(), !isTouched);
    app.Devices().Find("<Mouse>/delta")->Send(engine::Vec2{20, -10});
    app.Devices().Find("<Gamepad>/rightTrigger")->Send(0.6f);
    app.Step();
    // The mouse delta arrives scaled by a tenth, (20, -10) as (2, -1); with the touch scheme it is
    // dropped.
    EXPECT_EQ(gameplay.Look.Vector(), isTouched ? engine::Vec2() : engine::Vec2(2, -1));
    EXPECT_TRUE(gameplay.Fire1.TriggeredThisFrame());
    EXPECT_FALSE(GetButton(gameplay.Fire1)) << "only half way";
    app.Devices().Find("<Gamepad>/rightTrigger")->Send(0.95f);
    app.Step();
    EXPECT_TRUE(GetButton(gameplay.Fire1));
    // Back to rest, so that 0.6 counts as a fresh press in the next pass.
    app.Devices().Find("<Gamepad>/rightTrigger")->Send(0);
    app.Step();
  }
}

TEST_F(InputManagerTest, TheTutorialKeepsTheMouse) {
  InputManager input([this] { return isTutorial; });
  const engine::InputAction& fire = input.InputActions().Gameplay.Fire1;
  input.SetMouseActionsEnabled(false);
  EXPECT_FALSE(fire.IsEnabled());
  EXPECT_TRUE(input.InputActions().Gameplay.Jump.IsEnabled());
  // The callback reads the member when it is called, so the existing InputManager sees the change.
  isTutorial = true;
  input.SetMouseActionsEnabled(true);
  EXPECT_FALSE(fire.IsEnabled());
}

TEST(CursorStateController, LocksForTheGameAndFreesForMenus) {
  RegisterTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  app.Devices().SetPresent(engine::InputDevice::Mouse, true);
  app.Devices().SetPresent(engine::InputDevice::Keyboard, true);
  engine::SceneObject& object = engine::CreateObject("CursorLock");
  auto& controller = object.AddComponent<CursorStateController>();
  engine::Cursor& cursor = engine::Cursor::Current();
  const auto isLocked = [&] {
    app.Step();
    EXPECT_EQ(cursor.IsLocked(), controller.IsCursorLocked());
    EXPECT_EQ(cursor.IsVisible(), !controller.IsCursorLocked());
    return cursor.IsLocked();
  };
  EXPECT_TRUE(isLocked());
  // Something else frees the cursor; the next step locks it again.
  cursor.Free();
  EXPECT_TRUE(isLocked()) << "the window has the focus again";

  controller.FrontendIsActive(true);
  EXPECT_FALSE(isLocked());
  controller.FrontendIsActive(false);
  EXPECT_TRUE(isLocked());

  app.Key("<Keyboard>/escape", true);
  EXPECT_FALSE(isLocked());
  controller.FrontendIsActive(true);
  controller.FrontendIsActive(false);
  EXPECT_FALSE(isLocked()) << "it was free before the menu";
  app.Key("<Keyboard>/leftCtrl", true);
  app.Key("<Mouse>/leftButton", true);
  EXPECT_FALSE(isLocked());
  // A click with Ctrl held doesn't lock; letting Ctrl go while the button is still down does.
  app.Key("<Keyboard>/leftCtrl", false);
  EXPECT_TRUE(isLocked());

  engine::Destroy(&object);
  app.Step();
  EXPECT_FALSE(cursor.IsLocked());
}

}  // namespace battle
