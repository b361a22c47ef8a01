#pragma once

#include <cstdint>
#include <memory>

#include "core/events/NotificationData.h"
#include "meta/guidance/GuidanceEvents.h"

// Notifications by which the scripts of a battle server switch markers and ways on and off for a player. They end with
// the raid. Two of them are equal when they have the same target: switching off equals switching on.
namespace meta {

// Markers over objects, on the screen. The derived classes add the object.
class AbstractAttentionMarkerNotification : public core::INotificationData, public core::IMarkAsReadOnSessionFinished {
 public:
  ENGINE_TYPE(AbstractAttentionMarkerNotification)
  bool Active = false;
  core::Vector3Data OffsetPosition;  // from the object to the marker
  bool HideDistance = false;
};

class ExitZoneAttentionMarkerNotification final : public AbstractAttentionMarkerNotification {
 public:
  ENGINE_TYPE(ExitZoneAttentionMarkerNotification)
  ExitZoneAttentionMarkerNotification() = default;
  ExitZoneAttentionMarkerNotification(bool nearestExitZone, int32_t exitZoneId)
      : NearestExitZone(nearestExitZone), ExitZoneId(exitZoneId) {}
  bool Equals(const core::INotificationData& other) const override;

  bool NearestExitZone = false;  // the exit nearest to the player; ExitZoneId is ignored
  int32_t ExitZoneId = 0;
};

class ItemAttentionMarkerNotification final : public AbstractAttentionMarkerNotification {
 public:
  ENGINE_TYPE(ItemAttentionMarkerNotification)
  ItemAttentionMarkerNotification() = default;
  explicit ItemAttentionMarkerNotification(const core::UniqueId& itemId) : ItemId(itemId) {}
  bool Equals(const core::INotificationData& other) const override;

  core::UniqueId ItemId;
};

class LocationAttentionMarkerNotification final : public AbstractAttentionMarkerNotification {
 public:
  ENGINE_TYPE(LocationAttentionMarkerNotification)
  LocationAttentionMarkerNotification() = default;
  explicit LocationAttentionMarkerNotification(int32_t locationId) : LocationId(locationId) {}
  bool Equals(const core::INotificationData& other) const override;

  int32_t LocationId = 0;
};

class SceneObjectAttentionMarkerNotification final : public AbstractAttentionMarkerNotification {
 public:
  ENGINE_TYPE(SceneObjectAttentionMarkerNotification)
  SceneObjectAttentionMarkerNotification() = default;
  explicit SceneObjectAttentionMarkerNotification(int32_t activeObjectOnSceneId)
      : ActiveObjectOnSceneId(activeObjectOnSceneId) {}
  bool Equals(const core::INotificationData& other) const override;

  int32_t ActiveObjectOnSceneId = 0;
};

// A marker over an object of any kind. Without an object, it equals nothing.
class AttentionMarkerNotification final : public core::INotificationData, public core::IMarkAsReadOnSessionFinished {
 public:
  ENGINE_TYPE(AttentionMarkerNotification)
  bool Equals(const core::INotificationData& other) const override;

  std::shared_ptr<const meta::SceneObjectId> SceneObjectId;
  bool Active = false;
  core::Vector3Data OffsetPosition;
  bool HideDistance = false;
};

// The way to an object, drawn on the ground. Without an object, it equals nothing.
class WaypointNotification final : public core::INotificationData, public core::IMarkAsReadOnSessionFinished {
 public:
  ENGINE_TYPE(WaypointNotification)
  bool Equals(const core::INotificationData& other) const override;

  std::shared_ptr<const meta::SceneObjectId> SceneObjectId;
  bool Active = false;
  WaypointHighlightConfiguration HighlightConfiguration;
};

}  // namespace meta
