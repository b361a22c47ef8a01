/*
 * Turns inventory DTOs into items and lets an account's inventory grow by pages. GetInventoryItem
 * and ApplyInventory both deal with the two halves of an InventoryDto in the same order, first the
 * item and then the content of its container. Page grants arrive as events: both handlers that
 * SubscribeToEvents registers lead to AddPagesToInventory, which makes an item from a template and
 * puts it into the inventory's container.
 */
#include "meta/shelter/InventoryManagerUtils.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/ContainerComponents.h"
#include "items/components/ShelterComponents.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/dto/ItemFactory.h"
#include "meta/account/AccountContext.h"
#include "meta/shelter/ShelterEvents.h"

namespace meta {

void InventoryPagesUpgradeEventArgs::Describe(engine::TypeBuilder<InventoryPagesUpgradeEventArgs>& t) {
  t.Base<core::GameEventArgs>();
  t.Field("InventoryPagesTemplates", &InventoryPagesUpgradeEventArgs::InventoryPagesTemplates);
}

namespace InventoryManagerUtils {

static const engine::Logger kLog = engine::Logger::Get("InventoryManagerUtils");

// An item that the manager already has is returned as it stands, and nothing of the DTO is applied
// to it. Bringing such an item up to date is the work of ApplyInventory.
items::ItemPtr GetInventoryItem(const items::InventoryDto& inventoryDto, items::IItemsManager& itemsManager) {
  if (items::Item* known = itemsManager.Find(inventoryDto.ItemDto.Id)) {
    kLog.Info("Inventory found in items manager. InventoryId={InventoryId}", known->Id());
    return known->shared_from_this();
  }
  items::ItemPtr inventory = itemsManager.Create(inventoryDto.ItemDto);
  if (!inventory || !inventory->IsContainer()) {
    kLog.Error("Can't create inventory from Dto (ItemDto={ItemDto})", inventoryDto.ItemDto);
    return nullptr;
  }
  // The content goes into the container of the item just made, so the check above has to come
  // first.
  items::ItemsContainerFactory::ApplyChanges(itemsManager, *inventory->Container(), inventoryDto.ItemsContainerDto);
  return inventory;
}

// The item must be a container, because Container() is dereferenced without a check.
void ApplyInventory(items::Item& inventory, const items::InventoryDto& inventoryDto,
                    items::IItemsManager& itemsManager) {
  items::ItemFactory::ApplyDto(itemsManager, inventory, inventoryDto.ItemDto);
  items::ItemsContainerFactory::ApplyChanges(itemsManager, *inventory.Container(), inventoryDto.ItemsContainerDto);
  inventory.Container()->SetInspected(true);
}

// The event names a foundation, from which the module is looked up. A missing module, or one
// without an InventoryPagesComponent, grants no pages.
static void HandleShelterModuleUpgrade(const ShelterModuleUpgradeEventArgs& upgrade, AccountContext& accountContext) {
  if (upgrade.Status != items::ShelterModuleStatus::Ready) return;
  const items::Item* module = accountContext.GetShelterModule(upgrade.ShelterModuleFoundationId);
  const auto* pages = module ? module->GetComponent<items::InventoryPagesComponent>() : nullptr;
  if (pages) AddPagesToInventory(accountContext, pages->NewPageTemplates());
}

void SubscribeToEvents(core::IEventSubscriber& eventSubscriber, AccountContext& accountContext) {
  // Both handlers hold the context by reference, so a call after its end would use a dead object.
  eventSubscriber.Subscribe<ShelterModuleUpgradeEventArgs>(
      [&](const auto& upgrade) { HandleShelterModuleUpgrade(upgrade, accountContext); }, &accountContext);
  eventSubscriber.Subscribe<InventoryPagesUpgradeEventArgs>(
      [&](const auto& upgrade) { AddPagesToInventory(accountContext, upgrade.InventoryPagesTemplates); },
      &accountContext);
}

void AddPagesToInventory(AccountContext& accountContext, std::span<const core::UniqueId> newPageTemplates) {
  items::IItemsContainer* inventory = accountContext.GetInventoryContainer();
  if (!inventory) return;
  // One bad template doesn't stop the others: of three templates with an unknown second one, the
  // first and the third are still tried. An id that occurs twice makes two pages.
  for (const core::UniqueId& templateId : newPageTemplates) {
    const items::Item* pageTemplate = accountContext.GetRepositories().ItemTemplates.TryGetData(templateId);
    if (!pageTemplate) {
      kLog.Error("Can't find inventory template (TemplateId={TemplateId})", templateId);
      continue;
    }
    // Checked on the template, before an item is made from it, because the new page's Container()
    // is used below without a check.
    if (!pageTemplate->HasComponent<items::SimpleContainerComponent>()) {
      kLog.Error("Inventory template doesn't have a container (TemplateId={TemplateId})", templateId);
      continue;
    }
    const items::ItemPtr page = accountContext.ItemsManager().Create(templateId);
    if (!page) continue;
    page->Container()->SetInspected(true);
    if (items::ItemsContainerUtils::AddItemIntoContainerAndExpandIfNecessary(*inventory, *page)) {
      kLog.Info("Added inventory page from template (InventoryId={InventoryId},TemplateId={TemplateId})",
                inventory->OwnerId(), templateId);
    } else {
      kLog.Error("No room for inventory page (InventoryId={InventoryId},TemplateId={TemplateId})", inventory->OwnerId(),
                 templateId);
    }
  }
}

}  // namespace InventoryManagerUtils
}  // namespace meta
