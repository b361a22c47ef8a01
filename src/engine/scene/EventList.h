#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/types/AnyValue.h"

namespace engine {

class Component;

// What a template has an event do: call a method of a component by its described name.
struct EventCall {
  ENGINE_RECORD(EventCall)
  Ref<Component> target;
  std::string method;
  AnyValue argument;  // null: the event's own value, for methods that take one
};

// An event of a component that templates can wire up:
//
//   "_onClick": [ {"ref": "view", "call": "Select", "argument": 3} ]
//
// Code adds listeners, too; those aren't copied with the component.
class EventList {
 public:
  ENGINE_RECORD(EventList)

  void Add(const RefTarget* receiver, std::function<void()> f) { _listeners.Add(receiver, std::move(f)); }
  void Remove(const RefTarget* receiver) { _listeners.Remove(receiver); }
  // The calls of the template first, in file order.
  void Raise(const AnyValue& value = {}) const;

  const std::vector<EventCall>& Calls() const { return _calls; }

 private:
  std::vector<EventCall> _calls;
  HandlerList<> _listeners;
};

}  // namespace engine
