/*
 * Checks what handlers may do to an event while it calls them: end each other, add new ones or
 * destroy the event itself.
 */
#include <gtest/gtest.h>

#include "engine/base/Event.h"

namespace engine {

TEST(Event, HandlersAddedDuringACallWaitForTheNext) {
  Event<int> event;
  std::vector<std::string> calls;
  Subscription second, late;
  Subscription first = event.Subscribe([&](int value) {
    calls.push_back("first " + std::to_string(value));
    // The second handler is next in line when it is ended here, so even the first Raise must skip
    // it.
    second.End();
    if (!late.IsActive()) late = event.Subscribe([&](int) { calls.push_back("late"); });
  });
  second = event.Subscribe([&](int) { calls.push_back("second"); });
  event.Raise(1);
  event.Raise(2);
  EXPECT_EQ(calls, (std::vector<std::string>{"first 1", "first 2", "late"}));
}

TEST(Event, HandlersMayEndTheEventAndThemselves) {
  auto event = std::make_unique<Event<>>();
  int calls = 0;
  Subscription own;
  // The handler reads its captured text after ending itself and the event, so its captures must
  // outlive the running call.
  own = event->Subscribe([&, big = std::string(100, 'x')] {
    own.End();
    event.reset();
    calls += static_cast<int>(big.size());
  });
  event->Raise();
  EXPECT_EQ(calls, 100);
}

// Objects held by a handler may be large, or may wait to be destroyed.
TEST(Event, EndedHandlersAreLetGo) {
  Event<> event;
  auto held = std::make_shared<int>();
  Subscription subscription = event.Subscribe([held] {});
  subscription.End();
  EXPECT_EQ(held.use_count(), 1);
}

}  // namespace engine
