/*
 * Checks how a rect gets its size and position from its anchors, pivot, size delta and parent, and
 * how a canvas scales to the screen. Each test starts a HeadlessApp before it creates the first
 * object, builds a small tree of rects, changes one value and reads back those that depend on it.
 * Several numbers rest on the defaults of a new rect, which is 100 x 100 units with its pivot in
 * the middle.
 */
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/ui/Canvas.h"

namespace engine {
namespace {

RectTransform& AddRect(std::string name, SceneObject* parent = nullptr) {
  return *RectTransform::Of(CreateObject<RectTransform>(std::move(name), parent));
}

TEST(RectTransform, StretchesWithItsParentAndKeepsItsSizeBelowAnother) {
  HeadlessApp app;
  RectTransform& panel = AddRect("Panel");
  panel.SetSizeDelta({400, 200});
  RectTransform& child = AddRect("Child", &panel.Object());
  child.FillParent();
  child.SetSizeDelta({-20, -10});
  EXPECT_EQ(child.Size(), (Vec2{380, 190}));

  RectTransform& wide = AddRect("Wide");
  wide.SetSizeDelta({800, 200});
  child.Object().SetParent(&wide.Object(), true);
  EXPECT_EQ(child.Size(), (Vec2{380, 190}));
  // The kept width of 380 is now measured against a parent 800 wide, so the delta becomes 380 -
  // 800 = -420. Moving back without keeping the size leaves the delta alone: 400 - 420 = -20, and
  // a negative width isn't raised to zero.
  EXPECT_EQ(child.SizeDelta(), (Vec2{-420, -10}));

  child.Object().SetParent(&panel.Object(), false);
  EXPECT_EQ(child.Size(), (Vec2{-20, 190}));
}

TEST(RectTransform, FollowsAnchorsPivotsAndTheParentsSize) {
  HeadlessApp app;
  RectTransform& panel = AddRect("Panel");
  panel.SetSizeDelta({400, 200});
  panel.SetPivot({0, 0});
  RectTransform& child = AddRect("Child", &panel.Object());
  child.SetAnchors({1, 1});
  child.SetPivot({1, 1});
  child.SetAnchoredPosition({-10, -20});
  // The anchor is the panel's upper right corner, (400, 200) from its pivot, and (-10, -20) leads
  // from there to (390, 180). With the panel's pivot on its right edge, the anchor is at x = 0 and
  // the child at -10.
  EXPECT_EQ(child.LocalPosition(), (Vec3{390, 180, 0}));
  panel.SetSize(Axis::X, 500);
  EXPECT_EQ(child.LocalPosition(), (Vec3{490, 180, 0}));
  panel.SetPivot({1, 0});
  EXPECT_EQ(child.LocalPosition(), (Vec3{-10, 180, 0}));

  child.SetLocalPosition({-30, 150, 0});
  EXPECT_EQ(child.AnchoredPosition(), (Vec2{-30, -50}));
  EXPECT_EQ(child.OffsetMin(), (Vec2{-130, -150}));
  child.SetOffsets({-50, -60}, {-10, -20});
  EXPECT_EQ(child.Size(), (Vec2{40, 40}));
  EXPECT_EQ(child.OffsetMax(), (Vec2{-10, -20}));
}

TEST(RectTransform, IsReadFromTemplates) {
  HeadlessApp app;
  app.Assets().AddFile("UI/Cell", R"({"format": 1, "objects": [{"name": "Cell",
      "rect": {"anchorMin": [0, 1], "anchorMax": [0, 1], "position": [70, -70], "size": [140, 140]},
      "children": [{"name": "Name", "rect": {}}, {"name": "Back", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1],
                                                                          "size": [10, 0]}}]}]})");
  RectTransform& screen = AddRect("Screen");
  screen.SetSizeDelta({1000, 500});
  SceneObject* cell = Instantiate(app.LoadTemplate("UI/Cell"), &screen.Object());
  EXPECT_EQ(RectTransform::Of(*cell)->Size(), (Vec2{140, 140}));
  // The upper left corner of the screen is at (-500, 250) from its middle, and (70, -70) leads
  // from there to (-430, 180).
  EXPECT_EQ(cell->GetTransform().LocalPosition(), (Vec3{-430, 180, 0}));
  EXPECT_EQ(RectTransform::Of(*cell->FindChild("Name"))->Size(), (Vec2{100, 100}));
  EXPECT_EQ(RectTransform::Of(*cell->FindChild("Back"))->Size(), (Vec2{150, 140}));
}

TEST(Canvas, CountsInUnitsOfTheReferenceScreen) {
  HeadlessApp app;
  struct Case {
    int width, height;
    float match;
    Vec2 size;
  };
  RectTransform& rect = AddRect("Canvas");
  auto& canvas = rect.Object().AddComponent<Canvas>();
  // The 3840 x 1080 screen shows what the match does. At 0 the scale follows the width, 3840 /
  // 1920 = 2, which leaves 540 units of height; at 1 it follows the height, 1080 / 1080 = 1, and
  // the canvas is 3840 units wide.
  for (const Case& c :
       {Case{1920, 1080, 0, {1920, 1080}}, Case{3840, 1080, 0, {1920, 540}}, Case{3840, 1080, 1, {3840, 1080}},
        Case{960, 540, 0.5f, {1920, 1080}}, Case{1080, 1920, 1, {1440, 2560}}}) {
    app.Renderer().SetScreenSize(c.width, c.height);
    canvas.SetScaler({1920, 1080}, c.match);
    app.Step();
    EXPECT_NEAR(rect.Size().x, c.size.x, 0.01f);
    EXPECT_NEAR(rect.Size().y, c.size.y, 0.01f);
    // The upper right corner of the canvas is that of the screen.
    EXPECT_NEAR(rect.WorldCorners()[2].x, static_cast<float>(c.width), 0.01f);
    EXPECT_NEAR(rect.WorldCorners()[2].y, static_cast<float>(c.height), 0.01f);
  }
}

}  // namespace
}  // namespace engine
