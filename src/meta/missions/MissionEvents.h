#pragma once

#include "core/events/GameEventArgs.h"
#include "core/events/NotificationData.h"
#include "core/values/UniqueId.h"

namespace meta {

// The account has a new mission.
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

// Makes the client's global map request the missions again.
class RequestGlobalMapMissionsUpdateEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RequestGlobalMapMissionsUpdateEventArgs)
};

// The missions of the client's global map have changed.
class GlobalMapMissionsUpdatedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(GlobalMapMissionsUpdatedEventArgs)
};

}  // namespace meta
