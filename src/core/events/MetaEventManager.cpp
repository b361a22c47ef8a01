#include "core/events/MetaEventManager.h"

#include <utility>

#include "engine/base/Error.h"

namespace core {

namespace {

const engine::Logger kLog = engine::Logger::Get("MetaEventManager");

}

MetaEventManager::MetaEventManager(std::span<IMetaEventsSubscriber* const> subscribers) : _handlers(kLog) {
  for (IMetaEventsSubscriber* subscriber : subscribers) subscriber->SubscribeToEvents(*this);
}

void MetaEventManager::ProcessEvents() {
  while (!_eventQueue.IsEmpty()) {
    const SharedEvent event = _eventQueue.Take();
    _handlers.Deliver(*event);
  }
}

void MetaEventManager::Dispose() {
  _handlers.Clear();
  kLog.Info("Unsubscribed all event handlers");
}

void MetaEventManager::Enqueue(SharedEvent eventArgs, float) {
  if (!eventArgs) throw engine::ArgumentNull("eventArgs");
  _eventQueue.Push(std::move(eventArgs));
}

void MetaEventManager::AddHandler(const engine::TypeInfo& type, Handler handler, UnsubscribeKey key) {
  _handlers.Add(type, std::move(handler), key);
}

void MetaEventManagerUtils::SubscribeToEvents(MetaEventManager& eventManager, const AccountEventHandlers& handlers) {
  handlers.DeathGift(eventManager);
  handlers.Quest(eventManager, [&eventManager] { eventManager.ProcessEvents(); });
  handlers.Inventory(eventManager);
  handlers.Notification(eventManager);
  handlers.Equipment(eventManager);
}

}  // namespace core
