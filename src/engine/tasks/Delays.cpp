#include "engine/tasks/Delays.h"

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Numeric.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/tasks/TaskHost.h"

namespace engine {

namespace {

constexpr double kLongestDelay = 1e12;  // ms, 30 years

int64_t Now() {
  return CurrentClock().Nanoseconds();
}

class DelayList {
 public:
  static DelayList& Get() {
    static DelayList& list = *new DelayList();
    return list;
  }

  void Add(double milliseconds, std::function<void(bool)> f) {
    const int64_t due = Now() + TruncToInt64(std::ceil(std::clamp(milliseconds, 0.0, kLongestDelay) * 1e6));
    std::lock_guard lock(_mutex);
    if (!_hasThread) {
      _hasThread = true;
      std::thread([this] { Watch(); }).detach();
    }
    const auto added = _entries.emplace(due, std::move(f));
    if (added == _entries.begin()) _earlier.notify_one();
  }

  // Calls all functions that are due. On return all of them have been called, also those that another thread had taken.
  void Fire() {
    std::lock_guard firing(_firing);
    Call(TakeUntil(Now()), true);
  }
  void CancelAll() {
    std::lock_guard firing(_firing);
    Call(TakeUntil(std::numeric_limits<int64_t>::max()), false);
  }

 private:
  using Entries = std::multimap<int64_t, std::function<void(bool)>>;  // by due time in ns

  Entries TakeUntil(int64_t time) {
    Entries taken;
    std::lock_guard lock(_mutex);
    while (!_entries.empty() && _entries.begin()->first <= time)
      taken.insert(taken.end(), _entries.extract(_entries.begin()));
    return taken;
  }
  static void Call(const Entries& entries, bool elapsed) {
    for (const auto& [due, f] : entries) f(elapsed);
  }

  void Watch() {
    while (true) {
      {
        std::unique_lock lock(_mutex);
        if (_entries.empty()) {
          _earlier.wait(lock);
        } else {
          // Waits no shorter than this: a clock that is moved by hand may stand just before the time.
          const int64_t left = std::max<int64_t>(_entries.begin()->first - Now(), 100'000);
          _earlier.wait_for(lock, std::chrono::nanoseconds(left));
        }
      }
      Fire();
    }
  }

  std::recursive_mutex _firing;  // held while functions are called: one may move the clock again
  std::mutex _mutex;             // guards the members below
  std::condition_variable _earlier;
  Entries _entries;
  bool _hasThread = false;
};

}  // namespace

void detail::CallAfter(double milliseconds, std::function<void(bool)> f) {
  DelayList::Get().Add(milliseconds, std::move(f));
}

Task<> Delay(double milliseconds, CancelToken token) {
  TaskSource<> source;
  detail::CallAfter(milliseconds, [source](bool elapsed) mutable { elapsed ? source.TrySet() : source.TryCancel(); });
  auto cancelled = token.OnCancel([source]() mutable { source.TryCancel(); });
  co_await source.GetTask();
}

void tasks::FireDelays() {
  DelayList::Get().Fire();
}
void tasks::CancelDelays() {
  DelayList::Get().CancelAll();
}

}  // namespace engine
