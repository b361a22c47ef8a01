/*
 * Tests how mouse, gamepad and touch input become gameplay actions, and when the cursor is locked.
 * Simulated devices or fingers send values, a step of the app processes them, and the tests read
 * the actions or the cursor. On-screen controls take a longer way: they turn touches into values
 * of gamepad or virtual mouse controls, which the actions then read. The config var for the touch
 * scheme is set before the InputManager is created.
 */
#include <gtest/gtest.h>

#include "battle/rules/Register.h"
#include "battle/rules/input/CursorStateController.h"
#include "battle/rules/input/InputManager.h"
#include "core/config/ConfigVarManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

class InputManagerTest : public testing::Test {
 protected:
  InputManagerTest() { vars.RegisterConfigVarsFromAssembly("battle", InputManager::RegisterConfigVars); }

  engine::HeadlessApp app;
  core::ConfigVarManager vars;
  // Read through the callback given to the InputManager, so a test can change it while the manager
  // is in use.
  bool isTutorial = false;
};

TEST_F(InputManagerTest, SchemeDecidesWhichDevicesCount) {
  for (const bool isTouched : {false, true}) {
    vars.Get("input.force_touch_scheme")->SetValue(isTouched ? "true" : "false");
    InputManager input([this] { return isTutorial; });
    GameplayActions gameplay = input.InputActions().Gameplay;
    EXPECT_EQ(input.IsRequireCursorLock(), !isTouched);
    // The mouse is scaled by a tenth, so (20, -10) becomes (2, -1). With the touch scheme it
    // doesn't count, while the gamepad counts in both.
    app.Devices().Find("<Mouse>/delta")->Send(engine::Vec2{20, -10});
    app.Devices().Find("<Gamepad>/rightTrigger")->Send(0.6f);
    app.Step();
    EXPECT_EQ(gameplay.Look.Vector(), isTouched ? engine::Vec2() : engine::Vec2(2, -1));
    // The two questions have different limits: 0.6 is enough to trigger the action, but GetButton
    // needs more and accepts 0.95.
    EXPECT_TRUE(gameplay.Fire1.TriggeredThisFrame());
    EXPECT_FALSE(GetButton(gameplay.Fire1)) << "the trigger is pressed only half-way";
    app.Devices().Find("<Gamepad>/rightTrigger")->Send(0.95f);
    app.Step();
    EXPECT_TRUE(GetButton(gameplay.Fire1));
    // The app is shared by both rounds, so the trigger must be released before the next one.
    app.Devices().Find("<Gamepad>/rightTrigger")->Send(0);
    app.Step();
  }
}

TEST_F(InputManagerTest, TheTutorialKeepsTheMouse) {
  InputManager input([this] { return isTutorial; });
  const engine::InputAction& fire = input.InputActions().Gameplay.Fire1;
  // Fire1 goes off with the mouse, but Jump stays on, so only some of the actions are affected.
  input.SetMouseActionsEnabled(false);
  EXPECT_FALSE(fire.IsEnabled());
  EXPECT_TRUE(input.InputActions().Gameplay.Jump.IsEnabled());
  // During the tutorial a request to enable the mouse actions has no effect, and they stay as they
  // were.
  isTutorial = true;
  input.SetMouseActionsEnabled(true);
  EXPECT_FALSE(fire.IsEnabled());
}

