#pragma once

#include <algorithm>
#include <atomic>
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/tasks/Task.h"

// Functions that run work on the main thread, on the worker pool, or on a thread for long jobs. All of them are usable
// on any thread.

namespace engine {

// Calls f on the main thread in step 1 of the next frame, in the order of posting.
void PostToMain(std::function<void()> f);

bool IsMainThread();

namespace detail {

template <class T>
struct JobResult {
  using Type = T;
  static constexpr bool kIsTask = false;
};
template <class T>
struct JobResult<Task<T>> {
  using Type = T;
  static constexpr bool kIsTask = true;
};
template <class F, class... Args>
using JobOf = JobResult<std::invoke_result_t<F&, Args...>>;

template <class T, class F>
struct ParallelWork {
  std::vector<T> list;
  F f;
  std::vector<std::exception_ptr> failures;
  std::atomic<size_t> next{0};
};

// Keeps the function object of a coroutine, which the coroutine uses until its end, perhaps after the end of its
// starter. Destroying this object stops the coroutine.
template <class T>
class StartedJob {
 public:
  template <class F>
  explicit StartedJob(std::shared_ptr<F> f) : _task((*f)()) {
    KeepWith(_task, std::move(f));
  }
  StartedJob(const StartedJob&) = delete;
  StartedJob& operator=(const StartedJob&) = delete;
  ~StartedJob() { _task.Stop(); }

  const Task<T>& GetTask() const { return _task; }

 private:
  Task<T> _task;
};

// Processes one element after the other until none is left.
template <class T, class F>
Task<> TakeShare(std::shared_ptr<ParallelWork<T, F>> work) {
  co_await GoTo(Home::Pool);
  for (size_t i; (i = work->next++) < work->list.size();) {
    try {
      if constexpr (JobOf<F, T&>::kIsTask) {
        co_await work->f(work->list[i]);
      } else {
        work->f(work->list[i]);
      }
    } catch (...) {
      work->failures[i] = std::current_exception();
    }
  }
}

}  // namespace detail

// Runs f on a pool of max(4, processors) threads. f may be a coroutine. Use shared pointers for its data, because no
// owner ends it. Never block in it: all delays and responses need the same few threads.
template <class F>
Task<typename detail::JobOf<F>::Type> RunOnWorker(F f) {
  co_await detail::GoTo(detail::Home::Pool);
  if constexpr (detail::JobOf<F>::kIsTask) {
    detail::StartedJob<typename detail::JobOf<F>::Type> job(std::make_shared<F>(std::move(f)));
    co_return co_await job.GetTask();
  } else {
    co_return f();
  }
}

// Runs a long or blocking function on a separate thread. At most 8 run at the same time, the others wait. The name is
// for the log, if the job delays the end of the process.
template <class F>
Task<typename detail::JobOf<F>::Type> RunLong(std::string name, F f) {
  static_assert(!detail::JobOf<F>::kIsTask, "coroutines belong to RunOnWorker");
  co_await detail::GoTo(detail::Home::Long, std::move(name));
  co_return f();
}

// Calls f (a function or a coroutine) for each element on the worker pool, at most `limit` at the same time, starting
// in the order of the list. Waits for all, then throws the first failure in the order of the list.
template <class T, class F>
Task<> ForEachParallel(std::vector<T> list, int limit, F f) {
  const size_t count = list.size();
  auto work = std::make_shared<detail::ParallelWork<T, F>>(std::move(list), std::move(f),
                                                           std::vector<std::exception_ptr>(count));
  std::vector<AnyTask> shares;
  for (size_t i = 0; i < count && i < static_cast<size_t>(std::max(limit, 1)); ++i)
    shares.push_back(detail::TakeShare(work));
  co_await WhenAll(std::move(shares));
  for (const std::exception_ptr& failure : work->failures)
    if (failure) std::rethrow_exception(failure);
}

}  // namespace engine
