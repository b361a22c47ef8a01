/*
 * Sends scripted touches through the app and checks who receives them. A finger's moves are queued
 * and turned into pointer events at the next step, so each test moves the finger, steps and then
 * reads the calls that a recording component has gathered. Other tests skip the finger and ask
 * directly what lies under a point, which depends on order, masks, groups and canvases. Screen
 * points are in pixels, with the middle of the canvas at (960, 540).
 */
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Widgets.h"

namespace engine {
namespace {

using Calls = std::vector<std::string>;

// Records the pointer events that it gets.
class Touched : public Component, public IPointerHandler {
 public:
  ENGINE_TYPE(Touched)

  PointerKinds Handles() const override { return kinds; }
  // The star marks calls that arrive while a drag is going on. The table holds the seven kinds
  // used here, and at() throws for others.
  void OnPointer(PointerKind kind, PointerEvent& e) override {
    static const std::map<PointerKind, std::string> names = {
        {Pointer::Press, "press"},           {Pointer::Release, "release"},      {Pointer::Click, "click"},
        {Pointer::PossibleDrag, "possible"}, {Pointer::BeginDrag, "begin drag"}, {Pointer::Drag, "drag"},
        {Pointer::EndDrag, "end drag"}};
    calls.push_back(names.at(kind) + (e.isDragging ? " *" : ""));
    if (onCall) onCall(kind, e);
  }

  PointerKinds kinds = Pointer::Press | Pointer::Release | Pointer::Click;
  // Runs after the call has been recorded, so a test can change the event here without altering
  // its own entry.
  std::function<void(PointerKind, PointerEvent&)> onCall;
  Calls calls;
};
void Touched::Describe(TypeBuilder<Touched>& t) {
  t.Base<Component>().Implements<IPointerHandler>();
}

// An overlay canvas whose units are pixels from its middle, (960, 540).
class PointerTest : public testing::Test {
 protected:
  PointerTest() : canvas(AddCanvas()) {}

  // Static, because the constructor calls it to set up the canvas member. Tests also use it for a
  // second canvas.
  static Canvas& AddCanvas() { return CreateObject<RectTransform>("Canvas").AddComponent<Canvas>(); }
  SceneObject& AddImage(std::string name, SceneObject& parent, Vec2 size, Vec2 position = {}) {
    SceneObject& object = CreateObject<RectTransform>(std::move(name), &parent);
    RectTransform& rect = *RectTransform::Of(object);
    rect.SetSizeDelta(size);
    rect.SetAnchoredPosition(position);
    object.AddComponent<Image>();
    return object;
  }
  // The first hit is the topmost one. An empty text means that nothing was hit.
  static std::string TopAt(Vec2 point) {
    const std::vector<SceneObject*> hit = HitAll(point);
    return hit.empty() ? "" : hit[0]->Name();
  }

