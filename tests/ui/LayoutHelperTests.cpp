/*
 * Shows layout components in a small screen written as JSON, changes a size, a position or the
 * safe area, and compares the resulting rectangles. ShowWithin puts the tested object into "Part",
 * a parent of 300 x 200 units, and many expected numbers follow from that size. Where a component
 * reacts during the app's update, the test calls app.Step first; a check without a step shows that
 * the effect is immediate.
 */
#include "ScreenFixture.h"
#include "engine/device/NullDevice.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "ui/framework/layout/FitToWidth.h"
#include "ui/framework/layout/LayoutHelpers.h"
#include "ui/framework/layout/PlacementHelpers.h"
#include "ui/framework/layout/WorldSpaceAnchor.h"

namespace ui {

struct LayoutHelperTest : ScreenTest {
  const engine::RectTransform& Rect(const engine::Component& component) {
    return *engine::RectTransform::Of(component.Object());
  }
  // Shows an object within a parent of 300 x 200 units.
  template <class T>
  T& ShowWithin(std::string_view object) {
    // `object` is pasted into the list of children, so it may hold several objects separated by
    // commas. Its references can use the ids "outer" and "part".
    app.Assets().AddFile("Part",
                         R"({"format": 1, "objects": [{"name": "Screen", "rect": {}, "components": [{"type": "Canvas"}],
      "children": [{"name": "Outer", "id": "outer", "rect": {"size": [700, 600]}, "children": [
        {"name": "Part", "id": "part", "rect": {"size": [300, 200]}, "children": [)" +
                             std::string(object) + "]}]}]}]}");
    T& found = Show<T>("Part");
    app.Step();
    return found;
  }
};

TEST_F(LayoutHelperTest, ContentIsAtLeastAsWideAsItsParent) {
  auto& fitter = ShowWithin<ContentSizeFitterExtended>(R"({"name": "Text", "rect": {"size": [10, 10]}, "components": [
    {"type": "LayoutElement", "min": [50, 20], "preferred": [120, 30]},
    {"type": "ContentSizeFitterExtended", "_horizontalFit": "PreferredSizeButNotLessThanParent", "_verticalFit": "MinSize"}]})");
  // Width: the preferred 120 is less than the parent's 300, so 300 counts; at 400 below, the
  // preferred width wins. Height: the minimum of 20.
  EXPECT_EQ(Rect(fitter).Size(), engine::Vec2(300, 20));
  fitter.Find<engine::LayoutElement>()->SetPreferred(engine::Axis::X, 400);
  app.Step();
  EXPECT_EQ(Rect(fitter).Size(), engine::Vec2(400, 20));
  fitter.SetHorizontalFit(ContentSizeFitterExtended::FitMode::MinSize);
  fitter.SetVerticalFit(ContentSizeFitterExtended::FitMode::PreferredSize);
  app.Step();
  EXPECT_EQ(Rect(fitter).Size(), engine::Vec2(50, 30));
  // A size set from outside doesn't last: the fitter puts its own back at the next step.
  engine::RectTransform::Of(fitter.Object())->SetSize({70, 70});
  app.Step();
  EXPECT_EQ(Rect(fitter).Size(), engine::Vec2(50, 30));
}

TEST_F(LayoutHelperTest, ParentsGrowUpToTheRoot) {
  auto& content = ShowWithin<ChangeSizeOfParent>(R"({"name": "Content", "rect": {"size": [10, 10]}, "components": [
    {"type": "ChangeSizeOfParent", "_horizontal": false, "_rootParent": {"ref": "part"}}]})");
  // Only the height of 90 is passed on, as _horizontal is false, and only as far as _rootParent:
  // the object above keeps its 600. No step is needed.
  engine::RectTransform::Of(content.Object())->SetSizeDelta({80, 90});
  const engine::RectTransform& part = *Rect(content).ParentRect();
  EXPECT_EQ(part.Size(), engine::Vec2(300, 90));
  EXPECT_EQ(part.ParentRect()->Size(), engine::Vec2(700, 600));
}

TEST_F(LayoutHelperTest, ExpandedPartsFollowTheirContent) {
  auto& part =
      ShowWithin<MinMaxLayoutController>(R"({"name": "Description", "rect": {"size": [100, 150]}, "components": [
      {"type": "LayoutElement", "id": "element"},
      {"type": "MinMaxLayoutController", "_minHeight": 150, "_contentPadding": 20, "_layoutElement": {"ref": "element"},
       "_watchFor": {"ref": "content"}}],
    "children": [{"name": "Content", "rect": {"size": [100, 80]},
                  "components": [{"type": "OnRectTransformChangeExpose", "id": "content"}]}]})");
  auto* content = engine::RectTransform::Of(*part.Object().FindChild("Content"));
  const auto height = [&] { return part.Find<engine::LayoutElement>()->Preferred(engine::Axis::Y); };
  int updates = 0;
  part.OnLayoutUpdated().Add(&part, [&] { ++updates; });
  // The padding of 20 is added and 150 is the least: 90 + 20 = 110 gives 150, and 200 + 20 gives
  // 220.
  for (const auto& [size, expected] : {std::pair(90.0f, 150.0f), {200, 220}}) {
    // Two changes before the same step have to end in one update, hence 2 updates for 2 rounds.
    content->SetSizeDelta({100, size - 1});
    content->SetSizeDelta({100, size});
    app.Step();
    app.Step();
    EXPECT_EQ(height(), expected);
  }
  EXPECT_EQ(updates, 2);
  // Collapsed, the part takes its minimum height again, although the content is still 200 high.
  part.SetExpanded(false);
  EXPECT_EQ(height(), 150);
  part.RecalculateSize(false);
  EXPECT_EQ(updates, 3);
  part.RecalculateSize(true);
  EXPECT_EQ(updates, 4);
}

