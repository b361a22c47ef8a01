/*
 * Calls methods of components by their described name, for direct callers and for clip events.
 * CallAll walks through the components and asks for an argument per method, so one event can reach
 * methods with different types of parameters.
 */
#include "engine/anim/CallByName.h"

#include <set>

#include "engine/anim/Clip.h"
#include "engine/log/Log.h"
#include "engine/scene/ComponentLife.h"
#include "engine/types/FieldInfo.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Animation");

template <class F>
bool CallAll(SceneObject& object, std::string_view name, F argumentFor) {
  bool isFound = false;
  for (size_t i = 0; i < object.Components().size(); ++i) {  // calls may add and remove components
    Component& component = *object.Components()[i];
    const MethodInfo* method = component.GetType().FindMethod(name);
    if (!method) continue;
    // Set before the call: what counts is that the method exists, not what it does.
    isFound = true;
    // The view may lack a terminating zero, so it is copied; the copy lives until the call has
    // returned.
    ComponentLife::Call(component, std::string(name).c_str(),
                        [&] { method->Call(dynamic_cast<void*>(&component), argumentFor(*method)); });
  }
  return isFound;
}

}  // namespace

bool CallByName(SceneObject& object, std::string_view name, const AnyValue& argument) {
  return CallAll(object, name, [&](const MethodInfo&) { return argument; });
}

AnyValue ArgumentOf(const ClipEvent& event, MethodInfo::Argument kind) {
  switch (kind) {
    case MethodInfo::Argument::None:
      return {};
    case MethodInfo::Argument::Int:
      return event.intValue;
    case MethodInfo::Argument::Float:
      return event.floatValue;
    case MethodInfo::Argument::Text:
      return event.text;
    case MethodInfo::Argument::Object:
      break;
  }
  auto* object = const_cast<SettingsAsset*>(event.object.Get());
  // An event without an object gives an empty argument.
  if (!object) return {};
  // Shares no ownership: the clip owns the object.
  return AnyValue::Object{std::shared_ptr<void>(std::shared_ptr<void>(), dynamic_cast<void*>(object)),
                          &object->GetType()};
}

void FireEvent(SceneObject& object, const Clip& clip, const ClipEvent& event) {
  if (CallAll(object, event.function, [&](const MethodInfo& method) { return ArgumentOf(event, method.argument); }))
    return;
  // Shared by all objects: once a clip's event is reported for one object, others that lack the
  // method stay silent.
  static std::set<std::pair<std::string, std::string>> told;
  if (told.emplace(clip.Name(), event.function).second)
    kLog.Error("Nobody on {Object} hears the event {Function} of clip {Clip}", object.Path(), event.function,
               clip.Name());
}

}  // namespace engine
