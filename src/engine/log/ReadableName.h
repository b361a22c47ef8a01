#pragma once

#include <string>
#include <typeinfo>

namespace engine {

// A name of the compiler's as it stands in the source: "engine::Guid::New()".
std::string ReadableName(const char* symbol);

// "ShopManager" for engine::ShopManager.
std::string SimpleClassName(const std::type_info& type);

}  // namespace engine
