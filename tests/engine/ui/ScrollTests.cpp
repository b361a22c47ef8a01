/*
 * Moves plain and recycling scroll views by touch, by mouse wheel and from code, and checks where
 * their content ends up. AddView builds a canvas, a view in the middle of the screen and its
 * content. In the plain views the content starts centred, so if it is d units longer than the view
 * it moves between -d/2 at the start of the list and d/2 at the end, while the normalized position
 * goes from 1 to 0. For recycling views a Rows source records which cell holds which row, and the
 * tests compare those rows after a scroll or a change of the data.
 */
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RecyclingScrollView.h"

namespace engine {
namespace {

class ScrollTest : public testing::Test {
 protected:
  template <class T>
  T& AddView(Vec2 size, Vec2 contentSize) {
    SceneObject& canvas = CreateObject<RectTransform>("Canvas");
    canvas.AddComponent<Canvas>();
    SceneObject& object = CreateObject<RectTransform>("View", &canvas);
    RectTransform::Of(object)->SetSizeDelta(size);
    object.AddComponent<NonDrawingGraphic>();
    RectTransform& content = *RectTransform::Of(CreateObject<RectTransform>("Content", &object));
    content.SetSizeDelta(contentSize);
    T& view = object.AddComponent<T>();
    view.SetContent(&content);
    return view;
  }

  HeadlessApp app;
};

TEST_F(ScrollTest, PositionsAreNormalized) {
  auto& view = AddView<ScrollView>({100, 400}, {100, 1000});
  std::vector<Vec2> reported;
  view.OnChanged().Add(&view, [&](Vec2 position) { reported.push_back(position); });
  view.SetNormalizedPosition({0, 1});
  // The content is 600 units longer than the view, so a normalized position n puts it at 300 - 600
  // * n: -300 for 1 and 0 for 0.5.
  EXPECT_EQ(view.Content()->AnchoredPosition().y, -300);
  view.SetNormalizedPosition(Axis::Y, 0.5f);
  EXPECT_EQ(view.Content()->AnchoredPosition().y, 0);
  EXPECT_EQ(view.NormalizedPosition(), (Vec2{0, 0.5f}));
  view.SetNormalizedPosition(Axis::Y, 0.5f);
  // Setting 0.5 a second time changes nothing and isn't reported.
  EXPECT_EQ(reported, (std::vector<Vec2>{{0, 1}, {0, 0.5f}}));
}

TEST_F(ScrollTest, BarsShowOnlyWhileTheContentIsLarger) {
  app.Assets().AddFile("List", R"({"format": 1, "objects": [{"name": "Screen", "rect": {},
    "components": [{"type": "Canvas"}], "children": [{"name": "List", "rect": {"size": [400, 400]}, "components": [
      {"type": "ScrollView", "content": {"ref": "rows"}, "verticalBar": {"ref": "bar"}}], "children": [
        {"name": "Bar", "rect": {}, "components": [{"type": "Scrollbar", "id": "bar"}]},
        {"name": "Rows", "id": "rows", "rect": {"size": [400, 400]}}]}]}]})");
  auto& view = *Instantiate(app.LoadTemplate("List"))->FindChild("List")->Find<ScrollView>();
  for (const float height : {400, 500, 300}) {
    view.Content()->SetSizeDelta({400, height});
    app.Step();
    // Content of exactly the view's size, 400, needs no bar either.
    EXPECT_EQ(view.GetScrollbar(Axis::Y)->Object().IsActiveInHierarchy(), height > 400) << height;
  }
}

TEST_F(ScrollTest, ElasticEndsComeBackAndHardOnesHold) {
  for (const bool isElastic : {true, false}) {
    auto& view = AddView<ScrollView>({100, 400}, {100, 1000});
    view.SetElastic(isElastic);
    view.SetNormalizedPosition({0, 1});
    ScriptedTouch& finger = app.Touch(0);
    finger.Down(960, 540);
    app.Step();
    finger.Move(960, 440);
    app.Step();
    // The finger went 100 units down although the list was already at its start. An elastic view
    // gives way by only 30 to 60 units, a hard one not at all.
    const float pulled = -300 - view.Content()->AnchoredPosition().y;
    EXPECT_TRUE(isElastic ? pulled > 30 && pulled < 60 : pulled == 0) << pulled;
    finger.Up();
    for (int i = 0; i < 60; ++i) app.Step();
    EXPECT_NEAR(view.Content()->AnchoredPosition().y, -300, 0.1f);
    // The next round builds its view at the same place, so this one is switched off to keep it
    // from taking the touches.
    view.Object().Parent()->SetActive(false);
  }
}

