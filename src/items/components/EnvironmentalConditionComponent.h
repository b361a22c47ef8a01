#pragma once

#include <string>

#include "items/model/AbstractItemComponent.h"

namespace items {

struct EnvironmentalConditionComponentData {
  ENGINE_RECORD(EnvironmentalConditionComponentData)
  std::string EffectVisualName;  // the address of the effect's asset
  bool AttachToPlayer = false;   // the effect follows the local player
};

// For templates that represent a state of a map: rain, gas, a storm. The template's AttributeModifierComponent has the
// effect on characters.
class EnvironmentalConditionComponent final
    : public DataComponent<EnvironmentalConditionComponent, EnvironmentalConditionComponentData> {
 public:
  ENGINE_TYPE(EnvironmentalConditionComponent)
  using DataComponent::DataComponent;

  const std::string& EffectVisualName() const { return _data->EffectVisualName; }
  bool AttachToPlayer() const { return _data->AttachToPlayer; }
};

}  // namespace items
