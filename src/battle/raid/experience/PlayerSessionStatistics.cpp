/*
 * Counts item uses by item and sub-item template.
 */
#include "battle/raid/experience/PlayerSessionStatistics.h"

namespace battle {

int32_t ItemUsageData::AddItemUsageStatistics(const core::UniqueId& itemTemplateId,
                                              const core::UniqueId& subItemTemplateId, int32_t count) {
  auto& usages = Statistics[itemTemplateId];
  // Returns the new count: 3 uses and then 2 give 5.
  return usages[subItemTemplateId] += count;
}

}  // namespace battle
