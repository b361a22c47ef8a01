#pragma once

#include <optional>

#include "engine/base/Time.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"

namespace net {

// Holds logins back after the login service has complained that there were too many.
class LoginThrottler final : public engine::TaskOwner {
 public:
  ~LoginThrottler() { EndTasks(); }

  // Done when a login may be sent: as a rule at once.
  engine::Task<> ThrottleIfNeeded();
  // For the next 10 seconds.
  void Enable();

 private:
  std::optional<engine::UtcTime> _throttleLoginUntilUtc;
};

}  // namespace net
