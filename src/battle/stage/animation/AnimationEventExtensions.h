#pragma once

#include <memory>
#include <optional>
#include <span>

#include "engine/anim/CallByName.h"

// For those who play clips themselves and raise the events of these: they ask once for the types, then fire each event
// with its own.
namespace battle::AnimationEventExtensions {

using ArgumentType = engine::MethodInfo::Argument;

// Of the first method that the event names and that takes an argument. Those without are called on the way, once.
std::optional<ArgumentType> GetArgumentType(const engine::ClipEvent& event,
                                            std::span<const std::unique_ptr<engine::Component>> components);
void FireEvent(const engine::ClipEvent& event, engine::SceneObject& target, std::optional<ArgumentType> argumentType);

}  // namespace battle::AnimationEventExtensions
