/*
 * Describes the marker and waypoint notifications to the engine's type system and defines when two
 * of them are equal. Each Equals first casts the other notification to its own class and gives
 * false if that yields null, then compares the target. The switch, the offset and the display
 * settings are left out, so a notification can be matched with an earlier one that was set up
 * differently.
 */
#include "meta/guidance/GuidanceNotifications.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

using core::INotificationData;

// Names both interfaces once for the derived markers, which therefore give just this class as
// their base. It takes keys 0 to 2, so their own fields start at 3.
void AbstractAttentionMarkerNotification::Describe(engine::TypeBuilder<AbstractAttentionMarkerNotification>& t) {
  t.Implements<core::INotificationData, core::IMarkAsReadOnSessionFinished>();
  t.Field("Active", &AbstractAttentionMarkerNotification::Active).Key(0);
  t.Field("OffsetPosition", &AbstractAttentionMarkerNotification::OffsetPosition).Key(1);
  t.Field("HideDistance", &AbstractAttentionMarkerNotification::HideDistance).Key(2);
}

void ExitZoneAttentionMarkerNotification::Describe(engine::TypeBuilder<ExitZoneAttentionMarkerNotification>& t) {
  t.TypeId("ExitZoneAttentionMarkerNotification").Base<AbstractAttentionMarkerNotification>();
  t.Field("NearestExitZone", &ExitZoneAttentionMarkerNotification::NearestExitZone).Key(3);
  t.Field("ExitZoneId", &ExitZoneAttentionMarkerNotification::ExitZoneId).Key(4);
}
bool ExitZoneAttentionMarkerNotification::Equals(const INotificationData& other) const {
  const auto* same = engine::As<ExitZoneAttentionMarkerNotification>(&other);
  // Two notifications for the nearest exit are equal whatever their ids, for example 4 and 7. If
  // neither is for the nearest exit, 4 and 7 differ and just equal ids match.
  return same && ((NearestExitZone && same->NearestExitZone) || ExitZoneId == same->ExitZoneId);
}

void ItemAttentionMarkerNotification::Describe(engine::TypeBuilder<ItemAttentionMarkerNotification>& t) {
  t.TypeId("ItemAttentionMarkerNotification").Base<AbstractAttentionMarkerNotification>();
  t.Field("ItemId", &ItemAttentionMarkerNotification::ItemId).Key(3);
}
bool ItemAttentionMarkerNotification::Equals(const INotificationData& other) const {
  const auto* same = engine::As<ItemAttentionMarkerNotification>(&other);
  return same && ItemId == same->ItemId;
}

void LocationAttentionMarkerNotification::Describe(engine::TypeBuilder<LocationAttentionMarkerNotification>& t) {
  t.TypeId("LocationAttentionMarkerNotification").Base<AbstractAttentionMarkerNotification>();
  t.Field("LocationId", &LocationAttentionMarkerNotification::LocationId).Key(3);
}
bool LocationAttentionMarkerNotification::Equals(const INotificationData& other) const {
  const auto* same = engine::As<LocationAttentionMarkerNotification>(&other);
  return same && LocationId == same->LocationId;
}

void SceneObjectAttentionMarkerNotification::Describe(engine::TypeBuilder<SceneObjectAttentionMarkerNotification>& t) {
  t.TypeId("SceneObjectAttentionMarkerNotification").Base<AbstractAttentionMarkerNotification>();
  t.Field("ActiveObjectOnSceneId", &SceneObjectAttentionMarkerNotification::ActiveObjectOnSceneId).Key(3);
}
bool SceneObjectAttentionMarkerNotification::Equals(const INotificationData& other) const {
  const auto* same = engine::As<SceneObjectAttentionMarkerNotification>(&other);
  // The ids alone would not do: a location marker and a scene object marker may both have id 3,
  // but the cast keeps them unequal.
  return same && ActiveObjectOnSceneId == same->ActiveObjectOnSceneId;
}

// Whether both notifications are of class T and name the same scene object.
template <class T>
static bool HaveSameObject(const T& notification, const INotificationData& other) {
  const auto* same = engine::As<T>(&other);
  // Both pointers are checked before they are dereferenced, and then the objects are compared, not
  // the addresses. Separate copies of the same id therefore match, while a notification without an
  // object isn't equal even to itself.
  return same && notification.SceneObjectId && same->SceneObjectId &&
         *notification.SceneObjectId == *same->SceneObjectId;
}

// Not derived from the abstract marker, so it lists the interfaces itself and its keys start at 0
// with the object.
void AttentionMarkerNotification::Describe(engine::TypeBuilder<AttentionMarkerNotification>& t) {
  t.TypeId("AttentionMarkerNotification").Implements<core::INotificationData, core::IMarkAsReadOnSessionFinished>();
  t.Field("SceneObjectId", &AttentionMarkerNotification::SceneObjectId).Key(0);
  t.Field("Active", &AttentionMarkerNotification::Active).Key(1);
  t.Field("OffsetPosition", &AttentionMarkerNotification::OffsetPosition).Key(2);
  t.Field("HideDistance", &AttentionMarkerNotification::HideDistance).Key(3);
}
bool AttentionMarkerNotification::Equals(const INotificationData& other) const {
  return HaveSameObject(*this, other);
}

void WaypointNotification::Describe(engine::TypeBuilder<WaypointNotification>& t) {
  t.TypeId("WaypointNotification").Implements<core::INotificationData, core::IMarkAsReadOnSessionFinished>();
  t.Field("SceneObjectId", &WaypointNotification::SceneObjectId).Key(0);
  t.Field("Active", &WaypointNotification::Active).Key(1);
  t.Field("HighlightConfiguration", &WaypointNotification::HighlightConfiguration).Key(2);
}
bool WaypointNotification::Equals(const INotificationData& other) const {
  // T is deduced from *this as WaypointNotification, so a marker over the same object is not equal
  // to the way to it, and switching one off can't match the other.
  return HaveSameObject(*this, other);
}

}  // namespace meta
