/*
 * Describes the kinds of reward to the engine. Each has a type id and implements IRewardData, so
 * that a RewardDataPtr can hold any of them. Field keys start again at 0 in each class.
 */
#include "items/data/RewardData.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void ItemsRewardData::Describe(engine::TypeBuilder<ItemsRewardData>& t) {
  t.TypeId("ItemsRewardData").Implements<IRewardData>();
  t.Field("ItemRewards", &ItemsRewardData::ItemRewards).Key(0);
  t.Field("ItemPresetRewards", &ItemsRewardData::ItemPresetRewards).Key(1);
}

void ExperiencePointsRewardData::Describe(engine::TypeBuilder<ExperiencePointsRewardData>& t) {
  t.TypeId("ExperiencePointsRewardData").Implements<IRewardData>();
  t.Field("ExperiencePoints", &ExperiencePointsRewardData::ExperiencePoints).Key(0);
}

void CounterRewardData::Describe(engine::TypeBuilder<CounterRewardData>& t) {
  t.TypeId("CounterRewardData").Implements<IRewardData>();
  t.Field("Counters", &CounterRewardData::Counters).Key(0);
}

// A plain record without a type id or interface: Counters holds these by value, so their class is
// known from the field. An entry left at its defaults names SessionNumber with the value 0.
void CounterRewardData::Counter::Describe(engine::TypeBuilder<Counter>& t) {
  t.Field("Key", &Counter::Key).Key(0);
  t.Field("Value", &Counter::Value).Key(1);
}

void InventoryPagesRewardData::Describe(engine::TypeBuilder<InventoryPagesRewardData>& t) {
  t.TypeId("InventoryPagesRewardData").Implements<IRewardData>();
  t.Field("PageTemplateId", &InventoryPagesRewardData::PageTemplateId).Key(0);
}

void SafeStashRewardData::Describe(engine::TypeBuilder<SafeStashRewardData>& t) {
  t.TypeId("SafeStashRewardData").Implements<IRewardData>();
  t.Field("SafeStashTemplateId", &SafeStashRewardData::SafeStashTemplateId).Key(0);
}

}  // namespace items
