/*
 * Lets unlock requirements ask about shelter modules through an interface of the items code, with
 * the account's context as the source of the answers.
 */
#pragma once

#include "items/resources/UnlockRequirement.h"

namespace meta {

class AccountContext;

// Checks the current modules of the account's shelter.
class ShelterModuleChecker final : public items::IShelterModuleChecker {
 public:
  explicit ShelterModuleChecker(const AccountContext& accountContext) : _accountContext(accountContext) {}

  bool IsShelterModuleBuilt(const items::BuiltLeveledShelterModule& builtLeveledShelterModule) const override;
  bool IsShelterModuleBuilt(const items::BuiltLeveledShelterModule& builtLeveledShelterModule,
                            items::ShelterModuleStatus status) const override;

 private:
  // Not owned: the context must outlive the checker. Answers follow its current state.
  const AccountContext& _accountContext;
};

}  // namespace meta
