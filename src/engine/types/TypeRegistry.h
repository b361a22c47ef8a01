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

// The list of the program's described types, by id, name and module. Each library has one function that adds its
// types in a fixed order, and start-up calls these functions one after the other:
//
//   void RegisterTypes(engine::TypeRegistry& r) {
//     r.Module("items");
//     r.Add<AbstractFilter, ItemListFilterGroup>();
//   }
//
// All that is found is found in that order. After Freeze() it only answers, on any thread.
class TypeRegistry {
 public:
  static constexpr uint16_t kNoId = 0xFFFF;

  // The program's own, which serializers use unless told otherwise.
  static TypeRegistry& Shared();
  // The 16-bit id that a type id text stands for.
  static uint16_t ComputeId(std::string_view typeIdText);

  // What is added from here on belongs to this module.
  void Module(std::string_view name) { _module = name; }
  template <class... T>
  void Add() {
    (Add(TypeOf<T>()), ...);
  }
  // A type that is there already stays as it is. When its id is taken, it gets none.
  void Add(const TypeInfo& type);
  void Freeze();

  // Pairs of a type that got no id, and the one that has it.
  struct Clash {
    const TypeInfo* refused;
    const TypeInfo* holder;
  };
  std::span<const Clash> Clashes() const { return _clashes; }

  uint16_t IdOf(const TypeInfo& type) const;  // kNoId without one
  // These give null when there is none.
  const TypeInfo* FindById(uint16_t id) const;
  const TypeInfo* FindByName(std::string_view name) const;
  // The first class below `base` whose name ends with the text.
  const TypeInfo* FindByNameEnd(const TypeInfo& base, std::string_view text) const;

  std::span<const TypeInfo* const> Types() const { return _types; }
  std::vector<const TypeInfo*> TypesOf(std::string_view module) const;
  // Classes derived from a class or implementing an interface, without the class itself.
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
