#pragma once

#include <string_view>

#include "engine/scene/SceneObject.h"
#include "engine/types/FieldInfo.h"

namespace engine {

class Clip;
struct ClipEvent;

// Calls the described method of that name on every component of the object that has it; a method without parameter gets
// no argument. False when no component has it. Whether a class has it, and with which argument, is told by
// TypeInfo::FindMethod, which calls nothing.
bool CallByName(SceneObject& object, std::string_view name, const AnyValue& argument = {});

// What an event of a clip has for a method that takes that kind of argument.
AnyValue ArgumentOf(const ClipEvent& event, MethodInfo::Argument kind);

// The same for an event of a clip, which has an argument for each kind of method. Nobody there to hear it is an Error,
// once for each clip and name.
void FireEvent(SceneObject& object, const Clip& clip, const ClipEvent& event);

}  // namespace engine
