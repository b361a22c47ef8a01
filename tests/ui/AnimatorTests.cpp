/*
 * Runs the UI animators on small scenes written as JSON and checks what they leave in labels,
 * images, transforms and materials. AnimatorTest::Make puts the given components on an object
 * below a canvas and instantiates it; the tests then move time by hand with app.Step and read the
 * state in between. Step(0) runs a frame in which no time passes, which separates work that needs
 * a frame from work that needs time. Pointer input is sent straight to an object and needs no
 * frame to arrive.
 */
#include <cmath>

#include "ScreenFixture.h"
#include "engine/files/Files.h"
#include "engine/testing/Await.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TemporaryFolder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "ui/framework/animation/AlertGridAnimator.h"
#include "ui/framework/animation/EffectAnimators.h"
#include "ui/framework/animation/TextAnimators.h"
#include "ui/framework/input/PointerHelpers.h"

namespace ui {

struct AnimatorTest : ScreenTest {
  // An object of 200 x 100 units in the middle of an overlay canvas, with these components.
  engine::SceneObject& Make(std::string_view components, std::string_view children = "") {
    // A new address for each call, so one test can build several objects without two files of the
    // same name.
    const std::string address = "Animated" + std::to_string(++_count);
    // This is a format string, so its own braces are doubled. The caller's JSON goes in as an
    // argument and keeps single ones.
    app.Assets().AddFile(address,
                         engine::Format(R"({{"format": 1, "objects": [{{"name": "Canvas", "rect": {{}}, "components": [
            {{"type": "Canvas"}}], "children": [{{"id": "object", "name": "Object", "rect": {{"size": [200, 100]}},
            "components": [{0}], "children": [{1}]}}]}}]}})",
                                        components, children));
    return engine::Instantiate(app.LoadTemplate(address))->Child(0);
  }
  template <class T>
  T& Make(std::string_view components, std::string_view children = "") {
    return *Make(components, children).Find<T>();
  }

 private:
  int _count = 0;
};

TEST_F(AnimatorTest, TypesLetterByLetter) {
  const auto make = [&](std::string_view fields) -> TextAnimator& {
    // The extra fields follow right after _target, so they have to begin with a comma.
    return Make<TextAnimator>(engine::Format(
        R"({{"type": "Label", "id": "label", "text": "<b>Hello</b>"}},
           {{"type": "TextAnimator", "_target": {{"ref": "label"}}{0}}})",
        fields));
  };
  auto& animator = make("");
  const auto& label = *animator.Find<engine::Label>();
  EXPECT_EQ(label.MaxVisibleCharacters(), 0);
  app.Step();  // for the layout
  app.Step();  // the first frame has no delay
  // The bold tags don't count as letters, which leaves the 5 of Hello. The animator still runs
  // when the fifth is shown and takes one more frame to end.
  for (int letters = 0; letters <= 5; ++letters) {
    EXPECT_EQ(label.MaxVisibleCharacters(), letters);
    EXPECT_TRUE(animator.IsAnimating());
    app.Step();
  }
  EXPECT_FALSE(animator.IsAnimating());

  animator.Restart();
  app.Step();
  animator.SkipAnimation();
  app.Step();
  EXPECT_FALSE(animator.IsAnimating());
  EXPECT_EQ(label.MaxVisibleCharacters(), -1);

  animator.Restart();
  for (int frame = 0; frame < 4; ++frame) app.Step(0.1);  // slow frames catch up
  EXPECT_EQ(label.MaxVisibleCharacters(), 5);

  // The offset counts from the end of the text: 2 starts with 5 - 2 = 3 letters, and 10, more than
  // there are, starts with 0 instead of -5. This holds before the first frame.
  EXPECT_EQ(make(R"(, "_startOffset": 2)").Find<engine::Label>()->MaxVisibleCharacters(), 3);
  EXPECT_EQ(make(R"(, "_startOffset": 10)").Find<engine::Label>()->MaxVisibleCharacters(), 0);
}

