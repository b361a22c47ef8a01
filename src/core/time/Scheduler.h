#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/time/SparseUpdateManager.h"
#include "engine/base/Time.h"

namespace core {

// A scheduled call. The caller may drop the pointer: only Dispose cancels the call.
class ScheduledTask {
 public:
  void Dispose() { _disposed = true; }

 private:
  friend class Scheduler;
  ScheduledTask(std::function<void()> callback, engine::UtcTime time) : _callback(std::move(callback)), _time(time) {}

  const std::function<void()> _callback;
  const engine::UtcTime _time;
  bool _disposed = false;
};

class IScheduler {
 public:
  virtual ~IScheduler() = default;
  // Calls `action` after the delay, by the clock of DateTimeUtils and at most half a second late.
  virtual std::shared_ptr<ScheduledTask> Schedule(std::function<void()> action, engine::Duration delay) = 0;
};

// There is one scheduler for each client loop. The SparseUpdateManager of the current state updates it; in a state
// without one, the scheduled calls wait.
class Scheduler final : public IScheduler, public ISparseTickable, public engine::IDisposable {
 public:
  std::shared_ptr<ScheduledTask> Schedule(std::function<void()> action, engine::Duration delay) override;
  std::shared_ptr<ScheduledTask> Schedule(std::function<void()> action, engine::UtcTime time);

  int32_t GetUpdateFrequencyPerSecond() const override { return 2; }
  // Runs the actions that are due, the newest first. An action that throws is called again next time.
  void SparseTick(float deltaTime) override;

  // Cancels all calls.
  void Cleanup();
  void Dispose() override { Cleanup(); }

 private:
  std::vector<std::shared_ptr<ScheduledTask>> _tasks;
};

}  // namespace core
