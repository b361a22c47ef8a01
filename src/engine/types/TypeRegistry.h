#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace engine {

// The program's described types, by id, name and module. Each library has a function that adds its types in a fixed
// order, and the program calls these functions at its start:
//
//   void RegisterTypes(engine::TypeRegistry& r) {
//     r.Module("items");
//     r.Add<AbstractFilter, ItemListFilterGroup>();
//   }
//
// Searches use the order of addition. After Freeze() the registry can't change, and any thread may read it.
class TypeRegistry {
 public:
  static constexpr uint16_t kNoId = 0xFFFF;

  // The program's registry, which serializers use by default.
  static TypeRegistry& Shared();
  // Calculates the 16-bit id from a type id text.
  static uint16_t ComputeId(std::string_view typeIdText);

  // Sets the module for the types that are added from here on.
  void Module(std::string_view name) { _module = name; }
  template <class... T>
  void Add() {
    (Add(TypeOf<T>()), ...);
  }
  // Does nothing for a type that was already added. A type whose id is already taken gets none.
  void Add(const TypeInfo& type);
  void Freeze();

  // A type that got no id, and the type that already has the same id.
  struct Clash {
    const TypeInfo* refused;
    const TypeInfo* holder;
  };
  std::span<const Clash> Clashes() const { return _clashes; }

  uint16_t IdOf(const TypeInfo& type) const;  // kNoId for a type without an id
  // These functions return null when there is no such type.
  const TypeInfo* FindById(uint16_t id) const;
  const TypeInfo* FindByName(std::string_view name) const;
  // The first class below `base` whose name ends with that text.
  const TypeInfo* FindByNameEnd(const TypeInfo& base, std::string_view text) const;

  std::span<const TypeInfo* const> Types() const { return _types; }
  std::vector<const TypeInfo*> TypesOf(std::string_view module) const;
  // The classes that derive from `base` or implement it, without `base` itself.
  std::vector<const TypeInfo*> DerivedFrom(const TypeInfo& base, bool withAbstract = false) const;

 private:
  struct Entry {
    std::string module;
    uint16_t id;
  };

  std::string _module;
  std::vector<const TypeInfo*> _types;
  std::unordered_map<const TypeInfo*, Entry> _entries;
  std::unordered_map<uint16_t, const TypeInfo*> _byId;
  std::vector<Clash> _clashes;
  bool _frozen = false;
};

}  // namespace engine
