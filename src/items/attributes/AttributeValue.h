#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace items {

enum class AttributeType : uint8_t { Number = 0, Switch = 1 };
void Describe(engine::TypeBuilder<AttributeType>& t);

// The base value of an attribute, without any changes.
struct AttributeValue {
  ENGINE_RECORD(AttributeValue)
  items::AttributeType AttributeType = items::AttributeType::Number;
  float FloatBaseValue = 0;
  bool BoolBaseValue = false;

  friend bool operator==(const AttributeValue&, const AttributeValue&) = default;
};

}  // namespace items
