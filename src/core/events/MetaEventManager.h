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

// The event bus of one account on the meta server. Has no frames: its owner calls ProcessEvents at the end of a
// request, and delays are ignored. Only one request at a time may use it.
class MetaEventManager final : public IEventPublisher, public IEventSubscriber {
 public:
  explicit MetaEventManager(std::span<IMetaEventsSubscriber* const> subscribers = {});

  // Delivers events until none are left. Handlers may call it: then the other events are delivered inside that call.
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

// The functions by which an account's features subscribe to its events. Each feature provides its own.
struct AccountEventHandlers {
  using Subscribe = std::function<void(MetaEventManager&)>;

  Subscribe DeathGift;
  // `onUpdate` has to be called when an event has advanced a quest.
  std::function<void(MetaEventManager&, std::function<void()> onUpdate)> Quest;
  Subscribe Inventory;
  Subscribe Notification;
  Subscribe Equipment;
};

// Calls the functions in the order of the fields. All of them have to be set.
void SubscribeToEvents(MetaEventManager& eventManager, const AccountEventHandlers& handlers);

}  // namespace MetaEventManagerUtils
}  // namespace core
