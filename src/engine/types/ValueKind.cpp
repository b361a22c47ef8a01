#include "engine/types/ValueKind.h"

#include <algorithm>
#include <cstring>

#include "engine/types/FieldInfo.h"

namespace engine {

namespace {

using Form = ValueKind::Form;

void* Clone(const TypeInfo& type, const void* object) {
  void* copy = type.New();
  CopyFields(type, copy, object);
  return copy;
}

AnyValue Clone(const AnyValue& value) {
  if (const AnyValue::Object* held = value.AsObject()) {
    AnyValue copy = AnyValue::New(*held->type);
    CopyFields(*held->type, copy.AsObject()->object.get(), held->object.get());
    return copy;
  }
  if (const AnyValue::List* list = value.AsList()) {
    AnyValue::List copy;
    for (const AnyValue& element : *list) copy.push_back(Clone(element));
    return copy;
  }
  if (const AnyValue::Map* map = value.AsMap()) {
    AnyValue::Map copy;
    for (const auto& [key, element] : *map) copy.emplace_back(Clone(key), Clone(element));
    return copy;
  }
  return value;
}

void CopyPointer(const ValueKind::PointerOps& ops, void* to, const void* from) {
  if (ops.share) return ops.share(to, from);
  ValueKind::PointerOps::Target source = ops.get(from);
  ops.set(to, source.object ? Clone(*source.type, source.object) : nullptr, source.type);
}

void CopyList(const ValueKind& kind, void* to, const void* from) {
  size_t count = 0;
  auto* element = static_cast<const std::byte*>(kind.list->data(from, count));
  kind.list->clear(to);
  for (; count > 0; --count, element += kind.element->size) {
    auto copy = [&](void* added) {
      CopyValue(*kind.element, added, element);
      return true;
    };
    kind.list->add(to, ValueReader(copy));
  }
}

void CopyMap(const ValueKind& kind, void* to, const void* from) {
  kind.map->clear(to);
  for (size_t i = 0; i < kind.map->count(from); ++i) {
    const void* key = nullptr;
    const void* value = kind.map->entry(from, i, key);
    auto copyKey = [&](void* copy) {
      CopyValue(*kind.key, copy, key);
      return true;
    };
    bool isNew = false;
    CopyValue(*kind.element, kind.map->add(to, ValueReader(copyKey), isNew), value);
  }
}

}  // namespace

void CopyValue(const ValueKind& kind, void* to, const void* from) {
  if (to == from) return;
  switch (kind.form) {
    case Form::Text:
      *static_cast<std::string*>(to) = *static_cast<const std::string*>(from);
      return;
    case Form::Bytes:
      *static_cast<std::vector<uint8_t>*>(to) = *static_cast<const std::vector<uint8_t>*>(from);
      return;
    case Form::Any:
      *static_cast<AnyValue*>(to) = Clone(*static_cast<const AnyValue*>(from));
      return;
    case Form::Record:
      return CopyFields(kind.type(), to, from);
    case Form::Pointer:
      return CopyPointer(*kind.pointer, to, from);
    case Form::Optional:
      if (const void* value = kind.optional->get(from)) {
        CopyValue(*kind.element, kind.optional->emplace(to), value);
      } else {
        kind.optional->reset(to);
      }
      return;
    case Form::List:
      return CopyList(kind, to, from);
    case Form::Map:
      return CopyMap(kind, to, from);
    case Form::Custom:
      return kind.copy(to, from);
    default:
      std::memcpy(to, from, kind.size);
  }
}

void CopyFields(const TypeInfo& type, void* to, const void* from) {
  for (const FieldInfo& field : type.Fields()) CopyValue(*field.kind, field.In(to), field.In(from));
}

bool IsZero(const ValueKind& kind, const void* value) {
  if (kind.form == Form::Record) {
    std::span<const FieldInfo> fields = kind.type().Fields();
    return std::ranges::all_of(fields, [&](const FieldInfo& f) { return IsZero(*f.kind, f.In(value)); });
  }
  if (kind.form == Form::Float) return *static_cast<const float*>(value) == 0;
  if (kind.form == Form::Double) return *static_cast<const double*>(value) == 0;
  if (kind.form > ValueKind::kLastPlain) return false;
  auto* bytes = static_cast<const std::byte*>(value);
  return std::all_of(bytes, bytes + kind.size, [](std::byte b) { return b == std::byte{0}; });
}

}  // namespace engine
