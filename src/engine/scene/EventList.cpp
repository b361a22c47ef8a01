/*
 * Raises an event by calling the described methods on their target components, in list order, and
 * then the listeners added in code.
 */
#include "engine/scene/EventList.h"

#include "engine/scene/ComponentLife.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/FieldInfo.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void EventCall::Describe(TypeBuilder<EventCall>& t) {
  t.Field("target", &EventCall::target);
  t.Field("method", &EventCall::method);
  t.Field("argument", &EventCall::argument);
}

void EventList::Describe(TypeBuilder<EventList>& t) {
  t.Field("calls", &EventList::_calls);
}

void EventList::Raise(const AnyValue& value) const {
  for (const EventCall& call : _calls) {
    Component* target = call.target.Get();
    const MethodInfo* method = target ? target->GetType().FindMethod(call.method) : nullptr;
    // A call whose target is gone or lacks the method is skipped without a message.
    if (!method) continue;
    const AnyValue& argument = call.argument.IsNull() ? value : call.argument;
    // The cast gives the start of the whole object, which can differ from the address of its
    // Component part.
    ComponentLife::Call(*target, call.method.c_str(), [&] { method->Call(dynamic_cast<void*>(target), argument); });
  }
  _listeners.Raise();
}

}  // namespace engine
