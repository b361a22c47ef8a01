/*
 * Declares the function that fills a type registry with the item operations.
 */
#pragma once

namespace engine {
class TypeRegistry;
}

namespace items {

void RegisterOperations(engine::TypeRegistry& r);

}  // namespace items
