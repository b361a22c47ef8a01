/*
 * Turns counted item usages into experience for skills. GetUsageExperience first gives each used
 * item template one sum; Calculate then spreads these sums over the skills whose filters accept
 * the template.
 */
#include "battle/raid/experience/SkillExperienceCalculator.h"

#include "battle/raid/experience/PlayerSessionExperienceCalculator.h"
#include "battle/raid/experience/PlayerSessionStatistics.h"
#include "items/components/EconomicComponents.h"

namespace battle {

// Adds up count times usage experience for each template. Empty or unknown templates are skipped.
std::vector<SkillExperienceCalculator::ItemUsageExperience> SkillExperienceCalculator::GetUsageExperience(
    const ItemUsageData& usage) const {
  std::vector<ItemUsageExperience> experiences;
  for (const auto& [templateId, counts] : usage.Statistics) {
    const items::Item* itemTemplate = templateId.IsEmpty() ? nullptr : _itemTemplatesRepository.TryGetData(templateId);
    if (!itemTemplate) continue;
    float experience = 0;
    for (const auto& [subTemplateId, count] : counts) {
      // With a second item, its experience counts, but the sum still belongs to the first item,
      // which the skill filters are matched against.
      const items::Item* used =
          subTemplateId.IsEmpty() ? itemTemplate : _itemTemplatesRepository.TryGetData(subTemplateId);
      const auto* component = used ? used->GetComponent<items::ExperienceComponent>() : nullptr;
      if (component) experience += component->UsageExperience() * static_cast<float>(count);
    }
    if (experience > 0) experiences.push_back({itemTemplate, experience});
  }
  return experiences;
}

std::optional<std::vector<meta::SkillExperienceEarned>> SkillExperienceCalculator::Calculate(
    const ItemUsageData& usage) const {
  const std::vector<ItemUsageExperience> usages = GetUsageExperience(usage);
  // No usage with experience gives nullopt; usages that fit no skill give an empty list.
  if (usages.empty()) return std::nullopt;
  std::vector<meta::SkillExperienceEarned> earned;
  for (const auto& skill : _skillDataRepository.GetAllData()) {
    float sum = 0;
    // Each matching source adds its share: 3 usages of 2 experience give 6, and multipliers of 0.5
    // and 1 make 9.
    for (const ItemUsageExperience& item : usages)
      for (const meta::SkillExperienceSource& source : skill->SkillExperience.SkillExperienceSources)
        if (source.ItemsFilter && source.ItemsFilter->IsCompatible(*item.Item))
          sum += source.Multiplier * item.Experience;
    if (sum > 0) earned.push_back({skill->Id, PlayerSessionExperienceCalculator::ExperienceOf(sum, 1)});
  }
  return earned;
}

}  // namespace battle
