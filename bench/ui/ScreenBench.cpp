/*
 * Measures frames and refreshes of screens in a headless app, with templates written here as JSON
 * or taken from the program. Each benchmark builds its own Screens, whose members set up types,
 * config variables, sound and managers, then creates views with Show and mostly advances them with
 * Frame. List rows go from Fill through RowMapper into RowViewData, which RowView binds to its
 * button, switcher and icon. Some benchmarks also report allocations, layout queries or existing
 * rows, as differences or counts taken around the measured loop.
 */
#include <algorithm>
#include <array>
#include <ctime>
#include <limits>

#include <benchmark/benchmark.h>

#include "battle/stage/sound/ServerSoundSystem.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "engine/scene/Template.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/Allocations.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasTree.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Register.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "metatest/TestAccountContext.h"
#include "ui/Register.h"
#include "ui/controllers/Bindings.h"
#include "ui/controllers/tabs/TabBarController.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/framework/lists/GenericListView.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/guidance/QuestGuidelineProcessors.h"
#include "ui/screens/UiElements.h"
#include "ui/screens/UiManager.h"
#include "ui/social/LeaderboardView.h"

namespace ui {

// --- A list of rows with a button, a switcher and an icon

struct RowViewData {
  Property<Unit> Select;
  Property<bool> Done;
  Property<SpriteData> Icon;
};

// Connects the data of one row to the controls of its template. Each binding made in Initialize
// has its Clear in Cleanup, so a new binding needs a line in both, and a field in Describe if the
// template has to fill it.
class RowView final : public BoundView<RowViewData> {
 public:
  ENGINE_TYPE(RowView)

 private:
  void Initialize(RowViewData& data) override {
    _select.Bind(data.Select);
    _done.Bind(data.Done);
    _icon.Bind(data.Icon);
  }
  void Cleanup(RowViewData&) override {
    _select.Clear();
    _done.Clear();
    _icon.Clear();
  }

