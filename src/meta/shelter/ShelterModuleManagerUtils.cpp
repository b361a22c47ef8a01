/*
 * Brings an account's shelter in line with the design data, and keeps its modules up to date
 * afterwards. Initialize restores or creates the shelter, removes duplicate modules, updates those
 * that are left, and then adds modules for foundations that have none. Later requests go through
 * UpdateModule, which applies the same update to one module. An update may yield a new item in
 * place of the old one, so code must go on with the returned module and not with a pointer from
 * before.
 */
#include "meta/shelter/ShelterModuleManagerUtils.h"

#include <unordered_map>
#include <unordered_set>
#include <utility>

#include "core/data/LoadableRepositoryManager.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "items/data/UnclassifiedGameParametersData.h"
#include "items/dto/ItemFactory.h"
#include "items/model/IItemsContainer.h"
#include "meta/account/AccountContext.h"
#include "meta/shelter/ShelterEvents.h"
#include "meta/shelter/ShelterModuleUtils.h"

namespace meta::ShelterModuleManagerUtils {

using core::UniqueId;
using items::Item;
using items::ShelterModuleComponent;
using items::ShelterModuleStatus;

static const engine::Logger kLog = engine::Logger::Get("ShelterModuleManagerUtils");

// --- Initialization

bool ModuleDisabledByConfiguration(const ShelterModuleBuildRequirement* firstLevel) {
  // A level of 0 counts as disabled as well as 61. Initialize tests IsEmpty first, so a first
  // level without requirements is built even with 0.
  constexpr int32_t kMaxLevel = 60;
  return firstLevel && (firstLevel->MinAccountLevel < 1 || firstLevel->MinAccountLevel > kMaxLevel);
}

void FixDuplicates(Item& shelter) {
  std::unordered_map<UniqueId, Item*> keptModules;
  // Works on a copied list, since the loop removes modules from the container.
  for (Item* module : shelter.Container()->GetItems(false).ToList()) {
    auto* component = module->GetComponent<ShelterModuleComponent>();
    if (!component) {
      kLog.Error("Can't find or create item for module with component");
      continue;
    }
    const UniqueId foundationId = component->ShelterModuleFoundationId;
    // The first module of a foundation gets the entry; later ones are compared with it.
    const auto [entry, isFirst] = keptModules.try_emplace(foundationId, module);
    if (isFirst) continue;
    kLog.Error("Found duplicated foundation {0}. Fixing", foundationId);

    Item*& kept = entry->second;
    auto& keptComponent = *kept->GetComponent<ShelterModuleComponent>();
    // Pairs compare the level first, and the status, by its enum order, just for equal levels.
    // Level 3 beats level 2 in whatever status.
    const std::pair keptRank(keptComponent.CurrentLevel, keptComponent.Status);
    const std::pair rank(component->CurrentLevel, component->Status);
    Item* removed = module;
    if (rank > keptRank) {
      // Puts the better module in the map and yields the former one for removal, so a third
      // duplicate is compared with the best so far.
      removed = std::exchange(kept, module);
    } else if (rank == keptRank) {
      // Equal rank means that both were collecting for the same next level, so their resources add
      // up. Otherwise the resources of the removed module are not carried over.
      for (const auto& [itemTemplateId, count] : component->StoredResources)
        keptComponent.StoreResource(itemTemplateId, count);
    }
    // Must come before the removal, so that the items inside move to the kept module.
    ShelterModuleUtils::MoveContents(*removed, *kept);
    // Holding the returned pointer keeps the removed item usable for the log line below.
    const items::ItemPtr last = shelter.Container()->RemoveItem(*removed);
    kLog.Error("Module foundation {0} fix:item {1} removeditem {2} kept", foundationId, last->Id(), kept->Id());
  }
}

// Drops stored resources that exceed the needs of the next level, since they would block its build for ever.
static void DropSurplus(ShelterModuleComponent& module, const ShelterModuleFoundationData& foundation) {
  // If 5 units are required and 7 are stored, 5 remain. At the top level there is no next level
  // and nothing is changed.
  const ShelterModuleBuildRequirement* nextLevel = foundation.GetBuildRequirementsFor(module.CurrentLevel + 1);
  if (!nextLevel) return;
  for (auto& [itemTemplateId, count] : module.StoredResources)
    for (const items::ItemAsResource& required : nextLevel->RequiredItems)
      if (required.ItemTemplateId == itemTemplateId) count = std::min(count, required.Count);
}

items::ItemPtr Initialize(const UniqueId& accountId, const std::optional<items::ItemWithContainerDto>& stored,
                          const core::ILoadableRepositoryManager& repositories, core::IEventPublisher& eventPublisher,
                          items::IItemsManager& itemsManager, bool forceBuildShelterModuleFirstLevel) {
  const auto& foundations = *repositories.GetRepository<IShelterModuleFoundationDataRepository>();
  const auto& parameters = repositories.GetRepository<items::IUnclassifiedGameParametersDataRepository>()->GetData();
  const UniqueId& defaultTemplateId = parameters.DefaultShelterModuleItemTemplateId;
  items::ItemPtr shelter = stored ? items::ItemFactory::CreateOrUpdateInstance(itemsManager, *stored, true)
                                  : itemsManager.Create(parameters.DefaultShelterItemTemplateId);
  if (!shelter || !shelter->IsContainer())
    throw engine::Error("Incorrect configuration, can't create shelter item (accountId=" + accountId.ToString() + ")");

  // Comes first, because merging can store more than a level needs, which DropSurplus then cuts,
  // and because the loops below expect one module for each foundation.
  FixDuplicates(*shelter);
  std::unordered_set<UniqueId> foundationIds;
  for (Item* module : shelter->Container()->GetItems(false).ToList()) {
    auto* component = module->GetComponent<ShelterModuleComponent>();
    // FixDuplicates has already logged these.
    if (!component) continue;
    const UniqueId foundationId = component->ShelterModuleFoundationId;
    // Keeps the second loop from adding another module on this foundation.
    foundationIds.insert(foundationId);
    const ShelterModuleFoundationData* foundation = foundations.TryGetData(foundationId);
    if (!foundation) {
      kLog.Error("Module stays without foundation (foundationId={foundationId})", foundationId);
      // The module is kept as it is, because without design data there is nothing to update it
      // from.
      continue;
    }
    DropSurplus(*component, *foundation);
    const items::ItemPtr updated = ShelterModuleUtils::TryUpdateModuleInformation(
        *module, accountId, eventPublisher, itemsManager, *foundation, defaultTemplateId);
    // A result means that the old item has to be replaced in the shelter.
    if (updated) ShelterModuleUtils::UpdateShelterModule(module->Id(), *updated, *shelter);
  }

  for (const auto& foundation : foundations.GetAllData()) {
    if (foundationIds.contains(foundation->Id)) continue;
    const ShelterModuleBuildRequirement* firstLevel = foundation->GetBuildRequirementsFor(1);
    // When forced, a first level with MinAccountLevel 5 is built and one with 61 is not.
    const bool isBuilt =
        firstLevel &&
        (firstLevel->IsEmpty() || (forceBuildShelterModuleFirstLevel && !ModuleDisabledByConfiguration(firstLevel)));
    const bool hasOwnTemplate = isBuilt && !firstLevel->ItemTemplateId.IsEmpty();
    // A foundation that isn't built gets a module at level 0 with the default template, so it has
    // a place to store the items sent for level 1.
    const items::ItemPtr module = ShelterModuleUtils::CreateModule(
        itemsManager, hasOwnTemplate ? firstLevel->ItemTemplateId : defaultTemplateId, foundation->Id, isBuilt ? 1 : 0);
    if (!module) {
      if (isBuilt) kLog.Error("Can't create item for module");
      continue;
    }
    ShelterModuleUtils::AddToShelter(*module, *shelter);
    if (isBuilt)
      eventPublisher.Publish(ShelterModuleUpgradeEventArgs(accountId, foundation->Id, 1, ShelterModuleStatus::Ready));
  }
  return shelter;
}

// --- Modules of an account

Item* UpdateModule(const UniqueId& foundationId, AccountContext& accountContext) {
  Item* module = accountContext.GetShelterModule(foundationId);
  const auto& repositories = accountContext.GetRepositories().LoadableRepositoryManager;
  const ShelterModuleFoundationData* foundation =
      repositories.GetRepository<IShelterModuleFoundationDataRepository>()->TryGetData(foundationId);
  // Without a foundation the module is returned without an update; without a module this is null.
  if (!module || !foundation) return module;
  const items::ItemPtr updated = ShelterModuleUtils::TryUpdateModuleInformation(
      *module, accountContext.GetAccountId(), accountContext.GetEventPublisher(), accountContext.ItemsManager(),
      *foundation,
      repositories.GetRepository<items::IUnclassifiedGameParametersDataRepository>()
          ->GetData()
          .DefaultShelterModuleItemTemplateId);
  if (!updated) return module;
  accountContext.UpdateShelterModule(module->Id(), *updated);
  // The old item has just been replaced, so the caller gets the new one.
  return updated.get();
}

std::optional<items::ItemWithContainerDto> GetShelterModule(const UniqueId& foundationId,
                                                            AccountContext& accountContext) {
  const Item* module = UpdateModule(foundationId, accountContext);
  if (!module) {
    kLog.Error("Can't find shelter module item with component (shelterModuleFoundationId={shelterModuleFoundationId})",
               foundationId);
    return std::nullopt;
  }
  // Made before ProcessEvents, so it shows the module as the update left it, before event handlers
  // run.
  items::ItemWithContainerDto dto = items::ItemFactory::CreateDtoWithContainerFrom(*module);
  accountContext.ProcessEvents();
  return dto;
}

}  // namespace meta::ShelterModuleManagerUtils
