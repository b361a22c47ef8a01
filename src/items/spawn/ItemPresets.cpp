/*
 * Entry points for code that wants items without a raid's context. GenerateItemsFromRewards
 * resolves preset ids and passes each generator to GenerateItems, which builds the context and
 * starts it. CreateRewardsDto goes one step further and turns the generated items into DTOs.
 */
#include "items/spawn/ItemPresets.h"

#include "engine/types/TypeBuilder.h"
#include "items/components/OriginComponents.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/resources/ItemWithOptionalContainer.h"

namespace items {

namespace ItemPresetUtils {

// GenerateContext only holds a reference, so this map has to outlive each call. Being empty, it
// leaves every template at a multiplier of 1.
static const std::unordered_map<core::UniqueId, float> kNoWeightModifiers;

// Skips null generators as well as unknown presets, because GenerateItems needs a reference. The
// results of all presets end up in one list and aren't assembled with each other here.
void GenerateItemsFromRewards(std::span<const core::UniqueId> itemPresetIds, const IItemPresetDataRepository& presets,
                              const IItemTemplatesRepository& templates, IItemsManager& itemsManager,
                              std::vector<ItemPtr>& generatedItems, bool withoutRegistration) {
  for (const core::UniqueId& id : itemPresetIds)
    if (const ItemPresetData* preset = presets.TryGetData(id))
      for (const auto& itemAtSpawnPoint : preset->ItemsAtSpawnPoint)
        if (itemAtSpawnPoint)
          GenerateItems(*itemAtSpawnPoint, presets, templates, itemsManager, generatedItems, true, withoutRegistration);
}

void GenerateItems(const IItemAtSpawnPoint& itemAtSpawnPoint, const IItemPresetDataRepository& presets,
                   const IItemTemplatesRepository& templates, IItemsManager& itemsManager,
                   std::vector<ItemPtr>& generatedItems, bool ignoreRandom, bool withoutRegistration) {
  // The empty braces stand for PlayerItems: no player's items are available to generators that
  // check requirements.
  const GenerateContext context{presets, templates,    kNoWeightModifiers, itemsManager,
                                {},      ignoreRandom, withoutRegistration};
  itemAtSpawnPoint.Generate(context, generatedItems);
}

std::vector<ItemWithContainerDto> CreateRewardsDto(std::span<const core::UniqueId> itemPresetIds,
                                                   const IItemPresetDataRepository& presets,
                                                   const IItemTemplatesRepository& templates,
                                                   IItemsManager& itemsManager,
                                                   const TrackingComponent* trackingSource) {
  std::vector<ItemPtr> items;
  // The items only serve as the source of the DTOs, so they are created without registration and
  // the manager has no entries to clean up.
  GenerateItemsFromRewards(itemPresetIds, presets, templates, itemsManager, items, true);
  // Has to come before the conversion, so that the DTOs are made from items that already have
  // their tracking set.
  for (const ItemPtr& item : items) ItemWithOptionalContainerUtils::SetTracking(trackingSource, *item);
  std::vector<ItemWithContainerDto> rewards;
  ItemWithOptionalContainerUtils::CreateRewardsFromItems(items, rewards, ItemStatusId::None);
  return rewards;
}

}  // namespace ItemPresetUtils

void ItemPresetData::Describe(engine::TypeBuilder<ItemPresetData>& t) {
  t.Field("Id", &ItemPresetData::Id);
  t.Field("Alias", &ItemPresetData::Alias);
  t.Field("ItemsAtSpawnPoint", &ItemPresetData::ItemsAtSpawnPoint);
}

}  // namespace items
