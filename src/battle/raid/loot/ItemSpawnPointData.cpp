/*
 * Registers the fields of the spawn point records under the names that the data uses for them. The
 * single-point record serves two repositories, so a changed name affects both of their files.
 * Groups nest their points and presets, and the older group format has descriptions of its own
 * because its names differ.
 */
#include "battle/raid/loot/ItemSpawnPointData.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void ItemSpawnPointData::Describe(engine::TypeBuilder<ItemSpawnPointData>& t) {
  t.Field("SpawnPointId", &ItemSpawnPointData::SpawnPointId);
  t.Field("SpawnPointName", &ItemSpawnPointData::SpawnPointName);
  t.Field("Chance", &ItemSpawnPointData::Chance);
  t.Field("Item", &ItemSpawnPointData::Item);
  t.Field("Personal", &ItemSpawnPointData::Personal);
}

void ItemSpawnPointGroupData::Describe(engine::TypeBuilder<ItemSpawnPointGroupData>& t) {
  t.Field("Groups", &ItemSpawnPointGroupData::Groups);
}
void ItemSpawnPointGroupData::Point::Describe(engine::TypeBuilder<Point>& t) {
  t.Field("SpawnPointId", &Point::SpawnPointId);
  t.Field("SpawnPointName", &Point::SpawnPointName);
}
void ItemSpawnPointGroupData::Preset::Describe(engine::TypeBuilder<Preset>& t) {
  t.Field("UnlockRequirement", &Preset::UnlockRequirement);
  t.Field("ItemAtSpawnPoint", &Preset::ItemAtSpawnPoint);
  t.Field("Chance", &Preset::Chance);
  t.Field("Count", &Preset::Count);
  t.Field("IsUnique", &Preset::IsUnique);
}
// `LogName` is left out on purpose of the data: code sets it, so a value in a file has no field to
// go to.
void ItemSpawnPointGroupData::Group::Describe(engine::TypeBuilder<Group>& t) {
  t.Field("SpawnPointsGroupId", &Group::SpawnPointsGroupId);
  t.Field("Points", &Group::Points);
  t.Field("Roots", &Group::Roots);
  t.Field("RootChildren", &Group::RootChildren);
  t.Field("IsPersonal", &Group::IsPersonal);
}

void DroppedItemSpawnPointGroupData::Describe(engine::TypeBuilder<DroppedItemSpawnPointGroupData>& t) {
  t.Field("GroupNameToPoints", &DroppedItemSpawnPointGroupData::GroupNameToPoints);
  t.Field("Groups", &DroppedItemSpawnPointGroupData::Groups);
}
// The members are inherited from the newer preset, but two have other names here: `Count` is
// "CountInsideParent" and `IsUnique` is "IsUniqueInsideGroup". Code that reads a preset can thus
// treat both formats alike.
void DroppedItemSpawnPointGroupData::Preset::Describe(engine::TypeBuilder<Preset>& t) {
  t.Field("ItemAtSpawnPoint", &Preset::ItemAtSpawnPoint);
  t.Field("Chance", &Preset::Chance);
  t.Field("UnlockRequirement", &Preset::UnlockRequirement);
  t.Field("CountInsideParent", &Preset::Count);
  t.Field("IsUniqueInsideGroup", &Preset::IsUnique);
}
void DroppedItemSpawnPointGroupData::Group::Describe(engine::TypeBuilder<Group>& t) {
  t.Field("SpawnPointsGroupName", &Group::SpawnPointsGroupName);
  t.Field("Roots", &Group::Roots);
  t.Field("RootChilds", &Group::RootChilds);
}

}  // namespace battle
