#pragma once

namespace engine {

// While it exists and is on, messages of this thread aren't logged, except for fatal ones: for requests of a peer that
// would fill the log.
class LogPause {
 public:
  explicit LogPause(bool isOn);
  ~LogPause();
  LogPause(const LogPause&) = delete;
  LogPause& operator=(const LogPause&) = delete;

 private:
  const bool _isOn;
};

}  // namespace engine
