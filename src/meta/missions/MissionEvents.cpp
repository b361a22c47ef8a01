/*
 * Describes the notification about a new mission and the two events around the global map's
 * missions, and decides when two such notifications are the same.
 */
#include "meta/missions/MissionEvents.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void MissionNotification::Describe(engine::TypeBuilder<MissionNotification>& t) {
  t.TypeId("MissionNotification").Implements<core::INotificationData>();
  t.Field("Id", &MissionNotification::Id);
  t.Field("ModuleFoundationId", &MissionNotification::ModuleFoundationId);
}

bool MissionNotification::Equals(const core::INotificationData& other) const {
  const auto* mission = engine::As<MissionNotification>(&other);
  // The cast gives null for data of another class, which then counts as unequal. Both ids must
  // match here, while CompareData accepts a value that equals either of them.
  return mission && mission->Id == Id && mission->ModuleFoundationId == ModuleFoundationId;
}

void RequestGlobalMapMissionsUpdateEventArgs::Describe(
    engine::TypeBuilder<RequestGlobalMapMissionsUpdateEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void GlobalMapMissionsUpdatedEventArgs::Describe(engine::TypeBuilder<GlobalMapMissionsUpdatedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace meta
