/*
 * Runs small behavior trees tick by tick and compares the results and the order of hook calls with
 * what is expected. The leaves are Probe nodes, which play back a scripted list of results and can
 * write each hook call to a shared string. Script drives a tree, and its Ticks returns one result
 * per tick. Other tests build a tree from design data, to reach the weights of a random selector,
 * or provoke errors and compare their messages.
 */
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "TestScript.h"
#include "core/scripting/Composites.h"
#include "core/scripting/Decorators.h"
#include "core/scripting/Register.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/base/Error.h"
#include "engine/serial/TypeNames.h"
#include "engine/types/TypeBuilder.h"

namespace core {

namespace {

struct ProbeData {
  std::vector<NodeState> Results;  // results of the ticks, in order; the last result repeats
  std::string Name;
  // Not owned: the string must outlive the node, as OnShutdown may still write to it. Null records
  // nothing.
  std::string* Log = nullptr;
  bool CanInitialize = true;
};

// A node that returns the given results, and records its calls.
class Probe final : public ScriptNode<Probe, ProbeData> {
 public:
  ENGINE_TYPE(Probe)

 protected:
  bool OnInitialize() override { return Data().CanInitialize; }
  void OnStart() override { Note("+"); }
  void OnStop() override { Note("-"); }
  void OnShutdown() override { Note("x"); }
  // Results must not be empty, since the index stops at size() - 1. With {R, S} the ticks give R,
  // S, S and so on.
  NodeState OnUpdate() override {
    Note(".");
    const std::vector<NodeState>& results = Data().Results;
    return results[std::min(_ticks++, results.size() - 1)];
  }

