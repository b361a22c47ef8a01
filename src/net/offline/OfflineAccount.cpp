#include "net/offline/OfflineAccount.h"

#include "meta/account/AccountManagerUtils.h"

namespace net {

OfflineAccountContext::OfflineAccountContext(Parts parts, const Repositories& repositories,
                                             const meta::IExperienceCalculator& experienceCalculator, Options options,
                                             core::MetaEventManager& eventManager)
    : AccountContext(std::move(parts), repositories, experienceCalculator, options), _eventManager(eventManager) {}

meta::UpdateExperienceResult OfflineAccountContext::ApplyLevelUpCheat() {
  const meta::ExperienceDto& experience = Account().GetExperience();
  return meta::AccountManagerUtils::UpdateExperience(experience.ExperiencePoints + experience.NextLevelExperienceGoal,
                                                     Account(), ExperienceCalculator(), {});
}

items::UnlockRequirementChecker OfflineAccountContext::GetUnlockRequirementChecker(const engine::Logger* logger) const {
  const auto& questChecker = _questChecker.emplace(GetRepositories().Quests, GetAccountQuests());
  return {Account(), questChecker, _shelterModuleChecker, logger};
}

}  // namespace net
