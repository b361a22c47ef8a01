/*
 * Drives a headless application with made-up keys, sticks, mouse moves and touches and checks what
 * the actions of one JSON set report. The usual path is to send values to controls, run a frame
 * with app.Step() and then read the actions. Values sent between two steps belong to the same
 * frame, so the tests place their steps with care. The actions answer after the set or one of its
 * maps is enabled, and a binding mask narrows down which bindings count. Pointer changes are read
 * straight from the devices instead.
 */
#include "engine/base/Error.h"
#include "engine/input/InputActions.h"
#include "engine/input/OnScreenControl.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeBuilder.h"

namespace engine {
namespace {

// The bindings clash on purpose. Move has both keys and a stick, so the stronger one must win;
// Look has one binding per group, so the mask decides; and the T key serves both SecondAction and,
// together with left shift, ThirdAction.
constexpr std::string_view kActions = R"json({
  "schemes": [ {"name": "Desktop", "group": "Desktop"}, {"name": "TouchScreen", "group": "TouchScreen"} ],
  "maps": [
    { "map": "Gameplay", "actions": [
      { "action": "Fire", "bindings": [ {"path": "<Gamepad>/rightTrigger", "processors": ["AxisDeadzone"]},
                                        {"path": "<Mouse>/leftButton", "groups": ["Desktop"]} ] },
      { "action": "Move", "kind": "vector", "bindings": [
        {"up": "<Keyboard>/w", "down": "<Keyboard>/s", "left": "<Keyboard>/a", "right": "<Keyboard>/d"},
        {"path": "<Gamepad>/leftStick"} ] },
      { "action": "Look", "kind": "vector", "bindings": [
        {"path": "<Mouse>/delta", "groups": ["Desktop"], "processors": ["ScaleVector2(x=0.1,y=0.1)"]},
        {"path": "<VirtualMouse>/delta", "groups": ["TouchScreen"]} ] } ] },
    { "map": "GameplayUI", "actions": [
      { "action": "SecondAction", "bindings": [ {"path": "<Keyboard>/t"} ] },
      { "action": "ThirdAction", "bindings": [ {"modifier": "<Keyboard>/leftShift", "path": "<Keyboard>/t"} ] } ] } ] })json";

class InputTest : public testing::Test {
 protected:
  // The result of FindAction is dereferenced unchecked, so the name must be one from kActions.
  InputAction& Find(std::string_view name) { return *set.FindAction(name); }

  // Declared before the set, so the application exists when the set is built and is destroyed
  // after it.
  HeadlessApp app;
  InputActionSet set{kActions};
};

// W and D together give (1, 1), which is scaled to length 1, so 0.7071 on both axes. That beats
// the stick with its length of 0.5. Once the keys are up, the stick shows through with the value
// it was sent a frame earlier, so a control keeps its value until it gets another one.
TEST_F(InputTest, ReadsTheStrongestBinding) {
  set.Enable();
  app.Key("<Keyboard>/w", true);
  app.Key("<Keyboard>/d", true);
  app.Devices().Find("<Gamepad>/leftStick")->Send(Vec2{-0.5f, 0});
  app.Step();
  EXPECT_NEAR(Find("Move").Vector().x, 0.7071f, 1e-4f);
  EXPECT_NEAR(Find("Move").Vector().y, 0.7071f, 1e-4f);
  app.Key("<Keyboard>/w", false);
  app.Key("<Keyboard>/d", false);
  app.Step();
  EXPECT_EQ(Find("Move").Vector(), (Vec2{-0.5f, 0}));
}

TEST_F(InputTest, TriggersHaveADeadzone) {
  set.Enable();
  InputControl& trigger = *app.Devices().Find("<Gamepad>/rightTrigger");
  // Small values read as 0 and large ones as 1 already before the end of the way; those between
  // are stretched. 0.46875 fits limits of 0.125 and 0.925: (0.5 - 0.125) / (0.925 - 0.125) = 0.375
  // / 0.8.
  const struct { float sent, read; } cases[] = {{0.1f, 0}, {0.5f, 0.46875f}, {0.95f, 1}};
  for (const auto& [sent, read] : cases) {
    trigger.Send(sent);
    app.Step();
    EXPECT_FLOAT_EQ(Find("Fire").Value(), read);
  }
  EXPECT_TRUE(Find("Fire").TriggeredThisFrame());
  // Nothing new is sent, so the trigger is still held at 0.95. The action must not count as
  // triggered again for that.
  app.Step();
  EXPECT_FALSE(Find("Fire").TriggeredThisFrame());
}

