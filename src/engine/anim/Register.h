/*
 * Declares the call that adds the animation types to a registry.
 */
#pragma once

namespace engine {

class TypeRegistry;

void RegisterAnimationTypes(TypeRegistry& r);

}  // namespace engine
