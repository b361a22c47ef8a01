/*
 * Keeps one deadline, which Enable sets and ThrottleIfNeeded waits for and then clears.
 */
#include "net/login/LoginThrottler.h"

#include "core/time/DateTimeUtils.h"
#include "engine/tasks/FrameWaits.h"

namespace net {

engine::Task<> LoginThrottler::ThrottleIfNeeded() {
  if (!_throttleLoginUntilUtc) co_return;
  const engine::Duration left = *_throttleLoginUntilUtc - core::DateTimeUtils::UtcNow();
  // With 4 seconds left this waits 4000 ms; a deadline already passed needs no wait.
  if (left > engine::Duration()) co_await engine::Delay(left.Milliseconds());
  _throttleLoginUntilUtc.reset();
}

void LoginThrottler::Enable() {
  _throttleLoginUntilUtc = core::DateTimeUtils::UtcNow() + engine::Duration::FromSeconds(10);
}

}  // namespace net
