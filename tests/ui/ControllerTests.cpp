/*
 * Checks how controllers, their views and the widgets within them behave while screens open, close
 * and change. A small controller that records its own lifecycle serves the first tests; the later
 * ones use stock controllers, buttons, trackers and components wired together in JSON. In these
 * templates a "ref" names the "id" of another object or component, and a type must be registered
 * before a template that uses it is shown. The tracker test also sets an event manager for the
 * whole tracker class, which it has to remove at its end.
 */
#include "ScreenFixture.h"
#include "engine/device/IDevice.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "meta/events/TrustedEvents.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/StockControllers.h"
#include "ui/controllers/ViewInteractionTracker.h"

namespace ui {

// Writes down each lifecycle step together with the view's visibility at that moment, so a test
// can compare the whole course of events with one string.
class TestController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(TestController)
  std::string Steps;
  Widget Icon;

 private:
  // Offers the widget only if the template has configured it. The lifecycle test leaves Icon out,
  // and the span is then empty instead of holding a widget with nothing to create.
  std::span<Widget> Widgets() override { return {&Icon, Icon._template ? 1u : 0u}; }
  // A plus means that the view was visible during the step, a minus that it wasn't.
  void Note(const char* step) { Steps += step + std::string(IsVisible() ? "+ " : "- "); }
  void OnBeforeOpen() override { Note("before open"); }
  void OnAfterOpen() override { Note("after open"); }
  void OnBeforeClose() override { Note("before close"); }
  void OnAfterClose() override { Note("after close"); }
};

// The field names have to match the keys in the JSON templates below, or the view and the icon
// would not be filled in.
void TestController::Describe(engine::TypeBuilder<TestController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &TestController::_view);
  t.Field("Icon", &TestController::Icon);
}

TEST_F(ScreenTest, ControllersTakeEachStepOnce) {
  engine::TypeRegistry::Shared().Add<TestController>();
  app.Assets().AddFile("Screen", R"({"format": 1, "objects": [{"name": "Screen", "active": false, "components": [
      {"type": "BaseView", "id": "view"}, {"type": "TestController", "_view": {"ref": "view"}}]}]})");
  auto& controller = Show<TestController>("Screen");
  // The screen starts hidden, so the first false changes nothing, and neither do the repeated true
  // and false. Just one opening and one closing remain.
  for (const bool visible : {false, true, true, false, false}) controller.SetVisible(visible);
  // The signs fix the order: "before open" runs while the view is still hidden and "after open"
  // once it is visible, and closing mirrors this.
  EXPECT_EQ(controller.Steps, "before open- after open+ before close+ after close- ");
}

TEST_F(ScreenTest, WidgetsAreThereWhileTheScreenIsOpen) {
  engine::TypeRegistry::Shared().Add<TestController>();
  app.Assets().AddFile(
      "Icon", R"({"format": 1, "objects": [{"name": "Icon", "rect": {}, "components": [{"type": "BaseView"}]}]})");
  app.Assets().AddFile("Screen",
                       R"({"format": 1, "objects": [{"name": "Screen", "rect": {}, "active": false, "components": [
      {"type": "BaseView", "id": "view"},
      {"type": "TestController", "_view": {"ref": "view"},
       "Icon": {"_template": {"asset": "Icon"}, "_placement": {"ref": "place"}}}],
    "children": [{"name": "Place", "id": "place", "rect": {"position": [30, 0], "size": [70, 50]}}]}]})");
  auto& controller = Show<TestController>("Screen");
  InjectScreen(*scope, controller.Object());
  // Nothing is created with the screen itself; the widget appears when the controller opens.
  EXPECT_FALSE(controller.Icon.TryGetComponent<BaseView>());
  controller.SetVisible(true);
  BaseView* icon = controller.Icon.TryGetComponent<BaseView>();
  ASSERT_TRUE(icon);
  EXPECT_EQ(icon->Parent(), controller.Object().FindChild("Place"));
  EXPECT_EQ(engine::RectTransform::Of(icon->Object())->Size(), engine::Vec2(70, 50)) << "the widget fills its place";
  EXPECT_FALSE(icon->IsVisible()) << "the widget is hidden until the controller has filled it";
  controller.SetVisible(false);
  // Closing takes the widget away from the controller, yet opening again yields the same
  // component. Code that keeps a pointer to a widget must therefore expect it to come back with
  // its earlier state.
  EXPECT_FALSE(controller.Icon.Instance);
  controller.SetVisible(true);
  EXPECT_EQ(controller.Icon.TryGetComponent<BaseView>(), icon) << "the widget is reused";
}

