#pragma once

#include <string>
#include <typeinfo>

namespace engine {

// Converts a compiler's symbol to the name in the source: "engine::Guid::New()".
std::string ReadableName(const char* symbol);

// The class name without namespaces: "ShopManager" for engine::ShopManager.
std::string SimpleClassName(const std::type_info& type);

}  // namespace engine