TEST_F(AnimatorTest, CodeRunsThroughTheLabel) {
  app.Assets().AddFile("Code", "1\r\n2\r\n\r\n4\r\n");
  engine::LogCapture log;
  // A deviation from 0 to 0 takes chance out of the line times, so fixed steps can meet each line.
  const std::string animator = R"({"type": "Label", "id": "label"}, {"type": "LoadingCodeAnimator",
      "_codeTextAsset": "Code", "_text": {"ref": "label"}, "_maxLineVisible": 3, "_emptyLinesBeforeRepeat": 1,
      "_lineShowDurationDeviation": [0, 0]})";
  const auto& label = Make<engine::Label>(animator);
  const auto& other = Make<engine::Label>(animator);
  app.FinishLoad("Code");
  app.Step(0);
  app.Step(0);  // now the text is loaded
  // Each step of 0.101 s brings one line. Three lines fit, so the 4 pushes out the 1, and the
  // empty line before the repeat pushes out the 2. Then the text starts over from nothing.
  for (const char* shown : {"1\n", "1\n2\n", "1\n2\n\n", "2\n\n4\n", "\n4\n\n", ""}) {
    app.Step(0.101);
    EXPECT_EQ(label.Text(), shown);
  }
  EXPECT_EQ(other.Text(), label.Text());
  // One slow frame of 0.35 s has to make up for three lines.
  app.Step(0.35);
  EXPECT_EQ(label.Text(), "1\n2\n\n");
  // Two animators show the asset and the text has begun a second time, yet the message comes once.
  EXPECT_EQ(log.Count(engine::LogLevel::Info, "Finished loading code"), 1);

  Make(R"({"type": "LoadingCodeAnimator"})");
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Missing text data"), 1);
}

TEST_F(AnimatorTest, LinesAppearOneAfterTheOther) {
  const engine::TemporaryFolder folder;
  const std::string packagedFolder = engine::PackagedFolder();
  // The tables are read from the packaged folder, so it points to the temporary one until both
  // awaits are done. From then on the loaded tables are enough, and the real folder has to come
  // back for whatever runs next.
  engine::SetPackagedFolder(folder.Path());
  engine::ReplaceFile("Localization/settings.json", R"({"languages": [{"code": "en", "culture": "en-US"}]})");
  engine::ReplaceFile("Localization/Hints.json",
                      R"({"entries": [{"id": 1, "key": "all", "texts": {"en": "Run\r\n\r\nHide"}}]})");
  engine::Await(engine::StringTables::Shared().Initialize());
  engine::Await(engine::StringTables::Shared().Preload("Hints"));
  engine::SetPackagedFolder(packagedFolder);

  auto& animator = Make<RandomTextAnimator>(R"({"type": "Label", "id": "label"}, {"type": "RandomTextAnimator",
      "_label": {"ref": "label"}, "_localizedString": {"table": "Hints", "key": "all"}, "_useRandomLine": false,
      "_textAnimationType": "Fade"})");
  const auto& label = *animator.Find<engine::Label>();
  // Each round takes 0.5 + 0.5 + 0.21 = 1.21 s, enough to end one line and reach the next. The
  // empty line gets its turn like the others, and after Hide comes Run again.
  for (const char* line : {"Run", "", "Hide", "Run"}) {
    app.Step(0);
    EXPECT_EQ(label.Text(), line);
    EXPECT_EQ(label.Alpha(), 0);
    app.Step(0.5);
    EXPECT_EQ(label.Alpha(), 1);
    app.Step(0.5);
    EXPECT_LT(label.Alpha(), 1);
    EXPECT_LT(label.GetTransform().LocalPosition().y, 0);
    app.Step(0.21);
  }
  animator.SetEnabled(false);
  EXPECT_EQ(label.Text(), "");
  EXPECT_EQ(label.GetTransform().LocalPosition().y, 0);
}