  ButtonBinding _select;
  SwitcherBinding<bool> _done;
  SpriteBinding _icon;
};

void RowView::Describe(engine::TypeBuilder<RowView>& t) {
  t.Base<BaseView>();
  // These strings are the keys under "RowView" in the "Row" template, so a key has to be renamed
  // in both places.
  t.Field("_select", &RowView::_select);
  t.Field("_done", &RowView::_done);
  t.Field("_icon", &RowView::_icon);
}

// Offers the same list in two ways of creation. A benchmark binds one of the two, because both put
// their rows under the same root.
struct RowListView final : BaseView {
  ENGINE_TYPE(RowListView)
  GenericListView AtOnce;
  GenericListView Gradual;
};

void RowListView::Describe(engine::TypeBuilder<RowListView>& t) {
  t.Base<BaseView>();
  t.Field("AtOnce", &RowListView::AtOnce);
  t.Field("Gradual", &RowListView::Gradual);
}

// Counts how often the layout asks for its size.
struct SizeProbe final : engine::Component, engine::ILayoutElement {
  ENGINE_TYPE(SizeProbe)
  engine::LayoutSizes Sizes(engine::Axis) const override {
    // The axis doesn't matter: asking one probe for both axes adds two.
    ++count;
    return {};
  }
  // Shared by all probes and kept from one benchmark to the next, so a reader has to take a
  // difference, as QuietFrame does.
  static inline int64_t count = 0;
};

void SizeProbe::Describe(engine::TypeBuilder<SizeProbe>& t) {
  t.Base<engine::Component>().Implements<engine::ILayoutElement>();
}

namespace {

// Stands in for the account's notifications where AlertNotificationManager needs a manager. It has
// none to give, which callers see as null, and marking them as read does nothing.
struct NoNotifications final : meta::IClientNotificationManager {
  const meta::AccountNotifications* GetNotifications() const override { return nullptr; }
  void MarkNotificationsAsRead(std::span<const core::UniqueId>) override {}
};

// The setup that has to exist before a template is loaded: registered types, config variables with
// values, and a sound system. Its lifetime encloses that of the screens.
struct Program {
  Program() {
    engine::RegisterUiTypes(engine::TypeRegistry::Shared());
    RegisterTypes(engine::TypeRegistry::Shared());
    // The templates below name these three in "type", so they have to be in the registry before
    // "Row" or "Rows" is instantiated.
    engine::TypeRegistry::Shared().Add<RowView, RowListView, SizeProbe>();
    RegisterConfigVars(configVars);
    // Comes after the registration, so that the variables registered above get their defaults.
    configVars.ResetAllToDefault();
    battle::SoundSystem::Initialize(std::make_unique<battle::ServerSoundSystem>());
  }
  ~Program() { battle::SoundSystem::Shutdown(); }
  core::ConfigVarManager configVars;
};

// The program's screens, and the marks of quests on them.
struct Screens {
  // The members below are complete when this body runs, so it can add files to the app. They are
  // needed only when a benchmark asks for them by name.
  Screens() {
    // Refs such as "row/icon" reach into UI/IconButton through the id "row" given here, so they
    // depend on the ids inside that template. The probe sits on the row itself, where the layout
    // of the list asks for sizes.
    app.Assets().AddFile("Row", R"({"format": 1, "objects": [{"template": "UI/IconButton", "id": "row", "components": [
        {"type": "SizeProbe"},
        {"type": "RowView", "_select": {"_buttonController": {"ref": "row/button/controller"}}, "_done": {"_switcher": {"ref": "switcher"}},
         "_icon": {"_imageController": {"ref": "row/icon"}}},
        {"type": "Switcher", "id": "switcher", "_normal": {"ref": "done"}, "_alternative": {"ref": "open"}}],
        "children": [{"name": "Done", "id": "done", "rect": {}}, {"name": "Open", "id": "open", "rect": {}}]}]})");
    // Both lists take the template "Row" and the root "rows" and differ only in _gradualCreation,
    // so comparing them measures that setting alone.
    app.Assets().AddFile("Rows",
                         R"({"format": 1, "objects": [{"name": "Rows", "rect": {"size": [400, 900]}, "components": [
        {"type": "RowListView",
         "AtOnce": {"_list": {"_pool": {"_template": {"asset": "Row"}}, "_listItemsRoot": {"ref": "rows"}}},
         "Gradual": {"_list": {"_pool": {"_template": {"asset": "Row"}}, "_listItemsRoot": {"ref": "rows"}}, "_gradualCreation": true}}],
        "children": [{"name": "Content", "id": "rows", "rect": {"anchorMin": [0.5, 1], "anchorMax": [0.5, 1], "pivot": [0.5, 1]},
                      "components": [{"type": "ColumnGroup"}, {"type": "ContentFitter", "vertical": "Preferred"}]}]}]})");
  }

  template <class T>
  T& Show(std::string_view address) {
    // The result of FindBelow is dereferenced at once, so the template must contain a T. The new
    // object hangs below the base canvas, and the reference is valid until that object is
    // destroyed.
    return *engine::Instantiate(app.LoadTemplate(address), &uiManager.BaseCanvas().Object())->FindBelow<T>();
  }
  // Elements that quests can mark, with the ids from 1 on. They point at three of them.
  void ShowElements(int count) {
    // The template is inactive so that the loop below can set the id of an element before it
    // becomes active.
    app.Assets().AddFile("Element", R"({"format": 1, "objects": [{"template": "UI/IconButton", "active": false,
                                        "components": [{"type": "UiElementComponent", "id": "element"}]}]})");
    for (int id = 1; id <= count; ++id) {
      elements.push_back(&Show<UiElementComponent>("Element"));
      elements.back()->SetUiElementId(id);
      elements.back()->Object().SetActive(true);
    }
    // The first, middle and last element: 1, 10 and 20 of 20, or 1, 100 and 200 of 200. With fewer
    // than four elements the three ids would no longer be different and in range.
    for (const int id : {1, count / 2, count})
      alerts.ActivateAlert(std::make_shared<meta::QuestUiElementGuidelineNotificationData>(
          meta::QuestGuidelineInfo{.ObjectiveIndex = id}, meta::QuestUiElementGuidelineData(),
          meta::UiElementTarget{id}));
    Frame();
  }
  // One whole frame in a fixed order: the app steps, events are updated, guidelines tick, and
  // drawing comes last so that it covers what the steps before it changed.
  void Frame() {
    app.Step();
    events.Update();
    guidelines.Tick();
    for (engine::CanvasTree* tree : engine::CanvasTree::All()) tree->Draw();
  }

  // The order of these members matters, as they are constructed from top to bottom and destroyed
  // in reverse. The program has to come first, because the initializer of uiManager already
  // instantiates a template, and guidelines comes after everything it refers to.
  Program program;
  core::EventManager events;
  engine::HeadlessApp app;
  UiManager& uiManager = *engine::Instantiate(app.LoadTemplate("UI/UIBaseSystems"))->FindBelow<UiManager>();
  UiElementsManager uiElements{events, uiManager};
  NoNotifications notifications;
  meta::AlertNotificationManager alerts{events, notifications};
  meta::TestAccount account;
  std::shared_ptr<meta::AccountContext> accountContext = account.MakeContext();
  std::shared_ptr<items::ItemsOperationContext> context =
      meta::ItemsOperationContextFactory::Create(*accountContext, meta::TestDesignData::Get());
  QuestGuidelineProcessorFactory processors{events, alerts};
  QuestGuidelineManager guidelines{events, uiElements, *context, alerts, processors};
  // Pointers to components that the scene owns. The element with id n is at index n - 1.
  std::vector<UiElementComponent*> elements;
};

