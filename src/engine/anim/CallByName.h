#pragma once

#include <string_view>

#include "engine/scene/SceneObject.h"
#include "engine/types/AnyValue.h"

namespace engine {

// Calls the described method of that name on every component of the object that has it, as the events of clips do. A
// method without parameter gets none. False when no component has it. Whether a class has it, and with which argument,
// TypeInfo::FindMethod tells without calling anything.
bool CallByName(SceneObject& object, std::string_view name, const AnyValue& argument = {});

struct ClipEvent;
// The same for an event, which has an argument for each kind of method.
bool CallByName(SceneObject& object, const ClipEvent& event);

}  // namespace engine
