/*
 * Gives freshly created items their default contents. InitializeItemByDefaults chooses one
 * treatment by the item's components; the firearm path is the longest and runs from module slots
 * to a magazine and on to its cartridges. New items are made by the items manager from template
 * ids, which come either from a slot's default or from a random pick in a filtered template list.
 * A part that can't be created is logged and left out, while the item itself is kept.
 */
#include "items/spawn/SpawnPointItemsHelper.h"

#include <algorithm>
#include <iterator>

#include "core/random/RandomUtils.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/model/IItemsFilter.h"
#include "items/model/IItemsManager.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("SpawnPointItemsHelper");

namespace SpawnPointItemsHelper {

// Null stands for two cases: an unknown template and one that CheckStackCapacity rejects. Each
// call uses a fresh id, so one template can serve for many items.
static ItemPtr CreateFrom(IItemsManager& itemsManager, const core::UniqueId& templateId) {
  const Item* itemTemplate = itemsManager.TryGetTemplate(templateId);
  if (!itemTemplate || !CheckStackCapacity(*itemTemplate)) return nullptr;
  return itemsManager.Create(core::UniqueId::New(), templateId);
}

void InitializeItemByDefaults(IItemsManager& itemsManager, Item& item, const Templates& itemsTemplates) {
  // The order of the tests decides: an item with several of these components gets only the first
  // matching treatment, so a stack is filled only when the item is neither a firearm nor a
  // magazine.
  if (item.HasComponent<FirearmComponent>()) {
    CreateDefaultSlotItems(itemsManager, item, itemsTemplates);
  } else if (item.HasComponent<MagazineComponent>()) {
    LoadFullMagazine(itemsManager, item, itemsTemplates);
  } else if (auto* stack = item.GetComponent<StackableComponent>(); stack && CheckStackCapacity(item)) {
    stack->SetQuantity(stack->StackCapacity());
  }
}

static void FillEmptySlots(IItemsManager& itemsManager, SlotItemsContainer& container,
                           const std::vector<WeaponModuleSlot>& slots, const Templates& itemsTemplates) {
  for (const WeaponModuleSlot& slot : slots) {
    // Occupied slots are left alone, so a second call for the same weapon doesn't replace or
    // double its modules.
    if (slot.DefaultItemTemplateId.IsEmpty() || container.GetItemInSlot(static_cast<int32_t>(slot.Type))) continue;
    const ItemPtr module = CreateFrom(itemsManager, slot.DefaultItemTemplateId);
    if (!module) {
      kLog.Error("Can't create item from template {TemplateId}!", slot.DefaultItemTemplateId);
      continue;
    }
    container.AddItem(*module);
    // Modules can have slots of their own, so this calls back into CreateDefaultSlotItems. The
    // recursion ends at modules with nothing left to fill.
    if (module->HasComponent<WeaponModuleComponent>()) CreateDefaultSlotItems(itemsManager, *module, itemsTemplates);
  }
}

void CreateDefaultSlotItems(IItemsManager& itemsManager, Item& weaponItem, const Templates& itemsTemplates) {
  const std::vector<WeaponModuleSlot>* slots = WeaponModuleSlot::GetModificationSlots(weaponItem);
  SlotItemsContainer* container = GetSlots(weaponItem);
  // An item without modification slots leaves here, before the magazine step as well.
  if (!slots || slots->empty() || !container) return;
  FillEmptySlots(itemsManager, *container, *slots, itemsTemplates);

  const auto* firearm = weaponItem.GetComponent<FirearmComponent>();
  if (!firearm) return;
  // The magazine is looked up only after the slots are filled, because a default module may
  // already have taken this slot.
  Item* magazine = firearm->GetItemInSlot(WeaponSlotType::Magazine);
  // Keeps the new magazine alive until the end of the method, since the code below works with a
  // raw pointer to it.
  ItemPtr newMagazine;
  if (!magazine) {
    newMagazine =
        CreateDefaultMagazine(itemsManager, firearm->GetFilterForSlot(WeaponSlotType::Magazine).get(), itemsTemplates);
    magazine = newMagazine.get();
    if (!magazine) {
      kLog.Error("Can't create default magazine for weapon {WeaponTemplateId}!", weaponItem.TemplateId());
      return;
    }
    container->AddItem(*magazine);
  }
  // A magazine that was already in the weapon is filled up too, not just a new one.
  LoadFullMagazine(itemsManager, *magazine, itemsTemplates);
}

void LoadFullMagazine(IItemsManager& itemsManager, Item& magazineItem, const Templates& itemsTemplates) {
  auto* magazine = magazineItem.GetComponent<MagazineComponent>();
  if (!magazine) {
    kLog.Error("Magazine Item has no MagazineComponent component!");
    return;
  }
  Templates cartridgeTemplates;
  std::ranges::copy_if(itemsTemplates, std::back_inserter(cartridgeTemplates), [&](const auto& itemTemplate) {
    const auto* cartridge = itemTemplate->template GetComponent<CartridgeComponent>();
    return cartridge && cartridge->CaliberType() == magazine->CaliberType();
  });
  // One template is drawn for the whole magazine, so the added cartridges are all of one kind.
  // Without a template of the right caliber the list is empty and the result is null.
  const ItemPtr cartridges = CreateRandomItemFromTemplate(itemsManager, cartridgeTemplates);
  if (cartridges) {
    LoadFullMagazine(*magazine, *cartridges);
  } else {
    kLog.Error("Can't create default cartridge for magazine {MagazineTemplateId}!", magazineItem.TemplateId());
  }
}

void LoadFullMagazine(MagazineComponent& magazine, Item& cartridges) {
  auto* stack = cartridges.GetComponent<StackableComponent>();
  if (!stack || !CheckStackCapacity(cartridges)) return;
  while (!magazine.IsFull()) {
    // The stack is set back to its capacity before each load, so that it can't run out midway. The
    // loop ends only when IsFull turns true, so each load has to bring the magazine closer to
    // that.
    stack->SetQuantity(stack->StackCapacity());
    magazine.ForceLoadCartridge(cartridges);
  }
}

ItemPtr CreateDefaultMagazine(IItemsManager& itemsManager, const IItemsFilter* itemsFilter,
                              const Templates& itemsTemplates) {
  // The filtered list is a temporary that is gone after this statement. The pointer stays usable
  // because itemsTemplates holds the same templates.
  const Item* itemTemplate = GetRandomTemplate(GetCompatibleItemTemplates(itemsTemplates, itemsFilter));
  if (itemTemplate) return CreateFrom(itemsManager, itemTemplate->Id());
  kLog.Error("Can't find compatible magazine template!");
  return nullptr;
}

ItemPtr CreateRandomItemFromTemplate(IItemsManager& itemsManager, const Templates& itemsTemplates) {
  const Item* itemTemplate = GetRandomTemplate(itemsTemplates);
  if (itemTemplate) return CreateFrom(itemsManager, itemTemplate->Id());
  kLog.Error("Item template not found!");
  return nullptr;
}

const Item* GetRandomTemplate(const Templates& itemsTemplates) {
  // Created on the first call and then kept, so that later picks continue one random sequence.
  static engine::Random random = core::RandomUtils::CreateRandom();
  // An empty list has no valid index, so it is handled before the draw. With three templates the
  // index has to be 0, 1 or 2.
  if (itemsTemplates.empty()) return nullptr;
  return itemsTemplates[random.Next(static_cast<int32_t>(itemsTemplates.size()))].get();
}

Templates GetCompatibleItemTemplates(const Templates& itemsTemplates, const IItemsFilter* itemsFilter) {
  Templates compatible;
  // A missing filter means that nothing fits, not that everything does.
  if (!itemsFilter) {
    kLog.Error("Can't find compatilbe items, ItemsFilter is NULL!");
    return compatible;
  }
  std::ranges::copy_if(itemsTemplates, std::back_inserter(compatible),
                       [&](const auto& itemTemplate) { return itemsFilter->IsCompatible(*itemTemplate); });
  return compatible;
}

}  // namespace SpawnPointItemsHelper

}  // namespace items
