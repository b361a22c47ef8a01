/*
 * Declares the function that registers the UI's types.
 */
#pragma once

namespace engine {

// The name is enough here, as the function takes a reference.
class TypeRegistry;

void RegisterUiTypes(TypeRegistry& r);

}  // namespace engine