TEST_F(ScreenTest, CollectionsShowOneControllerAtATime) {
  app.Assets().AddFile("Tabs", R"({"format": 1, "objects": [{"name": "Tabs", "components": [
      {"type": "BaseView", "id": "view"},
      {"type": "ControllersCollectionController", "_view": {"ref": "view"},
       "_nestedControllers": [{"ref": "first"}, {"ref": "second"}]}],
    "children": [
      {"name": "First", "components": [{"type": "BaseView", "id": "firstView"},
        {"type": "EmptyController", "id": "first", "_view": {"ref": "firstView"}}]},
      {"name": "Second", "components": [{"type": "BaseView", "id": "secondView"},
        {"type": "EmptyController", "id": "second", "_view": {"ref": "secondView"}}]}]}]})");
  auto& tabs = Show<ControllersCollectionController>("Tabs");
  tabs.InitializeFrom(true);
  const auto isShown = [&](const char* name) { return tabs.Object().FindChild(name)->IsActiveSelf(); };
  // Setting up the collection hides both nested controllers, although their objects are active in
  // the template; nothing is shown until one is selected.
  EXPECT_FALSE(isShown("First") || isShown("Second"));
  tabs.SetSelected(0);
  tabs.SetSelected(1);
  EXPECT_FALSE(isShown("First"));
  EXPECT_TRUE(isShown("Second"));
  // Hiding the collection also hides the controller selected at that time.
  tabs.SetVisible(false);
  EXPECT_FALSE(isShown("Second"));
  // With two nested controllers the valid indices are 0 and 1; the first one beyond them throws.
  EXPECT_THROW(tabs.SetSelected(2), engine::Error);
}

TEST_F(ScreenTest, ButtonsAreBusyWhileTheirTaskRuns) {
  auto& button = Show<ButtonController>("UI/NamedButton");
  engine::TaskSource<> purchase;
  int begun = 0;
  button.SetAsyncOnClickHandler([&] {
    ++begun;
    return purchase.GetTask();
  });
  button.Click();
  // The handler's task hasn't ended, so the second click must not begin another purchase.
  button.Click();
  EXPECT_EQ(begun, 1);
  // A failed task has to free the button just as a completed one does, or a single refused
  // purchase would block it for good.
  purchase.Fail(std::make_exception_ptr(engine::Error("refused")));
  app.Step();
  app.Step();
  button.Click();
  EXPECT_EQ(begun, 2);
}

TEST_F(ScreenTest, ButtonsChangeTheirNameUnseen) {
  auto& button = Show<ButtonController>("UI/NamedButton");
  const auto& text = *button.Object().FindBelow<engine::LocalizedText>();
  const auto& group = *text.Find<engine::CanvasGroup>();
  const engine::LocalizedString first("UI_Main", "CONNECT"), second("UI_Main", "CANCEL");
  button.SetName(first, true);
  EXPECT_EQ(text.Find<engine::Label>()->Text(), first.Text()) << "the first name appears without a fade";
  button.SetName(second, true);
  // After 0.1 s the old name is still fading out. The text may change only once it can't be seen,
  // so the label still holds the first name while the alpha is already below 1.
  app.Step(0.1);
  EXPECT_EQ(text.Find<engine::Label>()->Text(), first.Text());
  EXPECT_LT(group.Alpha(), 1);
  // Adds a full second, enough for the fade out, the change of text and the fade in.
  for (int i = 0; i < 10; ++i) app.Step(0.1);
  EXPECT_EQ(text.Find<engine::Label>()->Text(), second.Text());
  EXPECT_EQ(group.Alpha(), 1);
}

