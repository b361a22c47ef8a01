/*
 * Tests the delivery of published events to handlers subscribed by class and key. EventManager
 * queues events until ProcessEvents, which also advances the time of delayed ones;
 * MetaEventManager takes no time and delivers delayed events at once. Much of the testing concerns
 * handlers that change things during delivery, by publishing, subscribing, unsubscribing or
 * throwing. The fixture's handlers append to _heard, and Pass returns what a single pass added.
 */
#include <stdexcept>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "core/events/EventManager.h"
#include "core/events/MetaEventManager.h"
#include "engine/testing/Allocations.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"

using namespace core;

namespace {

// Bases: Late < Early < Vague (abstract) < GameEventArgs.
class Vague : public GameEventArgs {
 public:
  ENGINE_TYPE(Vague)
  ~Vague() override = 0;
};
// A pure virtual destructor still needs a body, because the destructors of derived classes call
// it.
Vague::~Vague() = default;
void Vague::Describe(engine::TypeBuilder<Vague>& t) {
  t.Base<GameEventArgs>();
}

class Early : public Vague {
 public:
  ENGINE_TYPE(Early)
  explicit Early(int number = 0) : Number(number) {}
  int Number;
};
void Early::Describe(engine::TypeBuilder<Early>& t) {
  t.Base<Vague>();
}

class Late : public Early {
 public:
  ENGINE_TYPE(Late)
  using Early::Early;
};
void Late::Describe(engine::TypeBuilder<Late>& t) {
  t.Base<Early>();
}

// Serves as a key: the address tells subscribers apart, and the type name appears in the log.
struct Player {};

class EventTest : public testing::Test {
 protected:
  template <class T>
  void Listen(const std::string& name, const Player& player) {
    _events.Subscribe<T>([this, name](const T&) { _heard.push_back(name); }, &player);
  }
  // Starts with an empty list and returns a copy, so results of earlier passes don't mix in.
  std::vector<std::string> Pass(float deltaTime = 0.1f) {
    _heard.clear();
    _events.ProcessEvents(deltaTime);
    return _heard;
  }
  using Heard = std::vector<std::string>;

  EventManager _events;
  Heard _heard;
  Player _one, _two;
};

}  // namespace

TEST_F(EventTest, BasicClassesHearFirstAndAbstractOnesNever) {
  Listen<Late>("late", _one);
  Listen<Early>("early", _one);
  Listen<Vague>("vague", _one);
  Listen<GameEventArgs>("any", _one);
  // Late was subscribed first but hears last: the order goes from base to derived class, not by
  // subscription. The abstract Vague and the root class GameEventArgs hear nothing.
  _events.Publish(Late());
  EXPECT_EQ(Pass(), (Heard{"early", "late"}));
  // The event's own class decides who hears it, not the class of the pointer.
  _events.Publish(SharedEvent(std::make_shared<Early>()));
  EXPECT_EQ(Pass(), (Heard{"early"}));
}

TEST_F(EventTest, EventsPublishedByHandlersArriveInTheSamePass) {
  _events.Subscribe<Early>(
      [this](const Early& event) {
        _heard.push_back(std::to_string(event.Number));
        // Without this, the events published below would publish further ones without end.
        if (event.Number != 1) return;
        _events.PublishWithDelay(Early(4), 0.5f);
        _events.Publish(Early(3));
      },
      &_one);
  _events.Publish(Early(1));
  _events.Publish(Early(2));
  // 3 is published while 1 is being handled, so it queues up behind 2 but still belongs to this
  // pass. 4 needs 0.5 s: it is silent after 0.3 and arrives after 0.6.
  EXPECT_EQ(Pass(), (Heard{"1", "2", "3"}));
  EXPECT_EQ(Pass(0.3f), Heard());
  EXPECT_EQ(Pass(0.3f), Heard{"4"});
}

TEST_F(EventTest, HandlersMayEndAndBeginSubscriptions) {
  // Ends its own subscription while running, and also that of "ended", which shares the key and
  // must not be called any more in this pass.
  _events.Subscribe<Early>([this](const Early&) { _events.UnsubscribeByKey(&_one); }, &_one);
  Listen<Early>("next", _two);
  Listen<Early>("ended", _one);
  _events.Subscribe<Early>(
      [this](const Early&) {
        // So many additions are likely to make a list of handlers grow and move while one of them
        // is running. The new ones hear the current event too.
        for (int i = 0; i < 100; ++i) Listen<Early>("new", _one);
        _events.UnsubscribeByKey(&_two);
        // Uses the captured pointer after its own subscription has ended, so the running handler
        // must be kept alive until it returns.
        _heard.push_back("still here");
      },
      &_two);
  _events.Publish(Early());
  Heard expected{"next", "still here"};
  expected.insert(expected.end(), 100, "new");
  EXPECT_EQ(Pass(), expected);
}