using Rows = ListViewData<int32_t, int, RowViewData>;

// Turns a row number into what the row shows. It subscribes to nothing, so Clear has nothing to
// undo.
class RowMapper final : public IController<int, RowViewData> {
 public:
  void InitializeFrom(const int& row, RowViewData& view) override {
    // Rows 0, 2, 4 and so on are done, so half of the 200 rows show each side of the switcher.
    view.Done.OnNext(row % 2 == 0);
    view.Icon.OnNext({"UI/Widgets", "Circle"});
  }
  void Clear(RowViewData&) override {}
};

void Fill(Rows& rows) {
  rows.AddController(std::make_shared<RowMapper>());
  for (int i = 0; i < 200; ++i) rows.Add(i);
}

// The longest frame while a list of 200 rows appears. Filled gradually it may take a tenth of filling it at once. Each
// frame counts with the fastest of five lists: the system interrupts some frames, whatever they do.
void LongestFrameOfAList(benchmark::State& state, GenericListView RowListView::*list) {
  // The member pointer passed in selects the list, so both variants run exactly the same code.
  Screens screens;
  // Loaded ahead of the clock, so that the first measured frame doesn't include this call.
  screens.app.LoadTemplate("Row");
  for (auto _ : state) {
    std::array<double, 60> frames;
    // Starts at the largest double, so that the first measured time replaces it.
    frames.fill(std::numeric_limits<double>::max());
    for (int i = 0; i < 5; ++i) {
      Rows rows;
      Fill(rows);
      auto& view = screens.Show<RowListView>("Rows");
      for (double& fastest : frames) {
        const std::clock_t start = std::clock();  // of the processor, whatever else it does meanwhile
        // Binding happens within the time of the first frame, since that is where a list that is
        // filled at once does its work. The other 59 frames show what is left for later.
        if (&fastest == &frames.front()) (view.*list).Bind(rows.Map().AsIndexed());
        screens.Frame();
        // Keeps the minimum for this position over the five lists, in seconds, as SetIterationTime
        // expects. If frame 0 takes 9, 8, 12, 8 and 10 ms, it counts as 8.
        fastest = std::min(fastest, static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
      }
      (view.*list).Clear();
      // Removes the view at once, so that the next of the five lists doesn't share the screen with
      // it. The list was cleared before, while its rows still existed.
      engine::DestroyNow(&view.Object());
    }
    // The slowest of the 60 minima: with 8 ms for frame 0 and at most 3 ms for the others, the
    // iteration reports 8 ms.
    state.SetIterationTime(std::ranges::max(frames));
  }
}
// Manual time makes the value from SetIterationTime the result, so building and destroying the
// lists isn't counted.
BENCHMARK_CAPTURE(LongestFrameOfAList, atOnce, &RowListView::AtOnce)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(LongestFrameOfAList, gradual, &RowListView::Gradual)->UseManualTime()->Unit(benchmark::kMicrosecond);

// An element disappears or comes back, and the screen shows its guidelines anew. For 200 elements it may take five
// times as long as for 50.
void RefreshGuidelines(benchmark::State& state) {
  Screens screens;
  screens.ShowElements(static_cast<int>(state.range(0)));
  // The last element has the id that the third alert points at, so switching it changes a
  // guideline and not just an unmarked element.
  engine::SceneObject& last = screens.elements.back()->Object();
  for (auto _ : state) {
    // Only the refresh is timed. The element starts active, so the first iteration hides it, the
    // second shows it again, and so on.
    state.PauseTiming();
    last.SetActive(!last.IsActiveSelf());
    state.ResumeTiming();
    screens.guidelines.UpdateUiElementsGuidelines(screens.uiManager, false);
  }
}
BENCHMARK(RefreshGuidelines)->Arg(50)->Arg(200)->Unit(benchmark::kMicrosecond);

// The rules of all tabs are asked again. For 40 it may take two and a half times as long as for 20.
void RefreshTabs(benchmark::State& state) {
  Screens screens;
  screens.app.Assets().AddFile("Page", R"({"format": 1, "objects": [{"name": "Page", "rect": {}, "components": [
      {"type": "BaseView", "id": "view"}, {"type": "EmptyController", "_view": {"ref": "view"}}]}]})");
  auto& bar = screens.Show<TabBarController>("UI/TabBar");
  bar.InitializeFrom(false);
  for (int i = 0; i < state.range(0); ++i) bar.AddTab(screens.Show<AbstractController>("Page"), 100 + i);
  bool isMarked = false;
  // The first rule rejects ids divisible by 3: of the tabs 100 to 119 it accepts 14, and of 100 to
  // 139 it accepts 27. The second returns a flag that all tabs share, and the third asks the
  // guidelines, for which no alert was activated here.
  bar.SetCheckers(
      {}, [](int32_t id, bool) { return id % 3 > 0; }, [&](const auto&) { return isMarked; },
      [&](int32_t id) { return screens.guidelines.HasUiElementsGuidelines(id); });
  for (auto _ : state) {
    // Flips the flag, so that each refresh finds another answer than the one before and has
    // something to change.
    isMarked = !isMarked;
    bar.RefreshTabs();
  }
}
BENCHMARK(RefreshTabs)->Arg(20)->Arg(40)->Unit(benchmark::kMicrosecond);

