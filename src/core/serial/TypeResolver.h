#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/types/TypeRegistry.h"

namespace core {

// Maps the program's types to their 16-bit ids in files and messages. It is filled at the start, then any thread can
// read it.
class TypeResolver {
 public:
  explicit TypeResolver(engine::TypeRegistry& types = engine::TypeRegistry::Shared()) : _types(types) {}

  // Calls the library's function. Logs types whose id is already taken; these have no id.
  void RegisterAssembly(void (*registerTypes)(engine::TypeRegistry&));
  // Logs and ignores types without a type id text.
  void RegisterType(const engine::TypeInfo& type);

  // Returns TypeRegistry::kNoId for a type without an id.
  uint16_t ResolveIdByType(const engine::TypeInfo& type) const { return _types.IdOf(type); }
  // Returns null for an unknown id.
  const engine::TypeInfo* ResolveTypeById(uint16_t id) const { return _types.FindById(id); }

  const engine::TypeRegistry& Types() const { return _types; }

 private:
  void LogClashes();

  engine::TypeRegistry& _types;
  size_t _loggedClashes = 0;
};

}  // namespace core
