#pragma once

#include <cstdint>

#include "engine/base/Flags.h"
#include "engine/types/TypeInfo.h"

namespace items {

// How an item appears in the world, and how players can use it there. Flags.
enum class ItemSpawnOptions : int16_t {
  None = 0,
  UseEquipmentVisual = 1,             // looks as it did on the character
  UseRagdollRigidbodies = 2,          // moves with the ragdoll that it came from
  CopyTransformFromSceneObject = 4,   // takes its position from an object of the scene
  NonPickable = 8,                    // can't be picked up
  Personal = 16,                      // exists for one player only
  UseReusableVisual = 32,             // takes its visual from the pool
  DontUseDroppedVisual = 64,          // uses another visual than that of dropped items
  PredictedPickupOnly = 128,          // only the prediction on clients picks it up
  SpawnOnClientSide = 256,            // the client makes the item itself
  SkipItemUpdateRequestClient = 512,  // the client doesn't ask for the item's data
};
void Describe(engine::TypeBuilder<ItemSpawnOptions>& t);
ENGINE_FLAGS(ItemSpawnOptions);

}  // namespace items