// A screen with tabs, 200 rows and marks, on which nothing changes: no frame may take memory or work out a layout.
void QuietFrame(benchmark::State& state) {
  Screens screens;
  screens.ShowElements(20);
  Rows rows;
  Fill(rows);
  auto& view = screens.Show<RowListView>("Rows");
  view.AtOnce.Bind(rows.Map().AsIndexed());
  auto& bar = screens.Show<TabBarController>("UI/TabBar");
  bar.InitializeFrom(false);
  const auto frame = [&] {
    screens.Frame();
    screens.guidelines.UpdateUiElementsGuidelines(view, false);
  };
  // Gives creation, layout and first drawing time to finish, so that the loop below sees only a
  // settled screen.
  for (int i = 0; i < 100; ++i) frame();
  // Without this check, probes that are never asked would report zero layouts and look like a good
  // result.
  if (SizeProbe::count == 0) state.SkipWithError("the layout of the rows isn't counted");
  const size_t allocations = engine::AllocationCount();
  const int64_t layouts = SizeProbe::count;
  for (auto _ : state) frame();
  // kAvgIterations divides by the number of iterations: 500 allocations in 1000 frames show as
  // 0.5.
  state.counters["allocations"] = benchmark::Counter(static_cast<double>(engine::AllocationCount() - allocations),
                                                     benchmark::Counter::kAvgIterations);
  state.counters["layouts"] =
      benchmark::Counter(static_cast<double>(SizeProbe::count - layouts), benchmark::Counter::kAvgIterations);
  // The rows are destroyed before the screens, being declared after them, so the list has to let
  // go of them here.
  view.AtOnce.Clear();
}
BENCHMARK(QuietFrame)->Unit(benchmark::kMicrosecond);

// A frame of an open ranking. With 100 rows it may take 1.3 times as long as with 10: only those in view exist.
void OpenRanking(benchmark::State& state) {
  Screens screens;
  LeaderboardViewData ranking;
  for (int64_t i = 0; i < state.range(0); ++i) ranking.Entries.Add(items::LeaderboardTopProjection{.Value = i});
  auto& view = screens.Show<LeaderboardView>("UI/Screens/LeaderboardView");
  view.SetVisible(true);
  view.Bind(ranking);
  for (int i = 0; i < 100; ++i) screens.Frame();
  const size_t allocations = engine::AllocationCount();
  for (auto _ : state) screens.Frame();
  state.counters["allocations"] = benchmark::Counter(static_cast<double>(engine::AllocationCount() - allocations),
                                                     benchmark::Counter::kAvgIterations);
  // Counts the entry views that exist, not the entries of the ranking, and so shows whether rows
  // out of view were created.
  state.counters["rows"] = static_cast<double>(view.Object().FindAllBelow<LeaderboardEntryView>().size());
  // Ends the binding while the ranking still exists, as it is destroyed before the screens.
  view.Clear();
}
BENCHMARK(OpenRanking)->Arg(10)->Arg(100)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace ui
