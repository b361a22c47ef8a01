/*
 * Checks how properties carry values between data and screen. The first tests use Property alone:
 * writes, derived values and validation that answers later. Then two views, NameView and
 * LooksView, bind a struct of properties to components from a JSON file; the tests write to the
 * data or use the widgets and look at the other side. Binding other data or clearing the view has
 * to cut the old connection. The last test covers pictures whose loading is given up or fails.
 */
#include "ScreenFixture.h"
#include "engine/testing/LogCapture.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/framework/style/Switchers.h"

namespace ui {

TEST(Property, TellsOfEveryWrite) {
  Property<int> price;
  // Computed from price, so it changes with each write there and needs none of its own.
  Property<bool> isFree{price, [](int value) { return value == 0; }};
  std::string heard;
  // Subscribing doesn't report the value that is already there, so the text begins with the first
  // 3 and not with 0. The second 3 is heard as well, although nothing changed.
  const engine::Subscription early = price.Subscribe([&](int value) { heard += std::to_string(value) + " "; });
  price.OnNext(3);
  price.OnNext(3);
  EXPECT_FALSE(isFree.Value());
  // Without an argument the default value is written, here 0.
  price.OnNext();
  EXPECT_TRUE(isFree.Value());
  EXPECT_EQ(heard, "3 3 0 ");
}

TEST(Property, ValidationDecidesWhen) {
  std::function<void()> accept;
  auto tab = std::make_unique<Property<int>>();
  // The validation keeps the answer instead of giving it, so the write stays open. The value
  // changes when the answer is called, not when OnNext returns.
  tab->AddValidation([&](int, std::function<void()> answer) { accept = std::move(answer); });
  tab->OnNext(1);
  // The next OnNext overwrites accept, so the answer for 1 is kept here. It still counts after 2
  // was asked for.
  const std::function<void()> first = accept;
  tab->OnNext(2);
  EXPECT_EQ(tab->Value(), 0);
  first();
  EXPECT_EQ(tab->Value(), 1);
  tab.reset();
  accept();  // an answer after the screen is gone does no harm
}

struct NameViewData {
  Property<std::string> Name;
  Property<bool> IsHidden;
  Property<Unit> Confirm;
};

// Shows a NameViewData and writes back to it. The label and the text field share the Name
// property, so typed text goes into the data and from there to the label. Whatever Initialize
// binds, Cleanup has to clear, or a binding could go on following data that the view has left.
class NameView final : public BoundView<NameViewData> {
 public:
  ENGINE_TYPE(NameView)

 private:
  void Initialize(NameViewData& data) override {
    _name.Bind(data.Name);
    _input.Bind(data.Name);
    _hidden.Bind(data.IsHidden);
    _confirm.Bind(data.Confirm);
  }
  void Cleanup(NameViewData&) override {
    _name.Clear();
    _input.Clear();
    _hidden.Clear();
    _confirm.Clear();
  }

