/*
 * Declares the function that adds the tween types to a registry.
 */
#pragma once

namespace engine {

class TypeRegistry;

void RegisterTweenTypes(TypeRegistry& r);

}  // namespace engine