TEST_F(ScreenTest, TrackersReportWindowsAndClicksToQuests) {
  app.Assets().AddFile("Window", R"({"format": 1, "objects": [{"name": "Window", "rect": {}, "components": [
      {"type": "ViewInteractionTracker", "_uiElementId": 7, "_trackOnOpen": true, "_trackOnClose": true}],
    "children": [{"template": "UI/NamedButton", "components": [
      {"type": "ViewInteractionTracker", "_uiElementId": 8, "_trackOnClick": true}]}]}]})");
  // Window and button events go into one string, so their order relative to each other is checked
  // as well.
  std::string heard;
  events.Subscribe<meta::UiWindowInteractEventArgs>(
      [&](const meta::UiWindowInteractEventArgs& e) {
        heard += std::to_string(e.WindowId) +
                 (e.InteractionType == meta::UiWindowInteractionType::Open ? " open, " : " closed, ");
      },
      this);
  events.Subscribe<meta::UiControlInteractEventArgs>(
      [&](const meta::UiControlInteractEventArgs& e) { heard += std::to_string(e.ControlId) + " pressed, "; }, this);
  // Removing a manager that has already been replaced must leave the current one in place;
  // otherwise a client shutting down would silence the trackers of the next.
  core::EventManager ofAnotherClient;
  ViewInteractionTracker::SetEventManager(ofAnotherClient);
  ViewInteractionTracker::SetEventManager(events);
  ViewInteractionTracker::RemoveEventManager(ofAnotherClient);

  // The managers are set before this line because showing the window is already the first event,
  // "7 open".
  const auto& button = Show<ButtonController>("Window");
  engine::SceneObject& window = *button.Parent();
  button.Click();
  window.SetActive(false);
  window.SetActive(true);
  button.Click();
  events.Update();
  EXPECT_EQ(heard, "7 open, 8 pressed, 7 closed, 7 open, 8 pressed, ");
  // The manager is set on the class, not on a tracker, and would otherwise outlive the fixture it
  // belongs to.
  ViewInteractionTracker::RemoveEventManager(events);
}

TEST_F(ScreenTest, TemplatesMoveSlidersAndCopyTexts) {
  app.Assets().AddFile("Panel", R"({"format": 1, "objects": [{"name": "Panel", "rect": {}, "children": [
      {"name": "Volume", "rect": {}, "components": [{"type": "Slider", "id": "slider", "max": 1, "value": 0.5}]},
      {"name": "More", "rect": {}, "components": [
        {"type": "SliderAddValue", "id": "add", "_valueToAdd": 0.3, "_slider": {"ref": "slider"}},
        {"type": "Button", "onClick": [{"ref": "add", "call": "AddValue"}]}]},
      {"name": "Id", "rect": {"size": [1920, 1080]}, "components": [
        {"type": "Label", "text": "ab-12"}, {"type": "CopyToClipboardFromText"}]}]}]})");
  auto& slider = Show<engine::Slider>("Panel");
  auto& button = *slider.Parent()->FindBelow<engine::Button>();
  button.Click();
  EXPECT_FLOAT_EQ(slider.Value(), 0.8f);
  // The first click moves the slider from 0.5 to 0.8. The second would reach 1.1 and is held at
  // the maximum of 1.
  button.Click();
  EXPECT_FLOAT_EQ(slider.Value(), 1);
  engine::PointerEvent click;
  engine::SendPointer(*slider.Parent()->FindChild("Id"), engine::PointerKind::Click, click);
  EXPECT_EQ(app.Device().Clipboard(), "ab-12");
}

}  // namespace ui
