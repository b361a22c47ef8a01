#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "items/attributes/AttributeId.h"
#include "items/attributes/AttributeValue.h"

namespace items {

// What one change does to an attribute.
struct AttributeModificationProperties {
  float EarlyAbsoluteModifiers = 0;     // added to the base
  float LateAbsoluteModifiers = 0;      // added at the end
  float RelativeIncreaseModifiers = 0;  // 0.1 for 10 % more; increases add up
  float RelativeDecreaseModifiers = 0;  // -0.1 for 10 % less; decreases multiply
  float OverwritePriority = 0;          // above 0, one of these is the value, and nothing else counts
  float OverwriteFloatModifier = 0;
  bool OverwriteBooleanModifier = false;
};

// A change to one attribute, as design data names it.
class IAttributeModifier {
 public:
  ENGINE_INTERFACE(IAttributeModifier)
  virtual items::AttributeId GetAttributeId() const = 0;
  // Nothing for other attributes, and for those of another type.
  virtual std::optional<AttributeModificationProperties> TryGetProperties(items::AttributeId attributeId,
                                                                          AttributeType attributeType) const = 0;
};

using AttributeModifierPtr = std::shared_ptr<const IAttributeModifier>;

class AttributeAbsoluteModifier final : public IAttributeModifier {
 public:
  ENGINE_TYPE(AttributeAbsoluteModifier)
  items::AttributeId AttributeId{};
  float AbsoluteChange = 0;
  bool ApplyBeforeRelativeModifiers = false;

  items::AttributeId GetAttributeId() const override { return AttributeId; }
  std::optional<AttributeModificationProperties> TryGetProperties(items::AttributeId attributeId,
                                                                  AttributeType attributeType) const override;
};

class AttributeRelativeModifier final : public IAttributeModifier {
 public:
  ENGINE_TYPE(AttributeRelativeModifier)
  items::AttributeId AttributeId{};
  float RelativeChange = 0;  // 0.2 for 20 % more

  items::AttributeId GetAttributeId() const override { return AttributeId; }
  std::optional<AttributeModificationProperties> TryGetProperties(items::AttributeId attributeId,
                                                                  AttributeType attributeType) const override;
};

// Of several, the highest priority counts, and the first among equals. Those of 0 and below do nothing.
class AttributeOverwriteModifier final : public IAttributeModifier {
 public:
  ENGINE_TYPE(AttributeOverwriteModifier)
  items::AttributeId AttributeId{};
  float Value = 0;
  int32_t Priority = 1;

  items::AttributeId GetAttributeId() const override { return AttributeId; }
  std::optional<AttributeModificationProperties> TryGetProperties(items::AttributeId attributeId,
                                                                  AttributeType attributeType) const override;
};

// The same for switches.
class AttributeSwitchModifier final : public IAttributeModifier {
 public:
  ENGINE_TYPE(AttributeSwitchModifier)
  items::AttributeId AttributeId{};
  bool Value = false;
  int32_t Priority = 1;

  items::AttributeId GetAttributeId() const override { return AttributeId; }
  std::optional<AttributeModificationProperties> TryGetProperties(items::AttributeId attributeId,
                                                                  AttributeType attributeType) const override;
};

}  // namespace items
