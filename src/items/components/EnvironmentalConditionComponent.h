#pragma once

#include <string>

#include "items/model/AbstractItemComponent.h"

namespace items {

struct EnvironmentalConditionComponentData {
  ENGINE_RECORD(EnvironmentalConditionComponentData)
  std::string EffectVisualName;  // the address of the effect
  bool AttachToPlayer = false;   // the effect follows the local player
};

// On templates that stand for a state of a map: rain, gas, a storm. What it does to characters says their
// AttributeModifierComponent.
class EnvironmentalConditionComponent final
    : public DataComponent<EnvironmentalConditionComponent, EnvironmentalConditionComponentData> {
 public:
  ENGINE_TYPE(EnvironmentalConditionComponent)
  using DataComponent::DataComponent;

  const std::string& EffectVisualName() const { return _data->EffectVisualName; }
  bool AttachToPlayer() const { return _data->AttachToPlayer; }
};

}  // namespace items
