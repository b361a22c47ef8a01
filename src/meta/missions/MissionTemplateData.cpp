/*
 * Describes the static data from which missions are made. A template holds what all missions
 * share, such as texts, times and required units, and points to an IMissionType for the rest. The
 * two implementations are insurance missions, with return settings by level, and random missions,
 * with a list of possible rewards. Each implementation has its own type id, while the nested
 * records and the template itself have none.
 */
#include "meta/missions/MissionTemplateData.h"

#include "core/values/LeveledWrapperType.h"
#include "engine/types/TypeBuilder.h"
#include "items/filters/ItemValueFilters.h"

namespace meta {

// Starts with a filter object instead of a null pointer, so a default-constructed mission already
// has a filter that can be called.
InsuranceMission::InsuranceMission() : CompatibleItems(std::make_shared<items::ItemCategoryFilter>()) {}

void InsuranceMission::Describe(engine::TypeBuilder<InsuranceMission>& t) {
  t.TypeId("InsuranceMission").Implements<IMissionType>();
  t.Field("CompatibleItems", &InsuranceMission::CompatibleItems);
  t.Field("ReturnSettings", &InsuranceMission::ReturnSettings);
}

void InsuranceMission::InsuranceReturnSetting::Describe(engine::TypeBuilder<InsuranceReturnSetting>& t) {
  // The position in this list is the number of the mission within the day. With two entries, the
  // third mission is the first whose price comes from ItemsPriceCoefficient.
  t.Field("FirstReturnsPriceOverride", &InsuranceReturnSetting::FirstReturnsPriceOverride);
  t.Field("ItemsPriceCoefficient", &InsuranceReturnSetting::ItemsPriceCoefficient);
  t.Field("DurationCoefficient", &InsuranceReturnSetting::DurationCoefficient);
}

void RandomMission::Describe(engine::TypeBuilder<RandomMission>& t) {
  t.TypeId("RandomMission").Implements<IMissionType>();
  t.Field("SimultaneousMissionsCount", &RandomMission::SimultaneousMissionsCount);
  t.Field("RandomRewards", &RandomMission::RandomRewards);
  t.Field("SpawnMapIds", &RandomMission::SpawnMapIds);
}

void RandomMission::RandomReward::Describe(engine::TypeBuilder<RandomReward>& t) {
  t.Field("Chance", &RandomReward::Chance);
  t.Field("RewardCount", &RandomReward::RewardCount);
  t.Field("RewardFilter", &RandomReward::RewardFilter);
}

void MissionTemplateData::Describe(engine::TypeBuilder<MissionTemplateData>& t) {
  t.Field("Id", &MissionTemplateData::Id);
  t.Field("LocalizedName", &MissionTemplateData::LocalizedName);
  t.Field("LocalizedDescription", &MissionTemplateData::LocalizedDescription);
  t.Field("MainBuiltLeveledShelterModule", &MissionTemplateData::MainBuiltLeveledShelterModule);
  t.Field("LetterDescription", &MissionTemplateData::LetterDescription);
  // Whole seconds, so 3600 gives a mission one hour to be started; BaseDuration is in seconds too,
  // but a float.
  t.Field("MissionExpiresAfter", &MissionTemplateData::MissionExpiresAfter);
  t.Field("RequiredUnitsCount", &MissionTemplateData::RequiredUnitsCount);
  t.Field("BaseDuration", &MissionTemplateData::BaseDuration);
  t.Field("UnlockRequirement", &MissionTemplateData::UnlockRequirement);
  // A pointer to the interface, null by default; the concrete class decides which of the fields
  // described above belong to the template.
  t.Field("MissionType", &MissionTemplateData::MissionType);
}

}  // namespace meta
