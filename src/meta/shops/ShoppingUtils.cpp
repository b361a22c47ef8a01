/*
 * Turns a list of currencies into one item that holds them, built up from an empty default item.
 */
#include "meta/shops/ShoppingUtils.h"

#include "items/components/BaseComponent.h"
#include "items/components/ContainerComponents.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/model/IItemsManager.h"

namespace meta::ShoppingUtils {

items::ItemPtr ConvertCurrencies(items::IItemsManager& itemsManager, const core::UniqueId& equipmentId,
                                 const std::optional<std::vector<items::ItemDto>>& sessionCurrencies) {
  // A missing list gives null, but an empty one gives an empty purse.
  if (!sessionCurrencies) return nullptr;
  items::ItemPtr purse = items::Item::CreateDefault(equipmentId, nullptr);
  items::SimpleContainerComponentData grid;
  // Lets the grid grow, so that the number of currencies needn't be known here.
  grid.AllowExpand = true;
  purse->AddComponent(std::make_unique<items::SimpleContainerComponent>(std::move(grid)));
  // A copy, so clearing the parent below leaves the caller's list unchanged.
  for (items::ItemDto currency : *sessionCurrencies) {
    currency.ParentId = core::UniqueId::Empty;
    const items::ItemPtr item = itemsManager.Create(currency);
    // One currency that can't be created or placed discards the whole purse, so the caller doesn't
    // get a partial sum.
    if (!item || !items::ItemsContainerUtils::AddItemIntoContainerAndExpandIfNecessary(*purse->Container(), *item))
      return nullptr;
  }
  return purse;
}

}  // namespace meta::ShoppingUtils
