#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/types/FieldInfo.h"

namespace engine {

// The parts of an animated value; those that its field doesn't have are 0.
using FieldParts = std::array<float, 4>;

// A described field of a component, for those who change it over time: a number, a flag, a vector, a colour or a
// rotation. The component learns of a change by its OnAnimated, which whoever writes has to call.
class AnimatedField {
 public:
  // "_settings.FogColor" reaches into records. Empty when there is no such field, or none that can be animated.
  static std::optional<AnimatedField> Find(const TypeInfo& type, std::string_view path);

  // A value as templates write it: a number, true or false, a list of numbers, a colour as text; rotations as 3
  // degrees, too. Empty when it doesn't fit the field.
  std::optional<FieldParts> Parse(const AnyValue& value) const;
  // The factor is not clamped. Rotations go the shorter way.
  FieldParts Blend(const FieldParts& from, const FieldParts& to, float factor) const;

  FieldParts Read(const Component& component) const;
  void Write(Component& component, const FieldParts& parts) const;  // flags are on from 0.5

  friend bool operator==(const AnimatedField&, const AnimatedField&) = default;

 private:
  const FieldInfo* _field = nullptr;  // of the component
  ptrdiff_t _offset = 0;              // of the value within the field
  const ValueKind* _kind = nullptr;   // of the value
  size_t _partCount = 0;
};

}  // namespace engine
