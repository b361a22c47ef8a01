#include "meta/shelter/ShelterModuleUtils.h"

#include "core/events/EventBus.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "items/containers/IItemsContainer.h"
#include "meta/shelter/ShelterEvents.h"

namespace meta::ShelterModuleUtils {

using items::Item;
using items::ShelterModuleComponent;
using items::ShelterModuleStatus;

static const engine::Logger _log = engine::Logger::Get("ShelterModuleUtils");

items::ItemPtr CreateModule(items::IItemsManager& itemsManager, const core::UniqueId& templateId,
                            const core::UniqueId& foundationId, int32_t level) {
  items::ItemPtr module = itemsManager.Create(templateId);
  auto* component = module ? module->GetComponent<ShelterModuleComponent>() : nullptr;
  if (!component) {
    _log.Error("Can't create module item (foundationId={foundationId};templateId={templateId};level={level})",
               foundationId, templateId, level);
    return nullptr;
  }
  component->ShelterModuleFoundationId = foundationId;
  component->Status = ShelterModuleStatus::Ready;
  component->CurrentLevel = level;
  return module;
}

void UpdateShelterModule(const core::UniqueId& oldModuleId, Item& newModule, Item& shelter) {
  items::IItemsContainer* modules = shelter.Container();
  if (!modules) return;
  if (!modules->RemoveItem(oldModuleId)) _log.Warn("Can't remove old module (oldModuleId={oldModuleId})", oldModuleId);
  if (newModule.Parent() != &shelter) modules->AddItem(newModule);
}

static void MoveContents(Item& oldModule, Item& newModule, int32_t level) {
  if (!oldModule.IsContainer()) return;
  std::string lostItems;
  for (Item* item : items::ItemsEnumerable(oldModule.Container(), false).ToList()) {
    const items::ItemPtr moved = oldModule.Container()->RemoveItem(*item);
    if (!newModule.IsContainer() || !newModule.Container()->AddItem(*moved))
      lostItems += "(item=" + item->Id().ToString() + ",template=" + item->TemplateId().ToString() + ")";
  }
  if (!lostItems.empty())
    _log.Error(
        "New module is not a container, lost items "
        "(foundationId={foundationId};itemTemplateId={itemTemplateId};level={level};lostItems=({lostItems}))",
        newModule.GetComponent<ShelterModuleComponent>()->ShelterModuleFoundationId, newModule.TemplateId(), level,
        lostItems);
}

items::ItemPtr TryUpdateModuleInformation(Item& oldModule, const core::UniqueId& accountId,
                                          core::IEventPublisher& eventPublisher, items::IItemsManager& itemsManager,
                                          const ShelterModuleFoundationData& foundation,
                                          const core::UniqueId& defaultTemplateId) {
  const auto& old = *oldModule.GetComponent<ShelterModuleComponent>();
  if (old.Status != ShelterModuleStatus::Building || !old.WillBeReadyAtUtc ||
      *old.WillBeReadyAtUtc > core::DateTimeUtils::UtcNow())
    return nullptr;
  const int32_t level = old.CurrentLevel + 1;
  const ShelterModuleBuildRequirement* data = foundation.GetBuildRequirementsFor(level);
  if (!data) {
    _log.Error(
        "Next level of module finished build, but there no such level "
        "(foundationId={foundationId};nextLevel={level})",
        foundation.Id, level);
    return nullptr;
  }
  items::ItemPtr newModule = CreateModule(
      itemsManager, data->ItemTemplateId.IsEmpty() ? defaultTemplateId : data->ItemTemplateId, foundation.Id, level);
  if (!newModule) return nullptr;
  // Otherwise the generator would count a module that nobody can disconnect.
  newModule->GetComponent<ShelterModuleComponent>()->IsPowerGeneratorConnected = old.IsPowerGeneratorConnected;
  const auto* oldGenerator = oldModule.GetComponent<items::PowerGeneratorComponent>();
  auto* newGenerator = newModule->GetComponent<items::PowerGeneratorComponent>();
  for (int32_t i = 0; oldGenerator && newGenerator && i < oldGenerator->ModulesCount(); ++i)
    newGenerator->TryIncrease();
  MoveContents(oldModule, *newModule, level);
  itemsManager.Remove(oldModule.Id());
  eventPublisher.Publish(ShelterModuleUpgradeEventArgs(accountId, foundation.Id, level, ShelterModuleStatus::Ready));
  return newModule;
}

const ShelterModuleBuildRequirement* GetNextLevel(const ShelterModuleComponent& module,
                                                  const IShelterModuleFoundationDataRepository& foundations) {
  const ShelterModuleFoundationData* foundation = foundations.TryGetData(module.ShelterModuleFoundationId);
  return foundation ? foundation->GetBuildRequirementsFor(module.CurrentLevel + 1) : nullptr;
}

void AddAttributeModifiers(const Item& module, const IShelterModuleFoundationDataRepository& foundations,
                           std::vector<items::AttributeModifierPtr>& result) {
  const auto* component = module.GetComponent<ShelterModuleComponent>();
  const ShelterModuleFoundationData* foundation =
      component ? foundations.TryGetData(component->ShelterModuleFoundationId) : nullptr;
  const ShelterModuleBuildRequirement* data =
      foundation ? foundation->GetBuildRequirementsFor(component->CurrentLevel) : nullptr;
  if (data) result.insert(result.end(), data->AttributeModifiers.begin(), data->AttributeModifiers.end());
}

}  // namespace meta::ShelterModuleUtils
