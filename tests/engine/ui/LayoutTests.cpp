/*
 * Checks how groups share out room among their children and how often they do it. The fixture
 * makes a group without a canvas and gives it children with fixed wishes; a step of the app then
 * runs the layout, and the sizes and offsets are compared with sums done by hand. Two elements
 * that count their measurements show that unchanged rows are passed over and that a layout which
 * keeps asking for another one is cut off.
 */
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

namespace engine {
namespace {

class LayoutTest : public testing::Test {
 protected:
  template <class T>
  T& AddGroup(Vec2 size) {
    RectTransform& rect = *RectTransform::Of(CreateObject<RectTransform>("Group"));
    rect.SetSizeDelta(size);
    return rect.Object().AddComponent<T>();
  }
  // Gives the child the same wishes on both axes. With the default of -1 for flexible it does not
  // grow beyond its preferred size.
  RectTransform& AddChild(Component& group, float min, float preferred, float flexible = -1) {
    SceneObject& child = CreateObject<RectTransform>("Child", &group.Object());
    auto& element = child.AddComponent<LayoutElement>();
    for (const Axis axis : {Axis::X, Axis::Y}) {
      element.SetMin(axis, min);
      element.SetPreferred(axis, preferred);
      element.SetFlexible(axis, flexible);
    }
    return *RectTransform::Of(child);
  }

