/*
 * Looks up a clip event's function on components to learn its argument type, so that FireEvent can
 * call it without repeating that search.
 */
#include "battle/stage/animation/AnimationEventExtensions.h"

#include "engine/anim/Clip.h"

namespace battle {

std::optional<AnimationEventExtensions::ArgumentType> AnimationEventExtensions::GetArgumentType(
    const engine::ClipEvent& event, std::span<const std::unique_ptr<engine::Component>> components) {
  for (const auto& component : components) {
    const engine::MethodInfo* method = component->GetType().FindMethod(event.function);
    // A method without an argument doesn't end the search, as a later component may have one that
    // takes an argument.
    if (method && method->argument != ArgumentType::None) return method->argument;
  }
  return std::nullopt;
}

void AnimationEventExtensions::FireEvent(const engine::ClipEvent& event, engine::SceneObject& target,
                                         std::optional<ArgumentType> argumentType) {
  // No type counts as None.
  CallByName(target, event.function, ArgumentOf(event, argumentType.value_or(ArgumentType::None)));
}

}  // namespace battle
