/*
 * Checks how scopes create, find, run and dispose services. The parts write a letter pair for each
 * call into one shared string, so a whole life cycle compares as text. A builder collects
 * registrations, Build turns them into a scope, and a FrameHost step then drives the ticks of the
 * entry points. Child scopes look services up in their parent but dispose just their own.
 */
#include <stdexcept>
#include <string>

#include <gtest/gtest.h>

#include "engine/base/Error.h"
#include "engine/process/FrameHost.h"
#include "engine/scope/Scope.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

// Shared by all tests here, so each must take its records out with Calls() or the next one sees
// them.
std::string calls;

struct IPart {
  virtual ~IPart() = default;
  virtual char Name() const = 0;
};

// An entry point that records all its calls.
template <char kName>
struct Part : IPart, IInitializable, IStartable, ITickable, ILateTickable, IDisposable {
  ~Part() override { Tell('~'); }
  char Name() const override { return kName; }
  void Initialize() override { Tell('i'); }
  void Start() override { Tell('s'); }
  void Tick() override { Tell('t'); }
  void LateTick() override { Tell('l'); }
  void Dispose() override {
    // Recorded before the throw, so the log shows the attempt even for B.
    Tell('d');
    if (kName == 'b') throw std::runtime_error("b can't be disposed");
  }
  void Tell(char call) { calls += {kName, call, ' '}; }
};
using A = Part<'a'>;
using B = Part<'b'>;

// The constructor argument forces A to exist before this part, whatever the order of registration.
struct NeedsA : Part<'n'> {
  explicit NeedsA(A& a) : a(a) {}
  A& a;
};

struct IDescribed {
  ENGINE_INTERFACE(IDescribed)
};
// As first base it can shift IDescribed away from the start of Described, so a lookup that doesn't
// adjust the pointer would be noticed.
struct Padding {
  virtual ~Padding() = default;
  int value = 7;
};
struct Described : Padding, IDescribed {
  ENGINE_TYPE(Described)
};

struct NeedsItself {
  explicit NeedsItself(NeedsItself&) {}
};

std::string Calls() {
  // Empties the record as well, so each expectation covers the calls since the one before it.
  return std::exchange(calls, "");
}

void Described::Describe(TypeBuilder<Described>& t) {
  t.Implements<IDescribed>();
}

}  // namespace

TEST(Scope, CallsItsEntryPointsInOrderOfRegistration) {
  FrameHost host;
  ScopeBuilder builder;
  // The arguments after the service type name what its constructor takes.
  builder.Single<NeedsA, A>().EntryPoint();
  builder.Single<B>().EntryPoint();
  builder.Single<A>();
  builder.OnBuilt([](Scope&) { calls += "built "; });
  auto scope = builder.Build();
  // A is created for NeedsA but isn't an entry point, so it gets no i or s. All parts are
  // initialized before the first one starts.
  EXPECT_EQ(Calls(), "built ni bi ns bs ");
  host.Step(0.1);
  EXPECT_EQ(Calls(), "nt bt nl bl ");
  LogCapture log;
  scope->Dispose();  // parts end in reverse order of creation, and the exception of B stops no other part
  // Creation went a, n, b. Each Dispose runs before the first destructor, so a part may still use
  // another while it is disposed. A takes part although it is no entry point.
  EXPECT_EQ(Calls(), "bd nd ad b~ n~ a~ ");
  EXPECT_EQ(log.Count(LogLevel::Error, "Dispose of"), 1) << log.Text();
  // A second Dispose does nothing, and the host no longer ticks the parts.
  scope->Dispose();
  host.Step(0.1);
  EXPECT_EQ(Calls(), "");
}

TEST(Scope, ChildrenSeeTheirParentsServices) {
  ScopeBuilder parentBuilder;
  // As keeps A findable by its own type too, while OnlyAs below hides B behind the interface.
  parentBuilder.Single<A>().As<IPart>();
  auto parent = parentBuilder.Build();
  {
    ScopeBuilder builder(parent.get());
    builder.Single<B>().OnlyAs<IPart>();
    auto child = builder.Build();
    IPart* a = &parent->Get<IPart>();
    // The parent's services come first in the list, yet a single Get prefers the child's own.
    EXPECT_EQ(child->GetAll<IPart>(), (std::vector<IPart*>{a, &child->Get<IPart>()}));
    EXPECT_EQ(child->Get<IPart>().Name(), 'b');
    EXPECT_EQ(child->GetOwn<IPart>().size(), 1u);
    EXPECT_EQ(&child->Get<A>(), a);
    EXPECT_EQ(child->TryGet<B>(), nullptr);
    EXPECT_EQ(parent->GetAll<IPart>().size(), 1u);
    EXPECT_EQ(Calls(), "");
  }
  // The end of the block destroyed the child scope. The parent's part isn't touched until the
  // parent goes.
  EXPECT_EQ(Calls(), "bd b~ ");
  EXPECT_EQ(parent->Get<A>().Name(), 'a');
  parent.reset();
  EXPECT_EQ(Calls(), "ad a~ ");
}

TEST(Scope, FindsServicesByTheInterfacesOfTheirDescription) {
  Described service;
  ScopeBuilder builder;
  builder.Instance(service).OnlyAsInterfaces();
  auto scope = builder.Build();
  EXPECT_EQ(&scope->Get<IDescribed>(), &service);
  EXPECT_EQ(scope->TryGet<Described>(), nullptr);
}

TEST(Scope, NamesServicesThatItCantMake) {
  ScopeBuilder builder;
  // Build accepts the circular registration; the error comes with the first Get.
  builder.Single<NeedsItself, NeedsItself>();
  auto scope = builder.Build();
  const std::pair<void (*)(Scope&), const char*> cases[] = {
      {[](Scope& s) { s.Get<NeedsItself>(); }, "NeedsItself"},
      {[](Scope& s) { s.Get<IPart>(); }, "IPart"},
  };
  for (auto [get, name] : cases) {
    try {
      get(*scope);
      FAIL() << name;
    } catch (const Error& e) {
      // The message must name the service, for the circular one as for the one nobody registered.
      EXPECT_TRUE(strstr(e.what(), name)) << e.what();
    }
  }
}

// A state that ends itself in a tick destroys its own scope and the parent scope. They must outlive that tick.
TEST(Scope, EndsAfterTheTickThatEndedIt) {
  struct Ender : ITickable {
    std::function<void()> end;
    void Tick() override {
      end();
      calls += "ended ";
    }
  };
  FrameHost host;
  ScopeBuilder parentBuilder;
  parentBuilder.Single<A>().EntryPoint();
  auto parent = parentBuilder.Build();
  ScopeBuilder builder(parent.get());
  builder.Single<Ender>().EntryPoint();
  builder.Single<B>().EntryPoint();
  auto child = builder.Build();
  // Both scopes go while Ender's Tick is on the stack. The rest of that Tick still runs, B gets no
  // tick any more, and the child's parts are disposed before the parent's.
  child->Get<Ender>().end = [&] {
    child.reset();
    parent.reset();
  };
  // Drops the records of building, so that the step is seen alone.
  Calls();
  host.Step(0.1);
  EXPECT_EQ(Calls(), "at ended bd b~ ad a~ ");
}

}  // namespace engine
