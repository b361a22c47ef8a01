/*
 * Converts the fields of a component between their places in memory and a row of 32-bit words,
 * guided by a list of field layouts. Write fills a row from a component, Read fills a component
 * from one or two rows and blends plain float fields between them, and Restore copies the same
 * fields straight from one component to another. Rows carry no index: each walk takes the fields
 * in the same order, and a field's words begin where those of the field before end. Fields with a
 * setter come last when a component is filled, so their functions find the plain fields already in
 * place.
 */
#include "engine/replication/Layout.h"

#include <bit>
#include <cmath>
#include <cstring>

#include "engine/base/Numeric.h"
#include "engine/replication/RoundAsSent.h"
#include "engine/replication/TableHash.h"

namespace engine {
namespace {

// Widens with the sign, so an int8_t of -1 becomes 0xFFFFFFFF and not 0xFF. The copies through
// memcpy avoid reading memory as another type. Any size other than 1 or 2 is taken as 4 bytes.
uint32_t LoadInteger(const std::byte* at, const FieldLayout& field) {
  const bool isSigned = field.form == FieldForm::Signed;
  switch (field.size) {
    case 1: {
      const auto value = static_cast<uint8_t>(*at);
      return isSigned ? static_cast<uint32_t>(static_cast<int8_t>(value)) : value;
    }
    case 2: {
      uint16_t value;
      std::memcpy(&value, at, 2);
      return isSigned ? static_cast<uint32_t>(static_cast<int16_t>(value)) : value;
    }
    default: {
      uint32_t value;
      std::memcpy(&value, at, 4);
      return value;
    }
  }
}

// Negative steps are kept as the bits of an int32_t. With a factor of 100, 0.125 gives 12.5 and so
// 12 steps, while 0.375 gives 37.5 and so 38.
uint32_t ToSteps(float value, float factor) {
  return static_cast<uint32_t>(TruncToInt32(RoundHalfEven(value * factor)));
}

// The cast to a signed number has to come first, or -1 step would be read as 4294967295. The
// factor must not be 0.
float FromSteps(uint32_t steps, float factor) {
  return static_cast<float>(static_cast<int32_t>(steps)) * (1 / factor);
}

float ToFloat(uint32_t word, const FieldLayout& field) {
  return field.form == FieldForm::Float ? std::bit_cast<float>(word) : FromSteps(word, field.options.factor);
}

// Blends two quaternions the shorter way, to a length of 1.
void Turn(float* result, const float* a, const float* b, float factor) {
  float dot = 0;
  for (int i = 0; i < 4; ++i) dot += a[i] * b[i];
  // A quaternion and its negative are the same rotation. When the dot product is negative, the way
  // to -b is the shorter one.
  const float sign = dot < 0 ? -1.0f : 1.0f;
  float length = 0;
  for (int i = 0; i < 4; ++i) {
    result[i] = a[i] + factor * (sign * b[i] - a[i]);
    length += result[i] * result[i];
  }
  length = std::sqrt(length);
  // The length is 0 when the blend cancels out or both inputs are zero; dividing then would give
  // NaN.
  if (length > 0)
    for (int i = 0; i < 4; ++i) result[i] /= length;
}

// Blends two angles in degrees the shorter way. Where this leads past north, the result stays between 0 and 360.
float BlendAngles(float a, float b, float factor) {
  const float way = b - a;
  if (std::abs(way) <= 180) return a + factor * way;
  // From 350 to 10, the way of -340 becomes 20, so half of it leads to 360, which the next line
  // wraps to 0. From 10 to 350, three quarters of the way of -20 lead to -5, which becomes 355.
  const float angle = a + factor * (way - std::copysign(360.0f, way));
  return angle - 360 * std::floor(angle / 360);
}

void ReadFloats(float* result, const FieldLayout& field, const uint32_t* before, const uint32_t* after, float factor) {
  float a[4], b[4];
  for (int i = 0; i < field.words; ++i) {
    a[i] = ToFloat(before[i], field);
    b[i] = ToFloat(after[i], field);
  }
  if (field.options.smoothing == Smoothing::Turn) return Turn(result, a, b, factor);
  const bool isAngle = field.options.smoothing == Smoothing::Angle;
  for (int i = 0; i < field.words; ++i)
    result[i] = isAngle ? BlendAngles(a[i], b[i], factor) : a[i] + factor * (b[i] - a[i]);
}

}  // namespace

// Gives the value that a receiver calculates from the sent steps: 0.125 with a factor of 100
// becomes 0.12. Sharing ToSteps and FromSteps with Write and Read keeps the two equal.
float RoundAsSent(float value, float factor) {
  return FromSteps(ToSteps(value, factor), factor);
}
Vec3 RoundAsSent(Vec3 value, float factor) {
  return {RoundAsSent(value.x, factor), RoundAsSent(value.y, factor), RoundAsSent(value.z, factor)};
}

// Covers what both sides have to agree on. Offsets and functions aren't part of it, so the place
// of a field in memory may differ between them.
uint64_t ComponentLayout::Hash() const {
  TableHash hash;
  hash.Add(_name);
  hash.Add(_variant);
  hash.Add(_version);
  for (uint8_t setting : {static_cast<uint8_t>(_isList), static_cast<uint8_t>(_sentTo), static_cast<uint8_t>(_keptOn),
                          static_cast<uint8_t>(_receivers), static_cast<uint8_t>(_onMembers)})
    hash.Add(setting);
  for (const FieldLayout& field : _fields) {
    hash.Add(field.name);
    hash.Add(field.form);
    hash.Add(field.words);
    hash.Add(field.options.factor);
    hash.Add(field.options.smoothing);
  }
  return hash.Result();
}

void ComponentLayout::Write(const void* component, uint32_t* words, const IReplicaNames& names) const {
  for (const FieldLayout& field : _fields) {
    const std::byte* at = static_cast<const std::byte*>(component) + field.offset;
    // Declared outside the block below because `at` may point to it until the switch has read it.
    float property;
    if (field.get) {
      property = field.get(component);
      at = reinterpret_cast<const std::byte*>(&property);
    }
    switch (field.form) {
      case FieldForm::Signed:
      case FieldForm::Unsigned:
        *words = LoadInteger(at, field);
        break;
      case FieldForm::Bool:
        *words = *at != std::byte{0};
        break;
      case FieldForm::Quantized: {
        float values[4];
        std::memcpy(values, at, size_t{4} * field.words);
        for (int i = 0; i < field.words; ++i) words[i] = ToSteps(values[i], field.options.factor);
        break;
      }
      case FieldForm::Float:
      case FieldForm::Opaque:
        std::memcpy(words, at, size_t{4} * field.words);
        break;
      case FieldForm::Reference: {
        Entity entity;
        std::memcpy(&entity, at, sizeof(entity));
        const ReplicaId name = names.NameOf(entity);
        words[0] = static_cast<uint32_t>(name.id);
        words[1] = name.spawnTick;
        break;
      }
    }
    words += field.words;
  }
}

void ComponentLayout::Read(void* component, const RowBlend& row, const IReplicaNames& names) const {
  // A factor below 0 would lead back to before the older row.
  const float factor = std::max(row.factor, 0.0f);
  size_t word = 0;
  for (const FieldLayout& field : _fields) {
    std::byte* at = static_cast<std::byte*>(component) + field.offset;
    const Smoothing smoothing = field.options.smoothing;
    // With 10 before, 20 after and a factor of 1.5 beyond the newest row, Extrapolate gives 25;
    // the other modes take the newest row for both ends and give 20. With a later row and a factor
    // of 0.5, None gives 10 and Interpolate 15.
    const bool isLine = smoothing == Smoothing::Extrapolate || (smoothing != Smoothing::None && !row.beyond);
    const uint32_t* words = (row.beyond && !isLine ? row.after : row.before) + word;
    word += field.words;
    switch (field.form) {
      case FieldForm::Signed:
      case FieldForm::Unsigned:
        std::memcpy(at, words, field.size);
        break;
      case FieldForm::Bool:
        *at = std::byte{*words != 0};
        break;
      case FieldForm::Quantized:
      case FieldForm::Float: {
        float values[4];
        // `word` has moved on to the next field already, hence the subtraction.
        const uint32_t* after = isLine ? row.after + word - field.words : words;
        ReadFloats(values, field, words, after, factor);
        // A property has no member and an offset of 0, so copying it would overwrite the start of
        // the component.
        if (!field.set) std::memcpy(at, values, size_t{4} * field.words);
        break;
      }
      case FieldForm::Opaque:
        std::memcpy(at, words, size_t{4} * field.words);
        break;
      case FieldForm::Reference: {
        const Entity entity = names.FindReplica({static_cast<int32_t>(words[0]), words[1]});
        std::memcpy(at, &entity, sizeof(entity));
        break;
      }
    }
  }
  word = 0;
  for (const FieldLayout& field : _fields) {
    if (field.set) field.set(component, ToFloat((row.beyond ? row.after : row.before)[word], field));
    word += field.words;
  }
}

// Both pointers must be to the type that this layout describes, since they share the offsets. The
// values don't pass through words, so nothing is rounded.
void ComponentLayout::Restore(void* component, const void* backup) const {
  for (const FieldLayout& field : _fields)
    if (!field.set)
      std::memcpy(static_cast<std::byte*>(component) + field.offset,
                  static_cast<const std::byte*>(backup) + field.offset, field.size);
  for (const FieldLayout& field : _fields)
    if (field.set) field.set(component, field.get(backup));
}

}  // namespace engine
