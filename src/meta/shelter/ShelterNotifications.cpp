/*
 * Describes the fields of the two shelter notifications to the type system and decides when two
 * notifications are equal: Equals checks the type first and then leaves the comparison of the
 * identifying values to CompareData.
 */
#include "meta/shelter/ShelterNotifications.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void BuildShelterModuleNotification::Describe(engine::TypeBuilder<BuildShelterModuleNotification>& t) {
  t.TypeId("BuildShelterModuleNotification").Implements<core::INotificationData>();
  t.Field("ShelterModuleFoundationId", &BuildShelterModuleNotification::ShelterModuleFoundationId);
  t.Field("ShelterModuleLevel", &BuildShelterModuleNotification::ShelterModuleLevel);
  t.Field("DeliveryTimeUtc", &BuildShelterModuleNotification::DeliveryTimeUtc);
}

bool BuildShelterModuleNotification::Equals(const core::INotificationData& other) const {
  const auto* build = engine::As<BuildShelterModuleNotification>(&other);
  // CompareData knows only the foundation and the level. Two notifications for level 3 of one
  // module with different delivery times match there, but aren't equal here.
  return build && CompareData({build->ShelterModuleFoundationId, build->ShelterModuleLevel}) &&
         build->DeliveryTimeUtc == DeliveryTimeUtc;
}

void ShelterTabNotification::Describe(engine::TypeBuilder<ShelterTabNotification>& t) {
  t.TypeId("ShelterTabNotification").Implements<core::INotificationData>();
  t.Field("TabId", &ShelterTabNotification::TabId);
}

bool ShelterTabNotification::Equals(const core::INotificationData& other) const {
  const auto* tab = engine::As<ShelterTabNotification>(&other);
  return tab && CompareData(tab->TabId);
}

}  // namespace meta
