#pragma once

#include <optional>
#include <vector>

#include "items/model/ItemTemplatesRepository.h"
#include "meta/experience/PlayerExperienceEarned.h"
#include "meta/skills/SkillData.h"

namespace battle {

struct ItemUsageData;

// Calculates the skill experience for the items that a player has used in a raid.
class SkillExperienceCalculator {
 public:
  struct ItemUsageExperience {
    const items::Item* Item;  // the item's template
    float Experience;
  };

  SkillExperienceCalculator(const meta::ISkillDataRepository& skillDataRepository,
                            const items::IItemTemplatesRepository& itemTemplatesRepository)
      : _skillDataRepository(skillDataRepository), _itemTemplatesRepository(itemTemplatesRepository) {}

  // Returns an entry for each skill that gains experience. Nothing when there is none.
  std::optional<std::vector<meta::SkillExperienceEarned>> Calculate(const ItemUsageData& usage) const;

 private:
  std::vector<ItemUsageExperience> GetUsageExperience(const ItemUsageData& usage) const;

  const meta::ISkillDataRepository& _skillDataRepository;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
};

}  // namespace battle
