#include "engine/types/TypeRegistry.h"

#include <algorithm>

#include "engine/base/Error.h"

namespace engine {

TypeRegistry& TypeRegistry::Shared() {
  static auto& registry = *new TypeRegistry();  // outlives everything that might still serialize
  return registry;
}

uint16_t TypeRegistry::ComputeId(std::string_view typeIdText) {
  uint16_t crc = 0xFFFF;
  for (char c : typeIdText) {
    auto byte = static_cast<uint8_t>(c);
    if (byte >= 0x80) {
      if ((byte & 0xC0) == 0x80) continue;  // one "?" for a whole character
      byte = '?';
    }
    crc ^= byte;
    for (int bit = 0; bit < 8; ++bit) crc = static_cast<uint16_t>(crc & 1 ? (crc >> 1) ^ 0xA001 : crc >> 1);
  }
  return static_cast<uint16_t>(crc << 8 | crc >> 8);
}

void TypeRegistry::Add(const TypeInfo& type) {
  if (_frozen) throw InvalidOperation("types are registered at start only: " + std::string(type.Name()));
  if (_entries.contains(&type)) return;
  uint16_t id = type.TypeIdText().empty() ? kNoId : ComputeId(type.TypeIdText());
  if (id != kNoId) {
    auto [holder, isFree] = _byId.try_emplace(id, &type);
    if (!isFree) {
      _clashes.push_back({&type, holder->second});
      id = kNoId;
    }
  }
  _types.push_back(&type);
  _entries.emplace(&type, Entry{_module, id});
}

void TypeRegistry::Freeze() {
  _frozen = true;
}

uint16_t TypeRegistry::IdOf(const TypeInfo& type) const {
  auto found = _entries.find(&type);
  return found == _entries.end() ? kNoId : found->second.id;
}

const TypeInfo* TypeRegistry::FindById(uint16_t id) const {
  auto found = _byId.find(id);
  return found == _byId.end() ? nullptr : found->second;
}

const TypeInfo* TypeRegistry::FindByName(std::string_view name) const {
  auto found = std::ranges::find(_types, name, &TypeInfo::Name);
  return found == _types.end() ? nullptr : *found;
}

const TypeInfo* TypeRegistry::FindByNameEnd(const TypeInfo& base, std::string_view text) const {
  for (const TypeInfo* type : _types)
    if (type->Name().ends_with(text) && type->IsA(base)) return type;
  return nullptr;
}

std::vector<const TypeInfo*> TypeRegistry::TypesOf(std::string_view module) const {
  std::vector<const TypeInfo*> result;
  for (const TypeInfo* type : _types)
    if (_entries.at(type).module == module) result.push_back(type);
  return result;
}

std::vector<const TypeInfo*> TypeRegistry::DerivedFrom(const TypeInfo& base, bool withAbstract) const {
  std::vector<const TypeInfo*> result;
  for (const TypeInfo* type : _types)
    if (type != &base && type->IsA(base) && (withAbstract || !type->IsAbstract())) result.push_back(type);
  return result;
}

}  // namespace engine
