#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "items/attributes/AttributeModifiers.h"
#include "items/damage/BodyPartState.h"

namespace items {

// Sums up what sources do to one attribute.
class AttributeModificationHost {
 public:
  AttributeModificationHost(items::AttributeId attributeId, const AttributeValue& value)
      : _attributeId(attributeId), _value(value) {}

  items::AttributeId AttributeId() const { return _attributeId; }
  items::AttributeType AttributeType() const { return _value.AttributeType; }
  void Apply(const AttributeModificationProperties& properties);

  float CalculateModifiedFloatValue() const;
  bool CalculateModifiedBooleanValue() const;

 private:
  const items::AttributeId _attributeId;
  const AttributeValue _value;
  AttributeModificationProperties _sum{.RelativeIncreaseModifiers = 1, .RelativeDecreaseModifiers = 1};
};

// Changes to attributes that an item, a skill or something else brings along. Shared, and never changed.
class IAttributeModificationSource {
 public:
  ENGINE_INTERFACE(IAttributeModificationSource)
  virtual int32_t Id() const = 0;
  virtual void ApplyTo(AttributeModificationHost& host) const = 0;
  virtual const std::vector<AttributeModifierPtr>& GetModifiers() const = 0;
};

using AttributeModificationSourcePtr = std::shared_ptr<const IAttributeModificationSource>;

// Applies its modifiers as they are.
class BaseAttributeModificationSource : public IAttributeModificationSource {
 public:
  std::vector<AttributeModifierPtr> AttributeModifiers;

  int32_t Id() const final { return _id; }
  void ApplyTo(AttributeModificationHost& host) const override;
  const std::vector<AttributeModifierPtr>& GetModifiers() const final { return AttributeModifiers; }

 protected:
  int32_t _id = 0;
};

class AttributeModificationsSource final : public BaseAttributeModificationSource {
 public:
  ENGINE_TYPE(AttributeModificationsSource)
  AttributeModificationsSource() = default;
  explicit AttributeModificationsSource(std::vector<AttributeModifierPtr> modifiers) {
    AttributeModifiers = std::move(modifiers);
  }
};

// Changes that grow: with the level of a skill, the load of a character, the ergonomics of a weapon.
class AttributeDynamicModificationsSource final : public BaseAttributeModificationSource {
 public:
  ENGINE_TYPE(AttributeDynamicModificationsSource)
  float BaseMultiplier = 0;  // added to that of the copy

  void ApplyTo(AttributeModificationHost& host) const override;
  // A copy that changes so much more. Without it, the multiplier is 1.
  std::shared_ptr<AttributeDynamicModificationsSource> GetAttributeModificationsSourceWithMultiplier(
      float multiplier) const;

 private:
  float _multiplier = 1;
};

// What is wrong with a character whose part of the body has that status.
class BodyPartAttributeModificationsSource final : public BaseAttributeModificationSource {
 public:
  ENGINE_TYPE(BodyPartAttributeModificationsSource)
  int32_t BodyPartId = 0;
  BodyPartStatus Status = BodyPartStatus::Normal;
};

// The source as it is, or grown so much if it can grow.
AttributeModificationSourcePtr WithMultiplier(const AttributeModificationSourcePtr& source, float multiplier);

// Sources that belong together. Their owner refills the list as things change.
using AttributeModificationsSourceGroup = std::vector<AttributeModificationSourcePtr>;

}  // namespace items
