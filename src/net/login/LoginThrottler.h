#pragma once

#include <optional>

#include "engine/base/Time.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"

namespace net {

// Delays logins after the login service has refused one because there were too many.
class LoginThrottler final : public engine::TaskOwner {
 public:
  ~LoginThrottler() { EndTasks(); }

  // Ends when a login may be sent: usually at once.
  engine::Task<> ThrottleIfNeeded();
  // Delays logins for the next 10 seconds.
  void Enable();

 private:
  std::optional<engine::UtcTime> _throttleLoginUntilUtc;
};

}  // namespace net