TEST_F(ScrollTest, TheWheelTurnsTheListUnderTheMouse) {
  auto& view = AddView<ScrollView>({100, 400}, {100, 1000});
  view.SetNormalizedPosition({0, 1});
  const auto turn = [&](Vec2 mouse, float turns) {
    app.Devices().MoveMouse(mouse, {});
    app.Devices().Find("<Mouse>/scroll")->Send(Vec2{0, turns});
    for (int i = 0; i < 2; ++i) app.Step();
    return view.Content()->AnchoredPosition().y;
  };
  // A whole turn moves the content by 120 units, -300 + 120 = -180, and half a turn back by 60.
  // Five turns back would lead to -840 and are held at -300.
  EXPECT_EQ(turn({960, 540}, -1), -180);
  EXPECT_EQ(turn({200, 540}, -1), -180) << "a wheel beside the list doesn't scroll it";
  EXPECT_EQ(turn({960, 540}, 0.5f), -240);
  EXPECT_EQ(turn({960, 540}, 5), -300) << "scrolling stops at the start of the list";
}

TEST_F(ScrollTest, AFlungListRunsOnAndStops) {
  auto& view = AddView<ScrollView>({100, 400}, {100, 10000});
  ScriptedTouch& finger = app.Touch(0);
  finger.Down(960, 540);
  app.Step();
  // A step after each move lets the view see a finger in motion; the speed it gathers here is what
  // carries the list on after the finger is lifted.
  for (int i = 1; i <= 5; ++i) {
    finger.Move(960, 540 + 20.0f * static_cast<float>(i));
    app.Step();
  }
  EXPECT_EQ(view.Content()->AnchoredPosition().y, 100);
  finger.Up();
  app.Step();
  EXPECT_GT(view.Content()->AnchoredPosition().y, 105);
  for (int i = 0; i < 500; ++i) app.Step();
  EXPECT_EQ(view.Velocity(), Vec2());
  const float rest = view.Content()->AnchoredPosition().y;
  EXPECT_GT(rest, 200);
  // The list ends at (10000 - 400) / 2 = 4800. Resting below that shows that the fling slowed down
  // by itself and wasn't stopped by the end.
  EXPECT_LT(rest, 4800);
}

// A list's data that also checks how the view treats its cells: SetCell must get a cell that holds
// no row, and ClearCell one that does. Refilling a cell without clearing it, or clearing it twice,
// fails the test.
struct Rows : IRecyclingSource {
  int Count() override { return count; }
  void SetCell(SceneObject& cell, int i) override {
    EXPECT_TRUE(shown.emplace(&cell, i).second) << "a cell must be cleared before it is filled again";
    ++filled;
  }
  void ClearCell(SceneObject& cell) override { EXPECT_EQ(shown.erase(&cell), 1u); }
  // The visible rows, sorted.
  std::set<int> Shown() const {
    std::set<int> rows;
    for (const auto& [cell, row] : shown) rows.insert(row);
    return rows;
  }
  int count = 500;
  int filled = 0;
  std::map<SceneObject*, int> shown;
};

// The rows from first up to, but not including, end, in the form that Shown returns.
std::set<int> Range(int first, int end) {
  std::set<int> rows;
  for (; first < end; ++first) rows.insert(first);
  return rows;
}

