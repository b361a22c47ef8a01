/*
 * Checks how a world orders, starts, runs and stops its systems, and how it divides time into
 * ticks. Tests register systems, make a world from the registry and call Run, which clears a
 * shared trace, updates the world once and returns what the systems wrote. The expected string is
 * therefore the order of execution, and a repeated name means a repeated run. Registration comes
 * before Make, because the world takes its systems from the registry.
 */
#include <gtest/gtest.h>

#include "engine/entity/CommandPoint.h"
#include "engine/entity/TickRate.h"
#include "engine/entity/Worlds.h"
#include "engine/scope/EntryPoints.h"
#include "engine/scope/Scope.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"

namespace engine {
namespace {

std::string trace;  // names of the systems that ran, in order

// A system that only adds its name to the trace.
template <class Base = System>
class Traced : public Base {
 protected:
  // The name is written before the base class runs, so a group appears in the trace ahead of its
  // members, as in GM.
  void OnUpdate() override {
    trace += this->GetType().Name();
    Base::OnUpdate();
  }
};

// An empty PLACE leaves the system without constraints, and its parameter is then unused. The type
// description names BASE directly and leaves out the Traced layer.
#define TRACED_SYSTEM(X, BASE, PLACE)                             \
  class X : public Traced<BASE> {                                 \
   public:                                                        \
    ENGINE_TYPE(X)                                                \
    static void Place([[maybe_unused]] SystemPlace& p) { PLACE; } \
  };                                                              \
  void X::Describe(TypeBuilder<X>& t) {                           \
    t.Base<BASE>();                                               \
  }

// A and C are tied to B from opposite sides, N names a system inside another group, and P, Q and R
// wait for each other in a circle.
TRACED_SYSTEM(A, System, p.After("B"))
TRACED_SYSTEM(B, System, )
TRACED_SYSTEM(C, System, p.Before("B"))
TRACED_SYSTEM(D, System, )
TRACED_SYSTEM(G, SystemGroup, p.After("InputGroup"))
TRACED_SYSTEM(M, System, p.In("G"))
TRACED_SYSTEM(N, System, p.Before("M").After("InputGroup"))
TRACED_SYSTEM(L, System, p.After("TransformGroup"))
TRACED_SYSTEM(P, System, p.After("Q"))
TRACED_SYSTEM(Q, System, p.After("R"))
TRACED_SYSTEM(R, System, p.After("P"))

class SystemTest : public testing::Test {
 protected:
  // Ends the worlds while the registry and the log are still alive, since members are destroyed
  // after this body.
  ~SystemTest() override {
    for (World* world : Worlds::All()) world->Dispose();
  }
  World& Make(WorldKind kind = WorldKind::Plain) { return Worlds::Create("Test", kind, registry); }
  std::string Run(World& world, double seconds = 1 / 60.0) {
    trace.clear();
    world.Update(seconds);
    return trace;
  }

  SystemRegistry registry;
  LogCapture log;
};

TEST_F(SystemTest, ConstraintsDecideThenTheOrderOfAddition) {
  registry.Add<A, B, C, D>();
  World& world = Make();
  // A waits for B and B waits for C, which turns the first three round. D is free and keeps its
  // place as the last one added.
  EXPECT_EQ(Run(world), "CBAD");
  EXPECT_EQ(log.Text(), "");
}

// A group without constraints would come first, but a constraint on a member counts for its group.
TEST_F(SystemTest, GroupsStandForTheirMembers) {
  registry.Add<L, G, M, N, D>();
  World& world = Make();
  // N must run before M, and M runs inside G, so N has to come before the whole group.
  EXPECT_EQ(Run(world), "DNGML");
}

TEST_F(SystemTest, ACycleIsNamedAndStillRuns) {
  registry.Add<P, Q, R, D>();
  World& world = Make();
  // Only the number of names is checked: all four systems must run, but no order inside the circle
  // is promised.
  EXPECT_EQ(Run(world).size(), 4u);
  EXPECT_EQ(log.Count(LogLevel::Error, "P after Q after R after P"), 1) << log.Text();
}

TEST_F(SystemTest, UnknownNeighboursAreReported) {
  registry.Add<A, N, G>();
  Make();
  EXPECT_EQ(log.Count(LogLevel::Error, "A has its place by B,"), 1) << log.Text();
  // The two reports are for A, which names B, and for N, which names M. Neither neighbour is
  // registered, while InputGroup is known to the world.
  EXPECT_EQ(log.Count(LogLevel::Error, "has its place by"), 2) << log.Text();
}

// Writes a different sign for each hook and fails in each update, so the trace shows which hooks
// still run around a failure.
class Fragile final : public System {
 public:
  ENGINE_TYPE(Fragile)

