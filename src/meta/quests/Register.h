/*
 * Declares the function that adds the quest types to a registry.
 */
#pragma once

namespace engine {
class TypeRegistry;
}

namespace meta {

void RegisterQuestTypes(engine::TypeRegistry& r);

}  // namespace meta
