#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

namespace engine {

// Keeps a handler subscribed; ends it when destroyed, from any thread. The event may be gone by then.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::shared_ptr<std::atomic<bool>> alive) : _alive(std::move(alive)) {}
  Subscription(Subscription&&) = default;
  Subscription& operator=(Subscription&& other) noexcept {
    if (this != &other) {
      End();
      _alive = std::move(other._alive);
    }
    return *this;
  }
  ~Subscription() { End(); }

  void End() {
    if (_alive) _alive->store(false);
    _alive.reset();
  }
  bool IsActive() const { return _alive != nullptr; }

 private:
  std::shared_ptr<std::atomic<bool>> _alive;
};

// A list of handlers, called at once on the raising thread in the order of subscription. Raising walks the list as
// it was at the call: handlers that ended meanwhile are passed over, new ones first hear the next raise.
template <class... Args>
class Event {
 public:
  using Handler = std::function<void(Args...)>;

  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  [[nodiscard]] Subscription Subscribe(Handler handler) {
    auto alive = std::make_shared<std::atomic<bool>>(true);
    std::lock_guard lock(_mutex);
    auto next = std::make_shared<List>();
    if (_entries) {
      next->reserve(_entries->size() + 1);
      for (const auto& entry : *_entries)
        if (entry.alive->load()) next->push_back(entry);
    }
    next->push_back({alive, std::make_shared<Handler>(std::move(handler))});
    _entries = std::move(next);
    return Subscription(std::move(alive));
  }

  void Raise(Args... args) const {
    std::shared_ptr<const List> entries;
    {
      std::lock_guard lock(_mutex);
      entries = _entries;
    }
    if (!entries) return;
    for (const auto& entry : *entries)
      if (entry.alive->load()) (*entry.handler)(args...);
  }

  bool HasHandlers() const {
    std::lock_guard lock(_mutex);
    if (_entries)
      for (const auto& entry : *_entries)
        if (entry.alive->load()) return true;
    return false;
  }

 private:
  struct Entry {
    std::shared_ptr<std::atomic<bool>> alive;
    std::shared_ptr<Handler> handler;
  };
  using List = std::vector<Entry>;

  mutable std::mutex _mutex;
  std::shared_ptr<const List> _entries;
};

}  // namespace engine
