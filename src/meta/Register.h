#pragma once

namespace engine {
class TypeRegistry;
}

namespace meta {

// This library's described types that files, messages or code find by id or name.
void RegisterTypes(engine::TypeRegistry& r);

}  // namespace meta