TEST_F(LayoutHelperTest, TrackersStayWithinTheirBounds) {
  auto& tracker = ShowWithin<PositionTracker>(R"({"name": "Target", "id": "target", "rect": {"size": [20, 20]}},
    {"name": "Mark", "rect": {"anchorMin": [0, 0], "anchorMax": [0, 0], "pivot": [0, 1], "size": [40, 40]}, "components": [
      {"type": "PositionTracker", "_observableTarget": {"ref": "target"}, "_positionOffset": [0, 30]}]})");
  auto* target = engine::RectTransform::Of(*tracker.Parent()->FindChild("Target"));
  // The centres of target and mark, from the centre of their parent.
  for (const auto& [at, mark] :
       {std::pair(engine::Vec2(10, 20), engine::Vec2(10, 50)), {{500, 0}, {130, 30}}, {{-500, 500}, {-130, 80}}}) {
    // The mark's centre is kept 20 units, half its size, from the parent's edges, thus within 130
    // and 80 of the middle. The offset of 30 is added first: (-500, 500) becomes (-500, 530) and
    // is then limited to (-130, 80).
    target->SetAnchoredPosition(at);
    app.Step();
    // The pivot is the mark's top left corner, so its centre lies 20 to the right and 20 down.
    const engine::Vec3 pivot = Rect(tracker).LocalPosition();
    EXPECT_EQ(engine::Vec2(pivot.x + 20, pivot.y - 20), mark) << at.x;
  }
}

TEST_F(LayoutHelperTest, PanelsKeepOffTheNotch) {
  auto& fitter =
      ShowWithin<SafeAreaFitter>(R"({"name": "Panel", "rect": {}, "components": [{"type": "SafeAreaFitter"}]})");
  const auto& device = engine::IDevice::Current();
  const auto width = static_cast<float>(device.ScreenWidth()), height = static_cast<float>(device.ScreenHeight());
  // 100 pixels are cut off on either side. The anchors are shares of the screen: at a width of
  // 1000 they would be 0.1 and 0.9.
  app.Device().SetSafeArea({100, 0, width - 200, height});
  app.Step();
  EXPECT_EQ(Rect(fitter).AnchorMin(), engine::Vec2(100 / width, 0));
  EXPECT_EQ(Rect(fitter).AnchorMax(), engine::Vec2((width - 100) / width, 1));
}

