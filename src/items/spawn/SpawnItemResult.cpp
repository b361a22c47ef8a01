/*
 * Connects the use of an item with the spawning of new ones. SpawnItemResult holds a generator,
 * and CreateItemOperation wraps it in an operation together with the used item's id and the
 * player; no items are generated at this point. ItemProcessDescription only carries data about the
 * process.
 */
#include "items/spawn/SpawnItemResult.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/Item.h"
#include "items/operations/moving/SpawnItemsFromPresetOperation.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("SpawnItemResult");

void SpawnItemResult::Describe(engine::TypeBuilder<SpawnItemResult>& t) {
  t.TypeId("SpawnItemResult").Implements<IProcessResult>();
  t.Field("_item", &SpawnItemResult::_item);
  t.Field("_dynamicObjects", &SpawnItemResult::_dynamicObjects);
  t.Field("_personalObjects", &SpawnItemResult::_personalObjects);
}

// Returns null after logging if there is no target or no generator, so callers must check the
// result.
ItemOperationPtr SpawnItemResult::CreateItemOperation(ItemsOperationContext&, int32_t playerId,
                                                      const Item* targetItem) const {
  if (!targetItem) {
    kLog.Error("Can't create item operation with null item");
    return nullptr;
  }
  // Possible because the default constructor leaves _item null until data fills it.
  if (!_item) {
    kLog.Error("Item for spawn is not defined");
    return nullptr;
  }
  // The operation gets the id of the target, not the pointer, and the same generator object.
  return std::make_shared<SpawnItemsFromPresetOperation>(targetItem->Id(), _item, playerId, _dynamicObjects,
                                                         _personalObjects);
}

void ItemProcessDescription::Describe(engine::TypeBuilder<ItemProcessDescription>& t) {
  t.TypeId("ItemProcessDescription").Implements<IProcessDescription>();
  t.Field("Duration", &ItemProcessDescription::Duration);
  t.Field("InProgressOverrideLocalized", &ItemProcessDescription::InProgressOverrideLocalized);
  t.Field("AtlasName", &ItemProcessDescription::AtlasName);
  t.Field("IconName", &ItemProcessDescription::IconName);
}

}  // namespace items
