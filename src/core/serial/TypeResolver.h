#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/types/TypeRegistry.h"

namespace core {

// Says which of the program's types has which 16-bit id, in files and messages. Filled at start, then read on any
// thread.
class TypeResolver {
 public:
  explicit TypeResolver(engine::TypeRegistry& types = engine::TypeRegistry::Shared()) : _types(types) {}

  // Calls the library's function. Types whose id is taken are logged: they have none.
  void RegisterAssembly(void (*registerTypes)(engine::TypeRegistry&));
  // Types without a type id text are logged and left out.
  void RegisterType(const engine::TypeInfo& type);

  // TypeRegistry::kNoId for one that has none.
  uint16_t ResolveIdByType(const engine::TypeInfo& type) const { return _types.IdOf(type); }
  // Null when there is none.
  const engine::TypeInfo* ResolveTypeById(uint16_t id) const { return _types.FindById(id); }

  const engine::TypeRegistry& Types() const { return _types; }

 private:
  void LogClashes();

  engine::TypeRegistry& _types;
  size_t _loggedClashes = 0;
};

}  // namespace core