 private:
  void Note(const char* what) {
    if (Data().Log) *Data().Log += Data().Name + what + " ";
  }
  // Isn't reset when the node starts again, so one list can script several runs: {S, S, F} under
  // AlwaysRunning succeeds twice and fails in its third run.
  size_t _ticks = 0;
};
void Probe::Describe(engine::TypeBuilder<Probe>& t) {
  t.Base<AbstractNode>();
}

Node Leaf(std::vector<NodeState> results, std::string name = "", std::string* log = nullptr) {
  return Probe::Make({std::move(results), std::move(name), log});
}

// The registry lives only during this call, so the returned tree must not depend on it.
Node FromDesignData(std::string text) {
  engine::TypeRegistry types;
  RegisterScriptingTypes(types);
  return JsonAbstractionSerializer(TypeResolver(types), JsonAbstractionSerializer::Form::DesignData)
      .DeserializeObject<Node>(engine::WithTypeIds(std::move(text)));
}

// An empty result means that nothing was thrown. Exceptions of other types pass through and fail
// the test.
std::string ErrorOf(const std::function<void()>& f) {
  try {
    f();
  } catch (const engine::Error& error) {
    return error.what();
  }
  return "";
}

}  // namespace

TEST(BehaviorTree, CompositesAndDecoratorsAnswerAsTheirKindDemands) {
  struct Case {
    const char* name;
    Node root;
    std::vector<NodeState> expected;
  };
  // The tag argument carries the node type, because a lambda's template parameter can't be named
  // in a plain call. Settings are taken by value and moved on, so that a condition node can be
  // handed over.
  const auto make = []<class T>(std::type_identity<T>, auto... settings) -> Node {
    return std::make_unique<T>(std::move(settings)...);
  };
// The comma before the settings appears only if there are some, which lets NODE(Selector) compile.
#define NODE(T, ...) make(std::type_identity<T>() __VA_OPT__(, ) __VA_ARGS__)
  // Each case lists one result per tick. Repeat with 3 and a leaf that succeeds gives R, R, S, as
  // the third run is the last. RepeatTimeout with 0.6 s is ticked at 0, 0.5 and 1 s, so only the
  // third tick is past its time. The flags of Parallel are abort on success, then abort on
  // failure; without them a failed child neither ends the node early nor makes it fail.
  Case cases[] = {
      {"selector resumes the running child", With(NODE(Selector), Leaf({F}), Leaf({R, F}), Leaf({S})), {R, S}},
      {"selector without success", With(NODE(Selector), Leaf({F})), {F, F}},
      {"selector ends with an error", With(NODE(Selector), Leaf({E}), Leaf({S})), {E}},
      {"sequencer resumes the running child", With(NODE(Sequencer), Leaf({S}), Leaf({R, S}), Leaf({S})), {R, S}},
      {"sequencer ends with a failure", With(NODE(Sequencer), Leaf({F}), Leaf({R})), {F}},
      {"empty selector", NODE(Selector), {F}},
      {"empty sequencer", NODE(Sequencer), {S}},
      {"empty parallel", NODE(Parallel), {S}},
      {"parallel waits for all", With(NODE(Parallel), Leaf({F}), Leaf({R, R, S})), {R, R, S}},
      {"parallel aborts on failure", With(NODE(Parallel, false, true), Leaf({F}), Leaf({R})), {F}},
      {"parallel aborts on success", With(NODE(Parallel, true, false), Leaf({F}), Leaf({R, S}), Leaf({R})), {R, S}},
      {"parallel ends with an error", With(NODE(Parallel), Leaf({R, E}), Leaf({R})), {R, E}},
      {"always failed", With(NODE(AlwaysFailed), Leaf({R, S})), {R, F}},
      {"always succeed", With(NODE(AlwaysSucceed), Leaf({R, F})), {R, S}},
      {"inverse success", With(NODE(Inverse), Leaf({S})), {F}},
      {"inverse failure", With(NODE(Inverse), Leaf({F})), {S}},
      {"inverse error", With(NODE(Inverse), Leaf({E})), {E}},
      {"always running, restarting nothing", With(NODE(AlwaysRunning), Leaf({S})), {S}},
      {"always running after successes", With(NODE(AlwaysRunning, true, false), Leaf({S, S, F})), {R, R, F}},
      {"repeat", With(NODE(Repeat, 3), Leaf({S})), {R, R, S}},
      {"repeat ends with a failure", With(NODE(Repeat, 3), Leaf({S, F})), {R, F}},
      {"repeat nothing", With(NODE(Repeat, 0), Leaf({S})), {S}},
      {"timeout", With(NODE(Timeout, 1.0f), Leaf({R})), {R, R, R, S}},  // at 0, 0.5 and 1 s, the time of 1 s isn't over
      {"timeout of a child that ends", With(NODE(Timeout, 1.0f), Leaf({F})), {F}},
      {"repeat timeout", With(NODE(RepeatTimeout, 0.6f), Leaf({S})), {R, R, S}},
      {"repeat until", With(NODE(RepeatUntil, Leaf({F, R, S})), Leaf({F})), {R, R, F}},
      {"repeat while", With(NODE(RepeatWhile, Leaf({S, R, F})), Leaf({S})), {R, R, S}},
      {"start when", With(NODE(StartWhen, Leaf({R, S})), Leaf({R, F})), {R, R, F}},
      {"start when the condition fails", With(NODE(StartWhen, Leaf({F})), Leaf({S})), {F}},
      {"stop when", With(NODE(StopWhen, Leaf({F, R, S})), Leaf({R})), {R, R, S}},
      {"stop when the child ends", With(NODE(StopWhen, Leaf({F})), Leaf({F})), {F}},
      {"no child", NODE(Repeat, 1), {E}},
      {"no condition", With(NODE(StopWhen), Leaf({S})), {E}},
  };
#undef NODE
  for (const Case& c : cases) EXPECT_EQ(Script(c.root).Ticks(c.expected.size()), c.expected) << c.name;
}

TEST(BehaviorTree, CallsTheHooksOfNodes) {
  // Declared before the trees, because the probes keep a pointer to it.
  std::string log;
  const Node root = With(std::make_unique<Sequencer>(), Leaf({R, S}, "a", &log), Leaf({R}, "b", &log));

  Script run(root);
  run.Ticks(3);
  // When a succeeds in the second tick, b starts within that same tick; the third tick updates b
  // alone.
  EXPECT_EQ(log, "a+ a. a. a- b+ b. b. ");

  log.clear();
  run.tree.Stop();
  // Stop also reaches a, which had already stopped by itself, so OnStop can run twice after one
  // OnStart.
  EXPECT_EQ(log, "a- b- ");
  EXPECT_EQ(run.tree.RootNode()->GetChildAt(0)->State(), I);
  EXPECT_EQ(run.tree.Update(), R);  // a stopped tree keeps its last result and runs no node
  EXPECT_EQ(log, "a- b- ");

  log.clear();
  run.tree.RootNode()->ResetExecutionState();
  run.tree.Shutdown();
  EXPECT_EQ(log, "ax bx ");
}

TEST(BehaviorTree, AbortedParallelLeavesAllChildrenInactive) {
  std::string log;
  Script run(With(std::make_unique<Parallel>(false, true), Leaf({F}, "a", &log), Leaf({R}, "b", &log)));
  run.Ticks(2);
  // The failure of a ends the node before b has its turn, yet b gets OnStop without OnStart. The
  // second tick calls no hook.
  EXPECT_EQ(log, "a+ a. a- a- b- ");
  EXPECT_EQ(run.tree.RootNode()->GetChildAt(0)->State(), I);
  EXPECT_EQ(run.tree.RootNode()->GetChildAt(1)->State(), I);
}

TEST(BehaviorTree, NodesThatCantInitializeNeverStart) {
  std::string log;
  // The scripted S would show up in the results if the node were updated in spite of its failed
  // initialization.
  Script run(Probe::Make({{S}, "a", &log, false}));
  EXPECT_EQ(run.Ticks(2), (std::vector{E, E}));
  run.tree.Stop();
  EXPECT_EQ(log, "");
  run.tree.Shutdown();
  // OnShutdown runs even though OnInitialize returned false, so it can't rely on what
  // initialization sets up.
  EXPECT_EQ(log, "ax ");
}

TEST(BehaviorTree, RandomSelectorFollowsItsWeights) {
  const auto select = [](const std::string& weights) {
    // Ends just before the number, so each use below adds a result and the closing braces.
    const std::string dummy = R"({"$type":"@DummyNode","_data":{"Result":)";
    const Node root =
        FromDesignData(R"({"$type":"@RandomSelector","_data":{"CustomizeProbability":true,"Probabilities":)" + weights +
                       R"(},"_children":[)" + dummy + "-1}}," + dummy + "1}}," + dummy + "3}}]}");
    return Script(root).Ticks(1).front();
  };
  // The choice is random, so one passing run could be luck. Only the middle child has a weight,
  // and its result 1 reads as S.
  for (int i = 0; i < 20; ++i) EXPECT_EQ(select("[0.0,2.0,0.0]"), S);
  EXPECT_EQ(select("[0.0,0.0,0.0]"), E);
  // Two weights for three children give an error, not a choice among the first two.
  EXPECT_EQ(select("[1.0,1.0]"), E);
}

TEST(BehaviorTree, MisuseIsToldByName) {
  Node leaf = Leaf({S});
  EXPECT_EQ(ErrorOf([&] { leaf->GetChildAt(0); }), "Can't get the child: is not supported");
  EXPECT_EQ(ErrorOf([&] { leaf->AddChild(Leaf({S})); }), "Can't add the child: is not supported");

  Node decorator = With(std::make_unique<Inverse>(), Leaf({S}));
  EXPECT_NE(ErrorOf([&] { decorator->GetChildAt(1); }).find("Value 1 is not allowed"), std::string::npos);
  EXPECT_EQ(ErrorOf([&] { decorator->AddChild(Leaf({S})); }), "Can't add the child: child already assigned");
  EXPECT_EQ(ErrorOf([&] { With(std::make_unique<Selector>(), Node())->Clone(); }), "Child can not be null");
  // The constructor accepts a condition without a child; the missing child is reported on cloning.
  EXPECT_EQ(ErrorOf([&] { StopWhen(Leaf({S})).Clone(); }), "Child can not be null");

  RepeatUntil condition(Leaf({S}));
  // The child has index 0 and the condition index 1. Both places count even while the child is
  // missing, so code that walks the children must expect null.
  EXPECT_EQ(condition.ChildCount(), 2);
  EXPECT_EQ(condition.GetChildAt(0), nullptr);
  EXPECT_NE(condition.GetChildAt(1), nullptr);
}

}  // namespace core
