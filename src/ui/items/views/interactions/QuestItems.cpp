/*
 * Builds example items for a quest objective, to be shown as icons. CollectUiItemsForObjective
 * gathers them from the objective's filter, its items to take and its additional icons, in that
 * order, and appends them to the caller's list. Filters are resolved by
 * AddItemFromTemplateIdFilter, which goes down into groups. Whatever can't be created is left out,
 * so the list gets no null entries.
 */
#include "ui/items/views/interactions/QuestItems.h"

#include "items/filters/FilterGroups.h"
#include "items/filters/ItemValueFilters.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "meta/quests/objectives/ItemPlaceObjectives.h"
#include "meta/quests/objectives/RaidObjectives.h"
#include "ui/framework/QuestTexts.h"
#include "ui/items/views/item/UiItemsManager.h"

namespace ui::QuestUtils {

static void Append(std::vector<items::ItemPtr>& list, items::ItemPtr item) {
  if (item) list.push_back(std::move(item));
}

items::ItemPtr CreateItemFromItemWithOptionalContainer(
    IUiItemsManager& uiItemsManager, const items::ItemWithOptionalContainer& itemWithOptionalContainer) {
  // Several items may come back, of which the first stands for all. The check for an empty list is
  // needed because front() on an empty vector is undefined.
  const std::vector<items::ItemPtr> items = uiItemsManager.CreateItems(itemWithOptionalContainer);
  return items.empty() ? nullptr : items.front();
}

void AddItemFromTemplateIdFilter(IUiItemsManager& uiItemsManager, const items::IItemsFilter* filter,
                                 std::vector<items::ItemPtr>& itemsCache, bool singleItem) {
  // A dynamic_cast of null gives null, so a missing filter falls through both branches and adds
  // nothing.
  if (const auto* ids = dynamic_cast<const items::ItemTemplateIdFilter*>(filter)) {
    for (const core::UniqueId& id : ids->TemplateIds()) {
      // Append skips null, so only a grown list proves that an item was added. If the first
      // template yields nothing, the second gets its chance even with singleItem.
      const size_t before = itemsCache.size();
      Append(itemsCache, uiItemsManager.GetTemplateAsItem(id));
      if (singleItem && itemsCache.size() > before) return;
    }
  } else if (const auto* group = dynamic_cast<const items::ItemsFilterGroup*>(filter)) {
    for (const items::ItemsFilterPtr& each : group->GetItemsFilters())
      AddItemFromTemplateIdFilter(uiItemsManager, each.get(), itemsCache, false);
  }
}

bool CollectUiItemsForObjective(IUiItemsManager& uiItemsManager, const meta::QuestObjective& objective,
                                std::vector<items::ItemPtr>& itemsCache) {
  // The flag hides only the items found through filters; items to take and additional icons are
  // appended regardless.
  if (!objective.Data->HideObjectiveIcons) {
    const items::IItemsFilter* filter = FindWantedItems(objective);
    // An objective of one of these two types uses its own filter in place of the one from
    // FindWantedItems, even if its own is null.
    if (const auto* place = engine::As<meta::PlaceItemObjective>(&objective)) filter = place->ItemsFilter.get();
    if (const auto* slot = engine::As<meta::EquipmentSlotItemObjective>(&objective)) filter = slot->ItemsFilter.get();
    AddItemFromTemplateIdFilter(uiItemsManager, filter, itemsCache, false);
  }
  if (const auto* take = engine::As<meta::TakeItemsObjective>(&objective))
    for (const items::ItemWithOptionalContainer& item : take->Items)
      Append(itemsCache, CreateItemFromItemWithOptionalContainer(uiItemsManager, item));
  for (const items::ItemWithOptionalContainer& icon : objective.Data->AdditionalItemIcons)
    Append(itemsCache, CreateItemFromItemWithOptionalContainer(uiItemsManager, icon));
  return !itemsCache.empty();
}

}  // namespace ui::QuestUtils
