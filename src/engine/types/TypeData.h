#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/types/EnumInfo.h"
#include "engine/types/FieldInfo.h"
#include "engine/types/TypeInfo.h"

namespace engine {

// The content of a TypeInfo after its description. Only for TypeInfo and TypeBuilder.
struct TypeData {
  // A class or interface to which the type can be converted, with its offset in the object.
  struct Part {
    const TypeInfo* type;
    ptrdiff_t offset;
  };
  struct Mark {
    std::string_view name;
    std::vector<const TypeInfo*> types;
  };

  bool isDescribed = false;  // the Describe function has called at least one function
  std::string_view typeIdText;
  const TypeInfo* base = nullptr;
  bool isPolymorphic = false;
  bool isZeroByDefault = false;
  void* (*create)() = nullptr;
  void (*destroy)(void*) = nullptr;
  std::vector<Part> parts;  // starts with the type itself
  std::vector<const TypeInfo*> interfaces;
  std::vector<FieldInfo> fields;
  std::vector<MethodInfo> methods;
  std::vector<Mark> marks;

  std::unique_ptr<EnumInfo> enumeration;
  const TextForm* text = nullptr;
  const MsgPackForm* msgPack = nullptr;
  int msgPackCount = -1;
  std::vector<int16_t> msgPackFields;
};

}  // namespace engine
