#pragma once

#include "items/model/ItemTemplatesRepository.h"

namespace items {

class IItemsFilter;
class IItemsManager;
class MagazineComponent;

// Makes a bare new item what a player would want to find: weapons get modules and a magazine, magazines get cartridges,
// stacks are full. What is made for that is registered. Problems are logged and leave the item as far as it got.
namespace SpawnPointItemsHelper {

using Templates = IItemTemplatesRepository::Rows;  // all of them

void InitializeItemByDefaults(IItemsManager& itemsManager, Item& item, const Templates& itemsTemplates);
// Fills empty slots, also those of the new modules.
void CreateDefaultSlotItems(IItemsManager& itemsManager, Item& weaponItem, const Templates& itemsTemplates);
// With any cartridges that fit.
void LoadFullMagazine(IItemsManager& itemsManager, Item& magazineItem, const Templates& itemsTemplates);
// With these, of which there are always enough.
void LoadFullMagazine(MagazineComponent& magazine, Item& cartridges);

// --- Any of the templates: null when there is none

ItemPtr CreateDefaultMagazine(IItemsManager& itemsManager, const IItemsFilter* itemsFilter,
                              const Templates& itemsTemplates);
ItemPtr CreateRandomItemFromTemplate(IItemsManager& itemsManager, const Templates& itemsTemplates);
const Item* GetRandomTemplate(const Templates& itemsTemplates);
Templates GetCompatibleItemTemplates(const Templates& itemsTemplates, const IItemsFilter* itemsFilter);

}  // namespace SpawnPointItemsHelper
}  // namespace items
