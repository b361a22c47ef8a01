#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "core/events/EventBus.h"
#include "engine/base/OrderedMap.h"
#include "engine/log/Log.h"

namespace core {

// The subscriptions of an event bus. An event calls the handlers for its most basic class first and those for its own
// class last, in the order of subscription; abstract classes are skipped. Handlers may subscribe and unsubscribe during
// the delivery.
class EventHandlers {
 public:
  using Handler = std::function<void(const GameEventArgs&)>;

  explicit EventHandlers(engine::Logger logger) : _logger(logger) {}
  EventHandlers(const EventHandlers&) = delete;
  EventHandlers& operator=(const EventHandlers&) = delete;

  void Add(const engine::TypeInfo& type, Handler handler, UnsubscribeKey key);
  void RemoveByKey(UnsubscribeKey key);
  void Clear();

  void Deliver(const GameEventArgs& eventArgs);

  size_t KeysCount() const { return _byKey.Count(); }
  // The class names of all keys, each followed by "; ".
  std::string KeyTypes() const;

 private:
  struct Entry {
    Handler handler;
    bool isRemoved = false;  // will be removed when no event is being delivered
  };
  using List = std::vector<std::unique_ptr<Entry>>;
  struct Key {
    UnsubscribeKey key;
    std::vector<Entry*> entries;
  };

  void Deliver(const GameEventArgs& eventArgs, const engine::TypeInfo& type);
  void EraseRemoved();

  const engine::Logger _logger;
  std::unordered_map<const engine::TypeInfo*, List> _byType;  // references to the lists stay valid
  engine::OrderedMap<const void*, Key> _byKey;
  int _deliveries = 0;  // nested deliveries in progress
  bool _hasRemoved = false;
};

}  // namespace core
