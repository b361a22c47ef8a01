/*
 * Creates the items that stand for shelter modules, replaces them when a build is over and keeps
 * the power generator's taken sockets in step. TryUpdateModuleInformation makes the successor
 * through CreateModule and hands it the power state, fuel and contents of the old item;
 * UpdateShelterModule swaps two such items in the shelter. Nothing is kept here between calls, the
 * state is in the items' components.
 */
#include "meta/shelter/ShelterModuleUtils.h"

#include "core/events/EventBus.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "items/components/DurabilityComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "meta/shelter/ShelterEvents.h"

namespace meta::ShelterModuleUtils {

using items::Item;
using items::ShelterModuleComponent;
using items::ShelterModuleStatus;

static const engine::Logger kLog = engine::Logger::Get("ShelterModuleUtils");

items::ItemPtr CreateModule(items::IItemsManager& itemsManager, const core::UniqueId& templateId,
                            const core::UniqueId& foundationId, int32_t level) {
  items::ItemPtr module = itemsManager.Create(templateId);
  // A failed Create and a template without a ShelterModuleComponent end in the same error, so a
  // result that isn't null has the component. TryUpdateModuleInformation relies on that.
  auto* component = module ? module->GetComponent<ShelterModuleComponent>() : nullptr;
  if (!component) {
    kLog.Error("Can't create module item (foundationId={foundationId};templateId={templateId};level={level})",
               foundationId, templateId, level);
    return nullptr;
  }
  component->ShelterModuleFoundationId = foundationId;
  component->Status = ShelterModuleStatus::Ready;
  component->CurrentLevel = level;
  if (module->IsContainer()) module->Container()->SetInspected(true);  // the player built it: nothing to search
  return module;
}

void FreeUnusedSockets(const Item& shelter) {
  // The count is finished before any socket is freed, since the generator can come before modules
  // that aren't counted yet. With 3 taken sockets and 2 connected modules one socket is freed;
  // with 1 taken and 2 connected nothing happens, as this only lowers the number. Of several
  // generators the first is used.
  int32_t connectedCount = 0;
  items::PowerGeneratorComponent* generator = nullptr;
  for (Item& item : shelter.Container()->GetItems(false)) {
    const auto* module = item.GetComponent<ShelterModuleComponent>();
    if (module && module->IsPowerGeneratorConnected) ++connectedCount;
    if (!generator) generator = item.GetComponent<items::PowerGeneratorComponent>();
  }
  while (generator && generator->ModulesCount() > connectedCount) generator->TryDecrease();
}

void UpdateShelterModule(const core::UniqueId& oldModuleId, Item& newModule, Item& shelter) {
  items::IItemsContainer* modules = shelter.Container();
  if (!modules) return;
  // The old module goes first, so that its place is free for the new one and FreeUnusedSockets
  // doesn't count it any more. If it is missing, the new one is added all the same.
  const items::ItemPtr old = modules->RemoveItem(oldModuleId);
  if (!old) kLog.Warn("Can't remove old module (oldModuleId={oldModuleId})", oldModuleId);
  if (newModule.Parent() != &shelter) AddToShelter(newModule, shelter);
  FreeUnusedSockets(shelter);
}

void AddToShelter(Item& module, Item& shelter) {
  if (!items::ItemsContainerUtils::AddItemIntoContainerAndExpandIfNecessary(*shelter.Container(), module))
    kLog.Error("The shelter has no room for a module (module={module})", module);
}

void MoveContents(Item& oldModule, Item& newModule) {
  if (!oldModule.IsContainer()) return;
  std::string lostItems;
  // ToList makes a list of its own, because RemoveItem changes the container during the loop.
  // `moved` holds the item while it is in neither container.
  for (Item* item : items::ItemsEnumerable(oldModule.Container(), false).ToList()) {
    const items::ItemPtr moved = oldModule.Container()->RemoveItem(*item);
    if (!newModule.IsContainer() ||
        !items::ItemsContainerUtils::AddItemIntoContainerAndExpandIfNecessary(*newModule.Container(), *moved))
      lostItems += "(item=" + item->Id().ToString() + ",template=" + item->TemplateId().ToString() + ")";
  }
  if (lostItems.empty()) return;
  const auto& state = *newModule.GetComponent<ShelterModuleComponent>();
  kLog.Error(
      "New module is not a container, lost items "
      "(foundationId={foundationId};itemTemplateId={itemTemplateId};level={level};lostItems=({lostItems}))",
      state.ShelterModuleFoundationId, newModule.TemplateId(), state.CurrentLevel, lostItems);
}

// Copies the fuel and the number of connected modules from an old power generator to the new one.
static void KeepRunning(const Item& oldModule, Item& newModule) {
  const auto* oldGenerator = oldModule.GetComponent<items::PowerGeneratorComponent>();
  auto* newGenerator = newModule.GetComponent<items::PowerGeneratorComponent>();
  if (!oldGenerator || !newGenerator) return;
  // FreeUnusedSockets can't raise the count, so the sockets have to be taken again here: 3 modules
  // on the old generator give 3 calls of TryIncrease.
  for (int32_t i = 0; i < oldGenerator->ModulesCount(); ++i) newGenerator->TryIncrease();
  const auto* oldTank = oldModule.GetComponent<items::DurabilityComponent>();
  auto* newTank = newModule.GetComponent<items::DurabilityComponent>();
  if (oldTank && newTank) newTank->SetDurability(oldTank->Durability());
}

items::ItemPtr TryUpdateModuleInformation(Item& oldModule, const core::UniqueId& accountId,
                                          core::IEventPublisher& eventPublisher, items::IItemsManager& itemsManager,
                                          const ShelterModuleFoundationData& foundation,
                                          const core::UniqueId& defaultTemplateId) {
  const auto& old = *oldModule.GetComponent<ShelterModuleComponent>();
  // A build without an end time counts as not over; one that ends exactly now is over.
  if (old.Status != ShelterModuleStatus::Building || !old.WillBeReadyAtUtc ||
      *old.WillBeReadyAtUtc > core::DateTimeUtils::UtcNow())
    return nullptr;
  // CurrentLevel keeps the old level during the build: a module with 2 that is being built becomes
  // 3 here.
  const int32_t level = old.CurrentLevel + 1;
  const ShelterModuleBuildRequirement* data = foundation.GetBuildRequirementsFor(level);
  if (!data) {
    kLog.Error(
        "Next level of module finished build, but there no such level "
        "(foundationId={foundationId};nextLevel={level})",
        foundation.Id, level);
    return nullptr;
  }
  items::ItemPtr newModule = CreateModule(
      itemsManager, data->ItemTemplateId.IsEmpty() ? defaultTemplateId : data->ItemTemplateId, foundation.Id, level);
  // Up to here the old module is untouched, so the same call can be made again after a null.
  if (!newModule) return nullptr;
  auto& state = *newModule->GetComponent<ShelterModuleComponent>();
  state.IsPowerGeneratorConnected = old.IsPowerGeneratorConnected && state.IsPowerGeneratorCompatible();
  KeepRunning(oldModule, *newModule);
  MoveContents(oldModule, *newModule);
  // `old` refers into oldModule, so this has to come after its last use. The event below goes out
  // before the caller has put the new item into the shelter.
  itemsManager.Remove(oldModule.Id());
  eventPublisher.Publish(ShelterModuleUpgradeEventArgs(accountId, foundation.Id, level, ShelterModuleStatus::Ready));
  return newModule;
}

const ShelterModuleBuildRequirement* GetNextLevel(const ShelterModuleComponent& module,
                                                  const IShelterModuleFoundationDataRepository& foundations) {
  const ShelterModuleFoundationData* foundation = foundations.TryGetData(module.ShelterModuleFoundationId);
  // Also null for an unknown foundation. A module at level 0 gets the requirements of level 1.
  return foundation ? foundation->GetBuildRequirementsFor(module.CurrentLevel + 1) : nullptr;
}

void AddAttributeModifiers(const Item& module, const IShelterModuleFoundationDataRepository& foundations,
                           std::vector<items::AttributeModifierPtr>& result) {
  const auto* component = module.GetComponent<ShelterModuleComponent>();
  const ShelterModuleFoundationData* foundation =
      component ? foundations.TryGetData(component->ShelterModuleFoundationId) : nullptr;
  const ShelterModuleBuildRequirement* data =
      foundation ? foundation->GetBuildRequirementsFor(component->CurrentLevel) : nullptr;
  // If the component, the foundation or the level is missing, `result` stays as it was.
  if (data) result.insert(result.end(), data->AttributeModifiers.begin(), data->AttributeModifiers.end());
}

}  // namespace meta::ShelterModuleUtils
