#pragma once

#include <memory>
#include <optional>
#include <span>

#include "engine/anim/CallByName.h"

// For components that play clips themselves and raise the clips' events: get the argument type of each event once, then
// pass it to FireEvent.
namespace battle::AnimationEventExtensions {

using ArgumentType = engine::MethodInfo::Argument;

// The argument type of the event's first method that takes an argument.
std::optional<ArgumentType> GetArgumentType(const engine::ClipEvent& event,
                                            std::span<const std::unique_ptr<engine::Component>> components);
void FireEvent(const engine::ClipEvent& event, engine::SceneObject& target, std::optional<ArgumentType> argumentType);

}  // namespace battle::AnimationEventExtensions