TEST_F(InputManagerTest, FingersSteer) {
  vars.Get("input.force_touch_scheme")->SetValue("true");
  RegisterRulesTypes(engine::TypeRegistry::Shared());
  app.Device().SetDpi(400);  // 1920 x 1080 pixels are 5.5 inches
  // Look covers the right half of the screen, x from 960, and Move the left half. Jump is 100
  // pixels from the lower right corner, at (1820, 100), and therefore lies over Look.
  app.Assets().AddFile("Touch", R"({ "format": 1, "objects": [ { "name": "Touch", "rect": {}, "components": [
    {"type": "Canvas"}], "children": [
    { "name": "Look", "rect": {"anchorMin": [0.5, 0], "anchorMax": [1, 1], "size": [0, 0]}, "components": [
      {"type": "Image"}, {"type": "TouchAreaController", "_controlPath": "<VirtualMouse>/delta"}]},
    { "name": "Move", "rect": {"anchorMin": [0, 0], "anchorMax": [0.5, 1], "size": [0, 0]}, "components": [
      {"type": "Image"}, {"type": "JoystickController", "_controlPath": "<Gamepad>/leftStick", "_movementRange": 100},
      {"type": "JoystickOverloadSwitchController", "_controlPath": "<Gamepad>/leftStickPress",
        "_minOverloadDistance": 150, "_sensitiveAngleRange": [135, 45]}]},
    { "name": "Jump", "rect": {"anchorMin": [1, 0], "anchorMax": [1, 0], "position": [-100, 100]}, "components": [
      {"type": "Image"}, {"type": "OnScreenButtonController", "_controlPath": "<Gamepad>/buttonSouth"}]} ] } ] })");
  Instantiate(app.LoadTemplate("Touch"));
  InputManager input([this] { return isTutorial; });
  const GameplayActions& gameplay = input.InputActions().Gameplay;
  const auto drag = [&](int finger, float x, float y) {
    app.Touch(finger).Move(x, y);
    app.Step();
  };
  app.Step();
  app.Touch(0).Down(400, 400);
  app.Step();
  drag(0, 420, 400);
  // The finger is now 50 pixels from where it came down, half of the movement range of 100.
  drag(0, 450, 400);
  EXPECT_EQ(gameplay.Move.Vector(), engine::Vec2(0.5f, 0));
  app.Touch(1).Down(300, 300);  // a second finger doesn't move the stick
  app.Step();
  // 300 pixels upwards is beyond the range, so the stick stops at 1. It is also beyond the
  // overload distance of 150 and at 90 degrees, between 45 and 135, which presses the stick and so
  // makes the player sprint.
  drag(0, 400, 700);
  EXPECT_EQ(gameplay.Move.Vector(), engine::Vec2(0, 1));
  EXPECT_TRUE(GetButton(gameplay.Sprint));

  app.Touch(2).Down(1400, 500);
  // This finger hits the button and must not be taken for a second finger on Look.
  app.Touch(3).Down(1820, 100);
  app.Step();
  // 40 pixels at 400 dpi are 0.1 inch. The look speed goes by this length and not by the pixels
  // alone.
  drag(2, 1440, 500);
  EXPECT_NEAR(gameplay.Look.Vector().x, 6.65f, 0.01f);  // a tenth of an inch on a screen that is a little small
  EXPECT_TRUE(GetButton(gameplay.Jump));
  // Lifting the fingers has to bring stick and buttons back to rest, otherwise the player would
  // run on.
  for (int finger = 0; finger < 4; ++finger) app.Touch(finger).Up();
  app.Step();
  app.Step();
  EXPECT_EQ(gameplay.Move.Vector(), engine::Vec2());
  EXPECT_FALSE(GetButton(gameplay.Sprint) || GetButton(gameplay.Jump));
}

TEST(CursorStateController, LocksForTheGameAndFreesForMenus) {
  RegisterRulesTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  app.Devices().SetPresent(engine::InputDevice::Mouse, true);
  app.Devices().SetPresent(engine::InputDevice::Keyboard, true);
  engine::SceneObject& object = engine::CreateObject("CursorLock");
  auto& controller = object.AddComponent<CursorStateController>();
  engine::Cursor& cursor = engine::Cursor::Current();
  // Steps the app first, so that the controller can react. It also checks each time that the real
  // cursor agrees with the controller and that it is visible exactly when it is free.
  const auto isLocked = [&] {
    app.Step();
    EXPECT_EQ(cursor.IsLocked(), controller.IsCursorLocked());
    EXPECT_EQ(cursor.IsVisible(), !controller.IsCursorLocked());
    return cursor.IsLocked();
  };
  EXPECT_TRUE(isLocked());
  cursor.Free();
  EXPECT_TRUE(isLocked()) << "the cursor is locked again with the focus of the window";

  controller.FrontendIsActive(true);
  EXPECT_FALSE(isLocked());
  controller.FrontendIsActive(false);
  EXPECT_TRUE(isLocked());

  // Escape frees the cursor and stays down for the rest of the test. It doesn't prevent the later
  // lock.
  app.Key("<Keyboard>/escape", true);
  EXPECT_FALSE(isLocked());
  controller.FrontendIsActive(true);
  controller.FrontendIsActive(false);
  EXPECT_FALSE(isLocked()) << "the cursor was free before the menu";
  // A click would lock the cursor, but not while Ctrl is held. Once Ctrl is up, the button that is
  // still down is enough.
  app.Key("<Keyboard>/leftCtrl", true);
  app.Key("<Mouse>/leftButton", true);
  EXPECT_FALSE(isLocked());
  app.Key("<Keyboard>/leftCtrl", false);
  EXPECT_TRUE(isLocked());

  app.Key("<Mouse>/leftButton", false);
  // Lets the controller see the released button, so that the next press counts as a new click.
  app.Step();
  controller.SetLockCursor(false);
  controller.FrontendIsActive(true);
  app.Key("<Mouse>/leftButton", true);
  // The click falls into the time when the frontend is active. The button is still down when the
  // screen closes, and must not lock the cursor then.
  EXPECT_FALSE(isLocked());
  controller.FrontendIsActive(false);
  EXPECT_FALSE(isLocked()) << "the click was for the button that has closed the screen";
  app.Key("<Mouse>/leftButton", false);
  controller.FrontendIsActive(true);
  EXPECT_FALSE(isLocked());
  // Press and close happen without a step between them, so the controller first sees the click
  // when the frontend has already gone.
  app.Key("<Mouse>/leftButton", true);
  controller.FrontendIsActive(false);
  EXPECT_FALSE(isLocked()) << "also when it is as short as a frame";

  // The cursor is unlocked before this, so the last check makes sure that the end of the
  // controller doesn't lock it.
  engine::Destroy(&object);
  app.Step();
  EXPECT_FALSE(cursor.IsLocked());
}

}  // namespace battle
