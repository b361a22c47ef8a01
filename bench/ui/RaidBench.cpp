#include <benchmark/benchmark.h>

#include "ItemScreens.h"
#include "battle/rules/damage/DamageMessages.h"
#include "engine/testing/Allocations.h"
#include "engine/ui/CanvasTree.h"
#include "engine/ui/Widgets.h"
#include "ui/hud/HitRegistration.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/views/containers/ListItemsContainerController.h"
#include "ui/items/views/item/ItemViewDataAdapter.h"

namespace ui {

namespace {

// --- Loot

// The list of a container with so many things.
class Loot {
 public:
  explicit Loot(int things) : _screens(things) {
    InjectScreen(*_screens.services, _screens.uiManager.Object());
    _list.InitializeFrom(_screens.account.Loadout);
  }
  ~Loot() { _list.Clear(); }

  void Open() {
    _list.InitializeFrom(*_screens.warehouse->Container(), _selection, nullptr, {});
    Frame();
  }
  void Close() { _list.Clear(); }
  void Frame() {
    _screens.events.Update();
    _screens.app.Step();
    for (engine::CanvasTree* tree : engine::CanvasTree::All()) tree->Draw();
  }
  void Scroll(float position) const {
    _list.Object().FindBelow<engine::ScrollView>()->SetNormalizedPosition({0, position});
  }
  size_t RowCount() const { return _list.Object().FindAllBelow<ItemViewDataAdapter>(engine::Search::Active).size(); }

 private:
  ItemScreens _screens;
  ItemSelectionController _selection;
  ListItemsContainerController& _list = _screens.Make<ListItemsContainerController>("UI/Items/ItemsList");
};

// With 200 things it may take 11 times as long as with 20.
void OpenContainer(benchmark::State& state) {
  Loot loot(static_cast<int>(state.range(0)));
  for (auto _ : state) {
    loot.Open();
    loot.Close();
  }
}
BENCHMARK(OpenContainer)->Arg(20)->Arg(200)->Unit(benchmark::kMicrosecond);

// A frame in which the player scrolls. With 200 things it may take 1.2 times as long as with 20.
void ScrollThroughContainer(benchmark::State& state) {
  Loot loot(static_cast<int>(state.range(0)));
  loot.Open();
  float position = 0;
  for (auto _ : state) {
    position = position < 0.5f ? position + 0.4f : 0.1f;
    loot.Scroll(position);
    loot.Frame();
  }
  state.counters["rows"] = static_cast<double>(loot.RowCount());
}
BENCHMARK(ScrollThroughContainer)->Arg(20)->Arg(200)->Unit(benchmark::kMicrosecond);

// --- Hits

// Registers this number of hits in one frame. 60 hits may take 11 times as long as 6, and after two seconds nothing of
// them is left.
void HitsOfAFrame(benchmark::State& state) {
  ItemScreens screens(0);
  auto& hits = screens.Make<HitRegistrationController>("UI/Hud/HitMark");
  const auto hit = [&] {
    for (int64_t i = 0; i < state.range(0); ++i)
      hits.AddRegisteredHit({.Target = {static_cast<uint32_t>(i % 7 + 1), 1}, .Damage = 10});
  };
  const auto wait = [&] {
    for (int i = 0; i < 20; ++i) screens.app.Step(0.1);
  };
  hit();
  wait();
  const int64_t before = engine::LiveAllocationCount();
  for (auto _ : state) {
    hit();
    screens.app.Step(0.02);
  }
  wait();
  state.counters["left"] = static_cast<double>(engine::LiveAllocationCount() - before);
}
BENCHMARK(HitsOfAFrame)->Arg(6)->Arg(60)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace ui
