/*
 * Declares the calculator that works on design data alone. It holds no state of its own besides a
 * reference to the settings, so its results depend only on the arguments and the current settings.
 */
#pragma once

#include "meta/experience/IExperienceCalculator.h"
#include "meta/experience/LevelProgressSettingsData.h"

namespace meta {

// Calculates experience by the design data, for the offline meta server. Skills gain no experience.
class OfflineExperienceCalculator final : public IExperienceCalculator {
 public:
  // Only a reference is kept, so the repository has to outlive the calculator.
  explicit OfflineExperienceCalculator(const ILevelProgressSettingsDataRepository& levelProgressSettingsDataRepository)
      : _levelProgressSettingsDataRepository(levelProgressSettingsDataRepository) {}

  CalculateNewExperienceResult CalculateNewExperience(const ExperienceDto& currentExperience,
                                                      int32_t increment) const override;
  bool CalculateCurrentExperience(const ExperienceData& experienceData, ExperienceDto& experienceDto) const override;
  bool CalculateCurrentSkillsLevel(const AccountSkillsData& accountSkillsData, const ExperienceData& experienceData,
                                   SkillsDto& skillDto) const override;
  int16_t CalculateSkillPointsEarned(int32_t levelFrom, int32_t levelTo) const override;
  std::vector<SkillExperienceDto> CalculateSkillExperience(const std::vector<SkillExperienceDto>& skills,
                                                           const std::vector<SkillExperienceEarned>&) const override {
    // Returns a copy of the given skills; the earned experience is left unnamed because it is
    // ignored.
    return skills;
  }

 private:
  // Nothing for the highest level.
  std::optional<int32_t> CalculateNextLevelExperiencePointsGoal(int32_t level) const;

  // The settings are fetched through this for each calculation and not copied here.
  const ILevelProgressSettingsDataRepository& _levelProgressSettingsDataRepository;
};

}  // namespace meta