// Two moves in one frame are summed, (3, 1) + (2, 0) = (5, 1), where a stick would keep the last
// value. The next frame starts from zero again.
TEST_F(InputTest, MovementsAddUpForOneFrame) {
  set.Enable();
  set.SetBindingMask("TouchScreen");
  app.Devices().Find("<VirtualMouse>/delta")->Send(Vec2{3, 1});
  app.Devices().Find("<VirtualMouse>/delta")->Send(Vec2{2, 0});
  app.Devices().MoveMouse({500, 500}, {500, 500});  // the binding mask leaves out the mouse
  app.Step();
  EXPECT_EQ(Find("Look").Vector(), (Vec2{5, 1}));
  app.Step();
  EXPECT_EQ(Find("Look").Vector(), Vec2());
  set.SetBindingMask("Desktop");
  // The second argument is the movement from (500, 500) to (510, 480). The processor scales it by
  // 0.1, so (10, -20) reads as (1, -2).
  app.Devices().MoveMouse({510, 480}, {10, -20});
  app.Step();
  EXPECT_EQ(Find("Look").Vector(), (Vec2{1, -2}));
}

// Both halves press the same two keys within one frame, so only the order of the presses differs.
// With shift first both actions trigger; with T first the action with the modifier doesn't.
TEST_F(InputTest, ModifiersComeFirst) {
  set.Enable();
  app.Key("<Keyboard>/leftShift", true);
  app.Key("<Keyboard>/t", true);
  app.Step();
  EXPECT_TRUE(Find("SecondAction").TriggeredThisFrame());
  EXPECT_TRUE(Find("ThirdAction").TriggeredThisFrame());
  // Both keys have to be up for a frame, so that the second half starts with fresh presses.
  app.Key("<Keyboard>/leftShift", false);
  app.Key("<Keyboard>/t", false);
  app.Step();

  app.Key("<Keyboard>/t", true);
  app.Key("<Keyboard>/leftShift", true);
  app.Step();
  EXPECT_TRUE(Find("SecondAction").TriggeredThisFrame());
  EXPECT_FALSE(Find("ThirdAction").TriggeredThisFrame());
}

// Enabling treats held controls in two ways. Move takes over the held W at once, even before the
// next step, while the held T doesn't fire SecondAction until it is released and pressed again.
TEST_F(InputTest, HeldControlsWhenEnabled) {
  app.Key("<Keyboard>/w", true);
  app.Key("<Keyboard>/t", true);
  app.Step();
  int moves = 0;
  const Subscription listening = Find("Move").OnPerformed([&](InputAction&) { ++moves; });
  set.Enable();
  EXPECT_EQ(Find("Move").Vector(), (Vec2{0, 1}));
  app.Step();
  EXPECT_EQ(moves, 1);
  EXPECT_EQ(Find("SecondAction").Value(), 0);
  app.Key("<Keyboard>/t", false);
  app.Step();
  app.Key("<Keyboard>/t", true);
  app.Step();
  EXPECT_TRUE(Find("SecondAction").TriggeredThisFrame());
  // Still one call: W is held without a change, and the presses of T don't concern Move.
  EXPECT_EQ(moves, 1);
  // Disabling one map sets its action to zero though T is still down. Move belongs to the other
  // map and keeps its 1, the length of (0, 1).
  set.FindMap("GameplayUI")->Disable();
  EXPECT_EQ(Find("SecondAction").Value(), 0);
  EXPECT_EQ(Find("Move").Value(), 1);
}

