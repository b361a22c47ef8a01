#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/data/SingleObjectDataRepository.h"
#include "core/values/DataRecords.h"
#include "core/values/UniqueId.h"
#include "items/model/IItemsFilter.h"
#include "meta/state/QuestSlotSettingsData.h"

namespace meta {

class IPrice;

// The prices for another quest before the time is over, for accounts that the filter accepts. Each price can be paid
// once a day.
struct DynamicQuestRefreshSettings {
  ENGINE_RECORD(DynamicQuestRefreshSettings)
  items::ItemsFilterPtr Filter;
  std::vector<std::shared_ptr<const IPrice>> Prices;
};

struct DynamicQuestsSettingsData {
  ENGINE_RECORD(DynamicQuestsSettingsData)
  std::vector<QuestSlotSettingsData> SlotsList;
  // Quests are drawn from those with the highest ratings: RatingCupCapacity of them. A drawn quest's rating falls to 0;
  // each draw raises those outside the group by RatingIncreaseStep, up to RatingMaxValue, where all quests begin.
  int32_t RatingMaxValue = 0;
  int32_t RatingIncreaseStep = 0;
  int32_t RatingCupCapacity = 0;
  core::TimeData AbsoluteRefreshTime;  // UTC
  std::vector<DynamicQuestRefreshSettings> RefreshSettings;
};

class IDynamicQuestsSettingsDataRepository : public core::ISingleObjectDataRepository<DynamicQuestsSettingsData> {
 public:
  // Null for an unknown slot.
  virtual const QuestSlotSettingsData* TryGetQuestSlotSettings(const core::UniqueId& slotId) const = 0;
};

class DynamicQuestsSettingsDataRepository final
    : public core::SingleObjectDataRepository<DynamicQuestsSettingsData, IDynamicQuestsSettingsDataRepository> {
 public:
  std::string_view FilePath() const override { return "dynamic_quests_settings.json"; }
  const QuestSlotSettingsData* TryGetQuestSlotSettings(const core::UniqueId& slotId) const override;
};

}  // namespace meta