  TextBinding _name;
  TextInputBinding _input;
  BaseViewBinding _hidden;
  ButtonBinding _confirm;
};

// These names are the keys in the JSON, through which each binding gets the component it works on.
void NameView::Describe(engine::TypeBuilder<NameView>& t) {
  t.Base<BaseView>();
  t.Field("_name", &NameView::_name);
  t.Field("_input", &NameView::_input);
  t.Field("_hidden", &NameView::_hidden);
  t.Field("_confirm", &NameView::_confirm);
}

TEST_F(ScreenTest, ViewsFollowTheirBoundDataOnly) {
  engine::TypeRegistry::Shared().Add<NameView>();
  app.Assets().AddFile("Name", R"({"format": 1, "objects": [{"name": "Name", "rect": {}, "components": [
      {"type": "NameView", "_name": {"_label": {"ref": "label"}}, "_input": {"_inputField": {"ref": "field"}},
       "_hidden": {"_view": {"ref": "panel"}, "_invert": true},
       "_confirm": {"_buttonController": {"ref": "ok/controller"}}}],
    "children": [
      {"name": "Panel", "rect": {}, "components": [{"type": "BaseView", "id": "panel"},
        {"type": "Label", "id": "label"}, {"type": "TextField", "id": "field"}]},
      {"id": "ok", "template": "UI/NamedButton"}]}]})");
  auto& view = Show<NameView>("Name");
  const auto& label = *view.Object().FindChild("Panel")->Find<engine::Label>();
  auto& field = *label.Find<engine::TextField>();
  const auto& button = *view.Object().FindBelow<ButtonController>();
  NameViewData first, second;
  int confirmed = 0;
  const engine::Subscription clicks = first.Confirm.Subscribe([&](const Unit&) { ++confirmed; });
  first.Name.OnNext("Ada");
  first.IsHidden.OnNext(true);
  // Bind shows the values that are already in the data. _hidden is inverted in the file, so an
  // IsHidden of true switches the panel off.
  view.Bind(first);
  EXPECT_EQ(label.Text(), "Ada");
  EXPECT_EQ(field.Text(), "Ada");
  EXPECT_FALSE(label.Object().IsActiveSelf());
  field.SetText("Adam");
  EXPECT_EQ(first.Name.Value(), "Adam");
  EXPECT_EQ(label.Text(), "Adam");
  button.Click();

  // No Clear is needed in between: new data takes the place of the old. The next click goes to
  // second.Confirm, so confirmed stays at 1.
  view.Bind(second);
  first.Name.OnNext("Eve");
  button.Click();
  EXPECT_EQ(label.Text(), "");
  EXPECT_TRUE(label.Object().IsActiveSelf());
  EXPECT_EQ(confirmed, 1);
  view.Clear();
  // The field still takes text after Clear, but the text no longer reaches the data.
  field.SetText("nobody");
  EXPECT_EQ(second.Name.Value(), "");
}

struct LooksViewData {
  Property<UiStyle> Style;
  Property<bool> IsNormal;
  Property<ButtonName> Name;
  Property<TimerValue> Timer;
  Property<SpriteData> Icon;
  Property<Unit> Click;
};

// Binds one struct to many kinds of components. Style drives both the button and a switcher, and
// IsNormal drives a list of switchers as well as the image's color, so one write has to reach
// several bindings.
class LooksView final : public BoundView<LooksViewData> {
 public:
  ENGINE_TYPE(LooksView)

 private:
  void Initialize(LooksViewData& data) override {
    _buttonStyle.Bind(data.Style);
    _byStyle.Bind(data.Style);
    BindingExtensions::Bind(_byFlag, data.IsNormal);
    _image.Bind(data.IsNormal);
    _name.Bind(data.Name);
    _timer.Bind(data.Timer);
    _icon.Bind(data.Icon);
    _click.Bind(data.Click);
  }
  void Cleanup(LooksViewData&) override {
    _buttonStyle.Clear();
    _byStyle.Clear();
    BindingExtensions::Clear(_byFlag);
    _image.Clear();
    _name.Clear();
    _timer.Clear();
    _icon.Clear();
    _click.Clear();
  }

  ButtonStyleBinding _buttonStyle;
  SwitcherBinding<UiStyle> _byStyle;
  // One flag for a whole list; BindingExtensions binds and clears its entries together.
  std::vector<SwitcherBinding<>> _byFlag;
  UiStyleBinding<bool> _image;
  ButtonNameBinding _name;
  TimerBinding _timer;
  SpriteBinding _icon;
  // The data of the nested view is the property itself, without a struct around it.
  NestedViewBinding<Property<Unit>> _click;
};

void LooksView::Describe(engine::TypeBuilder<LooksView>& t) {
  t.Base<BaseView>();
  t.Field("_buttonStyle", &LooksView::_buttonStyle);
  t.Field("_byStyle", &LooksView::_byStyle);
  t.Field("_byFlag", &LooksView::_byFlag);
  t.Field("_image", &LooksView::_image);
  t.Field("_name", &LooksView::_name);
  t.Field("_timer", &LooksView::_timer);
  t.Field("_icon", &LooksView::_icon);
  t.Field("_click", &LooksView::_click);
}

