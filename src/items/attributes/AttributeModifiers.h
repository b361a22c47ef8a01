#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "items/attributes/AttributeId.h"
#include "items/attributes/AttributeValue.h"

namespace items {

// The change of one modifier to an attribute.
struct AttributeModificationProperties {
  float EarlyAbsoluteModifiers = 0;     // added to the base value
  float LateAbsoluteModifiers = 0;      // added at the end
  float RelativeIncreaseModifiers = 0;  // 0.1 for 10 % more; increases add up
  float RelativeDecreaseModifiers = 0;  // -0.1 for 10 % less; decreases multiply
  float OverwritePriority = 0;          // above 0, an overwriting value replaces all other changes
  float OverwriteFloatModifier = 0;
  bool OverwriteBooleanModifier = false;
};

// A modifier of one attribute, as design data describes it.
class IAttributeModifier {
 public:
  ENGINE_INTERFACE(IAttributeModifier)
  virtual items::AttributeId GetAttributeId() const = 0;
  // Nothing for other attributes, and for attributes of another type.
  virtual std::optional<AttributeModificationProperties> TryGetProperties(items::AttributeId attributeId,
                                                                          AttributeType attributeType) const = 0;
};

using AttributeModifierPtr = std::shared_ptr<const IAttributeModifier>;

// Modifies numbers, unless the derived class says otherwise.
class BaseAttributeModifier : public IAttributeModifier {
 public:
  items::AttributeId AttributeId{};

  items::AttributeId GetAttributeId() const final { return AttributeId; }
  std::optional<AttributeModificationProperties> TryGetProperties(items::AttributeId attributeId,
                                                                  AttributeType attributeType) const final;

 protected:
  virtual AttributeType GetAttributeType() const { return AttributeType::Number; }
  virtual AttributeModificationProperties GetProperties() const = 0;
};

class AttributeAbsoluteModifier final : public BaseAttributeModifier {
 public:
  ENGINE_TYPE(AttributeAbsoluteModifier)
  float AbsoluteChange = 0;
  bool ApplyBeforeRelativeModifiers = false;

 private:
  AttributeModificationProperties GetProperties() const override;
};

class AttributeRelativeModifier final : public BaseAttributeModifier {
 public:
  ENGINE_TYPE(AttributeRelativeModifier)
  float RelativeChange = 0;  // 0.2 for 20 % more

 private:
  AttributeModificationProperties GetProperties() const override;
};

// Sets the value: the highest priority counts, and the first of equal ones. A priority of 0 or below does nothing.
class AttributeOverwriteModifier final : public BaseAttributeModifier {
 public:
  ENGINE_TYPE(AttributeOverwriteModifier)
  float Value = 0;
  int32_t Priority = 1;

 private:
  AttributeModificationProperties GetProperties() const override;
};

// Sets the value of a switch, with the same priorities as AttributeOverwriteModifier.
class AttributeSwitchModifier final : public BaseAttributeModifier {
 public:
  ENGINE_TYPE(AttributeSwitchModifier)
  bool Value = false;
  int32_t Priority = 1;

 private:
  AttributeType GetAttributeType() const override { return AttributeType::Switch; }
  AttributeModificationProperties GetProperties() const override;
};

}  // namespace items
