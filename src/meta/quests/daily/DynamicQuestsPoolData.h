#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/DataRecords.h"
#include "core/values/UniqueId.h"
#include "meta/quests/rewards/QuestReward.h"

// The dynamic quests there are. Each pool has quests of one type, in collections for the types of slots.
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
  // Of these each objective gets a target of its own. The design data's targets hold without them.
  std::vector<WeightedRange> RandomTargetProgress;
  std::vector<WeightedUniqueId> RandomTargetItem;
  QuestRewardByCompletionType OverrideRewards;  // the design data's hold when it is empty
};

struct QuestCollection {
  ENGINE_RECORD(QuestCollection)
  int32_t SlotTypeId = 0;
  std::vector<QuestDescription> QuestList;  // a collection without any counts as absent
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
  // Those of all pools that have quests.
  std::vector<int32_t> GetAllNonEmptyQuestTypeIds() const;
  // Those of the pool's collections that have quests, and only allowed ones if there is a list.
  std::vector<int32_t> GetAllNonEmptySlotTypesForQuestTypeId(
      int32_t questTypeId, const std::vector<int32_t>* allowedSlotTypes = nullptr) const;
  // These are null when there is none.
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
