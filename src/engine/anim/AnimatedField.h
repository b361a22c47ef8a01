#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/types/FieldInfo.h"

namespace engine {

// The parts of an animated value. Parts that the field's type doesn't have are 0.
using FieldParts = std::array<float, 4>;

// A described field of a component that can be animated: a number, a flag, a vector, a colour or a rotation. After
// writing fields, call the component's OnAnimated.
class AnimatedField {
 public:
  // "_settings.FogColor" means a field in a record. Empty when there is no such field, or when it can't be animated.
  static std::optional<AnimatedField> Find(const TypeInfo& type, std::string_view path);

  // Reads a value in the form of templates: a number, true or false, a list of numbers, a colour as text; for rotations
  // also 3 angles in degrees. Empty for a value that doesn't fit the field.
  std::optional<FieldParts> Parse(const AnyValue& value) const;
  // The factor isn't clamped. Rotations take the shorter way.
  FieldParts Blend(const FieldParts& from, const FieldParts& to, float factor) const;

  FieldParts Read(const Component& component) const;
  void Write(Component& component, const FieldParts& parts) const;  // flags are true from 0.5

  friend bool operator==(const AnimatedField&, const AnimatedField&) = default;

 private:
  const FieldInfo* _field = nullptr;  // the field of the component
  ptrdiff_t _offset = 0;              // the offset of the value within the field
  const ValueKind* _kind = nullptr;   // the type of the value
  size_t _partCount = 0;
};

}  // namespace engine
