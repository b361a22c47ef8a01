#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/data/SingleObjectDataRepository.h"
#include "core/values/DataRecords.h"
#include "core/values/UniqueId.h"
#include "items/filters/IItemsFilter.h"

namespace meta {

class IPrice;

// A slot for dynamic quests that every account has once it meets the requirements.
struct QuestSlotSettingsData {
  ENGINE_RECORD(QuestSlotSettingsData)
  core::UniqueId SlotId = core::UniqueId::New();  // data should have one, or each start of the program brings new slots
  std::vector<int32_t> QuestSlotTypeIds;          // none for no quests
  int32_t SlotTypeHistoryCapacity = 0;            // how many recent types a paid refresh avoids
  int64_t DurationInSeconds = 0;
  int32_t Priority = 0;         // a higher one is nearer to the top
  bool IsRelativeTime = false;  // whether the period begins with the quest, or ends at the time of day for all
  items::ItemsFilterPtr UnlockRequirements;
};

// What it costs to get another quest before the time, for accounts that the filter accepts. Each price can be paid once
// a day.
struct DynamicQuestRefreshSettings {
  ENGINE_RECORD(DynamicQuestRefreshSettings)
  items::ItemsFilterPtr Filter;
  std::vector<std::shared_ptr<const IPrice>> Prices;
};

struct DynamicQuestsSettingsData {
  ENGINE_RECORD(DynamicQuestsSettingsData)
  std::vector<QuestSlotSettingsData> SlotsList;
  // Quests are drawn from the best-rated ones, of which there are as many as the cup holds. One that was drawn falls to
  // 0; those outside the cup rise a step with every draw, up to the maximum, with which all begin.
  int32_t RatingMaxValue = 0;
  int32_t RatingIncreaseStep = 0;
  int32_t RatingCupCapacity = 0;
  core::TimeData AbsoluteRefreshTime;  // UTC
  std::vector<DynamicQuestRefreshSettings> RefreshSettings;
};

class IDynamicQuestsSettingsDataRepository : public core::ISingleObjectDataRepository<DynamicQuestsSettingsData> {
 public:
  // Null when there is no such slot.
  virtual const QuestSlotSettingsData* TryGetQuestSlotSettings(const core::UniqueId& slotId) const = 0;
};

class DynamicQuestsSettingsDataRepository final
    : public core::SingleObjectDataRepository<DynamicQuestsSettingsData, IDynamicQuestsSettingsDataRepository> {
 public:
  std::string_view FilePath() const override { return "dynamic_quests_settings.json"; }
  const QuestSlotSettingsData* TryGetQuestSlotSettings(const core::UniqueId& slotId) const override;
};

}  // namespace meta
