/*
 * Collects the description of a type in its TypeData while a Describe function runs. The builder
 * templates work out offsets and wrap member pointers in plain functions; the code here stores
 * them without knowing the class. What a base class has described is copied into the derived type,
 * with offsets moved to the start of the derived object, so later searches needn't visit the base
 * for it. Marks are the exception and stay with their class.
 */
#include "engine/types/TypeBuilder.h"

#include "engine/base/Error.h"

namespace engine {

void TypeBuilderBase::AddBase(const TypeInfo& base, ptrdiff_t offset) {
  // Inherited fields have to form the start of the list, because LayOut skips that many to find
  // the class's own fields.
  if (_data.base || !_data.fields.empty() || !_data.methods.empty())
    throw InvalidOperation("one base class, before all fields: " + std::string(_type.Name()));
  _data.base = &base;
  const TypeData& inherited = base.Data();
  // Offsets add up: a part at 8 in a base that lies at 16 is at 24 here. The base's own entry is
  // among these parts, which makes the base itself a target for Cast.
  for (const TypeData::Part& part : inherited.parts) _data.parts.push_back({part.type, part.offset + offset});
  for (const TypeInfo* interface : inherited.interfaces) _data.interfaces.push_back(interface);
  for (FieldInfo field : inherited.fields) {
    field.offset += offset;
    // The setter is called on the class that declared it, so the way to that class moves along
    // with the field.
    field._ownerOffset += offset;
    _data.fields.push_back(field);
  }
  for (MethodInfo method : inherited.methods) {
    method._ownerOffset += offset;
    _data.methods.push_back(method);
  }
}

void TypeBuilderBase::AddInterface(const TypeInfo& interface, ptrdiff_t offset) {
  // An interface that came with the base already has its part, and the first offset is kept.
  for (const TypeInfo* known : _data.interfaces)
    if (known == &interface) return;
  _data.interfaces.push_back(&interface);
  _data.parts.push_back({&interface, offset});
}

// The returned reference is valid only until the next field is added, because the vector may then
// move its elements.
FieldInfo& TypeBuilderBase::AddField(const char* name, const ValueKind& kind, ptrdiff_t offset) {
  FieldInfo& field = _data.fields.emplace_back();
  field.name = name;
  field.kind = &kind;
  field.owner = &_type;
  field.offset = offset;
  return field;
}

void TypeBuilderBase::SetSetter(FieldInfo& field, const MemberPointer& setter,
                                bool (*assign)(const FieldInfo&, void*, ValueReader)) {
  // Both have to come from the same call: only the function knows the exact pointer type into
  // which Load converts the bytes.
  field._setter = setter;
  field._assign = assign;
}

void TypeBuilderBase::AddMethod(std::string_view name, MethodInfo::Argument argument, const TypeInfo* argumentType,
                                const MemberPointer& method, bool (*call)(const MethodInfo&, void*, const AnyValue&)) {
  MethodInfo info;
  info.name = name;
  info.argument = argument;
  info.argumentType = argumentType;
  info._call = call;
  info._method = method;
  // A class's own method comes before one of the same name that it inherits.
  _data.methods.insert(_data.methods.begin(), info);
}

void TypeBuilderBase::AddMark(std::string_view name, std::initializer_list<const TypeInfo*> types) {
  _data.marks.push_back({name, types});
}

void TypeBuilderBase::AddValue(std::string_view name, int64_t value, size_t size, bool isSigned) {
  if (!_data.enumeration) _data.enumeration = std::make_unique<EnumInfo>();
  _data.isDescribed = true;
  EnumInfo& info = *_data.enumeration;
  info._size = size;
  info._signed = isSigned;
  // Compared as unsigned numbers, -1 comes after 5. A second name for a number is placed after the
  // first, so EnumInfo::Text finds the name that was declared first.
  auto order = [](uint64_t a, const EnumInfo::Entry& b) { return a < static_cast<uint64_t>(b.value); };
  auto place = std::upper_bound(info._entries.begin(), info._entries.end(), static_cast<uint64_t>(value), order);
  info._entries.insert(place, {name, value});
}

}  // namespace engine