TEST_F(AnimatorTest, FiguresSpinOnAndComeToRest) {
  auto& rotator = Make<DragObjectRotator>(R"({"type": "DragObjectRotator", "_target": {"ref": "figure"},
                                              "_defaultRotation": [0, 90, 0]})",
                                          R"({"name": "Figure", "id": "figure", "rect": {}})");
  const engine::Transform& figure = rotator.Object().Child(0).GetTransform();
  const auto drag = [&](engine::PointerKind kind, float x) {
    engine::PointerEvent e;
    e.delta = {x, 0};
    engine::SendPointer(rotator.Object(), kind, e);
  };
  drag(engine::Pointer::BeginDrag, 0);
  drag(engine::Pointer::Drag, 50);
  // A drag by 50 turns the figure by -50 degrees, read back as 360 - 50 = 310. The default
  // rotation of 90 plays no part until the rotator is disabled.
  EXPECT_NEAR(figure.EulerDegrees().y, 310, 0.1);
  app.Step();  // the finger rests
  EXPECT_NEAR(figure.EulerDegrees().y, 310, 0.1);
  drag(engine::Pointer::EndDrag, 0);
  app.Step();
  // After the release the figure turns on by itself, 20 degrees in the first frame and in the
  // direction of the drag.
  EXPECT_NEAR(figure.EulerDegrees().y, 290, 0.1);
  for (int i = 0; i < 500; ++i) app.Step();
  const float rest = figure.EulerDegrees().y;
  app.Step();
  EXPECT_NEAR(figure.EulerDegrees().y, rest, 0.001);

  rotator.SetEnabled(false);
  EXPECT_NEAR(figure.EulerDegrees().y, 90, 0.001);
}

TEST_F(AnimatorTest, CoverPassesInputToWidgetsBelow) {
  // Clicks go to one button, drags to both figures. _ignorePointerDown keeps the press from the
  // button, whose scale would otherwise be free to react.
  engine::SceneObject& cover = Make(R"({"type": "PointerButtonEventPropagation", "_target": {"ref": "button"},
                                        "_ignorePointerDown": true},
      {"type": "DragEventPropagation", "_targets": [{"ref": "left"}, {"ref": "right"}]})",
                                    R"({"name": "Button", "id": "button", "rect": {}, "components": [
          {"type": "Button"}, {"type": "SelectableScalableAnimator", "_target": {"ref": "button"},
                               "_disableAnimation": true}]},
      {"name": "Left", "id": "left", "rect": {}, "components": [
          {"type": "DragObjectRotator", "_target": {"ref": "left"}}]},
      {"name": "Right", "id": "right", "rect": {}, "components": [
          {"type": "DragObjectRotator", "_target": {"ref": "right"}}]})");
  int clicks = 0;
  auto& button = *cover.Child(0).Find<engine::Button>();
  button.OnClick().Add(&button, [&] { ++clicks; });
  engine::PointerEvent e;
  e.delta = {-20, 0};
  // No frame runs after this, so everything checked below has to happen while the events are sent.
  for (const engine::PointerKind kind : {engine::Pointer::Press, engine::Pointer::Drag, engine::Pointer::Click})
    engine::SendPointer(cover, kind, e);
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(button.GetTransform().LocalScale().x, 1);
  EXPECT_NEAR(cover.Child(1).GetTransform().EulerDegrees().y, 20, 0.01);
  EXPECT_NEAR(cover.Child(2).GetTransform().EulerDegrees().y, 20, 0.01);
}

TEST_F(AnimatorTest, ButtonsShrinkWhileTheyArePressed) {
  auto& button = Make<engine::Button>(R"({"type": "Button"}, {"type": "SelectableScalableAnimator",
      "_target": {"ref": "object"}})");
  const auto scaleAfter = [&](engine::PointerKind kind, double seconds) {
    engine::PointerEvent e;
    engine::SendPointer(button.Object(), kind, e);
    app.Step(seconds);
    return button.GetTransform().LocalScale().x;
  };
  // Half of the way from 1 to 0.95 is done after 0.075 s. Another 0.1 s is more than the rest
  // needs, and the scale stops at 0.95.
  EXPECT_NEAR(scaleAfter(engine::Pointer::Press, 0.075), 0.975, 0.001);
  app.Step(0.1);
  EXPECT_NEAR(button.GetTransform().LocalScale().x, 0.95, 0.001);
  EXPECT_NEAR(scaleAfter(engine::Pointer::Release, 0.2), 1, 0.001);
  button.SetInteractable(false);
  EXPECT_EQ(scaleAfter(engine::Pointer::Press, 0.2), 1);
}

