#include "engine/log/ReadableName.h"

#include <cstdlib>
#include <memory>

#include <cxxabi.h>

namespace engine {

std::string ReadableName(const char* symbol) {
  std::unique_ptr<char, decltype(&std::free)> readable(abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr),
                                                       std::free);
  return readable ? readable.get() : symbol;
}

std::string SimpleClassName(const std::type_info& type) {
  std::string name = ReadableName(type.name());
  // Cuts off template arguments first, because they may have scopes of their own.
  const size_t scope = name.substr(0, name.find('<')).rfind("::");
  return scope == std::string::npos ? name : name.substr(scope + 2);
}

}  // namespace engine