  HeadlessApp app;
  Canvas& canvas;
};

TEST_F(PointerTest, CellGetsAllEventsOfOneDrag) {
  auto& cell = AddImage("Cell", canvas.Object(), {100, 100}).AddComponent<Touched>();
  cell.kinds = cell.kinds | Pointer::AnyDrag;
  ScriptedTouch& finger = app.Touch(0);
  finger.Down(960, 540);
  app.Step();
  finger.Move(965, 540);  // too short a way for a drag
  app.Step();
  // Taking the calls out leaves the list empty, so the next check sees only newer ones.
  EXPECT_EQ(std::exchange(cell.calls, {}), (Calls{"press", "possible"}));
  finger.Move(968, 540);
  finger.Move(975, 540);
  finger.Move(980, 540);  // several moves within a frame make one event
  app.Step();
  // A second frame with a resting finger must not add another drag event.
  app.Step();
  EXPECT_EQ(std::exchange(cell.calls, {}), (Calls{"begin drag *", "drag *"}));
  finger.Up();
  app.Step();
  // The finger is still on the cell, which reaches from 910 to 1010, so a click comes even after a
  // drag.
  EXPECT_EQ(cell.calls, (Calls{"release *", "click *", "end drag *"}));
}

TEST_F(PointerTest, AButtonInAScrolledListIsNotClicked) {
  SceneObject& list = AddImage("List", canvas.Object(), {300, 300});
  SceneObject& content = CreateObject<RectTransform>("Content", &list);
  RectTransform::Of(content)->SetSizeDelta({300, 900});
  // The content is 900 high in a view of 300, so there is room to scroll.
  list.AddComponent<ScrollView>().SetContent(RectTransform::Of(content));
  SceneObject& button = AddImage("Button", content, {100, 100});
  auto& touched = button.AddComponent<Touched>();
  int clicks = 0;
  auto& clicked = button.AddComponent<Button>();
  clicked.OnClick().Add(&clicked, [&] { ++clicks; });

  ScriptedTouch& finger = app.Touch(0);
  finger.Down(960, 540);
  app.Step();
  finger.Move(960, 560);
  app.Step();
  // When the scroll view takes the drag, the button gets its release at once, and no click follows
  // when the finger is lifted.
  EXPECT_EQ(touched.calls, (Calls{"press", "release *"}));
  // The content follows the finger by its full 20 pixels, so the button's middle goes from 540 to
  // 560.
  EXPECT_EQ(button.GetTransform().Position().y, 560);
  finger.Up();
  app.Step();
  EXPECT_EQ(touched.calls.size(), 2);
  EXPECT_EQ(clicks, 0);

  // A finger that trembles still clicks, even where no drag is possible.
  finger.Down(960, 560);
  finger.Up();
  app.Step();
  EXPECT_EQ(clicks, 1);
  clicked.SetInteractable(false);
  finger.Down(960, 560);
  finger.Up();
  app.Step();
  EXPECT_EQ(clicks, 1);
  // Two calls from the scroll and three from each of the two taps. A button that cannot be used
  // ignores the click, but the other handler on the same object still gets it.
  EXPECT_EQ(touched.calls.size(), 8);
}

TEST_F(PointerTest, HandlersPassDragsOnAndTakeThemOver) {
  SceneObject& list = AddImage("List", canvas.Object(), {300, 300});
  auto& listTouched = list.AddComponent<Touched>();
  listTouched.kinds = Pointer::AnyDrag;
  SceneObject& cell = AddImage("Cell", list, {100, 100});
  auto& cellTouched = cell.AddComponent<Touched>();
  cellTouched.kinds = Pointer::AnyDrag;
  cellTouched.onCall = [&](PointerKind kind, PointerEvent& e) {
    // Without the threshold, a move of one pixel is enough to begin the drag.
    if (kind == Pointer::PossibleDrag) e.useThreshold = false;
    // Hands the start on to the list above, but the cell stays the target, so later drag events do
    // not reach the list.
    if (kind == Pointer::BeginDrag) SendUp(*cell.Parent(), kind, e);
    if (kind == Pointer::Drag) e.dragTarget = {};
  };
  ScriptedTouch& finger = app.Touch(3);
  finger.Down(960, 540);
  finger.Move(961, 540);
  app.Step();
  finger.Move(970, 540);
  finger.Up();
  app.Step();
  EXPECT_EQ(listTouched.calls, (Calls{"begin drag *"}));
  // After the last drag event there is no target for the end.
  EXPECT_EQ(cellTouched.calls, (Calls{"possible", "begin drag *", "drag *"}));
}

TEST_F(PointerTest, TheTopmostGraphicThatCountsIsHit) {
  const Vec2 middle = {960, 540};
  SceneObject& low = AddImage("Low", canvas.Object(), {100, 100});
  SceneObject& high = AddImage("High", canvas.Object(), {100, 100});
  EXPECT_EQ(TopAt(middle), "High");
  // Later siblings are drawn on top, so this swaps the two.
  low.SetLastSibling();
  EXPECT_EQ(TopAt(middle), "Low");
  low.Find<Image>()->SetCanBeHit(false);
  EXPECT_EQ(TopAt(middle), "High");
  auto& group = high.AddComponent<CanvasGroup>();
  group.SetBlocksPointer(false);
  // Low was taken out of the hits above, and now the group takes out High as well.
  EXPECT_EQ(TopAt(middle), "");
  group.SetEnabled(false);
  EXPECT_EQ(TopAt(middle), "High");

  SceneObject& window = CreateObject<RectTransform>("Window", &canvas.Object());
  auto& mask = window.AddComponent<RectMask>();  // the window is 100 x 100
  high.SetParent(&window, false);
  high.GetTransform().SetLocalPosition({60, 0, 0});
  // The image spans 10 to 110 and the mask ends at 50, both counted from the middle. The point at
  // 45 is inside both, the next at 55 only inside the image.
  EXPECT_EQ(TopAt({1005, 540}), "High");
  EXPECT_EQ(TopAt({1015, 540}), "");
  mask.SetPadding({0, 0, 20, 0});
  // Padding on the right moves the mask's edge from 50 to 30, so a point at 35 is cut off.
  EXPECT_EQ(TopAt({995, 540}), "");
  mask.SetEnabled(false);

  // The image is turned by 45 degrees, so its former corners are free.
  high.GetTransform().SetLocalPose({}, Quat::Euler(0, 0, 45));
  // The turned square reaches about 70.7 along the axes. The point (45, 45) lies outside, as 45 +
  // 45 is more than that, and (0, 65) is still inside.
  EXPECT_EQ(TopAt({1005, 585}), "");
  EXPECT_EQ(TopAt({960, 605}), "High");

  Canvas& above = AddCanvas();
  AddImage("Above", above.Object(), {100, 100});
  // With equal sort orders the canvas that was added later is in front, and -1 then puts it
  // behind.
  EXPECT_EQ(TopAt(middle), "Above");
  above.SetSortOrder(-1);
  EXPECT_EQ(TopAt(middle), "High");
  canvas.SetReceivesInput(false);
  EXPECT_EQ(TopAt(middle), "Above");
  above.Object().SetActive(false);
  EXPECT_EQ(TopAt(middle), "");
}

TEST_F(PointerTest, CanvasesBeforeACameraAreHitThroughIt) {
  auto& camera = CreateObject("Camera").AddComponent<Camera>();
  // An uneven pose, so the hits come out right only if points really pass through the camera.
  camera.GetTransform().SetPose({5, 6, 7}, Quat::Euler(10, 120, 0));
  canvas.SetMode(CanvasMode::Camera);
  canvas.SetCamera(&camera);
  AddImage("Image", canvas.Object(), {100, 100}, {200, 100});
  app.Step();
  EXPECT_EQ(TopAt({1160, 640}), "Image");
  // The image is 100 wide around 1160, so its left edge is at 1110. The two points lie 5 pixels to
  // either side of it.
  EXPECT_EQ(TopAt({1110 - 5, 640}), "");
  EXPECT_EQ(TopAt({1110 + 5, 640}), "Image");
}

TEST_F(PointerTest, PressesSelectWidgetsOnly) {
  SceneObject& button = AddImage("Button", canvas.Object(), {100, 100});
  button.AddComponent<Button>();
  SceneObject& icon = AddImage("Icon", button, {20, 20});
  AddImage("Look area", canvas.Object(), {200, 200}, {300, 0});
  ScriptedTouch& finger = app.Touch(0);
  finger.Down(960, 540);
  app.Step();
  // The icon is hit first, but it is no widget, so the selection goes to the button above it in
  // the tree.
  EXPECT_EQ(SelectedObject(), &button);
  EXPECT_EQ(HitAll({960, 540})[0], &icon);
  EXPECT_TRUE(IsPointerOverUi(0));
  finger.Up();
  finger.Down(1260, 540);
  app.Step();
  // A press on a plain image clears the selection, although the pointer still counts as over the
  // UI.
  EXPECT_EQ(SelectedObject(), nullptr);
  EXPECT_TRUE(IsPointerOverUi(0));
  finger.Move(100, 100);
  app.Step();
  EXPECT_FALSE(IsPointerOverUi(0));
}

}  // namespace
}  // namespace engine
