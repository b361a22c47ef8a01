/*
 * Applies configured health and status chances to an item that has a body part component, and
 * leaves other items unchanged. Modify does the work from `_data`, which the Describe functions
 * expose field by field, including its nested records.
 */
#include "items/spawn/BodyPartComponentModificator.h"

#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/model/Item.h"

namespace items {

void BodyPartComponentModificator::Modify(Item& item) const {
  auto* bodyPart = item.GetComponent<BodyPartComponent>();
  if (!bodyPart) return;
  // Changes a copy of the state and sets it back, so that the fields other than health keep their
  // values.
  BodyPartState state = bodyPart->BodyPartState();
  // Sets both values, so the part starts at full health: with MaxHealth 80 it has 80 of 80,
  // whatever it had before.
  state.Health = state.MaxHealth = _data.MaxHealth;
  bodyPart->Set(state);
  for (const StatusChance& chance : _data.StatusChanceMultiplier)
    bodyPart->SetStatusChanceMultiplier(chance.Status, chance.ChanceModificator);
}

void BodyPartComponentModificator::Describe(engine::TypeBuilder<BodyPartComponentModificator>& t) {
  t.TypeId("BodyPartComponentModificator").Implements<IItemComponentModificator>();
  t.Field("_data", &BodyPartComponentModificator::_data);
}
void BodyPartComponentModificator::ReadonlyData::Describe(engine::TypeBuilder<ReadonlyData>& t) {
  t.Field("MaxHealth", &ReadonlyData::MaxHealth);
  t.Field("StatusChanceMultiplier", &ReadonlyData::StatusChanceMultiplier);
}
void BodyPartComponentModificator::StatusChance::Describe(engine::TypeBuilder<StatusChance>& t) {
  t.Field("Status", &StatusChance::Status);
  t.Field("ChanceModificator", &StatusChance::ChanceModificator);
}

}  // namespace items
