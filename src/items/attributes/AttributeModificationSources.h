#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "items/attributes/AttributeModifiers.h"
#include "items/model/BodyPartState.h"

namespace items {

// Sums up the changes of all sources to one attribute.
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

// Changes to attributes that come from an item, a skill or the like. Shared, and never changed.
class IAttributeModificationSource {
 public:
  ENGINE_INTERFACE(IAttributeModificationSource)
  virtual int32_t Id() const = 0;
  virtual void ApplyTo(AttributeModificationHost& host) const = 0;
  virtual const std::vector<AttributeModifierPtr>& GetModifiers() const = 0;
};

using AttributeModificationSourcePtr = std::shared_ptr<const IAttributeModificationSource>;

// Applies its modifiers unchanged.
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

// Changes that are multiplied: by the level of a skill, the load of a character, the ergonomics of a weapon.
class AttributeDynamicModificationsSource final : public BaseAttributeModificationSource {
 public:
  ENGINE_TYPE(AttributeDynamicModificationsSource)
  float BaseMultiplier = 0;  // added to the multiplier of the copy

  void ApplyTo(AttributeModificationHost& host) const override;
  // Returns a copy whose changes are multiplied. The original has the multiplier 1.
  std::shared_ptr<AttributeDynamicModificationsSource> GetAttributeModificationsSourceWithMultiplier(
      float multiplier) const;

 private:
  float _multiplier = 1;
};

// The changes for a character that has a body part with a certain status.
class BodyPartAttributeModificationsSource final : public BaseAttributeModificationSource {
 public:
  ENGINE_TYPE(BodyPartAttributeModificationsSource)
  int32_t BodyPartId = 0;
  BodyPartStatus Status = BodyPartStatus::Normal;
};

// Returns the source itself, or a multiplied copy if it is an AttributeDynamicModificationsSource.
AttributeModificationSourcePtr WithMultiplier(const AttributeModificationSourcePtr& source, float multiplier);

// Sources that belong together. The owner of the group may change the list at any time.
using AttributeModificationsSourceGroup = std::vector<AttributeModificationSourcePtr>;

}  // namespace items
