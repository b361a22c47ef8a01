/*
 * Describes the event's type id, base and fields for the type system. The fields have the distinct
 * keys 0 to 5, so a new field needs a key that is not taken yet.
 */
#include "battle/rules/environment/EnvironmentalConditionEvents.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void EnvironmentalConditionStartEventArgs::Describe(engine::TypeBuilder<EnvironmentalConditionStartEventArgs>& t) {
  t.TypeId("EnvironmentalConditionStartEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("Id", &EnvironmentalConditionStartEventArgs::Id).Key(0);
  t.Field("ConditionTemplateId", &EnvironmentalConditionStartEventArgs::ConditionTemplateId).Key(1);
  t.Field("StartTick", &EnvironmentalConditionStartEventArgs::StartTick).Key(2);
  t.Field("DegradationDuration", &EnvironmentalConditionStartEventArgs::DegradationDuration).Key(3);
  t.Field("Position", &EnvironmentalConditionStartEventArgs::Position).Key(4);
  t.Field("Rotation", &EnvironmentalConditionStartEventArgs::Rotation).Key(5);
}

}  // namespace battle
