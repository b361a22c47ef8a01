/*
 * Generates the loot of a single spawn point and returns it as one root item, either the point's
 * container with the loot inside or one loose item. TrySpawnItems looks up the point's data, rolls
 * its chance and then decides on the root. It also reads a config variable that all managers
 * share, so RegisterConfigVars has to run before any spawning.
 */
#include "battle/raid/loot/DroppedItemSpawnPointManager.h"

#include "battle/raid/loot/ItemSpawnPointData.h"
#include "battle/rules/state/DroppedItem.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/random/RandomUtils.h"
#include "engine/log/Log.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"
#include "items/spawn/ItemAtSpawnPointUtils.h"

namespace battle {

using items::ItemPtr;
using items::ItemAtSpawnPointUtils::Discard;

namespace {

const engine::Logger kLog = engine::Logger::Get("DroppedItemSpawnPointManager");

// Null until RegisterConfigVars has run; TrySpawnItems uses it without a check.
core::ConfigVar* _forceSpawnSomethingInContainer;

// Null means that the point has no usable container, and the caller then treats the loot as loose.
// An item created from a template that is no container is discarded first.
ItemPtr CreateContainer(const DroppedItemSpawnPoint& point, items::IItemsManager& itemsManager) {
  const ItemPtr container = point.ContainerTemplateId ? itemsManager.Create(*point.ContainerTemplateId) : nullptr;
  if (!container) return nullptr;
  if (!container->IsContainer()) {
    Discard(itemsManager, *container);
    return nullptr;
  }
  // Runs before the loot is put in, so this call doesn't touch the status of the generated items.
  items::ItemUtils::SetStatusRecursively(*container, items::ItemStatusId::Mint, items::StatusMode::Add);
  return container;
}

void GenerateJunk(const items::GenerateContext& context, std::vector<ItemPtr>& generatedItems) {
  items::ItemByCriteria junk;
  junk.CategoryId = 17;
  junk.MaxSize = items::ItemSize{2, 2};
  // Each pass appends to the same list, so the results of both end up in the container.
  for (int i = 0; i < 2; ++i) junk.Generate(context, generatedItems);
}

}  // namespace

void DroppedItemSpawnPointManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_forceSpawnSomethingInContainer, {"items.force_spawn_something_in_container", "false",
                                                           "if enable spawn additional items in containers on map"});
}

DroppedItemSpawnPointManager::DroppedItemSpawnPointManager(const core::ILoadableRepositoryManager& repositories)
    : _spawnPoints(*repositories.GetRepository<IItemSpawnPointDataRepository>()),
      _legacySpawnPoints(*repositories.GetRepository<IDroppedItemSpawnPointDataRepository>()) {}

SpawnedItemInfo DroppedItemSpawnPointManager::TrySpawnItems(const DroppedItemSpawnPoint& itemSpawnPoint,
                                                            const items::GenerateContext& context,
                                                            bool forPlayer) const {
  const core::UniqueId& id = itemSpawnPoint.ItemSpawnPointId;
  // The flag selects one repository, and there is no fallback to the other when the id is missing
  // there.
  const ItemSpawnPointData* data =
      itemSpawnPoint.IsLegacy ? _legacySpawnPoints.TryGetData(id) : _spawnPoints.TryGetData(id);
  if (!data) {
    kLog.Error("No data for item spawn point (ItemSpawnPointName={ItemSpawnPointName})",
               itemSpawnPoint.ItemSpawnPointName);
    return {};
  }
  // Leaves before anything is rolled or created, so a personal point has no effect on a spawn for
  // everybody.
  if (data->Personal && !forPlayer) return {};
  std::vector<ItemPtr> generated;
  // The comparison is strict: a Chance of 0.3 passes on a draw of 0.29 but not on 0.3.
  if (data->Item && core::RandomUtils::NextDouble() < data->Chance) data->Item->Generate(context, generated);

  // The container is created even when the roll failed, so it may appear empty unless the config
  // variable adds something.
  ItemPtr root = CreateContainer(itemSpawnPoint, context.ItemsManager);
  if (root) {
    if (generated.empty() && _forceSpawnSomethingInContainer->BoolValue()) GenerateJunk(context, generated);
    items::ItemAtSpawnPointUtils::FillContainer(context.ItemsManager, *root, generated);
  } else if (generated.size() == 1) {
    root = generated.front();
  } else if (!generated.empty()) {
    kLog.Error("Generated multiple items but no container at spawn point (ItemSpawnPointName={ItemSpawnPointName})",
               itemSpawnPoint.ItemSpawnPointName);
    // Without a container only a single item can lie at the point. The whole batch is discarded,
    // not just the surplus, and the root stays null.
    for (const ItemPtr& item : generated) Discard(context.ItemsManager, *item);
  }
  return {root, data->Personal};
}

}  // namespace battle
