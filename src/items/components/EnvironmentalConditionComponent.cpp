/*
 * Registers a component and its record, which names a visual effect and holds a flag for attaching
 * it to the player. The component exposes only _data, and the two settings are registered on the
 * record.
 */
#include "items/components/EnvironmentalConditionComponent.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void EnvironmentalConditionComponentData::Describe(engine::TypeBuilder<EnvironmentalConditionComponentData>& t) {
  t.Field("EffectVisualName", &EnvironmentalConditionComponentData::EffectVisualName);
  t.Field("AttachToPlayer", &EnvironmentalConditionComponentData::AttachToPlayer);
}

void EnvironmentalConditionComponent::Describe(engine::TypeBuilder<EnvironmentalConditionComponent>& t) {
  t.TypeId("EnvironmentalConditionComponent").Base<AbstractItemComponent>();
  t.Field("_data", &EnvironmentalConditionComponent::_data);
}

}  // namespace items
