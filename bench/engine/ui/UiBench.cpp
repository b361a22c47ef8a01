/*
 * Measures the upkeep of a user interface: redrawing labels, scrolling a recycling list and
 * finding what lies under the pointer. Rows builds a canvas of labelled rows, and three benchmarks
 * draw it with one, all or none of the labels changed. Numbers feeds the recycling list, and
 * PlaceOf lays out the grid that HitTest and its plain counterpart share. A drawn frame is a step
 * of the app followed by the drawing of the canvas trees, in this order, so that the drawing shows
 * what the step has settled.
 */
#include <benchmark/benchmark.h>

#include "engine/render/NullRenderer.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/Allocations.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasTree.h"
#include "engine/ui/Label.h"
#include "engine/ui/RecyclingScrollView.h"

namespace engine {

namespace {

// A canvas with a list of rows, which have a background and a label each.
class Rows {
 public:
  explicit Rows(int count) {
    SceneObject& canvas = CreateObject<RectTransform>("Canvas");
    canvas.AddComponent<Canvas>();
    SceneObject& list = CreateObject<RectTransform>("List", &canvas);
    list.AddComponent<ColumnGroup>();
    for (int i = 0; i < count; ++i) {
      SceneObject& row = CreateObject<RectTransform>("Row", &list);
      row.AddComponent<Image>();
      row.AddComponent<LayoutElement>().SetPreferred(Axis::Y, 40);
      SceneObject& text = CreateObject<RectTransform>("Text", &row);
      RectTransform::Of(text)->SetSizeDelta({400, 40});
      // Labels are kept in the order of the rows, so labels[500] belongs to row 500.
      labels.push_back(&text.AddComponent<Label>());
      labels.back()->SetText(TextOf(i));
    }
    // Draws once here, so the first layout of all rows stays out of the benchmarks' loops.
    Frame();
  }

  static std::string TextOf(int i) { return "Item number " + std::to_string(i); }
  void Frame() {
    app.Step();
    for (CanvasTree* tree : CanvasTree::All()) tree->Draw();
  }

  HeadlessApp app;
  std::vector<Label*> labels;
};

void OneLabelChanged(benchmark::State& state) {
  Rows rows(1000);
  int i = 0;
  for (auto _ : state) {
    // Successive numbers differ even where 999 wraps to 0, so the label gets a new text in each
    // frame.
    rows.labels[500]->SetText(Rows::TextOf(++i % 1000));
    rows.Frame();
  }
}
BENCHMARK(OneLabelChanged)->Unit(benchmark::kMicrosecond);

void AllLabelsChanged(benchmark::State& state) {
  Rows rows(1000);
  int i = 0;
  for (auto _ : state) {
    // This extra step shifts the numbers by one a frame: label 0 gets 2, then 3. Without it 1,000
    // labels would use up exactly one cycle of 1,000 numbers, and each label would get its old
    // text again.
    ++i;
    for (Label* label : rows.labels) label->SetText(Rows::TextOf(++i % 1000));
    rows.Frame();
  }
}
BENCHMARK(AllLabelsChanged)->Unit(benchmark::kMicrosecond);

void NoLabelChanged(benchmark::State& state) {
  Rows rows(200);
  // One more frame before the count, so that work left over from building is not counted.
  rows.Frame();
  const size_t before = AllocationCount();
  for (auto _ : state) rows.Frame();
  state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(AllocationCount() - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(NoLabelChanged)->Unit(benchmark::kMicrosecond);

// --- Recycling lists of 100 and 10,000 rows, scrolled by a third of a row a frame.

struct Numbers final : IRecyclingSource {
  explicit Numbers(int c) : count(c) {}
  int Count() override { return count; }
  // The texts repeat after 100 rows, so the long list shows no more different texts than the short
  // one and the two differ in length alone.
  void SetCell(SceneObject& cell, int i) override { cell.Find<Label>()->SetText(Rows::TextOf(i % 100)); }
  void ClearCell(SceneObject&) override {}
  int count;
};

void ScrollingRecyclingList(benchmark::State& state) {
  HeadlessApp app;
  Numbers numbers(static_cast<int>(state.range(0)));
  SceneObject& canvas = CreateObject<RectTransform>("Canvas");
  canvas.AddComponent<Canvas>();
  SceneObject& object = CreateObject<RectTransform>("List", &canvas);
  RectTransform::Of(object)->SetSizeDelta({400, 800});
  SceneObject& cell = CreateObject<RectTransform>("Cell", &object);
  cell.AddComponent<Label>();
  // The template is to be copied, not shown itself.
  cell.SetActive(false);
  auto& list = object.AddComponent<RecyclingScrollView>();
  list.SetContent(RectTransform::Of(CreateObject<RectTransform>("Content", &object)));
  list.SetCellTemplate(&cell);
  list.Reload(&numbers);
  // The farthest scroll: the height of the content less the 800 of the view set above. It must not
  // be zero, as the loop divides by it.
  const float most = list.Content()->Size().y - 800;
  float at = 0, by = 33;
  for (auto _ : state) {
    at += by;
    // Turns around after passing an end, so the position lies outside the range for one frame and
    // the next step brings it back.
    if (at < 0 || at > most) by = -by;
    // The normalized position runs the other way: at = 0 gives 1 and at = most gives 0.
    list.SetNormalizedPosition(Axis::Y, 1 - at / most);
    app.Step();
    CanvasTree::All()[0]->Draw();
  }
}
BENCHMARK(ScrollingRecyclingList)->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);

// --- The pointer over 2,000 graphics, against as many rectangles in an array.

Vec2 PlaceOf(int i) {
  // Gives the centres of a grid 50 wide and 40 high: 51 is at (57, 40). The spacing of 38 by 27
  // exceeds the 30 by 20 of a rectangle, so none overlap. The division must stay one of integers,
  // as it picks the row.
  return {static_cast<float>(i % 50) * 38 + 19, static_cast<float>(i / 50) * 27 + 13};
}

void HitTest(benchmark::State& state) {
  HeadlessApp app;
  SceneObject& canvas = CreateObject<RectTransform>("Canvas");
  canvas.AddComponent<Canvas>();
  for (int i = 0; i < 2000; ++i) {
    SceneObject& object = CreateObject<RectTransform>("Image", &canvas);
    object.AddComponent<Image>();
    object.GetTransform().SetPosition({PlaceOf(i).x, PlaceOf(i).y, 0});
    RectTransform::Of(object)->SetSize({30, 20});
  }
  // Lets the app take in the new objects before the first question.
  app.Step();
  int i = 0;
  for (auto _ : state) benchmark::DoNotOptimize(HitAll(PlaceOf(++i % 2000)));
}
BENCHMARK(HitTest)->Unit(benchmark::kMicrosecond);

void RectanglesInAnArray(benchmark::State& state) {
  std::vector<Rect> rects;
  // Half the size is taken off the centre to get the corner, so the rectangles match the images of
  // HitTest.
  for (int i = 0; i < 2000; ++i) rects.push_back({PlaceOf(i).x - 15, PlaceOf(i).y - 10, 30, 20});
  int i = 0;
  for (auto _ : state) {
    const Vec2 point = PlaceOf(++i % 2000);
    std::vector<const Rect*> hit;
    // Goes from last to first, so later rectangles come first in the result. Testing before the
    // decrement keeps the unsigned index from wrapping at zero.
    for (size_t k = rects.size(); k-- > 0;)
      if (rects[k].Contains(point)) hit.push_back(&rects[k]);
    benchmark::DoNotOptimize(hit);
  }
}
BENCHMARK(RectanglesInAnArray)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace engine
