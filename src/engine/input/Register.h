/*
 * Declares one function for input types, with TypeRegistry only forward-declared.
 */
#pragma once

namespace engine {

class TypeRegistry;

void RegisterInputTypes(TypeRegistry& r);

}  // namespace engine
