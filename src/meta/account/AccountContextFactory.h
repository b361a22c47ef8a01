/*
 * Declares an interface for making account contexts, and an implementation that hands each context
 * the same repositories and the same calculator. The caller supplies what differs per context
 * through the two arguments of Create.
 */
#pragma once

#include <memory>

#include "meta/account/AccountContext.h"
#include "meta/experience/IExperienceCalculator.h"

namespace meta {

// Makes the context for a client's account. Such a context calculates no experience, and gets its craft benches from
// the answers to craft operations. It mustn't outlive the factory.
class IAccountContextFactory {
 public:
  virtual ~IAccountContextFactory() = default;
  // Parts is taken by value because the implementation moves it on into the new context. A caller
  // that no longer needs its own parts can move them in.
  virtual std::shared_ptr<AccountContext> Create(AccountContext::Parts parts,
                                                 AccountContext::Options options) const = 0;
};

class AccountContextFactory final : public IAccountContextFactory {
 public:
  // Returns empty results.
  class EmptyExperienceCalculator final : public IExperienceCalculator {
   public:
    CalculateNewExperienceResult CalculateNewExperience(const ExperienceDto& currentExperience,
                                                        int32_t increment) const override;
    bool CalculateCurrentExperience(const ExperienceData& experienceData, ExperienceDto& experienceDto) const override;
    bool CalculateCurrentSkillsLevel(const AccountSkillsData& accountSkillsData, const ExperienceData& experienceData,
                                     SkillsDto& skillDto) const override;
    int16_t CalculateSkillPointsEarned(int32_t levelFrom, int32_t levelTo) const override;
    std::vector<SkillExperienceDto> CalculateSkillExperience(
        const std::vector<SkillExperienceDto>& skills,
        const std::vector<SkillExperienceEarned>& skillExperienceEarned) const override;
  };

  // Copies the Repositories struct, so the argument itself may go away after construction.
  explicit AccountContextFactory(const AccountContext::Repositories& repositories) : _repositories(repositories) {}

  std::shared_ptr<AccountContext> Create(AccountContext::Parts parts, AccountContext::Options options) const override;

 private:
  const AccountContext::Repositories _repositories;
  // Has no fields and only const methods, so one instance can serve every context that this
  // factory makes.
  const EmptyExperienceCalculator _experienceCalculator;
};

}  // namespace meta
