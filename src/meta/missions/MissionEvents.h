#pragma once

#include "core/events/GameEventArgs.h"
#include "core/events/NotificationData.h"
#include "core/values/UniqueId.h"

namespace meta {

// There is a new mission.
class MissionNotification final : public core::INotificationData,
                                  public core::ICompareNotificationData<core::UniqueId> {
 public:
  ENGINE_TYPE(MissionNotification)
  explicit MissionNotification(const core::UniqueId& id = {}, const core::UniqueId& moduleFoundationId = {})
      : Id(id), ModuleFoundationId(moduleFoundationId) {}

  core::UniqueId Id;
  core::UniqueId ModuleFoundationId;  // of the shelter module that offers it

  bool Equals(const core::INotificationData& other) const override;
  bool CompareData(const core::UniqueId& value) const override { return value == Id || value == ModuleFoundationId; }
};

// The client's global map asks for the missions anew.
class RequestGlobalMapMissionsUpdateEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RequestGlobalMapMissionsUpdateEventArgs)
};

// It has others, or the last one is gone.
class GlobalMapMissionsUpdatedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(GlobalMapMissionsUpdatedEventArgs)
};

}  // namespace meta
