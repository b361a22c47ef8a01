#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/types/TypeInfo.h"
#include "items/attributes/AttributeId.h"

namespace items {

// Changes to attributes that an item, a skill or something else brings along.
class IAttributeModificationSource {
 public:
  ENGINE_INTERFACE(IAttributeModificationSource)
  virtual int32_t Id() const = 0;
};

// The attributes of somebody or something, with all changes that apply.
class IReadOnlyAttributeHost {
 public:
  virtual ~IReadOnlyAttributeHost() = default;

  // Nothing for an unknown attribute and for a switch.
  virtual std::optional<float> TryGetFloatValue(AttributeId attributeId) const = 0;
  virtual std::optional<float> TryGetFloatBaseValue(AttributeId attributeId) const = 0;  // without changes
  // Nothing for an unknown attribute and for a number.
  virtual std::optional<bool> TryGetBooleanValue(AttributeId attributeId) const = 0;
  // Appends everything that changes them.
  virtual void GatherAllAttributeModificationSources(
      std::vector<const IAttributeModificationSource*>& sources) const = 0;
};

}  // namespace items