TEST_F(ScrollTest, LongListsHaveCellsForVisibleRowsOnly) {
  Rows rows;
  auto& view = AddView<RecyclingScrollView>({200, 400}, {200, 100});
  SceneObject& cell = CreateObject<RectTransform>("Cell", &view.Object());
  RectTransform::Of(cell)->SetSizeDelta({200, 50});
  cell.SetActive(false);
  view.SetCellTemplate(&cell);
  view.Reload(&rows);
  EXPECT_EQ(view.Content()->Size().y, 25000);
  EXPECT_LE(view.CellCount(), 10u);
  // Eight rows of 50 units fill the view's 400, and a ninth is kept for a position between two
  // rows.
  EXPECT_EQ(rows.Shown(), Range(0, 9));

  view.SetNormalizedPosition(Axis::Y, 0);
  EXPECT_EQ(rows.Shown(), Range(491, 500));
  // The view's lower edge is at 540 - 200 = 340, so the last row, 499, has its middle at 365 and
  // each row before it is 50 higher.
  for (const auto& [object, row] : rows.shown)
    EXPECT_NEAR(object->GetTransform().Position().y, 540 - 200 + 25 + 50.0f * static_cast<float>(499 - row), 0.01f);

  // Scrolling by a row fills a single cell.
  view.SetNormalizedPosition(Axis::Y, 1);
  rows.filled = 0;
  // The content can scroll by 25000 - 400 = 24600 units, so this is a move by one row of 50: row 0
  // goes and row 9 comes.
  view.SetNormalizedPosition(Axis::Y, 1 - 50.0f / 24600);
  EXPECT_EQ(rows.filled, 1);
  EXPECT_EQ(rows.Shown(), Range(1, 10));

  rows.count = 501;
  // The source's count is changed before the view is told. The view asks for it again, so the
  // single Removed call below is enough to get from 501 rows to 3.
  view.Added(0);
  EXPECT_EQ(rows.Shown(), Range(1, 10));
  rows.count = 3;
  view.Removed(0);
  EXPECT_EQ(rows.Shown(), Range(0, 3));
  view.Reload(nullptr);
  // Taking the source away hands every shown cell back through ClearCell.
  EXPECT_TRUE(rows.shown.empty());
}

TEST_F(ScrollTest, ShownCellsFollowTheWidthOfTheirTemplate) {
  Rows rows;
  auto& view = AddView<RecyclingScrollView>({200, 400}, {200, 100});
  SceneObject& cell = CreateObject<RectTransform>("Cell", view.Content() ? &view.Content()->Object() : nullptr);
  RectTransform::Of(cell)->SetSizeDelta({200, 50});
  cell.SetActive(false);
  view.SetCellTemplate(&cell);
  view.Reload(&rows);
  // The cells were made with the old width of 200, so they have to take over the template's new
  // one on the next step, without another Reload.
  RectTransform::Of(cell)->SetSizeDelta({120, 50});
  RectTransform::Of(view.Object())->SetSizeDelta({120, 400});
  app.Step();
  for (const auto& [object, row] : rows.shown) EXPECT_EQ(RectTransform::Of(*object)->Size().x, 120) << row;
}

TEST_F(ScrollTest, GridsRecycleWholeLinesAlsoSideways) {
  Rows rows;
  rows.count = 100;
  auto& view = AddView<RecyclingScrollView>({200, 90}, {100, 90});
  SceneObject& cell = CreateObject<RectTransform>("Cell", &view.Object());
  RectTransform::Of(cell)->SetSizeDelta({40, 40});
  view.SetScrolls(Axis::X, true);
  view.SetScrolls(Axis::Y, false);
  view.SetCellTemplate(&cell);
  view.SetCellsPerLine(2);
  view.SetSpacing({10, 10});
  view.Reload(&rows);
  // 100 cells in lines of 2 make 50 lines, which take 50 * 40 + 49 * 10 = 2490 units. The view
  // shows 200 of them and leaves 2290 to scroll.
  EXPECT_EQ(view.Content()->Size().x, 2490);
  EXPECT_EQ(rows.Shown(), Range(0, 10));
  view.SetNormalizedPosition(Axis::X, 110.0f / 2290);
  EXPECT_EQ(rows.Shown(), Range(4, 14));
  for (const auto& [object, row] : rows.shown) {
    const Vec2 expected = {20 + 50.0f * static_cast<float>(row / 2), -20 - 50.0f * static_cast<float>(row % 2)};
    EXPECT_EQ(RectTransform::Of(*object)->AnchoredPosition(), expected) << row;
  }
}

}  // namespace
}  // namespace engine
