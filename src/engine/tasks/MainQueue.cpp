#include "engine/tasks/MainQueue.h"

#include <atomic>
#include <thread>

#include "engine/log/Log.h"
#include "engine/tasks/TaskHost.h"
#include "engine/tasks/WorkerPool.h"
#include "engine/tasks/Workers.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Tasks");

std::atomic<std::thread::id> mainThread;

}  // namespace

namespace detail {

MainQueue& MainQueue::Get() {
  static MainQueue& queue = *new MainQueue();
  return queue;
}

void MainQueue::Post(std::function<void()> f) {
  std::lock_guard lock(_mutex);
  _posted.emplace_back(std::move(f));
}

void MainQueue::Post(TaskCell& coroutine) {
  std::lock_guard lock(_mutex);
  _posted.emplace_back(coroutine);
}

void MainQueue::Run() {
  std::vector<Entry> entries = std::move(_running);  // to reuse its memory
  {
    std::lock_guard lock(_mutex);
    entries.swap(_posted);
  }
  for (Entry& entry : entries) {
    if (entry.coroutine) {
      std::exchange(entry.coroutine, {})->Resume();
      continue;
    }
    try {
      entry.function();
    } catch (...) {
      kLog.Error(std::current_exception(), "A function posted to the main thread failed");
    }
    entry.function = nullptr;  // frees what the function holds now, not after the last one
  }
  entries.clear();
  _running = std::move(entries);
}

void MainQueue::Clear() {
  std::vector<Entry> entries;
  {
    std::lock_guard lock(_mutex);
    entries.swap(_posted);
  }
  for (Entry& entry : entries)
    if (entry.coroutine) entry.coroutine->Stop();
}

}  // namespace detail

void PostToMain(std::function<void()> f) {
  detail::MainQueue::Get().Post(std::move(f));
}

// Until a frame host has claimed a thread, every thread but our workers counts as the main thread.
bool IsMainThread() {
  const std::thread::id main = mainThread.load(std::memory_order_relaxed);
  return main == std::thread::id() ? !detail::WorkerPool::IsWorker() : main == std::this_thread::get_id();
}

void tasks::ClaimMainThread() {
  mainThread = std::this_thread::get_id();
}

}  // namespace engine
