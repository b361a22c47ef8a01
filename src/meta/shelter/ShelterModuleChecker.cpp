/*
 * Tells whether the account's module on a foundation has reached a required level or, if the
 * caller accepts that, is being built to it.
 */
#include "meta/shelter/ShelterModuleChecker.h"

#include "meta/account/AccountContext.h"

namespace meta {

using items::ShelterModuleStatus;

bool ShelterModuleChecker::IsShelterModuleBuilt(const items::BuiltLeveledShelterModule& required) const {
  return IsShelterModuleBuilt(required, ShelterModuleStatus::Ready);
}

bool ShelterModuleChecker::IsShelterModuleBuilt(const items::BuiltLeveledShelterModule& required,
                                                ShelterModuleStatus status) const {
  const items::Item* module = _accountContext.GetShelterModule(required.ShelterModuleFoundationId);
  const auto* component = module ? module->GetComponent<items::ShelterModuleComponent>() : nullptr;
  if (!component) return false;
  // With MinLevel 3, a module at level 2 that is being built counts, but one at level 1 doesn't.
  // Modules already at level 3 or above pass with either status.
  const bool isUnderWay =
      component->Status == ShelterModuleStatus::Building && component->CurrentLevel == required.MinLevel - 1;
  return component->CurrentLevel >= required.MinLevel || (status == ShelterModuleStatus::Building && isUnderWay);
}

}  // namespace meta
