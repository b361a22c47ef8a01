/*
 * Drives buttons, switches, dialogs, dropdowns, picture panels and text links through taps and
 * clicks, and checks what reaches the handlers and the screen. The tests of the icon button share
 * a fixture that writes accepted and refused clicks into one string; the others show a template,
 * often JSON that has to be added to the assets before Show() loads it. Input comes either as
 * pointer events through engine::SendPointer or straight through ButtonController::Click(). Tests
 * call app.Step() to let tasks, pulses and loading move on, so the order of steps and checks
 * matters.
 */
#include "ScreenFixture.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/platform/LinuxPlatform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/ChangeValueController.h"
#include "ui/controllers/DropdownListView.h"
#include "ui/controllers/ImageInformationController.h"
#include "ui/controllers/ToggleControllers.h"
#include "ui/framework/input/UrlLinkInTextController.h"

namespace ui {

// Answers the button's question whether a tap is allowed, and counts how often it is asked. It
// refuses by default, so a test has to set isAllowed before a tap can get through.
struct Guide final : battle::IQuestGuidelineManager {
  bool IsCorrectGuidelineUiElementInteraction(const engine::SceneObject*, bool) override {
    ++questions;
    return isAllowed;
  }
  bool isAllowed = false;
  int questions = 0;
};

class ButtonTest : public ScreenTest {
 protected:
  ButtonTest() {
    // Both handlers append to the same string, so a check sees not only which of them ran but also
    // in what order and how often.
    button.OnClick().Add(&button, [this] { heard += "click "; });
    button.NotInteractableClick().Add(&button, [this] { heard += "refused "; });
  }
  // Sends a pointer event to the button's object instead of calling Click(), so the button's own
  // pointer handling is part of the test.
  void Tap() {
    engine::PointerEvent e;
    engine::SendPointer(button.Object(), engine::PointerKind::Click, e);
  }
  // Empties the record while returning it, so each check covers just the taps since the previous
  // one.
  std::string Heard() { return std::exchange(heard, {}); }

  std::string heard;
  // Show() is usable here because the ScreenTest base is built before this member; the constructor
  // body, which subscribes to the button, runs after it.
  ButtonController& button = Show<ButtonController>("UI/IconButton");
};

TEST_F(ButtonTest, TapsOnBusyButtonsAreTold) {
  engine::TaskSource<> purchase;
  button.SetAsyncOnClickHandler([&] { return purchase.GetTask(); });
  Tap();
  EXPECT_EQ(Heard(), "click ") << "the tap that makes the button busy isn't refused";
  // The purchase is never completed in this test, so the button is still busy at the second tap,
  // and that tap must reach the refusal handler instead of the click handler.
  app.Step();
  Tap();
  EXPECT_EQ(Heard(), "refused ");
}

TEST_F(ButtonTest, ALastPurchaseLeavesTheButtonOff) {
  engine::TaskSource<> purchase;
  button.SetAsyncOnClickHandler([&] { return purchase.GetTask(); });
  Tap();
  // The button is switched off while its task is still running. The end of the task may lift the
  // busy state, but it must not undo this call.
  button.SetInteractable(false);
  purchase.Set();
  app.Step();
  EXPECT_FALSE(button.IsInteractable());
  // Switching the button on works again only if no busy state is left over from the finished task.
  button.SetInteractable(true);
  EXPECT_TRUE(button.IsInteractable()) << "the purchase has ended";
}

TEST_F(ButtonTest, GuidelinesForbidOtherButtons) {
  Guide guide;
  engine::TaskSource<> purchase;
  int begun = 0;
  button.SetAsyncOnClickHandler([&] {
    ++begun;
    return purchase.GetTask();
  });
  button.OnAddToGuidelineManager(&guide);
  Tap();
  // A tap the guidelines forbid is neither a click nor a refusal: both handlers stay silent, and
  // the asynchronous handler isn't started.
  EXPECT_EQ(Heard(), "");
  EXPECT_EQ(begun, 0);
  EXPECT_EQ(guide.questions, 1) << "each forbidden tap shows the player a message";
  // The same button and guide are used again, which shows that a forbidden tap leaves nothing
  // behind that would block a later, allowed one.
  guide.isAllowed = true;
  Tap();
  EXPECT_EQ(Heard(), "click ");
  EXPECT_EQ(begun, 1);
}

TEST_F(ButtonTest, MarksPulseWhileTheyAreSeen) {
  const engine::SceneObject& alert = *button.Object().FindChild("Alert");
  const engine::SceneObject& guideline = *button.Object().FindChild("Guideline");
  const auto& group = *guideline.Find<engine::CanvasGroup>();
  button.SetAlertVisible(true);
  button.SetGuidelineVisible(true, nullptr);
  app.Step(0.3);
  const float alpha = group.Alpha();
  EXPECT_LT(alpha, 1);
  // At this moment the alpha is on its way down from 1. A pulse begun anew would be only 0.1 s old
  // at the next check and so less faded than the 0.3 s old one measured before; a pulse that goes
  // on has sunk further.
  button.SetGuidelineVisible(true, nullptr);
  app.Step(0.1);
  EXPECT_LT(group.Alpha(), alpha) << "a second call doesn't start the pulse anew";

  // Switching the object off and on treats the two marks differently: the guideline mark is
  // dropped and must be requested again, while the alert stays set and its clip plays again.
  button.Object().SetActive(false);
  button.Object().SetActive(true);
  EXPECT_FALSE(button.GetGuidelineVisible());
  EXPECT_TRUE(alert.IsActiveSelf());
  EXPECT_TRUE(alert.Find<engine::ClipPlayer>()->IsPlaying());
}

TEST_F(ScreenTest, DragsThatEndOnTheirButtonAreNoClicks) {
  app.Assets().AddFile("Card", R"({"format": 1, "objects": [
      {"template": "UI/NamedButton", "set": {"controller._preventClickWhenDragged": true}}]})");
  auto& button = Show<ButtonController>("Card");
  int clicks = 0;
  button.OnClick().Add(&button, [&] { ++clicks; });
  engine::PointerEvent e;
  using enum engine::PointerKind;
  // The click arrives between Drag and EndDrag, as it does when a drag is released over the button
  // it began on. The button therefore has to remember the drag until EndDrag; the click sent after
  // the loop counts again.
  for (const engine::PointerKind kind : {BeginDrag, Drag, Click, EndDrag})
    engine::SendPointer(button.Object(), kind, e);
  EXPECT_EQ(clicks, 0);
  engine::SendPointer(button.Object(), Click, e);
  EXPECT_EQ(clicks, 1);
}

