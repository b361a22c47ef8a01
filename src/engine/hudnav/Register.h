/*
 * Declares the function that adds the navigation HUD's types to a registry.
 */
#pragma once

namespace engine {

class TypeRegistry;

void RegisterNavigationHudTypes(TypeRegistry& r);

}  // namespace engine
