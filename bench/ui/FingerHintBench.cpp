/*
 * Builds a quest by hand whose only objective carries a finger hint, gives it to the hint manager,
 * and counts time and allocations of whole frames. The views that hints can point at are made
 * first, then the quest, then the manager. The measurement starts only after the finger has
 * appeared and the screens have settled.
 */
#include <benchmark/benchmark.h>

#include "ItemScreens.h"
#include "battle/client/loading/SceneManager.h"
#include "engine/testing/Allocations.h"
#include "engine/ui/CanvasTree.h"
#include "meta/quests/Quest.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "ui/fingers/FingerHintManager.h"

namespace ui {

// A frame in which a finger is shown and nothing changes, with so many items in view that hints can point at. It may
// take no heap memory.
static void FrameWithFingerHint(benchmark::State& state) {
  // No things are needed in the container; the item views come straight from the template.
  ItemScreens screens(0);
  for (int64_t i = 0; i < state.range(0); ++i) screens.Make<FingerHintAnchorComponent>("UI/Items/ItemView");

  auto hint = std::make_shared<meta::FingerHintConfiguration>();
  hint->Appearance = 2;
  // The hint has two anchors with the same id, which differ in their order, 0 and 1. The smaller
  // argument, 2, makes just as many views.
  for (int32_t i = 0; i < 2; ++i) {
    auto anchor = std::make_shared<meta::FingerHintIdAnchor>();
    anchor->AnchorId = 1;
    anchor->AnchorOrder = i;
    hint->Anchors.push_back(std::move(anchor));
  }
  auto objectiveData = std::make_shared<meta::QuestObjective::ReadonlyData>();
  // The hints are set while the data can still be changed; afterwards the objective takes over the
  // pointer.
  objectiveData->FingerHints = {hint};
  const auto objective = std::make_shared<meta::UiWindowInteractObjective>();
  objective->Data = std::move(objectiveData);
  auto data = std::make_shared<meta::QuestData>();
  // This stage has no parent, so its index is -1.
  data->Stages.emplace_back().ParentStageIndex = -1;
  std::vector<std::unique_ptr<meta::AbstractQuestStage>> stages;
  stages.push_back(std::make_unique<meta::QuestStage>(core::UniqueId::Empty, core::UniqueId::Empty, 0, data->Stages[0],
                                                      meta::QuestModifiers(),
                                                      std::vector<std::shared_ptr<meta::QuestObjective>>{objective}));
  battle::SceneManager scenes;
  FingerHintManager manager(screens.uiManager, scenes, screens.events, screens.account.Items);
  manager.InitializeFrom({std::make_shared<meta::Quest>(core::UniqueId::Empty, data, std::move(stages))},
                         screens.account.ItemsProvider);

  // The manager ticks before the step, so what it changes is laid out and drawn in the same frame.
  // Drawing is done by hand for each canvas tree and belongs to the cost.
  const auto frame = [&] {
    manager.Tick();
    screens.app.Step();
    for (engine::CanvasTree* tree : engine::CanvasTree::All()) tree->Draw();
  };
  for (int i = 0; i < 100; ++i) frame();
  // Without a finger the frames would be cheaper and the result would mean nothing, so the run
  // ends with an error.
  if (!screens.uiManager.Object().FindBelow<FingerHintCanvasController>()->HasActiveFingerHint())
    return state.SkipWithError("there is no finger");
  // The count is read after the warm-up and the search above, so neither is charged to the frames;
  // the counter divides the rest by the iterations.
  const size_t before = engine::AllocationCount();
  for (auto _ : state) frame();
  state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(engine::AllocationCount() - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(FrameWithFingerHint)->Arg(2)->Arg(200)->Unit(benchmark::kMicrosecond);

}  // namespace ui
