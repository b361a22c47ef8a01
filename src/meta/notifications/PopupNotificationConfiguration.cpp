/*
 * Describes the look of a popup message and the set of colors it can have.
 */
#include "meta/notifications/PopupNotificationConfiguration.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void Describe(engine::TypeBuilder<PopupNotificationColor>& t) {
  // The enumerators have no explicit numbers, so they count from Neutral as 0 to Warning as 3.
  // Inserting one in the middle would shift those after it, and a new one needs a line here to
  // have a name.
  t.Value("Neutral", PopupNotificationColor::Neutral);
  t.Value("Positive", PopupNotificationColor::Positive);
  t.Value("Negative", PopupNotificationColor::Negative);
  t.Value("Warning", PopupNotificationColor::Warning);
}

void PopupNotificationConfiguration::Describe(engine::TypeBuilder<PopupNotificationConfiguration>& t) {
  t.TypeId("PopupNotificationConfiguration");
  t.Field("LocalizedText", &PopupNotificationConfiguration::LocalizedText);
  t.Field("AtlasName", &PopupNotificationConfiguration::AtlasName);
  t.Field("IconName", &PopupNotificationConfiguration::IconName);
  t.Field("Duration", &PopupNotificationConfiguration::Duration);
  t.Field("PinOrder", &PopupNotificationConfiguration::PinOrder);
  t.Field("Color", &PopupNotificationConfiguration::Color);
}

}  // namespace meta
