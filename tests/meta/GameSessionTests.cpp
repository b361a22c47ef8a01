/*
 * Checks what players can do with their last session, and when leaderboard counters start again.
 * The session test puts a state into the account's context, lets a fake platform say whether the
 * session still runs, and then cancels or asks for a reconnect. The counter test moves a manual
 * clock across the start of a week.
 */
#include <gtest/gtest.h>

#include "engine/testing/Await.h"
#include "engine/testing/ManualClock.h"
#include "items/account/LeaderboardAccountCounters.h"
#include "meta/session/GameSessionManagerUtils.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

struct Platform final : ISessionServerPlatformManager {
  explicit Platform(bool isActive) : isActive(isActive) {}
  engine::Task<bool> IsSessionActive(std::string, std::string) override { co_return isActive; }
  const bool isActive;
};

}  // namespace

TEST(GameSession, CanBeGivenUpOrGoneBackTo) {
  using enum SessionState;
  struct Case {
    std::optional<SessionState> state;
    bool isActive;
    // Empty when there is nothing to cancel: no session, one that nobody has connected to yet, or
    // a finished one.
    std::optional<SessionState> answer;
    std::optional<SessionState> stateAfterCancel;
    bool canReconnect = false;
  };
  // A connected session is asked to cancel while the platform still runs it, and counts as
  // cancelled at once when the platform doesn't.
  for (const Case& c : {Case{std::nullopt, true, std::nullopt, std::nullopt},
                        {Started, true, std::nullopt, Started},
                        {CancelationRequested, true, CancelationRequested, CancelationRequested},
                        {CancelationCompleted, true, CancelationCompleted, CancelationCompleted},
                        {Finished, true, std::nullopt, Finished},
                        {ConnectedAfterStarted, true, CancelationRequested, CancelationRequested, true},
                        {ConnectedAfterStarted, false, CancelationCompleted, CancelationCompleted}}) {
    TestAccount account;
    const auto context = account.MakeContext();
    const auto platform = std::make_shared<Platform>(c.isActive);
    // Cancelling changes the session in the context, so the state is set anew before asking for a
    // reconnect.
    const auto setState = [&] {
      context->CurrentSession.reset();
      if (c.state) context->CurrentSession.emplace().State = *c.state;
    };
    setState();
    EXPECT_EQ(engine::Await(GameSessionManagerUtils::CancelLastSession(context, platform)), c.answer);
    EXPECT_EQ(context->CurrentSession ? std::optional(context->CurrentSession->State) : std::nullopt,
              c.stateAfterCancel);
    setState();
    const auto server = engine::Await(GameSessionManagerUtils::GetSessionForReconnect(context, platform));
    EXPECT_EQ(server.has_value(), c.canReconnect);
    // Asking for a reconnect removes a session that the platform no longer runs; an active one
    // that can't be rejoined stays.
    EXPECT_EQ(context->CurrentSession.has_value(), c.state && (c.isActive || c.canReconnect));
  }
}

TEST(LeaderboardAccountCounters, BeginAnewOnMondays) {
  using items::CounterType;
  engine::ManualClock clock(engine::UtcTime::FromDate(2026, 12, 20, 23, 59));  // a Sunday
  items::LeaderboardAccountCounters counters;
  counters.AddToValue(CounterType::KilledEntities, 3);
  items::LeaderboardAccountCountersUtils::ResetCountersIfNeeded(counters);
  EXPECT_EQ(counters.GetValue(CounterType::KilledEntities), 3);
  // Midnight is one minute after the first check, so the new week alone clears the count, not the
  // time that has passed.
  clock.SetUtcNow(engine::UtcTime::FromDate(2026, 12, 21));
  items::LeaderboardAccountCountersUtils::ResetCountersIfNeeded(counters);
  EXPECT_EQ(counters.GetValue(CounterType::KilledEntities), 0);
  counters.AddToValue(CounterType::KilledEntities, 1);
  // Sunday evening still belongs to the week that began on the 21st.
  clock.SetUtcNow(engine::UtcTime::FromDate(2026, 12, 27, 23));
  items::LeaderboardAccountCountersUtils::ResetCountersIfNeeded(counters);
  EXPECT_EQ(counters.GetValue(CounterType::KilledEntities), 1);
}

}  // namespace meta
