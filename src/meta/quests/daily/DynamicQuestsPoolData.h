#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/DataRecords.h"
#include "core/values/UniqueId.h"
#include "meta/state/QuestReward.h"

// The design data of dynamic quests. Each pool has quests of one type, in collections for the types of slots.
namespace meta {

struct WeightedRange {
  ENGINE_RECORD(WeightedRange)
  float Weight = 0;
  core::MinMaxRange Range;
};

struct WeightedUniqueId {
  ENGINE_RECORD(WeightedUniqueId)
  float Weight = 0;
  core::UniqueId UniqueId;
};

struct QuestDescription {
  ENGINE_RECORD(QuestDescription)
  core::UniqueId Id = core::UniqueId::New();
  core::UniqueId DataId;
  // Each objective gets a random target from these. If they are empty, the targets of the design data are used.
  std::vector<WeightedRange> RandomTargetProgress;
  std::vector<WeightedUniqueId> RandomTargetItem;
  QuestRewardByCompletionType OverrideRewards;  // if empty, the design data's rewards are used
};

struct QuestCollection {
  ENGINE_RECORD(QuestCollection)
  int32_t SlotTypeId = 0;
  std::vector<QuestDescription> QuestList;  // an empty list: like no collection
};

struct DynamicQuestsPoolData {
  ENGINE_RECORD(DynamicQuestsPoolData)
  core::UniqueId Id;
  std::string Alias;  // for designers
  int32_t QuestTypeId = 0;
  std::vector<QuestCollection> QuestCollectionList;

  const core::UniqueId& GetId() const { return Id; }
};

class IDynamicQuestsPoolDataRepository
    : public core::IMultiObjectDataRepository<DynamicQuestsPoolData, core::UniqueId> {
 public:
  // The quest types of all pools that have quests.
  std::vector<int32_t> GetAllNonEmptyQuestTypeIds() const;
  // The slot types for which the pool has quests. With `allowedSlotTypes`, only those in the list.
  std::vector<int32_t> GetAllNonEmptySlotTypesForQuestTypeId(
      int32_t questTypeId, const std::vector<int32_t>* allowedSlotTypes = nullptr) const;
  // These return null when there is no match.
  const QuestDescription* TryGetQuestDescription(int32_t questTypeId, int32_t slotTypeId,
                                                 const core::UniqueId& questDataId) const;
  const DynamicQuestsPoolData* TryGetPoolDataFroQuestTypeId(int32_t questTypeId) const;
};

class DynamicQuestsPoolDataRepository final
    : public core::MultiObjectDataRepository<DynamicQuestsPoolData, core::UniqueId, IDynamicQuestsPoolDataRepository> {
 public:
  std::string_view FilePath() const override { return "dynamic_quests_pool.json"; }
};

}  // namespace meta
