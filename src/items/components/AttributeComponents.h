#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Flags.h"
#include "items/attributes/IAttributeHost.h"
#include "items/model/AbstractItemComponent.h"

namespace items {

struct AttributeModifierComponentData {
  ENGINE_RECORD(AttributeModifierComponentData)

  // When the item changes attributes. Flags.
  enum class ActivationType : int32_t { None = 0, Equipped = 1, InUse = 2, Any = 3 };
  enum class StateType : int32_t { Default = 0, IsBroken = 2 };

  struct AttributeModificationSettings {
    ENGINE_RECORD(AttributeModificationSettings)
    AttributeModifierComponentData::ActivationType ActivationType{};
    AttributeModifierComponentData::StateType StateType{};
    std::shared_ptr<const IAttributeModificationSource> AttributeModificationSource;
  };

  std::vector<AttributeModificationSettings> AttributeSourceModificationList;
};
void Describe(engine::TypeBuilder<AttributeModifierComponentData::ActivationType>& t);
ENGINE_FLAGS(AttributeModifierComponentData::ActivationType);
void Describe(engine::TypeBuilder<AttributeModifierComponentData::StateType>& t);

// Changes the attributes of the character that has the item.
class AttributeModifierComponent final
    : public DataComponent<AttributeModifierComponent, AttributeModifierComponentData> {
 public:
  ENGINE_TYPE(AttributeModifierComponent)
  using DataComponent::DataComponent;
  using ActivationType = AttributeModifierComponentData::ActivationType;
  using StateType = AttributeModifierComponentData::StateType;
  using AttributeModificationSettings = AttributeModifierComponentData::AttributeModificationSettings;

  // The first settings for that state and any of these activations. Null when there are none.
  const AttributeModificationSettings* GetAttributeModificationSettings(ActivationType activationType,
                                                                        StateType stateType) const;
  const IAttributeModificationSource* GetAttributeModificationSource(ActivationType activationType,
                                                                     StateType stateType = StateType::Default) const;
};

struct AttributeCollectionComponentData {
  ENGINE_RECORD(AttributeCollectionComponentData)

  struct AttributeCustomData {
    ENGINE_RECORD(AttributeCustomData)
    items::AttributeId AttributeId{};
    AttributeValue Value;
  };

  std::vector<AttributeCustomData> Attributes;
};

// Replaces base values of attributes for the characters of a platform.
class AttributeCollectionComponent final
    : public DataComponent<AttributeCollectionComponent, AttributeCollectionComponentData> {
 public:
  ENGINE_TYPE(AttributeCollectionComponent)
  using DataComponent::DataComponent;
  using AttributeCustomData = AttributeCollectionComponentData::AttributeCustomData;

  const std::vector<AttributeCustomData>& Attributes() const { return _data->Attributes; }
};

// Lets filters check the attributes of the account that the item stands for.
class AttributeHostComponent final : public MarkerComponent<AttributeHostComponent> {
 public:
  ENGINE_TYPE(AttributeHostComponent)

  // Null until it is set. Has to outlive the item.
  const IReadOnlyAttributeHost* AttributeHost() const { return _attributeHost; }
  void SetAttributeHost(const IReadOnlyAttributeHost* attributeHost) { _attributeHost = attributeHost; }

 private:
  const IReadOnlyAttributeHost* _attributeHost = nullptr;
};

}  // namespace items