TEST_F(AnimatorTest, AlertsFlashAlongTheEdges) {
  app.Assets().AddFile("Tile", R"({"format": 1, "objects": [{"name": "Tile", "rect": {}, "components": [
      {"type": "Image"}]}]})");
  auto& alert = Make<AlertGridAnimator>(R"({"type": "Canvas", "id": "canvas", "enabled": false},
      {"type": "AlertGridAnimator", "_damageTileTemplate": {"asset": "Tile"}, "_gridRoot": {"ref": "grid"},
       "_canvas": {"ref": "canvas"}, "_hexTileSize": 10})",
                                        R"({"name": "Grid", "id": "grid", "rect": {"size": [5, 5]}, "children": [
      {"name": "Ring", "rect": {}, "components": [{"type": "CanvasGroup"}]}]})");
  engine::SceneObject& grid = alert.Object().Child(0);
  app.Step();
  alert.StartAlert();  // the grid has no size for tiles yet
  // The one child is the ring from the template; two more join it once the grid has room.
  EXPECT_EQ(grid.ChildCount(), 1u);
  static_cast<engine::RectTransform&>(grid.GetTransform()).SetSize({300, 200});
  app.Step();
  ASSERT_EQ(grid.ChildCount(), 3u);
  // A ring around w x h tiles has 2 * (w + h) - 4 of them, since each corner belongs to two sides:
  // 21 x 15 gives 68. The next rings are two tiles shorter each way, so 19 x 13 gives 60 and 17 x
  // 11 gives 52.
  EXPECT_EQ(grid.Child(0).ChildCount(), 68u);  // around 21 x 15 tiles
  EXPECT_EQ(grid.Child(1).ChildCount(), 60u);
  EXPECT_EQ(grid.Child(2).ChildCount(), 52u);
  EXPECT_FALSE(alert.IsEnabled());

  const auto& canvas = *alert.Find<engine::Canvas>();
  const auto alpha = [&](size_t ring) { return grid.Child(ring).Find<engine::CanvasGroup>()->Alpha(); };
  for (int i = 0; i < 2; ++i) {
    alert.StartAlert();
    EXPECT_TRUE(canvas.IsEnabled());
    app.Step(0.03);
    const float before = alpha(0);
    EXPECT_GT(before, 0);
    EXPECT_GT(alpha(2), 0);
    alert.StartAlert();  // the running alert goes on
    app.Step(0.03);
    // Had the second StartAlert begun anew, alpha would be back near its value after the first
    // 0.03 s.
    EXPECT_GT(alpha(0), before * 1.3f);
    for (int frame = 0; frame < 20; ++frame) app.Step();
    EXPECT_FALSE(alert.IsEnabled());
    EXPECT_FALSE(canvas.IsEnabled());
    EXPECT_EQ(alpha(0), 0);
  }

  // After a change of size the next alert builds its rings again. The old ones have to go, so
  // there are still three, and the outer one has 2 * (27 + 15) - 4 = 80 tiles.
  static_cast<engine::RectTransform&>(grid.GetTransform()).SetSize({400, 200});
  alert.StartAlert();
  app.Step();
  ASSERT_EQ(grid.ChildCount(), 3u);
  EXPECT_EQ(grid.Child(0).ChildCount(), 80u) << "around 27 x 15 tiles";
}

