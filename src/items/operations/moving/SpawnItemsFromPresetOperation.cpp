/*
 * Creates items on the server and announces each as a spawn at a source item. The items come from
 * the generator if there is one, otherwise from the entries of the preset; both ways append to one
 * list, which is then turned into delayed events. If a repository or the needed preset is missing,
 * the operation fails before it creates or publishes anything.
 */
#include "items/operations/moving/SpawnItemsFromPresetOperation.h"

#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventBus.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/OperationRules.h"
#include "items/spawn/ItemPresets.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("SpawnItemsFromPresetOperation");

void SpawnItemsFromPresetOperation::Describe(engine::TypeBuilder<SpawnItemsFromPresetOperation>& t) {
  t.TypeId("SpawnItemsFromPresetOperation").Base<AbstractServerOnlyItemOperation>();
}

ItemOperationPtr SpawnItemsFromPresetOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                     const core::ConnectionIdPtr&) {
  return Respond(Execute(context));
}

bool SpawnItemsFromPresetOperation::Execute(ItemsOperationContext& context) const {
  const core::ILoadableRepositoryManager& repositories = context.GetLoadableRepositoryManager();
  const auto* presets = repositories.GetRepository<IItemPresetDataRepository>();
  const auto* templates = repositories.GetRepository<IItemTemplatesRepository>();
  if (!presets || !templates) {
    kLog.Error("Can't get access to data repositories");
    return false;
  }
  std::vector<ItemPtr> generated;
  if (_itemAtSpawnPoint) {
    _itemAtSpawnPoint->Generate(
        {*presets, *templates, {}, context.ItemsManager(), context.GetPlayerAccountItems(_playerId)}, generated);
  } else if (const ItemPresetData* preset = presets->TryGetData(_itemsPresetId)) {
    for (const auto& itemAtSpawnPoint : preset->ItemsAtSpawnPoint)
      if (itemAtSpawnPoint)
        ItemPresetUtils::GenerateItems(*itemAtSpawnPoint, *presets, *templates, context.ItemsManager(), generated,
                                       false, false);
  } else {
    kLog.Error("Can't get preset data (presetDataId={PresetDataId})", _itemsPresetId);
    return false;
  }

  // The delay adds up, so that the items appear one by one: with a step of 0.2, three items get 0,
  // 0.2 and 0.4. An empty list publishes nothing and still counts as success.
  float delay = 0;
  for (const ItemPtr& item : generated) {
    SpawnItemEventArgs spawn;
    spawn.ItemId = item->Id();
    spawn.SpawnSourceId = _itemId;
    spawn.SpawnOptions = _isPersonal ? ItemSpawnOptions::Personal : ItemSpawnOptions::None;
    // Set for shared items too; SpawnOptions tells whether the spawn is personal.
    spawn.PersonalForPlayerId = _playerId;
    spawn.IsDynamic = _isDynamic;
    spawn.Mass = ItemUtils::CalculateWeight(*item);
    context.EventPublisher().PublishWithDelay(std::move(spawn), delay);
    delay += Utils::GetSpawnDelayDuration(context);
  }
  return true;
}

}  // namespace items
