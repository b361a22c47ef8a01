/*
 * Creates and finds items for screens in _itemsManager, the store that the registering methods
 * share. Template examples and copies are looked up by id first, so a repeated request gives the
 * same object instead of a second one. Copies of items with containers also take modules, statuses
 * and the broken state from their prototype.
 */
#include "ui/items/views/item/UiItemsManager.h"

#include "items/containers/SlotItemsContainer.h"
#include "items/mailbox/ItemsReward.h"
#include "items/model/StatusesComponent.h"
#include "items/resources/ItemWithOptionalContainer.h"

namespace ui {
namespace {

using items::ItemPtr;

// Marks a container as inspected: items that screens create need no search.
ItemPtr Inspected(ItemPtr item) {
  // Null passes through, so callers can wrap a creation that may fail.
  if (item && item->IsContainer()) item->Container()->SetInspected(true);
  return item;
}

}  // namespace

ItemPtr UiItemsManager::GetTemplateAsItem(const core::UniqueId& templateId) {
  if (templateId.IsEmpty()) return nullptr;
  if (items::Item* item = _itemsManager.Find(templateId)) return item->shared_from_this();
  // The template's id serves as the item's id too, which lets the lookup above find the item next
  // time.
  return Inspected(_itemsManager.Create(templateId, templateId));
}

ItemPtr UiItemsManager::GetItemFromRewardDto(const items::ItemWithContainerDto& rewardDto) {
  return items::ItemsRewardUtils::CreateItemFrom(rewardDto, _itemsManager);
}

ItemPtr UiItemsManager::CreateItemWithOptionalContainer(const items::ItemWithOptionalContainer& description) {
  return Inspected(items::ItemWithOptionalContainerUtils::CreateItemWithRegistration(_itemsManager, description));
}

std::vector<ItemPtr> UiItemsManager::CreateItems(const items::ItemWithOptionalContainer& description) {
  std::vector<ItemPtr> items = items::ItemWithOptionalContainerUtils::CreateItems(description, _itemsManager, false)
                                   .value_or(std::vector<ItemPtr>());
  // Inspected changes the item that the pointer refers to, so its return value isn't needed here.
  for (const ItemPtr& item : items) Inspected(item);
  return items;
}

ItemPtr UiItemsManager::CreateItemCopyForUi(const core::UniqueId& itemId, const items::Item& itemPrototype) {
  // An existing copy is returned as it is, without another look at the prototype.
  if (items::Item* item = _itemsManager.Find(itemId)) return item->shared_from_this();
  ItemPtr copy = Inspected(_itemsManager.Create(itemId, itemPrototype.TemplateId()));
  if (!copy || !copy->IsContainer()) return copy;
  CopyStateAndModules(*copy, itemPrototype);
  return copy;
}

// Copies modules, then statuses and damage. Statuses come last, since attaching modules changes them.
void UiItemsManager::CopyStateAndModules(items::Item& copy, const items::Item& prototype) {
  // Both sides need slots. Other containers skip this block, so their contents aren't copied.
  if (items::GetSlots(copy) && items::GetSlots(prototype)) {
    for (const items::Item& module : prototype.Container()->GetItems(false)) {
      const ItemPtr moduleCopy = Inspected(_itemsManager.Create(module.TemplateId()));
      if (!moduleCopy) continue;
      // The recursion gives the module its own modules and state before it is attached to the
      // copy.
      CopyStateAndModules(*moduleCopy, module);
      // Create has already registered the module, so one that can't be attached is erased;
      // otherwise it would stay in the manager without belonging to a weapon.
      if (!copy.Container()->AddItem(*moduleCopy, true)) _itemsManager.Erase(moduleCopy->Id());
    }
  }
  const auto* statuses = prototype.GetComponent<items::StatusesComponent>();
  if (auto* copied = copy.GetComponent<items::StatusesComponent>(); copied && statuses)
    copied->Set(statuses->SelfStatuses(), statuses->CompositeStatuses());
  copy.SetBroken(prototype.IsBroken());
}

bool UiItemsManager::TryRemove(const core::UniqueId& itemId) {
  if (!_itemsManager.Has(itemId)) return false;
  _itemsManager.Erase(itemId);
  return true;
}

ItemPtr UiItemsManager::CreateWithoutRegistration(const core::UniqueId& templateId) {
  return _itemsManager.CreateWithoutRegistration(templateId);
}

core::PooledCollectionHandle<std::vector<ItemPtr>> UiItemsManager::GetItemsFromPreset(
    std::span<const core::UniqueId> presets) {
  // The list is borrowed from a pool through the handle, so callers mustn't use the list after
  // they let go of the handle.
  auto items = core::StackPool<ItemPtr>::Get();
  items::ItemPresetUtils::GenerateItemsFromRewards(presets, _itemPresetDataRepository, _itemTemplatesRepository,
                                                   _itemsManager, *items, true);
  return items;
}

}  // namespace ui
