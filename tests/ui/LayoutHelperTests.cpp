#include "ScreenFixture.h"
#include "ui/framework/LayoutHelpers.h"

namespace ui {

struct LayoutHelperTest : ScreenTest {
  const engine::RectTransform& Rect(const engine::Component& component) {
    return *engine::RectTransform::Of(component.Object());
  }
  // Within a part of 300 x 200 on a canvas.
  template <class T>
  T& ShowWithin(std::string_view object) {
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
  EXPECT_EQ(Rect(fitter).Size(), engine::Vec2(300, 20));
  fitter.Find<engine::LayoutElement>()->SetPreferred(engine::Axis::X, 400);
  app.Step();
  EXPECT_EQ(Rect(fitter).Size(), engine::Vec2(400, 20));
  fitter.SetHorizontalFit(ContentSizeFitterExtended::FitMode::MinSize);
  fitter.SetVerticalFit(ContentSizeFitterExtended::FitMode::PreferredSize);
  app.Step();
  EXPECT_EQ(Rect(fitter).Size(), engine::Vec2(50, 30));
}

TEST_F(LayoutHelperTest, ParentsGrowUpToTheRoot) {
  auto& content = ShowWithin<ChangeSizeOfParent>(R"({"name": "Content", "rect": {"size": [10, 10]}, "components": [
    {"type": "ChangeSizeOfParent", "_horizontal": false, "_rootParent": {"ref": "part"}}]})");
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
  for (const auto& [size, expected] : {std::pair(90.0f, 150.0f), {200, 220}}) {
    content->SetSizeDelta({100, size - 1});
    content->SetSizeDelta({100, size});
    app.Step();
    app.Step();
    EXPECT_EQ(height(), expected);
  }
  EXPECT_EQ(updates, 2);
  part.SetExpanded(false);
  EXPECT_EQ(height(), 150);
  part.RecalculateSize(false);
  EXPECT_EQ(updates, 3);
  part.RecalculateSize(true);
  EXPECT_EQ(updates, 4);
}

}  // namespace ui
