#pragma once

#include <optional>
#include <vector>

#include "items/model/ItemTemplatesRepository.h"
#include "meta/experience/PlayerExperienceEarned.h"
#include "meta/skills/SkillData.h"

namespace battle {

struct ItemUsageData;

// What the use of items in a raid teaches.
class SkillExperienceCalculator {
 public:
  struct ItemUsageExperience {
    const items::Item* Item;  // the template
    float Experience;
  };

  SkillExperienceCalculator(const meta::ISkillDataRepository& skillDataRepository,
                            const items::IItemTemplatesRepository& itemTemplatesRepository)
      : _skillDataRepository(skillDataRepository), _itemTemplatesRepository(itemTemplatesRepository) {}

  // An entry for each skill that gains something. Nothing when no use is worth anything.
  std::optional<std::vector<meta::SkillExperienceEarned>> Calculate(const ItemUsageData& usage) const;

 private:
  std::vector<ItemUsageExperience> GetUsageExperience(const ItemUsageData& usage) const;

  const meta::ISkillDataRepository& _skillDataRepository;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
};

}  // namespace battle