 private:
  void OnStart() override { trace += '('; }
  void OnUpdate() override { throw std::runtime_error("always"); }
  void OnStop() override { trace += ')'; }
  void OnDestroy() override { trace += '!'; }
};
void Fragile::Describe(TypeBuilder<Fragile>& t) {
  t.Base<System>();
}

TEST_F(SystemTest, HooksRunInPairsAndFailuresStayAlone) {
  registry.Add<Fragile, D>();
  World& world = Make();
  EXPECT_EQ(Run(world), "(D");
  // No second opening bracket: the failed update did not stop the system, so it is not started
  // again. It also fails again, which makes two errors.
  EXPECT_EQ(Run(world), "D");
  EXPECT_EQ(log.Count(LogLevel::Error, "Fragile"), 2) << log.Text();
  world.Find<Fragile>()->SetEnabled(false);
  // Disabling takes effect in the next update, where OnStop runs once.
  EXPECT_EQ(Run(world), ")D");
  world.Find<Fragile>()->SetEnabled(true);
  EXPECT_EQ(Run(world), "(D");
  world.Simulation().SetEnabled(false);
  // Disabling the group stops its members too, so Fragile is closed and D does not run.
  EXPECT_EQ(Run(world), ")");
  world.Simulation().SetEnabled(true);
  EXPECT_EQ(Run(world), "(D");
  trace.clear();
  world.Destroy(*world.Find<Fragile>());
  // Destroying a started system stops it first and then destroys it, without waiting for an
  // update.
  EXPECT_EQ(trace, ")!");
  EXPECT_EQ(Run(world), "D");
}

// A system that adds another system while the group runs, and then ends itself.
class Recruiter final : public System {
 public:
  ENGINE_TYPE(Recruiter)

 private:
  void OnUpdate() override {
    trace += '+';
    // The insertion must come before the destruction, because the system itself marks the place
    // where D goes.
    Group()->InsertAfter(*this, GetWorld().GetOrCreate<D>());
    GetWorld().Destroy(*this);
  }
};
void Recruiter::Describe(TypeBuilder<Recruiter>& t) {
  t.Base<System>();
}

TEST_F(SystemTest, SystemsByHandRunFromTheNextUpdate) {
  registry.Add<Recruiter, B>();
  World& world = Make();
  EXPECT_EQ(Run(world), "+B");
  // D did not run in the update that added it. Now it stands where the Recruiter was, ahead of B.
  EXPECT_EQ(Run(world), "DB");
}

struct Needed {};
struct Service {};
// Runs only in a client or server world, while an entity with Needed exists and after services
// were injected. The injected service is kept as a plain pointer, so the scope's instance stays
// the owner.
class Choosy final : public Traced<System>, public IInjectable {
 public:
  ENGINE_TYPE(Choosy)
  static void Place(SystemPlace& p) { p.On(WorldKind::Client, WorldKind::Server).Requires<Needed>().NeedsServices(); }
  void InjectFrom(Scope& scope) override { service = &scope.Get<Service>(); }
  Service* service = nullptr;
};
void Choosy::Describe(TypeBuilder<Choosy>& t) {
  t.Base<System>();
}

TEST_F(SystemTest, ConditionsHoldASystemBack) {
  registry.Add<Choosy>();
  EXPECT_EQ(Make(WorldKind::Plain).Find<Choosy>(), nullptr);
  // A thin client also counts as a client when the kinds are compared.
  EXPECT_NE(Make(WorldKind::ThinClient).Find<Choosy>(), nullptr);
  World& world = Make(WorldKind::Client);
  const Entity entity = world.Create(Needed{});
  // The needed entity is there, but nothing has been injected yet. Each condition is lifted on its
  // own to show that both are required.
  EXPECT_EQ(Run(world), "");
  ScopeBuilder builder;
  Service service;
  builder.Instance(service);
  const auto scope = builder.Build();
  world.Inject(*scope);
  EXPECT_EQ(Run(world), "Choosy");
  world.Destroy(entity);
  EXPECT_EQ(Run(world), "");
}

struct Event {};
class Producer final : public System {
 public:
  ENGINE_TYPE(Producer)
  static void Place(SystemPlace& p) { p.After("InputGroup").Before("TransformGroup"); }