TEST_F(LayoutHelperTest, BackgroundsCoverTheCanvas) {
  auto& fill = ShowWithin<FillScreenRect>(R"({"name": "Shade", "components": [{"type": "FillScreenRect"}],
    "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "position": [50, 0], "size": [0, 10]}})");
  // The same size and one common corner mean that both rectangles coincide, in spite of the
  // position of 50 it began with.
  EXPECT_EQ(Rect(fill).Size(), engine::RootCanvas(fill.Object())->GetRect().Size());
  EXPECT_EQ(Rect(fill).WorldCorners()[0], engine::RootCanvas(fill.Object())->GetRect().WorldCorners()[0]);
}

TEST_F(LayoutHelperTest, PlaceholdersFillOneRow) {
  app.Assets().AddFile("Cell", R"({"format": 1, "objects": [{"name": "Cell", "rect": {}}]})");
  auto& filler = ShowWithin<FillGridBackgroundWithPlaceholders>(R"({"name": "Grid", "rect": {"size": [1000, 100]},
    "components": [{"type": "GridGroup", "id": "grid", "cellSize": [100, 100], "spacing": [20, 0]},
      {"type": "FillGridBackgroundWithPlaceholders", "_grid": {"ref": "grid"},
       "_listController": {"_pool": {"_template": {"asset": "Cell"}}, "_listItemsRoot": {"ref": "cells"}}}],
    "children": [{"name": "Cells", "id": "cells", "rect": {}}]})");
  const engine::SceneObject& cells = *filler.Object().FindChild("Cells");
  // With their gaps, n cells take 120n - 20 units: 8 need 940 and 9 would need 1060, so 1000 holds
  // 8. The width goes down to 0 and up again, so cells must also be taken away and brought back.
  for (const auto& [width, count] : {std::pair(1000.0f, 8), {500, 4}, {0, 0}, {100, 1}}) {
    engine::RectTransform::Of(filler.Object())->SetSizeDelta({width, 100});
    app.Step();
    int active = 0;
    // Counts active cells only, as those no longer needed may stay as inactive children.
    for (size_t i = 0; i < cells.ChildCount(); ++i) active += cells.Child(i).IsActiveSelf();
    EXPECT_EQ(active, count) << width;
  }
}

// The camera is at the origin and looks along z.
TEST_F(LayoutHelperTest, MarksOfTheWorldStayOnTheScreen) {
  engine::SceneObject& camera = engine::CreateObject("Camera");
  camera.AddComponent<engine::Camera>();
  camera.SetTag("MainCamera");
  auto& anchor = ShowWithin<WorldSpaceAnchor>(R"({"name": "Mark", "rect": {"size": [40, 40]},
    "components": [{"type": "WorldSpaceAnchor", "_clampPositionByParent": true}]})");
  // With half of the mark's 40 units kept inside the edges, x ends at 130 and y at 80. The last
  // point is behind the camera and a little to the right: a plain projection would mirror it to
  // the left, but it has to appear at the right edge.
  const struct {
    engine::Vec3 point;
    engine::Vec2 mark;
  } cases[] = {
      {{0, 0, 10}, {0, 0}}, {{100, 0, 10}, {130, 0}}, {{-100, -100, 10}, {-130, -80}}, {{1, 0, -10}, {130, 0}}};
  for (const auto& [point, mark] : cases) {
    anchor.SetAnchorPosition(point);
    anchor.ManualUpdate();
    EXPECT_LT(engine::Distance(Rect(anchor).AnchoredPosition(), mark), 0.01f) << point.x << " " << point.z;
  }
}

