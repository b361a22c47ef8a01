#pragma once

#include "items/model/ItemTemplatesRepository.h"

namespace items {

class IItemsFilter;
class IItemsManager;
class MagazineComponent;

// Makes a new item usable: weapons get modules and a magazine, magazines get cartridges, stacks are filled. The added
// items are registered. Errors are logged, and the item stays as far as it is complete.
namespace SpawnPointItemsHelper {

using Templates = IItemTemplatesRepository::Rows;  // all item templates

void InitializeItemByDefaults(IItemsManager& itemsManager, Item& item, const Templates& itemsTemplates);
// Fills empty module slots with default items, also the slots of the new modules.
void CreateDefaultSlotItems(IItemsManager& itemsManager, Item& weaponItem, const Templates& itemsTemplates);
// Fills the magazine with any cartridges that fit.
void LoadFullMagazine(IItemsManager& itemsManager, Item& magazineItem, const Templates& itemsTemplates);
// Fills the magazine with these cartridges, without reducing their stack.
void LoadFullMagazine(MagazineComponent& magazine, Item& cartridges);

// --- Search the templates; null when there is no suitable one

ItemPtr CreateDefaultMagazine(IItemsManager& itemsManager, const IItemsFilter* itemsFilter,
                              const Templates& itemsTemplates);
ItemPtr CreateRandomItemFromTemplate(IItemsManager& itemsManager, const Templates& itemsTemplates);
const Item* GetRandomTemplate(const Templates& itemsTemplates);
Templates GetCompatibleItemTemplates(const Templates& itemsTemplates, const IItemsFilter* itemsFilter);

}  // namespace SpawnPointItemsHelper
}  // namespace items