TEST_F(ScreenTest, SwitchesReportPlayerChangesOnly) {
  auto& toggle = Show<ToggleController>("UI/SwitchButton");
  std::string heard;
  toggle.SetOnValueChangeCallback([&](bool value) { heard += value ? "on " : "off "; });
  // Code sets the value here, so the mark changes but the callback stays silent. The button click
  // below stands for the player: it flips the switch from on to off and is reported as "off ".
  toggle.SetValue(true, true);
  EXPECT_TRUE(toggle.Object().FindChild("On")->IsActiveSelf());
  EXPECT_EQ(heard, "");
  toggle.Find<ButtonController>()->Click();
  EXPECT_EQ(heard, "off ");
  EXPECT_FALSE(toggle.Object().FindChild("On")->IsActiveSelf());
}

TEST_F(ScreenTest, ValuesAreAskedForAgain) {
  app.Assets().AddFile("Dialog", R"({"format": 1, "objects": [{"name": "Dialog", "rect": {}, "components": [
      {"type": "BaseView", "id": "view"}, {"type": "Slider", "id": "slider"},
      {"type": "ChangeValueController", "_view": {"ref": "view"}, "_slider": {"ref": "slider"},
       "_confirmButton": {"ref": "yes/controller"}, "_cancelButton": {"ref": "no/controller"}}],
    "children": [{"id": "yes", "name": "Yes", "template": "UI/NamedButton"},
                 {"id": "no", "name": "No", "template": "UI/NamedButton"}]}]})");
  auto& dialog = Show<ChangeValueController>("Dialog");
  float confirmed = 0;
  // The arguments are the value 50 and the limits 10 and 40, so confirming without moving the
  // slider yields 40. The callback sets the dialog up again and shows it while the confirmation is
  // still being handled; hiding the dialog after the callback would lose that second question.
  dialog.InitializeFrom(50, 10, 40, [&](float value) {
    confirmed = value;
    dialog.InitializeFrom(5, 0, 9, {});
    dialog.SetVisible(true);
  });
  dialog.Object().FindChild("Yes")->Find<ButtonController>()->Click();
  EXPECT_EQ(confirmed, 40) << "the value is kept within the limits";
  EXPECT_TRUE(dialog.IsVisible());
  // The second setup has an empty callback, so cancelling must close the dialog without needing
  // one.
  dialog.Object().FindChild("No")->Find<ButtonController>()->Click();
  EXPECT_FALSE(dialog.IsVisible());
}

