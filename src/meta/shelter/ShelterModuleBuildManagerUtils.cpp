/*
 * Carries a shelter module through sending items, starting the build and waiting for its end.
 * SendItemsToModule takes units from the account's items and books them in the module's
 * StoredResources. StartBuildShelterModule checks that store, empties it, sets the status to
 * Building and fixes the time when the build ends. Nothing here finishes a build: CurrentLevel
 * stays as it was, and events and notifications carry CurrentLevel + 1. PublishItemsSent reads the
 * same store, so it belongs after sending and before the start of the build.
 */
#include "meta/shelter/ShelterModuleBuildManagerUtils.h"

#include <algorithm>

#include "core/data/LoadableRepositoryManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "items/attributes/IAttributeHost.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/shelter/ShelterEvents.h"
#include "meta/shelter/ShelterModuleUtils.h"
#include "meta/shelter/ShelterNotifications.h"

namespace meta::ShelterModuleBuildManagerUtils {

using core::UniqueId;
using items::Item;
using items::ShelterModuleComponent;
using items::ShelterModuleStatus;

static const engine::Logger kLog = engine::Logger::Get("ShelterModuleBuildManagerUtils");

float GetBuildDuration(const ShelterModuleBuildRequirement& level, const items::IReadOnlyAttributeHost& attributeHost) {
  return static_cast<float>(level.BuildDuration) *
         attributeHost.TryGetFloatValue(items::AttributeId::ShelterModuleBuildDurationMiltiplier).value_or(1);
}

// The checks come before the first write, so a refused start leaves the module and its stored
// resources unchanged.
std::optional<StartBuildShelterModuleResultDto> StartBuildShelterModule(const UniqueId& foundationId,
                                                                        AccountContext& accountContext) {
  // Logs why the build can't start and supplies the empty result. The id is the sole argument, so
  // a text can have no other placeholder.
  const auto refuse = [&](std::string_view text) {
    kLog.Error(text, foundationId);
    return std::nullopt;
  };
  Item* module = accountContext.GetShelterModule(foundationId);
  // Looks at the status and not at WillBeReadyAtUtc: a module whose time is over but is still
  // marked as Building is refused.
  if (!module || module->GetComponent<ShelterModuleComponent>()->Status != ShelterModuleStatus::Ready)
    return refuse("Can't start build shelter module - module is not ready (foundationId={foundationId})");
  auto& component = *module->GetComponent<ShelterModuleComponent>();
  const auto& foundations = *accountContext.GetRepositories()
                                 .LoadableRepositoryManager.GetRepository<IShelterModuleFoundationDataRepository>();
  const ShelterModuleFoundationData* foundation = foundations.TryGetData(foundationId);
  if (!foundation) return refuse("Can't get foundation data (foundationId={foundationId})");
  const int32_t levelToBuild = component.CurrentLevel + 1;
  const ShelterModuleBuildRequirement* level = foundation->GetBuildRequirementsFor(levelToBuild);
  if (!level) return refuse("Can't start build shelter module - no next level (foundationId={foundationId})");
  // Covers account level, quests and other modules. GetUnlockRequirement leaves out the items,
  // hence the separate check of the store below.
  if (!accountContext.GetUnlockRequirementChecker(&kLog).CheckAll(level->GetUnlockRequirement()))
    return refuse("Can't start build shelter module - not all requirements are met (foundationId={foundationId})");
  if (!component.HasEnoughStored(level->RequiredItems))
    return refuse("Can't start build shelter module - not all resources sent (foundationId={foundationId})");

  component.Status = ShelterModuleStatus::Building;
  component.WillBeReadyAtUtc = core::DateTimeUtils::UtcNow() + engine::Duration::FromSeconds(GetBuildDuration(
                                                                   *level, accountContext.GetAttributeHost()));
  // The units left the player's items when they were sent; this uses up the record of them.
  component.StoredResources.clear();
  accountContext.PublishEvent(ShelterModuleUpgradeEventArgs(accountContext.GetAccountId(), foundationId, levelToBuild,
                                                            ShelterModuleStatus::Building));
  auto notification = std::make_shared<BuildShelterModuleNotification>();
  notification->ShelterModuleFoundationId = foundationId;
  notification->ShelterModuleLevel = levelToBuild;
  // The same time as the end of the build, so the player hears of it when the module is due.
  notification->DeliveryTimeUtc = component.WillBeReadyAtUtc;
  accountContext.AddNotification(Notification::Create(std::move(notification), false));

  // Made before ProcessEvents, so the client gets the module as this method left it, whatever the
  // event handlers do.
  StartBuildShelterModuleResultDto result{items::ItemFactory::CreateDtoWithContainerFrom(*module)};
  kLog.Info(
      "Shelter module build started (foundationId={foundationId};levelToBuild={levelToBuild};moduleId={moduleId})",
      foundationId, levelToBuild, module->Id());
  accountContext.ProcessEvents();
  return result;
}

// --- Items for the build

// Returns what the module's next level needs, or null when the module can't take anything now.
static const ShelterModuleBuildRequirement* FindNeeds(const ShelterModuleComponent& module,
                                                      const items::ItemsOperationContext& context) {
  const UniqueId& foundationId = module.ShelterModuleFoundationId;
  // The finished build replaces the module's item: resources that are stored now would be lost with it.
  if (module.Status == ShelterModuleStatus::Building) {
    kLog.Error("Module is being built (ShelterModuleFoundationId={ShelterModuleFoundationId})", foundationId);
    return nullptr;
  }
  const auto* foundations =
      context.GetLoadableRepositoryManager().GetRepository<IShelterModuleFoundationDataRepository>();
  if (!foundations) {
    kLog.Error("Can't find module foundation data repository");
    return nullptr;
  }
  if (!foundations->TryGetData(foundationId)) {
    kLog.Error("Can't find module foundation with id {0}", foundationId);
    return nullptr;
  }
  const ShelterModuleBuildRequirement* level = ShelterModuleUtils::GetNextLevel(module, *foundations);
  // A level without items counts as a failure here, since there is nothing to send for it.
  if (level && !level->RequiredItems.empty()) return level;
  kLog.Error(level ? "Next level does not required items "
                     "(ShelterModuleFoundationId={ShelterModuleFoundationId};NextLevel={NextLevel})"
                   : "No next level for module "
                     "(ShelterModuleFoundationId={ShelterModuleFoundationId};NextLevel={NextLevel})",
             foundationId, module.CurrentLevel + 1);
  return nullptr;
}

// Goes through the required resources and, for each, through the offered items from last to first.
// If 10 units are needed, 4 are stored and stacks of 5 and 3 are offered, it asks for 3 from the
// last stack, then 3 of the 5. An empty list means that nothing fitted, while nullopt means that
// the module can't take items.
std::optional<std::vector<core::CountedUniqueId>> SendItemsToModule(const UniqueId& moduleItemId,
                                                                    std::vector<core::CountedUniqueId> sentItemIds,
                                                                    AccountContext& accountContext,
                                                                    items::ItemsOperationContext& context) {
  Item* module = accountContext.Shelter().Container()->GetItem(moduleItemId);
  auto* component = module ? module->GetComponent<ShelterModuleComponent>() : nullptr;
  if (!component) {
    kLog.Error("Can't find shelter module item with id {0}", moduleItemId);
    return std::nullopt;
  }
  const ShelterModuleBuildRequirement* level = FindNeeds(*component, context);
  if (!level) return std::nullopt;

  std::vector<core::CountedUniqueId> taken;
  for (const items::ItemAsResource& resource : level->RequiredItems) {
    // Backwards, because matched entries are removed during the loop.
    for (size_t i = sentItemIds.size(); i-- > 0;) {
      const core::CountedUniqueId offered = sentItemIds[i];
      Item* item = accountContext.Account().GetItemsProvider().FindItem(offered.Value, false, true);
      if (!item) {
        kLog.Error("Can't send item with id {0}", offered.Value);
        continue;
      }
      // An item with another template stays in the list for a later resource. A container that
      // still holds items isn't used, or its contents would go with it.
      if (item->TemplateId() != resource.ItemTemplateId || !items::ItemsContainerUtils::IsEmptyContainer(*item))
        continue;
      // Fills the gap with the last entry, which this pass has already seen, so no entry is
      // skipped. The order of the list is lost, which doesn't matter here.
      sentItemIds[i] = sentItemIds.back();
      sentItemIds.pop_back();
      // Read again for each item, since StoreResource below changes the count.
      const int32_t missing = resource.Count - component->GetSentResourceCount(resource.ItemTemplateId);
      // Asks for no more than is missing. The result is what was really taken, and both the
      // returned list and the store use that number.
      const int32_t count = items::Utils::TakeUnits(*item, std::min(offered.Count, missing), context);
      if (count == 0) continue;
      taken.push_back({offered.Value, count});
      component->StoreResource(resource.ItemTemplateId, count);
    }
  }
  return taken;
}

// Stays silent where FindNeeds logs an error: without a repository, a next level or required items
// there is no event.
void PublishItemsSent(const ShelterModuleComponent& module, const UniqueId& accountId,
                      items::ItemsOperationContext& context) {
  const auto* foundations =
      context.GetLoadableRepositoryManager().GetRepository<IShelterModuleFoundationDataRepository>();
  const ShelterModuleBuildRequirement* level =
      foundations ? ShelterModuleUtils::GetNextLevel(module, *foundations) : nullptr;
  if (!level || level->RequiredItems.empty()) return;
  // A module at level 2 reports level 3. Whether all items are there is judged from the store at
  // this moment.
  context.EventPublisher().Publish(ShelterModuleItemsSentEventArgs(accountId, module.ShelterModuleFoundationId,
                                                                   module.CurrentLevel + 1,
                                                                   module.HasEnoughStored(level->RequiredItems)));
}

}  // namespace meta::ShelterModuleBuildManagerUtils
