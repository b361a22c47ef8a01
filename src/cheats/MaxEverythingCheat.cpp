/*
 * Raises an account to the highest level, sets each skill to its top version and builds the
 * shelter modules that configuration allows up to their last level. ExecuteAuthoritative changes
 * the account in that order and collects the finished modules in a response. The response's
 * ExecuteLocally then writes the same experience and skills to the receiving side's account and
 * hands the modules on through events. A module that can't be built ends the request, and nothing
 * here rolls back the steps before it.
 */
#include "cheats/AccountCheatOperations.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/GameEvents.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "items/components/ShelterComponents.h"
#include "items/data/UnclassifiedGameParametersData.h"
#include "items/dto/ItemFactory.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/experience/LevelProgressSettingsData.h"
#include "meta/quests/QuestEvents.h"
#include "meta/shelter/ShelterEvents.h"
#include "meta/shelter/ShelterModuleManagerUtils.h"
#include "meta/shelter/ShelterModuleUtils.h"
#include "meta/skills/SkillData.h"

namespace cheats {

using core::UniqueId;
using items::ItemPtr;
using items::ShelterModuleComponent;
using meta::AccountContext;
using meta::ShelterModuleFoundationData;

namespace {

const engine::Logger kLog = engine::Logger::Get("MaxEverythingCheatOperationRequest");

// Takes each skill of the repository at its MaxVersion, whatever the account had before. The
// caller passes in the account's own points count, so the cheat carries that number over instead
// of resetting it.
meta::SkillsDto GetMaxSkills(const meta::ISkillDataRepository& skills, int16_t skillPointsCount) {
  meta::SkillsDto dto{.SkillPointsCount = skillPointsCount};
  for (const auto& skill : skills.GetAllData()) dto.Skills.push_back({.Id = skill->Id, .Level = skill->MaxVersion});
  return dto;
}

// Builds the module's first level. Returns null when its item can't be created.
ItemPtr Build(const ShelterModuleFoundationData& foundation, const UniqueId& defaultTemplateId,
              AccountContext& accountContext) {
  const meta::ShelterModuleBuildRequirement* firstLevel = foundation.GetBuildRequirementsFor(1);
  // A foundation without a requirement for level 1, or with an empty template id in it, falls back
  // to the default template.
  const bool hasOwnTemplate = firstLevel && !firstLevel->ItemTemplateId.IsEmpty();
  const UniqueId& templateId = hasOwnTemplate ? firstLevel->ItemTemplateId : defaultTemplateId;
  ItemPtr module = meta::ShelterModuleUtils::CreateModule(accountContext.ItemsManager(), templateId, foundation.Id, 1);
  if (!module) {
    kLog.Error(
        "Can't create item for first level of module "
        "(itemTemplateId={itemTemplateId};foundationDataId={foundationDataId})",
        templateId, foundation.Id);
    return nullptr;
  }
  // BuildAllLevels passes the id of the replaced item here. A first level replaces nothing, hence
  // the empty id.
  accountContext.UpdateShelterModule(UniqueId::Empty, *module);
  const auto& component = *module->GetComponent<ShelterModuleComponent>();
  accountContext.PublishEvent(meta::ShelterModuleUpgradeEventArgs(
      accountContext.GetAccountId(), component.ShelterModuleFoundationId, component.CurrentLevel, component.Status));
  return module;
}

// Builds the module up to its highest level, one level after the other. Returns null when a level can't be created.
ItemPtr BuildAllLevels(const ShelterModuleFoundationData& foundation, const UniqueId& defaultTemplateId,
                       AccountContext& accountContext) {
  items::Item* present = accountContext.GetShelterModule(foundation.Id);
  // A module that exists already is continued from its present level. The shared pointer keeps the
  // item alive while the account swaps it for the next level below.
  ItemPtr module = present ? present->shared_from_this() : Build(foundation, defaultTemplateId, accountContext);
  if (!module) return nullptr;
  // The level is read once and then counted. A module at level 2 with a maximum of 4 gets two
  // updates, for 2 and 3. One that is already at the maximum skips the loop and is returned as it
  // is.
  for (int32_t level = module->GetComponent<ShelterModuleComponent>()->CurrentLevel; level < foundation.GetMaxLevel();
       ++level) {
    // Fetched anew in each pass, because `module` points to another item after an update. Building
    // with a ready time of now presents the level to the update as a construction that is just
    // due.
    auto& component = *module->GetComponent<ShelterModuleComponent>();
    component.Status = items::ShelterModuleStatus::Building;
    component.WillBeReadyAtUtc = core::DateTimeUtils::UtcNow();
    const ItemPtr next = meta::ShelterModuleUtils::TryUpdateModuleInformation(
        *module, accountContext.GetAccountId(), accountContext.GetEventPublisher(), accountContext.ItemsManager(),
        foundation, defaultTemplateId);
    if (!next) {
      kLog.Error("Can't update module (foundationDataId={foundationDataId};CurrentLevel={CurrentLevel})", foundation.Id,
                 level);
      return nullptr;
    }
    // The account must get the id of the old item, so this comes before `module` moves on to the
    // new one.
    accountContext.UpdateShelterModule(module->Id(), *next);
    module = next;
  }
  return module;
}

}  // namespace

items::ItemOperationPtr MaxEverythingCheatOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                                 const core::ConnectionIdPtr& sender) {
  const core::ILoadableRepositoryManager& repositories = context.GetLoadableRepositoryManager();
  const auto* levels = repositories.GetRepository<meta::ILevelProgressSettingsDataRepository>();
  const auto* skills = repositories.GetRepository<meta::ISkillDataRepository>();
  const auto* foundations = repositories.GetRepository<meta::IShelterModuleFoundationDataRepository>();
  const auto* parameters = repositories.GetRepository<items::IUnclassifiedGameParametersDataRepository>();
  // All four repositories are checked before the first write, so an incomplete configuration
  // leaves the account as it was.
  if (!levels || !skills || !foundations || !parameters) {
    kLog.Error("Can't find repository");
    return Failed();
  }
  AccountContext& accountContext = *context.GetAccountContext(sender);
  meta::Account& account = accountContext.Account();
  // Only the level is named, so the other members of the experience take their defaults.
  account.UpdateExperience({.Level = levels->GetData().MaxLevel});
  account.UpdateSkills(GetMaxSkills(*skills, account.GetSkills().SkillPointsCount));

  auto response = std::make_shared<MaxEverythingCheatOperationResponse>();
  response->OperationId = OperationId;
  const UniqueId& defaultTemplateId = parameters->GetData().DefaultShelterModuleItemTemplateId;
  for (const auto& foundation : foundations->GetAllData()) {
    // Disabled modules are skipped without an error and don't appear in the response.
    if (meta::ShelterModuleManagerUtils::ModuleDisabledByConfiguration(foundation->GetBuildRequirementsFor(1)))
      continue;
    const ItemPtr module = BuildAllLevels(*foundation, defaultTemplateId, accountContext);
    // One failing module drops the whole response, including the modules collected so far.
    if (!module) return Failed();
    // Modules that were complete before the request are added too, so the receiver gets one entry
    // for each foundation that isn't disabled.
    response->UpdatedShelterModules.push_back(items::ItemFactory::CreateDtoWithContainerFrom(*module));
  }
  response->UpdateExperienceResult.IsLevelIncreased = true;
  // Read back from the account, so that the receiver gets what is stored there and not what was
  // asked for.
  response->UpdateExperienceResult.NewExperience = account.GetExperience();
  response->UpdateExperienceResult.NewSkills = account.GetSkills();
  return response;
}

// Updates the account before it publishes anything, so that listeners who read the account find
// the new level and skills. A response without skills is applied as an empty SkillsDto.
bool MaxEverythingCheatOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                         const core::ConnectionIdPtr& owner) {
  meta::Account& account = context.GetAccountContext(owner)->Account();
  account.UpdateExperience(UpdateExperienceResult.NewExperience);
  account.UpdateSkills(UpdateExperienceResult.NewSkills.value_or(meta::SkillsDto()));
  core::IEventPublisher& events = context.EventPublisher();
  events.Publish(meta::RequestGetQuestInfoEventArgs());
  meta::ApplyBoostBuildingCheatEventArgs built;
  // Assigned and not moved, because the second event below needs the same list.
  built.UpdatedShelterModules = UpdatedShelterModules;
  events.Publish(std::move(built));
  meta::ShelterModuleChangedEventArgs changed;
  changed.ShelterModuleDtos = UpdatedShelterModules;
  events.Publish(std::move(changed));
  events.Publish(core::ForceUpdateNotificationsEventArgs());
  return true;
}

}  // namespace cheats