TEST_F(ScreenTest, GivenPicturesStay) {
  app.Assets().AddFile("Picture", R"({"format": 1, "objects": [{"name": "Picture", "rect": {}, "components": [
      {"type": "BaseView", "id": "view"},
      {"type": "ImageInformationController", "_descriptionRoot": {"ref": "root"}, "_descriptionLabel": {"ref": "label"},
       "_localizeStringEvent": {"ref": "text"}, "_image": {"ref": "image"}, "_assetImageController": {"ref": "loader"},
       "_closeButton": {"ref": "close/controller"}},
      {"type": "Image", "id": "image"},
      {"type": "AssetImageController", "id": "loader", "_view": {"ref": "view"}, "_targetImage": {"ref": "image"}}],
    "children": [{"id": "close", "template": "UI/NamedButton"},
      {"name": "Given", "rect": {}, "components": [{"type": "Image", "sprite": {"asset": "UI/Widgets[Check]"}}]},
      {"name": "Description", "rect": {}, "components": [{"type": "BaseView", "id": "root"}, {"type": "Label", "id": "label"},
        {"type": "LocalizedText", "id": "text"}]}]}]})");
  auto& picture = Show<ImageInformationController>("Picture");
  const auto& image = *picture.Find<engine::Image>();
  const engine::LocalizedString localized("UI_Main", "CONNECT");
  // Starts loading a picture by name. No step follows before the next ShowFrom(), so the load is
  // still pending when the given sprite arrives.
  picture.ShowFrom(ImageInformationController::Configuration::Create(localized, "Rifle", "UI/Items/SlotIcons"));
  const engine::AssetRef<engine::Sprite> given =
      picture.Object().FindChild("Given")->Find<engine::Image>()->GetSprite();
  ImageInformationController::Configuration plain;
  // Both kinds of text are set on purpose: the plain text wins over the localized one.
  plain.Text = "Here";
  plain.LocalizedText = localized;
  plain.Sprite = given;
  picture.ShowFrom(plain);
  // Gives the first picture enough frames to arrive; a late result must neither replace the given
  // sprite nor leave the image disabled.
  for (int i = 0; i < 20; ++i) app.Step();
  EXPECT_EQ(image.GetSprite(), given) << "the given picture replaces the picture that was loading";
  EXPECT_TRUE(image.IsEnabled());
  EXPECT_EQ(picture.Object().FindChild("Description")->Find<engine::Label>()->Text(), "Here");
}

// Records opened addresses instead of starting a browser. It is the registered platform for as
// long as it lives, and afterwards none is registered, since the destructor sets null and not the
// previous platform.
class Browser final : public engine::LinuxPlatform {
 public:
  Browser() { engine::SetPlatform(this); }
  ~Browser() override { engine::SetPlatform(nullptr); }
  bool Open(const std::string& address) override {
    opened += address + " ";
    return true;
  }
  std::string opened;
};

TEST_F(ScreenTest, TextsOpenTheWebPageThatIsClicked) {
  app.Assets().AddFile("News",
                       R"({"format": 1, "objects": [{"name": "News", "rect": {"size": [600, 50]}, "components": [
      {"type": "Label", "id": "text", "fontSize": 20,
       "text": "<link=\"https://example.org/news\">News</link> <link=\"market://details?id=x\">Shop</link> none"},
      {"type": "UrlLinkInTextController", "_textWithUrlLink": {"ref": "text"}}]}]})");
  auto& label = Show<engine::Label>("News");
  // The label's local coordinates of the screen's zero point. Subtracting them turns a local
  // position into a screen position, as long as the label is neither scaled nor rotated.
  const engine::Vec2 origin = *label.GetRect().ScreenToLocal({}, nullptr);
  const Browser browser;
  // Without its tags the text reads "News Shop none", so the characters 1, 6 and 11 lie in the web
  // link, the market link and the plain text. Only the first may reach Open().
  for (const int character : {1, 6, 11}) {
    const engine::Label::Caret caret = label.CaretAt(character);
    engine::PointerEvent e;
    // Aims at half the height of the caret, because its foot lies on the edge of the line.
    e.position = caret.foot + engine::Vec2(0, caret.height / 2) - origin;
    engine::SendPointer(label.Object(), engine::PointerKind::Click, e);
  }
  EXPECT_EQ(browser.opened, "https://example.org/news ");
}

TEST_F(ScreenTest, DropdownsForgetClicksWhileTheyAreHidden) {
  app.Assets().AddFile("List", R"({"format": 1, "objects": [{"name": "List", "rect": {}, "children": [
      {"id": "open", "name": "Open", "template": "UI/NamedButton"},
      {"name": "View", "rect": {}, "components": [
        {"type": "DropdownListView", "_elementsRoot": {"ref": "content"}, "_switchButton": {"ref": "open/controller"},
         "_stateSwitcher": {"_objects": [{"Id": true, "View": {"ref": "contentView"}}]},
         "_setStateByEnable": true, "_stateByEnable": true}],
       "children": [{"name": "Content", "id": "content", "rect": {}, "components": [
          {"type": "BaseView", "id": "contentView"}]}]}]}]})");
  auto& view = Show<DropdownListView>("List");
  const auto& button = *view.Parent()->FindChild("Open")->Find<ButtonController>();
  // The list starts open because of _stateByEnable, so the first click closes it.
  button.Click();
  EXPECT_FALSE(view.ElementsRoot().IsActiveSelf());
  // The button is a sibling of the view and can still be clicked while the view is hidden. If the
  // list listened then, the next click would open the content again.
  view.SetVisible(false);
  button.Click();
  EXPECT_FALSE(view.ElementsRoot().IsActiveSelf());
  view.SetVisible(true);
  EXPECT_TRUE(view.ElementsRoot().IsActiveSelf()) << "the list returns to its configured state when it is shown";
}

}  // namespace ui
