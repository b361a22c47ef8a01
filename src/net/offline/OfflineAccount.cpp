/*
 * Implements what the offline account context adds to its base: two cheats that change the account
 * in place, and a checker for unlock requirements that reads the account's current quests.
 */
#include "net/offline/OfflineAccount.h"

#include <algorithm>

#include "core/time/DateTimeUtils.h"
#include "items/components/ShelterComponents.h"
#include "meta/account/AccountManagerUtils.h"
#include "meta/shelter/ShelterModuleManagerUtils.h"

namespace net {

OfflineAccountContext::OfflineAccountContext(Parts parts, const Repositories& repositories,
                                             const meta::IExperienceCalculator& experienceCalculator, Options options,
                                             core::MetaEventManager& eventManager)
    : AccountContext(std::move(parts), repositories, experienceCalculator, options), _eventManager(eventManager) {}

std::vector<items::ItemWithContainerDto> OfflineAccountContext::ApplyBoostBuildingCheat(
    std::span<const core::UniqueId> selectedShelterModuleFoundationIds, float durationLeft) {
  std::vector<items::ItemWithContainerDto> changed;
  for (items::Item* module : GetShelterModules().ToList()) {
    auto* component = module->GetComponent<items::ShelterModuleComponent>();
    if (!component || component->Status != items::ShelterModuleStatus::Building) continue;
    const core::UniqueId foundationId = component->ShelterModuleFoundationId;
    // An empty selection stands for all modules under construction.
    if (!selectedShelterModuleFoundationIds.empty() &&
        std::ranges::count(selectedShelterModuleFoundationIds, foundationId) == 0)
      continue;
    // Counts from now, not from the former end: 60 makes the module ready in a minute, however
    // long it had left.
    component->WillBeReadyAtUtc = core::DateTimeUtils::UtcNow() + engine::Duration::FromSeconds(durationLeft);
    // Read after the change, so the returned data has the new time.
    const auto dto = meta::ShelterModuleManagerUtils::GetShelterModule(foundationId, *this);
    if (dto) changed.push_back(*dto);
  }
  return changed;
}

meta::UpdateExperienceResult OfflineAccountContext::ApplyLevelUpCheat() {
  // Adds the full goal, not just the missing part: 100 points with a goal of 300 become 400.
  const meta::ExperienceDto& experience = Account().GetExperience();
  return meta::AccountManagerUtils::UpdateExperience(experience.ExperiencePoints + experience.NextLevelExperienceGoal,
                                                     Account(), ExperienceCalculator(), {});
}

items::UnlockRequirementChecker OfflineAccountContext::GetUnlockRequirementChecker(const engine::Logger* logger) const {
  // Replaces the checker that an earlier result may still refer to, which is why results are valid
  // only until the next call.
  const auto& questChecker = _questChecker.emplace(GetRepositories().Quests, GetAccountQuests());
  return {Account(), questChecker, _shelterModuleChecker, logger};
}

}  // namespace net
