/*
 * Registers the spawn flags by name with the type system. Each flag is a bit of its own, so
 * options combine: UseEquipmentVisual with NonPickable is 1 | 8 = 9. None is the value with no bit
 * set.
 */
#include "items/events/ItemSpawnOptions.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void Describe(engine::TypeBuilder<ItemSpawnOptions>& t) {
  using enum ItemSpawnOptions;
  t.Value("None", None);
  t.Value("UseEquipmentVisual", UseEquipmentVisual);
  t.Value("UseRagdollRigidbodies", UseRagdollRigidbodies);
  t.Value("CopyTransformFromSceneObject", CopyTransformFromSceneObject);
  t.Value("NonPickable", NonPickable);
  t.Value("Personal", Personal);
  t.Value("UseReusableVisual", UseReusableVisual);
  t.Value("DontUseDroppedVisual", DontUseDroppedVisual);
  t.Value("PredictedPickupOnly", PredictedPickupOnly);
  t.Value("SpawnOnClientSide", SpawnOnClientSide);
  t.Value("SkipItemUpdateRequestClient", SkipItemUpdateRequestClient);
}

}  // namespace items