TEST_F(AnimatorTest, MaterialsFollowTimeAndScreen) {
  app.Renderer().SetScreenSize(1080, 2400);
  const auto& graphic = Make<engine::Image>(R"({"type": "Image", "id": "image"},
      {"type": "OldScreenAnimator", "_graphic": {"ref": "image"}, "_spotStrength": [1, 3]})");
  const auto spots = [&] { return graphic.GetMaterial()->GetTexture(engine::PropertyId("_SpotTex")); };
  const auto lines = [&] { return graphic.GetMaterial()->GetTexture(engine::PropertyId("_MainTex")).scale; };
  // The lines repeat once per 50 pixels: 1080 / 50 = 21.6 and 2400 / 50 = 48.
  EXPECT_EQ(lines(), engine::Vec2(21.6f, 48));
  // The horizontal scale is width over height as a whole number: 1080 / 2400 becomes 0 and, with
  // the screen turned, 2400 / 1080 becomes 2. An offset of (1 - scale) / 2 keeps the middle in
  // place, hence 0.5 and -0.5.
  EXPECT_EQ(spots().scale, engine::Vec2(0, 1));
  EXPECT_EQ(spots().offset, engine::Vec2(0.5f, 0));
  app.Renderer().SetScreenSize(2400, 1080);
  app.Step();
  EXPECT_EQ(lines(), engine::Vec2(48, 21.6f));
  EXPECT_EQ(spots().scale, engine::Vec2(2, 1));
  EXPECT_EQ(spots().offset, engine::Vec2(-0.5f, 0));

  const double time = engine::FrameClock::Get().Time();
  // The strength goes from 1 to 3 and back within 2 s, so the clock first moves to the next even
  // second. From there each 0.25 s is worth 0.5, up to 3 and then down again.
  app.Step(2 * std::ceil(time / 2) - time);
  for (const float strength : {1.5f, 2.0f, 2.5f, 3.0f, 2.5f}) {
    app.Step(0.25);
    EXPECT_NEAR(graphic.GetMaterial()->GetFloat(engine::PropertyId("_SpotStrength")), strength, 0.001);
  }
}

TEST_F(AnimatorTest, PicturesChangeWithinTheirLimits) {
  const auto& picture = Make<engine::RawImage>(R"({"type": "RawImage", "id": "image"},
      {"type": "SteppedUvAnimator", "_target": {"ref": "image"}})");
  const engine::Rect first = picture.UvRect();
  EXPECT_FLOAT_EQ(first.width, 2 * first.height);
  app.Step();
  const engine::Rect second = picture.UvRect();
  // The visible part stays where it is for 0.4 s and has moved at 0.6 s, so it jumps instead of
  // gliding.
  app.Step(0.4);
  EXPECT_EQ(picture.UvRect().x, second.x);
  app.Step(0.2);
  EXPECT_NE(picture.UvRect().x, second.x);

  // The color is a matter of chance, so the ranges have to leave one outcome: green takes 0 to 2,
  // red just what lies above.
  const auto& pixel = Make<engine::Image>(R"({"type": "Image"}, {"type": "PixelGridAnimator",
      "_gridRoot": {"ref": "object"}, "_colors": [{"Color": "#FF0000FF", "ChanceRange": [2, 3]},
                                                  {"Color": "#00FF00FF", "ChanceRange": [0, 2]}]})");
  EXPECT_EQ(pixel.GetColor(), engine::Color(0, 1, 0, 1));

  const auto& wanderer = Make(R"({"type": "NonDrawingGraphic"})", R"({"name": "Wanderer", "id": "wanderer",
      "rect": {"position": [30, 90]}, "components": [
      {"type": "RandomMovingAnimation", "_target": {"ref": "wanderer"}, "_maxTime": 2}]})")
                             .Child(0)
                             .GetTransform();
  // The layout puts the object at 90, outside the limit of 50, which is half the parent's height
  // of 100. The first round therefore also shows that it has left that place.
  float last = 90;
  for (int i = 0; i < 3; ++i) {
    app.Step(2);
    app.Step(0);
    const engine::Vec3 place = wanderer.LocalPosition();
    EXPECT_EQ(place.x, 0);
    EXPECT_LE(std::abs(place.y), 50);
    EXPECT_NE(place.y, last);
    last = place.y;
  }
}

}  // namespace ui
