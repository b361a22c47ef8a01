/*
 * Steps 100, 1,000 and 10,000 clones of one script, one Update of each tree per iteration. The
 * trees share a context, whose clock the loop moves by hand, but each has its own blackboard and
 * so its own count. As items are tree updates, an even rate of items from size to size means that
 * a tree costs the same however many there are.
 */
#include <memory>
#include <vector>

#include <benchmark/benchmark.h>

#include "core/scripting/BehaviorTree.h"
#include "core/scripting/Composites.h"
#include "core/scripting/Decorators.h"
#include "core/scripting/GeneralNodes.h"
#include "engine/testing/Allocations.h"

// A frame of running scripts: the time of each must not grow with their number, and nothing may be allocated.
namespace core {

namespace {

class Context final : public IBehaviorTreeContext {
 public:
  // Moved only by the benchmark, 1/30 s a frame, so what the trees do doesn't depend on the speed
  // of the machine.
  float time = 0;

  float GetTickRate() const override { return 30; }
  float GetTimeSinceStartup() const override { return time; }
  engine::Random& GetRandomizer() override { return _random; }
  void InitializeDependencies(AbstractNode&) override {}

 protected:
  void* FindInstance(const std::type_info&) const override { return nullptr; }

 private:
  engine::Random _random{1};
};

// The script's nodes and the blackboards must use this same id; it's how a cloned node reaches the
// counter of its own tree.
const UniqueId kCounter = UniqueId::New();

// For ever: count up, and start over with every tenth.
std::unique_ptr<AbstractNode> MakeScript() {
  const auto constant = [](int32_t value) { return std::make_shared<IntegerProperty>(value); };
  auto count = std::make_unique<Sequencer>();
  count->AddChild(SetBlackboardValueNode::Make(
      {.PropertyId = kCounter, .Property = constant(1), .Operation = SetBlackboardValueNodeData::OperationType::Add}));
  count->AddChild(CheckBlackboardValueNode::Make(
      {.PropertyId = kCounter, .Property = constant(10), .CompareResult = CompareResult::Greater}));
  count->AddChild(SetBlackboardValueNode::Make({.PropertyId = kCounter, .Property = constant(0)}));
  auto both = std::make_unique<Parallel>();
  both->AddChild(std::move(count));
  both->AddChild(WaitNode::Make({.Property = std::make_shared<FloatProperty>(0.1f)}));
  auto root = std::make_unique<AlwaysRunning>(true, true);
  root->AddChild(std::move(both));
  return root;
}

void RunningTrees(benchmark::State& state) {
  const std::unique_ptr<AbstractNode> script = MakeScript();
  // Declared before the trees and so destroyed after them, as they are initialized with a
  // reference to it.
  Context context;
  std::vector<std::unique_ptr<BehaviorTree>> trees;
  for (int64_t i = 0; i < state.range(0); ++i) {
    auto blackboard = std::make_shared<Blackboard>();
    blackboard->Add(kCounter, std::make_shared<IntegerProperty>());
    trees.push_back(std::make_unique<BehaviorTree>(script->Clone(), "script"));
    trees.back()->InitializeFrom(context, std::move(blackboard));
    // A first update before the count begins, so that what a tree allocates on starting isn't put
    // down to its frames.
    trees.back()->Update();
  }
  const size_t before = engine::AllocationCount();
  for (auto _ : state) {
    context.time += 1 / 30.0f;
    for (const auto& tree : trees) tree->Update();
  }
  // The total of all iterations, not a mean: a single allocation in any frame shows as 1.
  state.counters["allocations"] = static_cast<double>(engine::AllocationCount() - before);
  state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(RunningTrees)->Arg(100)->Arg(1000)->Arg(10'000);

}  // namespace

}  // namespace core
