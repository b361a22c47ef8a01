#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/types/AnyValue.h"

namespace engine {

class Component;

// A call that a template adds to an event: a described method of a component.
struct EventCall {
  ENGINE_RECORD(EventCall)
  Ref<Component> target;
  std::string method;
  AnyValue argument;  // null: the event's own value, if the method has a parameter
};

// An event of a component, to which templates can add calls:
//
//   "_onClick": [ {"ref": "view", "call": "Select", "argument": 3} ]
//
// Code can add listeners, too; these aren't copied with the component.
class EventList {
 public:
  ENGINE_RECORD(EventList)

  void Add(const RefTarget* receiver, std::function<void()> f) { _listeners.Add(receiver, std::move(f)); }
  void Remove(const RefTarget* receiver) { _listeners.Remove(receiver); }
  // Runs the template's calls first, in the order of the file.
  void Raise(const AnyValue& value = {}) const;

  const std::vector<EventCall>& Calls() const { return _calls; }

 private:
  std::vector<EventCall> _calls;
  HandlerList<> _listeners;
};

}  // namespace engine
