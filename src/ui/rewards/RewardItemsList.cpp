/*
 * Turns rewards into example items and shows each one in a cell of the list. Both public ways to
 * add rewards end in Show, which keeps the items and fills the cells. Clear drops the cells, then
 * has ReleaseUiItems take the items out of the manager. InjectFrom has to run before the first
 * Add, which uses the injected pointers without a check.
 */
#include "ui/rewards/RewardItemsList.h"

#include "battle/client/photostudio/IPhotoStudio.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/StackableComponent.h"
#include "items/data/RewardData.h"
#include "items/model/Item.h"
#include "ui/items/views/item/UiItemsManager.h"

namespace ui {

void RewardItemsList::Describe(engine::TypeBuilder<RewardItemsList>& t) {
  t.Field("_list", &RewardItemsList::_list);
}

void RewardItemsList::InjectFrom(engine::Scope& scope) {
  scope.Get(_uiItemsManager, _itemTemplatesRepository, _itemPresetDataRepository, _photoStudioManager);
}

void RewardItemsList::Add(const items::ItemsRewardData& reward, ItemView::IClickEventsHandler& clickHandler) {
  for (const items::ItemWithOptionalContainer& description : reward.ItemRewards)
    Add(description, items::ItemStatusId::Mint, clickHandler);
  // The items of all presets are collected here first and shown together, after the single items.
  std::vector<items::ItemPtr> items;
  items::ItemPresetUtils::GenerateItemsFromRewards(reward.ItemPresetRewards, *_itemPresetDataRepository,
                                                   *_itemTemplatesRepository, _uiItemsManager->Manager(), items, false);
  Show(items, items::ItemStatusId::Mint, clickHandler);
}

void RewardItemsList::Add(const items::ItemWithOptionalContainer& description, items::ItemStatusId statuses,
                          ItemView::IClickEventsHandler& clickHandler) {
  Show(_uiItemsManager->CreateItems(description), statuses, clickHandler);
}

void RewardItemsList::Show(std::span<const items::ItemPtr> items, items::ItemStatusId statuses,
                           ItemView::IClickEventsHandler& clickHandler) {
  for (const items::ItemPtr& item : items) {
    // Kept for Clear, which needs the ids to remove the items; the cell gets only a raw pointer.
    _items.push_back(item);
    auto& itemView = *_list.Add().Find<ItemView>();
    itemView.InitializeFrom(item.get(), false, false);
    itemView.HideLevelArmor();
    itemView.SetStatusMark(statuses);
    itemView.SetQuantityVisible(item->GetComponent<items::StackableComponent>() != nullptr);
    itemView.ClickEventsHandler = &clickHandler;
    _photoStudioManager->SetItemIcon(item.get(), itemView, true);
  }
}

void RewardItemsList::Clear() {
  _list.Clear();
  // The manager is null until InjectFrom has run, so an unused list can be cleared too.
  if (_uiItemsManager) ReleaseUiItems(*_uiItemsManager, _items);
}

void ReleaseUiItems(IUiItemsManager& uiItemsManager, std::vector<items::ItemPtr>& items) {
  // An item with the id of its template is the shared example and stays in the manager.
  for (const items::ItemPtr& item : items)
    if (item->Id() != item->TemplateId()) uiItemsManager.TryRemove(item->Id());
  items.clear();
}

}  // namespace ui
