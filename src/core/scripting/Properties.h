#pragma once

#include <cstdint>

#include "core/scripting/BlackboardProperty.h"
#include "core/values/DataRecords.h"
#include "core/values/UniqueId.h"

// The types of variables that all scripts can use; lists are in ListProperties.h. Types for a single subsystem are
// declared there.
namespace core {

// Add does a logical or. Other classes may derive from this one.
class BooleanProperty : public ValueProperty<BooleanProperty, bool> {
 public:
  ENGINE_TYPE(BooleanProperty)
  using ValueProperty::ValueProperty;
  void Add(const IBlackboardProperty* value) override;
};

class IntegerProperty final : public ValueProperty<IntegerProperty, int32_t> {
 public:
  ENGINE_TYPE(IntegerProperty)
  using ValueProperty::ValueProperty;
  void Add(const IBlackboardProperty* value) override;
  CompareResult Compare(const IBlackboardProperty* value) const override;
};

class FloatProperty final : public ValueProperty<FloatProperty, float> {
 public:
  ENGINE_TYPE(FloatProperty)
  using ValueProperty::ValueProperty;
  void Add(const IBlackboardProperty* value) override;
  CompareResult Compare(const IBlackboardProperty* value) const override;
};

// Compares all components: greater or less when all of them are, equal when all differ by less than 0.0001.
class Vector3Property final : public ValueProperty<Vector3Property, Vector3Data> {
 public:
  ENGINE_TYPE(Vector3Property)
  using ValueProperty::ValueProperty;
  void Add(const IBlackboardProperty* value) override;
  CompareResult Compare(const IBlackboardProperty* value) const override;
};

// Compares and adds the components; adding doesn't combine the rotations.
class QuaternionProperty final : public ValueProperty<QuaternionProperty, QuaternionData> {
 public:
  ENGINE_TYPE(QuaternionProperty)
  using ValueProperty::ValueProperty;
  void Add(const IBlackboardProperty* value) override;
  CompareResult Compare(const IBlackboardProperty* value) const override;
};

class UniqueIdProperty final : public ValueProperty<UniqueIdProperty, UniqueId> {
 public:
  ENGINE_TYPE(UniqueIdProperty)
  using ValueProperty::ValueProperty;
};

class ItemTemplateIdProperty final : public ValueProperty<ItemTemplateIdProperty, UniqueId> {
 public:
  ENGINE_TYPE(ItemTemplateIdProperty)
  using ValueProperty::ValueProperty;
};

namespace ItemTemplateIdPropertyExtension {
// Returns an empty id when `property` is null.
inline UniqueId GetItemTemplateIdValueOrDefault(const ItemTemplateIdProperty* property) {
  return property ? property->Value : UniqueId::Empty;
}
}  // namespace ItemTemplateIdPropertyExtension

// Ids of objects on the map. Adding ids throws.
class ActiveObjectOnSceneIdProperty final : public ValueProperty<ActiveObjectOnSceneIdProperty, int32_t> {
 public:
  ENGINE_TYPE(ActiveObjectOnSceneIdProperty)
  using ValueProperty::ValueProperty;
  void Add(const IBlackboardProperty* value) override;
};
class ExitZoneIdProperty final : public ValueProperty<ExitZoneIdProperty, int32_t> {
 public:
  ENGINE_TYPE(ExitZoneIdProperty)
  using ValueProperty::ValueProperty;
  void Add(const IBlackboardProperty* value) override;
};
class LocationIdProperty final : public ValueProperty<LocationIdProperty, int32_t> {
 public:
  ENGINE_TYPE(LocationIdProperty)
  using ValueProperty::ValueProperty;
  void Add(const IBlackboardProperty* value) override;
};

// Identifies an entity of the session's world.
struct EntityData {
  ENGINE_RECORD(EntityData)
  int32_t Index = 0;
  int32_t Version = 0;

  friend constexpr auto operator<=>(const EntityData&, const EntityData&) = default;
};

// Ordered by index, then by version. Comparing to a variable of another type returns Equal. Add adds the versions.
class EntityProperty final : public ValueProperty<EntityProperty, EntityData> {
 public:
  ENGINE_TYPE(EntityProperty)
  using ValueProperty::ValueProperty;
  void Add(const IBlackboardProperty* value) override;
  CompareResult Compare(const IBlackboardProperty* value) const override;
};

// Access to variables whose type isn't known.
namespace BlackboardPropertyExtensions {

inline int32_t GetIntegerValueOrDefault(const IntegerProperty* property, int32_t defaultValue) {
  return property ? property->Value : defaultValue;
}
inline float GetFloatValueOrDefault(const FloatProperty* property, float defaultValue) {
  return property ? property->Value : defaultValue;
}
inline bool GetBooleanValueOrDefault(const BooleanProperty* property, bool defaultValue) {
  return property ? property->Value : defaultValue;
}
inline engine::Vec3 GetVector3ValueOrDefault(const Vector3Property* property, engine::Vec3 defaultValue) {
  return property ? ToVector3(property->Value) : defaultValue;
}

// Set the variable. False, without changes, when `property` is null or has another type.
bool TrySetPropertyValue(IBlackboardProperty* property, int32_t value);
bool TrySetPropertyValue(IBlackboardProperty* property, float value);
bool TrySetPropertyValue(IBlackboardProperty* property, bool value);
bool TrySetPropertyValue(IBlackboardProperty* property, const UniqueId& value);
bool TrySetPropertyValue(IBlackboardProperty* property, const EntityData& value);
bool TrySetPropertyValue(IBlackboardProperty* property, const engine::Vec3& value);

}  // namespace BlackboardPropertyExtensions

}  // namespace core
