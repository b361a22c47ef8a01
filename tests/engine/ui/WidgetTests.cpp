/*
 * Operates buttons, sliders, toggles, text fields and localized labels as a player or the game's
 * code would, and counts the events they report. The fixture holds an app and a canvas; Find puts
 * a widget's template under that canvas, and Tap touches a point and runs one step so that the
 * touch is handled. The widgets appear in the middle of the screen, which is why a tap at (960,
 * 540) hits them.
 */
#include "engine/locale/LocalizedString.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"

namespace engine {
namespace {

class WidgetTest : public testing::Test {
 protected:
  WidgetTest() : canvas(CreateObject<RectTransform>("Canvas")) { canvas.AddComponent<Canvas>(); }

  template <class T>
  T& Find(std::string_view address) {
    return *Instantiate(app.LoadTemplate(address), &canvas)->Find<T>();
  }
  void Tap(Vec2 point) {
    app.Touch(0).Down(point.x, point.y);
    app.Touch(0).Up();
    app.Step();
  }

  // Declared before the canvas because members are built in this order, and the app has to exist
  // when the constructor creates the first object.
  HeadlessApp app;
  SceneObject& canvas;
};

TEST_F(WidgetTest, GroupsSwitchButtonsOff) {
  auto& button = Find<Button>("UI/Button");
  int clicks = 0;
  button.OnClick().Add(&button, [&] { ++clicks; });
  Tap({960, 540});
  EXPECT_EQ(clicks, 1);
  auto& group = canvas.AddComponent<CanvasGroup>();
  group.SetInteractable(false);
  EXPECT_FALSE(button.IsInteractable());
  Tap({960, 540});
  // The group stops a click made from code as well as a touch.
  button.Click();
  EXPECT_EQ(clicks, 1);
}

TEST_F(WidgetTest, SlidersStayWithinTheirLimits) {
  auto& slider = Find<Slider>("UI/Slider");
  std::vector<float> values;
  slider.OnChanged().Add(&slider, [&] { values.push_back(slider.Value()); });
  slider.SetMax(10);
  slider.SetValue(20);
  slider.SetValue(10);
  slider.SetMax(4);
  slider.SetMin(-4);
  // The value 20 is held at 10, and the maximum of 4 pulls it down to 4. The second 10 and the new
  // minimum leave the value as it is, so they report nothing.
  EXPECT_EQ(values, (std::vector<float>{10, 4}));
  // The handle can move by 280 units.
  Tap({960 - 70, 540});
  // The range from -4 to 4 is spread over 280 units, so 70 units left of the middle is -70 / 280 *
  // 8 = -2.
  EXPECT_FLOAT_EQ(slider.Value(), -2);
  app.Touch(0).Down(960, 540);
  app.Touch(0).Move(961.75f, 540);
  app.Touch(0).Up();
  app.Step();
  // A drag of 1.75 units is 1.75 / 280 * 8 = 0.05, so even a tiny movement counts.
  EXPECT_NEAR(slider.Value(), 0.05f, 0.001f);
}

TEST_F(WidgetTest, TogglesReportChangesOnly) {
  auto& toggle = Find<Toggle>("UI/Toggle");
  int changes = 0;
  toggle.OnChanged().Add(&toggle, [&] { ++changes; });
  Tap({960, 540});
  EXPECT_TRUE(toggle.IsOn());
  toggle.SetOn(true);
  EXPECT_EQ(changes, 1);
}

TEST_F(WidgetTest, TextFieldsAreTypedInto) {
  auto& field = Find<TextField>("UI/TextField");
  int edits = 0, ends = 0;
  field.OnChanged().Add(&field, [&] { ++edits; });
  field.OnEndEdit().Add(&field, [&] { ++ends; });
  field.SetTextSilently("né");
  EXPECT_EQ(edits, 0);
  Tap({960, 540});
  ASSERT_EQ(TextField::Active(), &field);
  field.Press(TextKey::End);
  field.Press(TextKey::Left);
  field.Type("ow\n");
  // Left steps over the é as one character, though UTF-8 needs two bytes for it, and the line
  // break isn't entered.
  EXPECT_EQ(field.Text(), "nowé");
  field.Press(TextKey::Delete);
  field.SetCharacterLimit(5);
  app.Device().SetClipboard(" <b>");
  field.Press(TextKey::Paste);
  // Three characters are there already, so the limit of 5 lets in only the first two of the
  // clipboard.
  EXPECT_EQ(field.Text(), "now <");
  field.Press(TextKey::Backspace);
  // Typing, Delete, Paste and Backspace are one edit each; End and Left only move the cursor.
  EXPECT_EQ(edits, 4);
  Tap({100, 100});
  app.Step();
  EXPECT_EQ(TextField::Active(), nullptr);
  EXPECT_EQ(ends, 1);
}

TEST_F(WidgetTest, TextFieldsFollowTheScreensKeyboard) {
  app.Device().SetHasScreenKeyboard(true);
  auto& field = Find<TextField>("UI/TextField");
  field.SetText("a");
  field.Activate();
  ASSERT_TRUE(app.Device().Keyboard());
  EXPECT_EQ(app.Device().Keyboard()->text, "a");
  // The screen's keyboard hands over its whole text, not single keys, and the field takes it on
  // the next step. The later call with true also ends the entry.
  app.Device().Type("ab");
  app.Step();
  EXPECT_EQ(field.Text(), "ab");
  app.Device().Type("abc", true);
  app.Step();
  EXPECT_EQ(field.Text(), "abc");
  EXPECT_FALSE(field.IsActive());
  EXPECT_FALSE(app.Device().Keyboard());
}

TEST_F(WidgetTest, LocalizedTextsWriteTheirLabelWhileEnabled) {
  SceneObject& object = CreateObject<RectTransform>("Text", &canvas);
  auto& label = object.AddComponent<Label>();
  auto& text = object.AddComponent<LocalizedText>();
  LocalizedString("Nowhere", "key").Text();  // reading any text loads the tables
  int updates = 0;
  text.OnTextUpdated().Add(&text, [&] { ++updates; });
  text.SetString(LocalizedString("Nowhere", "key"));
  EXPECT_EQ(label.Text(), "Nowhere/key");
  text.GetString().Refresh();
  EXPECT_EQ(updates, 2);
  // While it is disabled, neither a refresh nor a new string may overwrite what others wrote to
  // the label.
  text.SetEnabled(false);
  label.SetText("plain");
  text.GetString().Refresh();
  text.SetString({});
  EXPECT_EQ(label.Text(), "plain");
  EXPECT_EQ(updates, 2);
}

}  // namespace
}  // namespace engine