// A tap must be seen even if press and release fall into one frame.
TEST_F(InputTest, ShortTapsAreSeen) {
  set.Enable();
  app.Key("<Keyboard>/t", true);
  app.Key("<Keyboard>/t", false);
  app.Touch(0).Down(10, 20);
  app.Touch(0).Move(15, 20);
  app.Touch(0).Up();
  app.Step();
  EXPECT_TRUE(Find("SecondAction").TriggeredThisFrame());
  EXPECT_EQ(Find("SecondAction").Value(), 1);
  ASSERT_EQ(app.Devices().Touches().size(), 1u);
  // Down, move and up all came before the step. The frame reports the touch as begun, already at
  // its last position, and puts off the end to the next frame; after that the touch is gone.
  EXPECT_EQ(app.Devices().Touches()[0].phase, TouchPhase::Began);
  EXPECT_EQ(app.Devices().Touches()[0].position, (Vec2{15, 20}));
  app.Step();
  EXPECT_EQ(Find("SecondAction").Value(), 0);
  EXPECT_EQ(app.Devices().Touches()[0].phase, TouchPhase::Ended);
  EXPECT_TRUE(app.Devices().WasPointerPressedOrReleased());
  app.Step();
  EXPECT_TRUE(app.Devices().Touches().empty());
  EXPECT_FALSE(app.Devices().WasPointerPressedOrReleased());
}

// Four events are sent without a step in between: a press, its release, another press and a move.
// The last two happen under the lock and leave no pointer change, so two changes remain.
TEST_F(InputTest, LockedCursorPointsAtNothing) {
  InputDevices& devices = app.Devices();
  devices.PressMouse(MouseButton::Left, true, {1, 2});
  Cursor::Current().SetLocked(true);
  // The release reaches the object that got the press, though the cursor is locked by now.
  devices.PressMouse(MouseButton::Left, false, {1, 2});
  devices.PressMouse(MouseButton::Left, true, {1, 2});
  devices.MoveMouse({5, 2}, {4, 0});
  const auto changes = devices.PointerChanges();
  ASSERT_EQ(changes.size(), 2u);
  EXPECT_EQ(changes[0].id, -1);
  EXPECT_EQ(changes[1].kind, PointerChange::Kind::Release);
  Cursor::Current().Free();
  EXPECT_FALSE(Cursor::Current().IsLocked());
}

// Puts a control on the screen that feeds the left stick of the gamepad. The using declaration
// makes SendValue public, so the test can play the finger.
class Stick final : public OnScreenControl {
 public:
  // The macro has to declare Describe, which is defined below the class, as nothing else in the
  // class does.
  ENGINE_TYPE(Stick)
  const std::string& ControlPath() const override { return _controlPath; }
  using OnScreenControl::SendValue;

 private:
  std::string _controlPath = "<Gamepad>/leftStick";
};
void Stick::Describe(TypeBuilder<Stick>& t) {
  t.Base<OnScreenControl>();
}

// The weaker value is sent last. If both sources wrote to one control, it would overwrite (0.25,
// 0.5); as separate devices they compete and the stronger one wins. Disabling the component takes
// its value away, so the resting stick shows.
TEST_F(InputTest, ControlsOnTheScreenCountAsDevices) {
  set.Enable();
  auto& stick = CreateObject("Stick").AddComponent<Stick>();
  stick.SendValue(Vec2{0.25f, 0.5f});
  app.Devices().Find("<Gamepad>/leftStick")->Send(Vec2{0.01f, 0});  // the real stick rests
  app.Step();
  EXPECT_EQ(Find("Move").Vector(), (Vec2{0.25f, 0.5f}));
  stick.SetEnabled(false);
  app.Step();
  EXPECT_EQ(Find("Move").Vector(), (Vec2{0.01f, 0}));
}

TEST_F(InputTest, UnknownNamesAreRefused) {
  // The three cases are a key that doesn't exist, a direction without its three partners and a
  // processor with an empty number. The constructor itself must throw. The first element names its
  // type, from which the list gets the type of the others.
  for (const InputBindingData& binding : {InputBindingData{.path = "<Keyboard>/ctrl"},
                                          {.up = "<Keyboard>/w"},
                                          {.path = "<Mouse>/delta", .processors = {"ScaleVector2(x=1,y=)"}}})
    EXPECT_THROW(InputBinding{binding}, Error);
}

}  // namespace
}  // namespace engine