TEST_F(EventTest, AnExceptionLosesNoOtherEvent) {
  _events.Subscribe<Early>(
      [this](const Early& event) {
        if (event.Number == 1) throw std::runtime_error("broken");
        _heard.push_back(std::to_string(event.Number));
      },
      &_one);
  _events.PublishWithDelay(Early(3), 0.25f);
  Pass();
  _events.Publish(Early(1));
  _events.Publish(Early(2));
  EXPECT_THROW(Pass(0.1f), std::runtime_error);
  // 2 was still waiting when 1 threw, and comes first. 3 needs 0.25 s, which the passes of 0.1 and
  // 0.2 reach even without counting the one that threw.
  EXPECT_EQ(Pass(0.2f), (Heard{"2", "3"}));
}

TEST_F(EventTest, BusyFramesTakeNoMemoryOnceWarm) {
  const auto run = [this] {
    for (int i = 0; i < 10'000; ++i) _events.Publish(Early(i));
    _events.ProcessEvents(0.1f);
  };
  run();
  // Taken after the first run, which may allocate as the queue grows; the second, equally large
  // run must reuse that memory.
  const size_t before = engine::AllocationCount();
  run();
  EXPECT_EQ(engine::AllocationCount(), before);
}

TEST_F(EventTest, TellsWhichKeysAStateLeftBehind) {
  engine::LogCapture log;
  // Nothing has been recorded yet, and this check must stay silent: the single error counted below
  // comes from the second one.
  _events.CheckAndEraseUnsubscribeKeysCount();
  _events.RecordUnsubscribeKeysCount();
  Listen<Early>("a", _one);
  Listen<Early>("a", _one);
  _events.CheckAndEraseUnsubscribeKeysCount();
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
  // Keys are counted, not subscriptions: two with the same key make 1.
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "UnsubscribeKeysCount mismatch (0 != 1). Types: Player; "), 1)
      << log.Text();
  _events.UnsubscribeByKey(&_one);
  // The key is already gone, so this call logs nothing and the info count stays at 1.
  _events.UnsubscribeByKey(&_one);
  EXPECT_EQ(log.Count(engine::LogLevel::Info, "Unsubscribed 2 events by key Player"), 1) << log.Text();
  EXPECT_EQ(log.Count(engine::LogLevel::Info), 1);
}

TEST(MetaEventManager, DeliversDelayedEventsAtOnceAndWithinHandlers) {
  MetaEventManager events;
  Player player;
  std::vector<int> heard;
  std::vector<std::string> subscribed;
  std::function<void()> update;
  const auto note = [&](const char* name) {
    return [&subscribed, name](MetaEventManager&) { subscribed.push_back(name); };
  };
  MetaEventManagerUtils::SubscribeToEvents(events, {note("gift"),
                                                    [&](MetaEventManager&, std::function<void()> onUpdate) {
                                                      subscribed.push_back("quest");
                                                      // Kept so that a handler below can start a delivery
                                                      // from within a delivery.
                                                      update = std::move(onUpdate);
                                                    },
                                                    note("inventory"), note("notification"), note("equipment")});
  EXPECT_EQ(subscribed, (std::vector<std::string>{"gift", "quest", "inventory", "notification", "equipment"}));

  // The first handler publishes an event, as a quest does when it moves on. The new event reaches later handlers before
  // the first event does.
  events.Subscribe<Early>(
      [&](const Early& event) {
        if (event.Number != 1) return;
        events.Publish(Early(3));
        update();
      },
      &player);
  events.Subscribe<Early>([&](const Early& event) { heard.push_back(event.Number); }, &player);
  events.PublishWithDelay(Early(1), 10);
  events.Publish(Early(2));
  events.ProcessEvents();
  // 1 reaches the first handler, which publishes 3 and calls update; that delivers the waiting 2
  // and then 3 to the second handler, before 1 gets there.
  EXPECT_EQ(heard, (std::vector<int>{2, 3, 1}));

  events.Dispose();
  // After Dispose an event reaches no handler, so the list keeps its three entries.
  events.Publish(Early(4));
  events.ProcessEvents();
  EXPECT_EQ(heard.size(), 3u);
}
