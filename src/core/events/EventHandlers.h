#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "core/events/EventBus.h"
#include "engine/base/OrderedMap.h"
#include "engine/log/Log.h"

namespace core {

// The subscriptions of an event bus, and how an event finds its handlers: those of the most basic class of the event
// first, its own last, abstract classes left out, each in the order of subscription. Handlers may subscribe and
// unsubscribe anybody meanwhile.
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
  // The class names of all keys, each with "; " behind it.
  std::string KeyTypes() const;

 private:
  struct Entry {
    Handler handler;
    bool isRemoved = false;  // taken out when no event is being delivered
  };
  using List = std::vector<std::unique_ptr<Entry>>;
  struct Key {
    UnsubscribeKey key;
    std::vector<Entry*> entries;
  };

  void Deliver(const GameEventArgs& eventArgs, const engine::TypeInfo& type);
  void EraseRemoved();

  const engine::Logger _logger;
  std::unordered_map<const engine::TypeInfo*, List> _byType;  // its lists stay where they are
  engine::OrderedMap<const void*, Key> _byKey;
  int _deliveries = 0;  // under way, one within the other
  bool _hasRemoved = false;
};

}  // namespace core
