#pragma once

#include <string_view>

#include "engine/scene/SceneObject.h"
#include "engine/types/FieldInfo.h"

namespace engine {

class Clip;
struct ClipEvent;

// Calls the described method of that name on every component of the object that has one; a method without a parameter
// gets no argument. False when no component has the method. To find out about a method without calling it, use
// TypeInfo::FindMethod.
bool CallByName(SceneObject& object, std::string_view name, const AnyValue& argument = {});

// The argument of a clip's event for a method with that type of parameter.
AnyValue ArgumentOf(const ClipEvent& event, MethodInfo::Argument kind);

// Calls the method of a clip's event, with the argument that fits. If no component has the method, logs an error, once
// for each clip and name.
void FireEvent(SceneObject& object, const Clip& clip, const ClipEvent& event);

}  // namespace engine