TEST_F(LayoutHelperTest, WideScreensShrinkUntilTheyHaveToBeRearranged) {
  auto& fit =
      ShowWithin<FitToWidth>(R"({"name": "Panels", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]},
    "components": [{"type": "FitToWidth", "_width": 400, "_smallestScale": 0.7, "_narrowWidth": 250, "_narrowPlaces": [
      {"Part": {"ref": "list"}, "Position": [5, -5], "Size": [30, 20]}, {"Part": {"ref": "picture"}, "IsLeftOut": true}]}],
    "children": [{"name": "List", "id": "list", "rect": {"size": [100, 40]}},
                 {"name": "Picture", "id": "picture", "rect": {"size": [10, 10]}}]})");
  const auto& list = *engine::RectTransform::Of(*fit.Object().FindChild("List"));
  const auto& picture = *engine::RectTransform::Of(*fit.Object().FindChild("Picture"));
  engine::RectTransform& parent = *Rect(fit).ParentRect();
  struct Case {
    float width, scale, pictureScale;
    engine::Vec2 listSize;
  };
  // 300 / 400 = 0.75 is above the smallest scale, so the panels only shrink. 200 / 400 = 0.5 is
  // below 0.7: the narrow places apply, the scale is 200 / 250 = 0.8, and the picture is left out
  // by a scale of 0. 800 would give 2, but the scale stops at 1, and the parts return to their
  // first sizes.
  for (const Case& c : {Case{300, 0.75f, 1, {100, 40}}, {200, 0.8f, 0, {30, 20}}, {800, 1, 1, {100, 40}}}) {
    parent.SetSizeDelta({c.width, 200});
    app.Step();
    EXPECT_EQ(Rect(fit).LocalScale().x, c.scale);
    EXPECT_EQ(picture.LocalScale().x, c.pictureScale);
    EXPECT_EQ(list.SizeDelta(), c.listSize);
  }
}

TEST_F(LayoutHelperTest, ScaleTrackerCopiesTheScaleOfItsTarget) {
  auto& tracker = ShowWithin<ScaleTracker>(R"({"name": "Target", "id": "target", "rect": {"scale": [2, 3, 1]}},
    {"name": "Copy", "rect": {}, "components": [
      {"type": "ScaleTracker", "_observableTarget": {"ref": "target"}, "_scaleFactor": [2, 1, 1], "_scaleOffset": [0, 1, 0]}]})");
  // Factor first, then offset: x is 2 * 2 + 0 = 4, y is 3 * 1 + 1 = 4, and z stays 1.
  EXPECT_EQ(tracker.GetTransform().LocalScale(), engine::Vec3(4, 4, 1));
}

TEST_F(LayoutHelperTest, LayoutsAreWorkedOutAtOnceAndOnceMore) {
  auto& fitter = ShowWithin<engine::ContentFitter>(R"({"name": "Text", "rect": {}, "components": [
    {"type": "LayoutElement", "preferred": [10, 10]}, {"type": "ContentFitter", "horizontal": "Preferred"}]})");
  auto* rect = engine::RectTransform::Of(fitter.Object());
  // The width is set to 70 first, so a result of 10 can only come from the rebuild, which works
  // without a step.
  const auto rebuild = [&] {
    rect->SetSize({70, 70});
    LayoutRebuilderUtils::ForceRebuildLayoutImmediateWithFindScroll(fitter, rect);
    return rect->Size().x;
  };
  EXPECT_EQ(rebuild(), 10);
  // After a forced rebuild the usual one still works: the next step brings 80 back to 10.
  rect->SetSize({80, 80});
  app.Step();
  EXPECT_EQ(rect->Size().x, 10);
  // An inactive object is not laid out, so the 70 stays.
  fitter.Object().SetActive(false);
  EXPECT_EQ(rebuild(), 70);
}

}  // namespace ui
