#pragma once

namespace engine {
class TypeRegistry;
}

namespace battle {

// This library's described types that files, messages or code find by id or name.
void RegisterTypes(engine::TypeRegistry& r);

}  // namespace battle
