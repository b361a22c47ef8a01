/*
 * Checks when components get their callbacks, and that objects, routines and handlers may end in
 * the middle of them. Probe writes each callback to a list that all probes share, and a test
 * compares that list with the order it expects. Take also empties the list, so each comparison
 * covers only what happened since the last one. Some callbacks come at once, others only with
 * app.Step().
 */
#include "Probe.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Template.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void Probe::Describe(TypeBuilder<Probe>& t) {
  t.Base<Component>().Mark(Steps::kUpdate).Mark(Steps::kLateUpdate);
}

namespace {

using Calls = std::vector<std::string>;

class ComponentTest : public testing::Test {
 protected:
  // The list is static and still holds what the test before left there, such as callbacks from the
  // end of its app.
  ComponentTest() { Probe::Take(); }

  Probe& AddProbe(std::string name, SceneObject* parent = nullptr) {
    return CreateObject(std::move(name), parent).AddComponent<Probe>();
  }

  HeadlessApp app;
};

TEST_F(ComponentTest, LivesFromCreationToDestruction) {
  // Object A has the child B, and the child C with a disabled component.
  SceneObject& a = CreateObject("A");
  // While A is inactive, nothing below it is created, so all callbacks come together when A is
  // activated.
  a.SetActive(false);
  a.AddComponent<Probe>();
  Ref<Probe> b = &AddProbe("B", &a);
  Ref<Probe> c = &AddProbe("C", &a);
  c->SetEnabled(false);
  EXPECT_EQ(Probe::Take(), Calls());

  a.SetActive(true);
  // All are created before any is enabled. The disabled C is created, too, but not enabled.
  EXPECT_EQ(Probe::Take(), Calls({"create A", "create B", "create C", "enable A", "enable B"}));
  app.Step();
  EXPECT_EQ(Probe::Take(), Calls({"start A", "start B", "update A", "update B", "late A", "late B"}));
  a.SetActive(false);
  a.SetActive(true);
  // Switching the object off and on works at once and without a second create or start.
  EXPECT_EQ(Probe::Take(), Calls({"disable A", "disable B", "enable A", "enable B"}));
  b->SetTicking(false);
  app.Step();
  EXPECT_EQ(Probe::Take(), Calls({"update A", "late A"}));

  // Destroy waits for the end of the next step, and a second call adds nothing. Until then the
  // refs are valid and the components still get their updates.
  Destroy(&a);
  Destroy(&a);
  EXPECT_EQ(Probe::Take(), Calls());
  EXPECT_TRUE(b && c);
  b->SetTicking(true);
  app.Step();
  // C was never enabled, so it gets no disable, but it was created and so gets its destroy.
  EXPECT_EQ(Probe::Take(), Calls({"update A", "update B", "late A", "late B", "disable A", "disable B", "destroy A",
                                  "destroy B", "destroy C"}));
  EXPECT_FALSE(b || c);
}

TEST_F(ComponentTest, ChildTakenOutOfADyingTreeSurvives) {
  SceneObject& pool = CreateObject("Pool");
  Probe& effect = AddProbe("Effect");
  Ref<Probe> model = &AddProbe("Model", &effect.Object());
  effect.onCall = [&](const std::string& callback) {
    if (callback == "destroy") model->Object().SetParent(&pool);
  };
  app.Step();
  Probe::Take();
  DestroyNow(&effect.Object());
  // Both are disabled before the first destroy. The move to the active pool enables Model again,
  // and it never gets a destroy.
  EXPECT_EQ(Probe::Take(),
            Calls({"disable Effect", "disable Model", "destroy Effect", "enable Model", "parent Model"}));
  ASSERT_TRUE(model);
  EXPECT_EQ(model->Parent(), &pool);
}

TEST_F(ComponentTest, ParentsHearOfTheirChildren) {
  SceneObject& list = AddProbe("List").Object();
  Probe::Take();
  SceneObject& row = CreateObject("Row", &list);
  SceneObject* copy = Instantiate(row, &list);
  copy->SetFirstSibling();
  copy->SetFirstSibling();  // the copy is the first sibling already: no second call
  DestroyNow(copy);
  row.SetParent(nullptr);
  // The five calls are for the new row, the copy, its move to the front, its destruction and the
  // row's departure.
  EXPECT_EQ(Probe::Take(), Calls(5, "children List"));
}

// If a callback creates or ends components or throws, all other callbacks still run.
TEST_F(ComponentTest, CallbacksMayChangeEverything) {
  Probe& a = AddProbe("A");
  Probe& b = AddProbe("B");
  Probe& c = AddProbe("C");
  app.Step();
  // In one update, A destroys a component whose turn is still to come, adds a hundred others and
  // throws.
  a.onCall = [&](const std::string& callback) {
    if (callback != "update") return;
    DestroyNow(&b.Object());
    for (int i = 0; i < 100; ++i) AddProbe("New");
    a.onCall = nullptr;
    throw std::runtime_error("broken");
  };
  c.SetEnabled(false);
  Probe::Take();
  LogCapture log;
  app.Step();
  Calls calls = Probe::Take();
  EXPECT_EQ(log.Count(LogLevel::Error, "Probe.OnUpdate failed on A"), 1) << log.Text();
  // A component made during an update gets its first update in the next frame.
  EXPECT_EQ(std::ranges::count(calls, "update New"), 0);
  // The new components miss the update but take part in the late update of the same frame.
  EXPECT_EQ(std::ranges::count(calls, "late New"), 100);
  EXPECT_EQ(std::ranges::count(calls, "destroy B"), 1);
  EXPECT_EQ(std::ranges::count(calls, "update B"), 0);
}

TEST_F(ComponentTest, ThrowingCreationDisables) {
  SceneObject& object = CreateObject("A");
  // The object must be inactive at first, because otherwise OnCreate would run before onCall is
  // set.
  object.SetActive(false);
  Probe& probe = object.AddComponent<Probe>();
  probe.onCall = [](const std::string&) { throw std::runtime_error("broken"); };
  object.SetActive(true);
  EXPECT_FALSE(probe.IsEnabled());
  // Probe records the call before it throws, so "create A" is there, but no enable follows.
  EXPECT_EQ(Probe::Take(), Calls({"create A"}));
}

class Stepper final : public Component {
 public:
  ENGINE_TYPE(Stepper)
  Task<> Count(int* steps) {
    // The loop has no end of its own, so it runs until its task is ended from outside.
    while (true) {
      co_await NextFrame();
      ++*steps;
    }
  }
};
void Stepper::Describe(TypeBuilder<Stepper>& t) {
  t.Base<Component>();
}

TEST_F(ComponentTest, RoutineEndsWithItsObjectsActivity) {
  auto& stepper = CreateObject("A").AddComponent<Stepper>();
  int routine = 0, task = 0;
  // The first task is tied to the object's activity by StartRoutine, and the second one runs
  // without it.
  const Task<> running = stepper.StartRoutine(stepper.Count(&routine));
  const Task<> other = stepper.Count(&task);
  app.Step();
  app.Step();
  stepper.SetEnabled(false);
  app.Step();
  const int before = routine;
  EXPECT_GT(before, 0);
  stepper.Object().SetActive(false);
  app.Step();
  EXPECT_EQ(routine, before);
  EXPECT_TRUE(running.IsFinished());
  // The plain task is only one step ahead, the one after SetActive(false). So the routine kept
  // counting while its component was merely disabled.
  EXPECT_EQ(task, before + 1);
  DestroyNow(&stepper.Object());
  EXPECT_TRUE(other.IsFinished());
}

TEST_F(ComponentTest, HandlersOfDeadReceiversAreSkipped) {
  SceneObject& a = CreateObject("A");
  SceneObject& b = CreateObject("B");
  HandlerList<int> list;
  int sum = 0;
  // A handler removed during a raise is not called any more, and one added waits for the next
  // raise, so the sum is 1 and not 101 or 1001.
  list.Add(&a, [&](int value) {
    sum += value;
    list.Remove(&b);
    list.Add(&a, [&](int) { sum += 1000; });
  });
  list.Add(&b, [&](int) { sum += 100; });
  list.Raise(1);
  EXPECT_EQ(sum, 1);
  DestroyNow(&a);
  list.Raise(1);
  EXPECT_EQ(sum, 1);
}

}  // namespace
}  // namespace engine
