#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

namespace engine {

// A handler's subscription to an event. Destroying it ends the subscription, on any thread. The event may already be
// destroyed then.
class Subscription {
 public:
  Subscription() = default;
  // The flag is a part of the object that owns the handler.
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
    // Cleared first, because the handler may own this object.
    if (const auto alive = std::exchange(_alive, nullptr)) alive->store(false);
  }
  bool IsActive() const { return _alive != nullptr; }

 private:
  std::shared_ptr<std::atomic<bool>> _alive;
};

// A list of handlers. Raising the event calls them at once on the same thread, in the order of subscription. Handlers
// that unsubscribe meanwhile are skipped, new ones are called from the next raise on. Handlers may end any
// subscription, even their own, and destroy the event.
template <class... Args>
class Event {
 public:
  using Handler = std::function<void(Args...)>;

  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  [[nodiscard]] Subscription Subscribe(Handler handler) {
    auto entry = std::make_shared<Entry>(std::move(handler));
    std::lock_guard lock(_mutex);
    auto next = std::make_shared<List>();
    if (_entries) {
      next->reserve(_entries->size() + 1);
      for (const auto& old : *_entries)
        if (!old.expired()) next->push_back(old);
    }
    next->push_back(entry);
    _entries = std::move(next);
    std::atomic<bool>* alive = &entry->alive;
    return Subscription({std::move(entry), alive});
  }

  void Raise(Args... args) const {
    const auto entries = Entries();
    if (!entries) return;
    for (const auto& weak : *entries)
      if (const auto entry = weak.lock(); entry && entry->alive) entry->handler(args...);
  }

 private:
  struct Entry {
    explicit Entry(Handler f) : handler(std::move(f)) {}
    std::atomic<bool> alive = true;  // an ended entry may live on until a running call has finished
    Handler handler;
  };
  using List = std::vector<std::weak_ptr<Entry>>;  // owned by the subscriptions

  std::shared_ptr<const List> Entries() const {
    std::lock_guard lock(_mutex);
    return _entries;
  }

  mutable std::mutex _mutex;
  std::shared_ptr<const List> _entries;
};

}  // namespace engine
