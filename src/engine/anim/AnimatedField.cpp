/*
 * Resolves a path to a place inside a component and moves values between that place and four
 * floats, on which parsing and blending work. Find refuses kinds that can't be held in the four
 * floats; the other methods rely on that without checking again. Read and Parse leave unused parts
 * at 0, so values from either can be blended with each other.
 */
#include "engine/anim/AnimatedField.h"

#include <cmath>
#include <cstring>

#include "engine/math/Color.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/scene/TemplateValues.h"

namespace engine {

namespace {

using Form = ValueKind::Form;

template <class T>
bool IsA(const ValueKind& kind) {
  return kind.form == Form::Record && &kind.type() == &T::StaticType();
}

// Returns how many numbers a value of the kind consists of: 0 when it is neither a number nor made of floats alone.
size_t CountParts(const ValueKind& kind) {
  if (kind.form == Form::Bool || kind.form == Form::Int || kind.form == Form::Float || kind.form == Form::Double)
    return 1;
  // ReadParts and WriteParts copy kind.size bytes to or from the four floats, so a larger record
  // would overrun them.
  if (kind.form != Form::Record || kind.size > sizeof(FieldParts)) return 0;
  const std::span<const FieldInfo> fields = kind.type().Fields();
  for (const FieldInfo& field : fields)
    if (field.kind->form != Form::Float) return 0;
  // Floats that fill the whole record leave no room for padding or undescribed members: three of
  // them in 12 bytes give 3, but in 16 bytes give 0.
  return fields.size() * sizeof(float) == kind.size ? fields.size() : 0;
}

void ReadParts(const ValueKind& kind, const void* value, FieldParts& parts) {
  if (kind.form == Form::Bool) {
    parts[0] = *static_cast<const bool*>(value);
  } else if (kind.form == Form::Double) {
    parts[0] = static_cast<float>(*static_cast<const double*>(value));
  } else if (kind.form == Form::Int) {
    int64_t number = 0;
    std::memcpy(&number, value, kind.size);
    // The copied bytes sit at the low end, with zeros above. For signed types, shifting up and
    // back down spreads the sign bit: an int8_t of -1 arrives as 255, has 56 unused bits and comes
    // out as -1.
    const int unused = 64 - static_cast<int>(kind.size) * 8;
    if (kind.isSigned) number = static_cast<int64_t>(static_cast<uint64_t>(number) << unused) >> unused;
    parts[0] = static_cast<float>(number);
  } else {
    std::memcpy(parts.data(), value, kind.size);
  }
}

void WriteParts(const ValueKind& kind, void* value, const FieldParts& parts) {
  if (kind.form == Form::Bool) {
    *static_cast<bool*>(value) = parts[0] >= 0.5f;
  } else if (kind.form == Form::Double) {
    *static_cast<double*>(value) = parts[0];
  } else if (kind.form == Form::Int) {
    // Rounds halves away from zero, so a blend that reaches 2.5 stores 3.
    const int64_t number = std::llround(parts[0]);
    std::memcpy(value, &number, kind.size);
  } else {
    std::memcpy(value, parts.data(), kind.size);
  }
}

}  // namespace

std::optional<AnimatedField> AnimatedField::Find(const TypeInfo& type, std::string_view path) {
  AnimatedField found;
  const TypeInfo* owner = &type;
  while (true) {
    const size_t dot = path.find('.');
    const FieldInfo* field = FindTemplateField(*owner, path.substr(0, dot));
    if (!field) return std::nullopt;
    // The first name alone sets _field, since Write needs that field's setter; each later name
    // adds its offset within it.
    if (found._field) {
      found._offset += field->offset;
    } else {
      found._field = field;
    }
    found._kind = field->kind;
    if (dot == std::string_view::npos) break;
    if (field->kind->form != Form::Record) return std::nullopt;
    owner = &field->kind->type();
    path.remove_prefix(dot + 1);
  }
  found._partCount = CountParts(*found._kind);
  return found._partCount ? std::optional(found) : std::nullopt;
}

std::optional<FieldParts> AnimatedField::Parse(const AnyValue& value) const {
  if (const std::string* text = value.AsText()) {
    const std::optional<Color> color = Color::Parse(*text);
    if (!color || !IsA<Color>(*_kind)) return std::nullopt;
    return FieldParts{color->r, color->g, color->b, color->a};
  }
  const AnyValue::List single = {value};
  const AnyValue::List* list = value.AsList() ? value.AsList() : &single;
  FieldParts parts{};
  if (list->size() > parts.size()) return std::nullopt;
  for (size_t i = 0; i < list->size(); ++i) {
    const AnyValue& part = (*list)[i];
    const std::optional<double> number = part.GetKind() == AnyValue::Kind::Bool ? *part.AsBool() : part.AsDouble();
    if (!number) return std::nullopt;
    parts[i] = static_cast<float>(*number);
  }
  // Three numbers for a rotation are angles; four pass on to the check below and are taken as x,
  // y, z and w.
  if (list->size() == 3 && IsA<Quat>(*_kind)) {
    const Quat rotation = Quat::Euler(parts[0], parts[1], parts[2]);
    return FieldParts{rotation.x, rotation.y, rotation.z, rotation.w};
  }
  return list->size() == _partCount ? std::optional(parts) : std::nullopt;
}

FieldParts AnimatedField::Blend(const FieldParts& from, const FieldParts& to, float factor) const {
  // Blending a quaternion part by part wouldn't keep its length at 1.
  if (IsA<Quat>(*_kind)) {
    const Quat between = Slerp({from[0], from[1], from[2], from[3]}, {to[0], to[1], to[2], to[3]}, factor);
    return {between.x, between.y, between.z, between.w};
  }
  FieldParts parts;
  for (size_t i = 0; i < parts.size(); ++i) parts[i] = Lerp(from[i], to[i], factor);
  return parts;
}

FieldParts AnimatedField::Read(const Component& component) const {
  FieldParts parts{};
  // The cast finds the start of the complete object, even where the Component base lies further
  // inside it.
  const void* field = _field->In(dynamic_cast<const void*>(&component));
  ReadParts(*_kind, static_cast<const std::byte*>(field) + _offset, parts);
  return parts;
}

void AnimatedField::Write(Component& component, const FieldParts& parts) const {
  void* object = dynamic_cast<void*>(&component);
  auto write = [&](void* field) {
    WriteParts(*_kind, static_cast<std::byte*>(field) + _offset, parts);
    return true;
  };
  // The setter is used even when the path ends deeper in a record; write then fills just the part
  // at _offset.
  if (_field->HasSetter()) {
    _field->Assign(object, ValueReader(write));
  } else {
    write(_field->In(object));
  }
}

}  // namespace engine