TEST_F(ScreenTest, LooksFollowTheirProperties) {
  engine::TypeRegistry::Shared().Add<LooksView>();
  // The second entry of _byFlag has no switcher, and the list has to work all the same. _settings
  // knows just the key true, so false gives the default, Red. The style and the icon share one
  // image: the first sets its color, the second its sprite.
  app.Assets().AddFile("Looks", R"({"format": 1, "objects": [{"name": "Looks", "rect": {}, "components": [
      {"type": "LooksView", "_buttonStyle": {"_view": {"ref": "ok/controller"}}, "_byStyle": {"_switcher": {"ref": "byStyle"}},
       "_byFlag": [{"_switcher": {"ref": "byFlag"}}, {}, {"_switcher": {"ref": "alsoByFlag"}}],
       "_image": {"_uiStyle": {"_configurations": [{"_uiStyleController": {"ref": "style"},
         "_defaultValue": {"asset": "UI/Styles/Colors/Red"}, "_settings": [{"Key": true, "Value": {"asset": "UI/Styles/Colors/White"}}]}]}},
       "_name": {"_buttonController": {"ref": "ok/controller"}}, "_timer": {"_countdownTimerController": {"ref": "countdown"}},
       "_icon": {"_imageController": {"ref": "icon"}}, "_click": {"_view": {"ref": "click"}}},
      {"type": "MultiSwitcher", "id": "byStyle", "_objects": [{"Id": 0, "Object": {"ref": "a"}}, {"Id": 3, "Object": {"ref": "b"}}]},
      {"type": "Switcher", "id": "byFlag", "_normal": {"ref": "c"}, "_alternative": {"ref": "d"}},
      {"type": "Switcher", "id": "alsoByFlag", "_normal": {"ref": "e"}, "_alternative": {"ref": "f"}},
      {"type": "Image", "id": "image"}, {"type": "GraphicStyleController", "id": "style", "TargetGraphic": {"ref": "image"}},
      {"type": "BaseView", "id": "view"}, {"type": "Label", "id": "time"},
      {"type": "DigitalClockTimerView", "id": "timer", "_timerLabel": {"ref": "time"}, "_timerFormat": "m\\:ss"},
      {"type": "CountdownWithProgressController", "id": "countdown", "_view": {"ref": "view"}, "_timerView": {"ref": "timer"}},
      {"type": "AssetImageController", "id": "icon", "_view": {"ref": "view"}, "_targetImage": {"ref": "image"}},
      {"type": "ButtonView", "id": "click", "_buttonBinding": {"_buttonController": {"ref": "ok/controller"}}}],
    "children": [
      {"id": "a", "name": "a", "rect": {}}, {"id": "b", "name": "b", "rect": {}}, {"id": "c", "name": "c", "rect": {}},
      {"id": "d", "name": "d", "rect": {}}, {"id": "e", "name": "e", "rect": {}}, {"id": "f", "name": "f", "rect": {}},
      {"id": "ok", "template": "UI/NamedButton"}]}]})");
  auto& view = Show<LooksView>("Looks");
  // Joins the names of the active children, so one comparison covers all three switchers.
  const auto shown = [&] {
    std::string names;
    for (const char* name : {"a", "b", "c", "d", "e", "f"})
      if (view.Object().FindChild(name)->IsActiveSelf()) names += name;
    return names;
  };
  const auto& image = *view.Find<engine::Image>();
  const auto& button = *view.Object().FindBelow<ButtonController>();
  LooksViewData data;
  int clicks = 0;
  const engine::Subscription listening = data.Click.Subscribe([&](const Unit&) { ++clicks; });
  data.Timer.OnNext({10, 60});
  data.Icon.OnNext({"UI/Widgets", "Circle"});
  view.Bind(data);
  // The default style has Id 0 and shows a, and the flag, still false, shows the alternatives d
  // and f. UiStyle::Red belongs to Id 3, so b takes the place of a below.
  EXPECT_EQ(shown(), "adf");
  EXPECT_EQ(view.Find<engine::Label>()->Text(), "0:10");
  const engine::Color red = image.GetColor();
  // The sprite isn't there when Bind returns; it gets two frames to load.
  app.Step();
  app.Step();
  EXPECT_TRUE(image.GetSprite());
  EXPECT_TRUE(image.IsEnabled());

  data.Style.OnNext(UiStyle::Red);
  data.IsNormal.OnNext(true);
  data.Name.OnNext({{"UI_Main", 0}, false});
  button.Click();
  EXPECT_EQ(shown(), "bce");
  EXPECT_NE(image.GetColor(), red);
  EXPECT_TRUE(button.Object().FindChild("Glow")->IsActiveSelf());
  EXPECT_NE(button.Object().FindBelow<engine::Label>()->Text(), "");  // says that the button's name is missing
  EXPECT_EQ(clicks, 1);

  // Clear leaves the switchers as they were but takes the sprite away and disables the image. The
  // flag and the click that follow no longer get through.
  view.Clear();
  data.IsNormal.OnNext(false);
  button.Click();
  EXPECT_EQ(shown(), "bce");
  EXPECT_EQ(clicks, 1);
  EXPECT_FALSE(image.GetSprite());
  EXPECT_FALSE(image.IsEnabled());
}

