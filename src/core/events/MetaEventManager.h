#pragma once

#include <functional>
#include <span>

#include "core/events/EventBus.h"
#include "core/events/EventHandlers.h"
#include "core/events/EventQueue.h"

namespace core {

class MetaEventManager;

class IMetaEventsSubscriber {
 public:
  virtual ~IMetaEventsSubscriber() = default;
  virtual void SubscribeToEvents(MetaEventManager& eventManager) = 0;
};

// The event bus of one account on the meta side. It has no frames: its owner has the events delivered when the work of
// a request is done, and delays count for nothing. One request at a time uses it.
class MetaEventManager final : public IEventPublisher, public IEventSubscriber {
 public:
  explicit MetaEventManager(std::span<IMetaEventsSubscriber* const> subscribers = {});

  // Delivers until nothing is left. Handlers may call it: the rest is then delivered before they go on.
  void ProcessEvents();

  void UnsubscribeByKey(UnsubscribeKey unsubscribeKey) override { _handlers.RemoveByKey(unsubscribeKey); }
  // Ends all subscriptions.
  void Dispose();

 protected:
  void Enqueue(SharedEvent eventArgs, float delay) override;
  void AddHandler(const engine::TypeInfo& type, Handler handler, UnsubscribeKey key) override;

 private:
  EventQueue<SharedEvent> _eventQueue;
  EventHandlers _handlers;
};

namespace MetaEventManagerUtils {

// How the rules of an account's features listen to its events, each given by the feature itself.
struct AccountEventHandlers {
  using Subscribe = std::function<void(MetaEventManager&)>;

  Subscribe DeathGift;
  // Gets also what to call when an event has moved a quest on.
  std::function<void(MetaEventManager&, std::function<void()> onUpdate)> Quest;
  Subscribe Inventory;
  Subscribe Notification;
  Subscribe Equipment;
};

// In the order of the fields, which all have to be there.
void SubscribeToEvents(MetaEventManager& eventManager, const AccountEventHandlers& handlers);

}  // namespace MetaEventManagerUtils
}  // namespace core
