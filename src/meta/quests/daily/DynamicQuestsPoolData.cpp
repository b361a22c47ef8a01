/*
 * Answers which quest types and slot types the quest pools can serve, and finds the description of
 * a given quest in them. The lookups go from the pool of a quest type to its collections by slot
 * type and then to the quests, with linear searches throughout. The Describe functions pair the
 * fields of the pool records with their text names for the type builder.
 */
#include "meta/quests/daily/DynamicQuestsPoolData.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace meta {

std::vector<int32_t> IDynamicQuestsPoolDataRepository::GetAllNonEmptyQuestTypeIds() const {
  std::vector<int32_t> questTypeIds;
  for (const auto& pool : GetAllData())
    if (!std::ranges::all_of(pool->QuestCollectionList, &std::vector<QuestDescription>::empty,
                             &QuestCollection::QuestList))
      questTypeIds.push_back(pool->QuestTypeId);
  return questTypeIds;
}

std::vector<int32_t> IDynamicQuestsPoolDataRepository::GetAllNonEmptySlotTypesForQuestTypeId(
    int32_t questTypeId, const std::vector<int32_t>* allowedSlotTypes) const {
  std::vector<int32_t> slotTypes;
  const DynamicQuestsPoolData* pool = TryGetPoolDataFroQuestTypeId(questTypeId);
  if (!pool) return slotTypes;
  // A null list allows all slot types, but an empty one allows none.
  const auto isAllowed = [&](int32_t slotType) {
    return !allowedSlotTypes || std::ranges::find(*allowedSlotTypes, slotType) != allowedSlotTypes->end();
  };
  // With quests for the slot types 1 and 3, an empty list for 2, and 2 and 3 allowed, the result
  // is just 3. Types come in the order of the collections, and one with two filled collections
  // appears twice.
  for (const QuestCollection& collection : pool->QuestCollectionList)
    if (!collection.QuestList.empty() && isAllowed(collection.SlotTypeId)) slotTypes.push_back(collection.SlotTypeId);
  return slotTypes;
}

const QuestDescription* IDynamicQuestsPoolDataRepository::TryGetQuestDescription(
    int32_t questTypeId, int32_t slotTypeId, const core::UniqueId& questDataId) const {
  const DynamicQuestsPoolData* pool = TryGetPoolDataFroQuestTypeId(questTypeId);
  if (!pool) return nullptr;
  for (const QuestCollection& collection : pool->QuestCollectionList) {
    if (collection.SlotTypeId != slotTypeId) continue;
    const auto description = std::ranges::find(collection.QuestList, questDataId, &QuestDescription::DataId);
    // The search goes on to later collections if this one lacks the quest, so several may share a
    // slot type. The result points into the pool's own list and isn't the caller's to delete.
    if (description != collection.QuestList.end()) return &*description;
  }
  return nullptr;
}

const DynamicQuestsPoolData* IDynamicQuestsPoolDataRepository::TryGetPoolDataFroQuestTypeId(int32_t questTypeId) const {
  const auto& pools = GetAllData();
  // If pools share a quest type, the first one wins. The repository keeps the ownership of the
  // pool.
  const auto pool = std::ranges::find(pools, questTypeId, &DynamicQuestsPoolData::QuestTypeId);
  return pool == pools.end() ? nullptr : pool->get();
}

void WeightedRange::Describe(engine::TypeBuilder<WeightedRange>& t) {
  t.Field("Weight", &WeightedRange::Weight);
  t.Field("Range", &WeightedRange::Range);
}

void WeightedUniqueId::Describe(engine::TypeBuilder<WeightedUniqueId>& t) {
  t.Field("Weight", &WeightedUniqueId::Weight);
  t.Field("UniqueId", &WeightedUniqueId::UniqueId);
}

void QuestDescription::Describe(engine::TypeBuilder<QuestDescription>& t) {
  t.Field("Id", &QuestDescription::Id);
  t.Field("DataId", &QuestDescription::DataId);
  t.Field("RandomTargetProgress", &QuestDescription::RandomTargetProgress);
  t.Field("RandomTargetItem", &QuestDescription::RandomTargetItem);
  t.Field("OverrideRewards", &QuestDescription::OverrideRewards);
}

void QuestCollection::Describe(engine::TypeBuilder<QuestCollection>& t) {
  t.Field("SlotTypeId", &QuestCollection::SlotTypeId);
  t.Field("QuestList", &QuestCollection::QuestList);
}

void DynamicQuestsPoolData::Describe(engine::TypeBuilder<DynamicQuestsPoolData>& t) {
  t.Field("Id", &DynamicQuestsPoolData::Id);
  t.Field("Alias", &DynamicQuestsPoolData::Alias);
  t.Field("QuestTypeId", &DynamicQuestsPoolData::QuestTypeId);
  t.Field("QuestCollectionList", &DynamicQuestsPoolData::QuestCollectionList);
}

}  // namespace meta