TEST_F(ScreenTest, AbandonedPicturesNeverShow) {
  app.Assets().AddFile("Picture", R"({"format": 1, "objects": [{"name": "Picture", "rect": {}, "components": [
      {"type": "BaseView", "id": "view"}, {"type": "Image", "id": "image"},
      {"type": "AssetImageController", "_view": {"ref": "view"}, "_targetImage": {"ref": "image"}, "_busyIndicator": {"ref": "busy"}}],
    "children": [{"name": "Busy", "active": false, "rect": {}, "components": [{"type": "BaseView", "id": "busy"}]}]}]})");
  auto& picture = Show<AssetImageController>("Picture");
  const auto& image = *picture.Find<engine::Image>();
  const auto& busy = *picture.Object().FindChild("Busy");
  // Counts the sprites that arrive. Neither the abandoned request nor the failed one may add to
  // it, so it stays 0 until the last load.
  int loaded = 0;
  picture.SetLoadSpriteCallback([&](const auto&) { ++loaded; });
  // Holding the load keeps the first request open, so the second one can replace it on the way.
  app.Assets().Hold("UI/Widgets[Circle]");
  picture.InitializeFrom("UI/Widgets", "Circle");
  EXPECT_TRUE(busy.IsActiveSelf());
  picture.InitializeFrom("");
  // The load ends after its request was replaced, and its late sprite must not show up.
  app.FinishLoad("UI/Widgets[Circle]");
  for (int i = 0; i < 3; ++i) app.Step();
  EXPECT_FALSE(image.IsEnabled());
  EXPECT_FALSE(busy.IsActiveSelf());

  // A picture that failed to load is loaded again at the next request.
  engine::LogCapture log;
  picture.InitializeFrom("Faces", "Ada");
  for (int i = 0; i < 3; ++i) app.Step();
  // One error after three frames: a failed load isn't repeated until somebody asks again.
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Failed to load: Faces[Ada]"), 1) << log.Text();
  EXPECT_FALSE(image.IsEnabled());
  EXPECT_EQ(loaded, 0);
  app.Assets().AddFile("Faces", R"({"format": 1, "type": "SpriteAtlas", "texture": {"asset": "UI/Widgets.texture"},
      "sprites": [{"name": "Ada", "rect": [0, 0, 8, 8]}]})");
  // The same request as before. It works now that the file exists, so the failure wasn't
  // remembered.
  picture.InitializeFrom("Faces", "Ada");
  for (int i = 0; i < 8; ++i) app.Step();
  EXPECT_TRUE(image.IsEnabled());
  EXPECT_EQ(loaded, 1);
}

}  // namespace ui
