/*
 * Stores event handlers by event class and by owner, and calls them for an event. The lists in
 * _byType own the entries, while _byKey only points to them, so that all handlers of an owner are
 * found at once. Removal marks entries and erases them when no delivery is running, because a
 * handler may unsubscribe itself while it is being called.
 */
#include "core/events/EventHandlers.h"

#include <utility>

#include "core/utils/CheckUtils.h"

namespace core {

void EventHandlers::Add(const engine::TypeInfo& type, Handler handler, UnsubscribeKey key) {
  CheckUtils::ParameterIsNotNullOrThrow(handler, "eventHandler");
  CheckUtils::ParameterIsNotNullOrThrow(key.Object(), "eventHandlerUnsubscribeKey");
  Entry* entry = _byType[&type].emplace_back(new Entry{std::move(handler)}).get();
  Key* known = _byKey.Find(key.Object());
  if (!known) known = &_byKey.Set(key.Object(), {key, {}});
  known->entries.push_back(entry);
}

void EventHandlers::RemoveByKey(UnsubscribeKey key) {
  const Key* known = _byKey.Find(key.Object());
  if (!known) return;
  for (Entry* entry : known->entries) entry->isRemoved = true;
  _logger.Info("Unsubscribed {UnsubscribedHandlersCount} events by key {UnsubscribeKey}", known->entries.size(),
               known->key.TypeName());
  // Goes before EraseRemoved, which would leave the pointers in known dangling, and after the log
  // line, which still reads known.
  _byKey.Erase(key.Object());
  _hasRemoved = true;
  if (!_deliveries) EraseRemoved();
}

void EventHandlers::Clear() {
  for (auto& [type, list] : _byType)
    for (const std::unique_ptr<Entry>& entry : list) entry->isRemoved = true;
  _byKey.Clear();
  _hasRemoved = true;
  if (!_deliveries) EraseRemoved();
}

void EventHandlers::Deliver(const GameEventArgs& eventArgs) {
  ++_deliveries;
  // Runs even if a handler throws. With one event delivered inside another, _deliveries goes from
  // 2 to 1 to 0, and the erasing waits for 0.
  const engine::ScopeGuard leave([this] {
    if (!--_deliveries && _hasRemoved) EraseRemoved();
  });
  Deliver(eventArgs, eventArgs.GetType());
}

void EventHandlers::Deliver(const GameEventArgs& eventArgs, const engine::TypeInfo& type) {
  if (const engine::TypeInfo* base = type.Base()) Deliver(eventArgs, *base);
  if (type.IsAbstract()) return;
  const auto found = _byType.find(&type);
  if (found == _byType.end()) return;
  // Iterates by index, because handlers may add others to the list.
  const List& list = found->second;
  // Reads the size anew each time, so a handler added for this class during the delivery is called
  // too. Growth of the list moves the pointers, not the entries, so entry stays valid.
  for (size_t i = 0; i < list.size(); ++i) {
    const Entry& entry = *list[i];
    if (!entry.isRemoved) entry.handler(eventArgs);
  }
}

void EventHandlers::EraseRemoved() {
  // Reset first, so that a removal from a handler's destructor below can set it anew.
  _hasRemoved = false;
  // Destroys removed handlers last: objects that they own may unsubscribe other handlers in their destructors.
  List removed;
  for (auto& [type, list] : _byType)
    std::erase_if(list, [&](std::unique_ptr<Entry>& entry) {
      if (!entry->isRemoved) return false;
      removed.push_back(std::move(entry));
      return true;
    });
}

std::string EventHandlers::KeyTypes() const {
  std::string types;
  for (const auto& [object, key] : _byKey) types += key.key.TypeName() + "; ";
  return types;
}

}  // namespace core