  HeadlessApp app;
};

TEST_F(LayoutTest, RowsShareTheRoom) {
  struct Case {
    float width;
    std::array<float, 2> widths;
    float firstAt;
  };
  auto& row = AddGroup<RowGroup>({});
  row.SetSpacing(10);
  row.SetPadding({5, 5, 0, 0});
  row.SetChildAlignment(Alignment::UpperCenter);
  const std::array children = {&AddChild(row, 20, 100), &AddChild(row, 40, 60)};
  auto& rect = static_cast<RectTransform&>(row.GetTransform());
  // Padding and spacing take 20. At 180 both children get what they prefer. At 130 there are 110:
  // 60 for the minimums, and the other 50 cover half of the missing 80 and 20. At 50 they keep
  // their minimums and run over the edge. At 200 the 20 left over are split by the centring, so
  // the first starts at 5 + 10.
  for (const Case& c :
       {Case{180, {100, 60}, 5}, Case{130, {60, 50}, 5}, Case{50, {20, 40}, 5}, Case{200, {100, 60}, 15}}) {
    rect.SetSize({c.width, 50});
    app.Step();
    EXPECT_FLOAT_EQ(children[0]->Size().x, c.widths[0]) << c.width;
    EXPECT_FLOAT_EQ(children[1]->Size().x, c.widths[1]) << c.width;
    EXPECT_FLOAT_EQ(children[0]->OffsetMin().x, c.firstAt) << c.width;
    EXPECT_FLOAT_EQ(children[1]->OffsetMin().x, c.firstAt + c.widths[0] + 10) << c.width;
  }
  children[1]->Object().Find<LayoutElement>()->SetFlexible(Axis::X, 1);
  app.Step();
  // The row is still 200 wide from the last case, and the 20 left over now go to the flexible
  // child.
  EXPECT_FLOAT_EQ(children[1]->Size().x, 80);

  // A row that only places its children leaves their sizes alone.
  row.SetSizesChildren(Axis::X, false);
  children[0]->SetSize(Axis::X, 33);
  app.Step();
  EXPECT_FLOAT_EQ(children[0]->Size().x, 33);
}

TEST_F(LayoutTest, GridsPlaceCellsRowByRow) {
  auto& grid = AddGroup<GridGroup>({330, 330});
  grid.SetSpacing({10, 10});
  grid.SetPadding({5, 5, 5, 5});
  grid.SetConstraint(GridGroup::Constraint::FixedColumns, 3);
  std::vector<RectTransform*> cells;
  for (int i = 0; i < 7; ++i) cells.push_back(&AddChild(grid, 0, 0));
  app.Step();
  const auto& rect = static_cast<RectTransform&>(grid.GetTransform());
  // Three cells of 100, two gaps of 10 and a padding of 5 on each side make 330. Seven cells need
  // three rows, so the height is the same.
  EXPECT_EQ(ElementSizes(rect, Axis::X).preferred, 330);
  EXPECT_EQ(ElementSizes(rect, Axis::Y).preferred, 330);
  // Cell 5 is the third in the second row: 5 + 2 * 110 = 225 across, and its lower edge is 5 + 110
  // + 100 = 215 below the top.
  EXPECT_EQ(cells[5]->OffsetMin(), (Vec2{225, -215}));
  EXPECT_EQ(cells[6]->Size(), (Vec2{100, 100}));

  grid.SetConstraint(GridGroup::Constraint::AsManyAsFit);
  static_cast<RectTransform&>(grid.GetTransform()).SetSize(Axis::X, 230);
  app.Step();
  // Two columns need 220 and three would need 330.
  EXPECT_EQ(grid.ColumnCount(), 2);
}

TEST_F(LayoutTest, FittersFollowTheirContentUpwards) {
  // Starts with a height of 10, so the 70 below can only come from the fitter. The wish of 30 + 40
  // has to pass through the inner column first.
  auto& column = AddGroup<ColumnGroup>({100, 10});
  column.Object().AddComponent<ContentFitter>().SetFit(Axis::Y, ContentFitter::Fit::Preferred);
  SceneObject& inner = CreateObject<RectTransform>("Inner", &column.Object());
  auto& innerColumn = inner.AddComponent<ColumnGroup>();
  AddChild(innerColumn, 10, 30);
  RectTransform& second = AddChild(innerColumn, 10, 40);
  const auto& rect = static_cast<RectTransform&>(column.GetTransform());
  app.Step();
  EXPECT_EQ(rect.Size().y, 70);
  second.Object().SetActive(false);
  app.Step();
  EXPECT_EQ(rect.Size().y, 30);
  second.Object().SetActive(true);
  // The child is active again but no longer counts, so the height must be 30 before the layout
  // runs and after it. RebuildNow does the layout at once, without a frame.
  second.Object().Find<LayoutElement>()->SetIgnored(true);
  EXPECT_EQ(rect.Size().y, 30);
  RebuildNow(static_cast<RectTransform&>(column.GetTransform()));
  EXPECT_EQ(rect.Size().y, 30);
}

// Asks for no particular size and counts how often it is measured, which shows whether the row
// around it was laid out again.
class CountedElement final : public Component, public ILayoutElement {
 public:
  ENGINE_TYPE(CountedElement)
  void Measure(Axis) override { ++measured; }
  LayoutSizes Sizes(Axis) const override { return {}; }
  int measured = 0;
};
void CountedElement::Describe(TypeBuilder<CountedElement>& t) {
  t.Base<Component>().Implements<ILayoutElement>();
}

TEST_F(LayoutTest, ListsPassOverRowsThatHaveNotChanged) {
  auto& list = AddGroup<ColumnGroup>({100, 100});
  SceneObject& row = CreateObject<RectTransform>("Row", &list.Object());
  auto& group = row.AddComponent<RowGroup>();
  auto& counted = CreateObject<RectTransform>("Counted", &row).AddComponent<CountedElement>();
  RectTransform& child = AddChild(group, 0, 10);
  child.Object().Find<LayoutElement>()->SetFlexible(Axis::X, 1);
  app.Step();
  EXPECT_EQ(child.Size().x, 100);
  const int measured = counted.measured;
  // Changes the list but not the row, so the list has to be laid out without measuring the row's
  // content again.
  AddChild(list, 10, 10);
  app.Step();
  EXPECT_EQ(counted.measured, measured);

  // A row is laid out again when its size changes, or when an object in it was moved.
  static_cast<RectTransform&>(list.GetTransform()).SetSize(Axis::X, 200);
  app.Step();
  EXPECT_EQ(child.Size().x, 200);
  const Vec2 place = child.AnchoredPosition();
  // Moves the child by hand and then marks only the list. The row must notice the move by itself
  // and put the child back.
  child.SetAnchoredPosition({-50, 0});
  MarkLayout(list.Object());
  app.Step();
  EXPECT_EQ(child.AnchoredPosition(), place);
}

// An element that wants to be one unit higher each time its size is asked for.
class GrowingElement final : public Component, public ILayoutElement {
 public:
  ENGINE_TYPE(GrowingElement)
  void Measure(Axis) override {
    ++measured;
    MarkLayout(Object());
  }
  LayoutSizes Sizes(Axis) const override { return {0, static_cast<float>(measured), 0}; }
  int measured = 0;
};
void GrowingElement::Describe(TypeBuilder<GrowingElement>& t) {
  t.Base<Component>().Implements<ILayoutElement>();
}

TEST_F(LayoutTest, ALayoutThatNeverRestsCostsTwoTurnsAFrame) {
  LogCapture log;
  auto& column = AddGroup<ColumnGroup>({100, 100});
  auto& growing = CreateObject<RectTransform>("Growing", &column.Object()).AddComponent<GrowingElement>();
  app.Step();
  // Two turns with one measurement for each axis make 4 a frame. Another 20 frames add 80, which
  // gives 84.
  EXPECT_EQ(growing.measured, 4);
  for (int i = 0; i < 20; ++i) app.Step();
  EXPECT_EQ(growing.measured, 84);
  // The warning comes once in all 21 frames, not once a frame.
  EXPECT_EQ(log.Count(LogLevel::Warn, "never comes to rest"), 1);
}

}  // namespace
}  // namespace engine