 private:
  void OnUpdate() override {
    // The exchange sets the flag and returns its old value, so only the first update produces an
    // event.
    if (std::exchange(_isDone, true)) return;
    CommandBuffer& begin = GetWorld().Commands(Point::BeginSimulation);
    begin.Add<Event>(begin.Create());
  }
  bool _isDone = false;
};
void Producer::Describe(TypeBuilder<Producer>& t) {
  t.Base<System>();
}
// Notes each event it sees and asks for its destruction at the point where events are also
// created. An event thus lives from one such point to the next, and systems on either side of the
// producer get one look at it.
class Consumer : public System {
 protected:
  void OnCreate() override { _events = NewQuery().All<Event>(); }
  void OnUpdate() override {
    Each(_events, [&](Entity event) {
      trace += GetType().Name();
      GetWorld().Commands(Point::BeginSimulation).Destroy(event);
    });
  }
  EntityQuery _events;
};
class Early final : public Consumer {
 public:
  ENGINE_TYPE(Early)
  static void Place(SystemPlace& p) { p.Before("Producer"); }
};
void Early::Describe(TypeBuilder<Early>& t) {
  t.Base<System>();
}
class Late final : public Consumer {
 public:
  ENGINE_TYPE(Late)
  static void Place(SystemPlace& p) { p.In("LateSimulationGroup"); }
};
void Late::Describe(TypeBuilder<Late>& t) {
  t.Base<System>();
}

TEST_F(SystemTest, AnEventIsSeenOnceOnBothSidesOfItsProducer) {
  registry.Add<Producer, Early, Late>();
  World& world = Make();
  EXPECT_EQ(Run(world), "");
  // The first update only records the event. The second creates it at the start of the simulation,
  // and both consumers see it. The third plays both destroy commands before either consumer looks
  // again.
  EXPECT_EQ(Run(world), "EarlyLate");
  EXPECT_EQ(Run(world), "");
}

TEST_F(SystemTest, ServersPlayAllDueTicks) {
  registry.Add<D>();
  World& world = Make(WorldKind::Server);
  double now = 0;
  for (int frame = 1; frame <= 10'000; ++frame) {
    // Shifts each frame by at most half a millisecond. For frame 1, 7919 % 1001 is 912, so the
    // shift is 412 microseconds. The time is computed from the frame number, so the shifts do not
    // add up, and each frame must still give exactly one tick.
    const double wobble = (frame * 7919 % 1001 - 500) * 1e-6;
    const double next = frame / 60.0 + wobble;
    ASSERT_EQ(Run(world, next - now), "D") << frame;
    now = next;
  }
  EXPECT_EQ(world.Tick(), 10'000u);
  // A tenth of a second spans six ticks of 1/60 s, but the expected trace has four runs.
  EXPECT_EQ(Run(world, 0.1), "DDDD");

  world.Simulation().SetEnabled(false);
  for (int frame = 0; frame < 300; ++frame) EXPECT_EQ(Run(world), "");
  world.Simulation().SetEnabled(true);
  // The 300 updates spent disabled are not made up for: one run follows, not a burst.
  EXPECT_EQ(Run(world), "D");

  world.SetSingle(TickRate{.simulation = 30});
  // At 30 ticks a second, four updates of 1/60 s hold two ticks.
  EXPECT_EQ(Run(world) + Run(world) + Run(world) + Run(world), "DD");
}

class FrameTimer final : public System {
 public:
  ENGINE_TYPE(FrameTimer)
  static void Place(SystemPlace& p) { p.In("InitializationGroup"); }
  int runs = 0;
  float seconds = 0;

 private:
  void OnUpdate() override {
    ++runs;
    seconds += GetWorld().Time().delta;
  }
};
void FrameTimer::Describe(TypeBuilder<FrameTimer>& t) {
  t.Base<System>();
}

TEST_F(SystemTest, ServersRestBetweenTwoTicksAndMissNoTime) {
  registry.Add<FrameTimer>();
  World& world = Make(WorldKind::Server);
  world.SetSingle(TickRate{.simulation = 30});
  for (int frame = 0; frame < 240; ++frame) world.Update(1 / 120.0);
  const FrameTimer& timer = *world.Find<FrameTimer>();
  // 240 frames of 1/120 s make 2 seconds, or 60 ticks at 30 a second. The system rests in the
  // other frames, and the sum of its deltas must still reach 2 seconds.
  EXPECT_EQ(timer.runs, 60);
  EXPECT_NEAR(timer.seconds, 2, 0.001);
}

class Ender final : public System {
 public:
  ENGINE_TYPE(Ender)

 private:
  void OnUpdate() override { GetWorld().Dispose(); }
};
void Ender::Describe(TypeBuilder<Ender>& t) {
  t.Base<System>();
}

TEST_F(SystemTest, AWorldMayEndItselfAndItsNameServesAgain) {
  registry.Add<Ender, D>();
  // References that can tell whether their world is alive are needed here, because the first world
  // is gone after its update.
  const WorldRef first = Make();
  const WorldRef second = Make();
  trace.clear();
  first.Get()->Update(0.01);
  // D still runs after the Ender has asked for the end, so the update is finished before the world
  // goes away.
  EXPECT_EQ(trace, "D");
  EXPECT_FALSE(first.IsAlive());
  EXPECT_TRUE(second.IsAlive());
  EXPECT_EQ(Worlds::All().size(), 1u);
}

// Runs its group twice in each update, with a different time for each run.
struct TwoSteps final : IRateManager {
  // Asked before each run of the group until it answers false. It pushes a time with 1, pops it
  // and pushes one with 2, then pops that and resets the counter. Each push needs its pop, or the
  // world would keep the wrong time after the group.
  bool ShouldUpdate(SystemGroup& group) override {
    World& world = group.GetWorld();
    if (done > 0) world.PopTime();
    if (done == 2) {
      done = 0;
      return false;
    }
    world.PushTime({0, static_cast<float>(++done)});
    return true;
  }
  int done = 0;
};

TEST_F(SystemTest, ARateManagerRepeatsItsGroup) {
  registry.Add<G, M>();
  World& world = Make();
  world.Find<G>()->SetRateManager(std::make_unique<TwoSteps>());
  EXPECT_EQ(Run(world), "GMGM");
  // The time of the update itself is back once both pushed times are gone.
  EXPECT_FLOAT_EQ(world.Time().delta, 1 / 60.0f);
}

}  // namespace
}  // namespace engine
