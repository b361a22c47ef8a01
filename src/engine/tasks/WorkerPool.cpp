/*
 * Runs queued coroutines on detached threads that start as work arrives and are then reused. Post
 * queues a coroutine and wakes or starts a thread; each thread loops in Work, which takes the
 * oldest entry, resumes it and then strikes it off the running list. One mutex guards the queue,
 * the running list and the counters, but isn't held while a coroutine runs, so a coroutine may
 * post others.
 */
#include "engine/tasks/WorkerPool.h"

#include <algorithm>
#include <thread>

#include <pthread.h>

#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "engine/tasks/TaskHost.h"

namespace engine {

namespace detail {

namespace {

const Logger kLog = Logger::Get("Tasks");

// Aligned, because some linkers now and then make a program that can't be loaded when its thread-local data is
// narrower.
alignas(8) thread_local bool isWorker = false;

}  // namespace

WorkerPool& WorkerPool::Short() {
  static WorkerPool& pool = *new WorkerPool("worker", std::max(4u, std::thread::hardware_concurrency()));
  return pool;
}

WorkerPool& WorkerPool::Long() {
  static WorkerPool& pool = *new WorkerPool("long job", 8);
  return pool;
}

bool WorkerPool::IsWorker() {
  return isWorker;
}

void WorkerPool::Post(TaskCell& coroutine) {
  std::lock_guard lock(_mutex);
  _queue.emplace_back(&coroutine);
  // The queue already contains the new entry. With 2 idle threads and 2 entries, waking one is
  // enough; a third entry starts a thread, unless the pool is full. A woken thread counts as idle
  // until it has the mutex again, so a mere check for idle threads would count it twice.
  if (_idle >= _queue.size() || _threads == _mostThreads) {
    _posted.notify_one();
  } else {
    ++_threads;
    std::thread([this] { Work(); }).detach();
  }
}

void WorkerPool::Work() {
  isWorker = true;
  pthread_setname_np(pthread_self(), _name.c_str());
  if (!RestoreFloatMode()) kLog.Error("A worker began with inexact floats; they are exact again");
  while (CellRef<TaskCell> coroutine = TakeNext()) {
    coroutine->Resume();
    OnReturned(*coroutine.Get());
  }
}

CellRef<TaskCell> WorkerPool::TakeNext() {
  std::unique_lock lock(_mutex);
  ++_idle;
  _posted.wait(lock, [this] { return !_queue.empty() || _ending; });
  --_idle;
  // Even while the pool is ending, a thread leaves only when the queue is empty, so jobs that were
  // posted before still run.
  if (_queue.empty()) {
    --_threads;
    _threadEnded.notify_all();
    return {};
  }
  CellRef<TaskCell> coroutine = std::move(_queue.front());
  _queue.pop_front();
  // A plain pointer is enough, because Work calls OnReturned before it lets go of its CellRef.
  _running.push_back(coroutine.Get());
  return coroutine;
}

void WorkerPool::OnReturned(TaskCell& coroutine) {
  std::lock_guard lock(_mutex);
  _running.erase(std::find(_running.begin(), _running.end(), &coroutine));
}

std::vector<std::string> WorkerPool::End(std::chrono::steady_clock::time_point deadline) {
  std::unique_lock lock(_mutex);
  _ending = true;
  _posted.notify_all();
  _threadEnded.wait_until(lock, deadline, [this] { return _threads == 0; });
  // Threads that missed the deadline find an open pool when they return and wait for work again.
  _ending = false;
  std::vector<std::string> names;
  for (const TaskCell* coroutine : _running)
    names.push_back(coroutine->JobName().empty() ? _name : coroutine->JobName());
  return names;
}

}  // namespace detail

std::vector<std::string> tasks::EndWorkers(double seconds) {
  const auto deadline =
      std::chrono::steady_clock::now() +
      std::chrono::duration_cast<std::chrono::steady_clock::duration>(std::chrono::duration<double>(seconds));
  // Both pools share one point in time: if the first needs 2 of 3 seconds, 1 is left for the
  // second.
  std::vector<std::string> late = detail::WorkerPool::Short().End(deadline);
  for (std::string& name : detail::WorkerPool::Long().End(deadline)) late.push_back(std::move(name));
  return late;
}

}  // namespace engine
